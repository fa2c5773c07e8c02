/*
 * Forwards the named timers of one role to the engine's scheduler, which stores the functions and
 * calls them.
 */
#include "controller/base/timers.h"

#include "engine/scene/scheduler.h"

namespace roles {
namespace {

// Has no content, because it serves purely as an identity: the scheduler gets it with each name,
// which keeps equal names of two roles apart.
struct TimerOwner final : engine::Object {};

}  // namespace

Timers::Timers() : timerOwner_(engine::create<TimerOwner>()) {}

void Timers::runEvery(const char* name, float seconds, std::function<void()> function) {
    engine::scheduler().schedule(*timerOwner_, name, seconds, std::move(function));
}

void Timers::runAfter(const char* name, float seconds, std::function<void()> function) {
    engine::scheduler().scheduleOnce(*timerOwner_, name, seconds, std::move(function));
}

void Timers::stop(const char* name) { engine::scheduler().unschedule(*timerOwner_, name); }

}  // namespace roles
