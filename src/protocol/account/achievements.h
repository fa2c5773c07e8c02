#pragma once

#include <string>
#include <vector>

// The player's achievements. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// An achievement of the player, reached or not.
struct AchievementsInfoStruct {
    std::string name;
    std::string title;
    std::string money;
    std::string lock;  // "unlocked" when it can be claimed, "claimed", or anything else while it is not reached
    std::string xp;
    std::string gpgid;  // at Google Play Games
    std::string id;
    std::string url;  // its picture
    std::string profile_url;
    std::string progress_numerator;
    std::string progress_denominator;
};

struct AchievementsStruct {
    std::vector<AchievementsInfoStruct> achievements;
    std::string error;
};

struct ClaimAchievementStruct {
    std::string error;
};
