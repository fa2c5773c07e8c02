#pragma once

#include "engine/node.h"

// A view onto a larger inner area that the finger drags: the common part of lists and scroll strips. Placed
// by its lower left corner until an anchor is set. It clips what it shows and limits touches to its view.
// Beyond 10 points a touch becomes a drag, which the area takes over from whatever it began on.
namespace engine {

class ScrollArea : public Node {
public:
    enum class Direction { Vertical, Horizontal, None };

    ScrollArea(Size viewSize, Direction direction);

    // The view is the content size. The first visible row stays in place when it changes.
    void setInnerSize(Size size);
    Size innerSize() const { return inner_->contentSize(); }

    // Where the inner area's lower left corner lies in the view, kept within the limits. In a vertical area
    // the minimum shows its top.
    void setOffset(Vec2 offset);
    void scrollTo(Vec2 offset);  // in 0.2 s
    Vec2 offset() const { return inner_->position(); }
    Vec2 minOffset() const;
    Vec2 maxOffset() const;

    void setClips(bool clips) { clips_ = clips; }
    // Can be dragged past its ends and springs back.
    void setBounces(bool bounces) { bounces_ = bounces; }
    // Off: takes no touches and lets everything through.
    void setTouchable(bool touchable) { touchable_ = touchable; }

    void setContentSize(Size size) override;
    std::optional<ClipShape> clip() const override;

protected:
    Node& inner() const { return *inner_; }
    // After each change of the offset.
    virtual void scrolled() {}
    // A touch that ended where it began, without a drag.
    virtual void tapped(Vec2 /*worldPoint*/) {}

private:
    Ref<Node> inner_;
    Direction direction_;
    bool clips_ = true;
    bool bounces_ = true;
    bool touchable_ = true;
};

// Its children, their list and look-up belong to the inner area.
class ScrollStrip : public ScrollArea {
public:
    ScrollStrip(Size viewSize, Size innerSize, Direction direction = Direction::Horizontal);

protected:
    Node& holder() override { return inner(); }
};

}  // namespace engine
