/*
 * Tests the handlers for rewarded videos, question videos, native ads and the offer wall against a
 * simulated phone. A handler's call reaches the phone, which records it as text and answers with
 * lines that hold a result code and sometimes a message. The handler turns these into listener
 * callbacks, which the tests record as short event texts. takeEvents and takeCalls hand over what
 * was recorded since they were last called, so each check covers just the steps before it, and
 * their order in a test matters.
 */
#include "engine/device/files.h"
#include "sdk/facebook_ad_handler.h"
#include "sdk/spare/ads_helper.h"
#include "sdk/tapjoy_handler.h"
#include "sdk/video_download_listener.h"
#include "sdk/yarvel_ad_mob_listener.h"
#include "sdk_test.h"
#include "support/web_server.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The fixture is itself the controller that the ad listeners report to, and its overrides do
// nothing but record the call. Protected inheritance is enough for the test bodies to pass *this
// as a controller, because TEST_F makes each of them a class derived from this one.
class AdsTest : public SdkTest, protected RewardedVideoController, protected QuestionVideoController {
protected:
    void enableRewardedVideoButton() override { recordEvent("button"); }
    void loadRewardVideo() override { recordEvent("load next"); }
    std::string ownPlayerId() const override { return player_; }
    void getRewardForVideo(const std::string& player, const std::string& amount, const std::string& version) override {
        recordEvent("reward " + player + " " + amount + " " + version);
    }
    void OnVideoLoaded(const std::string& url) override { recordEvent("loaded " + url); }
    void OnVideoEnded(const std::string& message) override { recordEvent("ended " + message); }
    void OnVideoError(const std::string& message) override { recordEvent("error " + message); }

    // Read through ownPlayerId at the time of the reward, so a test can log the player out by
    // emptying it.
    std::string player_ = "anna@quiz.test";
};

TEST_F(AdsTest, PlayerReceivesTheRewardForAWatchedVideoAd) {
    quobi::AdmobHandler ads;
    YarvelAdMobListener listener(*this);
    ads.addListener(&listener);
    EXPECT_FALSE(ads.isAdLoaded("unit"));
    ads.loadVideoAd("app", "unit");
    EXPECT_THAT(takeEvents(), ElementsAre("button"));
    EXPECT_TRUE(ads.isAdLoaded("unit"));
    ads.showVideoAd("unit");
    // The reward comes before the request for the next video. loadRewardVideo merely records here
    // and loads nothing, which is why the test calls loadVideoAd itself before the next show.
    EXPECT_THAT(takeEvents(), ElementsAre("reward anna@quiz.test 10 1.0", "load next"));

    player_ = "";
    ads.loadVideoAd("app", "unit");
    ads.showVideoAd("unit");
    EXPECT_THAT(takeEvents(), ElementsAre("button", "load next")) << "no reward without a login";
    // The ad loaded above has already been shown, so this show must cause no event.
    ads.showVideoAd("unit");
    // Each line of the answer is one result code. None of these six may lead to a reward or to
    // loading the next video.
    phone_.setAnswer("AdsAdmob.showVideoAd", "3\n4\n5\n7\n8\n10");
    ads.showVideoAd("unit");
    EXPECT_THAT(takeEvents(), IsEmpty()) << "failures and other results give no reward";
}

