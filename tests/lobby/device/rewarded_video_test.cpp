#include "device/java_device.h"
#include "lobby/lobby_world.h"

using testing::Contains;
using testing::Not;
using testing::StartsWith;

namespace {

TEST(RewardedVideo, IsRequestedWhenTheLobbyOpensWithoutOne) {
    JavaDevice phone;
    LobbyWorld world;
    const auto openNewLobby = [&] {
        phone.takeCalls();
        engine::showScene(ParallaxScene::createScene());
        world.run(1);
        return phone.takeCalls();
    };
    phone.setAnswer("AdsAdmob.isAdLoaded", "false");
    EXPECT_THAT(openNewLobby(), Contains(StartsWith("AdsAdmob.loadVideoAd(")));
    phone.setAnswer("AdsAdmob.isAdLoaded", "true");
    EXPECT_THAT(openNewLobby(), Not(Contains(StartsWith("AdsAdmob.loadVideoAd("))));
}

}  // namespace
