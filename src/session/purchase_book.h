#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

// A purchase that is paid for, until the server has judged its receipt.
struct OpenReceipt {
    std::string buyer;  // the address of the account, without a resource; "" when anybody may send it
    std::string product_id;
    std::string purchase_json;
    std::string signature;
};

// What the player has bought, in the database "PurchaseDb": the table "Purchases" for ever, the table "OpenReceipts"
// until the server has answered, and the table "Received" once it has said yes. Beside them "Heirs" tells who has taken
// over from a guest, and "Orders" what each player has ordered since that. What the disk has no room for waits in
// memory. For every thread.
class PurchaseBook {
public:
    void KeepPurchase(OpenReceipt purchase);
    void WriteDown();                         // tries again what has found no room
    std::vector<OpenReceipt> OpenReceipts();  // oldest first

    // Players go by their user names. Of several heirs the latest counts.
    void KeepHeir(const std::string& guest, const std::string& heir);
    // Before the store is asked to sell it. While that waits for the money, it takes no second order of a product.
    void KeepOrder(const std::string& player, const std::string& product_id);
    // The heir, if the guest had ordered the product before there was one; else "".
    std::string HeirOf(const std::string& guest, const std::string& product_id);

    void RemoveReceipt(const std::string& purchase_json, bool accepted);  // if not, it is refused for good

private:
    // All with the lock held.
    void initDataStore() const;  // makes the tables that are missing
    void insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const;
    void Prepare();  // makes the tables, and writes what waits
    bool IsAllWritten() const { return waiting_.empty() && waiting_heirs_.empty(); }

    std::mutex mutex_;
    std::vector<OpenReceipt> waiting_;                  // for room
    std::map<std::string, std::string> waiting_heirs_;  // for room, by their guests
};
