#pragma once

#include <memory>
#include <utility>

#include "engine/core/main_thread.h"

namespace quobi {

// An owner's way to the main thread: what goes over it runs only while the owner, who ends on that thread, is there.
// Every thread may post.
//
//     class Session {
//         void OnStreamOpen() { main_thread_.post([this] { SignalLoggedIn(); }); }
//         const MainThreadLink main_thread_;
//     };
class MainThreadLink {
public:
    template <class Function>
    void post(Function function) const {
        engine::performOnMainThread(guard(std::move(function)));
    }

    // Emits the signal there. The slots get these values, or what the signal makes of them.
    template <class Signal, class... Values>
    void emit(const Signal& signal, Values... values) const {
        post([&signal, ... values = std::move(values)] { signal(values...); });
    }

    // The function, for somebody who will call it on the main thread.
    template <class Function>
    auto guard(Function function) const {
        return [alive = std::weak_ptr(alive_), function = std::move(function)](auto&&... arguments) mutable {
            if (!alive.expired()) function(std::forward<decltype(arguments)>(arguments)...);
        };
    }

private:
    const std::shared_ptr<const bool> alive_ = std::make_shared<const bool>(true);
};

}  // namespace quobi
