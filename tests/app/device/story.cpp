/*
 * Plays one random session of the game against a practice server and returns the first failure it
 * notices. The seed decides the server's variant, the coins and the later random choices, and the
 * session draws weighted entries from three tables: one condition before the start, one request
 * for a table, then one or two incidents with simulated playing between them. The entries act on a
 * shared world, phone and player, and tell a shared checker which seat requests, leaves and
 * interruptions to accept, so that it can report others as errors. At the end the faults and
 * delays are lifted, and the player must still be able to buy coins and reach a table.
 */
#include "app/device/story.h"

#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"
#include "engine/core/random.h"
#include "engine/device/files.h"
#include "practice/server.h"
#include "results/auto_replay_panel.h"
#include "support/costly_pictures.h"
#include "widgets/web/web_view_layer.h"

using practice::Fault;
using testing::AssertionFailure;
using testing::AssertionResult;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
// Serves both as the product to buy and as the text that isPackOwned() looks for in the store's
// file, so the two uses must stay identical.
constexpr char kPack[] = "com.quobi.chips.500";
// In seconds. It limits several waits for a game or a question, and play() derives its last two
// phases from it: 45 s with the faults still set and 30 s after them.
constexpr float kLongestGame = 90;
// Quick robots and few questions keep a game short enough for a story. Actions that need other
// settings copy this and change single fields, because setGameplay() takes the settings as a
// whole.
const practice::GameplaySettings kShape{
    .min_robot_answer_seconds = 2, .max_robot_answer_seconds = 5, .max_questions_per_game = 3};

// Applies to each variant separately. With seven variants, a story has about 1.5 of them on
// average, and about 18 % of the stories have none (0.78 to the power of 7).
constexpr double kProbabilityOfVariant = 0.22;
// Pairs a name for the log with the flag it stands for, so that a new variant needs only a new
// row. The rows draw their random numbers in this order: a row added at the end leaves the flags
// of the earlier rows unchanged for a given seed, while one in the middle shifts those after it.
constexpr struct {
    const char* name;
    bool practice::ServerVariant::*isEnabled;
} kServerVariants[] = {
    {"replies after pushes", &practice::ServerVariant::replies_after_pushes},
    {"hides the table in seat replies", &practice::ServerVariant::hides_table_in_seat_replies},
    {"returns players only to running games", &practice::ServerVariant::returns_only_to_running_games},
    {"sends question lists", &practice::ServerVariant::sends_question_lists},
    {"omits empty elements", &practice::ServerVariant::omits_empty_elements},
    {"changes the table after a game", &practice::ServerVariant::changes_table_after_game},
    {"lets Google tokens expire", &practice::ServerVariant::expires_google_tokens},
};

// Uses its own random numbers, so that a story stays similar when a variant is added.
practice::ServerVariant chooseServerVariant(std::uint64_t seed) {
    // One selected name switches chance off for the whole table: the selected variants are enabled
    // and the others are not.
    const bool isSelected =
        std::ranges::any_of(kServerVariants, [](const auto& each) { return stress_run::isSelectedAction(each.name); });
    // The inverted seed gives this generator another start than random_, which begins with the
    // seed itself.
    practice::RandomSource random(~seed);
    practice::ServerVariant variant;
    for (const auto& [name, isEnabled] : kServerVariants) {
        variant.*isEnabled =
            isSelected ? stress_run::isSelectedAction(name) : random.trueWithProbability(kProbabilityOfVariant);
        // The name completes a sentence in the log, so it has to be a phrase that can follow "the
        // server".
        if (variant.*isEnabled) stress_run::logAction(std::string("-- the server ") + name);
    }
    return variant;
}

// Two of three players have enough coins for everything.
practice::GameOptions makeServerOptions(std::uint64_t seed) {
    // The server gets the same seed as the story, so a single number is enough to repeat a
    // session. Seeds 3 and 6 give 300 coins, for example, and seeds 4 and 5 give 5000.
    return {.seed = seed,
            .gameplay = kShape,
            .variant = chooseServerVariant(seed),
            .initial_coins = seed % 3 == 0 ? 300 : 5000,
            .creates_parties_in_rare_states = true};
}

}  // namespace

