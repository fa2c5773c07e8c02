/*
 * Tests stored preferences and the SQLite helper with real files in the folder of a `World`. The
 * helper writes through a database name, while `column` opens the same file by its path and reads
 * it back, so these checks do not depend on the helper's own queries. The repair test damages
 * copies of a filled file, one page at a time, and counts the rows that survive.
 */
#include <gmock/gmock.h>

#include "platform/files/sqlite_helper.h"
#include "platform/spare/shared_preference.h"
#include "support/full_disk.h"
#include "world.h"

namespace {

using quobi::SqliteDatabase;

TEST(SharedPreference, SavesAValueUnderThePrefixFollowedByTheKey) {
    const World world;
    auto& preference = *quobi::SharedPreference::getInstance();
    preference.setIntegerForKey("userIds", 7, "globalPref");
    preference.setBoolForKey("c", true, "ab");
    preference.setStringForKey("c", "text", "");
    EXPECT_EQ(preference.getIntegerForKey("userIds", "globalPref"), 7);
    EXPECT_EQ(engine::settings().getInt("globalPrefuserIds"), 7);
    EXPECT_EQ(preference.getIntegerForKey("userIds", ""), 0);
    // Prefix and key are simply joined: "ab" + "c" and "a" + "bc" name the same entry, so callers
    // must choose prefixes that cannot collide.
    EXPECT_TRUE(preference.getBoolForKey("bc", "a"));
    EXPECT_EQ(preference.getStringForKey("c", ""), "text");
    EXPECT_EQ(preference.getStringForKey("c", "other"), "");
}

class SqliteTest : public testing::Test {
protected:
    // Returns the first column of each result row as text, read through a separate connection.
    std::vector<std::string> column(const std::string& query) {
        std::vector<std::string> texts;
        SqliteDatabase(world_.path("PurchaseDb")).query(query, {}, [&](sqlite3_stmt* row) {
            texts.push_back(SqliteDatabase::columnText(row, 0));
        });
        return texts;
    }

