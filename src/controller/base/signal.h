#pragma once

#include <functional>
#include <vector>

namespace roles {

// Notifies other roles of an event. The roles connect in their constructors, and the signal calls them in that order.
// No role disconnects, because all roles are destroyed together.
class Signal {
public:
    void connect(std::function<void()> slot) { slots_.push_back(std::move(slot)); }
    void operator()() const {
        for (const auto& slot : slots_) slot();
    }

private:
    std::vector<std::function<void()>> slots_;
};

}  // namespace roles
