#pragma once

#include <functional>
#include <string>

#include "widgets/kit/lists.h"
#include "widgets/pictures/picture_loads.h"

struct AchievementsInfoStruct;

// In the order in which the list shows them.
enum class AchievementState { Unlocked, Claimed, Locked };
AchievementState stateOf(const AchievementsInfoStruct& achievement);

// One achievement in the list: picture, texts, reward, and a mark of its state or the button to claim it.
class AchievementItem : public CustomTableViewCell {
public:
    static constexpr engine::Size kSize{560, 140};
    using Claim = std::function<void(const std::string& id)>;

    AchievementItem(const AchievementsInfoStruct& achievement, PictureLoads& loads, Claim claim);

private:
    void addPicture(const std::string& url, PictureLoads& loads);
    void addTexts(const AchievementsInfoStruct& achievement);
    void addMark(const AchievementsInfoStruct& achievement, Claim claim);
};
