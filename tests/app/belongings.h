#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/onlooker.h"
#include "practice/game_records.h"
#include "screens/screen_world.h"

// Judges whether all that is open belongs to the account and the table that are there, and what happens to the accounts
// that have played here. Each function says what is wrong, or nothing.
class Belongings {
public:
    Belongings(ScreenWorld& world, const Onlooker& onlooker) : world_(world), onlooker_(onlooker) {}

    // The player asks for the deletion of the account, but not on this screen.
    void allowDeletion() { deletionAllowed_ = world_.house().person().id; }

    // The server keeps the account after all, but has told the player the opposite.
    void expectDeletionNotice() { misinformed_ = world_.house().person().id; }

    // The store has taken this player's money.
    void expectPurchase(const std::string& buyer) { owedTo_.push_back(buyer); }

    // At every glance. They tell of it once.
    std::string readAccounts(const practice::Person& player);
    std::string readGain(const practice::LedgerEntry& entry);

    std::string findStray() const;
    std::string findSharedName() const;
    std::string findDebt() const;

private:
    std::string findStray(const std::string& shown) const;

    ScreenWorld& world_;
    const Onlooker& onlooker_;
    practice::Person player_;
    std::map<std::string, practice::Person> accounts_;  // by id: all that have played here
    std::string deletionAllowed_;                       // to this one
    std::string misinformed_;                           // about the deletion, by the server
    std::vector<std::string> owedTo_;                   // the buyer of each purchase that has not been credited
};
