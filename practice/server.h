#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <future>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "practice/client_connection.h"

namespace practice {

// WrongHost is issued for another host than "localhost". UnknownCa is signed by a CA that clients do not trust.
enum class Certificate { Valid, WrongHost, UnknownCa };

// Returns the path of the PEM file with the CA certificate that clients have to trust.
std::string testCaCertificatePath();

struct ServerOptions {
    std::uint16_t port = 0;             // 0 means any free port.
    std::string address = "127.0.0.1";  // or "::1" for IPv6
    Certificate certificate = Certificate::Valid;
    // The maximum time for which the wait and expect functions wait for a client.
    std::chrono::milliseconds wait_timeout = std::chrono::seconds(60);
    std::function<void(std::string_view line)> log = {};  // Called on the server's thread.
};

// An XMPP server, which communicates over real sockets of this machine. It accepts connections with and without TLS on
// the same port, accepts every login and answers pings. The test or GameServer provides all other replies, either step
// by step:
//
//     practice::Server server;
//     client.connect("localhost", server.port());
//     auto& connection = server.waitForLogin();
//     connection.answer(connection.expectStanza("yarvel:iq:join"), "<query xmlns='yarvel:iq:join'>...</query>");
//     connection.expectAcknowledgement(connection.push("<query xmlns='yarvel:iq:tableinfo'>...</query>"));
//
// or with handlers, which the server calls on its own thread. Declare everything that a handler captures before the
// server, because the thread runs until the server is destroyed.
class Server {
public:
    using ConnectionHandler = std::function<void(ClientConnection&)>;
    using StanzaHandler = std::function<void(ClientConnection&, const Element& stanza)>;

    explicit Server(ServerOptions options = {});
    ~Server();

    std::uint16_t port() const { return port_; }

    // Waits for the next client that logs in.
    ClientConnection& waitForLogin();
    // Waits for the next client that connects, even if it does not log in.
    ClientConnection& waitForConnection();

    // These functions set a handler for all later events of one kind. If a handler does not reply, the test must do so.
    // This also applies to the login and to pings ("google:relay").
    void setNewConnectionHandler(ConnectionHandler handler);
    void setLoginHandler(ConnectionHandler handler);  // By default, the server accepts each login.
    void on(std::string_view topic, StanzaHandler handler);
    void on(std::string_view topic, std::string payload);  // Answers each request with this payload.
    void setUnhandledRequestHandler(StanzaHandler handler);
    void setInvalidXmlHandler(ConnectionHandler handler);

    // Deletes all closed connections. They otherwise exist as long as the server, because tests examine them.
    void deleteClosedConnections();

    // Runs the task on the server's thread, and waits until it is done. Throws what the task throws.
    void runOnServerThread(const std::function<void()>& task);

    // Sets a function that is called repeatedly while the test waits for a client. Use it for a client that runs on the
    // test's own thread.
    void setTaskWhileWaiting(std::function<void()> task) { thread_sync_.setTaskWhileWaiting(std::move(task)); }

    // Refuse or accept new connections. Existing connections are not affected.
    void refuseConnections();
    void acceptConnections();

    // `false` simulates a slow network: the server does not read, so the clients' messages wait in their sockets. The
    // server can still send.
    void setReceiving(bool receiving);

private:
    struct Client {
        Client(ClientConnection& connection, int descriptor, SSL_CTX& tls_context, std::string name)
            : connection(connection), socket(descriptor, tls_context), name(std::move(name)) {}

        ClientConnection& connection;
        ClientSocket socket;
        std::string name;
    };

    void runEventLoop();
    void acceptNewClients();
    void serveClient(Client& client, bool is_readable);
    void handleStanza(Client& client, const Element& stanza);
    StanzaHandler findStanzaHandler(const Element& stanza);
    ConnectionHandler findInvalidXmlHandler(const ClientConnection& connection);
    std::vector<std::packaged_task<void()>> dequeueTasks();
    void log(const Client& client, std::string_view message) const;
    ClientConnection& waitForClient(std::string_view description,
                                    const std::function<bool(const ClientConnection&)>& condition);

    const ServerOptions options_;
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> tls_context_;
    ThreadSync thread_sync_;
    std::uint16_t port_;

    // Protected by the mutex of `thread_sync_`.
    std::vector<std::unique_ptr<ClientConnection>> connections_;
    ConnectionHandler new_connection_handler_;
    std::map<std::string, StanzaHandler, std::less<>> stanza_handlers_;
    StanzaHandler unhandled_request_handler_;
    ConnectionHandler invalid_xml_handler_;
    std::vector<std::packaged_task<void()>> tasks_;

    // While the server's thread runs, only this thread uses the following members.
    int listening_socket_ = -1;
    bool accepts_connections_ = true;
    bool is_receiving_ = true;
    bool is_stopping_ = false;
    std::list<Client> clients_;
    int accepted_client_count_ = 0;

    std::thread event_loop_thread_;
};

}  // namespace practice
