#pragma once

#include <string>

#include "engine/core/object.h"
#include "java/java_call.h"

// The native side of one Java plug-in, whose methods are called by name:
//
//     if (ads_) ads_->call("loadVideoAd", app_id, unit_id);
//     return ads_ && ads_->call<bool>("isAdLoaded", unit_id).value_or(false);
//
// The plug-in manager owns it; everyone else keeps a weak handle. Main thread only, and every result reaches
// the listener there too, in a later frame than the call that caused it and in order of arrival. Texts that
// a listener receives are valid during the call.
namespace engine {

class Plugin : public Object {
public:
    Plugin(std::string name, JavaObject object) : name_(std::move(name)), object_(std::move(object)) {}

    const std::string& name() const { return name_; }
    const std::string& className() const { return object_.className(); }

    // Parameters are texts, ints and TextMaps; a result is none, bool or text. The answer is empty (without a
    // result: false) when the call did not reach Java.
    template <JavaResult Result = void, typename... Arguments>
    JavaAnswer<Result> call(const char* method, const Arguments&... arguments) const {
        return object_.call<Result>(method, arguments...);
    }

    void setDebugMode(bool on) const { call("setDebugMode", on); }
    void configDeveloperInfo(const TextMap& info) const;

private:
    std::string name_;
    JavaObject object_;
};

// A plug-in with its one listener, which is not owned and null at first.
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
