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
#include "session/paying.h"
#include "session/session_world.h"

namespace {

using practice::Player;

std::size_t countOf(const char* folder) {
    return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
}

// Logs in repeatedly. During each login the server sends pushes, and the player sends requests. Each login ends at a
// random moment and in a random way. The environment variable QUIZ_SOAK_LOGINS sets the number of logins, and
// QUIZ_SOAK_SEED repeats a run.
class Soak {
    // These members are declared before the server, because its thread uses them until the server is destroyed.
    std::mutex receipts_mutex_;
    std::set<std::string> receipts_;  // received by the server

public:
    explicit Soak(unsigned seed) : random_(seed) {
        world.server.onConnect([this](Player& player) { last_player_ = &player; });
        world.server.onLogin([](Player& player) {
            player.acceptLogin();
            for (int number = 0; number < 20; ++number) {
                player.push("<query xmlns='yarvel:iq:question'><question>Who?</question></query>", "t@game.quiz.test");
                player.push("<query xmlns='quobi:game:contacts'><friend><fb_id>7</fb_id></friend><end/></query>");
                player.send("<message from='ben@quiz.test' type='chat'><body>Hi</body></message>");
            }
        });
        world.server.on("quobi:iq:payment", [this](Player& player, const practice::Element& request) {
            const std::lock_guard lock(receipts_mutex_);
            receipts_.insert(request["query"]["token"].text);
            player.answer(request);
        });
        world.server.onOtherRequests([](Player& player, const practice::Element& request) { player.answer(request); });
        follow();
    }

    void logInOnce() {
        world.settings.use_tls = pick(2) == 0;
        world.session->LoginGuest("device-1");
        const bool opens = pick(4) > 0;  // Otherwise the login may end before the stream is open.
        if (opens) world.until([&] { return world.session->IsLoggedIn() || !world.ends.empty(); });
        for (int left = pick(20); left > 0; --left) ask();
        if (pick(2)) buy();
        world.letPass(std::chrono::milliseconds(pick(opens ? 6 : 3)));
        end();
        if (pick(2)) buy();
        for (int left = pick(3); left > 0; --left) ask();
        awaitEnd();
    }

    // Logs in once more, without disturbances. The server must then have received the receipts of all purchases.
    void settlePurchases() {
        world.logIn();
        EXPECT_TRUE(world.until([] { return PurchaseBook().OpenReceipts().empty(); }));
        const std::lock_guard lock(receipts_mutex_);
        EXPECT_EQ(static_cast<int>(receipts_.size()), purchases);
    }

    int answers = 0, pushes = 0, ends = 0, purchases = 0;
    SessionWorld world;

private:
    int pick(int count) { return static_cast<int>(random_() % count); }

    void follow() {
        world.session->pushes().on<game_tasks::QuestionListenerTask>([this](const YarvelQuestion&) { ++pushes; });
    }

    void ask() {
        switch (pick(4)) {
            case 0:
                return world.session->SetPresence();
            case 1:
                return world.session->GetVcardInfo({.fb_id = "7"});
            case 2:
                return world.session->SendMessageW(buzz::Jid("ben@quiz.test"), "Hello");
            case 3:
                world.session->StartNotifierTask([this] {
                    auto* request = new game_tasks::LeaveGameTask;
                    request->callback = [this](bool, std::unique_ptr<game_tasks::LeaveTableStruct>) { ++answers; };
                    request->LeaveGame(buzz::Jid("t@game.quiz.test"));
                    request->Start();
                });
        }
    }

    // The store can report a purchase at any time.
    void buy() {
        const std::string buyer = pick(2) ? quobi::md5("device-1") + "@quiz.test/Yarvel" : "";
        pay(R"({"productId":"coins","order":)" + std::to_string(++purchases) + R"(,"developerPayload":")" + buyer +
            "\"}");
    }

    void end() {
        switch (pick(11)) {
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
                return follow();
            default:
                if (Player* server = last_player_) endAtServer(*server);
        }
    }

    void endAtServer(Player& server) {
        switch (pick(5)) {
            case 0:
                return server.endStream();
            case 1:
                return server.endWithError("conflict", "Replaced by new connection");
            case 2:
                return server.reset();
            case 3:
                return server.dropAfter(pick(5000));
            case 4:
                return server.fallSilent();
        }
    }

    // Advances the clock until the session has noticed the end of the login.
    void awaitEnd() {
        for (int step = 0; step < 100 && !world.session->IsLoggedOut(); ++step) {
            world.letPass(std::chrono::milliseconds(1));
            if (step > 3) world.clock.Advance(5000);
            if (step > 20) world.session->DoLogout(false);  // The connection may still be intact.
        }
        EXPECT_TRUE(world.until([&] { return world.session->GetJabberState() == buzz::XmppEngine::STATE_NONE; }));
        ends += static_cast<int>(world.ends.size());
        world.ends.clear();
        world.addServerAddress();
    }

    std::mt19937 random_;
    std::atomic<Player*> last_player_ = nullptr;
};

int fromEnvironment(const char* name, int otherwise) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

TEST(SessionSoak, LeavesNothingBehind) {
    const unsigned seed = fromEnvironment("QUIZ_SOAK_SEED", static_cast<int>(std::random_device()() >> 1));
    SCOPED_TRACE("QUIZ_SOAK_SEED=" + std::to_string(seed));
    Soak soak(seed);
    soak.logInOnce();
    const std::size_t threads = countOf("/proc/self/task"), files = countOf("/proc/self/fd");
    for (int left = fromEnvironment("QUIZ_SOAK_LOGINS", 30); left > 0 && !HasFailure(); --left) soak.logInOnce();

    soak.settlePurchases();
    soak.world.session->Clear(false);
    EXPECT_TRUE(soak.world.until([&] { return countOf("/proc/self/task") <= threads; }));
    EXPECT_TRUE(soak.world.until([&] { return countOf("/proc/self/fd") <= files; }));
    EXPECT_GT(soak.answers, 0);
    EXPECT_GT(soak.pushes, 0);
    std::printf("%d logins opened, %d ends told, %d answers, %d pushes, %d purchases\n", soak.world.logins, soak.ends,
                soak.answers, soak.pushes, soak.purchases);
}

}  // namespace
