#pragma once

#include "engine/scene/layer.h"

// Layers that are filled with one colour or with a gradient between two colours.
namespace engine {

class ColorLayer : public Layer {
public:
    // Without `size`, the layer is as large as the visible area of the screen. The alpha of the colour becomes the
    // opacity of the layer.
    explicit ColorLayer(Color color);
    ColorLayer(Color color, Size size);

    void draw(Canvas& canvas) const override;
};

class GradientLayer : public Layer {
public:
    // The direction (0, -1) runs from top to bottom, and (0.5, 0.5) from the lower left to the upper right.
    GradientLayer(Color start, Color end, Vec2 direction = {0, -1});

    void draw(Canvas& canvas) const override;

private:
    Color startColor_;
    Color endColor_;
    Vec2 direction_;
};

}  // namespace engine
