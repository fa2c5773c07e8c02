#include "controller/economy/achievements.h"

#include <algorithm>
#include <utility>

#include "controller/economy/wallet.h"
#include "controller/role_body.h"
#include "platform/text/read_number.h"
#include "platform/web/lifetimes.h"
#include "protocol/store/reward_requests.h"
#include "sdk/google_play_games_handler.h"

namespace roles {
namespace {

// Values of an achievement's `lock`.
constexpr char kUnlocked[] = "unlocked";
constexpr char kClaimed[] = "claimed";

constexpr char kAnnouncement[] = "announcement";
constexpr float kSecondsOfAnnouncement = 3.2f;  // slightly longer than the announcement is shown

}  // namespace

Achievements::Achievements(const Basics& basics, Wallet& wallet) : Role(basics), wallet_(wallet) {
    me_.SignalLoggedOut.connect([this] { achievements_.reset(); });
    me_.SignalAccountChanged.connect([this] {
        unlocked_.clear();
        announcedOn_ = nullptr;
    });
}

void Achievements::getAllAchievements(bool show) {
    if (show && panels_.closePanel(PanelKind::Achievements)) return;
    if (achievements_) {
        if (show) showAchievementsLayer();
        return;
    }
    const Notice notice = show ? dialogs_.showMessageDialog(POPUP_TYPE::Message, "Getting Achievements List") : nullptr;
    request<game_tasks::GetAllAchievementsTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.GetAchievementsList(gameServer); },
        [this, show, notice, isAwaited = news_.attention()](bool ok, AchievementsStruct& list) {
            if (ok) return OnGetAchievementListSuccess(std::move(list), show && isAwaited());
            if (isAwaited()) OnGetAchievementListError(list.error);
        });
}

std::shared_ptr<AchievementsStruct> Achievements::getAchievementStruct() {
    getAllAchievements(false);
    return achievements_;
}

void Achievements::renew() {
    if (std::exchange(achievements_, nullptr)) getAllAchievements(false);
}

void Achievements::OnGetAchievementListSuccess(AchievementsStruct list, bool show) {
    achievements_ = std::make_shared<AchievementsStruct>(std::move(list));
    // Gives the new list to the panel. With the old list, the panel would not show achievements that are unlocked
    // later.
    if (auto* panel = panels_.findPanel<AchievementsPanel>(PanelKind::Achievements)) panel->setList(achievements_);
    for (const AchievementsInfoStruct& achievement : achievements_->achievements) {
        downloads_.fetchAhead(achievement.url, lifetimes::kMonth);
    }
    if (me_.isLoggedInViaGoogle()) {
        GooglePlayGamesHandler::getInstance()->loadAllAchievements(
            mainThread_.guard([this, asked = std::weak_ptr(achievements_)](
                                  bool success, const std::map<std::string, bool>& unlockedThere) {
                if (success && !asked.expired()) mirrorToPlayGames(unlockedThere);
            }));
    }
    if (show) showAchievementsLayer();
    if (auto* profile = dialogs_.findDialog<ProfileDialog>(DialogSlot::Info)) profile->updateProfileScrollView();
}

void Achievements::OnGetAchievementListError(const std::string& error) { dialogs_.showError(error); }

void Achievements::mirrorToPlayGames(const std::map<std::string, bool>& unlockedThere) const {
    if (!achievements_) return;
    for (const AchievementsInfoStruct& achievement : achievements_->achievements) {
        const bool isEarned = achievement.lock == kUnlocked || achievement.lock == kClaimed;
        const auto there = unlockedThere.find(achievement.gpgid);
        const bool isMirrored = there != unlockedThere.end() && there->second;
        if (isEarned && !isMirrored && !achievement.gpgid.empty()) {
            GooglePlayGamesHandler::getInstance()->unlockAnAchievement(achievement.gpgid);
        }
    }
}

void Achievements::showAchievementsLayer() {
    panels_.openPanel<AchievementsPanel>(PanelKind::Achievements,
                                         [this](AchievementsPanel& panel) { panel.setList(achievements_); });
}

void Achievements::claimAchievement(const std::shared_ptr<AchievementsInfoStruct>& achievement) {
    const std::string cause = advance_cause::claimOf(achievement->id);
    achievement->lock = kClaimed;
    wallet_.advanceMoney(cause, quobi::readLongNumber(achievement->money));
    request<game_tasks::ClaimAchievementTask>(
        [id = achievement->id](auto& task, const buzz::Jid& gameServer) { task.ClaimAchievement(gameServer, id); },
        [this, achievement, cause, isAwaited = news_.attention()](bool ok, const ClaimAchievementStruct& reply) {
            if (ok) return wallet_.settle(cause);
            achievement->lock = kUnlocked;
            wallet_.withdraw(cause);
            if (auto* panel = panels_.findPanel<AchievementsPanel>(PanelKind::Achievements)) panel->refresh();
            const auto tell = [this, error = reply.error] { dialogs_.showError(error); };
            if (isAwaited()) {
                tell();
            } else {
                news_.tell("refused claim", tell);
            }
        });
}

void Achievements::OnAchievementUnlocked(const AchievementsInfoStruct& achievement) {
    if (achievements_) {
        auto& list = achievements_->achievements;
        const auto kept = std::ranges::find(list, achievement.id, &AchievementsInfoStruct::id);
        if (kept != list.end()) kept->lock = kUnlocked;
        if (auto* panel = panels_.findOpenPanel<AchievementsPanel>(PanelKind::Achievements)) panel->refresh();
    }
    // Play Games announces the achievement, so the game does not.
    if (me_.isLoggedInViaGoogle() && !achievement.gpgid.empty()) {
        GooglePlayGamesHandler::getInstance()->unlockAnAchievement(achievement.gpgid);
    } else {
        unlocked_.push_back(achievement);
        if (unlocked_.size() == 1) announceNext();
    }
}

// An announcement that a scene change has interrupted is shown again in the next scene.
void Achievements::announceNext() {
    CallBackHandler* scene = screen_.currentHandler();
    if (scene && announcedOn_.get() == scene) unlocked_.pop_front();
    announcedOn_ = unlocked_.empty() ? nullptr : scene;
    if (announcedOn_) scene->showAchievementUnlocked(unlocked_.front());
    if (!unlocked_.empty()) timers_.once(kAnnouncement, kSecondsOfAnnouncement, [this] { announceNext(); });
}

}  // namespace roles
