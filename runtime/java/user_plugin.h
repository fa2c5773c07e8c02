#pragma once

#include "java/plugin.h"

// The plug-in that signs the player in to an external account, and its listener. Main thread only.
namespace engine {

class UserPlugin;

class UserListener {
public:
    virtual void onActionResult(UserPlugin* plugin, int code, const char* message) = 0;

protected:
    ~UserListener() = default;
};

class UserPlugin : public PluginWithListener<UserListener> {
public:
    static constexpr char kTag[] = "UserPlugin";
    using PluginWithListener::PluginWithListener;
};

}  // namespace engine
