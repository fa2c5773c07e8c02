#include "dialogs/achievements_layer.h"

#include <algorithm>

#include "controller/economy/achievements.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "dialogs/lists/achievement_item.h"
#include "protocol/account/achievements.h"

using namespace engine;

AchievementsLayer::AchievementsLayer()
    : ListPanel({.title = "ACHIEVEMENTS",
                 .crashLogMessage = "AchievementsLayer::tableCellAtIndex",
                 .menuTag = menu_tag::kAchievements,
                 .closeTrigger = CloseTrigger::UnhandledTouch,
                 .width = AchievementItem::kSize.width,
                 .listBackgroundMargin = 0,
                 .spaceBelowList = 7}) {}

// The controller passes the same list each time the panel opens. The list is not sorted again then, because each sort
// changes the order of achievements with the same state.
void AchievementsLayer::setList(std::shared_ptr<AchievementsStruct> list) {
    if (list == achievementList_) return;
    achievementList_ = std::move(list);
    sortedAchievements_.clear();
    for (AchievementsInfoStruct& achievement : achievementList_->achievements)
        sortedAchievements_.push_back(&achievement);
    refresh();
}

void AchievementsLayer::refresh() {
    sortAchievements();
    listView_->reload();
}

// Sorts the achievements by state. The order of achievements with the same state results from these loops, so do not
// replace the loops with std::sort.
void AchievementsLayer::sortAchievements() {
    for (auto& first : sortedAchievements_) {
        for (auto& second : sortedAchievements_) {
            if (achievementStateOf(*first) < achievementStateOf(*second)) std::swap(first, second);
        }
    }
}

Size AchievementsLayer::rowSize(ListView&, int) { return AchievementItem::kSize; }

Ref<ListRow> AchievementsLayer::makeRow(ListView&, int index) {
    return create<AchievementItem>(*sortedAchievements_[index], pendingDownloads_,
                                   [this](const std::string& id) { buttonPressed(id); });
}

void AchievementsLayer::buttonPressed(const std::string& id) {
    playTapSound();
    const auto unlocked = std::ranges::find_if(sortedAchievements_, [&id](const auto* achievement) {
        return achievement->id == id && achievementStateOf(*achievement) == AchievementState::Unlocked;
    });
    if (unlocked == sortedAchievements_.end() || !controller().navigation().checkOnlineOrShowRetryDialog()) return;

    controller().achievements().claimAchievement({achievementList_, *unlocked});
    playTapSound();
    refresh();
}
