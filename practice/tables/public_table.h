#pragma once

#include "practice/tables/pot_table.h"

namespace practice {

// A table that anybody can join. Robots join one after the other. If a person joins a full table before the game
// starts, a robot gives up its seat.
class PublicTable : public PotTable {
public:
    explicit PublicTable(ServerState& state) : PotTable(state, "public") {}

    int energyCost() const override { return public_game_energy_cost; }
    bool isWaitingForPlayers();

private:
    int maxPlayers() const override { return 5; }
    void onPlayerJoining(Seat& seat) override;
    void onWaitingPlayersChanged() override;
    void onGameFinished() override;
    void prepareNextGame() override;
    std::vector<Seat*> seatsOfRobots();
};

}  // namespace practice
