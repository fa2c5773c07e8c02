#include "engine/scene/scheduler.h"

#include <cmath>

#include "engine/actions/action_kind.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

constexpr auto isAny = [](const auto&) { return true; };

}  // namespace

struct Scheduler::Timer {
    Object* owner;
    Object::Link ownerLink;
    Node* node;  // the owner if it is a node, otherwise null
    TimerId id;
    float interval;
    bool once;
    TimerFunction function;
    unsigned startedIn;
    double waited = 0;
    double sinceCall = 0;
};

struct Scheduler::Update {
    Node* node;
    unsigned startedIn;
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
    timers_.add(&owner, std::make_shared<Timer>(&owner, owner.weakLink(), as<Node>(&owner), std::move(id), interval,
                                                once, std::move(function), director().stepNumber()));
}

void Scheduler::unschedule(const Object& owner, const TimerId& id) {
    timers_.remove(&owner, [&](const Timer& timer) { return timer.id == id; });
}

bool Scheduler::isScheduled(const Object& owner, const TimerId& id) const {
    return timers_.contains(&owner,
                            [&](const Timer& timer) { return timer.id == id && Object::alive(timer.ownerLink); });
}

void Scheduler::scheduleUpdate(Node& node) {
    if (updates_.contains(&node, isAny)) return;
    updates_.add(&node, std::make_shared<Update>(&node, director().stepNumber()));
}

void Scheduler::unscheduleUpdate(const Node& node) { updates_.remove(&node, isAny); }

void Scheduler::unscheduleAll(const Object& owner) {
    timers_.remove(&owner, isAny);
    updates_.remove(&owner, isAny);
}

void Scheduler::step(float dt) {
    updates_.callEach([&](Update& update) {
        if (!update.node->countsInStep(update.startedIn)) return;
        const Ref<Node> kept = update.node;
        kept->update(dt);
    });
    timers_.callEach([&](Timer& timer) { advance(timer, dt); });
}

void Scheduler::advance(Timer& timer, float dt) {
    if (!Object::alive(timer.ownerLink)) {
        timers_.remove(timer.owner, [&](const Timer& candidate) { return &candidate == &timer; });
        return;
    }
    if (timer.node ? !timer.node->countsInStep(timer.startedIn) : timer.startedIn == director().stepNumber()) return;
    timer.waited += dt;
    timer.sinceCall += dt;
    if (timer.waited + kTimeTolerance < timer.interval) return;

    const Ref<Object> kept = timer.owner;
    const auto seconds = static_cast<float>(std::exchange(timer.sinceCall, 0));
    // If a long step covers several intervals, the timer is called only once. The unfinished part of the last interval
    // counts for the next call.
    timer.waited -= timer.interval > 0 ? timer.interval * std::floor((timer.waited + kTimeTolerance) / timer.interval)
                                       : timer.waited;
    if (timer.once) unschedule(*kept, TimerId(timer.id));
    timer.function(seconds);
}

Scheduler& scheduler() { return director().scheduler(); }

}  // namespace engine
