#include "engine/pictures/progress_node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/canvas.h"

namespace engine {
namespace {

// Returns the outline of a sector of the box: first the center of the box, then points on its border, clockwise from
// the middle of the top. `share` is the part of a full turn that the sector covers. Corners beyond the end of the
// sector are moved to its end.
std::array<Vec2, 7> sectorOutline(Size box, float share) {
    const auto onBorder = [&](float turn) {
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const Vec2 direction{std::sin(angle), std::cos(angle)};
        const float reach = std::min(box.width / 2 / std::max(std::abs(direction.x), 1e-6f),
                                     box.height / 2 / std::max(std::abs(direction.y), 1e-6f));
        return box.at(0.5f, 0.5f) + direction * reach;
    };
    const float corner = std::atan2(box.width, box.height) / (2 * std::numbers::pi_v<float>);
    const auto upTo = [&](float turn) { return onBorder(std::min(turn, share)); };
    return {box.at(0.5f, 0.5f),  upTo(0),          upTo(corner), upTo(0.5f - corner),
            upTo(0.5f + corner), upTo(1 - corner), upTo(1)};
}

}  // namespace

ProgressNode::ProgressNode(Ref<Sprite> sprite, Shape shape) : sprite_(std::move(sprite)), shape_(shape) {
    setAnchor({0.5f, 0.5f});
    if (!sprite_) return;
    setContentSize(sprite_->contentSize());
    setColor(sprite_->color());
    setOpacity(sprite_->opacity());
}

void ProgressNode::setPercentage(float percentage) { percentage_ = percentage > 0 ? std::min(percentage, 100.0f) : 0; }

void ProgressNode::draw(Canvas& canvas) const {
    if (!sprite_ || !sprite_->texture() || percentage_ <= 0) return;
    const Texture& texture = *sprite_->texture();
    const float share = percentage_ / 100;
    Rect target({}, contentSize());
    Rect source = sprite_->drawnTextureRect();
    if (shape_ == Shape::Ring && share < 1) {
        canvas.drawPicturePart(texture, target, source, canvas.tint(), sectorOutline(target.size(), share));
        return;
    }
    if (shape_ == Shape::Bar) {
        target.width *= share;
        source.width *= share;
    }
    canvas.drawPicture(texture, target, source, canvas.tint());
}

}  // namespace engine
