#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/onlooker.h"
#include "practice/game_records.h"
#include "screens/screen_world.h"

// Checks that all open dialogs, panels and pages belong to the current account and table, and that no account is
// changed without asking its player. Each function returns a description of the error, or an empty text.
class Belongings {
public:
    Belongings(ScreenWorld& world, const Onlooker& onlooker) : world_(world), onlooker_(onlooker) {}

    // Allows the deletion of the current account, which the player has requested outside the game's screens.
    void allowDeletion() { deletionAllowed_ = world_.house().person().id; }

    // Allows a notice about the deletion of the current account. The server keeps the account, but has told the player
    // that it will be deleted.
    void expectDeletionNotice() { misinformed_ = world_.house().person().id; }

    // Expects the server to credit a purchase that this player has paid for.
    void expectPurchase(const std::string& buyer) { owedTo_.push_back(buyer); }

    // Call these regularly. They report each error only once.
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
    std::map<std::string, practice::Person> accounts_;  // all accounts that were used so far, by ID
    std::string deletionAllowed_;
    std::string misinformed_;          // The server has wrongly announced its deletion.
    std::vector<std::string> owedTo_;  // the buyer of each purchase that is not credited yet
};
