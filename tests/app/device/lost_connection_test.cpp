/*
 * Plays whole quiz games in a simulated world while the connection is cut at random moments. It
 * checks that the player gets back to a table or the lobby, and that purchases are credited
 * exactly once. Each game runs from the lobby through an optional purchase, a seat and the result
 * back to the lobby, where the ledger is checked. Games and purchases share loseConnection, which
 * waits until the player is back. One seed feeds the test, the server and the engine.
 */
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

// Each installation starts without purchases, so a fresh one runs the forced first purchase of
// buyWithLostConnection again.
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
    UnstableConnectionRun(std::uint64_t seed, RunStatistics& statistics)
        : statistics_(statistics),
          random_(seed),
          world_({.serverOptions = {.seed = seed,
                                    .gameplay = {.min_robot_answer_seconds = 2,
                                                 .max_robot_answer_seconds = 6,
                                                 .max_questions_per_game = 2}},
                  .lockstep = true}) {
        // The engine needs the seed too, and before the start. Otherwise a run could not be
        // repeated from its seed.
        engine::seedRandom(seed);
        world_.start();
    }

    void playOneGame(SimulatedPlayer::Mode mode) {
        ASSERT_TRUE(player_.returnToLobby());
        if (paid_ == 0 || random_.trueWithProbability(0.3)) {
            ASSERT_NO_FATAL_FAILURE(buyWithLostConnection());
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
    // Stays at the result for eight steps, so that a cut can fall there too. A cut may also bring
    // the player to the lobby, which ends the loop early.
    void playToTheEnd() {
        const auto firstCut = random_.between(0, 100);
        int stepsAtTheEnd = 0;
        for (int step = 0; stepsAtTheEnd < 8 && !isInTheLobby(); ++step) {
            ASSERT_LT(step * SimulatedPlayer::kLookInterval, 300)
                << "the game has not ended after 300 s" << player_.describeSituation();
            player_.playOneStep();
            checker_.runChecks();
            ASSERT_TRUE(checker_.result());
            if (player_.isResultShown()) ++stepsAtTheEnd;
            // The cut at firstCut usually hits the game, the next condition the result. With
            // firstCut 35, it cuts at the fifth step of the result (2 + 35 % 16 = 5). With 42 it
            // would need twelve steps, but the loop stops after eight.
            if (step == firstCut || stepsAtTheEnd == 2 + firstCut % 16 || random_.trueWithProbability(0.01)) {
                ASSERT_NO_FATAL_FAILURE(loseConnection());
            } else if (random_.trueWithProbability(0.004)) {
                ASSERT_NO_FATAL_FAILURE(buyWithLostConnection());
            }
        }
    }

    // Buys coins and loses the connection: before the device has confirmed the payment, before the server gets the
    // receipt, or before the game gets the server's reply. The first purchase always tests the last case, so that even
    // the shortest run sends a receipt twice.
    void buyWithLostConnection() {
        // Moment 0 cuts without an extra pause, 1 drops the line when the receipt arrives, 2
        // swallows the receipt on an open line, and 3 cuts after it has arrived.
        const auto moment = paid_ == 0 ? 3 : random_.between(0, 3);
        stress_run::logAction("buy, and lose the connection at moment " + std::to_string(moment));
        if (moment == 1) {
            world_.gameServer().interceptOnce(
                "payment", [](practice::ClientConnection& line, const practice::Element&) { line.disconnect(); });
        }
        if (moment == 2) {
            world_.gameServer().interceptOnce("payment", [](practice::ClientConnection&, const practice::Element&) {});
        }
        world_.game().store().purchaseProductForSKU(kProduct);
        checker_.expectPurchaseCredit(world_.gameServer().playerInfo().id);
        ++paid_;
        ++statistics_.purchases;
        if (moment == 3) cutDuringReceiptReply();
        if (moment != 0) player_.wait(SimulatedPlayer::kLookInterval);
        loseConnection();
    }

    // Cuts the connection or restarts the program when the server has credited the coins. The server's reply may
    // already be in the queue of the main thread. It survives the lost connection there, but not the restart.
    void cutDuringReceiptReply() {
        const std::size_t before = world_.gameServer().receivedStanzas("payment").size();
        // Runs frames of zero length until one more receipt has arrived, but at most 20, so a
        // receipt that never comes cannot hang the test.
        for (int frame = 0; frame < 20 && world_.gameServer().receivedStanzas("payment").size() == before; ++frame)
            world_.step(0);
        // The caller has already counted this purchase. During the first one paid_ is therefore 1,
        // this line is skipped, and the program restarts, which loses the queued reply.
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
        ++statistics_.cuts;
        if (random_.trueWithProbability(0.3)) sendUnreadMessages();
        // The messages of this frame are still in transit when the connection is cut.
        world_.step(static_cast<float>(random_.between(0, 400)) / 1000);
        const bool deviceNotices = way < 2;
        const bool isAsleep = way == 3;
        // New connections are refused before the cut, or the game could log in again at once.
        // Reading resumes only after the cut, so that the messages held back by sendUnreadMessages
        // are lost.
        world_.xmppServer().refuseConnections();
        world_.gameServer().disconnect();
        world_.xmppServer().setReceiving(true);
        if (deviceNotices) world_.setNetwork(false);
        if (isAsleep) engine::director().enterBackground();
        for (float passed = 0; passed < seconds; passed += SimulatedPlayer::kLookInterval) {
            isAsleep ? player_.wait(SimulatedPlayer::kLookInterval) : player_.playOneStep();
        }
        // The server must accept connections before the game wakes up or the network returns, so
        // that the first new attempt can succeed.
        world_.xmppServer().acceptConnections();
        if (isAsleep) engine::director().enterForeground();
        if (deviceNotices) world_.setNetwork(true);
        waitForReconnection();
    }

    // Plays while the server reads nothing. So the last bids and answers before the cut never arrive.
    void sendUnreadMessages() {
        world_.xmppServer().setReceiving(false);
        for (int step = 0; step < 3; ++step) player_.playOneStep();
    }

    void waitForReconnection() {
        const auto isBack = [this] {
            if (!player_.isOnline() || world_.game().dialogs().findDialog(DialogSlot::Message)) return false;
            return player_.isAtAssignedTable() || isInTheLobby();
        };
        ASSERT_TRUE(player_.waitUntil(isBack, 240))
            << "the player is neither at the table nor in the lobby" << player_.describeSituation();
        checker_.onPhoneInterrupted();
        if (!isInTheLobby()) ++statistics_.returnsToTable;
    }

    // The screen and the server must agree: the game selection does not count while the server
    // still has a table for the player.
    bool isInTheLobby() {
        const LobbyScreen* lobby = world_.game().screen().runningLobby();
        return lobby && lobby->isGameSeletionMenu() && world_.gameServer().playerInfo().table.empty();
    }

    // Adds up what the player got and paid according to the ledger. The number of purchase entries
    // must equal paid_, so a receipt that was sent twice may be credited only once.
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
        // Removes the separators, so 12,500 becomes 12500 and can be compared with the sum. One
        // text must match as a whole.
        for (std::string& text : shown) std::erase(text, ',');
        ASSERT_THAT(shown, testing::Contains(std::to_string(coins))) << player_.describeSituation();
    }

    RunStatistics& statistics_;
    int paid_ = 0;
    // Members are built in this order. player_ takes world_ and random_, and checker_ takes
    // player_, so each must stand after what it uses.
    practice::RandomSource random_;
    JavaDevice phone_;
    ScreenWorld world_;
    SimulatedPlayer player_{world_, random_};
    ConsistencyChecker checker_{world_, player_};
};

void playGames(std::uint64_t seed, int games, RunStatistics& statistics) {
    UnstableConnectionRun run(seed, statistics);
    for (int game = 0; game < games && !testing::Test::HasFatalFailure(); ++game) {
        // Successive games take successive modes, and the next seed starts one mode later.
        run.playOneGame(static_cast<SimulatedPlayer::Mode>((seed + game) % SimulatedPlayer::kModes));
        ++statistics.games;
    }
}

TEST(LostConnection, PlayerReturnsToTheTableOrTheLobbyWithAllCoins) {
    const int games = stress_run::length(SimulatedPlayer::kModes);
    RunStatistics statistics;
    for (std::uint64_t seed = stress_run::seed(); statistics.games < games && !HasFatalFailure(); ++seed) {
        SCOPED_TRACE("QUIZ_SEED=" + std::to_string(seed));
        playGames(seed, std::min(games - statistics.games, kGamesOfOneInstallation), statistics);
        stress_run::report(std::to_string(statistics.games) + " games, " + std::to_string(statistics.cuts) +
                           " lost connections, " + std::to_string(statistics.returnsToTable) +
                           " returns to the table, " + std::to_string(statistics.purchases) + " purchases");
    }
}

}  // namespace
