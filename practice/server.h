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

// All but the last are signed by testRoot(); all but the second are for "localhost".
enum class Certificate { Good, WrongHost, UnknownRoot };

// The PEM file that a client has to trust.
std::string testRoot();

struct Options {
    std::uint16_t port = 0;             // 0: the system picks one
    std::string address = "127.0.0.1";  // or "::1"
    Certificate certificate = Certificate::Good;
    std::chrono::milliseconds patience = std::chrono::seconds(10);  // how long an expect waits
    std::function<void(std::string_view line)> log = {};            // called on the server's thread
};

// The game server that tests talk to, over real sockets of this machine. It takes plain and TLS clients on the
// same port, accepts every login and answers pings; all else is told by the test, as a conversation
//
//     practice::Server server;
//     client.connect("localhost", server.port());
//     auto& player = server.player();
//     player.answer(player.expect("yarvel:iq:join"), "<query xmlns='yarvel:iq:join'><seat>2</seat></query>");
//     player.expectAcknowledgement(player.push("<query xmlns='yarvel:iq:tableinfo'>...</query>"));
//
// or as rules. Rules and scripts run on the server's one thread, which ends with the server: what they capture
// must be declared before it.
class Server {
public:
    using Script = std::function<void(Player&)>;
    using Rule = std::function<void(Player&, const Element& stanza)>;

    explicit Server(Options options = {});
    ~Server();

    std::uint16_t port() const { return port_; }

    // The next that has logged in; waits for it.
    Player& player();
    // The next that has connected, for tests that play the login or its failure themselves.
    Player& caller();

    // From now on. A script or rule that does nothing leaves the matter to the test, also the login and the
    // pings ("google:relay").
    void onConnect(Script script);
    void onLogin(Script script);  // in place of Player::acceptLogin
    void on(std::string_view topic, Rule rule);
    void on(std::string_view topic, std::string payload);  // answers every such request with it
    void onOtherRequests(Rule rule);
    void onGibberish(Script script);  // what came is no XML

    // Runs the task on the server's thread, between two stanzas, and returns when it is done. What it throws arrives.
    void perform(const std::function<void()>& task);

    // While a test waits for something, this is called again and again: the place to run a client that lives
    // on the test's own thread, for a moment at a time.
    void meanwhile(std::function<void()> work) { exchange_.setMeanwhile(std::move(work)); }

    // While closed, connections are refused; those that stand are not touched.
    void closeDoor();
    void openDoor();

    // While it does not listen, what clients say waits in their lines; it still speaks. That is a slow network.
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

    // Under the exchange's lock.
    std::vector<std::unique_ptr<Player>> players_;
    Script on_connect_;
    std::map<std::string, Rule, std::less<>> rules_;
    Rule on_other_requests_;
    Script on_gibberish_;
    std::vector<std::packaged_task<void()>> tasks_;

    // The server's thread.
    int door_ = -1;
    bool door_open_ = true;
    bool listening_ = true;
    bool stopping_ = false;
    std::list<Visit> visits_;
    std::thread thread_;
};

}  // namespace practice
