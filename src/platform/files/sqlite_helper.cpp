/*
 * Builds SQL texts and runs them through SqliteDatabase. Tables and triggers are both created with
 * execQuery(), whose temporary connection closes when the statement is done, so a transaction
 * cannot span two calls.
 */
#include "platform/files/sqlite_helper.h"

#include "engine/device/files.h"
#include "platform/log.h"

namespace quobi {

SqliteHelper* SqliteHelper::getInstance() {
    static SqliteHelper instance;
    return &instance;
}

std::string SqliteHelper::getWritablePath() const { return engine::writableFolder(); }

SqliteDatabase SqliteHelper::openDatabase(const std::string& dbName) const {
    SqliteDatabase database(getWritablePath() + dbName);
    if (!database.isOpen()) Log::getInstance()->writeLog(Log::Debug, "", "Database can't be opened.");
    return database;
}

bool SqliteHelper::execQuery(const std::string& dbName, const std::string& statement, const Values& values) {
    return openDatabase(dbName).execute(statement, values);
}

bool SqliteHelper::createTable(const std::string& dbName, const std::string& tableName,
                               const std::map<std::string, std::string>& columns) {
    // The map sorts the columns by name. Each is followed by a comma, which is valid because
    // lastUpdatedAt comes last, even if `columns` is empty.
    std::string statement = "create table " + tableName + " (";
    for (const auto& [name, type] : columns) statement += name + " " + type + ",";
    statement += "lastUpdatedAt DATETIME DEFAULT CURRENT_TIMESTAMP)";
    if (!execQuery(dbName, statement)) return false;
    createTrigger(tableName + "trigger", dbName, tableName, "lastUpdatedAt", "CURRENT_TIMESTAMP");
    return true;
}

bool SqliteHelper::createTrigger(const std::string& triggerName, const std::string& dbName,
                                 const std::string& tableName, const std::string& column, const std::string& value) {
    // `value` is inserted without quotes, so CURRENT_TIMESTAMP is evaluated at each update. The
    // trigger's own update does not fire it again, because recursive triggers are off by default
    // in SQLite.
    return execQuery(dbName, "CREATE TRIGGER [" + triggerName + "] AFTER UPDATE ON " + tableName +
                                 " FOR EACH ROW BEGIN UPDATE " + tableName + " SET " + column + "=" + value +
                                 " WHERE rowid = NEW.rowid; END;");
}

}  // namespace quobi
