#pragma once

#include "engine/pictures/sprite.h"

// Shows a part of a sprite, by percentage: a bar grows from left to right, a ring clockwise from 12 o'clock.
namespace engine {

class ProgressNode : public Node {
public:
    enum class Shape { Bar, Ring };

    // It has the sprite's size, colour and opacity.
    explicit ProgressNode(Ref<Sprite> sprite, Shape shape = Shape::Bar);

    // Kept within 0 and 100; what is no number counts as 0.
    void setPercentage(float percentage);
    float percentage() const { return percentage_; }
    const Ref<Sprite>& sprite() const { return sprite_; }

    void draw(Canvas& canvas) const override;

private:
    Ref<Sprite> sprite_;
    Shape shape_;
    float percentage_ = 0;
};

// From the percentage shown when it begins.
Action progressTo(float seconds, float percentage);

}  // namespace engine
