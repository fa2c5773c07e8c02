#pragma once

#include <string>

#include "practice/tables/pot_table.h"

namespace practice {

// A table for players who know its code. The first player owns the party, and can rename it, postpone the start, or
// start the game.
class PartyTable : public PotTable {
public:
    PartyTable(House& house, std::string code);

    std::string code() const override { return code_; }
    void hear(Seat& seat, const Request& request) override;

    // Adds robots to the new party, with `host` as its owner. If `has_started` is true, the party is in the middle of a
    // game, which continues when the first person joins.
    void furnish(Account& host, bool playing);

private:
    int mostPlayers() const override { return 8; }
    std::int64_t ticketPrice() const override { return 0; }  // The client's button says "FREE".
    void onSittingDown(Seat& seat) override;
    void gather() override {}
    void reopen() override;
    Xml describeLeaving(const Seat& seat) override;
    void describeMode(Xml& info, const Seat& viewer) override;

    void openRoom();
    void countDown(Millis time);
    void extend();
    void rename(const Request& request);
    void start(const Request& request);

    const std::string code_;
    std::string name_;
    const Account* owner_ = nullptr;
};

}  // namespace practice
