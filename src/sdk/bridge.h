#pragma once

#include <memory>
#include <type_traits>

#include "java/plugin_manager.h"
#include "platform/log.h"
#include "platform/threads/listener_list.h"

// What the bridges to the device's services have in common: one instance, one Java plug-in, several listeners.
// Everything here belongs to the main thread.
namespace quobi {

// Made at its first use. At the end of the process it stays, as Java may be gone already.
template <typename Bridge>
class SingleBridge {
public:
    static Bridge* getInstance() {
        if (!instance()) instance() = std::make_unique<Bridge>();
        return instance().get();
    }

protected:
    // The next use makes a new one.
    static void destruct() { instance().reset(); }

private:
    static std::unique_ptr<Bridge>& instance() {
        static auto* instance = new std::unique_ptr<Bridge>;
        return *instance;
    }
};

// A bridge's hold on its plug-in. While none is loaded, calls do nothing and give false or "".
template <typename Kind>
class BridgePlugin {
public:
    explicit BridgePlugin(const char* name) : name_(name) {}
    ~BridgePlugin() {
        if (plugin_) engine::unloadPlugin(name_);
    }
    BridgePlugin(const BridgePlugin&) = delete;
    BridgePlugin& operator=(const BridgePlugin&) = delete;

    // Tries again at each call until Java has the plug-in, which then reports to the listener.
    template <typename... Listener>
    bool load(const char* tag, Listener*... listener) {
        if (plugin_) return true;
        plugin_ = engine::loadPlugin<Kind>(name_);
        if (!plugin_) return false;
        Log::getInstance()->writeLog(Log::Debug, tag, "%s PlugIn Loaded Succesfully", name_);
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
    const char* name_;
    engine::Weak<Kind> plugin_;
};

}  // namespace quobi
