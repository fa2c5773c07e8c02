#pragma once

#include <set>
#include <string>

#include "practice/house/catalogue.h"
#include "practice/tables/table.h"

namespace practice {

// Ten questions at a fixed pace against a field of robots; the house pays the first three. The clients get all
// questions at once and show them by their own clocks, so answers count that come early or late.
class TournamentTable : public Table {
public:
    TournamentTable(House& house, const Tournament& tournament);

    const Tournament& tournament() const { return tournament_; }
    void furnish();  // with the field of robots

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
    std::set<std::string> without_list_;  // a rejoin wipes the client's questions
};

}  // namespace practice
