#pragma once

#include <memory>
#include <utility>

#include "engine/core/main_thread.h"

namespace quobi {

// Runs functions on the main thread as long as the owner of this object exists. If the owner is destroyed before a
// posted function has run, the function is dropped. The owner must be destroyed on the main thread. Functions can be
// posted on any thread.
//
//     class Session {
//         void OnStreamOpen() { main_thread_.post([this] { SignalLoggedIn(); }); }
//         const MainThreadDispatcher main_thread_;
//     };
class MainThreadDispatcher {
public:
    template <class Function>
    void post(Function function) const {
        engine::performOnMainThread(bindToOwner(std::move(function)));
    }

    // Emits the signal with these values on the main thread.
    template <class Signal, class... Values>
    void emit(const Signal& signal, Values... values) const {
        post([&signal, ... values = std::move(values)] { signal(values...); });
    }

    // Returns a function that calls the given function only while the owner exists. The result must be called on the
    // main thread.
    template <class Function>
    auto bindToOwner(Function function) const {
        return [alive = std::weak_ptr(lifetimeToken_), function = std::move(function)](auto&&... arguments) mutable {
            if (!alive.expired()) function(std::forward<decltype(arguments)>(arguments)...);
        };
    }

private:
    const std::shared_ptr<const bool> lifetimeToken_ = std::make_shared<const bool>(true);
};

}  // namespace quobi
