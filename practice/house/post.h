#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "practice/house/account.h"
#include "practice/house/agenda.h"
#include "practice/house/chance.h"
#include "practice/house/xml.h"

namespace practice {

class Player;

// Finds the current connection of a person, and sends messages over it. Messages to robots and to people who are
// offline are dropped.
class Post {
public:
    explicit Post(Agenda& agenda) : agenda_(agenda) {}

    // Sets the person's connection, and closes the earlier one. Returns false if the person already uses this
    // connection.
    bool connect(const Account& person, Player& line);
    bool isOnline(const Account& account) const { return lineOf(account) != nullptr; }
    void cut(const Account& person);
    // Ends the stream as if the person had logged in on another device.
    void oust(const Account& person);
    std::vector<Player*> lines() const;

    void push(const Account& to, const Xml& query, std::string_view from = game_domain);
    void chat(const Account& to, std::string_view from, std::string_view text);
    const std::vector<std::string>& pushed() const { return pushed_; }
    // Deletes the record of pushes, and the stanzas that open connections have received.
    void forget();

    // Gives each sender a random delay of up to `max_delay`. The messages of one sender keep their order.
    void setDelays(Millis longest, std::uint64_t seed);
    void carry(std::string_view sender, std::function<void()> words);
    int onTheWay() const { return on_the_way_; }

private:
    struct Road {
        Millis delay = 0;
        Millis busy_until = 0;
    };

    Player* lineOf(const Account& account) const;

    Agenda& agenda_;
    std::map<std::string, Player*> lines_;            // Server owns the connections.
    std::map<std::string, Road, std::less<>> roads_;  // by sender; empty until delays are set
    Millis longest_delay_ = 0;
    Chance chance_{0};
    int on_the_way_ = 0;
    std::vector<std::string> pushed_;
};

}  // namespace practice
