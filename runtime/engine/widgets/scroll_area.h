#pragma once

#include "engine/scene/node.h"

// Shows a part of a larger inner area, which the player scrolls with a finger or the mouse wheel. Base class of lists
// and scroll containers. It is positioned by its lower left corner until an anchor is set. It clips its content, and
// its children receive no touches that begin outside the view.
//
// The area also claims the touches on its children, unless they swallow them. A touch that has moved by more than 10
// points becomes a drag, and the area cancels it for all other listeners. If the finger is lifted during a fast
// movement, the area continues to scroll and slows down.
namespace engine {

class ScrollArea : public Node {
public:
    // None: the area clips its content, but the player cannot scroll it.
    enum class Direction { Vertical, Horizontal, None };

    ScrollArea(Size viewSize, Direction direction);

    // Set the size of the view, and the size of the inner area. If the new size allows it, a vertical area stays
    // scrolled by the same distance from its top, and a horizontal area from its left.
    void setContentSize(Size size) override;
    void setInnerSize(Size size);
    Size innerSize() const { return innerArea_->contentSize(); }

    // The offset is the position of the inner area's lower left corner in the view. Both functions limit it to the
    // range from minOffset() to maxOffset(). In a vertical area, minOffset() shows the top. An inner area that is
    // smaller than the view is placed at the top or the left of the view.
    void setOffset(Vec2 offset);
    void scrollTo(Vec2 offset);  // takes 0.2 s
    Vec2 offset() const { return innerArea_->position(); }
    Vec2 minOffset() const { return Vec2{width(), height()} - innerSize().at(1, 1); }
    Vec2 maxOffset() const { return {}; }

    // If true, the area can be dragged beyond its ends, and then springs back.
    void setBounces(bool bounces) { bounces_ = bounces; }
    // If false, the area ignores touches and the mouse wheel, and nodes behind it can receive them.
    void setTouchable(bool touchable) { touchable_ = touchable; }

    void onEnterStage() override;
    std::optional<ClipShape> clipShape() const override;

protected:
    Node& innerArea() const { return *innerArea_; }
    Direction direction() const { return direction_; }
    // Called after each change of the offset or of a size.
    virtual void onScrolled() {}
    // Called when a touch has ended without a drag.
    virtual void onTapped(const Touch&) {}

private:
    void addTouchListeners();
    void addWheelListener();
    Vec2 clampOffset(Vec2 offset) const;
    void applyOffset(Vec2 offset);
    void drag(Touch& touch);
    void measureDragVelocity(float dt);
    void endDrag();
    void startInertia();

    Ref<Node> innerArea_;
    Direction direction_;
    bool bounces_ = true;
    bool touchable_ = true;
    bool isDragging_ = false;
    Vec2 dragDistance_;  // since the last frame
    Vec2 dragVelocity_;  // of the finger, in points per second
    ActionHandle scrollAction_;
};

// A scroll area for any content. Functions that add, remove or look up children use the inner area.
class ScrollContainer : public ScrollArea {
public:
    ScrollContainer(Size viewSize, Size innerSize, Direction direction = Direction::Horizontal);

protected:
    Node& childContainer() override { return innerArea(); }
};

}  // namespace engine
