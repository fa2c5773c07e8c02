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
constexpr int kPoses = 7;

Action poses(int first, int last) { return playFrames("yarvel_loading", first, last, 0.142f); }

}  // namespace

Ref<Scene> LoadingScene::createScene() { return create<Scene>(create<LoadingScene>()); }

void LoadingScene::switchScene() { controller().navigation().showGameSelection(); }

void LoadingScene::animateInTransitionalClouds() {
    put(*this, create<CloudCurtain>(), {}, main_layer_z::kClouds)->close(1);
    run(sequence(wait(2), call([this] { switchScene(); })));
}

void LoadingScene::enter() {
    if (isOnStage()) return;
    Layer::enter();
    loadFirstSheets();
    loadGameSheets();
    preloadSounds();
    watchNetwork();

    addChild(makeSky());
    const auto clouds = create<DriftingClouds>(6.7f);
    const auto band = put(*this, create<Node>(), {0, height() / 2 - clouds->lowerEdge()});
    put(*band, clouds)->setDrifting(true);

    addSheet(kCharacterSheet);
    character_ = putInMiddle(*this, Sprite::fromFrame(frame("yarvel_loading1.png")));
    putBelow(*character_, makeLabel("LOADING...", fonts::kMedium, 25, colors::black), 15);
    animateCharacter();
}

void LoadingScene::animateCharacter() {
    character_->run(sequence(poses(1, kPoses), call([this] { animateInReverse(); })));
}

void LoadingScene::animateInReverse() {
    character_->run(sequence(poses(kPoses, 1), call([this] { animateCharacter(); })));
}

void LoadingScene::leave() {
    if (!isOnStage()) return;
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    removeSheet(kCharacterSheet);
    Layer::leave();
}
