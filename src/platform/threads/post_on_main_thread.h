#pragma once

#include <functional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "engine/core/main_thread.h"

namespace buzz {

// Posts functions and results to the main thread.
class PostOnMainThread {
public:
    static void PostToMain(std::function<void()> function) {
        if (function) engine::performOnMainThread(std::move(function));
    }

    // Calls the callback on the main thread with copies of the arguments. Does nothing if the callback is empty. To
    // transfer an object to the callback without copying it, pass the object as std::unique_ptr:
    //
    //     std::function<void(bool, std::unique_ptr<Reply>)> done_;
    //     PostToMain(done_, true, std::move(reply));
    template <typename... Parameters>
    static void PostToMain(std::function<void(Parameters...)> callback,
                           std::type_identity_t<std::decay_t<Parameters>>... arguments) {
        if (!callback) return;
        engine::performOnMainThread(
            [callback = std::move(callback), storedArguments = std::make_tuple(std::move(arguments)...)]() mutable {
                std::apply([&](auto&... each) { callback(std::forward<Parameters>(each)...); }, storedArguments);
            });
    }
};

}  // namespace buzz