TEST_F(AdsTest, QuestionVideoIsDownloadedInAdvanceAndShownOnce) {
    const char *film = "", *status = "";
    // The lambda captures film and status by reference, so the same server gives a different
    // answer once the test changes them.
    const WebServer server([&](auto& connection) { connection.respond(film, status); });
    const std::string url = server.url("/film.mp4"), data = R"({"video_url":")" + url + R"(","loop":true})";
    quobi::QuobiVideoAdsHandler videos;
    VideoDownloadListener listener(*this);
    videos.addListener(&listener);

    std::vector<std::string> events;
    // takeEvents empties the record, so the events that end the wait are kept in this variable for
    // the checks that follow.
    const auto nextEvent = [&] { return waitUntil([&] { return !(events = takeEvents()).empty(); }); };
    // Until film is set below, even the status 200 OK must end in an error. It comes last on
    // purpose of the next step: status keeps that value, so the film alone makes the later
    // download succeed.
    for (const char* statusWithoutFilm : {"404 Not Found", "200 OK"}) {
        status = statusWithoutFilm;
        videos.loadAd(url);
        ASSERT_TRUE(nextEvent());
        EXPECT_THAT(events, ElementsAre(HasSubstr("error "))) << status;
        videos.showAd(url, "");
        EXPECT_THAT(takeEvents(), ElementsAre("error Ad is not loaded"));
    }

    film = "film";
    videos.loadAd(data);
    ASSERT_TRUE(nextEvent());
    EXPECT_THAT(events, ElementsAre("loaded " + url));
    const std::string path = videos.getPathForUrl(url);
    EXPECT_EQ(engine::readFile(path), "film");
    // Discards the calls made while loading, so that the check below sees nothing but showAd.
    takeCalls();
    videos.showAd(data, "extra");
    EXPECT_THAT(takeEvents(), ElementsAre("ended ended"));
    EXPECT_THAT(takeCalls(), ElementsAre("QuobiVideoAds.showAd(" + data + ", " + path + ", extra)"));
    // Showing uses up the ad, so the second show fails although the same film was downloaded
    // before.
    videos.showAd(data, "extra");
    EXPECT_THAT(takeEvents(), ElementsAre("error Ad is not loaded"));
    // Two failed downloads and one successful one make three requests; showing an ad fetches
    // nothing.
    EXPECT_THAT(server.requestedTargets(), ElementsAre("/film.mp4", "/film.mp4", "/film.mp4"));
}

TEST_F(AdsTest, ReadsTheUrlOfAVideoAdFromPlainTextOrJson) {
    using Videos = quobi::QuobiVideoAdsHandler;
    // A parser that calls itself for each bracket could run out of stack on a million of them. The
    // text is not valid JSON either, so it must come back unchanged, like a plain URL.
    const std::string deep(1'000'000, '[');
    const std::pair<std::string, std::string> addresses[] = {
        {"http://a/b", "http://a/b"},
        {R"({"video_url":"x"})", "x"},
        {R"({"video_url":5})", ""},
        {"[1]", ""},
        {"", ""},
        {deep, deep},
    };
    for (const auto& [data, url] : addresses) EXPECT_EQ(Videos::getUrlFromVideoData(data), url);
    // Text that is valid JSON passes through as it is, even a bare number or string. Anything else
    // is wrapped in an object under the given name, with its quotes escaped.
    for (const char* json : {"5", R"("x")", R"({"a": 1})"}) EXPECT_EQ(Videos::getJsonString(json, "message"), json);
    EXPECT_EQ(Videos::getJsonString(R"(a "b")", "message"), R"({"message":"a \"b\""})");
}