// A weight counts only in relation to the sum of its table. Here the sum is 7, so four of seven
// stories keep the fast connection, whose action is empty because nothing needs to change. The
// names appear in the log and are also what a run can select.
const std::vector<Story::Action> Story::kConditions = {
    {"use a fast connection", 4, [](Story&) {}},
    {"use a slow connection", 1, &Story::useSlowConnection},
    {"reorder replies", 1, &Story::reorderReplies},
    {"use costly pictures", 1, &Story::useCostlyPictures},
};

// The weights add up to 24, so "tap Play" opens one story in six. An action here only asks for a
// table and need not wait until the player has a seat.
const std::vector<Story::Action> Story::kTableRequests = {
    {"tap Play", 4, &Story::tapPlay},
    {"follow a link to a party", 4, &Story::followPartyLink},
    {"follow a link to a public table", 2, &Story::followPublicLink},
    {"follow a link to a tournament", 2, &Story::followTournamentLink},
    {"create a party", 2, &Story::createParty},
    {"start a relearning game", 1, &Story::startRelearning},
    {"accept an invitation", 2, &Story::acceptNewInvitation},
    {"play with unlimited energy", 1, &Story::playWithUnlimitedEnergy},
    {"wait for a tournament", 1, &Story::waitForTournament},
    {"play with late results", 1, &Story::playWithLateResults},
    {"request another table at once", 2, &Story::requestOtherTableAtOnce},
    {"request a seat twice", 1, &Story::requestSeatTwice},
    {"miss the game of a party", 1, &Story::missPartyGame},
};

// Each incident is drawn independently, so the same one can happen twice in a story. Some names
// also occur among the table requests; selecting such a name affects both tables. Methods of the
// helper objects need a lambda, because an entry is called with the story alone.
const std::vector<Story::Action> Story::kIncidents = {
    {"enable server faults", 8, &Story::enableServerFaults},
    {"end the stream", 3, &Story::endStream},
    {"cut the connection", 2, &Story::cutConnection},
    {"leave while offline", 4, &Story::leaveWhileOffline},
    {"leave on a dead connection", 4, [](Story& story) { story.leaveActions_.leaveOnDeadConnection(); }},
    {"close the table", 2, &Story::closeTable},
    {"add coins", 3, &Story::addCoins},
    {"follow a link to a party", 3, &Story::followPartyLink},
    {"follow a link to a public table", 2, &Story::followPublicLink},
    {"follow a link to a tournament", 1, &Story::followTournamentLink},
    {"accept an invitation", 2, &Story::acceptNewInvitation},
    {"follow a link or an invitation at a random moment", 8,
     [](Story& story) { story.invitationActions_.inviteAtRandomMoment(); }},
    {"accept an invitation to a closed table", 2, &Story::acceptInvitationToClosedTable},
    {"accept an invitation to a tournament", 1, &Story::acceptTournamentInvitation},
    {"suspend the phone", 3, &Story::suspendPhone},
    {"restart the program", 3, &Story::restartProgram},
    {"restart during a question", 2, &Story::restartDuringQuestion},
    {"restart with late information about the table", 3,
     [](Story& story) { story.returnActions_.restartWithDelayedTableInfo(); }},
    {"restart by a link to create a party", 1, [](Story& story) { story.returnActions_.restartByPartyLink(); }},
    {"suspend the phone during a result", 3, [](Story& story) { story.returnActions_.sleepThroughGameResult(); }},
    {"reject the return to the game", 3, [](Story& story) { story.returnActions_.rejectRejoin(); }},
    {"quit after an invitation", 1, [](Story& story) { story.leaveActions_.quitAfterInvitation(); }},
    {"quit after a link", 1, [](Story& story) { story.leaveActions_.quitAfterLink(); }},
    {"bid all coins", 2, &Story::bidAllCoins},
    {"toggle auto replay", 2, &Story::toggleAutoReplay},
    {"quit and play again", 3, &Story::quitAndPlayAgain},
    {"leave and return by the Play button", 2,
     [](Story& story) { story.leaveActions_.leaveAndReturnBy(LeaveActions::ReturnMethod::Play); }},
    {"leave and return by a code", 2,
     [](Story& story) { story.leaveActions_.leaveAndReturnBy(LeaveActions::ReturnMethod::Code); }},
    {"leave and return by a link", 2,
     [](Story& story) { story.leaveActions_.leaveAndReturnBy(LeaveActions::ReturnMethod::Link); }},
    {"leave and return by an invitation", 2,
     [](Story& story) { story.leaveActions_.leaveAndReturnBy(LeaveActions::ReturnMethod::Invitation); }},
    {"lose the account to another device", 2, [](Story& story) { story.accountChanges_.loseAccountToOtherDevice(); }},
    {"reject the login", 2, [](Story& story) { story.accountChanges_.rejectLogin(); }},
    {"switch to a Google account", 2, [](Story& story) { story.accountChanges_.switchToGoogleAccount(); }},
    {"log out from Google", 1, [](Story& story) { story.accountChanges_.logOutFromGoogle(); }},
    {"return despite rejections", 2, &Story::rejoinDespiteRejections},
    {"leave despite rejections", 2, &Story::leaveDespiteRejections},
    {"request a seat despite rejections", 2, &Story::requestSeatDespiteRejections},
    {"reject the next requests", 2, &Story::rejectNextRequests},
    {"announce the players again", 2, &Story::repeatJoinEvents},
    {"join a running game by an invitation", 2, &Story::joinRunningGameByInvitation},
    {"buy coins", 3, &Story::buyCoins},
    {"offer the guest's winnings", 2, [](Story& story) { story.accountChanges_.offerMigration(); }},
    {"complete a purchase of the guest", 3, [](Story& story) { story.accountChanges_.completeGuestPurchase(); }},
    {"send notices", 3, [](Story& story) { story.noticeActions_.sendNotices(); }},
    {"tap while a notice opens", 2, [](Story& story) { story.noticeActions_.tapWhileNoticeOpens(); }},
};

