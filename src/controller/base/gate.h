#pragma once

#include <functional>
#include <utility>

namespace roles {

// Until a scene says that it is ready. The first waiter runs, once; those that came after it are dropped.
class Gate {
public:
    void wait(std::function<void()> waiter) {
        if (!waiter_) waiter_ = std::move(waiter);
    }
    // For what must not be dropped: takes the place of whoever waits.
    void waitAhead(std::function<void()> waiter) { waiter_ = std::move(waiter); }
    void clear() { waiter_ = nullptr; }
    void open() {
        if (const auto waiter = std::exchange(waiter_, nullptr)) waiter();
    }

private:
    std::function<void()> waiter_;
};

}  // namespace roles
