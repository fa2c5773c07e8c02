#pragma once

#include <set>
#include <string>

#include "practice/state/catalogue.h"
#include "practice/tables/table.h"

namespace practice {

// A game with at most ten questions, which are asked at fixed times. Nine robots take part. The server pays prizes to
// the first three players. The clients receive all questions at the start and show them by their own clocks, so the
// server also accepts answers that arrive early or late.
class TournamentTable : public Table {
public:
    TournamentTable(ServerState& state, const Tournament& tournament);

    const Tournament& tournament() const { return tournament_; }
    void addRobots();

private:
    void onPlayerJoined(Seat& seat) override;
    void onPlayerJoining(Seat& seat) override;
    void onPlayerRejoined(Seat& seat) override;
    void onPlayerLeft(Seat& seat, LeaveMode mode) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    void addGameTypeDetails(Xml& table_info, const Seat& viewer) override;
    Xml makeGameResultMessage(Seat& seat) override;

    void startGame();
    void askQuestion(std::size_t index);
    void revealAnswer();
    Xml makeRoundResultMessage(const Seat& seat);
    Xml describeLeaders();
    void finishGame();
    std::vector<Seat*> rankedSeats();
    int positionOf(const Seat& seat);

    const Tournament& tournament_;
    // The ids of players who have rejoined during the game. Their clients have lost the list of questions, so each
    // question is sent to them separately.
    std::set<std::string> players_without_question_list_;
};

}  // namespace practice
