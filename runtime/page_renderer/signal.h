#pragma once

#include <glib-object.h>

// Connects a member function to a signal of a GObject, as in connectSignal<&Page::onLoadChanged>(view, "load-changed",
// page). The function receives the arguments of the signal, but not the object that has emitted it.
namespace engine {

template <auto member>
struct SignalHandler;

template <typename Owner, typename Result, typename... Arguments, Result (Owner::*member)(Arguments...)>
struct SignalHandler<member> {
    static Result callMember(gpointer, Arguments... arguments, gpointer owner) {
        return (static_cast<Owner*>(owner)->*member)(arguments...);
    }
};

template <auto member>
void connectSignal(gpointer object, const char* signal, gpointer owner) {
    g_signal_connect(object, signal, G_CALLBACK(SignalHandler<member>::callMember), owner);
}

}  // namespace engine
