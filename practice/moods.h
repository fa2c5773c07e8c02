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

// Stands before the desks and tables, and lets a request through at once, late, or not at all. What one person asks of
// one address is always done in order.
class Moods {
public:
    Moods(House& house, Hall& hall, std::function<void(const Request&)> answer);

    void set(const Mood& mood);
    void hear(Player& line, const Request& request);

    int postponed() const { return postponed_; }  // requests that are still to be answered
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
    std::map<std::pair<std::string, std::string>, Millis> busy_until_;  // by person and address
    int postponed_ = 0;
};

}  // namespace practice
