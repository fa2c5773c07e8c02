/*
 * Keeps one function until an event arrives, then runs it once.
 */
#include "controller/base/gate.h"

namespace roles {

void Gate::wait(std::function<void()> waiter) {
    if (listener_) return;
    waiter_ = std::move(waiter);
    listener_ = engine::listenFor(event_, [this](engine::Object*) {
        // The function moves to a local variable and the listener is removed before the call, so
        // the function may itself call wait() again.
        const std::function<void()> first = std::move(waiter_);
        clear();
        first();
    });
}

void Gate::waitAhead(std::function<void()> waiter) {
    clear();
    wait(std::move(waiter));
}

void Gate::clear() {
    waiter_ = nullptr;
    if (listener_) engine::stopListening(std::exchange(listener_, nullptr));
}

}  // namespace roles
