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

class Player;
class Server;
class Works;

// The whole game as the practice server plays it: accounts, tables, robots, the shop and the pages. Its clock stands
// still until it is moved, and its chance comes from a seed.
//
//     practice::Game game({.start_time = engine::currentTime()});
//     for (const auto& value : game.deployment()) quobi::deployment().set(value.section, value.name, value.value);
//     ... the client logs in and joins a table ...
//     game.advance(5);  // the robots have sat down and the game has begun
//     game.settle();    // the client has read it; the next frame shows it
//
// Any thread may call it; the work is done on the server's thread before the call returns. `who` is a user name or a
// bare JID, and empty for the person who came last; if there is nobody like that the call throws. A `topic` is a
// namespace or its end: "yarvel:iq:jointable" or "jointable"; chat is "message".
class Game {
public:
    explicit Game(GameOptions options = {});  // with a server of its own
    // The server must outlive the game. Its rules for single topics go before the game's.
    explicit Game(Server& server, GameOptions options = {});
    ~Game();

    Server& server();
    std::vector<DeploymentValue> deployment() const;   // what leads a client here and nowhere else
    std::string address(std::string_view path) const;  // of a page or file: "/help"

    // --- Time, in seconds since 1970. When an advance returns, all that was due is on its way.

    double now() const;
    void advance(double seconds);
    void advanceTo(double time);  // never backwards
    // Waits until the clients have read all that was sent and the server has answered all that they have asked. The
    // main thread of a client need not run for it.
    void settle();

    // --- What was said, oldest first

    std::vector<Element> heard(std::string_view topic) const;      // whole stanzas: heard("bid").back()["query"]["bid"]
    std::vector<Element> told(std::string_view topic = {}) const;  // the `query` of each push; of all, without a topic
    // Drops all records, the ledger's and the seats' too, which would fill the memory in a long run.
    void forget();

    // --- The next request about the topic, and only that one, does not reach the game

    void overrule(std::string_view topic, std::function<void(Player&, const Element& request)> rule);
    void answerOnce(std::string_view topic, std::string fields);  // the content of the reply's `query`
    void refuseOnce(std::string_view topic, std::string error);

    // --- Rudeness at random. What is overruled is spared.

    void setMood(const Mood& mood);
    std::vector<RudeDeed> rudeDeeds() const;
    int postponed() const;  // requests that are still to be answered, and words that are on their way
    // What each sender says, the game server and every table, comes later by a time of its own, of at most so many
    // seconds: XMPP keeps the order only for each of them.
    void setDelays(double longest, std::uint64_t seed = 1);
    // Of each file and page come so many bytes a second, by the game's clock; 0 for all at once. A phone on the road
    // has 10,000 to 50,000.
    void setPace(int bytes_per_second);
    // Of a file that is asked for the first time comes only half from now on.
    void cutShort();
    std::vector<Download> downloads() const;

    // --- People. A change is pushed to the client at once.

    int online() const;
    Person person(std::string_view who = {}) const;
    void setCoins(std::int64_t coins, std::string_view who = {});
    void setEnergy(int energy, std::string_view who = {});
    // With unlimited energy a person may always play, however little setEnergy has given them.
    void setUnlimitedEnergy(bool unlimited, std::string_view who = {});
    void setPowerUps(std::string_view kind, int count, std::string_view who = {});
    void setExperience(int xp, std::string_view who = {});  // level 2 begins at 100, 3 at 300, 4 at 600
    void setFaces(std::string_view picture);                // on the cards of all robots
    std::vector<LedgerEntry> ledger() const;
    std::vector<SeatEntry> seatings() const;

    // --- Tables

    void shape(const Shape& shape);  // of the games that begin from now on
    std::optional<OpenQuestion> question(std::string_view who = {}) const;

    // --- Things that are hard to meet

    void send(Surprise surprise, std::string_view who = {});
    // A push with this content in its `query`: from the person's table if there is one, else from the game.
    void push(std::string_view space, std::string_view fields, std::string_view who = {});
    void cutLine(std::string_view who = {});  // to keep it cut, close the server's door first

private:
    std::unique_ptr<Works> works_;
};

}  // namespace practice
