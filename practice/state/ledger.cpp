/*
 * Moves coins between accounts, pots and the house, and records each transfer. Each operation
 * changes the balances and adds the entry together, so coins changed elsewhere would be missing
 * from the record.
 */
#include "practice/state/ledger.h"

#include <algorithm>

namespace practice {
namespace {

const std::string server_account = "house";

void credit(Account& account, std::int64_t coins) {
    account.coins += coins;
    account.highest_balance = std::max(account.highest_balance, account.coins);
}

}  // namespace

void Ledger::grant(Account& account, std::int64_t coins, std::string_view reason) {
    credit(account, coins);
    addEntry(server_account, account.id, coins, reason);
}

void Ledger::setBalance(Account& account, std::int64_t coins, std::string_view reason) {
    // A raise is booked as a grant from the house, a cut as a payment to it: going from 700 to 500
    // records 200. A cut leaves the highest balance alone.
    if (coins >= account.coins) return grant(account, coins - account.coins, reason);
    addEntry(account.id, server_account, account.coins - coins, reason);
    account.coins = coins;
}

std::int64_t Ledger::payIntoPot(Account& account, Pot& pot, std::int64_t coins, std::string_view reason) {
    // An account cannot go below 0 here: if 50 are asked and 30 are there, 30 are paid. Use the
    // returned amount, not the requested one.
    coins = std::min(coins, account.coins);
    account.coins -= coins;
    pot.coins += coins;
    addEntry(account.id, pot.table, coins, reason);
    return coins;
}

void Ledger::addToPot(Pot& pot, std::int64_t coins, std::string_view reason) {
    pot.coins += coins;
    addEntry(server_account, pot.table, coins, reason);
}

void Ledger::payFromPot(Pot& pot, Account& account, std::int64_t coins, std::string_view reason) {
    coins = std::min(coins, pot.coins);
    pot.coins -= coins;
    credit(account, coins);
    addEntry(pot.table, account.id, coins, reason);
}

void Ledger::addEntry(const std::string& from, const std::string& to, std::int64_t coins, std::string_view reason) {
    if (coins != 0) entries_.push_back({scheduler_.now() / 1000.0, from, to, coins, std::string(reason)});
}

}  // namespace practice
