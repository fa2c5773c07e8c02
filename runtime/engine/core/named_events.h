#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"

// Events by name, heard by whoever registered, in order of registration, inside the call of `send`.
namespace engine {

class NamedListener : public Object {
public:
    using Function = std::function<void(Object* sent)>;
    NamedListener(std::string name, Function function) : name_(std::move(name)), function_(std::move(function)) {}

private:
    friend class NamedEvents;
    std::string name_;
    Function function_;
    bool removed_ = false;
};

// The director's list of them; screens use the functions below.
class NamedEvents {
public:
    void add(Ref<NamedListener> listener) { listeners_.push_back(std::move(listener)); }
    void remove(const Ref<NamedListener>& listener);
    void removeAll(std::string_view name);
    void send(std::string_view name, Object* sent);

private:
    template <typename Predicate>
    void removeIf(Predicate predicate);
    std::vector<Ref<NamedListener>> listeners_;
};

Ref<NamedListener> listenFor(std::string name, NamedListener::Function function);
void stopListening(const Ref<NamedListener>& listener);
void stopListeningFor(std::string_view name);
// Listeners find out what was sent with as<GamePlay>(sent).
void send(std::string_view name, Object* sent = nullptr);

}  // namespace engine
