/*
 * Takes a location result from the Java thread that reports it to the main thread. There it goes
 * to one receiver: the listener if there is one, otherwise the default handler, otherwise just a
 * log entry.
 */
#include "java/protocol_generic.h"

#include "engine/device/device_log.h"
#include "java/native_guard.h"
#include "java/plugin_results.h"

using namespace engine;

void ProtocolGeneric::deliverLocation(bool success, const std::string& latitude, const std::string& longitude) const {
    if (listener()) {
        listener()->onActionResult(success, latitude, longitude);
    } else if (const Callback handler = default_location_handler_) {
        // The handler is a copy, so it may replace default_location_handler_ during this call
        // without destroying the function that is running.
        handler(success, latitude, longitude);
    } else {
        writeDeviceLog(LogPriority::Debug, kTag, "Listener of plugin " + name() + " not set correctly");
    }
}

extern "C" JNIEXPORT void JNICALL Java_engine_plugin_LocationRetriever_nativeOnLocationUpdated(
    JNIEnv* env, jclass, jstring plugin, jboolean success, jstring latitude, jstring longitude) {
    catchAndLogExceptions([&] {
        postResultToPlugin<ProtocolGeneric>(
            {ProtocolGeneric::kTag, "nativeOnLocationUpdated"}, toText(env, plugin),
            [success, latitude = toText(env, latitude), longitude = toText(env, longitude)](
                const ProtocolGeneric& location) { location.deliverLocation(success, latitude, longitude); });
    });
}
