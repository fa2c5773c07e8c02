#pragma once

#include "practice/tables/pot_table.h"

namespace practice {

// Anybody may sit down. Robots come one by one, and give their seat to a person who comes before the start.
class PublicTable : public PotTable {
public:
    explicit PublicTable(House& house) : PotTable(house, "public") {}

    int energyCost() const override { return public_game_energy; }
    bool seeksPeople();

private:
    int mostPlayers() const override { return 5; }
    void onSittingDown(Seat& seat) override;
    void gather() override;
    void onFinished() override;
    void reopen() override;
    std::vector<Seat*> robots();
};

}  // namespace practice
