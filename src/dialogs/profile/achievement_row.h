#pragma once

#include <string>
#include <vector>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/round_picture.h"

struct AchievementsInfoStruct;

// Six boxes for a player's latest achievements; a touch on a picture tells its name for a while. It is placed by its
// middle.
class AchievementRow : public engine::Node {
public:
    AchievementRow();

    // A box whose id is not among the known ones stays as it is.
    void show(const std::vector<std::string>& ids, const std::vector<AchievementsInfoStruct>& known,
              PictureLoads& loads);

private:
    void showPicture(RoundPicture& box, engine::Ref<engine::Texture> texture, const std::string& name);
    void showTooltip(RoundPicture& box, const std::string& name);
    void hideTooltip();

    std::vector<engine::Ref<RoundPicture>> boxes_;
    engine::Ref<engine::NineSlice> tooltipBackground_;
    engine::Ref<QuobiLabel> tooltipLabel_;
};
