/*
 * Brings a story to a random moment and makes the server send notices there. Both public actions
 * start with reachAnyMoment, which draws an entry of kMoments and calls its function. Such a
 * function may run out of time before its moment comes, so notices can also arrive elsewhere. Each
 * notice goes through send, which prepares the checker before the server triggers the event.
 */
#include "app/device/notice_actions.h"

#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/screens/dialog.h"

using practice::ServerEvent;

namespace {

constexpr float kLongestGame = 90;

const std::vector<ServerNotice> kQuestions = {
    {ServerEvent::RateUs, "Please rate us."},
    {ServerEvent::BuyCoins, "Fancy a few more coins?"},
    {ServerEvent::AccountDeletion, "Your account will be deleted"},
};

// All other notices, except the alerts. They only mark the inbox.
const std::vector<ServerNotice> kOtherNotices = {
    {ServerEvent::Invitation, "challenges you"},
    {ServerEvent::TournamentInvitation, "is about to begin!"},
    {ServerEvent::DailyBonus, "Daily Reward"},
    {ServerEvent::SpecialOffer, "limited time only"},
    {ServerEvent::Achievement, "ACHIEVEMENT UNLOCKED"},
    {ServerEvent::Banner, "Fresh questions"},
    {ServerEvent::Popup, "The owl says hello."},
    {ServerEvent::PersistentPopup, "The owl is thinking."},
    {ServerEvent::WebPage, ""},
    {ServerEvent::Maintenance, "The owl sweeps"},
    {ServerEvent::ImportantBanner, "One hour left"},
};

}  // namespace

// The names serve the log only. Each function works without parameters, because reachAnyMoment
// calls it through a member pointer.
const std::vector<NoticeActions::Moment> NoticeActions::kMoments = {
    {"on the splash screen", &NoticeActions::reachSplash},
    {"in the lobby", &NoticeActions::reachLobby},
    {"while the table waits for players", &NoticeActions::reachWaitingTable},
    {"during the bidding", &NoticeActions::reachBidding},
    {"during a scene change", &NoticeActions::reachSceneChange},
    {"during a question", &NoticeActions::reachQuestion},
    {"on the result screen", &NoticeActions::reachResult},
    {"on the return to the lobby", &NoticeActions::reachReturnToLobby},
};

void NoticeActions::sendNotices() {
    reachAnyMoment();
    if (!checker_.hasNoError()) return;
    if (!player_.isAtGameSelection() && random_.trueWithProbability(0.4)) {
        stress_run::logAction("back key");
        checker_.allowLeave();  // The back key may leave the table without a question.
        world_.pressBack();
    }
    // Copies the list, because the lines below extend, shuffle and cut it.
    auto news = kQuestions;
    news.insert(news.end(), kOtherNotices.begin(), kOtherNotices.end());
    random_.shuffle(news);
    // The 3 questions and 11 other notices make 14. A draw of 5 keeps the first five of the
    // shuffled list, so no notice is sent twice.
    news.resize(static_cast<std::size_t>(random_.between(1, std::ssize(news))));
    for (const ServerNotice& piece : news) send(piece);
    player_.wait(1);
    checker_.runChecks();
    // The back key above may have opened the question about quitting. This answer keeps the player
    // at the table.
    if (world_.shows("quit") && world_.shows("Yes")) player_.tap("No");
}

void NoticeActions::tapWhileNoticeOpens() {
    reachAnyMoment();
    if (!checker_.hasNoError() || !engine::director().runningScene() || on_screen::findNode<Dialog>()) return;
    // Collects the buttons before the notice is sent, so that they belong to the scene and not to
    // the new dialog.
    const auto buttons = enabledButtonCenters(*engine::director().runningScene());
    send(random_.pickOne(kQuestions));
    world_.processUntilIdle();
    checker_.tapCoveredButton(buttons);
}

void NoticeActions::send(const ServerNotice& notice) {
    stress_run::logAction("server event " + std::to_string(static_cast<int>(notice.kind)) + ": " + notice.visibleText);
    checker_.expectNotice(notice);
    if (notice.kind == ServerEvent::AccountDeletion) checker_.allowAccountDeletion();
    world_.gameServer().triggerEvent(notice.kind);
}

void NoticeActions::reachAnyMoment() {
    const Moment moment = random_.pickOne(kMoments);
    stress_run::logAction("-- " + std::string(moment.name));
    (this->*moment.reach)();
}

void NoticeActions::reachLobby() {
    EXPECT_TRUE(player_.returnToLobby());
    checker_.allowLeave();
}

// Compares the state on the server, not the screen. The result is ignored: after 90 seconds the
// action continues from wherever the player is.
void NoticeActions::reachTableState(const char* state) {
    (void)routine_.playUntil([&] { return world_.gameServer().playerInfo().table_state == state; }, kLongestGame);
}

void NoticeActions::reachSceneChange() {
    (void)routine_.playUntil([this] { return world_.game().screen().isCloudsAnimating(); }, kLongestGame);
}

// Taps the home button without waiting for the lobby, so that the notices meet the change of
// scene.
void NoticeActions::reachReturnToLobby() {
    if (!routine_.playUntil([this] { return world_.shows("home.png"); }, kLongestGame)) return;
    checker_.allowLeave();
    player_.tap("home.png");
}
