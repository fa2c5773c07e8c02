#pragma once

#include "java/plugin.h"

// The plug-in that signs the player in to an external account, and its listener. Main thread only.
namespace engine {

class SignInPlugin;

class SignInListener {
public:
    virtual void onActionResult(SignInPlugin* plugin, int code, const char* message) = 0;

protected:
    ~SignInListener() = default;
};

class SignInPlugin : public PluginWithListener<SignInListener> {
public:
    static constexpr char kTag[] = "UserPlugin";
    using PluginWithListener::PluginWithListener;
};

}  // namespace engine
