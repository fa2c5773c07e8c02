/*
 * Wraps SQLite connections and rebuilds a damaged database file. Statements with values are
 * prepared, bound and stepped in query(), while execute() hands those without values to
 * sqlite3_exec(). For a repair, the damaged file is moved aside and the caller creates the tables
 * in a new file. The table and column names of this new file then decide what is copied from the
 * old one.
 */
#include "platform/files/sqlite_database.h"

#include <algorithm>
#include <cstdio>

#include "platform/log.h"

namespace quobi {
namespace {

std::vector<std::string> readColumn(SqliteDatabase& database, const std::string& query) {
    std::vector<std::string> texts;
    database.query(query, {}, [&](sqlite3_stmt* row) { texts.push_back(SqliteDatabase::columnText(row, 0)); });
    return texts;
}

// Copies the rows that can still be read. SQLite stops reading at a damaged page, so the table is then also read in
// reverse order. Returns false if a row cannot be written, for example because the disk is full.
bool copyReadableRows(const std::string& table, SqliteDatabase& damagedDatabase, SqliteDatabase& newDatabase) {
    std::string columns = "rowid";
    std::string placeholders = "?";
    for (const std::string& column : readColumn(newDatabase, "select name from pragma_table_info('" + table + "')")) {
        columns += ", " + column;
        placeholders += ", ?";
    }
    // For the columns a and b, the text ends in "(rowid, a, b) values (?, ?, ?)". Because the
    // rowid is copied too, a row that is read twice collides with its first copy, and "or ignore"
    // skips it.
    const std::string insert = "insert or ignore into " + table + " (" + columns + ") values (" + placeholders + ")";
    bool isWritten = true;
    const auto copyRow = [&](sqlite3_stmt* row) {
        SqliteDatabase::Values values;
        for (int i = 0; i < sqlite3_column_count(row); ++i) values.push_back(SqliteDatabase::columnText(row, i));
        isWritten = isWritten && newDatabase.execute(insert, values);
    };
    // If rows 40 to 50 of 100 are unreadable, the first pass can copy 1 to 39 and the second 100
    // down to 51. The second pass is skipped if the first one reaches the end of the table.
    for (const char* order : {"asc", "desc"}) {
        if (damagedDatabase.query("select " + columns + " from " + table + " order by rowid " + order, {}, copyRow))
            break;
    }
    return isWritten;
}

bool copyReadableTables(SqliteDatabase damagedDatabase, SqliteDatabase newDatabase) {
    // Without this setting, SQLite may refuse to read any table of a truncated file.
    damagedDatabase.execute("pragma writable_schema = on");
    const auto tables = readColumn(newDatabase, "select name from sqlite_master where type = 'table'");
    // All tables are copied in one transaction. If one fails, "commit" is not reached, and closing
    // the connection rolls back the inserts. An empty list counts as a failure, so that the
    // damaged file gets its name back if the new one has no tables or cannot be opened.
    return !tables.empty() && newDatabase.execute("begin") && std::ranges::all_of(tables, [&](const auto& table) {
        return copyReadableRows(table, damagedDatabase, newDatabase);
    }) && newDatabase.execute("commit");
}

}  // namespace

SqliteDatabase::SqliteDatabase(const std::string& path) {
    sqlite3* handle = nullptr;
    const int result = sqlite3_open(path.c_str(), &handle);
    // sqlite3_open() usually provides a handle even if it fails, and this handle must be closed
    // too. Thus handle_ takes it before the result is checked.
    handle_.reset(handle);
    if (result != SQLITE_OK) handle_.reset();
}

bool SqliteDatabase::isDamaged() {
    bool isSound = true;
    const auto readResult = [&](sqlite3_stmt* row) { isSound = columnText(row, 0) == "ok"; };
    // If the file could not be opened, isSound is still true and the result is false. If the check
    // itself cannot run, the error code below separates a damaged file from a busy one.
    if (!handle_ || query("pragma integrity_check(1)", {}, readResult)) return !isSound;
    const int error = sqlite3_errcode(handle_.get());
    return error == SQLITE_NOTADB || error == SQLITE_CORRUPT;
}

bool SqliteDatabase::execute(const std::string& statement, const Values& values) {
    if (!handle_) return false;
    // A prepared statement covers only the first statement of a text, so several statements work
    // only through sqlite3_exec().
    if (!values.empty()) return query(statement, values, [](sqlite3_stmt*) {});
    return sqlite3_exec(handle_.get(), statement.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
}

bool SqliteDatabase::query(const std::string& statement, const Values& values,
                           const std::function<void(sqlite3_stmt*)>& onRow) {
    sqlite3_stmt* prepared = nullptr;
    if (!handle_ || sqlite3_prepare_v2(handle_.get(), statement.c_str(), -1, &prepared, nullptr) != SQLITE_OK) {
        return false;
    }
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> owner(prepared, &sqlite3_finalize);
    for (std::size_t i = 0; i < values.size(); ++i) {
        const auto& value = values[i];
        // SQLite numbers placeholders from 1. Binding fails if there are more values than
        // placeholders.
        if (sqlite3_bind_text(prepared, static_cast<int>(i) + 1, value.data(), static_cast<int>(value.size()),
                              SQLITE_TRANSIENT) != SQLITE_OK) {
            return false;
        }
    }
    int result;
    while ((result = sqlite3_step(prepared)) == SQLITE_ROW) onRow(prepared);
    // An error can follow after some rows, so `onRow` may have run even if this returns false.
    // copyReadableRows() relies on that.
    return result == SQLITE_DONE;
}

std::string SqliteDatabase::columnText(sqlite3_stmt* row, int column) {
    // The text is requested before its size, because sqlite3_column_text() may convert the value
    // and so change its number of bytes.
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return text ? std::string(text, sqlite3_column_bytes(row, column)) : std::string();
}

void repairDatabaseAndCreateTables(const std::string& databasePath, const std::function<void()>& createTables) {
    // The temporary connection is closed at the end of the condition, so it no longer holds the
    // file when createTables() runs or the file is renamed.
    if (!SqliteDatabase(databasePath).isDamaged()) return createTables();
    Log::getInstance()->writeLog(Log::Error, "SqliteDatabase", "Damaged, so begun anew: %s", databasePath.c_str());
    const std::string damagedPath = databasePath + ".damaged";
    std::rename(databasePath.c_str(), damagedPath.c_str());
    createTables();
    // If the copy has failed, for example because the disk is full, the damaged file gets its old name back. The repair
    // is tried again at the next call.
    if (!copyReadableTables(SqliteDatabase(damagedPath), SqliteDatabase(databasePath)))
        std::rename(damagedPath.c_str(), databasePath.c_str());
}

}  // namespace quobi
