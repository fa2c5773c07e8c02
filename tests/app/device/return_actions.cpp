/*
 * Interrupts a game by a restart, a lost connection or sleep, and checks how the player gets back
 * to it or goes on without it. Each public action first plays until a game runs or its result is
 * shown, and gives up silently if that fails. Server faults are set before the interruption, so
 * that they meet the first requests after it. From then on routine_ plays and runs the checker,
 * while the conditions given to playUntil decide whether the game has reacted in time.
 */
#include "app/device/return_actions.h"

#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/entry/deep_links.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"

using practice::Fault;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr char kError[] = "Error Joining Active Game";
constexpr char kParty[] = "1111";
constexpr float kLongestGame = 90;
constexpr float kShortestWait = 3.5f;  // Play waits this long for information about a running game.
constexpr float kPromptly = 8;         // including a change of the scene
constexpr float kSecondsUntilTheError = 17;
// Large enough that the fault is not used up during an action. It ends when another fault mode
// replaces it.
constexpr int kForEver = 1'000'000;

}  // namespace

// Returns without waiting for the login, unlike restartToSplash of the routine. A caller can
// therefore act while the new program is still starting.
void ReturnActions::restart() {
    world_.restart();
    checker_.onPhoneInterrupted();
}

// Either delays a single request by 5 to 20 seconds, or refuses the first 2 to 4 requests and lets
// later ones through.
void ReturnActions::delayOrRejectTableInfo() {
    const bool isLate = random_.trueWithProbability(0.5);
    stress_run::logAction(isLate ? "the server delays its reply about the current table"
                                 : "the server rejects requests about the current table");
    world_.gameServer().setFaultMode({.probability = 1,
                                      .max_count = isLate ? 1 : static_cast<int>(random_.between(2, 4)),
                                      .faults = {isLate ? Fault::DelayRequest : Fault::RefuseWithoutEffect},
                                      .topic = "game:iq:activetable",
                                      .min_request_delay_seconds = 5,
                                      .max_request_delay_seconds = 20,
                                      .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
}

void ReturnActions::restartWithDelayedTableInfo() {
    if (!routine_.reachRunningGame()) return;
    delayOrRejectTableInfo();
    restart();
    if (!routine_.playUntil([this] { return player_.isAtGameSelection(); }, 15)) return;
    // Varies whether the reply comes before or after the player's next action. A delay of 5
    // seconds can end within a pause of 8, but one of 20 outlasts this pause and the 3.5 seconds
    // after the tap.
    routine_.playFor(random_.pickOne<float>({0, 1, 3, 8}));
    if (!checker_.hasNoError() || !player_.isAtGameSelection()) return;
    if (random_.trueWithProbability(0.5)) {
        checker_.allowSeatRequest();
        player_.tap(kPlayButton);
        routine_.playFor(kShortestWait);
        // A message that is still pending may be the late reply about the old table. The game has
        // then stopped waiting for it, and may take another seat without having seen that table.
        if (world_.gameServer().pendingMessageCount() > 0) checker_.allowLeavingUnseenTable();
    } else {
        stress_run::logAction("back key");
        world_.pressBack();
    }
    // Lasts longer than the longest delay of 20 seconds, so that a late reply still arrives while
    // the checker runs.
    routine_.playFor(25);
}

void ReturnActions::restartByPartyLink() {
    if (!routine_.reachRunningGame()) return;
    if (random_.trueWithProbability(0.3)) delayOrRejectTableInfo();
    restart();
    stress_run::logAction("link to create a party");
    // The link arrives right after the restart, while the server may still have the player in the
    // old game. The game has to remember it until that game is over.
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    routine_.playFor(15);
    if (!checker_.hasNoError() || !player_.isAtAssignedTable()) return;
    checker_.allowLeave();
    world_.pressBack();
    if (world_.shows("Yes")) player_.answerQuitQuestion();
    // This condition also acts. The routine calls it before each step, so it leaves a result as
    // soon as one appears and then keeps looking for the party dialog.
    const auto isOfferedParty = [this] {
        if (world_.game().screen().runningPlay() && player_.isResultShown()) {
            checker_.allowLeave();
            world_.shows("home.png") ? player_.tap("home.png") : world_.pressBack();
        }
        return on_screen::findNode<PartyDialog>() != nullptr;
    };
    if (!routine_.playUntil(isOfferedParty, kLongestGame))
        reportError("the game has ignored the link to create a party");
}

// Puts the phone to sleep at a result, with auto replay enabled. Sometimes a friend's link wakes the phone.
void ReturnActions::sleepThroughGameResult() {
    world_.gameServer().setMessageDelays(0);
    world_.gameServer().setFaultMode({});  // An earlier action may have left a server fault enabled.
    const auto isAtResult = [this] {
        return world_.gameServer().playerInfo().table_state == "results" && player_.isResultShown();
    };
    if (!routine_.playUntil(isAtResult, kLongestGame)) return;
    routine_.playFor(static_cast<float>(random_.between(0, 4)));
    // The next game may have begun during the pause of up to 4 seconds, so the result is checked
    // again.
    if (!checker_.hasNoError() || !isAtResult()) return;
    engine::director().enterBackground();
    // Waits through player_, because the routine would go on playing while the phone sleeps. If no
    // game begins within 60 seconds, the phone wakes anyway.
    const auto hasNextBegun = [this] { return world_.gameServer().playerInfo().table_state != "results"; };
    (void)player_.waitUntil(hasNextBegun, 60);
    player_.wait(random_.pickOne<float>({0, 2, 10, 20}));
    // A player who is already in this party gets no link, because isThere could then be true
    // without any effect of the link.
    const bool isByLink = random_.trueWithProbability(0.4) && world_.gameServer().playerInfo().party_code != kParty;
    if (isByLink) followPartyLink();
    engine::director().enterForeground();
    checker_.onPhoneInterrupted();
    stress_run::logAction("the player wakes the phone");
    // After a link, only a table of that party counts. Otherwise it is also fine if the server has
    // the player at no table.
    const auto isThere = [&] {
        const practice::PlayerInfo person = world_.gameServer().playerInfo();
        return isByLink ? person.party_code == kParty && player_.isAtAssignedTable()
                        : person.table.empty() || player_.isAtAssignedTable();
    };
    if (!routine_.playUntil(isThere, kPromptly)) reportError("the player did not reach the next game in time");
}

void ReturnActions::followPartyLink() {
    world_.gameServer().setEnergy(10);
    stress_run::logAction("link to a party");
    checker_.allowPartyLink();
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", kParty}});
}

// Lets the table reject or ignore the player, although the server has them in its game.
void ReturnActions::rejectRejoin() {
    if (!routine_.reachRunningGame()) return;
    const bool isRefused = random_.trueWithProbability(0.6);
    const bool isRestart = random_.trueWithProbability(0.6);
    stress_run::logAction(std::string("the table ") + (isRefused ? "rejects" : "ignores") + " the player's return");
    world_.gameServer().setFaultMode({.probability = 1,
                                      .max_count = kForEver,
                                      .faults = {isRefused ? Fault::RefuseWithoutEffect : Fault::IgnoreRequest},
                                      .topic = "game:iq:joinactivetable"});
    // Earlier actions may have left entries in this list, so only growth shows that the new fault
    // has struck. With 4 entries now, the wait ends at the fifth.
    const std::size_t faultCount = world_.gameServer().injectedFaults().size();
    isRestart ? restart() : world_.gameServer().disconnect();
    if (!routine_.playUntil([&] { return world_.gameServer().injectedFaults().size() > faultCount; }, kLongestGame))
        return;
    // After a lost connection the program still has its game on the screen, so no error is
    // awaited. A refusal must not close the game; an ignored request is only watched by the
    // checker for 20 seconds.
    if (!isRestart) return isRefused ? checkThatGameStaysOpen() : routine_.playFor(20);
    // The old game may end before the error appears. Then there is nothing left to join, and no
    // error is needed.
    const auto isTold = [this] { return world_.shows(kError) || !player_.isGameRunning(); };
    if (!routine_.playUntil(isTold, kSecondsUntilTheError)) reportError("the game shows no error");
    if (isRefused && player_.isGameRunning()) checkGameSelection();
}

// Checks that the screen keeps showing the game until the table lets the player in.
void ReturnActions::checkThatGameStaysOpen() {
    // The game selection is wrong only while the server still runs the game. Here a true result of
    // playUntil means failure, unlike in the other checks.
    const auto isThrownOut = [this] { return player_.isGameRunning() && player_.isAtGameSelection(); };
    bool isOut = routine_.playUntil(isThrownOut, 12);
    // Lets the table accept the player again. The second wait checks that a successful return does
    // not close the game either.
    world_.gameServer().setFaultMode({});
    isOut = isOut || routine_.playUntil(isThrownOut, 12);
    if (isOut) reportError("the game has left a running game");
}

// Checks that the player can use the game selection, while the game repeats its request to the table without a notice.
void ReturnActions::checkGameSelection() {
    if (!routine_.playUntil([this] { return player_.isIdleInLobby(); }, kPromptly))
        reportError("a dialog or panel covers the game selection");
    // Counted only now, so that the refusals that led to the error do not pass for a repeated
    // request.
    const std::size_t refusals = world_.gameServer().injectedFaults().size();
    // The table lets the player return when its game has ended.
    const auto isAskedAgain = [&] {
        return world_.gameServer().injectedFaults().size() > refusals ||
               world_.gameServer().playerInfo().table.empty() || player_.isAtAssignedTable();
    };
    if (!routine_.playUntil(isAskedAgain, 70)) reportError("the game no longer tries to return to its table");
    // Gives a notice about the repeated request time to appear before the screen is searched for
    // it.
    routine_.playFor(1);
    if (world_.shows("Joining active game")) reportError("the game shows a notice during a repeated request");
    if (!checker_.hasNoError() || !player_.isIdleInLobby() || random_.trueWithProbability(0.5)) return;
    world_.gameServer().setEnergy(10);
    checker_.allowSeatRequest();
    player_.tap(kPlayButton);
    // The connection may be slow, and the game may pause between two checks of the seat.
    if (!routine_.playUntil([this] { return player_.isAtAssignedTable(); }, 15))
        reportError("the Play button leads to no table");
}
