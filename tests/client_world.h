#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/main_thread.h"
#include "platform/deployment_config.h"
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
    explicit ClientWorld(practice::ServerOptions options = {}) : server(std::move(options)) {
        thread_.AttachToCurrentThread();
        server.setTaskWhileWaiting([this] { processMessages(); });
        quobi::deploymentConfig().set("server", "extra_roots", practice::testCaCertificatePath());
        settings.user = "anna";
        settings.host = "quiz.test";
        settings.password = talk_base::CryptString("secret");
        settings.allow_unencrypted_login = true;
        settings.server = talk_base::SocketAddress("localhost", server.port());
    }
    ~ClientWorld() override { closeConnection(); }

    // Closes the previous connection and starts a new login.
    void connect(std::unique_ptr<XmppSocket> socket = nullptr) {
        closeConnection();
        if (!socket) socket = std::make_unique<XmppSocket>(settings);
        pump = std::make_unique<XmppPump>();
        pump->client()->SignalClientState.connect(this, &ClientWorld::recordState);
        pump->DoLogin(settings, std::move(socket));
    }
    practice::ClientConnection& logIn() {
        connect();
        practice::ClientConnection& player = server.waitForLogin();
        waitUntil([this] { return state() == buzz::XmppEngine::STATE_OPEN; });
        return player;
    }
    void closeConnection() {
        pump.reset();
        signalledStates.clear();
    }

    buzz::XmppEngine::State state() const {
        return signalledStates.empty() ? buzz::XmppEngine::STATE_NONE : signalledStates.back();
    }

    void processMessages() {
        thread_.ProcessMessages(0);
        for (const auto& function : engine::takePostedFunctions()) function->run();
    }
    bool waitUntil(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { processMessages(); });
    }

    practice::Server server;
    buzz::XmppClientSettings settings;
    std::vector<buzz::XmppEngine::State> signalledStates;
    buzz::XmppEngine::Error lastError{};  // of the client when it signalled its last state
    std::unique_ptr<XmppPump> pump;

private:
    void recordState(buzz::XmppEngine::State state) {
        signalledStates.push_back(state);
        lastError = pump->client()->GetError(nullptr);
    }

    talk_base::PhysicalSocketServer sockets_;
    talk_base::Thread thread_{&sockets_};
};
