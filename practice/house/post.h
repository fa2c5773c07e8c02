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

// Which person is at which connection, and the way to them. What is sent to a robot or to somebody away is lost.
class Post {
public:
    explicit Post(Agenda& agenda) : agenda_(agenda) {}

    // False when it was the person's line already. An earlier one that still stands is ended.
    bool connect(const Account& person, Player& line);
    bool isOnline(const Account& account) const { return lineOf(account) != nullptr; }
    void cut(const Account& person);
    void oust(const Account& person);  // as a login from elsewhere does
    std::vector<Player*> lines() const;

    void push(const Account& to, const Xml& query, std::string_view from = game_domain);
    void chat(const Account& to, std::string_view from, std::string_view text);
    const std::vector<std::string>& pushed() const { return pushed_; }
    void forget();  // what was pushed, and what was said on the lines that stand

    // What each sender says takes a time of its own, at most this long, and keeps its order.
    void setDelays(Millis longest, std::uint64_t seed);
    void carry(std::string_view sender, std::function<void()> words);
    int onTheWay() const { return on_the_way_; }  // words

private:
    struct Road {
        Millis delay = 0;
        Millis busy_until = 0;
    };

    Player* lineOf(const Account& account) const;

    Agenda& agenda_;
    std::map<std::string, Player*> lines_;            // the server keeps every Player to its own end
    std::map<std::string, Road, std::less<>> roads_;  // by sender, once there have been delays
    Millis longest_delay_ = 0;
    Chance chance_{0};
    int on_the_way_ = 0;
    std::vector<std::string> pushed_;
};

}  // namespace practice