    World world_;
    quobi::SqliteHelper& helper_ = *quobi::SqliteHelper::getInstance();
};

TEST_F(SqliteTest, StoresTextsUnchangedAndUpdatesTheTimestampOfChangedRowsOnly) {
    const std::map<std::string, std::string> columns = {{"receipt", "TEXT"}, {"productId", "TEXT"}};
    ASSERT_TRUE(helper_.createTable("PurchaseDb", "Purchases", columns));
    // The map orders the columns by name, and createTable() adds the timestamp column at the end.
    EXPECT_EQ(column("SELECT name FROM pragma_table_info('Purchases')"),
              (std::vector<std::string>{"productId", "receipt", "lastUpdatedAt"}));

    // The quotes, the semicolon and the comment sign would end or change the statement if the
    // value were put into its text instead of being bound to a placeholder.
    const std::string receipt = "it's (a, \"receipt\"); DROP TABLE Purchases; -- \xC3\xA9";
    const char* insert = "insert into Purchases (productId, receipt) values (?, ?)";
    ASSERT_TRUE(helper_.insert("PurchaseDb", insert, {"coins", receipt}));
    ASSERT_TRUE(helper_.insert("PurchaseDb", insert, {"energy", "second"}));
    EXPECT_FALSE(helper_.createTable("PurchaseDb", "Purchases", columns)) << "the table exists already";
    EXPECT_EQ(column("SELECT receipt FROM Purchases"), (std::vector<std::string>{receipt, "second"}));

    // Removes the trigger while the old times are written, because it would replace them with the current time.
    ASSERT_TRUE(helper_.execQuery("PurchaseDb",
                                  "DROP TRIGGER Purchasestrigger;"
                                  "UPDATE Purchases SET lastUpdatedAt = '2001-01-01 00:00:00'"));
    ASSERT_TRUE(
        helper_.createTrigger("Purchasestrigger", "PurchaseDb", "Purchases", "lastUpdatedAt", "CURRENT_TIMESTAMP"));
    ASSERT_TRUE(helper_.update("PurchaseDb", "update Purchases set receipt = ? where productId = ?", {"x", "coins"}));
    EXPECT_EQ(column("SELECT productId FROM Purchases WHERE lastUpdatedAt > '2020-01-01'"),
              std::vector<std::string>{"coins"});
}

TEST_F(SqliteTest, RepairKeepsAllReadableRowsOfADamagedFile) {
    constexpr std::size_t kPage = 4096;
    constexpr std::size_t kRows = 100;  // ten rows on each page
    const std::string path = world_.path("PurchaseDb");
    const auto makeTable = [&] {
        helper_.createTable("PurchaseDb", "create table if not exists T (number INTEGER, text TEXT PRIMARY KEY)");
    };
    const auto rowsAfterCheck = [&] {
        quobi::repairDatabaseAndCreateTables(path, makeTable);
        EXPECT_FALSE(SqliteDatabase(path).isDamaged());
        return column("select number from T order by rowid");
    };
    makeTable();
    ASSERT_TRUE(helper_.execQuery("PurchaseDb",
                                  "with recursive N(n) as (select 1 union all select n + 1 from N where n < 100)"
                                  " insert into T select n, n || hex(zeroblob(200)) from N"));
    EXPECT_EQ(rowsAfterCheck().size(), kRows);

    const std::string whole = engine::readFile(path);
    std::size_t leastRows = kRows;
    for (std::size_t page = 4; page * kPage < whole.size(); page += 3) {
        // Clears one page in a fresh copy of the file, so the damage does not add up over the
        // rounds.
        ASSERT_TRUE(engine::writeFile(path, std::string(whole).replace(page * kPage, kPage, kPage, '\0')));
        {
            // The first repair runs with too little disk space. It must leave the readable rows in
            // place, because the second repair, after this block, is expected to find them.
            const FullDisk full(2 * kPage);
            quobi::repairDatabaseAndCreateTables(path, makeTable);
        }
        const std::vector<std::string> rows = rowsAfterCheck();
        leastRows = std::min(leastRows, rows.size());
        EXPECT_TRUE(rows.front() == "1" && rows.back() == "100") << page;
    }
    // At least one of the cleared pages must have held rows, otherwise the loop would prove
    // nothing. A page holds ten rows, so at least 90 of the 100 must survive.
    EXPECT_LT(leastRows, kRows);
    EXPECT_GE(leastRows, kRows - 10);

    // Half of the file still has to yield more than 25 rows, while a file that is no database
    // yields an empty table.
    ASSERT_TRUE(engine::writeFile(path, whole.substr(0, whole.size() / 2)));
    EXPECT_GT(rowsAfterCheck().size(), kRows / 4);
    ASSERT_TRUE(engine::writeFile(path, "no database"));
    EXPECT_THAT(rowsAfterCheck(), testing::IsEmpty());
}

TEST_F(SqliteTest, ReportsFailedSqlStatements) {
    EXPECT_FALSE(helper_.execQuery("Db", "no statement"));
    EXPECT_FALSE(helper_.insert("Db", "insert into Missing values (?)", {"x"}));
    // The helper does not create missing folders, so this database cannot be opened.
    EXPECT_FALSE(helper_.execQuery("no folder/Db", "create table T (a TEXT)"));
}

TEST_F(SqliteTest, ExportsRowsAsJson) {
    ASSERT_TRUE(helper_.createTable("PurchaseDb", "create table T (name TEXT, coins INTEGER)"));
    const std::string query = "SELECT name, coins FROM T";
    EXPECT_EQ(helper_.getUploadableData("PurchaseDb", "T", query),
              R"({"metaInfo":{"dbName":"PurchaseDb","tableName":"T"}})");
    ASSERT_TRUE(
        helper_.execQuery("PurchaseDb", "insert into T values ('a \"b\"', -5); insert into T values (NULL, 6)"));
    // The rows are numbered from 1. Integers stay numbers, and NULL becomes an empty text.
    EXPECT_EQ(helper_.getUploadableData("PurchaseDb", "T", query),
              R"({"metaInfo":{"dbName":"PurchaseDb","tableName":"T"},)"
              R"("row1":{"name":"a \"b\"","coins":-5},"row2":{"name":"","coins":6}})");
    EXPECT_EQ(helper_.getAllTables("PurchaseDb"), std::vector<std::string>{"T"});
    EXPECT_GT(helper_.getDbSize("PurchaseDb"), 0);
    EXPECT_EQ(helper_.getDbSize("missing"), 0);
}

}  // namespace
