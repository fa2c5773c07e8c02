#pragma once

#include <string>

#include "java/plugin.h"

// Loads Java plug-ins by name and owns their native sides. Main thread only.
//
//     engine::Weak<engine::AdsPlugin> ads = engine::loadPlugin<engine::AdsPlugin>("AdsAdmob");
namespace engine {

// The plug-in of that name, made at the first call. Null when Java has none or it is of no known kind.
Plugin* loadPlugin(const std::string& name);

// The same, and null also when the plug-in is not of the kind asked for.
template <typename Kind>
Kind* loadPlugin(const std::string& name) {
    return dynamic_cast<Kind*>(loadPlugin(name));
}

// Weak handles to it become null, and results under way are dropped.
void unloadPlugin(const std::string& name);

}  // namespace engine
