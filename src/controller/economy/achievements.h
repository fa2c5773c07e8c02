#pragma once

#include <map>
#include <memory>
#include <string>

#include "controller/role.h"
#include "protocol/account/achievements.h"

namespace roles {

// The player's achievements: fetched once in a login, shown, claimed, and for a Google player mirrored to Play Games.
// The list is shared with the screens, which mark in it what has been claimed.
class Achievements : private Role {
public:
    explicit Achievements(const Basics& basics);

    // Asks the server unless the list is here; with `show` the panel opens, or closes when it is open.
    void getAllAchievements(bool show);
    // Null while it is not here; it is then asked for, and an open profile is told when it comes.
    std::shared_ptr<AchievementsStruct> getAchievementStruct();
    void OnGetAchievementListSuccess(AchievementsStruct list, bool show);
    void claimAchievement(const std::string& id);

private:
    friend class SessionRelay;  // the session's news
    void OnAchievementUnlocked(const AchievementsInfoStruct& achievement);

    void OnGetAchievementListError(const std::string& error);
    void showAchievementsLayer();
    void mirrorToPlayGames(const std::map<std::string, bool>& unlockedThere) const;

    std::shared_ptr<AchievementsStruct> achievements_;
};

}  // namespace roles
