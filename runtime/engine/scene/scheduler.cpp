/*
 * Advances two lists, both keyed by the address of the owner: first the updates of nodes, then the
 * timers. Each entry stores the number of the step in which it was started, and the step compares
 * it before any time is added, so a timer started by another timer's function does not count the
 * running step. Timers hold raw pointers with a lifetime token, which must be checked before the
 * pointers are followed.
 */
#include "engine/scene/scheduler.h"

#include <cmath>

#include "engine/actions/action_definition.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

constexpr auto isAny = [](const auto&) { return true; };

}  // namespace

struct Scheduler::Timer {
    Object* owner;
    // Neither `owner` nor `node` keeps the object alive, so this is checked before either is
    // dereferenced.
    Object::LifetimeToken ownerLifetime;
    Node* node;  // the owner if it is a node, otherwise null
    TimerId id;
    float interval;
    bool isOneShot;
    TimerFunction function;
    unsigned startedInStep;
    double elapsed = 0;
    double sinceLastCall = 0;
};

struct Scheduler::ScheduledUpdate {
    Node* node;
    unsigned startedInStep;
};

Scheduler::Scheduler() = default;
Scheduler::~Scheduler() = default;

void Scheduler::schedule(Object& owner, TimerId id, float interval, TimerFunction function) {
    start(owner, std::move(id), interval, false, std::move(function));
}

void Scheduler::scheduleOnce(Object& owner, TimerId id, float delay, TimerFunction function) {
    start(owner, std::move(id), delay, true, std::move(function));
}

void Scheduler::start(Object& owner, TimerId id, float interval, bool once, TimerFunction function) {
    unschedule(owner, id);
    timers_.add(&owner, std::make_shared<Timer>(&owner, owner.lifetimeToken(), as<Node>(&owner), std::move(id),
                                                interval, once, std::move(function), director().stepNumber()));
}

void Scheduler::unschedule(const Object& owner, const TimerId& id) {
    timers_.remove(&owner, [&](const Timer& timer) { return timer.id == id; });
}

bool Scheduler::isScheduled(const Object& owner, const TimerId& id) const {
    // The timer of a destroyed owner stays in the list until a step removes it, so a matching id
    // alone does not prove that it is still running.
    return timers_.contains(&owner,
                            [&](const Timer& timer) { return timer.id == id && Object::isAlive(timer.ownerLifetime); });
}

void Scheduler::scheduleUpdate(Node& node) {
    // Unlike start(), keeps the existing entry, so a repeated call does not change its start step.
    if (scheduledUpdates_.contains(&node, isAny)) return;
    scheduledUpdates_.add(&node, std::make_shared<ScheduledUpdate>(&node, director().stepNumber()));
}

void Scheduler::unscheduleUpdate(const Node& node) { scheduledUpdates_.remove(&node, isAny); }

void Scheduler::unscheduleAll(const Object& owner) {
    timers_.remove(&owner, isAny);
    scheduledUpdates_.remove(&owner, isAny);
}

void Scheduler::step(float dt) {
    scheduledUpdates_.forEach([&](ScheduledUpdate& update) {
        if (!update.node->shouldAdvance(update.startedInStep)) return;
        // The update may release the last other reference to the node.
        const Ref<Node> kept = update.node;
        kept->update(dt);
    });
    timers_.forEach([&](Timer& timer) { advanceTimer(timer, dt); });
}

void Scheduler::advanceTimer(Timer& timer, float dt) {
    if (!Object::isAlive(timer.ownerLifetime)) {
        // Compares addresses instead of ids, because a new object at the same address may own a
        // timer with the same id.
        timers_.remove(timer.owner, [&](const Timer& candidate) { return &candidate == &timer; });
        return;
    }
    if (timer.node ? !timer.node->shouldAdvance(timer.startedInStep) : timer.startedInStep == director().stepNumber())
        return;
    timer.elapsed += dt;
    timer.sinceLastCall += dt;
    if (timer.elapsed + kTimeTolerance < timer.interval) return;

    const Ref<Object> kept = timer.owner;
    // Example: with an interval of 0.5 and a first step of 1.2, the function receives 1.2.
    // `elapsed` then drops by two intervals to 0.2, so the next call is due after 0.3 more.
    const auto seconds = static_cast<float>(std::exchange(timer.sinceLastCall, 0));
    // If a long step covers several intervals, the timer is called only once. The unfinished part of the last interval
    // counts for the next call.
    timer.elapsed -= timer.interval > 0 ? timer.interval * std::floor((timer.elapsed + kTimeTolerance) / timer.interval)
                                        : timer.elapsed;
    // Happens before the call, so the function can schedule the same id again without losing the
    // new timer.
    if (timer.isOneShot) unschedule(*kept, TimerId(timer.id));
    timer.function(seconds);
}

Scheduler& scheduler() { return director().scheduler(); }

}  // namespace engine
