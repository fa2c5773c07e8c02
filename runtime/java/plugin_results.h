#pragma once

#include "engine/core/main_thread.h"
#include "java/plugin.h"

// Passes the results of plug-ins to the main thread. Java reports a result by calling a native method on one of its own
// threads, and identifies the plug-in by its Java class.
namespace engine {

// Describes how the calls of a native method are logged.
struct ResultNative {
    const char* tag;
    const char* name;
    const char* before_name = "Get plugin name : ";
    bool logs_class = false;
};

// Logs a result. May be called from any thread.
void logPluginResult(const ResultNative& native, const std::string& class_name);

// Returns the loaded plug-in with this Java class, or null. Main thread only.
Ref<Plugin> findPlugin(const std::string& class_name);

// In a later frame, calls `deliver` with the plug-in of this Java class. Does nothing if the plug-in is no longer
// loaded, or has another C++ type.
template <typename Kind, typename Deliver>
void postToPlugin(const ResultNative& native, std::string class_name, Deliver deliver) {
    logPluginResult(native, class_name);
    performOnMainThread([class_name = std::move(class_name), deliver = std::move(deliver)] {
        const Ref<Plugin> plugin = findPlugin(class_name);
        if (auto* of_kind = as<Kind>(plugin)) deliver(*of_kind);
    });
}

// In a later frame, calls `deliver` with the listener of the plug-in. Does nothing if there is no listener.
template <typename Kind, typename Deliver>
void postToListener(const ResultNative& native, std::string class_name, Deliver deliver) {
    postToPlugin<Kind>(native, std::move(class_name), [deliver = std::move(deliver)](const Kind& plugin) {
        if (auto* listener = plugin.listener()) deliver(*listener);
    });
}

}  // namespace engine
