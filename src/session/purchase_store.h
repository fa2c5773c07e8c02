#pragma once

#include <mutex>
#include <string>
#include <vector>

// A purchase that is paid for, until the server has judged its receipt.
struct OpenReceipt {
    std::string buyer;  // the address of the account, without a resource; "" when nobody was logged in
    std::string product_id;
    std::string purchase_json;
    std::string signature;
};

// What the player has bought, in the database "PurchaseDb": the table "Purchases" for ever, the table "OpenReceipts"
// until the server has answered, and in "AcceptedReceipts" the last purchase of each product. What the disk has no room
// for waits in memory. For every thread.
class PurchaseStore {
public:
    void KeepPurchase(OpenReceipt purchase);
    void WriteDown();                         // tries again what has found no room
    std::vector<OpenReceipt> OpenReceipts();  // oldest first
    // What this user has bought belongs to the other address now.
    void PassOn(const std::string& user, const std::string& heir);

    // When the server has refused or accepted one.
    void RemoveReceipt(const std::string& purchase_json);
    void AcceptReceipt(const OpenReceipt& receipt);
    std::vector<OpenReceipt> AcceptedReceipts();

private:
    // All with the lock held.
    void initDataStore() const;  // makes the tables that are missing
    void insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const;
    void Prepare();  // makes the tables, and writes what waits

    std::mutex mutex_;
    std::vector<OpenReceipt> waiting_;  // for room
};
