/*
 * Turns the native calls of the Java class NearbyManager into calls of the plug-in's listener.
 * Each exported function picks a listener method and passes it to one of the two post() overloads,
 * which convert the Java texts and log the result on the calling thread. The listener method
 * itself runs in a later frame on the main thread, and is skipped if the plug-in or its listener
 * is gone by then.
 */
#include "java/protocol_nearby.h"

#include "java/native_guard.h"
#include "java/plugin_results.h"

using namespace engine;

namespace {

using Event = void (ProtocolNearbyListener::*)();
using TextEvent = void (ProtocolNearbyListener::*)(const char*, const char*, const char*);

// Posts an event without data. The member pointer is stored in the lambda and applied to the
// listener that is set at the time of delivery, not at the time of the Java call. `native` serves
// only the log entry, which is written before this function returns, so it is not captured.
void post(JNIEnv* env, jstring plugin, const char* native, Event event, bool logs_class = false) {
    // plugin_name_prefix is not named here and keeps its default, "Get plugin name : ".
    postResultToListener<ProtocolNearby>({.tag = ProtocolNearby::kTag, .name = native, .logs_class_name = logs_class},
                                         toText(env, plugin),
                                         [event](ProtocolNearbyListener& listener) { (listener.*event)(); });
}

// Posts an event with three texts. They are copied into C++ strings now, because the JNI
// references end with the native call, while the lambda runs later. The listener gets pointers
// into these copies and must copy what it wants to keep.
void post(JNIEnv* env, jstring plugin, const char* native, TextEvent event, jstring first, jstring second,
          jstring third) {
    postResultToListener<ProtocolNearby>(
        {ProtocolNearby::kTag, native, "Message recieved via Nearby, Plugin =  "}, toText(env, plugin),
        [event, first = toText(env, first), second = toText(env, second), third = toText(env, third)](
            ProtocolNearbyListener& listener) { (listener.*event)(first.c_str(), second.c_str(), third.c_str()); });
}

}  // namespace

extern "C" {

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnSubscribeResult(JNIEnv* env, jclass, jstring plugin,
                                                                                jstring first, jstring second,
                                                                                jstring third) {
    catchAndLogExceptions([&] {
        // The type of the member pointer selects the overload of post(): a method with three texts
        // takes this one, a method without parameters takes the other.
        post(env, plugin, "nativeOnSubscribeResult", &ProtocolNearbyListener::onSubscribeResult, first, second, third);
    });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnPublisherLost(JNIEnv* env, jclass, jstring plugin,
                                                                              jstring first, jstring second,
                                                                              jstring third) {
    catchAndLogExceptions([&] {
        // Shares the text overload, so its log entry also has the prefix for received messages.
        post(env, plugin, "nativeOnPublisherLost", &ProtocolNearbyListener::onPublisherLost, first, second, third);
    });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnNearbyConnectSuccess(JNIEnv* env, jclass,
                                                                                     jstring plugin) {
    catchAndLogExceptions([&] {
        // The last argument adds the Java class name to the log entry. Only the two connection
        // results ask for this.
        post(env, plugin, "nativeOnNearbyConnectSuccess", &ProtocolNearbyListener::onNearbyConnectSuccess, true);
    });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnNearbyConnectDenied(JNIEnv* env, jclass,
                                                                                    jstring plugin) {
    catchAndLogExceptions([&] {
        post(env, plugin, "nativeOnNearbyConnectDenied", &ProtocolNearbyListener::onNearbyConnectionDenied, true);
    });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnPublishSuccess(JNIEnv* env, jclass, jstring plugin) {
    catchAndLogExceptions(
        [&] { post(env, plugin, "nativeOnPublishSuccess", &ProtocolNearbyListener::onPublishSuccess); });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnSubcribeSuccess(JNIEnv* env, jclass, jstring plugin) {
    catchAndLogExceptions(
        [&] { post(env, plugin, "nativeOnSubcribeSuccess", &ProtocolNearbyListener::onSubcribeSuccess); });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnStopPublishSuccess(JNIEnv* env, jclass,
                                                                                   jstring plugin) {
    catchAndLogExceptions(
        [&] { post(env, plugin, "nativeOnStopPublishSuccess", &ProtocolNearbyListener::onStopPublishSuccess); });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnStopSubscribeSuccess(JNIEnv* env, jclass,
                                                                                     jstring plugin) {
    catchAndLogExceptions(
        [&] { post(env, plugin, "nativeOnStopSubscribeSuccess", &ProtocolNearbyListener::onStopSubscribeSuccess); });
}

JNIEXPORT void JNICALL Java_engine_plugin_NearbyManager_nativeOnStopConnectionSuccess(JNIEnv* env, jclass,
                                                                                      jstring plugin) {
    catchAndLogExceptions(
        [&] { post(env, plugin, "nativeOnStopConnectionSuccess", &ProtocolNearbyListener::onStopConnectionSuccess); });
}

}  // extern "C"
