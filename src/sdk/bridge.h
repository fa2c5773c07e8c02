#pragma once

#include <memory>
#include <type_traits>

#include "java/plugin_manager.h"
#include "platform/log.h"
#include "platform/threads/listener_list.h"

// Helpers for the classes that connect the game to SDKs and other services. Main thread only.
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

// Loads a Java plug-in, and unloads it in the destructor. While the plug-in is not loaded, call() does nothing and
// returns a default value, such as false.
template <typename Kind>
class PluginHandle {
public:
    explicit PluginHandle(const char* pluginName) : pluginName_(pluginName) {}
    ~PluginHandle() {
        if (plugin_) engine::unloadPlugin(pluginName_);
    }
    PluginHandle(const PluginHandle&) = delete;
    PluginHandle& operator=(const PluginHandle&) = delete;

    // Loads the plug-in and sets its listener, unless the plug-in is already loaded. Returns false if the plug-in
    // cannot be loaded.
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
