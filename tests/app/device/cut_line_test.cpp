/*
 * Plays whole games in the simulated app while the connection breaks at random points, and checks
 * that no payment is lost or credited twice. The test creates one installation per seed, which
 * plays up to eight games. A game starts from the lobby and must lead back there. In between,
 * glances of play alternate with cuts and purchases, and after a cut the player must reach the
 * server's table or the lobby before play goes on. After the game, the server's ledger is compared
 * with the purchases made and the coins shown.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "app/referee.h"
#include "app/trial.h"
#include "app/visitor.h"
#include "controller/base/current_screen.h"
#include "controller/economy/store.h"
#include "controller/overlays/dialogs.h"
#include "controller/screens/scenes.h"
#include "device/java_device.h"
#include "engine/core/random.h"
#include "practice/server.h"

namespace {

constexpr int kGamesOfOneInstallation = 8;
constexpr char kProduct[] = "com.quobi.chips.500";

struct Tally {
    int games = 0;
    int cuts = 0;
    int backAtTheTable = 0;
    int purchases = 0;
};

// Simulates a player who plays and buys coins with an unreliable connection, as on a train.
class Journey {
public:
    // One seed feeds the dice, the practice house and the engine's random numbers, so the
    // QUIZ_SEED in a failure's trace selects the same journey again.
    Journey(std::uint64_t seed, Tally& tally)
        : tally_(tally),
          dice_(seed),
          world_({.house = {.seed = seed, .shape = {.fastest_answer = 2, .slowest_answer = 6, .questions = 2}},
                  .lockstep = true}) {
        engine::seedRandom(seed);
        world_.start();
    }

    void playOneGame(Visitor::Mode mode) {
        ASSERT_TRUE(visitor_.goHome());
        if (paid_ == 0 || dice_.happens(0.3)) {
            ASSERT_NO_FATAL_FAILURE(buy());
        }
        ASSERT_TRUE(visitor_.goHome());
        referee_.playerAsksForSeat();
        ASSERT_TRUE(visitor_.sitDown(mode));
        ASSERT_NO_FATAL_FAILURE(playToTheEnd());
        ASSERT_TRUE(visitor_.goHome());
        referee_.playerLeaves();
        checkTheBooks();
    }

private:
    void playToTheEnd() {
        // Sets the time of two cuts, one in play and one at the result. For example, 35 cuts at
        // glance 35, if the game lasts that long, and again at the fifth glance at the result,
        // since 2 + 35 % 16 is 5. With 40 the second value is 10, which is never reached because
        // the loop ends at eight.
        const auto firstCut = dice_.between(0, 100);
        int glancesAtTheEnd = 0;
        for (int glance = 0; glancesAtTheEnd < 8 && !isInTheLobby(); ++glance) {
            ASSERT_LT(glance * Visitor::kGlance, 300) << "the game does not end" << visitor_.whereabouts();
            visitor_.play();
            referee_.watch();
            ASSERT_TRUE(referee_.verdict());
            if (visitor_.seesTheEnd()) ++glancesAtTheEnd;
            if (glance == firstCut || glancesAtTheEnd == 2 + firstCut % 16 || dice_.happens(0.01)) {
                ASSERT_NO_FATAL_FAILURE(loseTheLine());
            } else if (dice_.happens(0.004)) {
                ASSERT_NO_FATAL_FAILURE(buy());
            }
        }
    }

    // Buys coins and loses the connection: before the device has confirmed the payment, before the server gets the
    // receipt, or before the game gets the server's reply. The first purchase always tests the last case, so that even
    // the shortest run sends a receipt twice.
    void buy() {
        const auto trouble = paid_ == 0 ? 3 : dice_.between(0, 3);
        trial::note("buy, with trouble " + std::to_string(trouble));
        if (trouble == 1) {
            world_.house().overrule("payment", [](practice::Player& line, const practice::Element&) { line.drop(); });
        }
        // The empty handler lets the receipt arrive without any effect, so the game has to send it
        // again for the books to balance.
        if (trouble == 2) {
            world_.house().overrule("payment", [](practice::Player&, const practice::Element&) {});
        }
        world_.game().store().purchaseProductForSKU(kProduct);
        referee_.playerPays(world_.house().person().id);
        ++paid_;
        ++tally_.purchases;
        if (trouble == 3) cutAsTheReceiptIsAnswered();
        if (trouble != 0) visitor_.wait(Visitor::kGlance);
        loseTheLine();
    }

    // Cuts the connection or restarts the program when the server has credited the coins. The server's reply may
    // already be in the queue of the main thread. It survives the lost connection there, but not the restart.
    void cutAsTheReceiptIsAnswered() {
        const std::size_t before = world_.house().heard("payment").size();
        for (int frame = 0; frame < 20 && world_.house().heard("payment").size() == before; ++frame) world_.step(0);
        // paid_ already includes this purchase. The first one has 1 here and so always takes the
        // restart, while later ones take either way.
        if (paid_ > 1 && dice_.happens(0.5)) return world_.house().cutLine();
        trial::note("crash");
        world_.restart();
        world_.start();
    }

    void loseTheLine() {
        const auto way = dice_.between(0, 3);
        // In four of five cases, the outage lasts at most 4 seconds, otherwise at most 40. With 0
        // the loop below does not run, and the line returns at once.
        const auto seconds = static_cast<float>(dice_.between(0, dice_.happens(0.8) ? 4 : 40));
        trial::note("cut " + std::to_string(way) + " for " + std::to_string(seconds) + " s in state " +
                    world_.house().person().table_state);
        ++tally_.cuts;
        if (dice_.happens(0.3)) speakInVain();
        // The messages of this frame are still in transit when the connection is cut.
        world_.step(static_cast<float>(dice_.between(0, 400)) / 1000);
        const bool deviceNotices = way < 2;
        const bool isInAPocket = way == 3;
        // The door closes first, or the game could log in again right after the cut. Listening is
        // turned on again because speakInVain() may have turned it off, and that would outlast the
        // outage.
        world_.server().closeDoor();
        world_.house().cutLine();
        world_.server().setListening(true);
        if (deviceNotices) world_.setNetwork(false);
        if (isInAPocket) engine::director().toBackground();
        for (float passed = 0; passed < seconds; passed += Visitor::kGlance) {
            isInAPocket ? visitor_.wait(Visitor::kGlance) : visitor_.play();
        }
        // The server opens before the app wakes or the network returns, so that the first attempt
        // to connect can succeed.
        world_.server().openDoor();
        if (isInAPocket) engine::director().toForeground();
        if (deviceNotices) world_.setNetwork(true);
        awaitTheReturn();
    }

    // Plays while the server reads nothing. So the last bids and answers before the cut never arrive.
    void speakInVain() {
        world_.server().setListening(false);
        for (int glance = 0; glance < 3; ++glance) visitor_.play();
    }

    void awaitTheReturn() {
        const auto isBack = [this] {
            if (!visitor_.isOnline() || world_.game().dialogs().findDialog(DialogSlot::Message)) return false;
            return visitor_.isAtTheServersTable() || isInTheLobby();
        };
        ASSERT_TRUE(visitor_.waitUntil(isBack, 240))
            << "neither at the table nor in the lobby" << visitor_.whereabouts();
        referee_.phoneIsAway();
        if (!isInTheLobby()) ++tally_.backAtTheTable;
    }

    // Screen and server must agree: a lobby on the screen does not count while the server still
    // has a table for the player.
    bool isInTheLobby() {
        const LobbyScreen* lobby = world_.game().screen().runningLobby();
        return lobby && lobby->isGameSeletionMenu() && world_.house().person().table.empty();
    }

    void checkTheBooks() {
        const std::string me = world_.house().person().id;
        std::int64_t coins = 0;
        int credited = 0;
        for (const practice::LedgerEntry& entry : world_.house().ledger()) {
            if (entry.to == me) coins += entry.coins;
            if (entry.from == me) coins -= entry.coins;
            if (entry.to == me && entry.reason == "purchase") ++credited;
        }
        // A receipt that was sent twice must be credited once, and none may be missing. After 3
        // purchases, 2 credits fail as well as 4.
        ASSERT_EQ(credited, paid_) << visitor_.whereabouts();
        std::vector<std::string> shown = world_.texts();
        // The screen may group digits, so 1,500 becomes 1500 before the comparison with the
        // ledger's sum. A text has to match as a whole.
        for (std::string& text : shown) std::erase(text, ',');
        ASSERT_THAT(shown, testing::Contains(std::to_string(coins))) << visitor_.whereabouts();
    }

    Tally& tally_;
    int paid_ = 0;
    practice::Chance dice_;
    JavaDevice phone_;
    ScreenWorld world_;
    Visitor visitor_{world_, dice_};
    Referee referee_{world_, visitor_};
};

void travel(std::uint64_t seed, int games, Tally& tally) {
    Journey journey(seed, tally);
    for (int game = 0; game < games && !testing::Test::HasFatalFailure(); ++game) {
        journey.playOneGame(static_cast<Visitor::Mode>((seed + game) % Visitor::kModes));
        ++tally.games;
    }
}

TEST(CutLine, GamesOfAllModesLeadBackToTheTableOrTheLobbyAndLoseNoCoin) {
    const int games = trial::length(Visitor::kModes);
    Tally tally;
    // Each pass is a new installation. With 20 games to play, the passes take 8, 8 and 4.
    for (std::uint64_t seed = trial::seed(); tally.games < games && !HasFatalFailure(); ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        travel(seed, std::min(games - tally.games, kGamesOfOneInstallation), tally);
        trial::report(std::to_string(tally.games) + " games, " + std::to_string(tally.cuts) + " cuts, " +
                      std::to_string(tally.backAtTheTable) + " times back at the table, " +
                      std::to_string(tally.purchases) + " purchases");
    }
}

}  // namespace
