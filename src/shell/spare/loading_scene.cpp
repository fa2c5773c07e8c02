/*
 * Enters the stage by loading the game's sprite sheets and sounds, and then builds a sky, a band
 * of drifting clouds and a character whose frames play forwards and backwards. The two animation
 * methods start each other at the end of their sequences, so the loop runs without a counter.
 */
#include "shell/spare/loading_scene.h"

#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/screens/main_layer_z.h"
#include "shell/preloading.h"
#include "widgets/kit.h"
#include "widgets/pictures/numbered_frames.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace {

constexpr char kCharacterSheet[] = "spritesheets/Yarvel_Character_Loading.plist";
constexpr int kFrameCount = 7;

// Plays backwards if first is greater than last. At 0.142 seconds per frame, the seven frames take
// about one second.
Action playCharacterFrames(int first, int last) { return playFrames("yarvel_loading", first, last, 0.142f); }

}  // namespace

Ref<Scene> LoadingScene::createScene() { return create<Scene>(create<LoadingScene>()); }

void LoadingScene::switchScene() { controller().navigation().showGameSelection(); }

void LoadingScene::animateInTransitionalClouds() {
    put(*this, create<CloudCurtain>(), {}, main_layer_z::kClouds)->close(1);
    run(sequence(wait(2), call([this] { switchScene(); })));
}

void LoadingScene::onEnterStage() {
    // A repeated call must not build the nodes a second time.
    if (isOnStage()) return;
    Layer::onEnterStage();
    loadSplashSpriteSheets();
    loadGameSpriteSheets();
    preloadSounds();
    startReportingNetworkState();

    addChild(makeSky());
    const auto clouds = create<DriftingClouds>(6.7f);
    // Shifts the band so that the lower edge of the clouds lies at half the screen's height.
    const auto band = put(*this, create<Node>(), {0, height() / 2 - clouds->bottomEdge()});
    put(*band, clouds)->setDrifting(true);

    // The sheet must be loaded before findSheetFrame() looks for a frame in it.
    addSpriteSheet(kCharacterSheet);
    character_ = putInCenter(*this, Sprite::fromFrame(findSheetFrame("yarvel_loading1.png")));
    putBelow(*character_, makeLabel("LOADING...", fonts::kMedium, 25, colors::black), 15);
    animateCharacter();
}

void LoadingScene::animateCharacter() {
    character_->run(sequence(playCharacterFrames(1, kFrameCount), call([this] { animateInReverse(); })));
}

void LoadingScene::animateInReverse() {
    character_->run(sequence(playCharacterFrames(kFrameCount, 1), call([this] { animateCharacter(); })));
}

void LoadingScene::onLeaveStage() {
    if (!isOnStage()) return;
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    removeSpriteSheet(kCharacterSheet);
    Layer::onLeaveStage();
}