TEST_F(AdsTest, ReadsNativeAdsAndReportsInvalidAds) {
    struct NativeAdListener : quobi::facebookAdsListener {
        void onNativeAdsReceived(quobi::FacebookNativeAd ad) override { ads.push_back(std::move(ad)); }
        std::vector<quobi::FacebookNativeAd> ads;
    } adListener;
    quobi::FacebookAdHandler network;
    network.addListener(&adListener);
    const FullLogRecorder log;
    network.logImpression({true, ""});
    EXPECT_TRUE(log.contains(" Protocol is null"));

    network.getNativeAdsParams("");
    EXPECT_THAT(takeCalls(), IsEmpty()) << "no request without a placement";
    const std::string json =
        R"({"adTag":"7","title":"Buy","adBody":5,"ratingScale":"5","coverImageUrl":"u","coverImageHeight":90,)"
        R"("coverImageWidth":"wide","adChoiceLink":"l"})";
    // Four answers give three ads: the full ad, a "json Error" for JSON that is not an object, and
    // the network's own message for code 6. Code 1 reports nothing to the listener.
    for (const std::string& answer : {"0 " + json, std::string("0 [1]"), std::string("6 no ad"), std::string("1 x")}) {
        phone_.setAnswer("AdsFacebook.getNativeAdsParams", answer);
        network.getNativeAdsParams("place");
    }
    takeCalls();
    ASSERT_EQ(adListener.ads.size(), 3u);
    const quobi::FacebookNativeAd& ad = adListener.ads[0];
    EXPECT_FALSE(ad.error);
    EXPECT_EQ(ad.text, json);
    // The joined text has one 5 although adBody and ratingScale both hold a 5: the number in
    // adBody is not turned into text. In the same way, the width "wide" becomes 0 below.
    EXPECT_EQ(ad.title + ad.body + ad.rating.scale + ad.coverImage.url + ad.adChoiceIcon.link, "Buy5ul");
    EXPECT_EQ(ad.coverImage.height, 90);
    EXPECT_EQ(ad.coverImage.width, 0);
    EXPECT_EQ(adListener.ads[1].errorMessage, "json Error");
    EXPECT_EQ(adListener.ads[2].errorMessage, "no ad");
    EXPECT_TRUE(adListener.ads[2].error);

    network.logImpression(ad);
    network.handleclickOnNativeAd(ad);
    EXPECT_THAT(takeCalls(), ElementsAre("AdsFacebook.logImpression(7)", "AdsFacebook.handleclick(7)"));
}

TEST_F(AdsTest, OfferWallOpensOnlyAfterItsSdkKeyIsSet) {
    struct OfferWallListener : quobi::TapjoyListener {
        // A local class cannot use the this of the test around it, so the listener gets a
        // reference to the test.
        explicit OfferWallListener(AdsTest& test) : test(test) {}
        void onConnectSuccess(const char*) override { test.recordEvent("connected"); }
        void onConnectFail(const char* message) override { test.recordEvent(std::string("not connected ") + message); }
        void onContentReceived(const char*) override { test.recordEvent("received"); }
        void onContentShown(const char*) override { test.recordEvent("shown"); }
        void onContentDismissed(const char*) override { test.recordEvent("dismissed"); }
        void onContentShownError(const char* message) override {
            test.recordEvent(std::string("not shown ") + message);
        }
        AdsTest& test;
    } wallListener(*this);
    quobi::TapjoyHandler wall;
    wall.addListener(&wallListener);
    wall.setParams("", "coins", "");
    wall.loadOfferWithPlacementId("energy");
    EXPECT_THAT(takeCalls(), IsEmpty());
    EXPECT_THROW(wall.showOfferWall(), quobi::TapjoyException);

    wall.setParams("key", "coins", "");
    // The wall is already connected with the first key, so this second key must not reach the
    // phone; the list of calls below has just one setParams.
    wall.setParams("other", "coins", "");
    wall.setUserId("anna");
    wall.loadOfferWithPlacementId("energy");
    wall.showOfferWithPlacementId("energy");
    EXPECT_THAT(takeEvents(), ElementsAre("connected", "received", "shown", "dismissed"));
    EXPECT_THAT(takeCalls(), ElementsAre("AddTapjoy.setParams(key, coins, )", "AddTapjoy.setUserId(anna)",
                                         "AddTapjoy.loadOfferWithPlacementId(energy)",
                                         "AddTapjoy.showOfferWithPlacementId(energy)"));
    // Of these five results, two reach the listener, each with its message. The codes 3, 9 and 10
    // stay without an event.
    phone_.setAnswer("AddTapjoy.loadOfferWithPlacementId", "8 offline\n6 empty\n3\n9\n10");
    wall.loadOfferWithPlacementId("energy");
    EXPECT_THAT(takeEvents(), ElementsAre("not connected offline", "not shown empty"));
}

