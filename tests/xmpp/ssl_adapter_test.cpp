/*
 * Connects a TLS socket adapter to a local server and checks which events it signals and when it
 * accepts data. The fixture appends a word to one string for each connect or close signal, and the
 * tests wait until that string equals an expected sequence. One adapter lasts a whole test, so
 * each connection goes through StartSSL, Connect, a wait and Close, in that order.
 */
#include "xmpp/ssl_adapter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cerrno>
#include <csignal>
#include <string>

#include "client_world.h"
#include "engine/device/files.h"
#include "fresh_data_folder.h"
#include "platform/log.h"
#include "support/web_server.h"

namespace talk_base {
namespace {

class SslAdapter : public testing::Test, public sigslot::has_slots<> {
protected:
    SslAdapter() {
        world.settings.server.ResolveIP(false, true);
        socket->SignalConnectEvent.connect(this, &SslAdapter::OnConnect);
        socket->SignalCloseEvent.connect(this, &SslAdapter::OnClose);
    }

    void OnConnect(AsyncSocket*) { events += "connect "; }
    void OnClose(AsyncSocket*, int) { events += "close "; }
    void connect() { socket->Connect(world.settings.server); }
    // Compares the whole string, so a surplus or repeated event fails the wait too. A test that
    // reconnects has to clear the events first.
    bool waitForEvents(const std::string& expectedEvents) {
        return world.waitUntil([&] { return events == expectedEvents; });
    }

    const FreshDataFolder folder;
    ClientWorld world;
    std::unique_ptr<SSLAdapter> socket =
        SSLAdapter::Create(Thread::Current()->socket_server()->CreateAsyncSocket(AF_INET));
    std::string events;
};

TEST_F(SslAdapter, SendsNothingBeforeTheTlsHandshakeIsComplete) {
    // A server that stops sending leaves the handshake half done: its side counts as encrypted
    // while the client still waits in the Connecting state.
    world.server.setNewConnectionHandler([](practice::ClientConnection& player) { player.stopSending(); });
    EXPECT_EQ(socket->StartSSL("localhost", false), 0);
    EXPECT_EQ(socket->StartSSL("localhost", false), -1);
    connect();
    practice::ClientConnection& silent = world.server.waitForConnection();
    EXPECT_TRUE(world.waitUntil([&] { return silent.isEncrypted(); }));
    EXPECT_EQ(socket->GetState(), AsyncSocket::State::Connecting);
    EXPECT_EQ(socket->Send("a", 1), -1);
    EXPECT_EQ(socket->GetError(), EWOULDBLOCK);
    EXPECT_EQ(events, "");
    socket->Close();

    world.server.setNewConnectionHandler({});
    // The second argument decides what Close leaves behind. After false, TLS had to be requested
    // anew; after true, the request outlives Close, so the call at the end returns -1.
    EXPECT_EQ(socket->StartSSL("localhost", true), 0) << "a new connection can use TLS again";
    connect();
    EXPECT_TRUE(waitForEvents("connect "));
    EXPECT_EQ(socket->GetState(), AsyncSocket::State::Connected);
    EXPECT_EQ(socket->Send("", 0), 0);
    EXPECT_EQ(socket->Send("a", 1), 1);
    socket->Close();
    EXPECT_EQ(socket->StartSSL("localhost", true), -1) << "the next connection will use TLS already";
}

TEST_F(SslAdapter, SendsNothingAfterAFailedHandshake) {
    struct {
        practice::Server::ConnectionHandler server;
        // The cases are a missing host name, a name that the certificate does not cover, and a
        // server that greets the client by itself.
        std::string host;
    } const cases[] = {{{}, ""},
                       {{}, "elsewhere.test"},
                       {[](practice::ClientConnection& player) { player.send("Hello!"); }, "localhost"}};
    for (const auto& each : cases) {
        events.clear();
        world.server.setNewConnectionHandler(each.server);
        EXPECT_EQ(socket->StartSSL(each.host, false), 0);
        connect();
        EXPECT_TRUE(waitForEvents("close ")) << each.host;
        EXPECT_EQ(socket->Send("secret", 6), -1);
        // The failed connection blocks a new StartSSL until Close, after which the next round gets
        // 0 again.
        EXPECT_EQ(socket->StartSSL("localhost", false), -1);
        socket->Close();
        practice::ClientConnection& player = world.server.waitForConnection();
        player.expectDisconnect();
        EXPECT_EQ(player.receivedText(), "");
    }
}

TEST_F(SslAdapter, ChecksCertificatesOfNumericHostsAndLogsRejectedOnes) {
    std::signal(SIGPIPE, SIG_IGN);  // The server writes to a client that has closed the connection.
    const std::string root = folder.path() + "/root.pem";
    const WebServer server([](auto&) {}, root);  // The server's certificate is for 127.0.0.1.
    const std::string url = server.url("");
    // From a URL that ends in ":4433/", the last colon leaves "4433/", and stoi stops at the
    // slash.
    world.settings.server = SocketAddress("127.0.0.1", std::stoi(url.substr(url.rfind(':') + 1)));
    const auto meets = [&](const std::string& host, const std::string& event) {
        socket->Close();
        events.clear();
        socket->StartSSL(host, false);
        connect();
        return waitForEvents(event);
    };
    const auto log = [] { return engine::readFile(quobi::Log::getInstance()->getLogFileName()); };

    EXPECT_TRUE(meets("127.0.0.1", "close "));
    EXPECT_THAT(log(), testing::HasSubstr("Refused the certificate of 127.0.0.1: self-signed certificate"));
    quobi::deploymentConfig().set("server", "extra_roots", root);
    EXPECT_TRUE(meets("127.0.0.2", "close "));
    EXPECT_THAT(log(), testing::HasSubstr("Refused the certificate of 127.0.0.2: it is for another host"));
    EXPECT_TRUE(meets("127.0.0.1", "connect "));
}

}  // namespace
}  // namespace talk_base
