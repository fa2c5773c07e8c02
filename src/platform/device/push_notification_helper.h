#pragma once

#include <functional>
#include <string>

namespace quobi {

// Keeps the device's push token and switches push on and off at the game server. Main thread only.
class PushNotificationHelper {
public:
    static PushNotificationHelper* getInstance();

    void EnablePushNotification();  // asks Java when no token has arrived yet

    void OnPushTokenReceived(const std::string& token);

    void GetPushToken() const;  // by OnPushTokenReceived, later

    // The session fills this in while there is one; it registers the token with the server.
    std::function<void(const std::string& token)> m_setPushToken;

private:
    void hand(const std::string& token) const;

    std::string token_;

public:  // Spare: nothing calls these.
    // By an empty token.
    void DisablePushNotification();
};

// Asks Java for the token.
void getPushToken_JNI();

}  // namespace quobi
