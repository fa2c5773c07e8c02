#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/main_thread.h"
#include "fresh_data_folder.h"
#include "platform/deployment_config.h"
#include "practice/server.h"
#include "session/jabber.h"
#include "support/step_until.h"
#include "talk/clock.h"

// Runs a player's session against the practice server, with a separate thread for each login. The test's thread is the
// main thread, and runs posted functions while it waits. The clock advances only when the test advances it.
//
//     SessionWorld world;
//     practice::ClientConnection& server = world.logIn();
//     server.endStreamWithError("conflict");
//     EXPECT_EQ(world.waitForLogout(), "2 0 stay out");
class SessionWorld : public sigslot::has_slots<> {
public:
    explicit SessionWorld(practice::ServerOptions options = {}) : server(std::move(options)) {
        engine::claimMainThread();
        server.setTaskWhileWaiting([this] { runPostedFunctions(); });
        server.on("game:iq:productlist", "<query xmlns='game:iq:productlist'/>");  // requested at each login
        quobi::deploymentConfig().set("server", "extra_roots", practice::testCaCertificatePath());
        quobi::deploymentConfig().set("domains", "default", "quiz.test");
        settings.host = "quiz.test";
        settings.game_server = "game.quiz.test";
        settings.resource = "Yarvel";
        settings.platform = "android";
        settings.allow_unencrypted_login = true;
        settings.server = talk_base::SocketAddress("localhost", server.port());
        talk_base::SocketAddress::clearCache();
        addServerAddress();
        startSession();
    }
    ~SessionWorld() override {
        CJabber::destruct();
        runPostedFunctions();  // Functions that were posted for the destroyed session must have no effect.
    }

    // Creates a new session. A second call simulates a restart of the game.
    void startSession() {
        CJabber::init(settings);
        session = CJabber::getInstance();
        session->SignalStateChange.connect(this, &SessionWorld::onStateChange);
        session->SignalLoggedIn.connect(this, &SessionWorld::onLoggedIn);
        session->SignalLoggedOut.connect(this, &SessionWorld::onLoggedOut);
    }

    practice::ClientConnection& logIn() {
        const int before = loginCount;
        session->LoginGuest("device-1");
        practice::ClientConnection& player = server.waitForLogin();
        EXPECT_TRUE(waitUntil([&] { return loginCount > before; }));
        return player;
    }

    // Waits for the next SignalLoggedOut, after which the session is cleared. Returns the signal's values as text, for
    // example "2 0 stay out" or "0 0 log in again".
    std::string waitForLogout() {
        if (!waitUntil([this] { return !logouts.empty(); })) return "no end";
        const std::string end = logouts.front();
        logouts.erase(logouts.begin());
        return end;
    }

    void addServerAddress() { talk_base::SocketAddress::AddCachedHost("localhost", address); }
    bool knowsServerAddress() const { return talk_base::SocketAddress::FindCachedHost("localhost") == address; }

    void runPostedFunctions() {
        for (const auto& function : engine::takePostedFunctions()) function->run();
    }
    bool waitUntil(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { runPostedFunctions(); });
    }
    // Waits until the login's thread has finished its pending work. Returns immediately if the stream is not open yet,
    // because the thread does not accept jobs before that.
    void waitForLoginThread() {
        const auto done = std::make_shared<std::atomic<bool>>(false);
        if (!session->StartNotifierTask([done] { *done = true; })) return;
        EXPECT_TRUE(waitUntil([&] { return *done || !session->IsLoggedIn(); }));
    }
    // Waits long enough for a message to the server and its reply.
    void waitForRoundTrip(std::chrono::milliseconds time = std::chrono::milliseconds(50)) {
        const auto end = std::chrono::steady_clock::now() + time;
        waitUntil([end] { return std::chrono::steady_clock::now() > end; });
    }

    const FreshDataFolder folder;
    talk_base::ManualClock clock;
    practice::Server server;
    buzz::XmppClientSettings settings;
    CJabber* session = nullptr;

    const talk_base::IPAddress address = talk_base::IPAddress::FromString("127.0.0.1");
    int stateChangeCount = 0;
    int loginCount = 0;
    std::vector<std::string> logouts;

private:
    void onStateChange() { ++stateChangeCount; }
    void onLoggedIn() { ++loginCount; }
    void onLoggedOut(int error, int subcode, bool relogin) {
        logouts.push_back(std::to_string(error) + " " + std::to_string(subcode) +
                          (relogin ? " log in again" : " stay out"));
        session->Clear(false);
    }
};
