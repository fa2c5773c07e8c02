#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/main_thread.h"
#include "platform/deployment.h"
#include "practice/server.h"
#include "support/step_until.h"
#include "talk/physical_socket_server.h"
#include "talk/thread.h"
#include "xmpp/xmpp_pump.h"
#include "xmpp/xmpp_socket.h"

// An XMPP client that is connected to a practice server. The test's thread acts as both the XMPP thread and the main
// thread. It processes their messages whenever the test waits for the server or for a condition.
class ClientWorld : public sigslot::has_slots<> {
public:
    explicit ClientWorld(practice::Options options = {}) : server(std::move(options)) {
        thread_.Adopt();
        server.meanwhile([this] { run(); });
        quobi::deployment().set("server", "extra_roots", practice::testRoot());
        settings.user = "anna";
        settings.host = "quiz.test";
        settings.password = talk_base::CryptString("secret");
        settings.allow_plain = true;
        settings.server = talk_base::SocketAddress("localhost", server.port());
    }
    ~ClientWorld() override { hangUp(); }

    // Closes the previous connection and starts a new login.
    void connect(std::unique_ptr<XmppSocket> socket = nullptr) {
        hangUp();
        if (!socket) socket = std::make_unique<XmppSocket>(settings);
        pump = std::make_unique<XmppPump>();
        pump->client()->SignalClientState.connect(this, &ClientWorld::note);
        pump->DoLogin(settings, std::move(socket));
    }
    practice::Player& logIn() {
        connect();
        practice::Player& player = server.player();
        until([this] { return state() == buzz::XmppEngine::STATE_OPEN; });
        return player;
    }
    void hangUp() {
        pump.reset();
        states.clear();
    }

    buzz::XmppEngine::State state() const { return states.empty() ? buzz::XmppEngine::STATE_NONE : states.back(); }

    void run() {
        thread_.ProcessMessages(0);
        for (const auto& function : engine::takePosted()) function->run();
    }
    bool until(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { run(); });
    }

    practice::Server server;
    buzz::XmppClientSettings settings;
    std::vector<buzz::XmppEngine::State> states;
    buzz::XmppEngine::Error error{};  // of the client when it signalled its last state
    std::unique_ptr<XmppPump> pump;

private:
    void note(buzz::XmppEngine::State state) {
        states.push_back(state);
        error = pump->client()->GetError(nullptr);
    }

    talk_base::PhysicalSocketServer sockets_;
    talk_base::Thread thread_{&sockets_};
};
