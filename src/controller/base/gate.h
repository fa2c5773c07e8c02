#pragma once

#include <functional>
#include <utility>

namespace roles {

// Keeps a function back until a scene says that it is ready. While one waits, all others are dropped.
class Gate {
public:
    void wait(std::function<void()> waiter) {
        if (!waiter_) waiter_ = std::move(waiter);
    }
    // For what must not be dropped: takes the place of the one that waits.
    void waitAhead(std::function<void()> waiter) { waiter_ = std::move(waiter); }
    void clear() { waiter_ = nullptr; }
    void open() {
        if (const auto waiter = std::exchange(waiter_, nullptr)) waiter();
    }

private:
    std::function<void()> waiter_;
};

}  // namespace roles
