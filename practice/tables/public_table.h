#pragma once

#include "practice/tables/pot_table.h"

namespace practice {

// A table that anybody can join. Robots join one after the other. If a person joins a full table before the game
// starts, a robot gives up its seat.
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
