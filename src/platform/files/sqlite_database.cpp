#include "platform/files/sqlite_database.h"

#include <cstdio>

#include "platform/log.h"

namespace quobi {

SqliteDatabase::SqliteDatabase(const std::string& path) {
    sqlite3* handle = nullptr;
    const int result = sqlite3_open(path.c_str(), &handle);
    handle_.reset(handle);
    if (result != SQLITE_OK) handle_.reset();
}

bool SqliteDatabase::isDamaged() {
    if (!handle_ || run("select count(*) from sqlite_master")) return false;
    const int error = sqlite3_errcode(handle_.get());
    return error == SQLITE_NOTADB || error == SQLITE_CORRUPT;
}

bool SqliteDatabase::run(const std::string& statement, const Values& values) {
    if (!handle_) return false;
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
        if (sqlite3_bind_text(prepared, static_cast<int>(i) + 1, value.data(), static_cast<int>(value.size()),
                              SQLITE_TRANSIENT) != SQLITE_OK) {
            return false;
        }
    }
    int result;
    while ((result = sqlite3_step(prepared)) == SQLITE_ROW) onRow(prepared);
    return result == SQLITE_DONE;
}

std::string SqliteDatabase::columnText(sqlite3_stmt* row, int column) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return text ? std::string(text, sqlite3_column_bytes(row, column)) : std::string();
}

void setAsideIfDamaged(const std::string& path) {
    if (!SqliteDatabase(path).isDamaged()) return;
    Log::getInstance()->writeLog(Log::Error, "SqliteDatabase", "Damaged, so begun anew: %s", path.c_str());
    std::rename(path.c_str(), (path + ".damaged").c_str());
}

}  // namespace quobi
