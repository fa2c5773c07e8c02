#pragma once

#include <string>

#include "java/plugin.h"

// Loads Java plug-ins by name and owns their native sides. Main thread only.
//
//     engine::Weak<engine::AdsPlugin> ads = engine::loadPlugin<engine::AdsPlugin>("AdsAdmob");
namespace engine {

// Returns the plug-in with this name, and creates it on the first call. Returns null if Java has no such plug-in, or if
// its kind is unknown.
Plugin* loadPlugin(const std::string& name);

// Returns the plug-in with this name, or null if it does not have the requested type.
template <typename PluginType>
PluginType* loadPlugin(const std::string& name) {
    return dynamic_cast<PluginType*>(loadPlugin(name));
}

// Removes the plug-in. Weak handles to it become null, and results that have not been delivered yet are dropped.
void unloadPlugin(const std::string& name);

}  // namespace engine
