/*
 * Builds a sky gradient, drifting clouds and a road. The clouds are two copies of one picture side
 * by side. Each update moves the node first, because `updatePosition` then tests the new positions
 * and wraps a copy that has left the screen.
 */
#include "widgets/scenery/scenery.h"

#include "widgets/kit.h"

using namespace engine;

Ref<GradientLayer> makeSky() { return create<GradientLayer>(palette::kSkyTop, palette::kSkyBottom); }

DriftingClouds::DriftingClouds(float pointsPerFrame) : pointsPerFrame_(pointsPerFrame) {
    for (const float place : {0.0f, 1.0f}) {
        const auto clouds = Sprite::fromFile("clouds.png");
        clouds->setAnchor({0, 0});
        bottomEdge_ = visibleSize().height - clouds->height();
        addChild(clouds, 1, Vec2{1, 0}, Vec2{place * clouds->width(), bottomEdge_});
    }
}

void DriftingClouds::setDrifting(bool drifting) {
    if (drifting) {
        scheduleUpdate();
    } else {
        unscheduleUpdate();
    }
}

void DriftingClouds::setPicture(const Ref<Texture>& picture) {
    if (!picture) return;
    setTextureOfChildren(picture, Rect({}, picture->size()));
    // The second copy starts one picture width from the origin, so its offset must follow the new
    // width.
    setOffset(*children()[1], {picture->size().width, bottomEdge_});
}

void DriftingClouds::update(float seconds) {
    constexpr float kFramesPerSecond = 30;
    // With 3 points per frame, an update of 0.1 seconds shifts the clouds by -9, whatever the real
    // frame rate is.
    const Vec2 drift{-pointsPerFrame_ * kFramesPerSecond * seconds, 0};
    setPosition(position() + drift);
    updatePosition(drift);
}

Road::Road(float height, float stripeHeight) : ColorLayer(palette::kInk, {visibleSize().width, height}) {
    put(*this, create<ColorLayer>(palette::kRoadStripe, Size{width(), stripeHeight}), {0, height});
}
