/*
 * Checks that showing a newly created lobby scene asks the device to load no rewarded video,
 * although the device reports that none is loaded.
 */
#include "device/java_device.h"
#include "lobby/lobby_world.h"

using testing::Contains;
using testing::Not;
using testing::StartsWith;

namespace {

TEST(RewardedVideo, IsNotRequestedWhenTheLobbyOpens) {
    JavaDevice phone;
    LobbyWorld world;
    phone.setAnswer("AdsAdmob.isAdLoaded", "false");
    phone.takeCalls();
    engine::showScene(ParallaxScene::createScene());
    world.run(1);
    EXPECT_THAT(phone.takeCalls(), Not(Contains(StartsWith("AdsAdmob.loadVideoAd("))));
}

}  // namespace
