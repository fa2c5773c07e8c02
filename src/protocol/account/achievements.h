#pragma once

#include <string>
#include <vector>

// Records about the player's achievements. Those from the server are created on the XMPP thread and passed to the main
// thread.

// An achievement, which the player may or may not have reached.
struct AchievementsInfoStruct {
    std::string name;
    std::string title;
    std::string money;
    // Only set in AchievementsStruct: "unlocked" if the player can claim the reward, "claimed" after that, and any
    // other text before the achievement is reached.
    std::string lock;
    std::string xp;
    std::string gpgid;  // ID in Google Play Games
    std::string id;
    std::string url;  // URL of the picture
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
