/*
 * Passes the result of sharing from the Java thread to the listener on the main thread. The lambda
 * owns the converted message, so the pointer that the listener receives is valid only until
 * onShareResult() returns.
 */
#include "java/share_plugin.h"

#include "java/native_guard.h"
#include "java/plugin_results.h"

using namespace engine;

extern "C" JNIEXPORT void JNICALL Java_engine_plugin_ShareWrapper_nativeOnShareResult(JNIEnv* env, jclass,
                                                                                      jstring plugin, jint code,
                                                                                      jstring message) {
    catchAndLogExceptions([&] {
        postResultToListener<SharePlugin>({SharePlugin::kTag, "nativeOnShareResult"}, toText(env, plugin),
                                          [code, message = toText(env, message)](ShareListener& listener) {
                                              listener.onShareResult(code, message.c_str());
                                          });
    });
}
