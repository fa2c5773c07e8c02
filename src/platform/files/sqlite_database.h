#pragma once

#include <sqlite3.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace quobi {

// One SQLite file, open as long as this lives; for one thread. Statements are the program's own text, and
// whatever comes from outside is bound to their placeholders.
class SqliteDatabase {
public:
    using Values = std::vector<std::string>;

    explicit SqliteDatabase(const std::string& path);  // creates the file when there is none

    bool isOpen() const { return handle_ != nullptr; }
    // One bad page is enough. A file that is only locked is sound.
    bool isDamaged();

    // Without values the text may hold several statements.
    bool run(const std::string& statement, const Values& values = {});

    // Calls `onRow` for each row, which it reads with sqlite3_column_... or columnText.
    bool query(const std::string& statement, const Values& values, const std::function<void(sqlite3_stmt*)>& onRow);

    static std::string columnText(sqlite3_stmt* row, int column);  // NULL gives ""

private:
    struct Close {
        void operator()(sqlite3* handle) const { sqlite3_close(handle); }
    };
    std::unique_ptr<sqlite3, Close> handle_;
};

// Makes the tables that are missing. A damaged file is set aside first, and the new one takes over all of its rows that
// can still be read.
void prepareTables(const std::string& path, const std::function<void()>& makeTables);

}  // namespace quobi
