#pragma once

#include <string>

#include "practice/tables/table.h"

namespace practice {

// A game for one person, for which the client shows no countdown. It begins with questions that the person did not
// answer correctly in earlier games. The client itself shows the right answer and continues with the next question.
class RelearningTable : public Table {
public:
    RelearningTable(ServerState& state, const Account& person);

private:
    void onPlayerJoined(Seat& seat) override;
    void onPlayerRejoined(Seat& seat) override;
    void onPlayerLeft(Seat& seat, LeaveMode mode) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    // There is no second chance, because the client has already shown the right answer.
    void onSecondChanceUsed(Seat&) override {}
    void addGameTypeDetails(Xml& table_info, const Seat& viewer) override;
    Xml makeGameResultMessage(Seat& seat) override;

    void startGame(Seat& seat);
    void sendQuestionList(const Seat& seat);
    void finishGame(Seat& seat);
    bool hasAnsweredAllQuestions(const Seat& seat) const { return seat.answers.size() == rounds_.size(); }
};

}  // namespace practice
