/*
 * Tests how game events reach the trackers, how the configuration is replaced, and how
 * installations and logins are reported. The fixture writes events.ini, which names the trackers
 * of each event and their parameters, and keys.ini, which holds their encrypted keys, and points
 * the game at that folder before a test creates its AnalyticsHandler. The tests then read the
 * results from the log, from a local web server or from the calls recorded by the simulated phone.
 * Session, deployment configuration and assets folder are shared by the whole process, so they are
 * set and put back around the tests.
 */
#include "sdk/analytics_handler.h"

#include <filesystem>
#include <fstream>

#include "client_world.h"
#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/deployment_config.h"
#include "platform/text/md5.h"
#include "platform/web/web_manager.h"
#include "protocol/account/analytics_pushes.h"
#include "protocol/login_context.h"
#include "sdk/session_info.h"
#include "sdk/singular_handler.h"
#include "sdk_test.h"
#include "support/web_server.h"

using quobi::AnalyticsHandler;
using quobi::LoginType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Encrypts keys.ini and is also set as ini_cipher. The two must agree, or the handler cannot read
// the keys.
constexpr char kCipher[] = "key";

// Simulates a phone with two configuration files among the game's assets. Anna is logged in as a guest.
class AnalyticsTest : public SdkTest {
protected:
    AnalyticsTest() {
        std::filesystem::create_directories(assetsFolder_);
        // The spaces, the capital letter, the unknown tracker and the trailing comma are there to
        // be tolerated. A value such as 8:9:12 lists parameter numbers, which here become userid,
        // logintype and level. Number 99 adds nothing, and of two entries with the key device the
        // first one counts.
        writeAsset("events.ini",
                   "[Event]\n"
                   "Shop opened=quobianalytics, Flurry ,nobody,\n"
                   "Game started=NotCustomEvent,flurry\n"
                   "[Tracker]\n"
                   "quobianalyticsparamsnum=2\n"
                   "quobianalyticskey1=device\nquobianalyticsvalue1=1:8:99\n"
                   "quobianalyticskey2=device\nquobianalyticsvalue2=2\n"
                   "flurryparamsnum=1\n"
                   "flurrykey1=who\nflurryvalue1=8:9:12\n");
        // Section and key names are encrypted as well as the values, so a lookup has to encrypt or
        // decrypt the names too.
        writeAsset("keys.ini", "[" + encrypt("android") + "]\n" + encrypt("flurry_key") + "=" + encrypt("FLURRY") +
                                   "\n" + encrypt("appsflyer_key") + "=" + encrypt("FLYER"));
        engine::setAssetsFolder(assetsFolder_);
        quobi::deploymentConfig().set("keys", "ini_cipher", kCipher);
        // getLoginType reads login_ at each call, so a test can switch the login type while a
        // handler is running.
        quobi::sessionInfo() = {.IsLoggedIn = [] { return true; },
                                .getUserID = [] { return "anna"; },
                                .getToken = [] { return "secret"; },
                                .getLoginType = [this] { return login_; }};
    }
    ~AnalyticsTest() override {
        // The session holds a lambda with a pointer to this fixture, so it must be cleared before
        // the fixture is gone.
        quobi::sessionInfo() = {};
        engine::setAssetsFolder(defaultAssetsFolder_);
    }

    static std::string encrypt(const std::string& text) { return quobi::IniReader::encrypt_data(text, kCipher); }
    void writeAsset(const std::string& name, const std::string& text) const {
        // The temporary stream is destroyed at the end of the statement, which closes the file, so
        // it is complete when the handler reads it.
        std::ofstream(assetsFolder_ + "/" + name) << text;
    }

    // Members are initialized before the constructor body runs, so this still gets the folder that
    // was set before the fixture replaced it.
    const std::string defaultAssetsFolder_ = engine::assetsFolder(),
                      assetsFolder_ = JavaDevice::dataFolder() + "/shipped";
    LoginType login_ = LoginType::Guest;
};

