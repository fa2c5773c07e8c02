#pragma once

#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/actions/actions.h"
#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "engine/core/object.h"
#include "engine/scene/events.h"
#include "engine/scene/scheduler.h"

// The base class of everything on a screen. A node is owned by its parent. Its actions, timers and listeners belong to
// it and end with it. A node is on the stage while it is part of the running scene, from onEnterStage() to
// onLeaveStage(). Main thread only.
//
// Drawing never changes a node: `draw` is const and receives a Canvas (canvas.h). The drawing order, and the transform,
// opacity and clipping of every node, are computed in drawing_order.h.
namespace engine {

class Canvas;
struct ClipShape;

// Returns a new number for Node::drawingRevision, higher than all previous numbers.
std::uint64_t newDrawingRevision();

class Node : public Object {
public:
    static constexpr int kNoTag = -1;

    Node() = default;
    ~Node() override;

    // ---- Tree. Children are sorted by z. A new child is placed over its siblings with the same z.
    //
    // A child that has another parent is moved here. Its actions and timers pause until it enters the stage again.
    void addChild(Ref<Node> child, int z = 0);
    void addChild(Ref<Node> child, int z, int tag);

    // CleanUp::Yes ends the actions, timers and listeners of the whole subtree. CleanUp::No pauses them until the node
    // enters the stage again.
    enum class CleanUp { No, Yes };
    void removeChild(const Ref<Node>& child, CleanUp cleanUp = CleanUp::Yes);
    void removeChild(int tag, CleanUp cleanUp = CleanUp::Yes);
    void removeAllChildren(CleanUp cleanUp = CleanUp::Yes);
    void removeFromParent(CleanUp cleanUp = CleanUp::Yes);

    Node* parent() const { return parent_; }
    const std::vector<Ref<Node>>& children() const { return childContainer().children_; }

    // Returns the first child with this tag: panel->child<Label>(545). Returns null if there is none, or if it belongs
    // to another class.
    template <typename T = Node>
    T* child(int tag) const {
        return as<T>(findChild(tag));
    }

    virtual void setTag(int tag) { tag_ = tag; }
    int tag() const { return tag_; }
    void setName(std::string name) { name_ = std::move(name); }
    const std::string& name() const { return name_; }

    // Sets the drawing order among the siblings. Places the node over the siblings with a lower or equal z.
    void setZ(int z);
    int z() const { return z_; }
    // A node is drawn over all nodes with a lower global z, wherever they are in the tree. The global z does not apply
    // to the children.
    void setGlobalZ(float z) { globalZ_ = z; }
    float globalZ() const { return globalZ_; }

    // ---- Position and size. The position refers to the anchor point, in the coordinate space of the parent.
    virtual void setPosition(Vec2 position) { position_ = position; }
    Vec2 position() const { return position_; }
    void setX(float x) { setPosition({x, position_.y}); }
    void setY(float y) { setPosition({position_.x, y}); }
    float x() const { return position_.x; }
    float y() const { return position_.y; }

    // The anchor is given in fractions of the content size. Scale and rotation use it as their center. If the anchor
    // does not affect the position, as in layers, the position refers to the lower left corner.
    void setAnchor(Vec2 anchor) { anchor_ = anchor; }
    void setAnchorAffectsPosition(bool affects) { anchorAffectsPosition_ = affects; }

    virtual void setContentSize(Size size) { contentSize_ = size; }
    virtual Size contentSize() const { return contentSize_; }
    float width() const { return contentSize().width; }
    float height() const { return contentSize().height; }
    // Returns the point at these fractions of the content size: label->setPosition(panel->at(0.5f, 0.8f)).
    Vec2 at(float xFraction, float yFraction) const { return contentSize().at(xFraction, yFraction); }

    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y) { scale_ = {x, y}; }
    void setScaleX(float scale) { scale_.x = scale; }
    float scale() const { return scale_.x; }
    float scaleX() const { return scale_.x; }
    float scaleY() const { return scale_.y; }
    void setRotation(float degreesClockwise) { rotation_ = degreesClockwise; }
    float rotation() const { return rotation_; }

    // World coordinates are those of the scene. toNode and toWorld convert between them and the coordinates of this
    // node. toParent converts to the coordinates of the parent. If this node or an ancestor has a scale of 0, toNode
    // returns a point that lies in no rectangle.
    Vec2 toNode(Vec2 worldPoint) const { return toWorld().inverse()(worldPoint); }
    Vec2 toWorld(Vec2 nodePoint) const { return toWorld()(nodePoint); }
    Transform toWorld() const;
    Transform toParent() const;
    // Returns whether a world point, such as the location of a touch, lies inside the content box.
    bool containsPoint(Vec2 worldPoint) const;
    // Returns the box around the scaled and rotated content, in the coordinate space of the parent.
    Rect bounds() const;

