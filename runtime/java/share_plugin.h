#pragma once

#include "java/plugin.h"

// The plug-in that passes texts and pictures to other apps, and its listener. Main thread only.
namespace engine {

class ShareListener {
public:
    virtual void onShareResult(int code, const char* message) = 0;

protected:
    ~ShareListener() = default;
};

class SharePlugin : public PluginWithListener<ShareListener> {
public:
    static constexpr char kTag[] = "SharePlugin";
    using PluginWithListener::PluginWithListener;
};

}  // namespace engine
