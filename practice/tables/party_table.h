#pragma once

#include <string>

#include "practice/tables/pot_table.h"

namespace practice {

// A table for players who know its code or have been invited. The first player owns the party, and can rename it,
// postpone the start, or start the game. If the owner leaves, another person becomes the owner.
class PartyTable : public PotTable {
public:
    PartyTable(ServerState& state, std::string code);

    std::string code() const override { return party_code_; }
    void handleRequest(Seat& seat, const Request& request) override;

    // Adds robots to the new party, with `host` as its owner. If `has_started` is true, the party is in the middle of a
    // game, which continues when the first person joins.
    void addRobots(Account& host, bool has_started);

private:
    int maxPlayers() const override { return 8; }
    std::int64_t ticketPrice() const override { return 0; }  // The client's button says "FREE".
    void onPlayerJoining(Seat& seat) override;
    void onWaitingPlayersChanged() override {}
    void prepareNextGame() override;
    Xml makePlayerLeftMessage(const Seat& seat) override;
    void addGameTypeDetails(Xml& table_info, const Seat& viewer) override;

    void startWaitingForPlayers();
    void scheduleGameStart(Millis delay);
    void extendCountdown();
    void handleConfigRequest(const Request& request);
    void handleStartRequest(const Request& request);

    const std::string party_code_;
    std::string party_name_;
    const Account* owner_ = nullptr;
};

}  // namespace practice
