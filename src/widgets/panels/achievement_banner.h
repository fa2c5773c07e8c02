#pragma once

#include "engine/scene/node.h"
#include "widgets/pictures/picture_downloads.h"

struct AchievementsInfoStruct;

// Shows the name and the picture of an unlocked achievement. The banner slides down from the top edge of the screen,
// stays for 2 s, slides back and removes itself:
//
//     AchievementBanner::showOn(*this, achievement, "MyScene::showAchievementUnlocked");
class AchievementBanner : public engine::Node {
public:
    // `crashLogMessage` is sent to the crash reporter when the download of the picture has ended.
    static void showOn(engine::Node& screen, const AchievementsInfoStruct& achievement, const char* crashLogMessage);

    AchievementBanner(const AchievementsInfoStruct& achievement, const char* crashLogMessage);

private:
    PictureDownloads downloads_;
};
