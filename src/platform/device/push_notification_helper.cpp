#include "platform/device/push_notification_helper.h"

#include "java/java_call.h"
#include "java/native_guard.h"
#include "platform/threads/post_on_main_thread.h"

namespace quobi {

PushNotificationHelper* PushNotificationHelper::getInstance() {
    static PushNotificationHelper helper;
    return &helper;
}

void PushNotificationHelper::EnablePushNotification() {
    if (pushToken_.empty()) {
        GetPushToken();
    } else {
        sendTokenToServer(pushToken_);
    }
}

void PushNotificationHelper::OnPushTokenReceived(const std::string& token) {
    pushToken_ = token;
    sendTokenToServer(pushToken_);
}

void PushNotificationHelper::GetPushToken() const { getPushToken_JNI(); }

void PushNotificationHelper::sendTokenToServer(const std::string& token) const {
    if (m_setPushToken) m_setPushToken(token);
}

void getPushToken_JNI() { engine::JavaClass::fromEnginePackage("plugin/GCMHelper").call("getPushToken"); }

void PushNotificationHelper::DisablePushNotification() { sendTokenToServer(""); }

}  // namespace quobi

extern "C" JNIEXPORT void JNICALL Java_engine_plugin_GCMHelper_onPushTokenReceived(JNIEnv* env, jclass, jstring token) {
    engine::catchAndLogExceptions([&] {
        buzz::PostOnMainThread::PostToMain([token = engine::toText(env, token)] {
            quobi::PushNotificationHelper::getInstance()->OnPushTokenReceived(token);
        });
    });
}
