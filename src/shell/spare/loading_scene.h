#pragma once

#include "engine/scene/layer.h"
#include "engine/scene/scene.h"

// Another first scene: the mascot hops under drifting clouds while the game loads.
class LoadingScene : public engine::Layer {
public:
    static engine::Ref<engine::Scene> createScene();

    // To the lobby: at once, or behind the curtain.
    void switchScene();
    void animateInTransitionalClouds();

    void enter() override;
    void leave() override;

private:
    void animateCharacter();
    void animateInReverse();

    engine::Ref<engine::Node> character_;
};