TEST_F(AnalyticsTest, SendsEachEventOnlyToTheTrackersInTheConfigurationFile) {
    const std::string root = JavaDevice::dataFolder() + "/root.pem";
    const WebServer server([](auto& connection) { connection.respond(""); }, root);
    const std::string address = server.url("");
    quobi::deploymentConfig().set("server", "extra_roots", root);
    // Cuts off all up to the last slash, which leaves the host and port without the scheme. Both
    // settings must be in place before the event is sent.
    quobi::deploymentConfig().set("hosts", "analytics", address.substr(address.rfind('/') + 1));
    AnalyticsHandler analytics;
    analytics.initialize();
    const FullLogRecorder log;
    // The event matches "Shop opened" in the file regardless of case. The caller's device value
    // stays in the Flurry parameters, which configure no such key, but in the web request the
    // configured device replaces it.
    analytics.logEvent("SHOP OPENED", {{"from", "the lobby"}, {"device", "hides nothing"}});
    EXPECT_TRUE(
        log.contains("SHOP OPENED, device=hides nothing, from=the lobby, who=userid-anna:logintype-Guest:level-"));
    // The request is sent in the background, so the test waits for it; the assertion stops the
    // test if none arrives.
    ASSERT_TRUE(waitUntil([&] { return !server.requestedTargets().empty(); }));
    EXPECT_THAT(server.requestedTargets(),
                ElementsAre("/analytics.php?payload=%7B%22eventId%22%3A%22SHOP+OPENED%22%2C%22device%22%3A%22"
                            "platform-android%3Auserid-anna%22%2C%22from%22%3A%22the+lobby%22%7D"));

    // The same handler must pick up the new login type and level with its next event, without
    // being initialized again.
    login_ = LoginType::Facebook;
    analytics.setUserLevel("3");
    analytics.logEvent("Game started", {{"from", "the lobby"}});
    EXPECT_TRUE(log.contains("Game started, who=userid-anna:logintype-Facebook:level-3"));
    analytics.logEvent("Nobody asks for this");
    EXPECT_FALSE(log.contains("Nobody asks for this"));
    EXPECT_FALSE(log.contains("FLURRY,")) << "the log contains the key";
    // The configuration outlives this test, so the server that is about to vanish is removed from
    // it.
    quobi::deploymentConfig().set("server", "extra_roots", "");
    quobi::deploymentConfig().set("hosts", "analytics", "");
}

TEST_F(AnalyticsTest, NeverSendsTheDeviceIdWhichIsTheGuestsPassword) {
    phone_.setAnswer("Helper.getAndroidId", "0123456789abcdef");
    AnalyticsHandler analytics;
    // Starts before initialize, since the line about the user is written there. The first check
    // proves that the line was logged at all; without it, the second could pass on an empty log.
    const FullLogRecorder log;
    analytics.initialize();
    EXPECT_TRUE(log.contains("user, id="));
    EXPECT_FALSE(log.contains("0123456789abcdef"));
}

TEST_F(AnalyticsTest, DoesNotStartTrackersWhoseKeysCannotBeDecrypted) {
    // The fixture has already encrypted keys.ini with kCipher, so changing the cipher now makes
    // the keys unreadable for the handler created next.
    quobi::deploymentConfig().set("keys", "ini_cipher", "");
    AnalyticsHandler analytics;
    analytics.initialize();
    const FullLogRecorder log;
    analytics.logEvent("Game started");
    EXPECT_TRUE(log.contains("Game started"));
    EXPECT_FALSE(log.contains("who=")) << "the tracker must not be initialized";
}

TEST_F(AnalyticsTest, UsesADownloadedConfigurationFileAfterTheNextStart) {
    int asked = 0;
    const WebServer server([&](auto& connection) {
        // The first request fails and the later ones get the file, which sends the new event to a
        // tracker that has a key in keys.ini.
        ++asked == 1 ? connection.respond("", "503 Busy") : connection.respond("[Event]\nNew event=appsflyer");
    });
    AnalyticsHandler analytics;
    // setParamsFromServer takes ownership of the parameters, so each push builds a new object.
    const auto push = [&] {
        analytics.setParamsFromServer(
            std::make_unique<AnalyticsParameter>(AnalyticsParameter{.events_ini_url = server.url("/new")}));
    };
    push();
    ASSERT_TRUE(waitUntil([] { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }));
    // The URL is stored only after a successful download. If it were stored now, the next push
    // would take the file as present and not repeat the request.
    EXPECT_EQ(engine::settings().getText("eventsUrl"), "");
    push();
    ASSERT_TRUE(waitUntil([] { return !engine::settings().getText("eventsUrl").empty(); }))
        << "a failed download must be repeated";
    push();
    EXPECT_THAT(quobi::WebManager::getInstance()->getAllRequestedUrls(), IsEmpty())
        << "an existing file must not be downloaded again";

    const FullLogRecorder log;
    // The running handler keeps the configuration it started with. A new one, as after the next
    // start of the game, reads the downloaded file.
    analytics.logEvent("New event");
    EXPECT_FALSE(log.contains("New event"));
    AnalyticsHandler().logEvent("New event");
    EXPECT_TRUE(log.contains("New event"));

    // A power failure empties the index of the download cache. A month later, the cache removes the file.
    const std::string file = quobi::WebManager::getInstance()->getCompleteFileName("events.ini");
    // Ends the current manager before its files are changed, so that the next getInstance starts
    // from the emptied index.
    quobi::WebManager::destruct();
    ASSERT_TRUE(engine::writeFile(engine::writableFolder() + "webcache.data", ""));
    std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) - std::chrono::days(31));
    // One start and one end of the manager must be enough to remove the file, which now looks 31
    // days old.
    quobi::WebManager::getInstance();
    quobi::WebManager::destruct();
    EXPECT_FALSE(engine::fileExists(file));
    // The stored URL is still the same, so the missing file alone must cause this download.
    push();
    EXPECT_TRUE(waitUntil([&] { return engine::fileExists(file); })) << "a removed file must be downloaded again";
    // Removes the downloaded file, so that it does not replace the configuration of other tests.
    quobi::WebManager::getInstance()->deleteFileWithUrl("events.ini");
}

