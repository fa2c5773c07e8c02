#pragma once

#include <functional>
#include <utility>

namespace roles {

// Stores one function until a new scene is ready, and then runs it.
class Gate {
public:
    void wait(std::function<void()> waiter) {
        if (!waiter_) waiter_ = std::move(waiter);
    }
    void waitAhead(std::function<void()> waiter) { waiter_ = std::move(waiter); }
    void clear() { waiter_ = nullptr; }
    void open() {
        if (const auto waiter = std::exchange(waiter_, nullptr)) waiter();
    }

private:
    std::function<void()> waiter_;
};

}  // namespace roles
