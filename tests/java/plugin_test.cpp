/*
 * Loads Java plug-ins by name, calls their methods and compares the results that reach a listener.
 * A result takes two steps: the Java side produces it, which waitUntilIdle() waits for, and a
 * later frame hands it to the listener, which processUntilIdle() brings about. ResultRecorder
 * turns results into lines of text, and LoadedPlugin ties a plug-in to a scope. Tests declare the
 * device first, then the recorder, then the plug-in, so that they are destroyed in the opposite
 * order and the plug-in is unloaded while the other two still exist.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>

#include "device/java_device.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/links.h"
#include "engine/scene/test_stage.h"
#include "java/ads_plugin.h"
#include "java/analytics_plugin.h"
#include "java/plugin_manager.h"
#include "java/plugin_results.h"
#include "java/protocol_generic.h"
#include "java/protocol_nearby.h"
#include "java/share_plugin.h"
#include "java/sign_in_plugin.h"
#include "java/store_plugin.h"
#include "support/step_until.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::SizeIs;

namespace {

// Records the results that plug-ins report, as "CODE TEXT".
class ResultRecorder : public AdsListener, public ShareListener, public SignInListener, public StoreListener {
public:
    void onAdsResult(AdsResult code, const char* message) override { recordResult({std::to_string(code), message}); }
    // The type comes before the code, as in "3 1 unit shown".
    void onQuobiAdsResult(int type, AdsResult code, const char* unit_id, const char* message) override {
        recordResult({std::to_string(type), std::to_string(code), unit_id, message});
    }
    void onShareResult(int code, const char* message) override { recordResult({std::to_string(code), message}); }
    void onActionResult(SignInPlugin*, int code, const char* message) override {
        recordResult({std::to_string(code), message});
    }
    // With an empty message, two spaces separate the code from the purchase, as in "0  {...}
    // desktop".
    void onPayResult(int code, const std::string& message, const std::string& purchase,
                     const std::string& signature) override {
        recordResult({std::to_string(code), message, purchase, signature});
    }
    // Gives one line for the code and one for each value of each product, so an empty product list
    // leaves a lone "0".
    void onRequestProductsResult(int code, const std::vector<TextMap>& products) override {
        recordResult({std::to_string(code)});
        for (const TextMap& product : products) {
            for (const auto& [key, value] : product) recordResult({key, value});
        }
    }

    // Empties the list, so that the next check sees only newer results.
    std::vector<std::string> takeResults() { return std::exchange(results_, {}); }

private:
    // Joins the parts with spaces. An empty part after the code still adds its space, so code 6
    // without a message becomes "6 ".
    void recordResult(const TextList& parts) {
        std::string& line = results_.emplace_back();
        for (const std::string& part : parts) line += (line.empty() ? "" : " ") + part;
    }

    std::vector<std::string> results_;
};

// Loads a plug-in, and unloads it at the end of the scope.
template <typename Kind>
class LoadedPlugin {
public:
    // A constructor cannot use ASSERT_TRUE, which needs a function without a return type to leave.
    // The exception ends the test instead, before a null plug-in is used.
    explicit LoadedPlugin(std::string name) : name_(std::move(name)), plugin_(loadPlugin<Kind>(name_)) {
        if (!plugin_) throw std::runtime_error(name_ + " does not load");
    }
    ~LoadedPlugin() { unloadPlugin(name_); }
    Kind* operator->() const { return plugin_.get(); }

private:
    // Must stay before plugin_, which is loaded with this name after the constructor's parameter
    // has been moved from.
    std::string name_;
    // Does not keep the plug-in alive: the pointer becomes null when the plug-in is unloaded.
    Weak<Kind> plugin_;
};

// The number of arguments of call() is fixed when the program is compiled, so a list needs one
// case for each length. Lists may have up to four texts; further ones would be ignored.
bool callWithTexts(const Plugin& plugin, const char* method, const TextList& texts) {
    switch (texts.size()) {
        case 0:
            return plugin.call(method);
        case 1:
            return plugin.call(method, texts[0]);
        case 2:
            return plugin.call(method, texts[0], texts[1]);
        case 3:
            return plugin.call(method, texts[0], texts[1], texts[2]);
        default:
            return plugin.call(method, texts[0], texts[1], texts[2], texts[3]);
    }
}

struct PluginCall {
    const char* method;
    TextList arguments;
    // Empty if the method reports nothing.
    std::vector<std::string> results;
};

// Runs each call twice: first with the usual results, then with an answer set by the test. The
// calls share one device and one plug-in, so an earlier call can affect a later one.
template <typename Kind>
void expectResultsOfCalls(const char* name, const std::vector<PluginCall>& pluginCalls) {
    JavaDevice device;
    ResultRecorder listener;
    const LoadedPlugin<Kind> plugin(name);
    plugin->setListener(&listener);
    for (const auto& [method, arguments, results] : pluginCalls) {
        SCOPED_TRACE(std::string(name) + "." + method);
        EXPECT_TRUE(callWithTexts(*plugin.operator->(), method, arguments));
        // The Java side is done after this line, but no frame has run. A result that is already
        // here was delivered too early.
        device.waitUntilIdle();
        EXPECT_THAT(listener.takeResults(), IsEmpty()) << "results must wait for the next frame";
        device.processUntilIdle();
        EXPECT_EQ(listener.takeResults(), results);
        // Expects a single call, and removes it from the device's list for the next round.
        EXPECT_THAT(device.takeCalls(), ElementsAre(HasSubstr(method)));
        // A method that reports nothing has no result that an answer could replace.
        if (results.empty()) continue;
        // The answer replaces all usual results of the method: showOfferWithPlacementId reports "1
        // " and "2 " by itself, but a single line here.
        device.setAnswer(std::string(name) + "." + method, "6 set 🎉");
        callWithTexts(*plugin.operator->(), method, arguments);
        device.processUntilIdle();
        EXPECT_THAT(listener.takeResults(), ElementsAre("6 set 🎉"));
        device.takeCalls();
    }
}

TEST(AdsPlugin, ReportsTheResultOfEachAd) {
    // showVideoAd comes first because it should fail with code 6 while no ad is loaded.
    expectResultsOfCalls<AdsPlugin>("AdsAdmob",
                                    {{"showVideoAd", {"unit"}, {"6 "}}, {"loadVideoAd", {"app", "unit"}, {"0 "}}});
    expectResultsOfCalls<AdsPlugin>(
        "QuobiVideoAds", {{"showAd", {"{}", "/v.mp4", ""}, {R"(2 {"message":"ended","videoWatchTime":"0"})"}}});
    expectResultsOfCalls<AdsPlugin>("AdsFacebook", {{"getNativeAdsParams", {"placement"}, {"6 no ad"}},
                                                    {"logImpression", {"tag"}, {}},
                                                    {"handleclick", {"tag"}, {}}});
    expectResultsOfCalls<AdsPlugin>("AddTapjoy", {{"setParams", {"key", "placement", ""}, {"7 "}},
                                                  {"setUserId", {"me"}, {}},
                                                  {"loadOfferWithPlacementId", {"placement"}, {"0 "}},
                                                  {"showOfferWithPlacementId", {"placement"}, {"1 ", "2 "}}});
}

// The load gives "0 ". The first showing gives "1 ", "9 10" and "2 ", where "9 10" is the reward.
// The second finds no loaded ad and gives just "6 ", so the reward is not repeated.
TEST(AdsPlugin, RewardsThePlayerOnlyOnceForEachLoadedVideoAd) {
    JavaDevice device;
    ResultRecorder listener;
    const LoadedPlugin<AdsPlugin> ads("AdsAdmob");
    ads->setListener(&listener);
    ads->call("loadVideoAd", "app", "unit");
    EXPECT_EQ(ads->call<bool>("isAdLoaded", "unit"), true);
    ads->call("showVideoAd", "unit");
    // The ad is used up as soon as it is shown, even before a frame has delivered the results.
    EXPECT_EQ(ads->call<bool>("isAdLoaded", "unit"), false);
    ads->call("showVideoAd", "unit");
    // Calls the native method as Java would, with its arguments as texts. The class name at the
    // front tells which plug-in the result belongs to.
    device.callNative("AdsWrapper.nativeOnQuobiAdsResult", {ads->className(), "3", "1", "unit", "shown"});
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), ElementsAre("0 ", "1 ", "9 10", "2 ", "6 ", "3 1 unit shown"));
}

TEST(AdsPlugin, ReportsHowLongAVideoWasWatched) {
    JavaDevice device;
    device.playVideosInRealTime();
    ResultRecorder listener;
    const LoadedPlugin<AdsPlugin> player("QuobiVideoAds");
    player->setListener(&listener);
    TestStage stage;
    player->call("showAd", "{}", "/v.mp4", "");
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), ElementsAre(R"(6 {"message":"cannot be played"})")) << "a video needs a scene";
    // Gives the stage a scene, so that the same call can now play the video.
    stage.show(create<Node>());
    player->call("showAd", "{}", "/v.mp4", "");
    // Lets the video start before hideAd ends it.
    device.processUntilIdle();
    player->call("hideAd");
    device.processUntilIdle();
    // The decimal distinguishes this time from the "0" that showAd reports when videos do not play
    // in real time.
    EXPECT_THAT(listener.takeResults(), ElementsAre(R"(2 {"message":"ended","videoWatchTime":"0.0"})"));
}

TEST(SharePlugin, ReportsWhenTheShareDialogCloses) {
    // Must exist before the calls, because shareViaMail opens a link.
    const LinkRecorder links;
    expectResultsOfCalls<SharePlugin>("ShareVia",
                                      {{"fillOnlyTextSharingApps", {"messaging"}, {}},
                                       {"share", {"subject", "text", ""}, {"4 "}},
                                       {"shareWithApplicationList", {"apps", "subject", "text", ""}, {"4 "}},
                                       {"shareViaWhatsApp", {"text"}, {"4 "}},
                                       {"shareViaMail", {"help@quiz.test", "Coins & more", "Zoë\n?cc=x"}, {"4 "}}});
    // Shows one link although shareViaMail runs twice, since a set answer takes the place of the
    // mail. The encoded "&", "?" and "=" keep the texts from adding fields such as cc to the link,
    // and the line break becomes %0D%0A, as mailto links require.
    EXPECT_THAT(links.openedLinks(),
                ElementsAre("mailto:help@quiz.test?subject=Coins%20%26%20more&body=Zo%C3%AB%0D%0A%3Fcc%3Dx"));
}

TEST(SignInPlugin, SignsInToTheSameGeneratedAccountWithANewToken) {
    JavaDevice device;
    const LoadedPlugin<SignInPlugin> user("GooglePlayGameLoginManager");
    const auto id = [&] { return user->call<std::string>("getUserId").value(); };
    const auto token = [&] { return user->call<std::string>("getOAuthId").value(); };
    // Both texts are empty before the login, and again after the logout.
    EXPECT_EQ(id() + token(), "");
    user->call("login");
    const std::string firstId = id(), firstToken = token();
    EXPECT_THAT(firstId, MatchesRegex("[0-9a-f]+"));
    EXPECT_THAT(firstToken, MatchesRegex("[0-9a-f]+"));
    user->call("logout");
    EXPECT_EQ(id() + token(), "");
    // Simulates a restart, so the id must have been stored, while the token is made anew at each
    // login.
    JavaClass::fromEnginePackage("desktop/Device").call("reset");
    user->call("login");
    EXPECT_EQ(id(), firstId);
    EXPECT_NE(token(), firstToken);
}

TEST(SignInPlugin, UsesTheAccountFromTheSimulatedPhonesSettingsFile) {
    // Code 16 comes without a text because no achievement has been unlocked yet. The second half
    // of the test gets code 15 with a list.
    expectResultsOfCalls<SignInPlugin>("GooglePlayGameLoginManager",
                                       {{"loadAllAchievements", {}, {"16 "}}, {"logout", {}, {"2 "}}});

    // expectResultsOfCalls() has already destroyed its own device at this point.
    JavaDevice device;
    // The stream closes at the end of the statement, so the file is complete when the reset makes
    // Java read it again.
    std::ofstream(JavaDevice::dataFolder() + "/desktop.properties")
        << "GooglePlayGameLoginManager.getUserId = me\nGooglePlayGameLoginManager.getOAuthId = secret\n";
    JavaClass::fromEnginePackage("desktop/Device").call("reset");
    ResultRecorder listener;
    const LoadedPlugin<SignInPlugin> user("GooglePlayGameLoginManager");
    user->setListener(&listener);
    // An account in the file does not mean that the player is signed in; that takes a login.
    EXPECT_EQ(user->call<bool>("isLogined"), false);
    user->call("login");
    EXPECT_EQ(user->call<bool>("isLogined"), true);
    EXPECT_EQ(user->call<std::string>("getUserId"), "me");
    EXPECT_EQ(user->call<std::string>("getOAuthId"), "secret");
    // The quotation marks test that the JSON text in the result is escaped. This call reports no
    // result of its own.
    user->call("unlockAnAchievement", "first \"win\"");
    user->call("loadAllAchievements");
    user->call("logout");
    // The state changes at once, although the results of the calls above are still waiting for a
    // frame.
    EXPECT_EQ(user->call<bool>("isLogined"), false);
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), ElementsAre("0 ", R"(15 {"first \"win\"":"true"})", "2 "));
}

TEST(AnalyticsPlugin, PassesEventsToJava) {
    JavaDevice device;
    const LoadedPlugin<AnalyticsPlugin> analytics("PluginSingular");
    EXPECT_TRUE(analytics->call("init", "key", "secret", "id"));
    // The map reaches Java in the order of its keys, so "at" is listed before "coins".
    EXPECT_TRUE(analytics->call("trackEvent", "won", TextMap{{"coins", "5"}, {"at", "table"}}));
    EXPECT_TRUE(analytics->call("registerForUninstallTracking", "token"));
    EXPECT_THAT(device.takeCalls(), ElementsAre("PluginSingular.init(key, secret, id)",
                                                "PluginSingular.trackEvent(won, {at=table, coins=5})",
                                                "PluginSingular.registerForUninstallTracking(token)"));
}

TEST(StorePlugin, ReadsTitlesAndPricesFromTheCatalogue) {
    JavaDevice device;
    // The assets folder is a setting of the whole process, so it is put back before the test ends.
    const std::string shipped = assetsFolder();
    // A section is named after its product. The first "=" ends the key, so the description is "a =
    // b", and spaces around key and value are dropped. The second product checks that unrequested
    // ones stay out of the result.
    std::ofstream(JavaDevice::dataFolder() + "/store_catalogue.ini")
        << "# prices\n[gems]\ntitle = 500 Gems\ndescription=a = b\nprice=₹ 49\n[other]\ntitle=Other\n";
    setAssetsFolder(JavaDevice::dataFolder());
    ResultRecorder listener;
    const LoadedPlugin<StorePlugin> store("IAPGooglePlay");
    store->setListener(&listener);
    store->requestProducts({"gems"});
    device.processUntilIdle();
    setAssetsFolder(shipped);
    // productId and type are not in the file; the store adds them.
    EXPECT_THAT(listener.takeResults(),
                ElementsAre("0", "description a = b", "price ₹ 49", "productId gems", "title 500 Gems", "type inapp"));
}

TEST(StorePlugin, SellsOneProductAtATimeAndConsumesPurchases) {
    JavaDevice device;
    ResultRecorder listener;
    const LoadedPlugin<StorePlugin> store("IAPGooglePlay");
    store->setListener(&listener);
    store->setDebugMode(false);
    // Empty information is not passed on: the list of calls below has a single
    // configDeveloperInfo.
    store->setDeveloperInfo({});
    store->setDeveloperInfo({{"AppKey", "key"}});
    store->requestProducts({"coins"});
    // An empty request does reach Java, and its result is a lone "0".
    store->requestProducts({});
    store->purchase("coins", "me@quiz");
    // The first purchase is still waiting for its result, so this one is dropped without a call or
    // a result.
    store->purchase("energy", "me@quiz");
    device.processUntilIdle();
    EXPECT_THAT(device.takeCalls(),
                ElementsAre("IAPGooglePlay.setDebugMode(false)", "IAPGooglePlay.configDeveloperInfo({AppKey=key})",
                            "IAPGooglePlay.getProductsInfo([coins])", "IAPGooglePlay.getProductsInfo([])",
                            "IAPGooglePlay.payForProduct({IAPId=coins, IAPSecKey=me@quiz})"))
        << "only one purchase may run at a time";
    EXPECT_THAT(listener.takeResults(),
                ElementsAre("0", "description ", "price 1.00", "productId coins", "title coins", "type inapp", "0",
                            MatchesRegex(R"(0  \{"productId":"coins","purchaseToken":"[0-9a-f-]+",)"
                                         R"("developerPayload":"me@quiz"\} desktop)")));

    store->consumePurchase("{}", "desktop");
    EXPECT_THAT(device.takeCalls(), ElementsAre("IAPGooglePlay.consumeProduct({originaljson={}, signature=desktop})"));
    // Reports two products as Java would. The values 5 and null become texts, and "[1]" is left
    // out because it is no JSON object.
    device.callNative("IAPWrapper.nativeOnQueryInventoryResult",
                      {store->className(), "0", R"({"price":5,"x":null})", "[1]"});
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), ElementsAre("0", "price 5", "x null")) << "invalid products must be left out";
}

TEST(StorePlugin, ReportsAnUnconsumedPurchaseAtItsStartAndWhenBoughtAgain) {
    JavaDevice device;
    ResultRecorder listener;
    // Does what a game does at its start. The listener has to be set before the frame that reports
    // an unconsumed purchase.
    const auto start = [&](const LoadedPlugin<StorePlugin>& store) {
        store->setListener(&listener);
        store->setDeveloperInfo({{"AppKey", "key"}});
        device.processUntilIdle();
        return listener.takeResults();
    };
    std::string sold;
    {
        const LoadedPlugin<StorePlugin> store("IAPGooglePlay");
        EXPECT_THAT(start(store), IsEmpty());
        store->purchase("coins", "me@quiz");
        device.processUntilIdle();
        // Cuts off "0  ", the code and the empty message with their spaces, and keeps the purchase
        // and its signature. The scope then unloads the store without consuming the purchase.
        sold = listener.takeResults().at(0).substr(3);
    }
    const LoadedPlugin<StorePlugin> store("IAPGooglePlay");
    EXPECT_THAT(start(store), ElementsAre("0  " + sold));
    store->purchase("coins", "me@quiz");
    device.processUntilIdle();
    // Code 7 carries the purchase again, so that the game can still consume it.
    EXPECT_THAT(listener.takeResults(), ElementsAre("7 You already own this item. " + sold));
}

TEST(StorePlugin, AllowsANewPurchaseAfterAFailureOrATimeout) {
    JavaDevice device;
    TestStage stage;
    ResultRecorder listener;
    {
        const LoadedPlugin<StorePlugin> store("IAPGooglePlay");
        store->setListener(&listener);
        device.setAnswer("IAPGooglePlay.payForProduct", "1 cancelled");
        store->purchase("coins", "");
        device.processUntilIdle();
        // An empty product name fails without Java's help, but its result takes the same way
        // through the next frame.
        store->purchase("", "");
        EXPECT_THAT(listener.takeResults(), ElementsAre("1 cancelled  "))
            << "this result must wait for the next frame too";
        device.processUntilIdle();
        EXPECT_THAT(listener.takeResults(), ElementsAre("1 Product info error  "));

        // This text does not start with a code, so the Java method throws and reports nothing. The
        // plug-in has to report the failure itself.
        device.setAnswer("IAPGooglePlay.payForProduct", "a call that fails");
        store->purchase("coins", "");
        device.processUntilIdle();
        EXPECT_THAT(listener.takeResults(), ElementsAre("1 Store error  "))
            << "otherwise the player would wait for a result";

        // With an empty answer, the store never replies.
        device.setAnswer("IAPGooglePlay.payForProduct", "");
        store->purchase("coins", "");
        // Not long enough to give up the open purchase, so the next attempt must not reach Java.
        stage.step(29);
        // Removes the earlier calls, so that the check below sees only the second attempt.
        device.takeCalls();
        store->purchase("coins", "");
        EXPECT_THAT(device.takeCalls(), IsEmpty());
        // After 31 in all, the open purchase has timed out and a new one is allowed.
        stage.step(2);
        device.setAnswer("IAPGooglePlay.payForProduct", "2 later");
        store->purchase("coins", "");
        EXPECT_THAT(device.takeCalls(), SizeIs(1));
    }
    // The last purchase was still open when the scope unloaded the store, so its result has no
    // receiver any more.
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), IsEmpty()) << "an unloaded plug-in must not report results";
    // A newly loaded store does not inherit the open purchase, so it can sell at once.
    const LoadedPlugin<StorePlugin> again("IAPGooglePlay");
    again->setListener(&listener);
    again->purchase("coins", "");
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), ElementsAre("2 later  "));
}

TEST(PluginManager, LoadsEachPluginOnceAndReleasesItWhenUnloaded) {
    JavaDevice device;
    Weak<AdsPlugin> ads = loadPlugin<AdsPlugin>("AdsAdmob");
    ASSERT_TRUE(ads);
    EXPECT_EQ(ads->name(), "AdsAdmob");
    EXPECT_EQ(ads->className(), "engine.plugin.AdsAdmob");
    // Loading a loaded plug-in again returns the same object.
    EXPECT_EQ(loadPlugin("AdsAdmob"), ads.get());
    // A request for the wrong type returns null and leaves the loaded plug-in as it is, as the
    // calls below show.
    EXPECT_EQ(loadPlugin<StorePlugin>("AdsAdmob"), nullptr) << "the plug-in has another type";
    EXPECT_EQ(loadPlugin("GCMHelper"), nullptr) << "this class is no plug-in";
    EXPECT_EQ(loadPlugin("Nothing"), nullptr);
    EXPECT_FALSE(ads->call("explode"));

    ResultRecorder listener;
    ads->setListener(&listener);
    ads->call("loadVideoAd", "app", "unit");
    // The result now exists but has not been delivered, so unloading must discard it.
    device.waitUntilIdle();
    unloadPlugin("AdsAdmob");
    // Unloading a plug-in that is already gone must do no harm.
    unloadPlugin("AdsAdmob");
    EXPECT_FALSE(ads);
    device.processUntilIdle();
    EXPECT_THAT(listener.takeResults(), IsEmpty());
}

TEST(PluginManager, AcceptsJavaClassNamesWithDotsOrSlashes) {
    JavaDevice device;
    const LoadedPlugin<AdsPlugin> ads("AdsAdmob");
    EXPECT_TRUE(findPluginByClass("engine.plugin.AdsAdmob"));
    EXPECT_TRUE(findPluginByClass("engine/plugin/AdsAdmob"));
    // A search finds loaded plug-ins only and does not load one.
    EXPECT_FALSE(findPluginByClass("engine/plugin/AdsFacebook"));
}

TEST(LocationRetriever, ReportsTheLocationToItsListenerOrToTheFallbackCallback) {
    struct LocationRecorder : ProtocolGenericListener {
        void onActionResult(bool success, std::string first, std::string second) override {
            results.push_back((success ? "at " : "not at ") + first + " " + second);
        }
        std::vector<std::string> results;
    } recorder;
    JavaDevice device;
    const LoadedPlugin<ProtocolGeneric> location("LocationRetriever");
    const LogRecorder log;
    // With neither a listener nor a fallback, the location can only be mentioned in the log.
    location->call("getLocation");
    device.processUntilIdle();
    EXPECT_TRUE(log.contains("Listener of plugin LocationRetriever not set correctly"));
    std::string fallback;
    location->setDefaultLocationHandler([&](bool, const std::string& first, const std::string&) { fallback = first; });
    location->call("getLocation");
    device.processUntilIdle();
    EXPECT_EQ(fallback, "0.0");
    // From here on the listener receives the locations, although the fallback is still set.
    location->setListener(&recorder);
    location->call("getLocation");
    device.callNative("LocationRetriever.nativeOnLocationUpdated", {location->className(), "true", "1.5", "2.5"});
    device.processUntilIdle();
    // The usual location is reported as a failure with zeros; the second one comes from the direct
    // native call.
    EXPECT_THAT(recorder.results, ElementsAre("not at 0.0 0.0", "at 1.5 2.5"));
}

class NearbyRecorder : public ProtocolNearbyListener {
public:
    void onSubscribeResult(const char*, const char*, const char* text) override {
        recordEvent(std::string("received ") + text);
    }
    void onNearbyConnectSuccess() override { recordEvent("connected"); }
    void onNearbyConnectionDenied() override { recordEvent("denied"); }
    void onPublishSuccess() override { recordEvent("published"); }
    void onSubcribeSuccess() override { recordEvent("subscribed"); }
    void onStopPublishSuccess() override { recordEvent("publishing stopped"); }
    void onStopSubscribeSuccess() override { recordEvent("subscribing stopped"); }
    void onStopConnectionSuccess() override { recordEvent("disconnected"); }
    void onPublisherLost(const char*, const char*, const char* text) override {
        recordEvent(std::string("lost ") + text);
    }
    void onPermissionChange(bool) override { recordEvent("permission"); }

    std::vector<std::string> takeEvents() { return std::exchange(events_, {}); }
    // Lets a waiting loop look for events without removing them.
    bool isEmpty() const { return events_.empty(); }

private:
    void recordEvent(std::string event) { events_.push_back(std::move(event)); }

    std::vector<std::string> events_;
};

// Other processes act in their own time, so one pass may not be enough. Frames run until an event
// arrives; if none does, the check fails and the returned list is empty.
std::vector<std::string> waitForNearbyEvents(JavaDevice& device, NearbyRecorder& recorder) {
    EXPECT_TRUE(stepUntil([&] { return !recorder.isEmpty(); }, [&] { device.processUntilIdle(); }));
    return recorder.takeEvents();
}

TEST(ProtocolNearby, ReceivesTextsPublishedByOtherGameProcessesOnThisComputer) {
    JavaDevice device;
    NearbyRecorder recorder;
    const LoadedPlugin<ProtocolNearby> nearby("NearbyManager");
    nearby->setListener(&recorder);
    nearby->call("publish", "my party");
    nearby->call("subscribe");
    device.processUntilIdle();
    EXPECT_THAT(recorder.takeEvents(), ElementsAre("connected", "published", "subscribed"));

    // The sleeping process lends its id to the text of another player, because the texts are
    // stored in files named after the process that publishes them.
    pid_t other = 0;
    char* command[] = {const_cast<char*>("sleep"), const_cast<char*>("60"), nullptr};
    ASSERT_EQ(posix_spawnp(&other, command[0], nullptr, nullptr, command, environ), 0);
    const std::string texts = JavaDevice::dataFolder() + "/quiz-nearby/";
    std::ofstream(texts + "new") << "party 🎉";
    // Renaming makes the file appear under its final name with its whole text, so a half-written
    // text cannot be received.
    std::filesystem::rename(texts + "new", texts + std::to_string(other));
    EXPECT_THAT(waitForNearbyEvents(device, recorder), ElementsAre("received party 🎉"))
        << "the game's own text must not be reported";
    kill(other, SIGKILL);
    // A killed child keeps its process id until its parent has waited for it. Without this line,
    // the other player would still seem to exist.
    waitpid(other, nullptr, 0);
    EXPECT_THAT(waitForNearbyEvents(device, recorder), ElementsAre("lost party 🎉"));

    nearby->call("stopPublish");
    nearby->call("stopSubscribe");
    nearby->call("stopConnection");
    device.processUntilIdle();
    EXPECT_THAT(recorder.takeEvents(), ElementsAre("publishing stopped", "subscribing stopped", "disconnected"));
    // Neither the game's own text nor that of the dead process may remain.
    EXPECT_TRUE(std::filesystem::is_empty(texts));
    device.setAnswer("NearbyManager.publish", "denied");
    nearby->call("publish", "my party");
    device.processUntilIdle();
    // A refusal reports "denied" alone, without "connected" or "published".
    EXPECT_THAT(recorder.takeEvents(), ElementsAre("denied"));
}

}  // namespace
