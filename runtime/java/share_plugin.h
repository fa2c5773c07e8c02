#pragma once

#include "java/plugin.h"

// The kind of plug-in that hands texts and pictures to other applications, and whom it reports to. Main thread only.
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
