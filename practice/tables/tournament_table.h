#pragma once

#include <set>
#include <string>

#include "practice/house/catalogue.h"
#include "practice/tables/table.h"

namespace practice {

// A game with ten questions at fixed times, against nine robots. The server pays prizes to the first three players. The
// clients receive all questions at the start and show them by their own clocks, so the server also accepts answers that
// arrive early or late.
class TournamentTable : public Table {
public:
    TournamentTable(House& house, const Tournament& tournament);

    const Tournament& tournament() const { return tournament_; }
    void furnish();

private:
    void onSeated(Seat& seat) override;
    void onSittingDown(Seat& seat) override;
    void onRejoined(Seat& seat) override;
    void onLeft(Seat& seat, Leaving how) override;
    void onAnswer(Seat& seat, const Round& round, const std::string& text) override;
    void describeMode(Xml& info, const Seat& viewer) override;
    Xml resultsFor(Seat& seat) override;

    void begin();
    void ask(std::size_t index);
    void reveal();
    Xml describeStanding(const Seat& seat);
    Xml describeLeaders();
    void finish();
    std::vector<Seat*> ranked();
    int placeOf(const Seat& seat);

    const Tournament& tournament_;
    // The ids of players who have rejoined. Their clients have lost the list of questions, so each question is sent to
    // them separately.
    std::set<std::string> without_list_;
};

}  // namespace practice
