#pragma once

#include "engine/scene/layer.h"

// Areas of one colour, or of two that run into each other.
namespace engine {

class ColorLayer : public Layer {
public:
    // As large as the visible size unless given. Its opacity is the colour's alpha.
    explicit ColorLayer(Color color);
    ColorLayer(Color color, Size size);

    void draw(Canvas& canvas) const override;
};

class GradientLayer : public Layer {
public:
    // (0, -1) runs from top to bottom, (0.5, 0.5) from the lower left to the upper right.
    GradientLayer(Color start, Color end, Vec2 direction = {0, -1});

    void draw(Canvas& canvas) const override;

private:
    Color start_;
    Color end_;
    Vec2 direction_;
};

}  // namespace engine
