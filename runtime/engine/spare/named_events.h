#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/object.h"

// Events that are identified by a name. `send` calls the listeners of that name immediately, in the order of their
// registration. A listener stays registered until it is stopped. Main thread only.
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
// Calls the listeners of this name. They cast `sent` to its class: as<Label>(sent).
void send(std::string_view name, Object* sent = nullptr);

}  // namespace engine
