#pragma once

#include "engine/scene/node.h"
#include "widgets/pictures/picture_loads.h"

struct AchievementsInfoStruct;

// Comes down from the top edge with an achievement's name and picture, stays 2 s, and removes itself:
//
//     AchievementBanner::showOn(*this, achievement, "MyScene::showAchievementUnlocked");
class AchievementBanner : public engine::Node {
public:
    // The breadcrumb is for the crash reporter, when the picture comes.
    static void showOn(engine::Node& screen, const AchievementsInfoStruct& achievement, const char* breadcrumb);

    AchievementBanner(const AchievementsInfoStruct& achievement, const char* breadcrumb);

private:
    PictureLoads loads_;
};
