#pragma once

#include <memory>
#include <type_traits>

#include "java/plugin_manager.h"
#include "platform/log.h"
#include "platform/threads/listener_list.h"

// Base classes and helpers for the classes that call the device's SDKs through Java plug-ins. Main thread only.
namespace quobi {

// Base class of singletons. The instance is created when it is first used. It is not destroyed at the end of the
// process, because the Java VM may no longer exist then.
template <typename Bridge>
class SdkSingleton {
public:
    static Bridge* getInstance() {
        if (!instance()) instance() = std::make_unique<Bridge>();
        return instance().get();
    }

protected:
    // Destroys the instance. The next getInstance() creates a new one.
    static void destruct() { instance().reset(); }

private:
    static std::unique_ptr<Bridge>& instance() {
        static auto* instance = new std::unique_ptr<Bridge>;
        return *instance;
    }
};

// Loads a Java plug-in, and unloads it in the destructor. While the plug-in is not loaded, calls do nothing and return
// false or "".
template <typename Kind>
class PluginHandle {
public:
    explicit PluginHandle(const char* pluginName) : pluginName_(pluginName) {}
    ~PluginHandle() {
        if (plugin_) engine::unloadPlugin(pluginName_);
    }
    PluginHandle(const PluginHandle&) = delete;
    PluginHandle& operator=(const PluginHandle&) = delete;

    // Loads the plug-in and sets its listener, unless the plug-in is already loaded. Returns false if Java has no such
    // plug-in.
    template <typename... Listener>
    bool load(const char* logTag, Listener*... listener) {
        if (plugin_) return true;
        plugin_ = engine::loadPlugin<Kind>(pluginName_);
        if (!plugin_) return false;
        Log::getInstance()->writeLog(Log::Debug, logTag, "%s PlugIn Loaded Succesfully", pluginName_);
        (plugin_->setListener(listener), ...);
        return true;
    }

    explicit operator bool() const { return bool(plugin_); }
    Kind* operator->() const { return plugin_.get(); }
    Kind* get() const { return plugin_.get(); }

    template <engine::JavaResult Result = void, typename... Arguments>
    auto call(const char* method, const Arguments&... arguments) const {
        if constexpr (std::is_void_v<Result>) {
            return plugin_ && plugin_->call(method, arguments...);
        } else {
            return plugin_ ? plugin_->template call<Result>(method, arguments...).value_or(Result()) : Result();
        }
    }

private:
    const char* pluginName_;
    engine::Weak<Kind> plugin_;
};

}  // namespace quobi
