#pragma once

#include <functional>
#include <string>

namespace quobi {

// Stores the device's push token, and enables or disables push notifications at the game server. Main thread only.
class PushNotificationHelper {
public:
    static PushNotificationHelper* getInstance();

    void EnablePushNotification();  // requests the token first if it is unknown

    void OnPushTokenReceived(const std::string& token);

    void GetPushToken() const;  // Requests the token from Java, which replies by calling OnPushTokenReceived().

    // Sends the token to the game server. Set by the session, and null if there is no session.
    std::function<void(const std::string& token)> m_setPushToken;

private:
    void sendTokenToServer(const std::string& token) const;

    std::string pushToken_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Sends an empty token to the game server, which disables push notifications.
    void DisablePushNotification();
};

// Requests the push token from Java.
void getPushToken_JNI();

}  // namespace quobi
