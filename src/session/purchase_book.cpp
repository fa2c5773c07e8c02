/*
 * Records purchases, heirs and orders in an SQLite database and keeps in memory the purchases and
 * heirs that could not be written. A new purchase or heir first joins a waiting container;
 * Prepare() then writes it to its table and drops the entry only if the write has succeeded. Later
 * calls of Prepare() try the rest again. The public methods take the lock, and the private ones
 * rely on it being held. RemoveReceipt() ends the life of an open receipt.
 */
#include "session/purchase_book.h"

#include <algorithm>
#include <utility>

#include "platform/files/sqlite_helper.h"
#include "platform/log.h"

namespace {

constexpr char kDatabase[] = "PurchaseDb";

quobi::SqliteHelper& Helper() { return *quobi::SqliteHelper::getInstance(); }

std::string Path() { return Helper().getWritablePath() + kDatabase; }

bool Run(const char* statement, const quobi::SqliteHelper::Values& values = {}) {
    return Helper().execQuery(kDatabase, statement, values);
}

}  // namespace

// The primary keys matter to the writes below: they make "insert or replace" overwrite the row of
// the same receipt or guest, and "insert or ignore" skip an order that is already there.
void PurchaseBook::initDataStore() const {
    quobi::prepareTables(Path(), [] {
        Helper().createTable(kDatabase, "Purchases", {{"productId", "TEXT"}, {"receipt", "TEXT"}});
        Run("create table if not exists OpenReceipts"
            " (receipt TEXT PRIMARY KEY, signature TEXT, productId TEXT, buyer TEXT)");
        Run("create table if not exists Received (receipt TEXT PRIMARY KEY)");
        Run("create table if not exists Heirs (guest TEXT PRIMARY KEY, heir TEXT)");
        Run("create table if not exists Orders (player TEXT, productId TEXT, PRIMARY KEY (player, productId))");
    });
}

void PurchaseBook::insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const {
    // The condition keeps one row per receipt, because a purchase can be stored repeatedly and
    // Purchases is created without a key. The receipt is needed twice, hence the numbered
    // parameters.
    Helper().insert(kDatabase,
                    "insert into Purchases (productId, receipt)"
                    " select ?1, ?2 where not exists (select * from Purchases where receipt = ?2)",
                    {product_id, receipt});
}

void PurchaseBook::KeepPurchase(OpenReceipt purchase) {
    const std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(purchase));
    Prepare();
}

void PurchaseBook::WriteDown() {
    const std::lock_guard lock(mutex_);
    if (!IsAllWritten()) Prepare();
}

void PurchaseBook::Prepare() {
    initDataStore();
    std::erase_if(waiting_, [this](const OpenReceipt& purchase) {
        // The store may report a purchase again after the server has accepted its receipt. The buyer is then stored as
        // "", so that any account can send the receipt again. The server accepts it again, and then the purchase is
        // consumed.
        const bool written =
            Run("insert or replace into OpenReceipts (receipt, signature, productId, buyer)"
                " select ?1, ?2, ?3, case when exists (select * from Received where receipt = ?1) then '' else ?4 end",
                {purchase.purchase_json, purchase.signature, purchase.product_id, purchase.buyer});
        if (written) insertPurchaseDataInDataStore(purchase.product_id, purchase.purchase_json);
        return written;
    });
    // The old orders may go only after the heir is stored, so that rows in Orders mean orders
    // placed since then. If either statement fails, the entry stays and both run again, which the
    // replacing insert allows.
    std::erase_if(waiting_heirs_, [](const auto& entry) {
        return Run("insert or replace into Heirs (guest, heir) values (?, ?)", {entry.first, entry.second}) &&
               Run("delete from Orders where player = ?", {entry.first});
    });
    if (IsAllWritten()) return;
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "Jabber", "There is no room for a purchase or its heir");
}

std::vector<OpenReceipt> PurchaseBook::OpenReceipts() {
    const std::lock_guard lock(mutex_);
    Prepare();
    std::vector<OpenReceipt> receipts;
    quobi::SqliteDatabase(Path()).query(
        "select buyer, productId, receipt, signature from OpenReceipts order by rowid", {}, [&](sqlite3_stmt* row) {
            const auto text = [&](int column) { return quobi::SqliteDatabase::columnText(row, column); };
            receipts.push_back({text(0), text(1), text(2), text(3)});
        });
    // Purchases that are still waiting for room are returned too, so a full disk does not keep
    // their receipts from being sent.
    receipts.insert(receipts.end(), waiting_.begin(), waiting_.end());
    return receipts;
}

void PurchaseBook::KeepHeir(const std::string& guest, const std::string& heir) {
    const std::lock_guard lock(mutex_);
    waiting_heirs_[guest] = heir;
    Prepare();
}

void PurchaseBook::KeepOrder(const std::string& player, const std::string& product_id) {
    const std::lock_guard lock(mutex_);
    // Must come before the insert: writing a waiting heir deletes the orders of its guest, and
    // would otherwise take the new order with it.
    Prepare();
    Run("insert or ignore into Orders (player, productId) values (?, ?)", {player, product_id});
}

std::string PurchaseBook::HeirOf(const std::string& guest, const std::string& product_id) {
    const std::lock_guard lock(mutex_);
    // A waiting heir is newer than the one in the table, so it takes precedence.
    if (const auto waiting = waiting_heirs_.find(guest); waiting != waiting_heirs_.end()) return waiting->second;
    std::string heir;
    // In the subquery, "guest" is the column of the outer Heirs row. Example: guest g orders p,
    // then h takes over, which clears the order, so the result is h. After g orders p again, it is
    // "".
    quobi::SqliteDatabase(Path()).query(
        "select heir from Heirs where guest = ? and not exists"
        " (select * from Orders where player = guest and productId = ?)",
        {guest, product_id}, [&](sqlite3_stmt* row) { heir = quobi::SqliteDatabase::columnText(row, 0); });
    return heir;
}

void PurchaseBook::RemoveReceipt(const std::string& purchase_json, bool accepted) {
    const std::lock_guard lock(mutex_);
    if (accepted) Run("insert or ignore into Received (receipt) values (?)", {purchase_json});
    // Without this, the next Prepare() would write the judged receipt back into OpenReceipts.
    std::erase_if(waiting_, [&](const OpenReceipt& purchase) { return purchase.purchase_json == purchase_json; });
    Run("delete from OpenReceipts where receipt = ?", {purchase_json});
}
