#pragma once

#include <functional>
#include <vector>

namespace roles {

// How a role tells those above it that something has happened. They connect in their constructors and are called in
// that order. Nobody disconnects: all roles end together.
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
