/*
 * Reads and writes the purchase tables of one SQLite database. A purchase goes into Purchases,
 * from which nothing here deletes, and its receipt into OpenReceipts, where it stays until
 * RemoveReceipt() deletes it. initDataStore() has to run first, because the other methods expect
 * both tables.
 */
#include "session/purchase_store.h"

#include "platform/files/sqlite_helper.h"
#include "platform/log.h"

namespace {

constexpr char kDatabase[] = "PurchaseDb";

quobi::SqliteHelper& Helper() { return *quobi::SqliteHelper::getInstance(); }

}  // namespace

void PurchaseStore::initDataStore() const {
    // This has to come first, or the tables would be created in the file that is then set aside.
    quobi::setAsideIfDamaged(Helper().getWritablePath() + kDatabase);
    Helper().createTable(kDatabase, "Purchases", {{"productId", "TEXT"}, {"receipt", "TEXT"}});
    Helper().execQuery(kDatabase,
                       "create table if not exists OpenReceipts"
                       " (receipt TEXT PRIMARY KEY, signature TEXT, productId TEXT, buyer TEXT)");
}

void PurchaseStore::insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const {
    Helper().insert(kDatabase, "insert into Purchases (productId, receipt) values (?, ?)", {product_id, receipt});
}

void PurchaseStore::KeepReceipt(const OpenReceipt& receipt) const {
    // A receipt that is kept again replaces its row and gets a new rowid, so it moves to the end:
    // rows 1, 2, 3 become 2, 3, 4.
    const bool kept = Helper().insert(
        kDatabase, "insert or replace into OpenReceipts (receipt, signature, productId, buyer) values (?, ?, ?, ?)",
        {receipt.purchase_json, receipt.signature, receipt.product_id, receipt.buyer});
    if (!kept)
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "Jabber", "The receipt of a purchase could not be kept");
}

void PurchaseStore::RemoveReceipt(const std::string& purchase_json) const {
    Helper().execQuery(kDatabase, "delete from OpenReceipts where receipt = ?", {purchase_json});
}

std::vector<OpenReceipt> PurchaseStore::OpenReceipts() const {
    std::vector<OpenReceipt> receipts;
    quobi::SqliteDatabase database(Helper().getWritablePath() + kDatabase);
    database.query("select buyer, productId, receipt, signature from OpenReceipts order by rowid", {},
                   [&](sqlite3_stmt* row) {
                       const auto text = [&](int column) { return quobi::SqliteDatabase::columnText(row, column); };
                       // The members are filled by position, so the select must name the columns
                       // in their order.
                       receipts.push_back({text(0), text(1), text(2), text(3)});
                   });
    return receipts;
}
