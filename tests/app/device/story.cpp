#include "app/device/story.h"

#include "app/trial.h"
#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/panels.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"
#include "engine/core/random.h"
#include "engine/device/files.h"
#include "results/auto_replay_panel.h"
#include "support/costly_pictures.h"
#include "widgets/web/web_view_layer.h"

using practice::Rudeness;
using practice::Surprise;
using testing::AssertionFailure;
using testing::AssertionResult;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr char kPack[] = "com.quobi.chips.500";
constexpr float kLongestGame = 90;
const practice::Shape kShape{.fastest_answer = 2, .slowest_answer = 5, .questions = 3};

// Two of three players have enough coins for everything.
practice::GameOptions houseFor(std::uint64_t seed) {
    return {.seed = seed, .shape = kShape, .coins = seed % 3 == 0 ? 300 : 5000, .eventful = true};
}

}  // namespace

const std::vector<Story::Deed> Story::kCircumstances = {
    {"the line is quick", 4, [](Story&) {}},
    {"the line is slow", 1, &Story::haveASlowLine},
    {"answers overtake each other", 1, &Story::letAnswersOvertake},
    {"all have heavy faces", 1, &Story::meetHeavyFaces},
};

const std::vector<Story::Deed> Story::kWaysToATable = {
    {"tap Play", 4, &Story::tapPlay},
    {"follow a party's link", 4, &Story::followPartyLink},
    {"follow a link to any table", 2, &Story::followPublicLink},
    {"follow a tournament's link", 2, &Story::followTournamentLink},
    {"create a party", 2, &Story::createParty},
    {"relearn", 1, &Story::relearn},
    {"be invited", 2, &Story::beInvited},
    {"play without limit", 1, &Story::playWithoutLimit},
    {"await a tournament", 1, &Story::awaitTournament},
    {"play for late results", 1, &Story::playForLateResults},
    {"change one's mind", 2, &Story::changeMind},
    {"ask twice", 1, &Story::askTwice},
    {"miss a party", 1, &Story::missAParty},
};

const std::vector<Story::Deed> Story::kIncidents = {
    {"the server turns rude", 8, &Story::turnRude},
    {"the stream ends", 3, &Story::endStream},
    {"the line is cut", 2, &Story::cutLine},
    {"leave without a line", 4, &Story::leaveWithoutALine},
    {"leave on a dead line", 4, [](Story& story) { story.departures_.leaveOnADeadLine(); }},
    {"the table closes", 2, &Story::closeTable},
    {"money comes", 3, &Story::giveMoney},
    {"follow a party's link", 3, &Story::followPartyLink},
    {"follow a link to any table", 2, &Story::followPublicLink},
    {"follow a tournament's link", 1, &Story::followTournamentLink},
    {"be invited", 2, &Story::beInvited},
    {"be called away", 8, [](Story& story) { story.calls_.come(); }},
    {"be invited too late", 2, &Story::beInvitedTooLate},
    {"be invited to a tournament", 1, &Story::beInvitedToTournament},
    {"the phone sleeps", 3, &Story::sleep},
    {"the phone restarts", 3, &Story::restart},
    {"the program ends in a question", 2, &Story::endInAQuestion},
    {"start again uninformed", 3, [](Story& story) { story.returns_.startUninformed(); }},
    {"start again by a link to create a party", 1, [](Story& story) { story.returns_.startByCreatingParty(); }},
    {"sleep through a result", 3, [](Story& story) { story.returns_.sleepThroughResult(); }},
    {"be kept out of one's game", 3, [](Story& story) { story.returns_.beKeptOut(); }},
    {"quit after an invitation", 1, [](Story& story) { story.departures_.quitAfterInvitation(); }},
    {"quit after a link", 1, [](Story& story) { story.departures_.quitAfterLink(); }},
    {"bid all there is", 2, &Story::bidAll},
    {"switch the auto replay", 2, &Story::switchAutoReplay},
    {"quit and play again", 3, &Story::quitAndPlayAgain},
    {"come back by Play", 2, [](Story& story) { story.departures_.comeBackBy(Departures::Way::Play); }},
    {"come back by a code", 2, [](Story& story) { story.departures_.comeBackBy(Departures::Way::Code); }},
    {"come back by a link", 2, [](Story& story) { story.departures_.comeBackBy(Departures::Way::Link); }},
    {"come back by an invitation", 2, [](Story& story) { story.departures_.comeBackBy(Departures::Way::Invitation); }},
    {"the account is used elsewhere", 2, [](Story& story) { story.accounts_.loseAccount(); }},
    {"the login is refused", 2, [](Story& story) { story.accounts_.beRefused(); }},
    {"choose a Google account", 2, [](Story& story) { story.accounts_.chooseGoogle(); }},
    {"leave Google", 1, [](Story& story) { story.accounts_.leaveGoogle(); }},
    {"return in vain", 2, &Story::returnInVain},
    {"leave in vain", 2, &Story::leaveInVain},
    {"ask for a seat in vain", 2, &Story::askForSeatInVain},
    {"ask for anything in vain", 2, &Story::askInVain},
    {"be announced again", 2, &Story::beAnnouncedAgain},
    {"be invited into play", 2, &Story::beInvitedIntoPlay},
    {"buy", 3, &Story::buy},
    {"be offered the guest's winnings", 2, [](Story& story) { story.accounts_.beOfferedWinnings(); }},
    {"pay as a guest", 3, [](Story& story) { story.accounts_.payAsGuest(); }},
    {"news comes", 3, [](Story& story) { story.interruptions_.bringNews(); }},
    {"tap something new", 2, [](Story& story) { story.interruptions_.tapAsNewsComes(); }},
};

