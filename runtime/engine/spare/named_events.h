#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/object.h"

// Events by name, heard by whoever registered, in order of registration, inside the call of `send`. A listener stays
// until it is stopped. Main thread only.
namespace engine {

class NamedListener : public Object {
public:
    using Function = std::function<void(Object* sent)>;
    NamedListener(std::string name, Function function) : name(std::move(name)), function(std::move(function)) {}

    const std::string name;
    const Function function;
    bool isStopped = false;
};

Ref<NamedListener> listenFor(std::string name, NamedListener::Function function);
void stopListening(const Ref<NamedListener>& listener);
void stopListeningFor(std::string_view name);
// Listeners find out what was sent with as<GamePlay>(sent).
void send(std::string_view name, Object* sent = nullptr);

}  // namespace engine
