#pragma once

#include <functional>
#include <map>
#include <string>

#include "sdk/google_sign_in_handler.h"

// Signs the player in with a Google account, and reads and unlocks achievements in Google Play Games. Main thread only.
// The callbacks run in a later frame. They are never called if the plug-in is missing at the first use.
class GooglePlayGamesHandler final : public GoogleSignInHandler, public quobi::SdkSingleton<GooglePlayGamesHandler> {
public:
    // The keys are Play Games IDs. The value is true if the achievement is unlocked.
    using Achievements = std::map<std::string, bool>;
    using AchievementsCallback = std::function<void(bool success, Achievements achievements)>;

    GooglePlayGamesHandler();

    // If an earlier callback is still waiting, it is replaced and never called.
    void login(std::function<void(bool success)> callback);
    bool isLoggedIn() const;

    void unlockAnAchievement(const std::string& id) const { callGamesMethod("unlockAnAchievement", id); }
    void loadAllAchievements(AchievementsCallback callback);

    void onActionResult(engine::SignInPlugin* plugin, int code, const char* message) override;

private:
    template <typename... Arguments>
    void callGamesMethod(const char* method, const Arguments&... arguments) const {
        if (isPluginLoaded(" Error in loading plugin")) plugin_.call(method, arguments...);
    }
    void onAchievementsReceived(bool success, Achievements achievements);
    Achievements convertJsonToMap(const char* json) const;

    std::function<void(bool)> loginCallback_;
    AchievementsCallback achievementsCallback_;

public:  // The rest of this class is unused so far, but kept for later features.
    void incrementAnAchievement(const std::string& id) const { callGamesMethod("incrementAnAchievement", id); }
    void loginSilently() { login(nullptr); }
    void showAllAchievements() const { callGamesMethod("showAchievements"); }
};
