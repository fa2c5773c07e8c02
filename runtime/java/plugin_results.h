#pragma once

#include "engine/core/main_thread.h"
#include "java/plugin.h"

// Passes the results of plug-ins to the main thread. Java reports a result by calling a native method on one of its own
// threads, and identifies the plug-in by its Java class.
namespace engine {

// Describes how the calls of a native method are logged.
struct NativeCallLogFormat {
    const char* tag;
    const char* name;
    const char* plugin_name_prefix = "Get plugin name : ";
    bool logs_class_name = false;
};

// Logs which plug-in has reported a result. May be called from any thread.
void logPluginResult(const NativeCallLogFormat& log_format, const std::string& class_name);

// Returns the loaded plug-in with this Java class, or null. The name may contain dots or slashes between the packages.
// Main thread only.
Ref<Plugin> findPluginByClass(std::string class_name);

// Logs the result. In a later frame, calls `deliver` with the plug-in of this Java class, unless the plug-in is no
// longer loaded or has another C++ type.
template <typename PluginType, typename Deliver>
void postResultToPlugin(const NativeCallLogFormat& log_format, std::string class_name, Deliver deliver) {
    logPluginResult(log_format, class_name);
    performOnMainThread([class_name = std::move(class_name), deliver = std::move(deliver)] {
        const Ref<Plugin> plugin = findPluginByClass(class_name);
        if (auto* typed_plugin = as<PluginType>(plugin)) deliver(*typed_plugin);
    });
}

// Logs the result. In a later frame, calls `deliver` with the listener of the plug-in, if there is one.
template <typename PluginType, typename Deliver>
void postResultToListener(const NativeCallLogFormat& log_format, std::string class_name, Deliver deliver) {
    postResultToPlugin<PluginType>(log_format, std::move(class_name),
                                   [deliver = std::move(deliver)](const PluginType& plugin) {
                                       if (auto* listener = plugin.listener()) deliver(*listener);
                                   });
}

}  // namespace engine
