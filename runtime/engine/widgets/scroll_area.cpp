#include "engine/widgets/scroll_area.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/canvas.h"

namespace engine {
namespace {

constexpr float kDragBegins = 10;
constexpr float kGlideSeconds = 0.2f;
constexpr float kRollSeconds = 0.9f;
constexpr float kSlowestRoll = 200;  // points per second

}  // namespace

ScrollArea::ScrollArea(Size viewSize, Direction direction) : inner_(create<Node>()), direction_(direction) {
    Node::setContentSize(viewSize);
    setLimitsTouches(true);
    addOwnChild(inner_);
    if (direction == Direction::None) return;
    hearTouches();
    hearWheel();
}

void ScrollArea::hearWheel() {
    auto wheel = create<WheelListener>();
    wheel->turned = [this](Vec2 point, float points) {
        if (!touchable_ || !covers(point)) return false;
        setOffset(offset() + (direction_ == Direction::Vertical ? Vec2{0, points} : Vec2{-points, 0}));
        return true;
    };
    addListener(wheel);
}

void ScrollArea::hearTouches() {
    const auto hear = [this](Node& node, auto takes) {
        auto touches = create<TouchListener>();
        touches->swallows = true;
        touches->began = [this, takes](Touch& touch) {
            if (!touchable_ || !covers(touch.location()) || !takes()) return false;
            // A touch that stops a scrolling area counts as a drag, so that it does not tap a row.
            dragged_ = glide_.isRunning();
            glide_.stop();
            draggedBy_ = pace_ = {};
            schedule(&ScrollArea::measurePace, 0);
            return true;
        };
        touches->moved = [this](Touch& touch) { drag(touch); };
        touches->ended = [this](Touch& touch) {
            letGo();
            if (!dragged_) tapped(touch);
        };
        touches->cancelled = [this](Touch&) { letGo(); };
        node.addListener(touches);
    };
    hear(*this, [] { return true; });
    // The overlay covers the rows. While the area is scrolling, the overlay receives a touch before the buttons in the
    // rows, so that the touch only stops the scrolling.
    const auto lid = create<Node>();
    addOwnChild(lid, 1);
    hear(*lid, [this] { return glide_.isRunning(); });
}

void ScrollArea::setContentSize(Size size) {
    const float grown = direction_ == Direction::Vertical ? size.height - height() : 0;
    Node::setContentSize(size);
    setOffset(offset() + Vec2{0, grown});
}

void ScrollArea::setInnerSize(Size size) {
    const float grown = direction_ == Direction::Vertical ? size.height - innerSize().height : 0;
    inner_->setContentSize(size);
    setOffset(offset() - Vec2{0, grown});
}

Vec2 ScrollArea::withinLimits(Vec2 offset) const {
    const Vec2 lowest = minOffset();
    const auto keep = [](float wanted, float low, float start) {
        return low >= 0 ? start : std::clamp(wanted, low, 0.0f);
    };
    return {keep(offset.x, lowest.x, 0), keep(offset.y, lowest.y, direction_ == Direction::Vertical ? lowest.y : 0)};
}

void ScrollArea::setOffset(Vec2 offset) {
    glide_.stop();
    place(withinLimits(offset));
}

void ScrollArea::scrollTo(Vec2 offset) {
    glide_.stop();
    const Action glide = change(kGlideSeconds, [this, target = withinLimits(offset)](Node&) {
        return [this, target, start = this->offset()](float way) { place(start + (target - start) * way); };
    });
    glide_ = inner_->run(easeOut(glide, 2));
}

void ScrollArea::place(Vec2 offset) {
    inner_->setPosition(offset);
    scrolled();
}

void ScrollArea::drag(Touch& touch) {
    Vec2 from = touch.previous();
    if (!dragged_) {
        from = touch.start();
        const Vec2 way = touch.location() - from;
        if (std::hypot(way.x, way.y) <= kDragBegins) return;
        dragged_ = true;
        touch.takeOver();
    }
    Vec2 way = toNode(touch.location()) - toNode(from);
    (direction_ == Direction::Vertical ? way.x : way.y) = 0;
    draggedBy_ += way;
    place(bounces_ ? offset() + way : withinLimits(offset() + way));
}

// Averages the speed over several frames, because the number of touch events varies from frame to frame.
void ScrollArea::measurePace(float dt) {
    if (dt > 0) pace_ = (pace_ + std::exchange(draggedBy_, {}) * (1 / dt)) * 0.5f;
}

void ScrollArea::letGo() {
    unschedule(&ScrollArea::measurePace);
    const Vec2 rest = withinLimits(offset());
    if (rest != offset()) {
        scrollTo(rest);
    } else {
        rollOn();
    }
}

// Lets the area scroll on at the speed of the finger and slow down evenly. Near an end of the area, it slows down
// faster.
void ScrollArea::rollOn() {
    const float speed = std::hypot(pace_.x, pace_.y);
    if (speed < kSlowestRoll) return;
    const Vec2 way = withinLimits(offset() + pace_ * (kRollSeconds / 2)) - offset();
    glide_ = inner_->run(change(2 * std::hypot(way.x, way.y) / speed, [this, way](Node&) {
        return [this, way, start = offset()](float time) { place(start + way * (time * (2 - time))); };
    }));
}

void ScrollArea::enter() {
    // Ends a drag that was interrupted because the area left the stage.
    unschedule(&ScrollArea::measurePace);
    if (offset() != withinLimits(offset())) setOffset(offset());
    Node::enter();
}

std::optional<ClipShape> ScrollArea::clip() const { return ClipShape(); }

ScrollStrip::ScrollStrip(Size viewSize, Size innerSize, Direction direction) : ScrollArea(viewSize, direction) {
    setInnerSize(innerSize);
}

}  // namespace engine
