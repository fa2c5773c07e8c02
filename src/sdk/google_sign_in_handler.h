#pragma once

#include "java/sign_in_plugin.h"
#include "sdk/bridge.h"

// Base class of both handlers that sign the player in with a Google account.
class GoogleSignInHandler : public engine::SignInListener {
public:
    // Returns false if the phone has no plug-in for the sign-in. The callback of a sign-in is then never called.
    bool isAvailable() const { return bool(plugin_); }
    void logout() const { callMethod("logout"); }

    // The following functions return "" if no account is signed in.
    std::string getOAuthId() const { return plugin_.call<std::string>("getOAuthId"); }
    std::string getUserId() const { return plugin_.call<std::string>("getUserId"); }

protected:
    enum Result : int {
        LoggedIn = 0,
        LoginFailed = 1,
        LoggedOut = 2,
        AchievementsLoaded = 15,
        AchievementsFailed = 16
    };

    GoogleSignInHandler(const char* tag, const char* plugin) : logTag_(tag), plugin_(plugin) {
        plugin_.load(tag, this);
    }
    ~GoogleSignInHandler() = default;

    static constexpr char kNoPluginText[] = "not able to initiate protocol";

    // Returns true if the plug-in is loaded. Otherwise writes `messageIfMissing` to the log.
    bool isPluginLoaded(const char* messageIfMissing) const;
    void callMethod(const char* method) const {
        if (isPluginLoaded(kNoPluginText)) plugin_.call(method);
    }

    // Writes a failed login, a logout or an unknown result to the log.
    void logLoginResult(int resultCode) const;

    const char* const logTag_;
    quobi::PluginHandle<engine::SignInPlugin> plugin_;

public:  // The rest of this class is unused so far, but kept for later features.
    void revokeAccess() const { callMethod("revokeAccess"); }
};
