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

// Everything on a screen is a node, owned by its parent. Its actions, timers and listeners belong to it and
// end with it. "On stage" = it hangs under the running scene and has entered. Main thread only.
//
// Drawing never changes a node: `draw` is const and gets a Canvas (canvas.h). Where a node lies, in which
// order, how opaque and clipped by what, is worked out outside it (drawing.h).
namespace engine {

class Canvas;
struct ClipShape;

// For Node::look: higher than all before.
std::uint64_t newLook();

class Node : public Object {
public:
    static constexpr int kNoTag = -1;

    Node() = default;
    ~Node() override;

    // ---- Tree. Children are kept in drawing order: by z, then in order of adding.
    // A child that has a parent is moved here: its actions and timers rest in between.
    void addChild(Ref<Node> child, int z = 0);
    void addChild(Ref<Node> child, int z, int tag);

    // With clean-up, actions, timers and listeners of the whole subtree end. Without, they rest until the
    // node is added again.
    enum class CleanUp { No, Yes };
    void removeChild(const Ref<Node>& child, CleanUp cleanUp = CleanUp::Yes);
    void removeChild(int tag, CleanUp cleanUp = CleanUp::Yes);
    void removeAllChildren(CleanUp cleanUp = CleanUp::Yes);
    void removeFromParent(CleanUp cleanUp = CleanUp::Yes);

    Node* parent() const { return parent_; }
    const std::vector<Ref<Node>>& children() const { return holder().children_; }

    // The first direct child with this tag: panel->child<Label>(545). Null when there is none, or when it is of another
    // class.
    template <typename T = Node>
    T* child(int tag) const {
        return as<T>(findChild(tag));
    }

    virtual void setTag(int tag) { tag_ = tag; }
    int tag() const { return tag_; }
    void setName(std::string name) { name_ = std::move(name); }
    const std::string& name() const { return name_; }

    // It goes last among its new equals.
    void setZ(int z);
    int z() const { return z_; }
    // Higher is drawn over everything lower, whatever the tree. For this node alone, not its children.
    void setGlobalZ(float z) { globalZ_ = z; }
    float globalZ() const { return globalZ_; }

    // ---- Place. The position is where the anchor point lies in the parent's space.
    virtual void setPosition(Vec2 position) { position_ = position; }
    Vec2 position() const { return position_; }
    void setX(float x) { setPosition({x, position_.y}); }
    void setY(float y) { setPosition({position_.x, y}); }
    float x() const { return position_.x; }
    float y() const { return position_.y; }

    // In fractions of the content size. Where the anchor does not count for the position, as in layers,
    // scale and rotation still turn about it.
    void setAnchor(Vec2 anchor) { anchor_ = anchor; }
    Vec2 anchor() const { return anchor_; }
    void setAnchorCounts(bool counts) { anchorCounts_ = counts; }

    virtual void setContentSize(Size size) { contentSize_ = size; }
    virtual Size contentSize() const { return contentSize_; }
    float width() const { return contentSize().width; }
    float height() const { return contentSize().height; }
    // A point of the content by fractions, to place children: label->setPosition(panel->at(0.5f, 0.8f)).
    Vec2 at(float across, float up) const { return contentSize().at(across, up); }

    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y) { scale_ = {x, y}; }
    void setScaleX(float scale) { scale_.x = scale; }
    float scale() const { return scale_.x; }
    float scaleX() const { return scale_.x; }
    float scaleY() const { return scale_.y; }
    void setRotation(float degreesClockwise) { rotation_ = degreesClockwise; }
    float rotation() const { return rotation_; }

    // The world is the scene. With a scale of 0 on the way, toNode gives a point that lies nowhere.
    Vec2 toNode(Vec2 worldPoint) const { return toWorld().inverse()(worldPoint); }
    Vec2 toWorld(Vec2 nodePoint) const { return toWorld()(nodePoint); }
    Transform toWorld() const;
    Transform toParent() const;
    // Whether a world point, such as a touch, lies in the content box.
    bool covers(Vec2 worldPoint) const;
    // The box around it in the parent's space, scaled and rotated.
    Rect bounds() const;

    // ---- Looks. A hidden node hides its children, but its actions and timers go on.
    virtual void setVisible(bool visible) { visible_ = visible; }
    bool isVisible() const { return visible_; }
    // Neither it nor a node above it is hidden.
    bool isShown() const;
    // Colour and opacity multiply the node's own picture, not its children's.
    virtual void setColor(Color color) { color_ = color; }
    Color color() const { return color_; }
    void setOpacity(int opacity);
    int opacity() const { return opacity_; }
    // Then the opacity also counts for direct children. Menus, their items and clipping nodes do so.
    void setPassesOpacity(bool passes) { passesOpacity_ = passes; }
    bool passesOpacity() const { return passesOpacity_; }

    // ---- Life. Overrides call the base function. Entering and leaving twice does nothing.
    virtual void enter();
    virtual void leave();
    bool isOnStage() const { return onStage_; }

    // ---- Time.
    ActionRun run(Action action);
    void stopActions();

    // schedule(&Lobby::moveClouds, 0.5f) or schedule("clouds", 0.5f, [this] { ... }); see scheduler.h.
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
    // Its own ones only, or also those of all nodes below it.
    void removeListeners();
    void removeListenersOfTree();
    // Touches that begin outside the content box are then not offered below this node.
    void setLimitsTouches(bool limits) { limitsTouches_ = limits; }
    bool limitsTouches() const { return limitsTouches_; }

    // ---- For the drawing (canvas.h, drawing.h).
    virtual void draw(Canvas&) const {}
    // For nodes that are costly to draw: as long as this stays the same, and their place and tint, the renderer shows
    // what they drew before. From newLook(); 0 = drawn anew in each frame.
    virtual std::uint64_t look() const { return 0; }
    // What the children are clipped by; nothing here.
    virtual std::optional<ClipShape> clip() const;
    // The real children, also where `children` shows those of an inner node.
    const std::vector<Ref<Node>>& ownChildren() const { return children_; }

protected:
    // Where children go and are looked up: a scroll strip gives its inner area here.
    virtual Node& holder() { return *this; }
    const Node& holder() const { return const_cast<Node*>(this)->holder(); }
    // For the inner area itself and the like: passes holder() by.
    void addOwnChild(Ref<Node> child, int z = 0);

private:
    friend class Director;
    friend class Scheduler;
    friend class ActionPlayer;
    friend class Input;
    friend class Listener;
    // Whether a step's time counts for something of this node that was started in step `startedIn`: both it
    // and the node's time on stage must have begun before the step.
    bool countsInStep(unsigned startedIn) const;

    Node* findChild(int tag) const;
    void insert(const Ref<Node>& child);
    void take(Ref<Node> child, CleanUp cleanUp);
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
    bool anchorCounts_ = true;
    bool visible_ = true;
    bool passesOpacity_ = false;
    bool limitsTouches_ = false;
    bool onStage_ = false;
    unsigned enteredIn_ = 0;
    // How often it has entered. A touch that is claimed in one stay on the stage is not heard in the next.
    unsigned stays_ = 0;
};

}  // namespace engine
