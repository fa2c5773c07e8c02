#pragma once

#include <array>
#include <cstring>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/call_list.h"
#include "engine/core/handler.h"
#include "engine/core/object.h"

// Timers and per-frame updates, called by the frame step in the order in which they were started. Nodes
// have the same words as members; this is for other owners: scheduler().schedule(*this, "energy", 1, ...).
// A timer never keeps its owner alive and ends with it. A node's timers rest while it is off the stage.
namespace engine {

class Node;

// One owner's timers are told apart by a name or by a member function.
class TimerId {
public:
    TimerId(const char* name) : name_(name) {}
    TimerId(std::string name) : name_(std::move(name)) {}
    template <typename Member>
    requires std::is_member_function_pointer_v<Member> TimerId(Member member) : name_(typeid(Member).name()) {
        static_assert(sizeof member <= sizeof member_);
        std::memcpy(member_.data(), &member, sizeof member);
    }
    friend bool operator==(const TimerId&, const TimerId&) = default;

private:
    std::string name_;
    std::array<unsigned char, 2 * sizeof(void*)> member_{};
};

// Called with the seconds since its last call.
using TimerFunction = Handler<float>;

class Scheduler {
public:
    Scheduler();
    ~Scheduler();

    // First called after one full interval, then again every interval; 0 = every step. Scheduling a
    // running timer again keeps one timer with the new interval, counted from now.
    void schedule(Object& owner, TimerId id, float interval, TimerFunction function);
    // Called once; it is already unscheduled then.
    void scheduleOnce(Object& owner, TimerId id, float delay, TimerFunction function);
    void unschedule(const Object& owner, const TimerId& id);
    bool isScheduled(const Object& owner, const TimerId& id) const;

    // Node::update(dt) in every step.
    void scheduleUpdate(Node& node);
    void unscheduleUpdate(const Node& node);

    // The owner's timers and its update, not those of its children.
    void unscheduleAll(const Object& owner);

    // Of timers and updates, for tests.
    int count() const { return timers_.count() + updates_.count(); }

    // For the frame step.
    void step(float dt);

private:
    struct Timer;
    struct Update;
    void start(Object& owner, TimerId id, float interval, bool once, TimerFunction function);
    void advance(Timer& timer, float dt);

    CallList<Update> updates_;
    CallList<Timer> timers_;
};

Scheduler& scheduler();

}  // namespace engine