TEST_F(AdsTest, OfferWallConnectsAgainAfterAFailure) {
    quobi::TapjoyHandler wall;
    phone_.setAnswer("AddTapjoy.setParams", "8 offline");
    wall.setParams("key", "coins", "");
    // Lets the failure arrive first; the handler can then know that it has to connect again.
    phone_.processUntilIdle();
    phone_.setAnswer("AddTapjoy.setParams", "7");
    // The first round connects and the second finds the connection in place, so together with the
    // failed attempt there are two calls, not three.
    for (int time = 0; time < 2; ++time) {
        wall.setParams("key", "coins", "");
        phone_.processUntilIdle();
    }
    EXPECT_THAT(takeCalls(), ElementsAre("AddTapjoy.setParams(key, coins, )", "AddTapjoy.setParams(key, coins, )"));
}

TEST_F(AdsTest, ReportsEachAdEventWithTheAdTypeAndTheAdUnit) {
    struct AdEventListener : quobi::QuobiAdsListener {
        explicit AdEventListener(AdsTest& test) : test(test) {}
        void onAdsReceived(int type, const char* unit, const char* text) override {
            note("received", type, unit, text);
        }
        void onAdsShown(int type, const char* unit, const char* text) override { note("shown", type, unit, text); }
        void onAdsDismissed(int type, const char* unit, const char* text) override { note("closed", type, unit, text); }
        void onAdsShownError(int type, const char* unit, const char* text) override {
            note("failed", type, unit, text);
        }
        void note(const std::string& event, int type, const char* unit, const char* text) const {
            test.recordEvent(event + " " + std::to_string(type) + " " + unit + " " + text);
        }
        AdsTest& test;
    } eventListener(*this);
    const FullLogRecorder log;
    // Held in an optional so that the test can bring Java back halfway: the helper is created
    // without it, and initPlugin must then find the plug-in.
    std::optional<WithoutJava> none(std::in_place);
    quobi::AdsHelper ads("AdsAdmob");
    ads.addListener(&eventListener);
    ads.addBannerTestDeviceId("mine");
    EXPECT_TRUE(log.contains("setBannerAdUnitId first "));

    none.reset();
    ads.initPlugin();
    const std::string plugin = "engine.plugin.AdsAdmob";
    // Six codes lead to four events, so two of them are ignored. The ad type 4 and the unit must
    // arrive unchanged in each event.
    for (const char* code : {"0", "1", "2", "3", "6", "9"}) {
        phone_.callNative("AdsWrapper.nativeOnQuobiAdsResult", {plugin, "4", code, "unit", "hi"});
    }
    phone_.callNative("AdsWrapper.nativeOnAdsResult", {plugin, "0", "of no unit"});
    EXPECT_THAT(takeEvents(),
                ElementsAre("received 4 unit hi", "shown 4 unit hi", "closed 4 unit hi", "failed 4 unit hi"));
}

TEST_F(AdsTest, ShowsNoAdsAndLogsAnErrorWhenThePlugInsAreMissing) {
    const WithoutJava none;
    // Must exist before the handlers, because they log the missing plug-in while they are being
    // constructed.
    const FullLogRecorder log;
    quobi::AdmobHandler rewarded;
    rewarded.loadVideoAd("app", "unit");
    EXPECT_FALSE(rewarded.isAdLoaded("unit"));
    EXPECT_TRUE(log.contains("Problem in loading AdsAdmob PlugIn"));
    quobi::QuobiVideoAdsHandler videos;
    EXPECT_TRUE(log.contains("Problem in loading QuobiVideoAds PlugIn"));
    // From here on the calls have no plug-in to go to; they must simply return without a crash.
    videos.hideAd();
    quobi::FacebookAdHandler().getNativeAdsParams("place");
    quobi::TapjoyHandler wall;
    wall.setParams("key", "coins", "");
    EXPECT_FALSE(wall.isOfferWallLoaded("coins"));
}

}  // namespace
