#pragma once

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
// until the server has answered. Main thread only.
class PurchaseStore {
public:
    // Makes the tables that are missing.
    void initDataStore() const;

    void insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const;

    void KeepReceipt(const OpenReceipt& receipt) const;
    void RemoveReceipt(const std::string& purchase_json) const;
    std::vector<OpenReceipt> OpenReceipts() const;  // oldest first
};
