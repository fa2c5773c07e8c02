#include <gmock/gmock.h>

#include <algorithm>

#include "app/consistency_checker.h"
#include "app/simulated_player.h"
#include "app/stress_run.h"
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

struct RunStatistics {
    int games = 0;
    int cuts = 0;
    int returnsToTable = 0;
    int purchases = 0;
};

// Simulates a player who plays and buys coins with an unreliable connection, as on a train.
class UnstableConnectionRun {
public:
    UnstableConnectionRun(std::uint64_t seed, RunStatistics& tally)
        : tally_(tally),
          random_(seed),
          world_({.serverOptions = {.seed = seed,
                                    .gameplay = {.min_robot_answer_seconds = 2,
                                                 .max_robot_answer_seconds = 6,
                                                 .max_questions_per_game = 2}},
                  .lockstep = true}) {
        engine::seedRandom(seed);
        world_.start();
    }

    void playOneGame(SimulatedPlayer::Mode mode) {
        ASSERT_TRUE(player_.returnToLobby());
        if (paid_ == 0 || random_.trueWithProbability(0.3)) {
            ASSERT_NO_FATAL_FAILURE(buyWithTrouble());
        }
        ASSERT_TRUE(player_.returnToLobby());
        checker_.allowSeatRequest();
        ASSERT_TRUE(player_.joinTable(mode));
        ASSERT_NO_FATAL_FAILURE(playToTheEnd());
        ASSERT_TRUE(player_.returnToLobby());
        checker_.allowLeave();
        checkLedger();
    }

private:
    void playToTheEnd() {
        const auto firstCut = random_.between(0, 100);
        int glancesAtTheEnd = 0;
        for (int glance = 0; glancesAtTheEnd < 8 && !isInTheLobby(); ++glance) {
            ASSERT_LT(glance * SimulatedPlayer::kLookInterval, 300)
                << "the game has not ended after 300 s" << player_.describeSituation();
            player_.playOneStep();
            checker_.runChecks();
            ASSERT_TRUE(checker_.result());
            if (player_.isResultShown()) ++glancesAtTheEnd;
            if (glance == firstCut || glancesAtTheEnd == 2 + firstCut % 16 || random_.trueWithProbability(0.01)) {
                ASSERT_NO_FATAL_FAILURE(loseConnection());
            } else if (random_.trueWithProbability(0.004)) {
                ASSERT_NO_FATAL_FAILURE(buyWithTrouble());
            }
        }
    }

    // Buys coins and loses the connection: before the device has confirmed the payment, before the server gets the
    // receipt, or before the game gets the server's reply. The first purchase always tests the last case, so that even
    // the shortest run sends a receipt twice.
    void buyWithTrouble() {
        const auto trouble = paid_ == 0 ? 3 : random_.between(0, 3);
        stress_run::logAction("buy, with trouble " + std::to_string(trouble));
        if (trouble == 1) {
            world_.gameServer().interceptOnce(
                "payment", [](practice::ClientConnection& line, const practice::Element&) { line.disconnect(); });
        }
        if (trouble == 2) {
            world_.gameServer().interceptOnce("payment", [](practice::ClientConnection&, const practice::Element&) {});
        }
        world_.game().store().purchaseProductForSKU(kProduct);
        checker_.expectPurchaseCredit(world_.gameServer().playerInfo().id);
        ++paid_;
        ++tally_.purchases;
        if (trouble == 3) cutDuringReceiptReply();
        if (trouble != 0) player_.wait(SimulatedPlayer::kLookInterval);
        loseConnection();
    }

    // Cuts the connection or restarts the program when the server has credited the coins. The server's reply may
    // already be in the queue of the main thread. It survives the lost connection there, but not the restart.
    void cutDuringReceiptReply() {
        const std::size_t before = world_.gameServer().receivedStanzas("payment").size();
        for (int frame = 0; frame < 20 && world_.gameServer().receivedStanzas("payment").size() == before; ++frame)
            world_.step(0);
        if (paid_ > 1 && random_.trueWithProbability(0.5)) return world_.gameServer().disconnect();
        stress_run::logAction("crash");
        world_.restart();
        world_.start();
    }