Story::Story(std::uint64_t seed) : dice_(seed), world_({.house = houseFor(seed), .lockstep = true}) {
    engine::seedRandom(seed);
}

AssertionResult Story::play() {
    perform(kCircumstances);
    world_.start();
    if (!visitor_.goHome()) return AssertionFailure() << "the first lobby is not reached" << visitor_.whereabouts();
    if (dice_.happens(0.3)) signInAtGoogle();

    perform(kWaysToATable);
    for (auto incidents = dice_.between(1, 2); incidents > 0; --incidents) {
        life_.live(static_cast<float>(dice_.between(0, dice_.happens(0.4) ? 8 : 60)));
        perform(kIncidents);
    }
    life_.live(kLongestGame / 2);
    world_.house().setMood({});
    world_.house().setDelays(0);
    life_.live(kLongestGame / 3);
    if (!referee_.isContent()) return referee_.verdict();

    // The lobby updates the coins. The next purchase and the next game must be possible.
    if (const auto home = visitor_.goHome(); !home) return home;
    referee_.playerLeaves();
    life_.live(8);
    if (!referee_.isContent()) return referee_.verdict();
    if (!mayBuyAgain()) return AssertionFailure() << "the store sells no second pack" << visitor_.whereabouts();
    tapPlay();
    if (!visitor_.waitUntil([this] { return visitor_.isAtTheServersTable(); }, 10))
        return AssertionFailure() << "rule 3: Play leads to no table" << visitor_.whereabouts();
    life_.live(3);
    return referee_.verdict();
}

void Story::perform(const std::vector<Deed>& deeds) {
    if (!referee_.isContent()) return;
    const auto isWanted = [](const Deed& deed) {
        return !trial::deed().empty() && std::string_view(deed.name).find(trial::deed()) != std::string_view::npos;
    };
    const bool isChosen = std::ranges::any_of(deeds, isWanted);
    const auto weightOf = [&](const Deed& deed) { return isChosen ? int(isWanted(deed)) : deed.weight; };
    int weights = 0;
    for (const Deed& deed : deeds) weights += weightOf(deed);
    if (weights == 0) return;
    auto lot = dice_.between(0, weights - 1);
    auto deed = deeds.begin();
    for (; lot >= weightOf(*deed); ++deed) lot -= weightOf(*deed);
    trial::note("-- " + std::string(deed->name));
    deed->perform(*this);
}

void Story::signInAtGoogle() {
    trial::note("sign in at Google");
    referee_.playerChoosesAccount();
    world_.game().signIn().doGoogleLogin();
    const auto isIn = [this] {
        phone_.waitUntilIdle();
        return visitor_.isOnline() && world_.game().me().isLoggedInViaGoogle();
    };
    EXPECT_TRUE(visitor_.waitUntil(isIn, 20)) << visitor_.whereabouts();
    EXPECT_TRUE(visitor_.goHome());
}

