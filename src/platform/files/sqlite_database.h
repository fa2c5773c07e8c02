#pragma once

#include <sqlite3.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace quobi {

// An open SQLite file, which the destructor closes. Each object may be used on one thread only. Statements must not
// contain external data. Pass such data in `values`, which replace the placeholders of the statement.
class SqliteDatabase {
public:
    using Values = std::vector<std::string>;

    explicit SqliteDatabase(const std::string& path);  // creates the file if it does not exist

    bool isOpen() const { return handle_ != nullptr; }
    // Returns true if SQLite finds an error in the file. A file that is only locked is not damaged.
    bool isDamaged();

    // Returns true on success. The text may contain several statements if there are no values.
    bool execute(const std::string& statement, const Values& values = {});

    // Calls `onRow` for each row of the result. `onRow` can read the row with columnText() or SQLite's own functions.
    bool query(const std::string& statement, const Values& values, const std::function<void(sqlite3_stmt*)>& onRow);

    static std::string columnText(sqlite3_stmt* row, int column);  // returns "" for NULL

private:
    struct DatabaseCloser {
        void operator()(sqlite3* handle) const { sqlite3_close(handle); }
    };
    std::unique_ptr<sqlite3, DatabaseCloser> handle_;
};

// Calls `createTables`, which must create all missing tables of the database file. A damaged file is renamed first, so
// that a new file is created. Then the rows that can still be read are copied into the new file. If the copy fails, the
// damaged file gets its old name back.
void repairDatabaseAndCreateTables(const std::string& databasePath, const std::function<void()>& createTables);

}  // namespace quobi
