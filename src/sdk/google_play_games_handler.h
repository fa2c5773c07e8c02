#pragma once

#include <functional>
#include <map>
#include <string>

#include "sdk/google_account.h"

// Signs the player in with a Google account, and mirrors the achievements to Google Play Games. Main thread only;
// answers come in a later frame. The plug-in is looked for once: without it no callback is ever called.
class GooglePlayGamesHandler final : public GoogleAccount, public quobi::SingleBridge<GooglePlayGamesHandler> {
public:
    using Achievements = std::map<std::string, bool>;  // by Play Games id, true = unlocked
    using AchievementsCallback = std::function<void(bool success, Achievements achievements)>;

    GooglePlayGamesHandler();

    // A callback that still waits is replaced and hears nothing.
    void login(std::function<void(bool success)> callback);
    bool isLoggedIn() const;

    void unlockAnAchievement(const std::string& id) const { askGames("unlockAnAchievement", id); }
    void loadAllAchievements(AchievementsCallback callback);

    void onActionResult(engine::UserPlugin* plugin, int code, const char* message) override;

private:
    template <typename... Arguments>
    void askGames(const char* method, const Arguments&... arguments) const {
        if (hasPluginOr(" Error in loading plugin")) plugin_.call(method, arguments...);
    }
    void onAchievementsReceived(bool success, Achievements achievements);
    Achievements convertJsonToMap(const char* json) const;

    std::function<void(bool)> loginCallback_;
    AchievementsCallback achievementsCallback_;

public:  // Spare: nothing calls these.
    void incrementAnAchievement(const std::string& id) const { askGames("incrementAnAchievement", id); }
    void loginSilently() { login(nullptr); }
    void showAllAchievements() const { askGames("showAchievements"); }
};