// --- Conditions

// Slows down all downloads, breaks off the first download of each file, and asks only questions with pictures. The
// speed is divided by 25, because a photograph is about 25 times as large as a picture of the practice server.
void Story::haveASlowLine() {
    practice::Shape shape = kShape;
    shape.kinds = {"image"};
    world_.house().shape(shape);
    world_.house().setPace(static_cast<int>(dice_.between(10, 50)) * 1000 / 25);
    world_.house().cutShort();
}

void Story::letAnswersOvertake() {
    world_.house().setDelays(static_cast<double>(dice_.between(3, 9)),
                             static_cast<std::uint64_t>(dice_.between(0, 1'000'000)));
}

void Story::meetHeavyFaces() {
    world_.house().setFaces(dice_.happens(0.3) ? pngOfTexts(hugePng(), 100) : jpegOfScans(800));
}

// --- Actions that lead to a table

void Story::tapPlay() {
    referee_.playerAsksForSeat();
    visitor_.tap(kPlayButton);
}

void Story::follow(const std::string& link) {
    trial::note("link " + link);
    phone_.fire("Helper.deepIntegratedMessageRecieved", {"?" + link});
}

void Story::followPartyLink() {
    referee_.playerFollowsPartyLink();
    follow("message=" + dice_.oneOf<std::string>({"1111", "1111", "2222", "2222", "1234"}));
}

void Story::followPublicLink() {
    referee_.playerAsksForSeat();
    follow("join_table=1");
}

void Story::followTournamentLink() {
    referee_.playerAsksForSeat();
    follow("tournament=start:open");
}

void Story::createParty() {
    referee_.playerAsksForSeat();
    world_.game().party().createAPartyTable();
}

void Story::relearn() {
    referee_.playerAsksForSeat();
    world_.game().joining().joinPublicTable("relearning", "");
}

void Story::awaitTournament() {
    practice::Shape shape = kShape;
    shape.tournament_wait = static_cast<double>(dice_.between(60, 300));
    world_.house().shape(shape);
    followTournamentLink();
}

void Story::playWithoutLimit() {
    world_.house().setEnergy(0);
    world_.house().setUnlimitedEnergy(true);
    world_.settle();
    tapPlay();
}

// Plays with delayed or repeated results. All questions have the same options, so the game could mix up the results.
void Story::playForLateResults() {
    practice::Shape shape = kShape;
    shape.kinds = {"claim"};
    world_.house().shape(shape);
    world_.house().setMood(
        {.rudeness = 1, .most = 20, .kinds = {dice_.happens(0.5) ? Rudeness::DelayResult : Rudeness::RepeatResult}});
    dice_.happens(0.3) ? followTournamentLink() : tapPlay();
}

// Requests a second table right after the first one. The reply of the first table may arrive last.
void Story::changeMind() {
    const bool isInvited = dice_.happens(0.5);
    if (isInvited) world_.house().send(practice::Surprise::Invitation);
    visitor_.wait(1);
    letAnswersOvertake();
    tapPlay();
    visitor_.wait(dice_.oneOf<float>({0.5, 1, 2}));
    isInvited ? acceptInvitation() : followPartyLink();
    life_.live(10);
    world_.house().setDelays(0);
}