TEST_F(AnalyticsTest, UsesTheParametersThatTheServerSendsAfterALogin) {
    ClientWorld world;
    practice::ClientConnection& server = world.logIn();
    buzz::login_context() = {.client = world.pump->client()};
    AnalyticsHandler analytics;
    analytics.initialize();
    auto* const listener = new talk_common::AnalyticsParameterTask;
    // The callback keeps a plain pointer to analytics, so no push may arrive after the handler is
    // gone. Closing the connection at the end of the test takes care of that.
    listener->callback = std::bind_front(&AnalyticsHandler::setParamsFromServer, &analytics);
    listener->Start();
    server.expectAcknowledgement(server.push("<query xmlns='game:iq:analyticsparameters'><level>7</level></query>"));
    const FullLogRecorder log;
    // The level arrives at some later moment, so an event is logged in each round until one
    // carries it.
    EXPECT_TRUE(world.waitUntil([&] {
        analytics.logEvent("Game started");
        return log.contains("level-7");
    }));
    world.closeConnection();
    // The context is global and would otherwise keep pointing to the client of a world that is
    // about to end.
    buzz::login_context() = {};
}

TEST(GeneralParams, ReturnTheAnalyticsParametersWithTheRequestedNumbers) {
    engine::TestClock clock;
    GeneralParams params;
    params[GeneralParams::Platform] = "android";
    params[GeneralParams::LocaleLanguage] = "a:b-c";
    const auto describe = [&](const std::string& list) { return params.fillMap({{"x", list}})["x"]; };
    // Empty items, the word and two of the numbers drop out, while the repeated 1 gives its text
    // twice. A parameter without a value keeps its name, and separators inside a value are not
    // escaped.
    EXPECT_EQ(describe("1:18::7:0:19:one:1:"), "platform-android:locale_language-a:b-c:gender-:platform-android");
    EXPECT_EQ(describe(""), "");
    EXPECT_EQ(describe("13"), "relativetimefromlaunch-NA");
    params.sessionStartTime = static_cast<std::int64_t>(engine::unixTime());
    // The clock stands at 9,999 after this and at 10,000 after the next advance. Only then does 0s
    // become 1s, so the value is cut and not rounded.
    clock.advance(9'999);
    EXPECT_EQ(describe("13"), "relativetimefromlaunch-0s");
    clock.advance(1);
    EXPECT_EQ(describe("13"), "relativetimefromlaunch-1s");
}

// The start that login reports share; the tests append the token, login type, version and
// referral.
constexpr char kNotifyLogin[] = "InstallReferrerNotifier.notifyLogin(PlayStore, anna, ";

TEST_F(AnalyticsTest, ReportsTheInstallationAndEachLoginToTheServer) {
    using Type = quobi::InstallTracker::RequestType;
    AnalyticsHandler analytics;
    analytics.notifyServer(Type::Install, "");
    // Once the installation is marked as reported, the second notification must send nothing, so
    // one call remains. The mark belongs to a shared object and is taken back below.
    quobi::InstallTracker::getInstance()->set_install_notified(true);
    analytics.notifyServer(Type::Install, "");
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("InstallReferrerNotifier.notifyInstall(PlayStore, , 2.0)"));
    quobi::InstallTracker::getInstance()->set_install_notified(false);

    // The referral arrives while the network is off, so it is kept. The next login report carries
    // it, and the one after that no longer does.
    phone_.setAnswer("Helper.isNetworkAvailable", "false");
    phone_.callNative("Helper.attributionTrack", {"campaign"});
    EXPECT_THAT(takeCalls(), IsEmpty()) << "the referral is sent only at the next login";
    phone_.setAnswer("Helper.isNetworkAvailable", "true");
    phone_.processUntilIdle();
    analytics.notifyServer(Type::Login, "");
    login_ = LoginType::Google;
    analytics.notifyServer(Type::Login, "");
    EXPECT_THAT(phone_.takeCalls(), ElementsAre(std::string(kNotifyLogin) + ", guest, , 2.0, campaign)",
                                                std::string(kNotifyLogin) + "secret, google, , 2.0, )"));
}

