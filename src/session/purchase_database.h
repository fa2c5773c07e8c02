#pragma once

#include <map>
#include <mutex>
#include <optional>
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
// - "OpenReceipts": the receipts that the server has not accepted. The signature is NULL if the server has finally
//   rejected the receipt. Such a receipt is sent only if the store reports the purchase again.
// - "Received": the receipts that the server has accepted
// - "Heirs": the account that has taken over the purchases of a guest
// - "Orders": the products that a player has ordered. SaveNewPurchaseOwner() deletes the orders of the guest.
// - "LatestOrders": the account that has last ordered a product, until the server accepts the purchase. Failed orders
//   do not count. This account is the buyer if the store does not return the buyer.
class PurchaseDatabase {
public:
    // `purchase.buyer` may be any text. If it is not the JID of a player, the buyer is the one that was saved when the
    // store reported this purchase before. If there is none, it is the account that has last ordered the product on
    // this device, or "" if the order is unknown.
    void SavePurchase(PendingReceipt purchase);
    void RetryFailedWrites();                       // Tries again to write the entries that could not be written.
    std::vector<PendingReceipt> PendingReceipts();  // in the order in which they were saved

    // Saves which account takes over the purchases of a guest. `guest` is a user name, `new_owner` is a bare JID. A
    // later call for the same guest replaces the account.
    void SaveNewPurchaseOwner(const std::string& guest, const std::string& new_owner);
    // Saves that a player orders a product. Call this before the order is passed to the store. `player` is empty if
    // nobody is logged in.
    void SaveOrder(const buzz::Jid& player, const std::string& product_id);
    // Call this if the last order has failed. The account that had ordered the product before then counts as its buyer
    // again. It may have paid for the product, because the store refuses to sell a product again until the earlier
    // purchase has been consumed.
    void RestorePreviousBuyer();
    // Returns the bare JID of the account that has taken over the guest's purchase of this product. Returns "" if there
    // is no such account, or if the guest has ordered the product since the takeover.
    std::string FindNewPurchaseOwner(const std::string& guest, const std::string& product_id);

    // Removes a receipt from the pending ones. `accepted` is false if the server has finally rejected it.
    void RemoveReceipt(const std::string& purchase_json, bool accepted);

private:
    // Lock `mutex_` before you call these functions.
    void initDataStore() const;  // Repairs a damaged database and creates the missing tables.
    void insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const;
    void CreateTablesAndWriteUnsavedEntries();
    static void SaveLatestOrder(const std::string& product_id, const std::string& buyer);
    // Returns the bare JID of the account that has ordered this purchase on this device, or "" if it is unknown.
    std::string FindBuyer(const PendingReceipt& purchase) const;
    bool IsAllWritten() const { return unsaved_receipts_.empty() && unsaved_purchase_owners_.empty(); }

    struct Order {
        std::string product_id;
        std::string buyer;
    };

    std::mutex mutex_;
    std::optional<Order> replaced_order_;  // contains the buyer that RestorePreviousBuyer() restores, or ""
    std::vector<PendingReceipt> unsaved_receipts_;
    std::map<std::string, std::string> unsaved_purchase_owners_;  // key: the guest
};
