#pragma once

#include "engine/scene/layer.h"
#include "engine/scene/scene.h"

// An unused start scene, kept for later features. It animates the mascot below drifting clouds while the game loads.
class LoadingScene : public engine::Layer {
public:
    static engine::Ref<engine::Scene> createScene();

    // Both functions open the lobby. The second one closes a curtain of clouds first.
    void switchScene();
    void animateInTransitionalClouds();

    void onEnterStage() override;
    void onLeaveStage() override;

private:
    void animateCharacter();
    void animateInReverse();

    engine::Ref<engine::Node> character_;
};
