#pragma once

#include "java/user_plugin.h"
#include "sdk/bridge.h"

// Signing in with a Google account, as far as both plug-ins for it have it in common.
class GoogleAccount : public engine::UserListener {
public:
    void logout() const { ask("logout"); }

    // Of the account that is signed in, else "".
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

    // Logs `problem` when there is none.
    bool hasPluginOr(const char* problem) const;
    void ask(const char* method) const {
        if (hasPluginOr(kNoProtocol)) plugin_.call(method);
    }

    // The log lines of results that both plug-ins report.
    void logResult(int code) const;

    const char* const tag_;
    quobi::BridgePlugin<engine::UserPlugin> plugin_;

public:  // Spare: nothing calls these.
    void revokeAccess() const { ask("revokeAccess"); }
};
