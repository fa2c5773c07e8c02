#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/frame_observer.h"
#include "practice/game_records.h"
#include "screens/screen_world.h"

// Checks that all open dialogs, panels and pages belong to the current account and table, and that no account is
// changed without asking its player. Each function returns a description of the error, or an empty text.
class OwnershipChecker {
public:
    OwnershipChecker(ScreenWorld& world, const FrameObserver& observer) : world_(world), observer_(observer) {}

    // Allows the deletion of the current account, which the player has requested outside the game's screens.
    void allowDeletion() { accountWithAllowedDeletion_ = world_.gameServer().playerInfo().id; }

    // Allows a notice about the deletion of the current account. The server keeps the account, but has told the player
    // that it will be deleted.
    void expectDeletionNotice() { accountWithWrongNotice_ = world_.gameServer().playerInfo().id; }

    // Expects the server to credit a purchase that this player has paid for.
    void expectPurchase(const std::string& buyer) { uncreditedBuyers_.push_back(buyer); }

    // Call these regularly. They report each error only once.
    std::string checkAccounts(const practice::PlayerInfo& player);
    std::string checkCredit(const practice::LedgerEntry& entry);

    std::string findForeignItem() const;
    std::string findDuplicateName() const;
    std::string findMissingPurchase() const;

private:
    std::string findForeignItem(const std::string& shown) const;

    ScreenWorld& world_;
    const FrameObserver& observer_;
    practice::PlayerInfo player_;
    std::map<std::string, practice::PlayerInfo> accounts_;  // all accounts that were used so far, by ID
    std::string accountWithAllowedDeletion_;
    std::string accountWithWrongNotice_;         // The server has wrongly announced its deletion.
    std::vector<std::string> uncreditedBuyers_;  // the buyer of each purchase that is not credited yet
};
