// Native functions that the device's Java classes call, on Java threads.
#include "java/native_guard.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"

using engine::toText;
using quobi::DeviceHelper;

extern "C" {

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_NetworkChangedReceiver_reachabilityCallback(JNIEnv*, jclass,
                                                                                               jboolean reachable) {
    engine::catchAndLogExceptions([&] { DeviceHelper::getInstance()->OnNetworkReachabilityChange(reachable); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_deepIntegratedMessageRecieved(JNIEnv* env, jclass,
                                                                                        jobject message) {
    engine::catchAndLogExceptions(
        [&] { DeviceHelper::getInstance()->onMessageFromIntentRecieved(engine::toTextMap(env, message)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_deviceIdCb(JNIEnv* env, jclass, jboolean success,
                                                                     jstring id) {
    engine::catchAndLogExceptions([&] { DeviceHelper::getInstance()->onDeviceIdRcvd(success, toText(env, id)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_onLocationUpdate(JNIEnv* env, jclass, jboolean success,
                                                                           jstring latitude, jstring longitude) {
    engine::catchAndLogExceptions(
        [&] { DeviceHelper::getInstance()->updateLocation(success, toText(env, latitude), toText(env, longitude)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_externalStorageImageCb(JNIEnv* env, jclass, jboolean success,
                                                                                 jstring path) {
    engine::catchAndLogExceptions(
        [&] { DeviceHelper::getInstance()->onExternalPathReceived(success, toText(env, path)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_attributionTrack(JNIEnv* env, jclass, jstring data) {
    engine::catchAndLogExceptions([&] { DeviceHelper::getInstance()->onAttributionReceived(toText(env, data)); });
}

JNIEXPORT void JNICALL Java_com_quobi_DeviceHelper_Helper_advertisingIdReceived(JNIEnv* env, jclass, jstring id) {
    engine::catchAndLogExceptions([&] { DeviceHelper::getInstance()->onAdvertisingIdReceived(toText(env, id)); });
}

JNIEXPORT jstring JNICALL Java_engine_desktop_Network_serverHost(JNIEnv* env, jclass) {
    return engine::catchAndLogExceptions(
        [&] { return engine::toJava(env, quobi::deploymentConfig().text("server", "host")); });
}

}  // extern "C"
