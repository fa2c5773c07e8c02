#pragma once

#include <functional>

#include "engine/core/geometry.h"
#include "engine/core/object.h"

// Touches and keys, as listeners of a node hear them: node->addListener(listener). The node drawn in front
// hears first. Nodes that are off the stage or hidden hear nothing. A listener ends with its node and does
// not keep it alive, so its functions may use the node's `this`.
namespace engine {

class Node;
class Input;

// What every listener function gets.
class Event {
public:
    // The node whose listener is being called.
    Node& target() const { return *target_; }
    // No further listener is asked: of a touch that has begun, or of a key.
    void stop() { stopped_ = true; }
    bool isStopped() const { return stopped_; }

private:
    friend class Input;
    Node* target_ = nullptr;
    bool stopped_ = false;
};

class Touch : public Event {
public:
    // In world points; Node::toNode turns them into a node's own.
    Vec2 location() const { return location_; }
    Vec2 previous() const { return previous_; }
    Vec2 start() const { return start_; }

    // The other claimers get `cancelled`, and the listener being called goes on alone.
    void takeOver() { takenOver_ = true; }

private:
    friend class Input;
    Vec2 location_, previous_, start_;
    bool takenOver_ = false;
};

// Escape and the phone's back key.
inline constexpr int kBackKey = 6;

class Key : public Event {
public:
    explicit Key(int code) : code_(code) {}
    int code() const { return code_; }

private:
    int code_;
};

class Listener : public Object {
public:
    // Also while its own node is hidden. A hidden ancestor silences it all the same.
    bool worksWhileHidden = false;

    // Null when it is attached to none.
    Node* node() const { return node_; }
    void remove();

private:
    friend class Node;
    Node* node_ = nullptr;
};

class TouchListener : public Listener {
public:
    // True = claimed: the touch's later events come here, wherever it goes. No rectangle is tested before;
    // touch.target().covers(touch.location()) does that.
    std::function<bool(Touch&)> began;
    std::function<void(Touch&)> moved;
    std::function<void(Touch&)> ended;
    std::function<void(Touch&)> cancelled;

    // A touch that is claimed here is offered to no one behind. Read after `began`, which may set it.
    bool swallows = false;

    // With all functions and flags, for another node.
    Ref<TouchListener> copy() const;
};

class KeyListener : public Listener {
public:
    std::function<void(Key&)> released;
};

class WheelListener : public Listener {
public:
    // With the pointer's place, and how many points what lies there shall move up. True = nobody behind is asked.
    std::function<bool(Vec2 worldPoint, float points)> turned;
};

}  // namespace engine