// The server's options are ready before the world is built. The engine has its own random numbers,
// which must start from the seed too, or a story could not be repeated.
Story::Story(std::uint64_t seed) : random_(seed), world_({.serverOptions = makeServerOptions(seed), .lockstep = true}) {
    engine::seedRandom(seed);
}

AssertionResult Story::play() {
    // Comes before the start, so that the condition already applies while the program loads and
    // logs in.
    perform(kConditions);
    world_.start();
    if (!player_.returnToLobby())
        return AssertionFailure() << "the player did not reach the lobby after the start"
                                  << player_.describeSituation();
    if (random_.trueWithProbability(0.3)) signInAtGoogle();
    checker_.runChecks();  // The checker needs to know the player's coins before their first change.

    perform(kTableRequests);
    for (auto incidents = random_.between(1, 2); incidents > 0; --incidents) {
        // The limit is drawn first, then the time. Four in ten incidents come within 8 s, the
        // others within 60 s, so about half of all incidents hit the player's first seconds after
        // the previous step.
        routine_.playFor(static_cast<float>(random_.between(0, random_.trueWithProbability(0.4) ? 8 : 60)));
        perform(kIncidents);
    }
    // The faults of the last incident stay active here, so that they can still take effect during
    // a game.
    routine_.playFor(kLongestGame / 2);
    // The default mode replaces the one that an incident has left, and the next call ends the
    // delays of reorderReplies(). Slow downloads and changed game settings remain until the end.
    // The playing that follows shows whether the game recovers.
    world_.gameServer().setFaultMode({});
    world_.gameServer().setMessageDelays(0);
    routine_.playFor(kLongestGame / 3);
    // Stops before the final steps, so that the first error is reported and not one of its
    // consequences.
    if (!checker_.hasNoError()) return checker_.result();

    // The lobby updates the coins. The next purchase and the next game must be possible.
    if (const auto home = player_.returnToLobby(); !home) return home;
    // Must be read before the next seconds pass: if the server still assigns a table to a player
    // who is in the lobby, the player may be taken back there in the meantime.
    const bool mayReturnToTable = !world_.gameServer().playerInfo().table.empty();
    checker_.allowLeave();
    routine_.playFor(8);
    if (!checker_.hasNoError()) return checker_.result();
    if (!canBuyAgain())
        return AssertionFailure() << "the store does not sell the same product again" << player_.describeSituation();
    // A table that rejected the player's return at first may have let them in since. The Play button is then hidden.
    if (mayReturnToTable && !player_.isAtGameSelection()) {
        // Leaves that table again, since tapPlay() below needs the game selection.
        if (const auto home = player_.returnToLobby(); !home) return home;
    }
    tapPlay();
    if (!player_.waitUntil([this] { return player_.isAtAssignedTable(); }, 10))
        return AssertionFailure() << "rule 3: the Play button leads to no table" << player_.describeSituation();
    // Gives the checker a few seconds at the new table before its final result is taken.
    routine_.playFor(3);
    return checker_.result();
}

