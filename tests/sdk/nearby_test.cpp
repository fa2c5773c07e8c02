/*
 * Checks how the Nearby handler connects, publishes and subscribes through its plug-in, with the
 * fixture itself as the listener. Each callback becomes a short string, and takeEvents processes
 * the phone before it returns them, so the expected lists also fix the order of the callbacks.
 * Connecting is not a separate call: the first publish or subscribe does it.
 */
#include "sdk/nearby_handler.h"
#include "sdk_test.h"
#include "support/full_disk.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class NearbyTest : public SdkTest, protected NearbyCBListener {
protected:
    NearbyTest() {
        // The flag is static and would otherwise carry over from the previous test.
        NearbyHandler::isNearbyConnected = false;
        nearbyHandler.addListener(this);
    }
    void onSubscribeResult(const char*, const char*, const char* text) override {
        recordEvent(std::string("found ") + text);
    }
    void onNearbyConnectSuccess() override { recordEvent("connected"); }
    void onNearbyConnectionDenied() override { recordEvent("denied"); }
    void onPublishSuccess() override { recordEvent("publishing"); }
    void onSubcribeSuccess() override { recordEvent("listening"); }
    void onStopPublishSuccess() override { recordEvent("not publishing"); }
    void onStopSubscribeSuccess() override { recordEvent("not listening"); }
    void onStopConnectionSuccess() override { recordEvent("disconnected"); }
    void onPublisherLost(const char*, const char*, const char* text) override {
        recordEvent(std::string("lost ") + text);
    }

    // As a member of the derived class it is destroyed before the phone and the listener base that
    // it refers to.
    NearbyHandler nearbyHandler;
};

TEST_F(NearbyTest, PublishesAPartyAndReportsPartiesOfOtherDevices) {
    const FullLogRecorder log;
    nearbyHandler.stopPublish();
    nearbyHandler.stopSubscribe();
    nearbyHandler.stopConnection();
    EXPECT_TRUE(log.contains("setup Nearby first "));
    EXPECT_THAT(takeCalls(), IsEmpty()) << "nothing was started yet";

    nearbyHandler.publish("party");
    nearbyHandler.subscribe();
    // One "connected" for two requests: subscribe reuses the connection that publish has opened.
    EXPECT_THAT(takeEvents(), ElementsAre("connected", "publishing", "listening"));
    EXPECT_TRUE(NearbyHandler::isNearbyConnected);
    const std::string plugin = "engine.plugin.NearbyManager";
    // Plays the part of Java reporting a result. The two empty arguments are the ones that the
    // listener ignores.
    phone_.callNative("NearbyManager.nativeOnSubscribeResult", {plugin, "", "", "their party"});
    phone_.callNative("NearbyManager.nativeOnPublisherLost", {plugin, "", "", "their party"});
    EXPECT_THAT(takeEvents(), ElementsAre("found their party", "lost their party"));

    nearbyHandler.stopPublish();
    nearbyHandler.stopSubscribe();
    nearbyHandler.stopConnection();
    EXPECT_THAT(takeEvents(), ElementsAre("not publishing", "not listening", "disconnected"));
    EXPECT_FALSE(NearbyHandler::isNearbyConnected);
    // The connection was closed above, so this publish has to connect again. The refusal ends it
    // there, with neither "connected" nor "publishing".
    phone_.setAnswer("NearbyManager.publish", "denied");
    nearbyHandler.publish("party");
    EXPECT_THAT(takeEvents(), ElementsAre("denied"));
}

TEST_F(NearbyTest, ReportsAFailureWhenThePartyCannotBePublishedOnAFullDisk) {
    // The full disk does not prevent the connection. Only the publishing step fails, and it is
    // reported through the same callback as a refused connection.
    const FullDisk full(0);
    nearbyHandler.publish("party");
    EXPECT_THAT(takeEvents(), ElementsAre("connected", "denied"));
    nearbyHandler.stopConnection();
    takeEvents();
}

TEST_F(NearbyTest, TriesToLoadAMissingPlugInAgainAtTheNextCall) {
    {
        const WithoutJava none;
        const FullLogRecorder log;
        nearbyHandler.publish("party");
        nearbyHandler.subscribe();
        EXPECT_TRUE(log.contains("setup Nearby first <Publish>"));
        EXPECT_TRUE(log.contains("setup Nearby first <Subscribe>"));
    }
    // Java is back after the inner block. The failed attempts are not remembered, so this call
    // loads the plug-in and connects.
    nearbyHandler.subscribe();
    EXPECT_THAT(takeEvents(), ElementsAre("connected", "listening"));
    nearbyHandler.stopSubscribe();
    nearbyHandler.stopConnection();
}

}  // namespace
