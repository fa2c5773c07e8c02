/*
 * Signs the player in and loads achievements through the Java plug-in. login and
 * loadAllAchievements each store their callback and then call the plug-in. Its answer comes back
 * through onActionResult, which chooses the callback by the result code. One callback of each kind
 * can wait at a time.
 */
#include "sdk/google_play_games_handler.h"

#include <utility>

#include "platform/text/json_helper.h"

GooglePlayGamesHandler::GooglePlayGamesHandler()
    : GoogleSignInHandler("GooglePlayGamesHandler", "GooglePlayGameLoginManager") {}

void GooglePlayGamesHandler::login(std::function<void(bool)> callback) {
    loginCallback_ = std::move(callback);
    callMethod("login");
}

bool GooglePlayGamesHandler::isLoggedIn() const {
    return isPluginLoaded(kNoPluginText) && plugin_.call<bool>("isLogined");
}

void GooglePlayGamesHandler::loadAllAchievements(AchievementsCallback callback) {
    achievementsCallback_ = std::move(callback);
    callGamesMethod("loadAllAchievements");
}

void GooglePlayGamesHandler::onActionResult(engine::SignInPlugin*, int code, const char* message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, logTag_, " onActionResult and msg is %s", message);
    // Achievement results return before logLoginResult, which would log the codes 15 and 16 as
    // unknown.
    if (code == AchievementsLoaded) return onAchievementsReceived(true, convertJsonToMap(message));
    if (code == AchievementsFailed) return onAchievementsReceived(false, {});
    logLoginResult(code);
    // A logout or an unknown code leaves a waiting login callback in place.
    if (code != LoggedIn && code != LoginFailed) return;
    // The member is emptied before the call, so the callback can start another login without
    // losing the new callback. An empty callback, as set by loginSilently, is skipped.
    if (const auto callback = std::exchange(loginCallback_, nullptr)) callback(code == LoggedIn);
}

void GooglePlayGamesHandler::onAchievementsReceived(bool success, Achievements achievements) {
    if (const auto callback = std::exchange(achievementsCallback_, nullptr)) callback(success, std::move(achievements));
}

GooglePlayGamesHandler::Achievements GooglePlayGamesHandler::convertJsonToMap(const char* json) const {
    Achievements achievements;
    const rapidjson::Document document = quobi::parseJson(json);
    // Text that is not a JSON object gives an empty map, which onActionResult still reports with
    // success = true.
    if (document.HasParseError() || !document.IsObject()) return achievements;
    for (const auto& [name, value] : document.GetObject()) {
        const std::string id(name.GetString(), name.GetStringLength());
        // Only the JSON text "true" counts as unlocked. A JSON boolean does not equal a text, so
        // true without quotes would give false.
        const bool unlocked = value == "true";
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, logTag_, "achievementId is %s and isUnloacked %d",
                                            id.c_str(), unlocked);
        // If an ID occurs twice, emplace keeps the first value.
        achievements.emplace(id, unlocked);
    }
    return achievements;
}
