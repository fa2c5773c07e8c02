#include "sdk/nearby_handler.h"
#include "world.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class NearbyTest : public BridgeTest, protected NearbyCBListener {
protected:
    NearbyTest() {
        NearbyHandler::isNearbyConnected = false;
        bridge.addListener(this);
    }
    void onSubscribeResult(const char*, const char*, const char* text) override { note(std::string("heard ") + text); }
    void onNearbyConnectSuccess() override { note("connected"); }
    void onNearbyConnectionDenied() override { note("denied"); }
    void onPublishSuccess() override { note("publishing"); }
    void onSubcribeSuccess() override { note("listening"); }
    void onStopPublishSuccess() override { note("not publishing"); }
    void onStopSubscribeSuccess() override { note("not listening"); }
    void onStopConnectionSuccess() override { note("disconnected"); }
    void onPublisherLost(const char*, const char*, const char* text) override { note(std::string("lost ") + text); }

    NearbyHandler bridge;
};

TEST_F(NearbyTest, APartyIsHeardByTheDeviceNextToIt) {
    const WholeLog log;
    bridge.stopPublish();
    bridge.stopSubscribe();
    bridge.stopConnection();
    EXPECT_TRUE(log.contains("setup Nearby first "));
    EXPECT_THAT(calls(), IsEmpty()) << "there is nothing to stop yet";

    bridge.publish("party");
    bridge.subscribe();
    EXPECT_THAT(heard(), ElementsAre("connected", "publishing", "listening"));
    EXPECT_TRUE(NearbyHandler::isNearbyConnected);
    const std::string plugin = "engine.plugin.NearbyManager";
    phone_.fire("NearbyManager.nativeOnSubscribeResult", {plugin, "", "", "their party"});
    phone_.fire("NearbyManager.nativeOnPublisherLost", {plugin, "", "", "their party"});
    EXPECT_THAT(heard(), ElementsAre("heard their party", "lost their party"));

    bridge.stopPublish();
    bridge.stopSubscribe();
    bridge.stopConnection();
    EXPECT_THAT(heard(), ElementsAre("not publishing", "not listening", "disconnected"));
    EXPECT_FALSE(NearbyHandler::isNearbyConnected);
    phone_.setAnswer("NearbyManager.publish", "denied");
    bridge.publish("party");
    EXPECT_THAT(heard(), ElementsAre("denied"));
}

TEST_F(NearbyTest, AMissingPlugInIsLookedForAgain) {
    {
        const WithoutJava none;
        const WholeLog log;
        bridge.publish("party");
        bridge.subscribe();
        EXPECT_TRUE(log.contains("setup Nearby first <Publish>"));
        EXPECT_TRUE(log.contains("setup Nearby first <Subscribe>"));
    }
    bridge.subscribe();
    EXPECT_THAT(heard(), ElementsAre("connected", "listening"));
    bridge.stopSubscribe();
    bridge.stopConnection();
}

}  // namespace
