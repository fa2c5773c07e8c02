#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "talk/jid.h"

// A paid purchase whose receipt must still be sent to the server.
struct PendingReceipt {
    std::string buyer;  // bare JID of the account that paid, or "" if any account may send the receipt
    std::string product_id;
    std::string purchase_json;
    std::string signature;
};

// Stores the purchases of all accounts in the database "PurchaseDb". If purchases or their new owners cannot be
// written, for example because the disk is full, they stay in memory until a later attempt succeeds. May be used on any
// thread. The tables are:
//
// - "Purchases": all purchases; they are never deleted
// - "OpenReceipts": the receipts that must still be sent to the server
// - "Received": the receipts that the server has accepted
// - "Heirs": the account that has taken over the purchases of a guest
// - "Orders": the products that a player has ordered. SaveNewPurchaseOwner() deletes the orders of the guest.
// - "LatestOrders": the account that has last ordered a product, until the server accepts the purchase. This account is
//   the buyer if the store does not return the buyer.
class PurchaseDatabase {
public:
    // `purchase.buyer` may be any text. If it is not the JID of a player, the account that has ordered the product on
    // this device is saved instead.
    void SavePurchase(PendingReceipt purchase);
    void RetryFailedWrites();                       // Tries again to write the entries that could not be written.
    std::vector<PendingReceipt> PendingReceipts();  // in the order in which they were saved

    // Saves which account takes over the purchases of a guest. `guest` is a user name, `new_owner` is a bare JID. A
    // later call for the same guest replaces the account.
    void SaveNewPurchaseOwner(const std::string& guest, const std::string& new_owner);
    // Saves that a player orders a product. Call this before the order is passed to the store. `player` is empty if
    // nobody is logged in.
    void SaveOrder(const buzz::Jid& player, const std::string& product_id);
    // Returns the bare JID of the account that has taken over the guest's purchase of this product. Returns "" if there
    // is no such account, or if the guest has ordered the product since the takeover.
    std::string FindNewPurchaseOwner(const std::string& guest, const std::string& product_id);

    // `accepted` is false if the server has finally rejected the receipt.
    void RemoveReceipt(const std::string& purchase_json, bool accepted);

private:
    // Lock `mutex_` before you call these functions.
    void initDataStore() const;  // Repairs a damaged database and creates the missing tables.
    void insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const;
    void CreateTablesAndWriteUnsavedEntries();
    // Returns the bare JID of the account that has ordered this purchase on this device, or "" if it is unknown.
    std::string FindBuyer(const PendingReceipt& purchase) const;
    bool IsAllWritten() const { return unsaved_receipts_.empty() && unsaved_purchase_owners_.empty(); }

    std::mutex mutex_;
    std::vector<PendingReceipt> unsaved_receipts_;
    std::map<std::string, std::string> unsaved_purchase_owners_;  // key: the guest
};
