#pragma once

#include "engine/scene/color_layer.h"
#include "widgets/scenery/infinite_parallax_node.h"

// Backgrounds that several screens share:
//
//     addChild(makeSky());
//     put(*this, create<DriftingClouds>(3))->setDrifting(true);
//     road_ = put(*this, create<Road>(170, 7), {}, 100);

// Creates a colour gradient that fills the screen.
engine::Ref<engine::GradientLayer> makeSky();

// Clouds along the top edge of the screen. They move only after `setDrifting(true)`.
class DriftingClouds : public InfiniteParallaxNode {
public:
    explicit DriftingClouds(float pointsPerFrame);

    void setDrifting(bool drifting);
    // Replaces the picture of the clouds, for example with the picture of a theme.
    void setPicture(const engine::Ref<engine::Texture>& picture);

    void update(float seconds) override;

private:
    float pointsPerFrame_;
    float bottomEdge_ = 0;

public:  // The rest of this class is unused so far, but kept for later features.
    float bottomEdge() const { return bottomEdge_; }
};

// The dark road at the bottom of the screen, as wide as the screen. A yellow stripe lies directly above it.
class Road : public engine::ColorLayer {
public:
    Road(float height, float stripeHeight);
};
