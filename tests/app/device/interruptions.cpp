/*
 * Brings the player to a random moment of a story and then lets the practice house send notices
 * there. bringNews() sends a random mix of them at once and may press the back key first, while
 * tapAsNewsComes() sends one question and taps the buttons that were there before it came. Both
 * stop if the referee has already found an error. The referee learns of a notice before the house
 * sends it, and that order has to stay.
 */
#include "app/device/interruptions.h"

#include "app/trial.h"
#include "controller/base/current_screen.h"
#include "controller/screens/dialog.h"

using practice::Surprise;

namespace {

constexpr float kLongestGame = 90;

const std::vector<News> kQuestions = {
    {Surprise::RateUs, "Please rate us."},
    {Surprise::BuyCoins, "Fancy a few more coins?"},
    {Surprise::AccountDeletion, "Your account will be deleted"},
};

// All other notices, except the alerts. They only mark the inbox.
const std::vector<News> kOtherNews = {
    {Surprise::Invitation, "challenges you"},
    {Surprise::TournamentInvitation, "is about to begin!"},
    {Surprise::DailyBonus, "Daily Reward"},
    {Surprise::Offer, "limited time only"},
    {Surprise::Achievement, "ACHIEVEMENT UNLOCKED"},
    {Surprise::Banner, "Fresh questions"},
    {Surprise::Popup, "The owl says hello."},
    {Surprise::StayingPopup, "The owl is thinking."},
    {Surprise::Page, ""},
    {Surprise::Maintenance, "The owl sweeps"},
    {Surprise::ImportantBanner, "One hour left"},
};

}  // namespace

const std::vector<Interruptions::Moment> Interruptions::kMoments = {
    {"on the splash", &Interruptions::reachSplash},           {"at home", &Interruptions::reachHome},
    {"while players gather", &Interruptions::reachGathering}, {"while bidding", &Interruptions::reachBidding},
    {"in the curtain", &Interruptions::reachCurtain},         {"during a question", &Interruptions::reachQuestion},
    {"at the result", &Interruptions::reachResult},           {"on the way home", &Interruptions::reachWayHome},
};

void Interruptions::bringNews() {
    reachAnyMoment();
    if (!referee_.isContent()) return;
    if (!visitor_.isAtGameSelection() && dice_.happens(0.4)) {
        trial::note("back key");
        referee_.playerLeaves();  // The back key may leave the table without a question.
        world_.pressBack();
    }
    auto news = kQuestions;
    news.insert(news.end(), kOtherNews.begin(), kOtherNews.end());
    dice_.shuffle(news);
    // Keeps between 1 and 14 different notices, since 3 questions and 11 others were shuffled.
    news.resize(static_cast<std::size_t>(dice_.between(1, std::ssize(news))));
    for (const News& piece : news) send(piece);
    visitor_.wait(1);
    referee_.watch();
    if (world_.shows("quit") && world_.shows("Yes")) visitor_.tap("No");
}

void Interruptions::tapAsNewsComes() {
    reachAnyMoment();
    if (!referee_.isContent() || !engine::director().runningScene() || sight::findNode<Dialog>()) return;
    // The buttons are collected before the question arrives, because the tap has to go to what the
    // player saw then.
    const auto buttons = buttonsOf(*engine::director().runningScene());
    send(dice_.oneOf(kQuestions));
    world_.settle();
    referee_.tapUnawares(buttons);
}

void Interruptions::send(const News& news) {
    trial::note("news " + std::to_string(static_cast<int>(news.kind)) + ": " + news.sign);
    referee_.newsComes(news);
    if (news.kind == Surprise::AccountDeletion) referee_.playerAsksForDeletion();
    world_.house().send(news.kind);
}

// A moment that is not reached in time is not reported: the reach methods drop that result, and
// the notices then come wherever the player is.
void Interruptions::reachAnyMoment() {
    const Moment moment = dice_.oneOf(kMoments);
    trial::note("-- " + std::string(moment.name));
    (this->*moment.reach)();
}

void Interruptions::reachHome() {
    EXPECT_TRUE(visitor_.goHome());
    referee_.playerLeaves();
}

// Asks for the state on the server, so the screen may still lag behind it.
void Interruptions::reachTable(const char* state) {
    (void)life_.liveUntil([&] { return world_.house().person().table_state == state; }, kLongestGame);
}

void Interruptions::reachCurtain() {
    (void)life_.liveUntil([this] { return world_.game().screen().isCloudsAnimating(); }, kLongestGame);
}

// Does not wait for the lobby after the tap, so that the notices can arrive while the scene
// changes.
void Interruptions::reachWayHome() {
    if (!life_.liveUntil([this] { return world_.shows("home.png"); }, kLongestGame)) return;
    referee_.playerLeaves();
    visitor_.tap("home.png");
}
