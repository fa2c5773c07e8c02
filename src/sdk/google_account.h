#pragma once

#include "java/user_plugin.h"
#include "sdk/bridge.h"

// Base class for both plug-ins that sign the player in with a Google account.
class GoogleAccount : public engine::UserListener {
public:
    void logout() const { ask("logout"); }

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

    GoogleAccount(const char* tag, const char* plugin) : tag_(tag), plugin_(plugin) { plugin_.load(tag, this); }
    ~GoogleAccount() = default;

    static constexpr char kNoProtocol[] = "not able to initiate protocol";

    // Returns true if the plug-in is loaded. Otherwise writes `messageIfMissing` to the log.
    bool hasPluginOr(const char* problem) const;
    void ask(const char* method) const {
        if (hasPluginOr(kNoProtocol)) plugin_.call(method);
    }

    // Writes the result of a login or logout to the log.
    void logResult(int code) const;

    const char* const tag_;
    quobi::BridgePlugin<engine::UserPlugin> plugin_;

public:  // The rest of this class is unused so far, but kept for later features.
    void revokeAccess() const { ask("revokeAccess"); }
};
