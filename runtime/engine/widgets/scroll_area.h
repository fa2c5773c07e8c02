#pragma once

#include "engine/scene/node.h"

// A view onto a larger inner area that the finger drags, or the wheel: the common part of lists and scroll strips.
// Placed by its lower left corner until an anchor is set. It clips what it shows and limits touches to its view. It
// claims and swallows touches that nothing in it took. Beyond 10 points a touch becomes a drag. Then it belongs to the
// area alone, even if others had claimed it, too. Let go in motion, the area rolls on.
namespace engine {

class ScrollArea : public Node {
public:
    // None: it only clips, and takes no touches.
    enum class Direction { Vertical, Horizontal, None };

    ScrollArea(Size viewSize, Direction direction);

    // The view is the content size. What lies at its start, the top or the left, stays there when either
    // size changes.
    void setContentSize(Size size) override;
    void setInnerSize(Size size);
    Size innerSize() const { return inner_->contentSize(); }

    // Where the inner area's lower left corner lies in the view, kept within the limits. In a vertical area
    // the minimum shows its top. What does not fill the view lies at its start.
    void setOffset(Vec2 offset);
    void scrollTo(Vec2 offset);  // in 0.2 s
    Vec2 offset() const { return inner_->position(); }
    Vec2 minOffset() const { return Vec2{width(), height()} - innerSize().at(1, 1); }
    Vec2 maxOffset() const { return {}; }

    // Can be dragged past its ends and springs back.
    void setBounces(bool bounces) { bounces_ = bounces; }
    // Off: takes no touches and lets everything through.
    void setTouchable(bool touchable) { touchable_ = touchable; }

    void enter() override;
    std::optional<ClipShape> clip() const override;

protected:
    Node& inner() const { return *inner_; }
    Direction direction() const { return direction_; }
    // After each change of the offset or of a size.
    virtual void scrolled() {}
    // A touch has ended without a drag.
    virtual void tapped(const Touch&) {}

private:
    void hearTouches();
    void hearWheel();
    Vec2 withinLimits(Vec2 offset) const;
    void place(Vec2 offset);
    void drag(Touch& touch);
    void measurePace(float dt);
    void letGo();
    void rollOn();

    Ref<Node> inner_;
    Direction direction_;
    bool bounces_ = true;
    bool touchable_ = true;
    bool dragged_ = false;
    Vec2 draggedBy_;  // since the last frame
    Vec2 pace_;       // of the finger, in points a second
    ActionRun glide_;
};

// Its children, their list and look-up belong to the inner area.
class ScrollStrip : public ScrollArea {
public:
    ScrollStrip(Size viewSize, Size innerSize, Direction direction = Direction::Horizontal);

protected:
    Node& holder() override { return inner(); }
};

}  // namespace engine
