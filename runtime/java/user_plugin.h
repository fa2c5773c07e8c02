#pragma once

#include "java/plugin.h"

// The kind of plug-in that signs the player in to an outside account, and whom it reports to. Main thread only.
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
