#pragma once

#include <functional>

#include "engine/core/object.h"

namespace roles {

// The timers of one role. Each timer has a name. The timers run in every scene and stop when the role is destroyed.
// Starting a timer that is already running restarts it.
class Timers {
public:
    Timers();

    void runEvery(const char* name, float seconds, std::function<void()> function);
    void runAfter(const char* name, float seconds, std::function<void()> function);
    void stop(const char* name);

private:
    const engine::Ref<engine::Object> timerOwner_;
};

}  // namespace roles
