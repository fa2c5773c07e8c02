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

// The player's achievements: fetched once in a login, shown, claimed, and for a Google player mirrored to Play Games.
// The list is shared with the screens.
class Achievements : private Role {
public:
    Achievements(const Basics& basics, Wallet& wallet);

    // Asks the server unless the list is here; with `show` the panel opens, or closes when it is open.
    void getAllAchievements(bool show);
    // Null while it is not here; it is then asked for, and an open profile is told when it comes.
    std::shared_ptr<AchievementsStruct> getAchievementStruct();
    void renew();  // asks anew for a list that is here: the player may have more by now
    void OnGetAchievementListSuccess(AchievementsStruct list, bool show);
    // Marks and pays it at once, and takes both back if the server refuses.
    void claimAchievement(const std::shared_ptr<AchievementsInfoStruct>& achievement);

private:
    friend class SessionRelay;  // the session's news
    void OnAchievementUnlocked(const AchievementsInfoStruct& achievement);

    void OnGetAchievementListError(const std::string& error);
    void showAchievementsLayer();
    void announceNext();
    void mirrorToPlayGames(const std::map<std::string, bool>& unlockedThere) const;

    Wallet& wallet_;
    std::shared_ptr<AchievementsStruct> achievements_;
    std::deque<AchievementsInfoStruct> unlocked_;  // to be announced
    engine::Weak<CallBackHandler> announcedOn_;    // the first one
};

}  // namespace roles
