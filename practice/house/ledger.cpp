/*
 * Moves coins between accounts, pots and the house, and records each move as an entry with a
 * positive amount, a giver and a receiver. Stakes and payouts are cut down to what the giver has,
 * while the house has no balance and so no limit.
 */
#include "practice/house/ledger.h"

#include <algorithm>

namespace practice {
namespace {

const std::string house = "house";

// Coins reach an account only through here, which keeps `most_coins` at the highest balance so
// far.
void credit(Account& account, std::int64_t coins) {
    account.coins += coins;
    account.most_coins = std::max(account.most_coins, account.coins);
}

}  // namespace

void Ledger::grant(Account& account, std::int64_t coins, std::string_view reason) {
    credit(account, coins);
    write(house, account.id, coins, reason);
}

// Records only the difference. Going from 500 to 800 is a grant of 300, and going from 800 to 500
// is an entry of 300 from the account to the house.
void Ledger::setBalance(Account& account, std::int64_t coins, std::string_view reason) {
    if (coins >= account.coins) return grant(account, coins - account.coins, reason);
    write(account.id, house, account.coins - coins, reason);
    account.coins = coins;
}

std::int64_t Ledger::stake(Account& account, Pot& pot, std::int64_t coins, std::string_view reason) {
    // With 60 coins, a stake of 100 becomes 60. Callers must go on with the returned amount, not
    // with the one they asked for.
    coins = std::min(coins, account.coins);
    account.coins -= coins;
    pot.coins += coins;
    write(account.id, pot.table, coins, reason);
    return coins;
}

void Ledger::endow(Pot& pot, std::int64_t coins, std::string_view reason) {
    pot.coins += coins;
    write(house, pot.table, coins, reason);
}

void Ledger::payOut(Pot& pot, Account& account, std::int64_t coins, std::string_view reason) {
    coins = std::min(coins, pot.coins);
    pot.coins -= coins;
    credit(account, coins);
    write(pot.table, account.id, coins, reason);
}

void Ledger::write(const std::string& from, const std::string& to, std::int64_t coins, std::string_view reason) {
    // A move of nothing, such as a stake from an empty account, leaves no entry.
    if (coins != 0) entries_.push_back({agenda_.now() / 1000.0, from, to, coins, std::string(reason)});
}

}  // namespace practice
