#pragma once

#include <string>

#include "practice/tables/table.h"

namespace practice {

// One person goes through questions without a clock, the missed ones first. The client reveals and moves on by itself.
class RelearningTable : public Table {
public:
    RelearningTable(House& house, const Account& person);

private:
    void onSeated(Seat& seat) override;
    void onRejoined(Seat& seat) override;
    void onLeft(Seat& seat, Leaving how) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    void onSecondChance(Seat&) override {}  // the answer has been shown by then
    void describeMode(Xml& info, const Seat& viewer) override;
    Xml resultsFor(Seat& seat) override;

    void begin(Seat& seat);
    void sendList(const Seat& seat);
    void finish(Seat& seat);
    bool isComplete(const Seat& seat) const { return seat.answers.size() == rounds_.size(); }
};

}  // namespace practice