TEST_F(AnalyticsTest, ReportsAnInstallReferralThatArrivedBeforeAnalyticsStarted) {
    phone_.callNative("Helper.attributionTrack", {"campaign"});
    phone_.processUntilIdle();
    // Constructing the handler is enough to send the waiting referral; the test calls neither
    // initialize nor notifyServer.
    const AnalyticsHandler analytics;
    EXPECT_THAT(takeCalls(), ElementsAre(std::string(kNotifyLogin) + ", guest, , 2.0, campaign)"));
}

TEST_F(AnalyticsTest, StartsTheAttributionServiceOnlyWithAnApiKeyAndASecret) {
    quobi::SingularHandler attribution;
    // A session needs both the key and the secret. Until one has started, events and the
    // registration are dropped and not sent later: the final list has each of them once.
    attribution.startSession("key", "", "device");
    attribution.startSession("", "secret", "device");
    attribution.logEvent("bought", {{"what", "coins"}});
    attribution.registerForUninstallTracking("push");
    EXPECT_THAT(phone_.takeCalls(), IsEmpty());
    attribution.startSession("key", "secret", "device");
    attribution.logEvent("bought", {{"what", "coins"}});
    attribution.registerForUninstallTracking("push");
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("PluginSingular.init(key, secret, device)",
                                                "PluginSingular.trackEvent(bought, {what=coins})",
                                                "PluginSingular.registerForUninstallTracking(push)"));
}

TEST_F(AnalyticsTest, SignsTheParametersOfAnInstallReport) {
    using Type = quobi::InstallTracker::RequestType;
    const std::pair<const char*, const char*> answers[] = {
        {"getApplicationName", "Quiz"}, {"getAndroidId", "a1"}, {"getDeviceModel", "Phone & Co"},
        {"getDeviceOSVersion", "12"},   {"getOperator", ""},    {"getDeviceOEM", "Maker"}};
    for (const auto& [method, answer] : answers) phone_.setAnswer(std::string("Helper.") + method, answer);
    engine::settings().setText("unique_identifier", "d1");
    quobi::deploymentConfig().set("keys", "guest_token_prefix", "first");
    quobi::deploymentConfig().set("keys", "guest_token_suffix", "later");
    // The guest token is the MD5 of prefix, user id and suffix joined without separators, here
    // "firstannalater".
    const std::string guestToken = quobi::md5("firstannalater");

    quobi::InstallTracker tracker;
    // Checks the signature on each use and returns the text before it. The signature is the MD5 of
    // that text followed by the Android id, a1, and "&sig=" itself is not part of what is signed.
    const auto query = [&](Type type) {
        const std::string all = tracker.getAllParams(type, true);
        const auto signature = all.find("&sig=");
        EXPECT_EQ(all.substr(signature + 5), quobi::md5(all.substr(0, signature) + "a1"));
        return all.substr(0, signature);
    };
    const std::string start = "deviceId=d1&dev_id_2=a1&dev_id_type=androidId&allPermissions=&referral=&app=Quiz";
    // A guest sends the same token twice, as guestToken and as token. Values are encoded, so
    // "Phone & Co" becomes "Phone+%26+Co" and its ampersand cannot split the query.
    EXPECT_EQ(query(Type::Login),
              start + "&user=anna&fbToken=&guestToken=" + guestToken + "&operator=&token=" + guestToken +
                  "&token_type=guest&platform=android&source=PlayStore&version=1.0&device_model=Phone+%26+Co"
                  "&device_oem=Maker&device_osver=12&ntype=WIFI&advid=00000000-0000-0000-0000-000000000000"
                  "&user_ids=&installed_apps=&it_version=2.0");
    const auto has = [](const std::string& text, const char* part) { return text.find(part) != std::string::npos; };
    // An install report names no user and no token, although the session has both.
    EXPECT_TRUE(has(query(Type::Install), "&user=&fbToken=&guestToken=&operator=&token=&"));
    login_ = LoginType::Google;
    EXPECT_TRUE(has(query(Type::Login), "&fbToken=&guestToken=&operator=&token=secret&"));
    // Facebook fills fbToken in addition to token, while Google fills token alone.
    login_ = LoginType::Facebook;
    EXPECT_TRUE(has(query(Type::Login), "&fbToken=secret&guestToken=&operator=&token=secret&"));
    EXPECT_EQ(quobi::InstallTracker::generate_guest_token(""), "");
}

}  // namespace
