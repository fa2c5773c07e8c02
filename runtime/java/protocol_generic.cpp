#include "java/protocol_generic.h"

#include "engine/device/device_log.h"
#include "java/native_guard.h"
#include "java/plugin_results.h"

using namespace engine;

void ProtocolGeneric::report(bool success, const std::string& first, const std::string& second) const {
    if (listener()) {
        listener()->onActionResult(success, first, second);
    } else if (const Callback fallback = fallback_) {
        fallback(success, first, second);
    } else {
        writeDeviceLog(LogPriority::Debug, kTag, "Listener of plugin " + name() + " not set correctly");
    }
}

extern "C" JNIEXPORT void JNICALL Java_engine_plugin_LocationRetriever_nativeOnLocationUpdated(
    JNIEnv* env, jclass, jstring plugin, jboolean success, jstring latitude, jstring longitude) {
    guarded([&] {
        postToPlugin<ProtocolGeneric>(
            {ProtocolGeneric::kTag, "nativeOnLocationUpdated"}, toText(env, plugin),
            [success, latitude = toText(env, latitude), longitude = toText(env, longitude)](
                const ProtocolGeneric& location) { location.report(success, latitude, longitude); });
    });
}