    void loseConnection() {
        const auto way = random_.between(0, 3);
        const auto seconds = static_cast<float>(random_.between(0, random_.trueWithProbability(0.8) ? 4 : 40));
        stress_run::logAction("cut " + std::to_string(way) + " for " + std::to_string(seconds) + " s in state " +
                              world_.gameServer().playerInfo().table_state);
        ++tally_.cuts;
        if (random_.trueWithProbability(0.3)) sendUnreadMessages();
        // The messages of this frame are still in transit when the connection is cut.
        world_.step(static_cast<float>(random_.between(0, 400)) / 1000);
        const bool deviceNotices = way < 2;
        const bool isInAPocket = way == 3;
        world_.xmppServer().refuseConnections();
        world_.gameServer().disconnect();
        world_.xmppServer().setReceiving(true);
        if (deviceNotices) world_.setNetwork(false);
        if (isInAPocket) engine::director().enterBackground();
        for (float passed = 0; passed < seconds; passed += SimulatedPlayer::kLookInterval) {
            isInAPocket ? player_.wait(SimulatedPlayer::kLookInterval) : player_.playOneStep();
        }
        world_.xmppServer().acceptConnections();
        if (isInAPocket) engine::director().enterForeground();
        if (deviceNotices) world_.setNetwork(true);
        waitForReconnection();
    }

    // Plays while the server reads nothing. So the last bids and answers before the cut never arrive.
    void sendUnreadMessages() {
        world_.xmppServer().setReceiving(false);
        for (int glance = 0; glance < 3; ++glance) player_.playOneStep();
    }

    void waitForReconnection() {
        const auto isBack = [this] {
            if (!player_.isOnline() || world_.game().dialogs().findDialog(DialogSlot::Message)) return false;
            return player_.isAtAssignedTable() || isInTheLobby();
        };
        ASSERT_TRUE(player_.waitUntil(isBack, 240))
            << "the player is neither at the table nor in the lobby" << player_.describeSituation();
        checker_.onPhoneInterrupted();
        if (!isInTheLobby()) ++tally_.returnsToTable;
    }

    bool isInTheLobby() {
        const LobbyScreen* lobby = world_.game().screen().runningLobby();
        return lobby && lobby->isGameSeletionMenu() && world_.gameServer().playerInfo().table.empty();
    }

    void checkLedger() {
        const std::string me = world_.gameServer().playerInfo().id;
        std::int64_t coins = 0;
        int credited = 0;
        for (const practice::LedgerEntry& entry : world_.gameServer().ledger()) {
            if (entry.to == me) coins += entry.coins;
            if (entry.from == me) coins -= entry.coins;
            if (entry.to == me && entry.reason == "purchase") ++credited;
        }
        ASSERT_EQ(credited, paid_) << player_.describeSituation();
        std::vector<std::string> shown = world_.texts();
        for (std::string& text : shown) std::erase(text, ',');
        ASSERT_THAT(shown, testing::Contains(std::to_string(coins))) << player_.describeSituation();
    }

    RunStatistics& tally_;
    int paid_ = 0;
    practice::RandomSource random_;
    JavaDevice phone_;
    ScreenWorld world_;
    SimulatedPlayer player_{world_, random_};
    ConsistencyChecker checker_{world_, player_};
};

void playGames(std::uint64_t seed, int games, RunStatistics& tally) {
    UnstableConnectionRun journey(seed, tally);
    for (int game = 0; game < games && !testing::Test::HasFatalFailure(); ++game) {
        journey.playOneGame(static_cast<SimulatedPlayer::Mode>((seed + game) % SimulatedPlayer::kModes));
        ++tally.games;
    }
}

TEST(LostConnection, PlayerReturnsToTheTableOrTheLobbyWithAllCoins) {
    const int games = stress_run::length(SimulatedPlayer::kModes);
    RunStatistics tally;
    for (std::uint64_t seed = stress_run::seed(); tally.games < games && !HasFatalFailure(); ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        playGames(seed, std::min(games - tally.games, kGamesOfOneInstallation), tally);
        stress_run::report(std::to_string(tally.games) + " games, " + std::to_string(tally.cuts) +
                           " lost connections, " + std::to_string(tally.returnsToTable) + " returns to the table, " +
                           std::to_string(tally.purchases) + " purchases");
    }
}

}  // namespace
