#pragma once

#include <string>

#include "practice/tables/table.h"

namespace practice {

// A game for one person, without a time limit. It begins with questions that the person did not answer correctly in
// earlier games. The client itself shows the right answer and continues with the next question.
class RelearningTable : public Table {
public:
    RelearningTable(House& house, const Account& person);

private:
    void onSeated(Seat& seat) override;
    void onRejoined(Seat& seat) override;
    void onLeft(Seat& seat, Leaving how) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    // There is no second chance, because the client has already shown the right answer.
    void onSecondChance(Seat&) override {}
    void describeMode(Xml& info, const Seat& viewer) override;
    Xml resultsFor(Seat& seat) override;

    void begin(Seat& seat);
    void sendList(const Seat& seat);
    void finish(Seat& seat);
    bool isComplete(const Seat& seat) const { return seat.answers.size() == rounds_.size(); }
};

}  // namespace practice
