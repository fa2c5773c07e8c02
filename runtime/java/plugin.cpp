/*
 * Forwards the developer info to the plug-in's Java method, but only logs a message for an empty
 * map.
 */
#include "java/plugin.h"

#include "engine/device/device_log.h"

namespace engine {

void Plugin::setDeveloperInfo(const TextMap& info) const {
    if (info.empty()) {
        writeDeviceLog(LogPriority::Debug, "Plugin", "The developer info is empty!");
    } else {
        call("configDeveloperInfo", info);
    }
}

}  // namespace engine
