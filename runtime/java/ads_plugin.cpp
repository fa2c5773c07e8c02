/*
 * Passes ad results from Java to the listener of the plug-in that Java names, and sends the
 * request to close ads the other way. Both native methods turn their Java strings into C++ text
 * first and then give postResultToListener a function that makes the actual listener call.
 */
#include "java/ads_plugin.h"

#include "engine/device/device_log.h"
#include "java/native_guard.h"
#include "java/plugin_results.h"

namespace engine {

void AdsPlugin::closeAds(const TextMap& ad) const {
    writeDeviceLog(LogPriority::Debug, kTag, "Class name : " + className());
    call("closeAds", ad);
}

}  // namespace engine

using namespace engine;

extern "C" {

JNIEXPORT void JNICALL Java_engine_plugin_AdsWrapper_nativeOnAdsResult(JNIEnv* env, jclass, jstring plugin, jint code,
                                                                       jstring message) {
    catchAndLogExceptions([&] {
        // The text is copied while the function is being built, because `env` belongs to this
        // thread and the jstring is valid only until this native method returns.
        postResultToListener<AdsPlugin>({AdsPlugin::kTag, "nativeOnAdsResult"}, toText(env, plugin),
                                        [code, message = toText(env, message)](AdsListener& listener) {
                                            // The enum has int as its underlying type, so a code
                                            // without a name, such as 3, keeps its value. The text
                                            // belongs to this function object, so a listener that
                                            // needs it later must copy it.
                                            listener.onAdsResult(AdsResult(code), message.c_str());
                                        });
    });
}

JNIEXPORT void JNICALL Java_engine_plugin_AdsWrapper_nativeOnQuobiAdsResult(JNIEnv* env, jclass, jstring plugin,
                                                                            jint ad_type, jint code, jstring unit_id,
                                                                            jstring message) {
    catchAndLogExceptions([&] {
        postResultToListener<AdsPlugin>(
            {AdsPlugin::kTag, "nativeOnQuobiAdsResult"}, toText(env, plugin),
            [ad_type, code, unit_id = toText(env, unit_id), message = toText(env, message)](AdsListener& listener) {
                listener.onQuobiAdsResult(ad_type, AdsResult(code), unit_id.c_str(), message.c_str());
            });
    });
}

}  // extern "C"
