#pragma once

#include <functional>

#include "engine/core/named_events.h"

namespace roles {

// Waits for a scene to say that it is ready. The first waiter runs, once; those that came after it are dropped.
class Gate {
public:
    explicit Gate(const char* event) : event_(event) {}
    ~Gate() { clear(); }
    Gate(const Gate&) = delete;

    void wait(std::function<void()> waiter);
    // For what must not be dropped: takes the place of whoever waits.
    void waitAhead(std::function<void()> waiter);
    void clear();

private:
    const char* const event_;
    std::function<void()> waiter_;
    engine::Ref<engine::NamedListener> listener_;
};

}  // namespace roles
