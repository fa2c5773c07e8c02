#pragma once

#include "engine/scene/color_layer.h"
#include "widgets/scenery/infinite_parallax_node.h"

// The world behind the screens:
//
//     addChild(makeSky());
//     put(*this, create<DriftingClouds>(3))->setDrifting(true);
//     road_ = put(*this, create<Road>(170, 7), {}, 100);

// As large as the screen.
engine::Ref<engine::GradientLayer> makeSky();

// Clouds along the top edge. They stand still until they are told to drift.
class DriftingClouds : public InfiniteParallaxNode {
public:
    explicit DriftingClouds(float pointsPerFrame);

    void setDrifting(bool drifting);
    // Those of a theme.
    void setPicture(const engine::Ref<engine::Texture>& picture);

    void update(float seconds) override;

private:
    float pointsPerFrame_;
    float lowerEdge_ = 0;

public:  // Spare: nothing calls these.
    float lowerEdge() const { return lowerEdge_; }
};

// The dark band at the bottom, as wide as the screen. Its yellow stripe lies on top of its `height`.
class Road : public engine::ColorLayer {
public:
    Road(float height, float stripeHeight);
};
