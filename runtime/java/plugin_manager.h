#pragma once

#include <string>

#include "java/plugin.h"

// Loads Java plug-ins by name and owns their native sides. Main thread only.
//
//     engine::Weak<engine::AdsPlugin> ads = engine::loadPlugin<engine::AdsPlugin>("AdsAdmob");
namespace engine {

// Returns the plug-in with this name, and creates it if it is not loaded. Returns null if Java has no such plug-in, or
// if its kind is unknown.
Plugin* loadPlugin(const std::string& name);

// Also returns null if the plug-in does not have the requested type.
template <typename PluginType>
PluginType* loadPlugin(const std::string& name) {
    return dynamic_cast<PluginType*>(loadPlugin(name));
}

// Removes the plug-in. Weak handles to it become null.
void unloadPlugin(const std::string& name);

}  // namespace engine