    // ---- Appearance. Hiding a node also hides its children. Its actions and timers continue.
    virtual void setVisible(bool visible) { visible_ = visible; }
    bool isVisible() const { return visible_; }
    // Returns true if neither this node nor any of its ancestors is hidden.
    bool isVisibleInTree() const;
    // The colour and the opacity are multiplied with what this node draws. By default they do not affect its children.
    virtual void setColor(Color color) { color_ = color; }
    Color color() const { return color_; }
    void setOpacity(int opacity);
    int opacity() const { return opacity_; }
    // Makes the opacity also affect the direct children, as in menus, menu items and clipping nodes.
    void setOpacityAffectsChildren(bool affects) { opacityAffectsChildren_ = affects; }
    bool opacityAffectsChildren() const { return opacityAffectsChildren_; }

    // ---- Lifecycle. Overrides must call the base function. Entering or leaving a second time has no effect.
    virtual void onEnterStage();
    virtual void onLeaveStage();
    bool isOnStage() const { return onStage_; }

    // ---- Actions and timers.
    ActionHandle run(Action action);
    void stopActions();

    // Starts a timer: schedule(&Lobby::moveClouds, 0.5f) or schedule("clouds", 0.5f, [this] { ... }). See scheduler.h.
    void schedule(TimerId id, float interval, TimerFunction function);
    void scheduleOnce(TimerId id, float delay, TimerFunction function);
    template <typename Owner, typename Result, typename... Seconds>
    void schedule(Result (Owner::*member)(Seconds...), float interval) {
        schedule(member, interval, {static_cast<Owner&>(*this), member});
    }
    template <typename Owner, typename Result, typename... Seconds>
    void scheduleOnce(Result (Owner::*member)(Seconds...), float delay) {
        scheduleOnce(member, delay, {static_cast<Owner&>(*this), member});
    }
    void unschedule(const TimerId& id) { scheduler().unschedule(*this, id); }
    bool isScheduled(const TimerId& id) const { return scheduler().isScheduled(*this, id); }
    void scheduleUpdate() { scheduler().scheduleUpdate(*this); }
    void unscheduleUpdate() { scheduler().unscheduleUpdate(*this); }
    void unscheduleAll() { scheduler().unscheduleAll(*this); }
    virtual void update(float) {}

    // ---- Input.
    void addListener(const Ref<Listener>& listener);
    const std::vector<Ref<Listener>>& listeners() const { return listeners_; }
    void removeListeners();
    // If set, touches that begin outside the content box of this node are not offered to its descendants. The same
    // applies to the mouse wheel.
    void setClipsTouches(bool clips) { clipsTouches_ = clips; }
    bool clipsTouches() const { return clipsTouches_; }

    // ---- Used by the renderer (canvas.h, drawing_order.h).
    virtual void draw(Canvas&) const {}
    // Lets the renderer reuse what a node has drawn in the previous frame, as long as this number, the transform and
    // the tint stay the same. This is useful for nodes that are slow to draw. The number comes from
    // newDrawingRevision(). With 0, the node is drawn again in every frame.
    virtual std::uint64_t drawingRevision() const { return 0; }
    // Returns the shape that clips the children, or nullopt if they are not clipped.
    virtual std::optional<ClipShape> clipShape() const;
    // Returns the direct children, even if `children` returns the children of an inner node.
    const std::vector<Ref<Node>>& directChildren() const { return children_; }

protected:
    // Returns the node to which children are added and in which they are looked up. A ScrollContainer returns its inner
    // area.
    virtual Node& childContainer() { return *this; }
    const Node& childContainer() const { return const_cast<Node*>(this)->childContainer(); }
    // Adds a child to this node itself instead of to childContainer(). A scroll area adds its inner node in this way.
    void addDirectChild(Ref<Node> child, int z = 0);

private:
    friend class Director;
    friend class Scheduler;
    friend class ActionPlayer;
    friend class Input;
    friend class Listener;
    // Returns whether an action or timer that was started in step `startedInStep` advances in the current step. This is
    // the case if it was started in an earlier step, and if this node has been on the stage since an earlier step.
    bool shouldAdvance(unsigned startedInStep) const;

    Node* findChild(int tag) const;
    void insert(const Ref<Node>& child);
    void detachChild(Ref<Node> child, CleanUp cleanUp);
    void cleanUp();

    Node* parent_ = nullptr;
    std::vector<Ref<Node>> children_;
    std::vector<Ref<Listener>> listeners_;
    std::string name_;
    int tag_ = kNoTag;
    int z_ = 0;
    float globalZ_ = 0;
    Vec2 position_;
    Vec2 anchor_;
    Vec2 scale_{1, 1};
    float rotation_ = 0;
    Size contentSize_;
    Color color_;
    std::uint8_t opacity_ = 255;
    bool anchorAffectsPosition_ = true;
    bool visible_ = true;
    bool opacityAffectsChildren_ = false;
    bool clipsTouches_ = false;
    bool onStage_ = false;
    unsigned stageEntryStep_ = 0;
    // How often the node has entered the stage. Input compares this number to notice that a node has left the stage and
    // entered it again. Such a node does not receive the rest of a touch that it claimed before.
    unsigned stageEntryCount_ = 0;
};

}  // namespace engine
