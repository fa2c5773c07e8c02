#pragma once

#include "engine/core/main_thread.h"
#include "java/plugin.h"

// How the natives that plug-ins report through reach the main thread. They run on Java's threads and name
// the plug-in by its Java class.
namespace engine {

// How a native appears in the device's log.
struct ResultNative {
    const char* tag;
    const char* name;
    const char* before_name = "Get plugin name : ";
    bool logs_class = false;
};

// Writes the log lines of a result; any thread.
void logPluginResult(const ResultNative& native, const std::string& class_name);

// The loaded plug-in of that class, or null. Main thread only.
Ref<Plugin> findPlugin(const std::string& class_name);

// In a later frame `deliver` gets the plug-in, if one of this kind is loaded by then.
template <typename Kind, typename Deliver>
void postToPlugin(const ResultNative& native, std::string class_name, Deliver deliver) {
    logPluginResult(native, class_name);
    performOnMainThread([class_name = std::move(class_name), deliver = std::move(deliver)] {
        const Ref<Plugin> plugin = findPlugin(class_name);
        if (auto* of_kind = as<Kind>(plugin)) deliver(*of_kind);
    });
}

// The same for its listener, if it has one.
template <typename Kind, typename Deliver>
void postToListener(const ResultNative& native, std::string class_name, Deliver deliver) {
    postToPlugin<Kind>(native, std::move(class_name), [deliver = std::move(deliver)](const Kind& plugin) {
        if (auto* listener = plugin.listener()) deliver(*listener);
    });
}

}  // namespace engine
