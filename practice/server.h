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

#include "practice/player.h"

namespace practice {

// WrongHost is issued for another host than "localhost". UnknownCa is signed by a CA that clients do not trust.
enum class Certificate { Good, WrongHost, UnknownRoot };

// Returns the path of the PEM file with the CA certificate that clients have to trust.
std::string testRoot();

struct Options {
    std::uint16_t port = 0;             // 0 means any free port.
    std::string address = "127.0.0.1";  // or "::1" for IPv6
    Certificate certificate = Certificate::Good;
    // The maximum time for which the wait and expect functions wait for a client.
    std::chrono::milliseconds patience = std::chrono::seconds(10);
    std::function<void(std::string_view line)> log = {};  // Called on the server's thread.
};

// An XMPP server for tests, which communicates over real sockets of this machine. It accepts connections with and
// without TLS on the same port, accepts every login and answers pings. The test provides all other replies, either step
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
    using Script = std::function<void(Player&)>;
    using Rule = std::function<void(Player&, const Element& stanza)>;

    explicit Server(Options options = {});
    ~Server();

    std::uint16_t port() const { return port_; }

    // Waits for the next client that logs in.
    Player& player();
    // Waits for the next client that connects. For tests that answer the login themselves.
    Player& caller();

    // These functions set a handler for all later events of one kind. If a handler does not reply, the test must do so.
    // This also applies to the login and to pings ("google:relay").
    void onConnect(Script script);
    void onLogin(Script script);  // By default, the server accepts each login.
    void on(std::string_view topic, Rule rule);
    void on(std::string_view topic, std::string payload);  // Answers each request with this payload.
    void onOtherRequests(Rule rule);
    void onGibberish(Script script);

    // Runs the task on the server's thread, between two stanzas, and waits until it is done. Throws what the task
    // throws.
    void perform(const std::function<void()>& task);

    // Sets a function that is called repeatedly while the test waits for a client. Use it for a client that runs on the
    // test's own thread.
    void meanwhile(std::function<void()> work) { exchange_.setMeanwhile(std::move(work)); }

    // Refuse or accept new connections. Existing connections are not affected.
    void closeDoor();
    void openDoor();

    // `false` simulates a slow network: the server does not read, so the clients' messages wait in their sockets. The
    // server can still send.
    void setListening(bool listening);

private:
    struct Visit {
        Visit(Player& player, int socket, SSL_CTX& tls, std::string name)
            : player(player), line(socket, tls), name(std::move(name)) {}

        Player& player;
        Line line;
        std::string name;
    };

    void run();
    void welcome();
    void attend(Visit& visit, bool readable);
    void heed(Visit& visit, const Element& stanza);
    Rule findRule(const Element& stanza);
    Script scriptForGibberish(const Player& player);
    std::vector<std::packaged_task<void()>> takeTasks();
    void log(const Visit& visit, std::string_view what) const;
    Player& next(std::string_view what, const std::function<bool(const Player&)>& wanted);

    const Options options_;
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> tls_;
    Exchange exchange_;
    std::uint16_t port_;

    // Protected by the mutex of `thread_sync_`.
    std::vector<std::unique_ptr<Player>> players_;
    Script on_connect_;
    std::map<std::string, Rule, std::less<>> rules_;
    Rule on_other_requests_;
    Script on_gibberish_;
    std::vector<std::packaged_task<void()>> tasks_;

    // Used only on the server's thread.
    int door_ = -1;
    bool door_open_ = true;
    bool listening_ = true;
    bool stopping_ = false;
    std::list<Visit> visits_;
    std::thread thread_;
};

}  // namespace practice