// Draws one action by weight and performs it. After an error it does nothing, so the log ends near
// the cause.
void Story::perform(const std::vector<Action>& actions) {
    if (!checker_.hasNoError()) return;
    // If a name of this table is selected, the selected actions get weight 1 and the others 0. A
    // table without a selected name keeps its own weights, so the rest of the story stays random.
    const bool isSelected = std::ranges::any_of(actions, stress_run::isSelectedAction, &Action::name);
    const auto weightOf = [&](const Action& action) {
        return isSelected ? int(stress_run::isSelectedAction(action.name)) : action.weight;
    };
    int weights = 0;
    for (const Action& action : actions) weights += weightOf(action);
    // Without this, an empty table would ask for a number between 0 and -1, and the loop below
    // would run past its end.
    if (weights == 0) return;
    auto choice = random_.between(0, weights - 1);
    auto action = actions.begin();
    // Walks through the table and subtracts each weight that the number passes. With the
    // conditions' weights 4, 1, 1, 1 and the number 5, 5 becomes 1, then 0, and the third entry,
    // "reorder replies", is taken. Entries of weight 0 are skipped, and the walk stops before the
    // end because the number is less than the sum.
    for (; choice >= weightOf(*action); ++action) choice -= weightOf(*action);
    // Logged before the action runs, so that a crash inside it can be traced to its name.
    stress_run::logAction("-- " + std::string(action->name));
    action->perform(*this);
}

void Story::signInAtGoogle() {
    stress_run::logAction("sign in at Google");
    // The checker has to know of the change of account before the login begins.
    checker_.expectAccount();
    world_.game().signIn().doGoogleLogin();
    const auto isIn = [this] {
        phone_.waitUntilIdle();
        return player_.isOnline() && world_.game().me().isLoggedInViaGoogle();
    };
    // A failed expectation marks the test as failed but does not end the story, which goes on with
    // the account it has.
    EXPECT_TRUE(player_.waitUntil(isIn, 20)) << player_.describeSituation();
    EXPECT_TRUE(player_.returnToLobby());
}

// --- Conditions

// Slows down all downloads, breaks off the first download of each file, and asks only questions with pictures. The
// speed is divided by 25, because a photograph is about 25 times as large as a picture of the practice server.
void Story::useSlowConnection() {
    practice::GameplaySettings shape = kShape;
    shape.question_kinds = {"image"};
    world_.gameServer().setGameplay(shape);
    // Gives values from 10 * 1000 / 25 = 400 to 50 * 1000 / 25 = 2000.
    world_.gameServer().setDownloadSpeed(static_cast<int>(random_.between(10, 50)) * 1000 / 25);
    world_.gameServer().truncateFirstDownloads();
}

// As a condition, the delays last until play() lifts them near its end, or until
// requestOtherTableAtOnce() does so earlier.
void Story::reorderReplies() {
    world_.gameServer().setMessageDelays(static_cast<double>(random_.between(3, 9)),
                                         static_cast<std::uint64_t>(random_.between(0, 1'000'000)));
}

void Story::useCostlyPictures() {
    world_.gameServer().setRobotPhotos(random_.trueWithProbability(0.3) ? addLargePngTexts(makeHugePng(), 100)
                                                                        : makeSlowJpeg(800));
}

