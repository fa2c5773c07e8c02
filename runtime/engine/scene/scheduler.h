#pragma once

#include <array>
#include <cstring>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/object.h"
#include "engine/core/reentrant_list.h"

// Timers and per-frame updates. The frame step first calls the updates and then the timers, both in the order in which
// they were started. Nodes have member functions for this; other owners call scheduler().schedule(*this, "energy", 1,
// ...). A timer does not keep its owner alive and ends with it. The timers and the update of a node pause while it is
// off the stage.
namespace engine {

class Node;

// Identifies one of the timers of an owner, by a name or by a member function.
class TimerId {
public:
    TimerId(const char* name) : name_(name) {}
    TimerId(std::string name) : name_(std::move(name)) {}
    template <typename Member>
    requires std::is_member_function_pointer_v<Member> TimerId(Member member) : name_(typeid(Member).name()) {
        static_assert(sizeof member <= sizeof memberFunctionBytes_);
        std::memcpy(memberFunctionBytes_.data(), &member, sizeof member);
    }
    friend bool operator==(const TimerId&, const TimerId&) = default;

private:
    std::string name_;
    std::array<unsigned char, 2 * sizeof(void*)> memberFunctionBytes_{};
};

// Receives the seconds since its last call, or since the start of the timer. Pauses do not count.
using TimerFunction = Callback<float>;

class Scheduler {
public:
    Scheduler();
    ~Scheduler();

    // Calls `function` every `interval` seconds, but at most once in each step. With an interval of 0, calls it in
    // every step. Scheduling a running timer again replaces it and restarts its interval.
    void schedule(Object& owner, TimerId id, float interval, TimerFunction function);
    // Calls `function` once. The timer is already unscheduled during the call.
    void scheduleOnce(Object& owner, TimerId id, float delay, TimerFunction function);
    void unschedule(const Object& owner, const TimerId& id);
    bool isScheduled(const Object& owner, const TimerId& id) const;

    // Calls Node::update(dt) in every step.
    void scheduleUpdate(Node& node);
    void unscheduleUpdate(const Node& node);

    // Stops all timers and the update of the owner. Its children are not affected.
    void unscheduleAll(const Object& owner);

    // Returns the number of timers and updates, for tests.
    int count() const { return timers_.count() + scheduledUpdates_.count(); }

    // Calls the updates and the timers that are due.
    void step(float dt);

private:
    struct Timer;
    struct ScheduledUpdate;
    void start(Object& owner, TimerId id, float interval, bool once, TimerFunction function);
    void advanceTimer(Timer& timer, float dt);

    ReentrantList<ScheduledUpdate> scheduledUpdates_;
    ReentrantList<Timer> timers_;
};

Scheduler& scheduler();

}  // namespace engine
