#pragma once

#include <functional>
#include <string>

#include "widgets/kit/lists.h"
#include "widgets/pictures/picture_downloads.h"

struct AchievementsInfoStruct;

// The achievements panel sorts the achievements in the order of these values.
enum class AchievementState { Unlocked, Claimed, Locked };
AchievementState achievementStateOf(const AchievementsInfoStruct& achievement);

// A row that shows one achievement: its picture and texts, and either an icon for its state or a button that claims the
// reward.
class AchievementItem : public CustomTableViewCell {
public:
    static constexpr engine::Size kSize{560, 140};
    using ClaimHandler = std::function<void(const std::string& id)>;

    AchievementItem(const AchievementsInfoStruct& achievement, PictureDownloads& downloads, ClaimHandler onClaim);

private:
    void addPicture(const std::string& url, PictureDownloads& downloads);
    void addTexts(const AchievementsInfoStruct& achievement);
    void addStateIconOrClaimButton(const AchievementsInfoStruct& achievement, ClaimHandler onClaim);
};
