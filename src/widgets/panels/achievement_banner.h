#pragma once

#include "engine/scene/node.h"

struct AchievementsInfoStruct;

// Comes down from the top edge with an achievement's name and picture, stays 2 s, and removes itself:
//
//     AchievementBanner::showOn(*this, achievement);
class AchievementBanner : public engine::Node {
public:
    static void showOn(engine::Node& screen, const AchievementsInfoStruct& achievement);

    explicit AchievementBanner(const AchievementsInfoStruct& achievement);
};
