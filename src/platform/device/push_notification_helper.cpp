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
    if (token_.empty()) {
        GetPushToken();
    } else {
        hand(token_);
    }
}

void PushNotificationHelper::OnPushTokenReceived(const std::string& token) {
    token_ = token;
    hand(token_);
}

void PushNotificationHelper::GetPushToken() const { getPushToken_JNI(); }

void PushNotificationHelper::hand(const std::string& token) const {
    if (m_setPushToken) m_setPushToken(token);
}

void getPushToken_JNI() { engine::JavaClass::ofEngine("plugin/GCMHelper").call("getPushToken"); }

void PushNotificationHelper::DisablePushNotification() { hand(""); }

}  // namespace quobi

extern "C" JNIEXPORT void JNICALL Java_engine_plugin_GCMHelper_onPushTokenReceived(JNIEnv* env, jclass, jstring token) {
    engine::guarded([&] {
        buzz::PostOnMainThread::PostToMain([token = engine::toText(env, token)] {
            quobi::PushNotificationHelper::getInstance()->OnPushTokenReceived(token);
        });
    });
}
