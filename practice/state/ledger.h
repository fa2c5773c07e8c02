#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "practice/game_records.h"
#include "practice/state/account.h"

namespace practice {

// The coins in the pot of a table.
struct Pot {
    std::string table;
    std::int64_t coins = 0;
};

// Makes and records all transfers of coins. Accounts and pots cannot pay more than they have, but the server can.
class Ledger {
public:
    explicit Ledger(const Scheduler& scheduler) : scheduler_(scheduler) {}

    void grant(Account& account, std::int64_t coins, std::string_view reason);  // paid by the server
    void setBalance(Account& account, std::int64_t coins, std::string_view reason);
    // Returns the amount that was paid. It is less than `coins` if the account has too few.
    std::int64_t payIntoPot(Account& account, Pot& pot, std::int64_t coins, std::string_view reason);
    void addToPot(Pot& pot, std::int64_t coins, std::string_view reason);  // paid by the server
    void payFromPot(Pot& pot, Account& account, std::int64_t coins, std::string_view reason);

    const std::vector<LedgerEntry>& entries() const { return entries_; }
    void clearEntries() { entries_.clear(); }

private:
    void addEntry(const std::string& from, const std::string& to, std::int64_t coins, std::string_view reason);

    const Scheduler& scheduler_;
    std::vector<LedgerEntry> entries_;
};

}  // namespace practice
