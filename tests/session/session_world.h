#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/main_thread.h"
#include "fresh_data_folder.h"
#include "platform/deployment.h"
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
    explicit SessionWorld(practice::Options options = {}) : server(std::move(options)) {
        engine::claimMainThread();
        server.meanwhile([this] { run(); });
        server.on("game:iq:productlist", "<query xmlns='game:iq:productlist'/>");  // requested at each login
        quobi::deployment().set("server", "extra_roots", practice::testRoot());
        quobi::deployment().set("domains", "default", "quiz.test");
        settings.host = "quiz.test";
        settings.game_server = "game.quiz.test";
        settings.resource = "Yarvel";
        settings.platform = "android";
        settings.allow_plain = true;
        settings.server = talk_base::SocketAddress("localhost", server.port());
        talk_base::SocketAddress::clearCache();
        addServerAddress();
        startSession();
    }
    ~SessionWorld() override {
        CJabber::destruct();
        run();  // Functions that were posted for the destroyed session must have no effect.
    }

    // Creates a new session. A second call simulates a restart of the game.
    void startSession() {
        CJabber::init(settings);
        session = CJabber::getInstance();
        session->SignalStateChange.connect(this, &SessionWorld::noteChange);
        session->SignalLoggedIn.connect(this, &SessionWorld::noteLogin);
        session->SignalLoggedOut.connect(this, &SessionWorld::noteEnd);
    }

    practice::Player& logIn() {
        const int before = logins;
        session->LoginGuest("device-1");
        practice::Player& player = server.player();
        EXPECT_TRUE(until([&] { return logins > before; }));
        return player;
    }

    // Waits for the next SignalLoggedOut, after which the session is cleared. Returns the signal's values as text, for
    // example "2 0 stay out" or "0 0 log in again".
    std::string nextEnd() {
        if (!until([this] { return !ends.empty(); })) return "no end";
        const std::string end = ends.front();
        ends.erase(ends.begin());
        return end;
    }

    void addServerAddress() { talk_base::SocketAddress::AddCachedHost("localhost", address); }
    bool knowsServerAddress() const { return talk_base::SocketAddress::FindCachedHost("localhost", address); }

    void run() {
        for (const auto& function : engine::takePosted()) function->run();
    }
    bool until(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { run(); });
    }
    // Waits until the login's thread has finished its pending work. Returns immediately if the stream is not open yet,
    // because the thread does not accept jobs before that.
    void catchUp() {
        const auto done = std::make_shared<std::atomic<bool>>(false);
        if (!session->StartNotifierTask([done] { *done = true; })) return;
        EXPECT_TRUE(until([&] { return *done || !session->IsLoggedIn(); }));
    }
    // Waits long enough for a message to the server and its reply.
    void letPass(std::chrono::milliseconds time = std::chrono::milliseconds(50)) {
        const auto end = std::chrono::steady_clock::now() + time;
        until([end] { return std::chrono::steady_clock::now() > end; });
    }

    const FreshDataFolder folder;
    talk_base::ManualClock clock;
    practice::Server server;
    buzz::XmppClientSettings settings;
    CJabber* session = nullptr;

    const talk_base::IPAddress address = talk_base::IPAddress::FromString("127.0.0.1");
    int state_changes = 0;
    int logins = 0;
    std::vector<std::string> ends;

private:
    void noteChange() { ++state_changes; }
    void noteLogin() { ++logins; }
    void noteEnd(int error, int subcode, bool relogin) {
        ends.push_back(std::to_string(error) + " " + std::to_string(subcode) +
                       (relogin ? " log in again" : " stay out"));
        session->Clear(false);
    }
};
