#pragma once

#include <string>

#include "engine/core/object.h"
#include "java/java_call.h"

// The native side of a Java plug-in. Its Java methods are called by name:
//
//     if (ads_) ads_->call("loadVideoAd", app_id, unit_id);
//     return ads_ && ads_->call<bool>("isAdLoaded", unit_id).value_or(false);
//
// The plug-in manager owns the plug-in. All other code stores only weak handles to it. Main thread only. The listener
// also receives all results on the main thread, in their original order, and always in a later frame than the call that
// caused them. Texts that are passed to a listener are valid only during the call.
namespace engine {

class Plugin : public Object {
public:
    Plugin(std::string name, JavaObject object) : name_(std::move(name)), object_(std::move(object)) {}

    const std::string& name() const { return name_; }
    const std::string& className() const { return object_.className(); }

    // Calls a Java method. java_call.h describes the allowed types and the returned value.
    template <JavaResult Result = void, typename... Arguments>
    JavaReturnValue<Result> call(const char* method, const Arguments&... arguments) const {
        return object_.call<Result>(method, arguments...);
    }

    void setDebugMode(bool on) const { call("setDebugMode", on); }
    void setDeveloperInfo(const TextMap& info) const;

private:
    std::string name_;
    JavaObject object_;
};

// A plug-in with a listener. The listener is not owned, and null by default.
template <typename Listener>
class PluginWithListener : public Plugin {
public:
    using Plugin::Plugin;

    void setListener(Listener* listener) { listener_ = listener; }
    Listener* listener() const { return listener_; }

private:
    Listener* listener_ = nullptr;
};

}  // namespace engine
