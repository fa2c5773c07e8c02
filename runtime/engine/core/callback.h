#pragma once

#include <concepts>
#include <functional>
#include <utility>

namespace engine {

// Stores a function that is called with one argument. A function without parameters is also accepted: both [] { ... }
// and [](float t) { ... } can be passed as a Callback<float>. Pass a member function as {*this, &Lobby::moveClouds}.
template <typename Argument>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <typename Function>
    requires(!std::same_as<Function, Callback>) &&
        (std::invocable<Function&, Argument> || std::invocable<Function&>)Callback(Function function) {
        if constexpr (std::invocable<Function&, Argument>) {
            function_ = std::move(function);
        } else {
            function_ = [function = std::move(function)](Argument) mutable { function(); };
        }
    }

    template <typename Owner, typename Result, typename Class, typename... Taken>
    Callback(Owner& owner, Result (Class::*member)(Taken...))
        : Callback([&owner, member](Taken... taken) { (owner.*member)(std::forward<Taken>(taken)...); }) {}

    explicit operator bool() const { return function_ != nullptr; }
    void operator()(Argument argument) const { function_(std::forward<Argument>(argument)); }

private:
    std::function<void(Argument)> function_;
};

}  // namespace engine