// --- Actions that lead to a table

void Story::tapPlay() {
    // The permission precedes the tap, because the request may leave as soon as the button reacts.
    // The other actions here keep the same order.
    checker_.allowSeatRequest();
    player_.tap(kPlayButton);
}

// Imitates the phone's call into the game when a link is opened. Callers pass the query without
// its question mark. It also works while the phone sleeps, which suspendPhone() uses.
void Story::openLink(const std::string& link) {
    stress_run::logAction("link " + link);
    phone_.callNative("Helper.deepIntegratedMessageRecieved", {"?" + link});
}

void Story::followPartyLink() {
    checker_.allowPartyLink();
    // Repeated entries double the chance: two fifths each for the first two codes and one fifth
    // for the last. Two links in one story therefore name the same party in 36 % of the cases.
    openLink("message=" + random_.pickOne<std::string>({"1111", "1111", "2222", "2222", "1234"}));
}

void Story::followPublicLink() {
    checker_.allowSeatRequest();
    openLink("join_table=1");
}

void Story::followTournamentLink() {
    checker_.allowSeatRequest();
    openLink("tournament=start:open");
}

void Story::createParty() {
    checker_.allowSeatRequest();
    world_.game().party().createAPartyTable();
}

void Story::startRelearning() {
    checker_.allowSeatRequest();
    world_.game().seatManager().joinPublicTable("relearning", "");
}

void Story::waitForTournament() {
    practice::GameplaySettings shape = kShape;
    // At most 195 s of plain playing follow in play() (60 + 60 + 45 + 30), so a long delay may
    // outlast the story and leave the player waiting.
    shape.tournament_start_delay_seconds = static_cast<double>(random_.between(60, 300));
    world_.gameServer().setGameplay(shape);
    followTournamentLink();
}

void Story::playWithUnlimitedEnergy() {
    // With no energy left, only the unlimited energy can justify a seat.
    world_.gameServer().setEnergy(0);
    world_.gameServer().setUnlimitedEnergy(true);
    // Lets the game learn of both changes before the tap; otherwise it could still act on the old
    // state.
    world_.processUntilIdle();
    tapPlay();
}

// Plays with delayed or repeated results. All questions have the same options, so the game could mix up the results.
void Story::playWithLateResults() {
    practice::GameplaySettings shape = kShape;
    shape.question_kinds = {"claim"};
    world_.gameServer().setGameplay(shape);
    // Set before the table is requested, so that the first round is already affected. A story
    // either delays or repeats results, never both.
    world_.gameServer().setFaultMode(
        {.probability = 1,
         .max_count = 20,
         .faults = {random_.trueWithProbability(0.5) ? Fault::DelayRoundResult : Fault::RepeatRoundResult}});
    random_.trueWithProbability(0.3) ? followTournamentLink() : tapPlay();
}

// Requests a second table right after the first one. The reply of the first table may arrive last.
void Story::requestOtherTableAtOnce() {
    const bool isInvited = random_.trueWithProbability(0.5);
    // The invitation is sent before the delays begin and gets a second to arrive, so that only the
    // replies about the tables are mixed up.
    if (isInvited) world_.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    player_.wait(1);
    reorderReplies();
    tapPlay();
    // Short compared with the 3 to 9 passed on by reorderReplies(), so the second request can
    // leave before the first reply is back.
    player_.wait(random_.pickOne<float>({0.5, 1, 2}));
    isInvited ? acceptInvitation() : followPartyLink();
    routine_.playFor(10);
    world_.gameServer().setMessageDelays(0);
}

