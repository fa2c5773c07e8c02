/*
 * Takes the player out of a game by a restart, a cut line or sleep, and watches the way back. Each
 * public action lets life_ play up to a suitable point and ends quietly if it is not reached. The
 * server's mood is set before the interruption and remains until another call of setMood.
 * Afterwards liveUntil waits for the expected reaction, and complain reports it if it does not
 * come in time.
 */
#include "app/device/returns.h"

#include "app/trial.h"
#include "controller/entry/deep_links.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"

using practice::Rudeness;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr char kError[] = "Error Joining Active Game";
constexpr char kParty[] = "1111";
constexpr float kLongestGame = 90;
constexpr float kShortestWait = 3.5f;  // Play waits this long for information about a running game.
constexpr float kPromptly = 8;         // including a change of the scene
constexpr float kSecondsUntilTheError = 17;
constexpr int kForEver = 1'000'000;

}  // namespace

// Tells the referee about the interruption at once, so that callers can go on with links or waits
// right after the restart.
void Returns::restart() {
    world_.restart();
    referee_.phoneIsAway();
}

// The late variant affects one request only, by 5 to 20 seconds. The other refuses 2 to 4
// requests, so the game has to ask again to learn of its table.
void Returns::makeServerSlowToTell() {
    const bool isLate = dice_.happens(0.5);
    trial::note(isLate ? "the server is late to tell of the game" : "the server refuses to tell of the game");
    world_.house().setMood({.rudeness = 1,
                            .most = isLate ? 1 : static_cast<int>(dice_.between(2, 4)),
                            .kinds = {isLate ? Rudeness::AnswerLate : Rudeness::JustRefuse},
                            .topic = "game:iq:activetable",
                            .shortest_delay = 5,
                            .longest_delay = 20,
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
}

void Returns::startUninformed() {
    if (!life_.reachGame()) return;
    // Must come before the restart, because the new program could otherwise learn of its game at
    // once.
    makeServerSlowToTell();
    restart();
    // Ends the action if the game selection does not appear within 15 seconds, for example because
    // the player is back at the table.
    if (!life_.liveUntil([this] { return visitor_.isAtGameSelection(); }, 15)) return;
    life_.live(dice_.oneOf<float>({0, 1, 3, 8}));
    if (!referee_.isContent() || !visitor_.isAtGameSelection()) return;
    if (dice_.happens(0.5)) {
        referee_.playerAsksForSeat();
        visitor_.tap(kPlayButton);
        life_.live(kShortestWait);
        // Something is still postponed after the 3.5 seconds that Play waits, so the game may go
        // on without the table it has not heard of. The referee must accept that.
        if (world_.house().postponed() > 0) referee_.playerGoesOnWithoutGame();
    } else {
        trial::note("back key");
        world_.pressBack();
    }
    // A reply can be 20 seconds late. These 25 seconds let it arrive while the player is in the
    // lobby or at another table.
    life_.live(25);
}

void Returns::startByCreatingParty() {
    if (!life_.reachGame()) return;
    if (dice_.happens(0.3)) makeServerSlowToTell();
    restart();
    trial::note("link to create a party");
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    life_.live(15);
    // The rest needs a player who is back at the old table, with the link to the party still
    // waiting.
    if (!referee_.isContent() || !visitor_.isAtTheServersTable()) return;
    referee_.playerLeaves();
    world_.pressBack();
    // The back key may leave directly or ask first, so the question is answered only if it is
    // shown.
    if (world_.shows("Yes")) visitor_.answerAboutQuitting();
    // Runs before each step of liveUntil and has a side effect: it taps the home button whenever
    // that is visible. Only the party dialog ends the wait.
    const auto isOfferedParty = [this] {
        if (world_.shows("home.png")) {
            referee_.playerLeaves();
            visitor_.tap("home.png");
        }
        return sight::findNode<PartyDialog>() != nullptr;
    };
    if (!life_.liveUntil(isOfferedParty, kLongestGame)) complain("the link to a new party is forgotten");
}

// Puts the phone to sleep at a result, with auto replay enabled. Sometimes a friend's link wakes the phone.
void Returns::sleepThroughResult() {
    // Removes delays and faults, so that a late arrival at the next game cannot be blamed on the
    // server.
    world_.house().setDelays(0);
    world_.house().setMood({});  // An earlier action may have left a server fault enabled.
    const auto isAtResult = [this] {
        return world_.house().person().table_state == "results" && visitor_.seesTheEnd();
    };
    if (!life_.liveUntil(isAtResult, kLongestGame)) return;
    life_.live(static_cast<float>(dice_.between(0, 4)));
    if (!referee_.isContent() || !isAtResult()) return;
    engine::director().toBackground();
    // The sleep should last into the next game. With no new game after 60 seconds the action still
    // continues, and isThere then accepts a player without a table.
    const auto hasNextBegun = [this] { return world_.house().person().table_state != "results"; };
    (void)visitor_.waitUntil(hasNextBegun, 60);
    visitor_.wait(dice_.oneOf<float>({0, 2, 10, 20}));
    // The party code must differ beforehand, or it could not show that the link has worked.
    const bool isByLink = dice_.happens(0.4) && world_.house().person().party_code != kParty;
    // The link is delivered before the program returns to the foreground, as the link is what
    // wakes the phone.
    if (isByLink) followPartyLink();
    engine::director().toForeground();
    referee_.phoneIsAway();
    trial::note("the player is back");
    const auto isThere = [&] {
        const practice::Person person = world_.house().person();
        return isByLink ? person.party_code == kParty && visitor_.isAtTheServersTable()
                        : person.table.empty() || visitor_.isAtTheServersTable();
    };
    if (!life_.liveUntil(isThere, kPromptly)) complain("the way to the next game is long");
}

void Returns::followPartyLink() {
    // Sets a fixed energy, so that the result of the link does not depend on what earlier games
    // have used.
    world_.house().setEnergy(10);
    trial::note("link to a party");
    referee_.playerFollowsPartyLink();
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", kParty}});
}

// Lets the table reject or ignore the player, although the server has them in its game.
void Returns::beKeptOut() {
    // Two draws give four cases. After a restart the player must see an error, and after a refusal
    // must also be able to use the game selection. After a cut line a refusal must leave the game
    // open, while an ignored request is only watched for 20 seconds.
    if (!life_.reachGame()) return;
    const bool isRefused = dice_.happens(0.6);
    const bool isRestart = dice_.happens(0.6);
    trial::note(std::string("the table ") + (isRefused ? "refuses" : "ignores") + " the player");
    world_.house().setMood({.rudeness = 1,
                            .most = kForEver,
                            .kinds = {isRefused ? Rudeness::JustRefuse : Rudeness::Ignore},
                            .topic = "game:iq:joinactivetable"});
    // Taken before the interruption, because the wait below looks for one more deed than there are
    // now.
    const std::size_t deeds = world_.house().rudeDeeds().size();
    isRestart ? restart() : world_.house().cutLine();
    if (!life_.liveUntil([&] { return world_.house().rudeDeeds().size() > deeds; }, kLongestGame)) return;
    if (!isRestart) return isRefused ? waitInGame() : life_.live(20);
    const auto isTold = [this] { return world_.shows(kError) || !visitor_.isGameRunning(); };
    if (!life_.liveUntil(isTold, kSecondsUntilTheError)) complain("no error is shown");
    if (isRefused && visitor_.isGameRunning()) useGameSelection();
}

// Checks that the screen keeps showing the game until the table lets the player in.
void Returns::waitInGame() {
    // Both parts are needed: a player may well be at the game selection once the server has ended
    // the game.
    const auto isThrownOut = [this] { return visitor_.isGameRunning() && visitor_.isAtGameSelection(); };
    bool isOut = life_.liveUntil(isThrownOut, 12);
    // From here on the table lets the player in. The first 12 seconds test the refusals, the next
    // 12 the return itself.
    world_.house().setMood({});
    // Skips the second wait if the player is already out, so that the first failure is kept.
    isOut = isOut || life_.liveUntil(isThrownOut, 12);
    if (isOut) complain("the player is taken out of a running game");
}

// Checks that the player can use the game selection, while the game repeats its request to the table without a notice.
void Returns::useGameSelection() {
    if (!life_.liveUntil([this] { return visitor_.isHome(); }, kPromptly)) complain("the game selection is not free");
    // The starting point for isAskedAgain. With 3 deeds now, a fourth within 70 seconds shows that
    // the game still asks for its table; an empty table means that there is nothing left to ask
    // for.
    const std::size_t refusals = world_.house().rudeDeeds().size();
    const auto isAskedAgain = [&] {
        return world_.house().rudeDeeds().size() > refusals || world_.house().person().table.empty();
    };
    if (!life_.liveUntil(isAskedAgain, 70)) complain("the game has given up its table");
    life_.live(1);
    if (world_.shows("Joining active game")) complain("the game does not ask quietly");
    // Half of the runs stop here. The others go on to Play, which needs a player who is still free
    // in the lobby.
    if (!referee_.isContent() || !visitor_.isHome() || dice_.happens(0.5)) return;
    world_.house().setEnergy(10);
    // The referee must know of the request before the tap, because the server may assign a seat at
    // once.
    referee_.playerAsksForSeat();
    visitor_.tap(kPlayButton);
    // The connection may be slow, and the game may pause between two checks of the seat.
    if (!life_.liveUntil([this] { return visitor_.isAtTheServersTable(); }, 15)) complain("Play leads to no table");
}
