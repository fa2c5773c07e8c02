// Native functions that the device's Java classes call, on Java threads.
#include "java/native_guard.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"

using engine::toText;
using quobi::DeviceHelper;

extern "C" {

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_NetworkChangedReceiver_reachabilityCallback(JNIEnv*, jclass,
                                                                                               jboolean reachable) {
    engine::guarded([&] { DeviceHelper::getInstance()->OnNetworkReachabilityChange(reachable); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_deepIntegratedMessageRecieved(JNIEnv* env, jclass,
                                                                                        jobject message) {
    engine::guarded([&] { DeviceHelper::getInstance()->onMessageFromIntentRecieved(engine::toTextMap(env, message)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_deviceIdCb(JNIEnv* env, jclass, jboolean success,
                                                                     jstring id) {
    engine::guarded([&] { DeviceHelper::getInstance()->onDeviceIdRcvd(success, toText(env, id)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_onLocationUpdate(JNIEnv* env, jclass, jboolean success,
                                                                           jstring latitude, jstring longitude) {
    engine::guarded(
        [&] { DeviceHelper::getInstance()->updateLocation(success, toText(env, latitude), toText(env, longitude)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_externalStorageImageCb(JNIEnv* env, jclass, jboolean success,
                                                                                 jstring path) {
    engine::guarded([&] { DeviceHelper::getInstance()->onExternalPathReceived(success, toText(env, path)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_attributionTrack(JNIEnv* env, jclass, jstring data) {
    engine::guarded([&] { DeviceHelper::getInstance()->onAttributionReceived(toText(env, data)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_advertisingIdReceived(JNIEnv* env, jclass, jstring id) {
    engine::guarded([&] { DeviceHelper::getInstance()->onAdvertisingIdReceived(toText(env, id)); });
}

JNIEXPORT jstring JNICALL Java_engine_desktop_Network_serverHost(JNIEnv* env, jclass) {
    return engine::guarded([&] { return engine::toJava(env, quobi::deployment().text("server", "host")); });
}

}  // extern "C"
