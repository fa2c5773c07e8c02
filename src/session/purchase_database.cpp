/*
 * Stores purchases until their receipts are judged, and works out which player each one belongs
 * to. SaveOrder() notes who last ordered a product, and SavePurchase() uses this when the store
 * reports a purchase without a usable buyer. Purchases and new owners pass through in-memory
 * containers, which are emptied only as the writes to SQLite succeed, so a failed write is tried
 * again by later calls. A refused receipt keeps its row without a signature, while an accepted one
 * moves to Received. Public methods take the lock; the private helpers expect it to be held.
 */
#include "session/purchase_database.h"

#include <algorithm>
#include <array>
#include <utility>

#include "platform/deployment_config.h"
#include "platform/files/sqlite_helper.h"
#include "platform/log.h"

namespace {

constexpr char kDatabase[] = "PurchaseDb";

quobi::SqliteHelper& GetSqliteHelper() { return *quobi::SqliteHelper::getInstance(); }

std::string DatabasePath() { return GetSqliteHelper().getWritablePath() + kDatabase; }

bool Execute(const char* statement, const quobi::SqliteHelper::Values& values = {}) {
    return GetSqliteHelper().execQuery(kDatabase, statement, values);
}

// Returns the first column of the first row, or "" if there is none.
std::string SelectText(const char* query, const quobi::SqliteHelper::Values& values) {
    std::string text;
    quobi::SqliteDatabase(DatabasePath()).query(query, values, [&](sqlite3_stmt* row) {
        text = quobi::SqliteDatabase::columnText(row, 0);
    });
    return text;
}

// Returns the bare JID if the text is the JID of a player, and "" otherwise. The device's store may return any text as
// the buyer, such as a UUID or an e-mail address, and nobody can log in with such a text to send the receipt.
std::string ReadPlayerJid(const std::string& text) {
    const buzz::Jid player = buzz::Jid(text).BareJid();
    const auto is_login_domain = [&](const char* name) {
        // The candidate is built with the player's own node, so the comparison can only fail
        // because of the domain.
        const std::string domain = quobi::deploymentConfig().text("domains", name);
        return player.BareEquals(buzz::Jid(player.node(), domain, ""));
    };
    const bool is_player =
        !player.node().empty() && std::ranges::any_of(std::array{"default", "guest", "google"}, is_login_domain);
    return is_player ? player.Str() : "";
}

}  // namespace

// The keys decide what a repeated write does: one row per receipt in OpenReceipts, one heir per
// guest, one order per player and product, and one latest buyer per product.
void PurchaseDatabase::initDataStore() const {
    quobi::repairDatabaseAndCreateTables(DatabasePath(), [] {
        GetSqliteHelper().createTable(kDatabase, "Purchases", {{"productId", "TEXT"}, {"receipt", "TEXT"}});
        Execute(
            "create table if not exists OpenReceipts"
            " (receipt TEXT PRIMARY KEY, signature TEXT, productId TEXT, buyer TEXT)");
        Execute("create table if not exists Received (receipt TEXT PRIMARY KEY)");
        Execute("create table if not exists Heirs (guest TEXT PRIMARY KEY, heir TEXT)");
        Execute("create table if not exists Orders (player TEXT, productId TEXT, PRIMARY KEY (player, productId))");
        Execute("create table if not exists LatestOrders (productId TEXT PRIMARY KEY, buyer TEXT)");
    });
}

void PurchaseDatabase::insertPurchaseDataInDataStore(const std::string& product_id, const std::string& receipt) const {
    // Purchases is created without a key, so the condition prevents a second row when the same
    // receipt is stored again.
    GetSqliteHelper().insert(kDatabase,
                             "insert into Purchases (productId, receipt)"
                             " select ?1, ?2 where not exists (select * from Purchases where receipt = ?2)",
                             {product_id, receipt});
}

void PurchaseDatabase::SavePurchase(PendingReceipt purchase) {
    const std::lock_guard lock(mutex_);
    // FindBuyer() reads from the tables before CreateTablesAndWriteUnsavedEntries() runs, so they
    // must exist by now.
    initDataStore();
    purchase.buyer = ReadPlayerJid(purchase.buyer);
    if (purchase.buyer.empty()) purchase.buyer = FindBuyer(purchase);
    // The purchase is put in memory before it is written. If the write fails, it simply stays
    // there for the next attempt.
    unsaved_receipts_.push_back(std::move(purchase));
    CreateTablesAndWriteUnsavedEntries();
}

// The store may report a purchase several times. Its buyer stays the same, even if another account has tried to buy the
// same product meanwhile.
std::string PurchaseDatabase::FindBuyer(const PendingReceipt& purchase) const {
    // Finds refused receipts too, since their rows remain. The stored buyer is checked again
    // because it can be "", in which case the latest order decides.
    const std::string known_buyer =
        ReadPlayerJid(SelectText("select buyer from OpenReceipts where receipt = ?", {purchase.purchase_json}));
    if (!known_buyer.empty()) return known_buyer;
    return SelectText("select buyer from LatestOrders where productId = ?", {purchase.product_id});
}

void PurchaseDatabase::RetryFailedWrites() {
    const std::lock_guard lock(mutex_);
    // With nothing left to write, the database is not touched at all.
    if (!IsAllWritten()) CreateTablesAndWriteUnsavedEntries();
}