// Taps Play, the back key and Play again. This counts as one request, unless the server has already given the player a
// seat.
void Story::requestSeatTwice() {
    world_.gameServer().setFaultMode({.probability = 1,
                                      .faults = {Fault::DelayRequest},
                                      .affects_only_seat_requests = true,
                                      .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
    const auto isUnanswered = [this] { return world_.gameServer().pendingMessageCount() > 0; };
    // Remembered before the first tap, to tell afterwards whether the server has changed the
    // player's seat in between.
    const std::size_t seatEventCount = world_.gameServer().seatEvents().size();
    tapPlay();
    (void)player_.waitUntil(isUnanswered, 3);
    world_.pressBack();
    // Taps directly, because tapPlay() would permit a second request and so hide a duplicate from
    // the checker.
    player_.tap(kPlayButton);
    player_.wait(2);
    // If the number of seat events has grown, for example from 2 to 3, the first request was
    // already carried out and the second tap is a request of its own.
    if (world_.gameServer().seatEvents().size() > seatEventCount) checker_.allowSeatRequest();
}

// Lets the game of a party begin while the phone is asleep and offline. The table closes when the player comes back.
void Story::missPartyGame() {
    checker_.allowSeatRequest();
    openLink("message=1111");
    (void)routine_.playUntil([this] { return player_.isAtAssignedTable(); }, 10);
    // Connections are refused before the current one is cut, or the game could reconnect at once
    // and take part in the party.
    world_.xmppServer().refuseConnections();
    cutConnection();
    engine::director().enterBackground();
    (void)player_.waitUntil([this] { return world_.gameServer().currentQuestion().has_value(); }, 90);
    // Must be set before connections are accepted again, so that the returning player meets the
    // closing table.
    world_.gameServer().setFaultMode({.probability = 1, .faults = {Fault::CloseNewTable}});
    world_.xmppServer().acceptConnections();
    engine::director().enterForeground();
    checker_.onPhoneInterrupted();
}

// --- Incidents

void Story::enableServerFaults() {
    // Names no faults, unlike the other incidents, so the mode's default choice applies. One or
    // two faults are the limit, whether they strike at once or with a chance of one in five per
    // occasion.
    world_.gameServer().setFaultMode({.probability = random_.trueWithProbability(0.5) ? 1 : 0.2,
                                      .max_count = static_cast<int>(random_.between(1, 2)),
                                      .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
}

void Story::endStream() {
    world_.gameServer().setFaultMode({.probability = 1,
                                      .faults = {Fault::EndStream, Fault::EndStreamWithError},
                                      .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
}

void Story::cutConnection() { world_.gameServer().disconnect(); }

void Story::leaveWhileOffline() {
    if (random_.trueWithProbability(0.5))
        (void)routine_.playUntil([this] { return world_.shows("home.png"); }, kLongestGame);
    // Without a running game there is nothing to leave, so the incident passes without effect.
    if (world_.game().screen().runningPlay()) leaveActions_.leaveWhileOffline();
}

void Story::closeTable() {
    world_.gameServer().triggerEvent(random_.trueWithProbability(0.7) ? practice::ServerEvent::TableClosed
                                                                      : practice::ServerEvent::RemovalFromTable);
}

void Story::addCoins() {
    // The server takes a total and not a difference, hence the current coins are read first. The
    // gain is 100 to 900.
    world_.gameServer().setCoins(world_.gameServer().playerInfo().coins + 100 * random_.between(1, 9));
}

void Story::acceptNewInvitation() {
    world_.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    acceptInvitation();
}

void Story::acceptInvitationToClosedTable() {
    // Written out by hand, while the other invitations come from an event of the server.
    world_.gameServer().push(
        "yarvel:iq:invitation",
        "<table_id>party-0@game.quiz.example</table_id><tableid>party-0@game.quiz.example</tableid>"
        "<tabletype>party</tabletype><table_invite_password>1234</table_invite_password>"
        "<sender>pixel@bot.quiz.example</sender><sendername>Pixel</sendername><msg>Too late</msg>");
    acceptInvitation();
}

void Story::acceptTournamentInvitation() {
    world_.gameServer().triggerEvent(practice::ServerEvent::TournamentInvitation);
    acceptInvitation();
}

// Gives the dialog two seconds to appear. If it does not, the method returns silently and grants
// no permission, so a seat request that the game makes on its own still counts as an error.
void Story::acceptInvitation() {
    routine_.playFor(2);
    if (!checker_.hasNoError() || !world_.shows("acceptbtn.png")) return;
    checker_.allowSeatRequest();
    player_.tap("acceptbtn.png");
}

// Puts the phone to sleep. Sometimes a link wakes it.
void Story::suspendPhone() {
    const auto seconds = static_cast<float>(random_.pickOne<int>({1, 5, 20, 70}));
    stress_run::logAction("suspend the phone for " + std::to_string(seconds) + " s");
    engine::director().enterBackground();
    // Sleeps in small steps during which the player only waits. The total is never shorter than
    // the chosen time, but can exceed it by part of a step.
    for (float slept = 0; slept < seconds; slept += SimulatedPlayer::kLookInterval)
        player_.wait(SimulatedPlayer::kLookInterval);
    // The link arrives before the program returns to the foreground, as when a tap on it wakes the
    // phone.
    if (random_.trueWithProbability(0.4)) followPartyLink();
    engine::director().enterForeground();
    checker_.onPhoneInterrupted();
}

void Story::restartProgram() {
    world_.restart();
    checker_.onPhoneInterrupted();
    // Comes before the first frame, so the new program finds the link while it starts.
    if (random_.trueWithProbability(0.3)) followPartyLink();
    world_.step();  // The player does nothing before the first frame.
}

// Restarts the program before the player's answer, between the answer and its reply, or after both.
void Story::restartDuringQuestion() {
    if (!routine_.playUntil([this] { return world_.gameServer().currentQuestion().has_value(); }, kLongestGame)) return;
    routine_.playFor(static_cast<float>(random_.between(0, 6)));
    // After an error, a restart would only blur the state that caused it.
    if (checker_.hasNoError()) restartProgram();
}

void Story::bidAllCoins() {
    const auto isBidding = [this] { return world_.gameServer().playerInfo().table_state == "broadcast_bid"; };
    if (!routine_.playUntil(isBidding, 15)) return;
    // The server begins the bidding before the game shows it, so the player waits for the picture.
    routine_.playFor(2);
    for (int tap = 0; tap < 8; ++tap) {
        player_.tap("categories.png");
        player_.wait(SimulatedPlayer::kLookInterval);
    }
}

void Story::toggleAutoReplay() {
    if (!routine_.playUntil([this] { return player_.isResultShown(); }, 90)) return;
    routine_.playFor(2);
    const auto* panel = on_screen::findNode<AutoReplayPanel>();
    if (!panel) return;
    const auto boxes = enabledButtonCenters(*panel);
    // The panel's address is used only until here, with no frame in between that could remove the
    // panel. The tap needs just the position.
    if (!boxes.empty()) world_.tapAt(boxes.front());
    routine_.playFor(1);
    // The loss comes one second after the tap, when the new setting may or may not have reached
    // the server.
    random_.trueWithProbability(0.5) ? cutConnection() : restartProgram();
}

// Quits a game and starts the next one from the result, without the lobby.
void Story::quitAndPlayAgain() {
    // Waits for both sides: the server has asked a question, and the game shows the play that the
    // back key is to quit.
    if (!routine_.playUntil(
            [this] { return world_.gameServer().currentQuestion() && world_.game().screen().runningPlay(); }, 40))
        return;
    checker_.allowLeave();
    world_.pressBack();
    player_.tap("Yes");
    if (!routine_.playUntil([this] { return world_.shows("AGAIN"); }, 40)) return;
    // In half of the cases the next request is accepted but brings no seat, and the game has to
    // cope with that.
    if (random_.trueWithProbability(0.5))
        world_.gameServer().setFaultMode({.probability = 1, .faults = {Fault::AcceptWithoutSeat}});
    checker_.allowSeatRequest();
    player_.tap("AGAIN");
}

// --- Rejected requests about a seat. The server executes some of them in spite of that.

void Story::rejectRequests(bool onlyAboutSeats) {
    // In the second kind of fault, server and game disagree: a request to leave, for example, is
    // refused although the player has been removed. The limit of one to three lets a repeated
    // request succeed in the end.
    world_.gameServer().setFaultMode(
        {.probability = 1,
         .max_count = static_cast<int>(random_.between(1, 3)),
         .faults = {random_.trueWithProbability(0.6) ? Fault::RefuseWithoutEffect : Fault::ExecuteButRefuse},
         .affects_only_seat_requests = onlyAboutSeats,
         .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
}

void Story::rejoinDespiteRejections() {
    (void)routine_.playUntil([this] { return player_.isAtAssignedTable(); }, 10);
    // Set once the player has had time to reach a table, so that the rejections meet the return
    // and not the first request.
    rejectRequests(true);
    random_.trueWithProbability(0.7) ? cutConnection() : restartProgram();
}

void Story::leaveDespiteRejections() {
    if (random_.trueWithProbability(0.4))
        (void)routine_.playUntil([this] { return world_.shows("home.png"); }, kLongestGame);
    // Comes after the wait for the same reason: earlier seat requests would use up the rejections.
    rejectRequests(true);
    leaveActions_.leave();
}

void Story::requestSeatDespiteRejections() {
    rejectRequests(true);
    (this->*random_.pickOne<void (Story::*)()>(
                {&Story::followPartyLink, &Story::followPublicLink, &Story::acceptNewInvitation}))();
}

void Story::rejectNextRequests() { rejectRequests(false); }

// Waits until the player has penalty letters, because the repeated event must not remove them.
void Story::repeatJoinEvents() {
    (void)routine_.playUntil([this] { return !world_.gameServer().playerInfo().penalty_letters.empty(); },
                             kLongestGame);
    world_.gameServer().setFaultMode({.probability = 0.5, .max_count = 3, .faults = {Fault::AnnouncePlayersAgain}});
}

void Story::joinRunningGameByInvitation() {
    // The notice of removal from the old table can then arrive when the player already sits at the
    // new one.
    world_.gameServer().setFaultMode({.probability = 0.7,
                                      .faults = {Fault::DelayRemovalNotice},
                                      .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
    world_.gameServer().triggerEvent(practice::ServerEvent::InvitationToRunningGame);
    acceptInvitation();
    routine_.playFor(static_cast<float>(random_.between(3, 30)));
    if (random_.trueWithProbability(0.5)) leaveActions_.leave();
}

// --- Purchases

// Buys coins. Sometimes the device's store ignores the call that consumes the product.
void Story::buyCoins() {
    // The session logs in a little earlier than the game is notified.
    if (!world_.game().me().isLoggedIn() || !world_.game().me().getMineInfo() || isPackOwned()) return;
    const bool isUseMissed = random_.trueWithProbability(0.5);
    stress_run::logAction(isUseMissed ? "the store does not consume the product" : "the store consumes the product");
    // Has to be set before the purchase, as the game may consume the product as soon as it is
    // bought.
    phone_.setAnswer("IAPGooglePlay.consumeProduct", isUseMissed ? "missed" : "");
    // Kept because a later incident can change the account, and canBuyAgain() must know whose
    // product it is.
    buyer_ = world_.game().me().myBareJid();
    checker_.expectPurchaseCredit(buyer_);
    world_.game().store().purchaseProductForSKU(kPack);
    routine_.playFor(static_cast<float>(random_.between(1, 10)));
    // Restores the normal answer, so that a product left over can be consumed later. canBuyAgain()
    // relies on this.
    phone_.setAnswer("IAPGooglePlay.consumeProduct", "");
}

// Returns whether the device's store has a product that is not consumed yet. The store does not sell the same product
// again before that.
bool Story::isPackOwned() {
    // Pending calls could still change the store's file, so they finish before it is read.
    phone_.waitUntilIdle();
    return engine::readFile(JavaDevice::dataFolder() + "/desktop.properties").find(kPack) != std::string::npos;
}

// Returns whether the store sells the product again. If it rejects the purchase, the game consumes the first product. A
// product of another account is not consumed before that account logs in.
bool Story::canBuyAgain() {
    if (buyer_ != world_.game().me().myBareJid()) return true;
    // Each try gives the game 5 s to consume the old product, 50 s in all. If nothing is left
    // over, the loop does not run and nothing is bought.
    for (int tries = 0; isPackOwned() && tries < 10; ++tries) {
        world_.game().store().purchaseProductForSKU(kPack);
        routine_.playFor(5);
    }
    return !isPackOwned();
}
