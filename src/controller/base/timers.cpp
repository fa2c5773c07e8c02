#include "controller/base/timers.h"

#include "engine/scene/scheduler.h"

namespace roles {
namespace {

struct TimerOwner final : engine::Object {};

}  // namespace

Timers::Timers() : owner_(engine::create<TimerOwner>()) {}

void Timers::every(const char* name, float seconds, std::function<void()> function) {
    engine::scheduler().schedule(*owner_, name, seconds, std::move(function));
}

void Timers::once(const char* name, float seconds, std::function<void()> function) {
    engine::scheduler().scheduleOnce(*owner_, name, seconds, std::move(function));
}

void Timers::stop(const char* name) { engine::scheduler().unschedule(*owner_, name); }

}  // namespace roles
