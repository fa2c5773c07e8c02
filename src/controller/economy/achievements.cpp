/*
 * Keeps one shared copy of the player's achievement list and passes it to the panel and other
 * readers. A missing list is requested from the server, and the reply stores it, compares it with
 * Play Games for Google players and opens the panel if that is still wanted. Claims change the
 * achievement and the wallet first and are undone if the server refuses. Unlock events go either
 * to Play Games or into a queue, which a timer shows one by one in the current scene.
 */
#include "controller/economy/achievements.h"

#include <algorithm>
#include <utility>

#include "controller/economy/wallet.h"
#include "controller/role_includes.h"
#include "platform/text/read_number.h"
#include "platform/web/lifetimes.h"
#include "protocol/store/reward_requests.h"
#include "sdk/google_play_games_handler.h"

namespace roles {
namespace {

// Values of an achievement's `lock`.
constexpr char kUnlocked[] = "unlocked";
constexpr char kClaimed[] = "claimed";

constexpr char kAnnouncementTimer[] = "announcement";
constexpr float kAnnouncementSeconds = 3.2f;  // slightly longer than the announcement is shown

}  // namespace

Achievements::Achievements(const CommonRoles& commonRoles, Wallet& wallet) : Role(commonRoles), wallet_(wallet) {
    me_.SignalLoggedOut.connect([this] { achievements_.reset(); });
    // The scene is reset together with the queue. A timer that is still running then finds no
    // announcing scene, so it does not remove an entry from the empty queue or drop one of the
    // next account.
    me_.SignalAccountChanged.connect([this] {
        unannouncedAchievements_.clear();
        announcingScene_ = nullptr;
    });
}

void Achievements::getAllAchievements(bool show) {
    if (show && panels_.closePanel(PanelKind::Achievements)) return;
    if (achievements_) {
        if (show) showAchievementsLayer();
        return;
    }
    // The reply callback captures the notice without using it, so that the notice is held until
    // the callback is destroyed.
    const Notice notice = show ? dialogs_.showMessageDialog(POPUP_TYPE::Message, "Getting Achievements List") : nullptr;
    request<game_tasks::GetAllAchievementsTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.GetAchievementsList(gameServer); },
        [this, show, notice, isScreenUnchanged = popUpQueue_.makeScreenUnchangedCheck()](bool ok,
                                                                                         AchievementsStruct& list) {
            // The list is stored even if the player has gone to another screen meanwhile. Only the
            // opening of the panel depends on the unchanged screen.
            if (ok) return OnGetAchievementListSuccess(std::move(list), show && isScreenUnchanged());
            if (isScreenUnchanged()) OnGetAchievementListError(list.error);
        });
}

std::shared_ptr<AchievementsStruct> Achievements::getAchievementStruct() {
    getAllAchievements(false);
    return achievements_;
}

void Achievements::reloadAchievements() {
    // The old list must be cleared first, because getAllAchievements() sends no request while a
    // list exists. Until the reply arrives, getAchievementStruct() returns null.
    if (std::exchange(achievements_, nullptr)) getAllAchievements(false);
}

void Achievements::OnGetAchievementListSuccess(AchievementsStruct list, bool show) {
    achievements_ = std::make_shared<AchievementsStruct>(std::move(list));
    // Gives the new list to the panel. With the old list, the panel would not show achievements that are unlocked
    // later.
    if (auto* panel = panels_.findPanel<AchievementsPanel>(PanelKind::Achievements)) panel->setList(achievements_);
    for (const AchievementsInfoStruct& achievement : achievements_->achievements) {
        downloads_.prefetch(achievement.url, lifetimes::kMonth);
    }
    if (me_.isLoggedInViaGoogle()) {
        // The weak pointer does not keep the list alive. If the list has been released before Play
        // Games answers, for example after a reload, the answer is dropped.
        GooglePlayGamesHandler::getInstance()->loadAllAchievements(
            mainThread_.bindToOwner([this, requestedList = std::weak_ptr(achievements_)](
                                        bool success, const std::map<std::string, bool>& unlockedThere) {
                if (success && !requestedList.expired()) unlockAchievementsInPlayGames(unlockedThere);
            }));
    }
    if (show) showAchievementsLayer();
    if (auto* profile = dialogs_.findDialog<ProfileDialog>(DialogSlot::Info)) profile->updateProfileScrollView();
}

void Achievements::OnGetAchievementListError(const std::string& error) { dialogs_.showError(error); }