// Taps Play, the back key and Play again. This counts as one request, unless the server has already replied to the
// first one.
void Story::askTwice() {
    world_.house().setMood({.rudeness = 1,
                            .kinds = {Rudeness::AnswerLate},
                            .spares_all_but_seats = true,
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
    const auto isUnanswered = [this] { return world_.house().postponed() > 0; };
    tapPlay();
    (void)visitor_.waitUntil(isUnanswered, 3);
    world_.pressBack();
    visitor_.tap(kPlayButton);
    visitor_.wait(2);
    if (!isUnanswered()) referee_.playerAsksForSeat();
}

// Lets the game of a party begin while the phone is asleep and offline. The table closes when the player comes back.
void Story::missAParty() {
    referee_.playerAsksForSeat();
    follow("message=1111");
    (void)life_.liveUntil([this] { return visitor_.isAtTheServersTable(); }, 10);
    cutLine();
    for (int seconds = 0; seconds < 90 && !world_.house().question(); ++seconds) world_.house().advance(1);
    world_.house().setMood({.rudeness = 1, .kinds = {Rudeness::DescribeAndClose}});
    referee_.phoneIsAway();
}

// --- Incidents

void Story::turnRude() {
    world_.house().setMood({.rudeness = dice_.happens(0.5) ? 1 : 0.2,
                            .most = static_cast<int>(dice_.between(1, 2)),
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
}

void Story::endStream() {
    world_.house().setMood({.rudeness = 1,
                            .kinds = {Rudeness::EndStream, Rudeness::EndWithError},
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
}

void Story::cutLine() { world_.house().cutLine(); }

void Story::leaveWithoutALine() {
    if (dice_.happens(0.5)) (void)life_.liveUntil([this] { return world_.shows("home.png"); }, kLongestGame);
    if (world_.game().screen().runningPlay()) departures_.leaveWithoutALine();
}

void Story::closeTable() {
    world_.house().send(dice_.happens(0.7) ? practice::Surprise::TableClosed : practice::Surprise::SeatTaken);
}

void Story::giveMoney() { world_.house().setCoins(world_.house().person().coins + 100 * dice_.between(1, 9)); }

void Story::beInvited() {
    world_.house().send(practice::Surprise::Invitation);
    acceptInvitation();
}

void Story::beInvitedTooLate() {
    world_.house().push("yarvel:iq:invitation",
                        "<table_id>party-0@game.quiz.example</table_id><tableid>party-0@game.quiz.example</tableid>"
                        "<tabletype>party</tabletype><table_invite_password>1234</table_invite_password>"
                        "<sender>pixel@bot.quiz.example</sender><sendername>Pixel</sendername><msg>Too late</msg>");
    acceptInvitation();
}

void Story::beInvitedToTournament() {
    world_.house().send(practice::Surprise::TournamentInvitation);
    acceptInvitation();
}

void Story::acceptInvitation() {
    life_.live(2);
    if (!referee_.isContent() || !world_.shows("acceptbtn.png")) return;
    referee_.playerAsksForSeat();
    visitor_.tap("acceptbtn.png");
}

// Puts the phone to sleep. Sometimes a link wakes it.
void Story::sleep() {
    const auto seconds = static_cast<float>(dice_.oneOf<int>({1, 5, 20, 70}));
    trial::note("for " + std::to_string(seconds) + " s");
    engine::director().toBackground();
    for (float slept = 0; slept < seconds; slept += Visitor::kGlance) visitor_.wait(Visitor::kGlance);
    if (dice_.happens(0.4)) followPartyLink();
    engine::director().toForeground();
    referee_.phoneIsAway();
}

void Story::restart() {
    world_.restart();
    referee_.phoneIsAway();
    if (dice_.happens(0.3)) followPartyLink();
    world_.step();  // The player does nothing before the first frame.
}

// Restarts the program before the player's answer, between the answer and its reply, or after both.
void Story::endInAQuestion() {
    if (!life_.liveUntil([this] { return world_.house().question().has_value(); }, kLongestGame)) return;
    life_.live(static_cast<float>(dice_.between(0, 6)));
    if (referee_.isContent()) restart();
}

void Story::bidAll() {
    const auto isBidding = [this] { return world_.house().person().table_state == "broadcast_bid"; };
    if (!life_.liveUntil(isBidding, 15)) return;
    life_.live(2);
    for (int tap = 0; tap < 8; ++tap) {
        visitor_.tap("categories.png");
        visitor_.wait(Visitor::kGlance);
    }
}

void Story::switchAutoReplay() {
    if (!life_.liveUntil([this] { return visitor_.seesTheEnd(); }, 90)) return;
    life_.live(2);
    const auto* panel = sight::findNode<AutoReplayPanel>();
    if (!panel) return;
    const auto boxes = buttonsOf(*panel);
    if (!boxes.empty()) world_.tapAt(boxes.front());
    life_.live(1);
    dice_.happens(0.5) ? cutLine() : restart();
}

// Quits a game and starts the next one from the result, without the lobby.
void Story::quitAndPlayAgain() {
    if (!life_.liveUntil([this] { return world_.house().question() && world_.game().screen().runningPlay(); }, 40))
        return;
    referee_.playerLeaves();
    world_.pressBack();
    visitor_.tap("Yes");
    if (!life_.liveUntil([this] { return world_.shows("AGAIN"); }, 40)) return;
    if (dice_.happens(0.5)) world_.house().setMood({.rudeness = 1, .kinds = {Rudeness::SendNoTable}});
    referee_.playerAsksForSeat();
    visitor_.tap("AGAIN");
}

// --- Rejected requests about a seat. The server executes some of them in spite of that.

void Story::refuse(bool onlyAboutSeats) {
    world_.house().setMood({.rudeness = 1,
                            .most = static_cast<int>(dice_.between(1, 3)),
                            .kinds = {dice_.happens(0.6) ? Rudeness::JustRefuse : Rudeness::DoAndRefuse},
                            .spares_all_but_seats = onlyAboutSeats,
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
}

void Story::returnInVain() {
    (void)life_.liveUntil([this] { return visitor_.isAtTheServersTable(); }, 10);
    refuse(true);
    dice_.happens(0.7) ? cutLine() : restart();
}

void Story::leaveInVain() {
    if (dice_.happens(0.4)) (void)life_.liveUntil([this] { return world_.shows("home.png"); }, kLongestGame);
    refuse(true);
    departures_.leave();
}

void Story::askForSeatInVain() {
    refuse(true);
    (this->*dice_.oneOf<void (Story::*)()>({&Story::followPartyLink, &Story::followPublicLink, &Story::beInvited}))();
}

void Story::askInVain() { refuse(false); }

// Waits until the player has penalty letters, because the repeated event must not remove them.
void Story::beAnnouncedAgain() {
    (void)life_.liveUntil([this] { return !world_.house().person().letters.empty(); }, kLongestGame);
    world_.house().setMood({.rudeness = 0.5, .most = 3, .kinds = {Rudeness::AnnounceAgain}});
}

void Story::beInvitedIntoPlay() {
    world_.house().setMood({.rudeness = 1,
                            .kinds = {Rudeness::ChangeTableAtOnce},
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
    world_.house().send(practice::Surprise::InvitationToGameInPlay);
    acceptInvitation();
    life_.live(static_cast<float>(dice_.between(3, 30)));
    if (dice_.happens(0.5)) departures_.leave();
}

// --- Purchases

// Buys coins. Sometimes the device's store ignores the call that consumes the product.
void Story::buy() {
    // The session logs in a little earlier than the game is notified.
    if (!world_.game().me().isLoggedIn() || !world_.game().me().getMineInfo() || isPackOwned()) return;
    const bool isUseMissed = dice_.happens(0.5);
    trial::note(isUseMissed ? "the store misses that the pack is used up" : "the store listens");
    phone_.setAnswer("IAPGooglePlay.consumeProduct", isUseMissed ? "missed" : "");
    buyer_ = world_.game().me().myBareJid();
    referee_.playerPays(buyer_);
    world_.game().store().purchaseProductForSKU(kPack);
    life_.live(static_cast<float>(dice_.between(1, 10)));
    phone_.setAnswer("IAPGooglePlay.consumeProduct", "");
}

// Returns whether the device's store has a product that is not consumed yet. The store does not sell the same product
// again before that.
bool Story::isPackOwned() {
    phone_.waitUntilIdle();
    return engine::readFile(JavaDevice::folder() + "/desktop.properties").find(kPack) != std::string::npos;
}

// Returns whether the store sells the product again. If it rejects the purchase, the game consumes the first product. A
// product of another account is not consumed before that account logs in.
bool Story::mayBuyAgain() {
    if (buyer_ != world_.game().me().myBareJid()) return true;
    for (int tries = 0; isPackOwned() && tries < 10; ++tries) {
        world_.game().store().purchaseProductForSKU(kPack);
        life_.live(5);
    }
    return !isPackOwned();
}
