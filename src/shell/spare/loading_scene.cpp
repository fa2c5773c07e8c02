#include "shell/spare/loading_scene.h"

#include "controller/game_controller.h"
#include "shell/preloading.h"
#include "widgets/kit.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace {
constexpr char kCharacterSheet[] = "spritesheets/Yarvel_Character_Loading.plist";
}

Ref<Scene> LoadingScene::createScene() { return create<Scene>(create<LoadingScene>()); }

void LoadingScene::switchScene() { GameController::getDelegate()->showGameSelection(); }

void LoadingScene::animateInTransitionalClouds() {
    put(*this, create<CloudCurtain>(), {}, CloudCurtain::kZ)->close(1);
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
    const auto band = put(*this, create<Node>(), {0, clouds->children().front()->height() - height() / 2});
    put(*band, clouds)->setDrifting(true);
    animateCharacter();
}

void LoadingScene::animateCharacter() {
    addSheet(kCharacterSheet);
    std::vector<Ref<Frame>> thereAndBack;
    for (const int pose : {1, 2, 3, 4, 5, 6, 7, 7, 6, 5, 4, 3, 2, 1}) {
        thereAndBack.push_back(frame("yarvel_loading" + std::to_string(pose) + ".png"));
    }
    const auto character = putInMiddle(*this, create<Sprite>());
    character->setFrame(thereAndBack.front());
    character->run(forever(animate(create<FrameAnimation>(std::move(thereAndBack), 0.142f))));
    putBelow(*character, makeLabel("LOADING...", fonts::kMedium, 25, colors::black), 15);
}

void LoadingScene::leave() {
    if (!isOnStage()) return;
    GameController::getDelegate()->resetPopUpWhenSwitchingScenes();
    removeSheet(kCharacterSheet);
    Layer::leave();
}
