#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "practice/element.h"
#include "practice/game_records.h"

namespace practice {

class ClientConnection;
class Server;
class GameBackend;

// The complete game server: accounts, tables, robots, the shop and the web pages. The clock moves only when
// advanceClock() or advanceClockTo() is called. Seeds determine all random decisions.
//
//     practice::GameServer game({.unix_start_time = engine::unixTime()});
//     for (const auto& [section, name, value] : game.deployment()) quobi::deploymentConfig().set(section, name, value);
//     ... the client logs in and joins a table ...
//     game.advanceClock(5);  // the robots sit down and the game begins
//     game.waitUntilIdle();  // the client has read all messages
//
// Any thread may call these functions. `user` is a user name or a bare JID. An empty `user` means the person who logged
// in last. The functions throw if there is no such person. A `topic` is an XML namespace or its last part:
// "yarvel:iq:jointable" or "jointable". The topic of chat messages is "message".
class GameServer {
public:
    explicit GameServer(GameOptions options = {});  // Creates its own server.
    // Uses an existing server, which must outlive this object. If `server` has its own handler for a topic, this object
    // does not receive the requests with that topic.
    explicit GameServer(Server& server, GameOptions options = {});
    ~GameServer();

    Server& server();
    // Returns the settings with which a client connects to this server.
    std::vector<DeploymentValue> deployment() const;
    // Returns the URL of a page or file, such as "/help".
    std::string url(std::string_view path) const;

    // --- The clock, and waiting for the clients. Times are in seconds. Points in time are counted from 1970.
    //
    // When advanceClock() or advanceClockTo() returns, all tasks that were due have run, and their messages are being
    // sent.

    double now() const;
    void advanceClock(double seconds);
    void advanceClockTo(double time);  // An earlier time has no effect.
    // Waits until the clients have read all messages and send no more requests. A test can call this on the client's
    // main thread, because the client reads messages on another thread. A handler must not call this.
    void waitUntilIdle();

    // --- The recorded messages, the oldest first

    // Returns the requests and chat messages of the clients. Example: receivedStanzas("bid").back()["query"]["bid"]
    std::vector<Element> receivedStanzas(std::string_view topic) const;
    // Returns the `query` elements that the server has pushed to clients. An empty topic means all topics.
    std::vector<Element> sentPushes(std::string_view topic = {}) const;
    // Deletes the records of messages, downloads, faults, transfers of coins, and seat events. In a long run these
    // records would fill the memory.
    void clearHistory();

    // --- Intercepting only the next request with the given topic

    void interceptOnce(std::string_view topic, std::function<void(ClientConnection&, const Element& request)> handler);
    // `fields_xml` is the content of the reply's `query`.
    void answerOnce(std::string_view topic, std::string fields_xml);
    void refuseOnce(std::string_view topic, std::string error_message);

    // --- Faults, delays and downloads. Requests that interceptOnce() handles get no injected faults.

    void setFaultMode(const FaultMode& mode);
    std::vector<InjectedFault> injectedFaults() const;
    // Returns the number of requests and messages that wait because of Fault::DelayRequest or setMessageDelays().
    int pendingMessageCount() const;
    // Delays the messages to the clients. The game server and each table get a random delay of up to `max_seconds`, so
    // that messages of different senders can overtake each other. Messages of the same sender keep their order, as in
    // XMPP.
    void setMessageDelays(double max_seconds, std::uint64_t seed = 1);
    // Limits the speed at which each file and page is sent, measured by the clock that advanceClock() moves. 0 means no
    // limit. A phone on a slow mobile network reaches 10,000 to 50,000 bytes per second.
    void setDownloadSpeed(int bytes_per_second);
    // From now on, sends only half of a file if downloads() does not contain its path yet.
    void truncateFirstDownloads();
    std::vector<Download> downloads() const;

    // Handles a login as usual: accepts it, unless its Google token has expired. A test that sets its own login handler
    // can call this for the logins that it does not want to handle itself.
    void handleLogin(ClientConnection& connection);

    // --- People and robots. A change to a person's data is pushed to the client immediately.

    int onlinePlayerCount() const;
    PlayerInfo playerInfo(std::string_view user = {}) const;
    void setCoins(std::int64_t coins, std::string_view user = {});
    void setEnergy(int energy, std::string_view user = {});
    // With unlimited energy, a person can play even if setEnergy() has set the energy to 0.
    void setUnlimitedEnergy(bool unlimited, std::string_view user = {});
    void setPowerUps(std::string_view kind, int count, std::string_view user = {});
    void setExperience(int xp, std::string_view user = {});  // Level 2 begins at 100 points, 3 at 300, 4 at 600.
    void setRobotPhotos(std::string_view picture_bytes);
    std::vector<LedgerEntry> ledger() const;
    std::vector<SeatEvent> seatEvents() const;

    // --- Tables

    void setGameplay(const GameplaySettings& settings);  // Does not change questions that a table has already chosen.
    std::optional<CurrentQuestion> currentQuestion(std::string_view user = {}) const;

    // --- Events that are rare in normal play

    void triggerEvent(ServerEvent event, std::string_view user = {});
    // Pushes a `query` with this namespace and content. The sender is the person's table, or the game server if the
    // person has no seat.
    void push(std::string_view namespace_uri, std::string_view fields_xml, std::string_view user = {});
    // Closes the person's connection. To keep the client from connecting again, call Server::refuseConnections() first.
    void disconnect(std::string_view user = {});

private:
    std::unique_ptr<GameBackend> backend_;
};

}  // namespace practice
