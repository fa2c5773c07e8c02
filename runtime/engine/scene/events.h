#pragma once

#include <functional>

#include "engine/core/geometry.h"
#include "engine/core/object.h"

// Touch, key and mouse wheel events, and their listeners: node->addListener(listener). The listeners of the frontmost
// node are called first. Listeners of nodes off the stage are not called. Those of hidden nodes receive no new events.
// A listener is removed together with its node and does not keep the node alive, so its functions may use the node's
// `this`.
namespace engine {

class Node;
class Input;

// The base class of touch and key events.
class Event {
public:
    // The node whose listener is being called.
    Node& target() const { return *target_; }
    // Prevents further listeners from receiving the event. Works for keys and for touches that have just begun.
    void stop() { stopped_ = true; }
    bool isStopped() const { return stopped_; }

private:
    friend class Input;
    Node* target_ = nullptr;
    bool stopped_ = false;
};

class Touch : public Event {
public:
    // The positions are in world coordinates. Node::toNode converts them to the coordinates of a node.
    Vec2 location() const { return location_; }
    Vec2 previousLocation() const { return previousLocation_; }
    Vec2 start() const { return startLocation_; }

    // Cancels the touch for the other listeners that have claimed it. Only the listener that is being called receives
    // the rest of the touch. When called in `ended`, this affects only the listeners that are called later.
    void claimExclusively() { isClaimedExclusively_ = true; }

private:
    friend class Input;
    Vec2 location_, previousLocation_, startLocation_;
    bool isClaimedExclusively_ = false;
};

// The Escape key, and the back key of a phone.
inline constexpr int kBackKey = 6;

class KeyEvent : public Event {
public:
    explicit KeyEvent(int code) : code_(code) {}
    int code() const { return code_; }

private:
    int code_;
};

class Listener : public Object {
public:
    // Returns null if the listener is not attached to a node.
    Node* node() const { return node_; }
    void remove();

private:
    friend class Node;
    Node* node_ = nullptr;
};

class TouchListener : public Listener {
public:
    // `began` is also called for touches outside the node. To test whether the node was touched, use
    // touch.target().containsPoint(touch.location()). If `began` returns true, the listener claims the touch and
    // receives its later events, wherever it moves.
    std::function<bool(Touch&)> began;
    std::function<void(Touch&)> moved;
    std::function<void(Touch&)> ended;
    std::function<void(Touch&)> cancelled;

    // If set, a touch that this listener claims is not offered to further listeners. The flag is read after the call of
    // `began`, so `began` may change it.
    bool swallowsTouches = false;
};

class KeyListener : public Listener {
public:
    std::function<void(KeyEvent&)> released;
};

class WheelListener : public Listener {
public:
    // Receives the position of the pointer, and the distance in points by which the content under the pointer should
    // move up. If `turned` returns true, no further listener receives the event.
    std::function<bool(Vec2 worldPoint, float scrollDistance)> turned;
};

}  // namespace engine
