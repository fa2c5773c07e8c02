#include "engine/widgets/scroll_area.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/canvas.h"

namespace engine {
namespace {

constexpr float kDragThreshold = 10;
constexpr float kScrollSeconds = 0.2f;
constexpr float kInertiaSeconds = 0.9f;
constexpr float kMinInertiaSpeed = 200;  // points per second

}  // namespace

ScrollArea::ScrollArea(Size viewSize, Direction direction) : innerArea_(create<Node>()), direction_(direction) {
    Node::setContentSize(viewSize);
    setClipsTouches(true);
    addDirectChild(innerArea_);
    if (direction == Direction::None) return;
    addTouchListeners();
    addWheelListener();
}

void ScrollArea::addWheelListener() {
    auto wheel = create<WheelListener>();
    wheel->turned = [this](Vec2 point, float points) {
        if (!touchable_ || !containsPoint(point)) return false;
        setOffset(offset() + (direction_ == Direction::Vertical ? Vec2{0, points} : Vec2{-points, 0}));
        return true;
    };
    addListener(wheel);
}

void ScrollArea::addTouchListeners() {
    const auto listenOn = [this](Node& node, auto takes) {
        auto touches = create<TouchListener>();
        touches->swallowsTouches = true;
        touches->began = [this, takes](Touch& touch) {
            if (!touchable_ || !containsPoint(touch.location()) || !takes()) return false;
            // A touch that stops a scrolling area counts as a drag, so that it does not tap a row.
            isDragging_ = scrollAction_.isRunning();
            scrollAction_.stop();
            dragDistance_ = dragVelocity_ = {};
            schedule(&ScrollArea::measureDragVelocity, 0);
            return true;
        };
        touches->moved = [this](Touch& touch) { drag(touch); };
        touches->ended = [this](Touch& touch) {
            endDrag();
            if (!isDragging_) onTapped(touch);
        };
        touches->cancelled = [this](Touch&) { endDrag(); };
        node.addListener(touches);
    };
    listenOn(*this, [] { return true; });
    // The overlay is in front of the rows. While the area is scrolling, the overlay receives a touch before the buttons
    // in the rows, so that the touch taps no button.
    const auto overlay = create<Node>();
    addDirectChild(overlay, 1);
    listenOn(*overlay, [this] { return scrollAction_.isRunning(); });
}

void ScrollArea::setContentSize(Size size) {
    const float grown = direction_ == Direction::Vertical ? size.height - height() : 0;
    Node::setContentSize(size);
    setOffset(offset() + Vec2{0, grown});
}

void ScrollArea::setInnerSize(Size size) {
    const float grown = direction_ == Direction::Vertical ? size.height - innerSize().height : 0;
    innerArea_->setContentSize(size);
    setOffset(offset() - Vec2{0, grown});
}

Vec2 ScrollArea::clampOffset(Vec2 offset) const {
    const Vec2 lowest = minOffset();
    const auto keep = [](float wanted, float low, float start) {
        return low >= 0 ? start : std::clamp(wanted, low, 0.0f);
    };
    return {keep(offset.x, lowest.x, 0), keep(offset.y, lowest.y, direction_ == Direction::Vertical ? lowest.y : 0)};
}

void ScrollArea::setOffset(Vec2 offset) {
    scrollAction_.stop();
    applyOffset(clampOffset(offset));
}

void ScrollArea::scrollTo(Vec2 offset) {
    scrollAction_.stop();
    const Action glide = tween(kScrollSeconds, [this, target = clampOffset(offset)](Node&) {
        return [this, target, start = this->offset()](float way) { applyOffset(start + (target - start) * way); };
    });
    scrollAction_ = innerArea_->run(easeOut(glide, 2));
}

void ScrollArea::applyOffset(Vec2 offset) {
    innerArea_->setPosition(offset);
    onScrolled();
}

void ScrollArea::drag(Touch& touch) {
    Vec2 from = touch.previousLocation();
    if (!isDragging_) {
        from = touch.start();
        const Vec2 distance = touch.location() - from;
        if (std::hypot(distance.x, distance.y) <= kDragThreshold) return;
        isDragging_ = true;
        touch.claimExclusively();
    }
    Vec2 distance = toNode(touch.location()) - toNode(from);
    (direction_ == Direction::Vertical ? distance.x : distance.y) = 0;
    dragDistance_ += distance;
    applyOffset(bounces_ ? offset() + distance : clampOffset(offset() + distance));
}

// Averages the speed over several frames, because the number of touch events varies from frame to frame.
void ScrollArea::measureDragVelocity(float dt) {
    if (dt > 0) dragVelocity_ = (dragVelocity_ + std::exchange(dragDistance_, {}) * (1 / dt)) * 0.5f;
}

void ScrollArea::endDrag() {
    unschedule(&ScrollArea::measureDragVelocity);
    const Vec2 rest = clampOffset(offset());
    if (rest != offset()) {
        scrollTo(rest);
    } else {
        startInertia();
    }
}

// After a fast movement of the finger, lets the area scroll on at the same speed and slow down evenly. Near an end of
// the area, it slows down faster.
void ScrollArea::startInertia() {
    const float speed = std::hypot(dragVelocity_.x, dragVelocity_.y);
    if (speed < kMinInertiaSpeed) return;
    const Vec2 distance = clampOffset(offset() + dragVelocity_ * (kInertiaSeconds / 2)) - offset();
    scrollAction_ = innerArea_->run(tween(2 * std::hypot(distance.x, distance.y) / speed, [this, distance](Node&) {
        return [this, distance, start = offset()](float time) { applyOffset(start + distance * (time * (2 - time))); };
    }));
}

void ScrollArea::onEnterStage() {
    // Ends a drag that was interrupted because the area left the stage.
    unschedule(&ScrollArea::measureDragVelocity);
    if (offset() != clampOffset(offset())) setOffset(offset());
    Node::onEnterStage();
}

std::optional<ClipShape> ScrollArea::clipShape() const { return ClipShape(); }

ScrollContainer::ScrollContainer(Size viewSize, Size innerSize, Direction direction) : ScrollArea(viewSize, direction) {
    setInnerSize(innerSize);
}

}  // namespace engine
