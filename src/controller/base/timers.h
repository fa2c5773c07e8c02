#pragma once

#include <functional>

#include "engine/core/object.h"

namespace roles {

// A role's timers, told apart by their names. They run in every scene and end with the role. Starting one that runs
// starts it anew.
class Timers {
public:
    Timers();

    void every(const char* name, float seconds, std::function<void()> function);
    void once(const char* name, float seconds, std::function<void()> function);
    void stop(const char* name);

private:
    const engine::Ref<engine::Object> owner_;
};

}  // namespace roles