void PurchaseDatabase::CreateTablesAndWriteUnsavedEntries() {
    initDataStore();
    std::erase_if(unsaved_receipts_, [this](const PendingReceipt& purchase) {
        // The store may report a purchase again after the server has accepted its receipt. The buyer is then stored as
        // "", so that any account can send the receipt again. The server accepts it again, and then the purchase is
        // consumed.
        const bool is_written = Execute(
            "insert or replace into OpenReceipts (receipt, signature, productId, buyer)"
            " select ?1, ?2, ?3, case when exists (select * from Received where receipt = ?1) then '' else ?4 end",
            {purchase.purchase_json, purchase.signature, purchase.product_id, purchase.buyer});
        if (is_written) insertPurchaseDataInDataStore(purchase.product_id, purchase.purchase_json);
        return is_written;
    });
    // The heir must be stored before the guest's orders are deleted, so that the remaining rows in
    // Orders are orders placed after the change of owner. If one statement fails, the entry stays
    // and both are repeated; replacing the same heir does no harm.
    std::erase_if(unsaved_purchase_owners_, [](const auto& entry) {
        return Execute("insert or replace into Heirs (guest, heir) values (?, ?)", {entry.first, entry.second}) &&
               Execute("delete from Orders where player = ?", {entry.first});
    });
    if (IsAllWritten()) return;
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "Jabber", "There is no room for a purchase or its heir");
}

std::vector<PendingReceipt> PurchaseDatabase::PendingReceipts() {
    const std::lock_guard lock(mutex_);
    CreateTablesAndWriteUnsavedEntries();
    std::vector<PendingReceipt> receipts;
    // Rows whose signature is null belong to refused receipts and are left out. They count as
    // pending again once the store reports the purchase anew, because that write replaces the row
    // and its signature. The selected columns follow the field order of PendingReceipt.
    quobi::SqliteDatabase(DatabasePath())
        .query(
            "select buyer, productId, receipt, signature from OpenReceipts where signature is not null order by rowid",
            {}, [&](sqlite3_stmt* row) {
                const auto text = [&](int column) { return quobi::SqliteDatabase::columnText(row, column); };
                receipts.push_back({text(0), text(1), text(2), text(3)});
            });
    // Receipts that could not be written are still returned, so they can be sent even when the
    // disk is full.
    receipts.insert(receipts.end(), unsaved_receipts_.begin(), unsaved_receipts_.end());
    return receipts;
}

void PurchaseDatabase::SaveNewPurchaseOwner(const std::string& guest, const std::string& new_owner) {
    const std::lock_guard lock(mutex_);
    // A newer owner replaces one that is still unsaved for the same guest.
    unsaved_purchase_owners_[guest] = new_owner;
    CreateTablesAndWriteUnsavedEntries();
}

void PurchaseDatabase::SaveOrder(const buzz::Jid& player, const std::string& product_id) {
    const std::lock_guard lock(mutex_);
    // Runs first because writing an unsaved owner deletes the guest's orders, which must not
    // include the one added next.
    CreateTablesAndWriteUnsavedEntries();
    // Orders holds only the node, as it is compared with the guest names in Heirs. LatestOrders
    // needs the whole bare JID, because it becomes the buyer of a purchase.
    Execute("insert or ignore into Orders (player, productId) values (?, ?)", {player.node(), product_id});
    // The previous buyer must be read before SaveLatestOrder() overwrites it. Only one step is
    // remembered, so a further order replaces this value.
    replaced_order_ = {product_id, SelectText("select buyer from LatestOrders where productId = ?", {product_id})};
    SaveLatestOrder(product_id, player.BareJid().Str());
}

void PurchaseDatabase::RestorePreviousBuyer() {
    const std::lock_guard lock(mutex_);
    // If the product had no earlier buyer, this stores "", which SelectText() returns for a
    // missing row as well. The reset below makes a second call do nothing.
    if (replaced_order_) SaveLatestOrder(replaced_order_->product_id, replaced_order_->buyer);
    replaced_order_.reset();
}

void PurchaseDatabase::SaveLatestOrder(const std::string& product_id, const std::string& buyer) {
    Execute("insert or replace into LatestOrders (productId, buyer) values (?, ?)", {product_id, buyer});
}

std::string PurchaseDatabase::FindNewPurchaseOwner(const std::string& guest, const std::string& product_id) {
    const std::lock_guard lock(mutex_);
    // An unsaved owner is more recent than the row in Heirs, so it is returned first.
    if (const auto unsaved = unsaved_purchase_owners_.find(guest); unsaved != unsaved_purchase_owners_.end())
        return unsaved->second;
    // Here "guest" in the subquery refers to the outer Heirs row. Suppose g orders p and h then
    // takes over: the order is deleted and the result is h. If g orders p once more, the result is
    // "", so that purchase stays with g.
    return SelectText(
        "select heir from Heirs where guest = ? and not exists"
        " (select * from Orders where player = guest and productId = ?)",
        {guest, product_id});
}

void PurchaseDatabase::RemoveReceipt(const std::string& purchase_json, bool accepted) {
    const std::lock_guard lock(mutex_);
    // Otherwise the next write of unsaved entries would make the judged receipt pending again.
    std::erase_if(unsaved_receipts_,
                  [&](const PendingReceipt& purchase) { return purchase.purchase_json == purchase_json; });
    if (!accepted) {
        // Keeps the buyer, because the store will report the purchase again.
        Execute("update OpenReceipts set signature = null where receipt = ?", {purchase_json});
        return;
    }
    Execute("insert or ignore into Received (receipt) values (?)", {purchase_json});
    // The product is looked up through the receipt's row in OpenReceipts, so this must run before
    // that row is deleted below.
    Execute("delete from LatestOrders where productId = (select productId from OpenReceipts where receipt = ?)",
            {purchase_json});
    Execute("delete from OpenReceipts where receipt = ?", {purchase_json});
}
