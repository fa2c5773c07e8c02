#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "practice/game_records.h"
#include "practice/house/house.h"
#include "practice/house/request.h"
#include "practice/tables/hall.h"

namespace practice {

// Receives each request before its handler does, and injects faults at random. For example, it delays or refuses the
// request, or closes the person's table. The requests of one person to one recipient always keep their order.
class Moods {
public:
    Moods(House& house, Hall& hall, std::function<void(const Request&)> answer);

    void set(const Mood& mood);
    void hear(Player& line, const Request& request);

    int postponed() const { return postponed_; }
    const std::vector<RudeDeed>& deeds() const { return deeds_; }
    void forget() { deeds_.clear(); }

private:
    bool isRudeNow();
    std::vector<Rudeness> kindsFor(const Request& request) const;
    bool fits(Rudeness kind, const Request& request) const;
    void treat(Rudeness kind, Player& line, const Request& request);
    void surprise(Rudeness kind, Account& person);
    void answerInTurn(Player& line, const Request& request, Millis delay = 0);
    void refuse(const Request& request);
    void grantWithoutTable(const Request& request);
    void loseTableOf(const Account& person);

    House& house_;
    Hall& hall_;
    const std::function<void(const Request&)> answer_;
    Mood mood_;
    Chance chance_{0};
    std::vector<RudeDeed> deeds_;
    std::map<std::pair<std::string, std::string>, Millis> busy_until_;  // by person and recipient
    int postponed_ = 0;
};

}  // namespace practice
