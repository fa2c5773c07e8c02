/*
 * Runs a long series of guest logins against the practice server, ends each at a random point, and
 * compares thread and descriptor counts with a baseline taken after one complete login. The random
 * choices are drawn on the test's thread from one seeded generator. The server's handlers share
 * two things with that thread: the set of receipts, guarded by a mutex, and an atomic pointer to
 * the latest connection. Purchases may arrive while no session is open, so a last undisturbed
 * login has to deliver the receipts that are still pending before they are counted.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <iterator>
#include <mutex>
#include <random>
#include <set>

#include "platform/text/md5.h"
#include "protocol/game/question_pushes.h"
#include "protocol/game/table_requests.h"
#include "session/session_world.h"
#include "session/simulate_payment.h"

namespace {

using practice::ClientConnection;

// Each entry of /proc/self/task is a thread, and each entry of /proc/self/fd is an open
// descriptor. Reading the second folder opens a descriptor too, which adds one to the baseline and
// to later counts alike.
std::size_t countEntries(const char* folder) {
    return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
}

// Logs in repeatedly. During each login the server sends pushes, and the player sends requests. Each login ends at a
// random moment and in a random way. The environment variable QUIZ_SOAK_LOGINS sets the number of logins, and
// QUIZ_SOAK_SEED repeats a run.
class RandomSession {
    // These members are declared before the server, because its thread uses them until the server is destroyed.
    std::mutex receipts_mutex_;
    // A set counts a receipt once even if the player sends it again after an interrupted login.
    std::set<std::string> receipts_;  // received by the server

public:
    explicit RandomSession(unsigned seed) : random_(seed) {
        // Stored on connection rather than after login, so that the server can also end a login
        // that is not complete.
        world.server.setNewConnectionHandler([this](ClientConnection& player) { last_player_ = &player; });
        // Sends 20 rounds of three stanzas, 60 in all, right after accepting, so that many logins
        // end in the middle of traffic.
        world.server.setLoginHandler([](ClientConnection& player) {
            player.acceptLogin();
            for (int number = 0; number < 20; ++number) {
                player.push("<query xmlns='yarvel:iq:question'><question>Who?</question></query>", "t@game.quiz.test");
                player.push("<query xmlns='quobi:game:contacts'><friend><fb_id>7</fb_id></friend><end/></query>");
                player.send("<message from='ben@quiz.test' type='chat'><body>Hi</body></message>");
            }
        });
        // The token is stored before the answer is sent, so a player that has seen the answer
        // finds its receipt already in the set.
        world.server.on("quobi:iq:payment", [this](ClientConnection& player, const practice::Element& request) {
            const std::lock_guard lock(receipts_mutex_);
            receipts_.insert(request["query"]["token"].text);
            player.answer(request);
        });
        world.server.setUnhandledRequestHandler(
            [](ClientConnection& player, const practice::Element& request) { player.answer(request); });
        countPushes();
    }

    // The first successful login starts the worker thread of the download cache, which then stays. A random login can
    // end before that.
    void runCompleteLogin() {
        // Old logout reports must be removed, because runRandomLogin takes a non-empty list as the
        // end of its own login.
        world.logIn();
        world.session->Clear(false);
        world.logouts.clear();
        world.addServerAddress();
    }

    // Requests and purchases are made both before and after the end of the login, since the game
    // can act at a moment when the session is already gone.
    void runRandomLogin() {
        world.settings.use_tls = randomBelow(2) == 0;
        world.session->LoginGuest("device-1");
        const bool opens = randomBelow(4) > 0;  // Otherwise the login may end before the stream is open.
        // A logout also ends the wait, because a login that has failed will not become open any
        // more.
        if (opens) world.waitUntil([&] { return world.session->IsLoggedIn() || !world.logouts.empty(); });
        for (int left = randomBelow(20); left > 0; --left) sendRandomRequest();
        if (randomBelow(2)) simulatePurchase();
        world.waitForRoundTrip(std::chrono::milliseconds(randomBelow(opens ? 6 : 3)));
        endLoginRandomly();
        if (randomBelow(2)) simulatePurchase();
        for (int left = randomBelow(3); left > 0; --left) sendRandomRequest();
        waitForLogout();
    }

    // Logs in once more, without disturbances. The server must then have received the receipts of all purchases.
    void expectAllReceiptsSent() {
        // The pending list becomes empty when the database holds no unsent receipt. The lock is
        // still needed for the comparison, as the server's thread writes to the set.
        world.logIn();
        EXPECT_TRUE(world.waitUntil([] { return PurchaseDatabase().PendingReceipts().empty(); }));
        const std::lock_guard lock(receipts_mutex_);
        EXPECT_EQ(static_cast<int>(receipts_.size()), purchaseCount);
    }

    int replyCount = 0, pushCount = 0, logoutCount = 0, purchaseCount = 0;
    SessionWorld world;

private:
    // Returns 0 to count - 1. The count must be positive, because the remainder of a division by
    // zero is undefined.
    int randomBelow(int count) { return static_cast<int>(random_() % count); }

    // The handlers belong to one session object, so this must be called again whenever
    // startSession has created a new one.
    void countPushes() {
        world.session->push_handlers().on<game_tasks::QuestionListenerTask>(
            [this](const YarvelQuestion&) { ++pushCount; });
    }

    void sendRandomRequest() {
        switch (randomBelow(4)) {
            case 0:
                return world.session->SetPresence();
            case 1:
                return world.session->GetVcardInfo({.fb_id = "7"});
            case 2:
                return world.session->SendMessageW(buzz::Jid("ben@quiz.test"), "Hello");
            case 3:
                // The job runs on the login's thread and is dropped if the stream is not open, so
                // not each call leads to a reply. The callback ignores its arguments and counts a
                // reported failure as well.
                world.session->StartNotifierTask([this] {
                    auto* request = new game_tasks::LeaveGameTask;
                    request->callback = [this](bool, std::unique_ptr<game_tasks::LeaveTableStruct>) { ++replyCount; };
                    request->LeaveGame(buzz::Jid("t@game.quiz.test"));
                    request->Start();
                });
        }
    }

    // The store can report a purchase at any time.
    void simulatePurchase() {
        // About half of the purchases name the account of this device as buyer. The order number
        // grows with each purchase, so the third one contains "order":3 and no two texts are
        // equal.
        const std::string buyer = randomBelow(2) ? quobi::md5("device-1") + "@quiz.test/Yarvel" : "";
        simulatePayment(R"({"productId":"coins","order":)" + std::to_string(++purchaseCount) +
                        R"(,"developerPayload":")" + buyer + "\"}");
    }

    // Values 0 to 5 end the login from the player's side. The remaining five of the eleven, 6 to
    // 10, leave it to the server.
    void endLoginRandomly() {
        switch (randomBelow(11)) {
            case 0:
                return world.session->DoLogout(false);
            case 1:
                return world.session->DoLogout(true);
            case 2:
                world.session->DoLogout(false);
                return world.session->Clear(false);
            case 3:
                return world.session->Clear(false);
            case 4:
                return world.session->Clear(true);
            case 5:
                world.startSession();  // simulates a restart of the game
                return countPushes();
            default:
                // If this login has not connected yet, the pointer still refers to an earlier
                // connection. The login may then go on, and waitForLogout has to end it.
                if (ClientConnection* server = last_player_) endLoginByServer(*server);
        }
    }

    void endLoginByServer(ClientConnection& server) {
        switch (randomBelow(5)) {
            case 0:
                return server.endStream();
            case 1:
                return server.endStreamWithError("conflict", "Replaced by new connection");
            case 2:
                return server.disconnectWithTcpReset();
            case 3:
                // Cuts the connection after 0 to 4999 more bytes, which can be in the middle of a
                // stanza.
                return server.disconnectAfterBytes(randomBelow(5000));
            case 4:
                return server.stopSending();
        }
    }

    // Advances the clock until the session has noticed the end of the login.
    void waitForLogout() {
        // The first four steps give a normal end time to arrive. From step 4 the clock moves by
        // 5000 per step, so that timeouts expire. It has moved 18 times, by 90000, when step 21
        // logs out explicitly.
        for (int step = 0; step < 100 && !world.session->IsLoggedOut(); ++step) {
            world.waitForRoundTrip(std::chrono::milliseconds(1));
            if (step > 3) world.clock.Advance(5000);
            if (step > 20) world.session->DoLogout(false);  // The connection may still be intact.
        }
        EXPECT_TRUE(world.waitUntil([&] { return world.session->GetJabberState() == buzz::XmppEngine::STATE_NONE; }));
        logoutCount += static_cast<int>(world.logouts.size());
        world.logouts.clear();
        world.addServerAddress();
    }

    std::mt19937 random_;
    std::atomic<ClientConnection*> last_player_ = nullptr;
};

// Text that does not start with a number gives 0, as atoi reports no error.
int readEnvironmentNumber(const char* name, int defaultValue) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : defaultValue;
}

TEST(SessionStress, RandomLoginsLeakNoThreadsAndLoseNoPurchaseReceipts) {
    // The shift leaves 31 bits, so the seed fits into a non-negative int and the value printed on
    // failure can be read back unchanged.
    const unsigned seed = readEnvironmentNumber("QUIZ_SOAK_SEED", static_cast<int>(std::random_device()() >> 1));
    SCOPED_TRACE("QUIZ_SOAK_SEED=" + std::to_string(seed));
    RandomSession soak(seed);
    soak.runCompleteLogin();
    const std::size_t threads = countEntries("/proc/self/task"), files = countEntries("/proc/self/fd");
    // Stops after the first failed login, so that its messages are not buried under those of later
    // ones.
    for (int left = readEnvironmentNumber("QUIZ_SOAK_LOGINS", 30); left > 0 && !HasFailure(); --left)
        soak.runRandomLogin();

    soak.expectAllReceiptsSent();
    soak.world.session->Clear(false);
    // Threads end some time after the session is cleared, so the count is polled. Fewer than at
    // the baseline is also accepted.
    EXPECT_TRUE(soak.world.waitUntil([&] { return countEntries("/proc/self/task") <= threads; }));
    EXPECT_TRUE(soak.world.waitUntil([&] { return countEntries("/proc/self/fd") <= files; }));
    // Without replies and pushes the run would have passed without testing any traffic.
    EXPECT_GT(soak.replyCount, 0);
    EXPECT_GT(soak.pushCount, 0);
    std::printf("%d logins opened, %d logouts reported, %d replies, %d pushes, %d purchases\n", soak.world.loginCount,
                soak.logoutCount, soak.replyCount, soak.pushCount, soak.purchaseCount);
}

}  // namespace
