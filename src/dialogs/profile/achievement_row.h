#pragma once

#include <string>
#include <vector>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/round_picture.h"

struct AchievementsInfoStruct;

// Shows a player's latest achievements in six boxes. Touching a picture shows the achievement's name for two seconds.
// The anchor of the row is its center.
class AchievementRow : public engine::Node {
public:
    AchievementRow();

    // Loads the pictures of these achievements, one for each box. A box does not change if its achievement is not in
    // `knownAchievements`.
    void loadPictures(const std::vector<std::string>& achievementIds,
                      const std::vector<AchievementsInfoStruct>& knownAchievements, PictureDownloads& downloads);

private:
    void showPicture(RoundPicture& roundPicture, engine::Ref<engine::Texture> texture,
                     const std::string& achievementName);
    void showTooltip(RoundPicture& roundPicture, const std::string& achievementName);
    void hideTooltip();

    std::vector<engine::Ref<RoundPicture>> achievementPictures_;
    engine::Ref<engine::NineSlice> tooltipBackground_;
    engine::Ref<QuobiLabel> tooltipLabel_;
};