// Works in one direction only: what is earned in the game is unlocked in Play Games. An id that
// the map does not contain counts as not unlocked there, so a claimed achievement with such an id
// is sent. Achievements without a Play Games id are skipped.
void Achievements::unlockAchievementsInPlayGames(const std::map<std::string, bool>& unlockedByPlayGamesId) const {
    // Other holders of the shared pointer can keep a requested list alive after a logout has reset
    // this member, so the check in the callback does not rule out null here.
    if (!achievements_) return;
    for (const AchievementsInfoStruct& achievement : achievements_->achievements) {
        const bool isEarned = achievement.lock == kUnlocked || achievement.lock == kClaimed;
        const auto found = unlockedByPlayGamesId.find(achievement.gpgid);
        const bool isUnlockedInPlayGames = found != unlockedByPlayGamesId.end() && found->second;
        if (isEarned && !isUnlockedInPlayGames && !achievement.gpgid.empty()) {
            GooglePlayGamesHandler::getInstance()->unlockAnAchievement(achievement.gpgid);
        }
    }
}

void Achievements::showAchievementsLayer() {
    panels_.openPanel<AchievementsPanel>(PanelKind::Achievements,
                                         [this](AchievementsPanel& panel) { panel.setList(achievements_); });
}

void Achievements::claimAchievement(const std::shared_ptr<AchievementsInfoStruct>& achievement) {
    // The same cause must be used to add, confirm and cancel the change, because it identifies the
    // pending money.
    const std::string cause = change_cause::changeCauseForClaim(achievement->id);
    achievement->lock = kClaimed;
    wallet_.addPendingMoney(cause, quobi::readInt64(achievement->money));
    request<game_tasks::ClaimAchievementTask>(
        [id = achievement->id](auto& task, const buzz::Jid& gameServer) { task.ClaimAchievement(gameServer, id); },
        [this, achievement, cause, isScreenUnchanged = popUpQueue_.makeScreenUnchangedCheck()](
            bool ok, const ClaimAchievementStruct& reply) {
            if (ok) return wallet_.confirmPendingChange(cause);
            // The state is restored before the panel is refreshed, so that the panel shows the
            // achievement as claimable again.
            achievement->lock = kUnlocked;
            wallet_.cancelPendingChange(cause);
            if (auto* panel = panels_.findPanel<AchievementsPanel>(PanelKind::Achievements)) panel->refresh();
            // Copies the error text, because the dialog may open long after the reply is gone.
            const auto showError = [this, error = reply.error] { dialogs_.showError(error); };
            if (isScreenUnchanged()) {
                showError();
            } else {
                // The player is busy with something else by now, so the error waits instead of
                // interrupting.
                popUpQueue_.openWhenPlayerIsFree("refused claim", showError);
            }
        });
}

void Achievements::OnAchievementUnlocked(const AchievementsInfoStruct& achievement) {
    if (achievements_) {
        auto& list = achievements_->achievements;
        const auto known = std::ranges::find(list, achievement.id, &AchievementsInfoStruct::id);
        // The exchange runs only if the id is in the list. It stores the new state and returns the
        // old one, so a repeated event for an unlocked achievement does not refresh the panel.
        const bool isNew = known != list.end() && std::exchange(known->lock, kUnlocked) != kUnlocked;
        auto* panel = panels_.findPanel<AchievementsPanel>(PanelKind::Achievements);
        if (isNew && panel) panel->refresh();
    }
    // Play Games announces the achievement, so the game does not. After a restart, a Google player may not be signed in
    // to Play Games.
    if (me_.isLoggedInViaGoogle() && !achievement.gpgid.empty() &&
        GooglePlayGamesHandler::getInstance()->isLoggedIn()) {
        GooglePlayGamesHandler::getInstance()->unlockAnAchievement(achievement.gpgid);
    } else {
        unannouncedAchievements_.push_back(achievement);
        // With more than one entry, a timer is already running and will reach the new one.
        // Example: A arrives at 0 s and B at 1 s. A is shown at once, and B at 3.2 s, when A is
        // removed.
        if (unannouncedAchievements_.size() == 1) announceNextAchievement();
    }
}

// An announcement that a scene change has interrupted is shown again in the next scene.
void Achievements::announceNextAchievement() {
    CallBackHandler* scene = screen_.currentHandler();
    // The front entry is removed only if this same scene has shown it. In a new scene it stays at
    // the front and is shown again.
    if (scene && announcingScene_.get() == scene) unannouncedAchievements_.pop_front();
    // Without a current scene nothing is shown, but the timer below still runs and tries again.
    // Once the queue is empty, null makes the next announcement start without removing anything.
    announcingScene_ = unannouncedAchievements_.empty() ? nullptr : scene;
    if (announcingScene_) scene->showAchievementUnlocked(unannouncedAchievements_.front());
    if (!unannouncedAchievements_.empty())
        timers_.runAfter(kAnnouncementTimer, kAnnouncementSeconds, [this] { announceNextAchievement(); });
}

}  // namespace roles
