#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>

#include "controller/role.h"
#include "engine/core/object.h"
#include "protocol/account/achievements.h"

class CallBackHandler;

namespace roles {

class Wallet;

// Requests the player's achievements, shows them and claims their rewards. If the player is logged in with Google, also
// unlocks the achievements in Play Games.
class Achievements : private Role {
public:
    Achievements(const CommonRoles& commonRoles, Wallet& wallet);

    // Requests the list from the server if it is missing. If `show` is true, opens the panel with the list, or closes
    // the panel if it is open.
    void getAllAchievements(bool show);
    // Returns null until the list has arrived. Requests the list if it is missing. When the list arrives, an open
    // profile dialog is updated.
    std::shared_ptr<AchievementsStruct> getAchievementStruct();
    // Requests the list again if it was already loaded, because the player may have unlocked more achievements.
    void reloadAchievements();
    void OnGetAchievementListSuccess(AchievementsStruct list, bool show);
    // Marks the achievement as claimed and adds the reward at once. Undoes both if the server rejects the claim.
    void claimAchievement(const std::shared_ptr<AchievementsInfoStruct>& achievement);

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnAchievementUnlocked(const AchievementsInfoStruct& achievement);

    void OnGetAchievementListError(const std::string& error);
    void showAchievementsLayer();
    void announceNextAchievement();
    void unlockAchievementsInPlayGames(const std::map<std::string, bool>& unlockedByPlayGamesId) const;

    Wallet& wallet_;
    std::shared_ptr<AchievementsStruct> achievements_;
    std::deque<AchievementsInfoStruct> unannouncedAchievements_;
    engine::Weak<CallBackHandler> announcingScene_;  // the scene that is showing an announcement, or null
};

}  // namespace roles
