#pragma once

#include <glib-object.h>

// connect<&Page::committed>(view, "load-changed", page) calls the member with the signal's arguments, without the
// object that it comes from.
namespace engine {

template <auto member>
struct SignalHandler;

template <typename Owner, typename Result, typename... Arguments, Result (Owner::*member)(Arguments...)>
struct SignalHandler<member> {
    static Result call(gpointer, Arguments... arguments, gpointer owner) {
        return (static_cast<Owner*>(owner)->*member)(arguments...);
    }
};

template <auto member>
void connect(gpointer object, const char* signal, gpointer owner) {
    g_signal_connect(object, signal, G_CALLBACK(SignalHandler<member>::call), owner);
}

}  // namespace engine
