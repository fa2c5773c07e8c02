#pragma once

#include "engine/pictures/sprite.h"

// Shows a part of a sprite that depends on a percentage. A bar grows from left to right, a ring clockwise from 12
// o'clock.
namespace engine {

class ProgressNode : public Node {
public:
    enum class Shape { Bar, Ring };

    // Copies the size, colour and opacity of the sprite.
    explicit ProgressNode(Ref<Sprite> sprite, Shape shape = Shape::Bar);

    // Limits the value to the range from 0 to 100. NaN becomes 0.
    void setPercentage(float percentage);
    float percentage() const { return percentage_; }
    const Ref<Sprite>& sprite() const { return sprite_; }

    void draw(Canvas& canvas) const override;

private:
    Ref<Sprite> sprite_;
    Shape shape_;
    float percentage_ = 0;
};

// Changes the percentage of a ProgressNode gradually, beginning at its current value.
Action progressTo(float seconds, float percentage);

}  // namespace engine
