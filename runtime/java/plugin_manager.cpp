#include "java/plugin_manager.h"

#include <algorithm>
#include <cstdio>
#include <mutex>

#include "engine/device/device_log.h"
#include "java/ads_plugin.h"
#include "java/analytics_plugin.h"
#include "java/plugin_results.h"
#include "java/protocol_generic.h"
#include "java/protocol_nearby.h"
#include "java/share_plugin.h"
#include "java/sign_in_plugin.h"
#include "java/store_plugin.h"

namespace engine {
namespace {

// The list is changed on the main thread only. The lock is needed because Java's threads read plug-in names to log
// them.
struct LoadedPlugins {
    std::mutex mutex;
    std::vector<Ref<Plugin>> list;
};

// Never destroyed, because the plug-ins own Java objects. The VM, which must release these objects, may no longer exist
// when the process ends.
LoadedPlugins& loadedPlugins() {
    static auto* loaded = new LoadedPlugins;
    return *loaded;
}

template <typename Same>
Ref<Plugin> findPluginIf(Same matches) {
    const auto& list = loadedPlugins().list;
    const auto found = std::find_if(list.begin(), list.end(), matches);
    return found == list.end() ? nullptr : *found;
}

Ref<Plugin> findByName(const std::string& name) {
    return findPluginIf([&](const auto& plugin) { return plugin->name() == name; });
}

// The numbers that the Java method kind() of a plug-in returns.
enum class Kind { None, Ads, Analytics, Store, Share, User, Social, Nearby, Generic };

Ref<Plugin> createPlugin(Kind kind, const std::string& name, JavaObject object) {
    switch (kind) {
        case Kind::Ads:
            return create<AdsPlugin>(name, std::move(object));
        case Kind::Analytics:
            return create<AnalyticsPlugin>(name, std::move(object));
        case Kind::Store:
            return create<StorePlugin>(name, std::move(object));
        case Kind::Share:
            return create<SharePlugin>(name, std::move(object));
        case Kind::User:
            return create<SignInPlugin>(name, std::move(object));
        case Kind::Social:
            return create<Plugin>(name, std::move(object));
        case Kind::Nearby:
            return create<ProtocolNearby>(name, std::move(object));
        case Kind::Generic:
            return create<ProtocolGeneric>(name, std::move(object));
        default:
            return nullptr;
    }
}

}  // namespace

Plugin* loadPlugin(const std::string& name) {
    if (const auto plugin = findByName(name)) return plugin.get();
    auto object = JavaObject::make(std::string(kJavaPackage) + "plugin/" + name);
    if (!object) return nullptr;
    const auto kind = static_cast<Kind>(object->call<int>("kind").value_or(0));
    const auto plugin = createPlugin(kind, name, std::move(*object));
    if (plugin) {
        const std::lock_guard lock(loadedPlugins().mutex);
        loadedPlugins().list.push_back(plugin);
    }
    return plugin.get();
}

void unloadPlugin(const std::string& name) {
    // Keeps the plug-in alive until the lock is released. The plug-in's destructor calls the VM, whose threads may be
    // waiting for the lock.
    const auto plugin = findByName(name);
    const std::lock_guard lock(loadedPlugins().mutex);
    std::erase(loadedPlugins().list, plugin);
}

Ref<Plugin> findPluginByClass(std::string class_name) {
    std::ranges::replace(class_name, '/', '.');
    return findPluginIf([&](const auto& plugin) { return plugin->className() == class_name; });
}

void logPluginResult(const NativeCallLogFormat& log_format, const std::string& class_name) {
    Ref<Plugin> plugin;
    {
        const std::lock_guard lock(loadedPlugins().mutex);
        plugin = findPluginByClass(class_name);
    }
    char address[32];
    std::snprintf(address, sizeof address, "%p", static_cast<void*>(plugin.get()));
    const std::string start = std::string(log_format.name) + "(), ";
    const std::string class_note = log_format.logs_class_name ? ", strClassName: " + class_name : "";
    writeDeviceLog(LogPriority::Debug, log_format.tag, start + "Get plugin ptr : " + address + class_note);
    if (plugin)
        writeDeviceLog(LogPriority::Debug, log_format.tag, start + log_format.plugin_name_prefix + plugin->name());
}

}  // namespace engine
