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
                 .breadcrumb = "AchievementsLayer::tableCellAtIndex",
                 .menuTag = menu_tag::kAchievements,
                 .closing = Closing::UntakenTouch,
                 .width = AchievementItem::kSize.width,
                 .rim = 0,
                 .footroom = 7}) {}

void AchievementsLayer::setList(std::shared_ptr<AchievementsStruct> list) {
    list_ = std::move(list);
    achievements_.clear();
    for (AchievementsInfoStruct& achievement : list_->achievements) achievements_.push_back(&achievement);
    refresh();
}

void AchievementsLayer::refresh() {
    sortAchievements();
    tableView_->reload();
}

// Sorts the achievements again if their order has become wrong, because an achievement may have been unlocked while the
// panel was hidden.
void AchievementsLayer::showing(bool again) {
    if (again && !std::ranges::is_sorted(achievements_, {}, [](const auto* shown) { return stateOf(*shown); })) {
        sortAchievements();
    }
    ListPanel::showing(again);
}

// Sorts the achievements by state. Do not replace these loops with std::sort, because it would change the order of
// achievements with the same state.
void AchievementsLayer::sortAchievements() {
    for (auto& first : achievements_) {
        for (auto& second : achievements_) {
            if (stateOf(*first) < stateOf(*second)) std::swap(first, second);
        }
    }
}

Size AchievementsLayer::rowSize(ListView&, int) { return AchievementItem::kSize; }

Ref<ListRow> AchievementsLayer::makeRow(ListView&, int index) {
    return create<AchievementItem>(*achievements_[index], pendingDownloads_,
                                   [this](const std::string& id) { buttonPressed(id); });
}

void AchievementsLayer::buttonPressed(const std::string& id) {
    playTapSound();
    const auto shown = std::ranges::find_if(achievements_, [&id](const auto* achievement) {
        return achievement->id == id && stateOf(*achievement) == AchievementState::Unlocked;
    });
    if (shown == achievements_.end() || !controller().navigation().requireOnline()) return;

    controller().achievements().claimAchievement({list_, *shown});
    playTapSound();
    refresh();
}
