#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "practice/game_records.h"
#include "practice/house/account.h"

namespace practice {

// The coins that lie on a table.
struct Pot {
    std::string table;
    std::int64_t coins = 0;
};

// The only place where coins move. Nobody gives more than is there, except the house.
class Ledger {
public:
    explicit Ledger(const Agenda& agenda) : agenda_(agenda) {}

    void grant(Account& account, std::int64_t coins, std::string_view reason);  // from the house
    void setBalance(Account& account, std::int64_t coins, std::string_view reason);
    // Returns what the account could afford.
    std::int64_t stake(Account& account, Pot& pot, std::int64_t coins, std::string_view reason);
    void endow(Pot& pot, std::int64_t coins, std::string_view reason);  // by the house
    void payOut(Pot& pot, Account& account, std::int64_t coins, std::string_view reason);

    const std::vector<LedgerEntry>& entries() const { return entries_; }
    void forget() { entries_.clear(); }

private:
    void write(const std::string& from, const std::string& to, std::int64_t coins, std::string_view reason);

    const Agenda& agenda_;
    std::vector<LedgerEntry> entries_;
};

}  // namespace practice
