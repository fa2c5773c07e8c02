#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/files/sqlite_database.h"

namespace quobi {

// Small databases in the writable folder, named without a path. Each call opens its file and closes it
// again. Names and statements are the program's own; values from outside go into `values`.
//
//     SqliteHelper::getInstance()->insert("PurchaseDb", "insert into Purchases (productId) values (?)", {id});
class SqliteHelper {
public:
    using Values = SqliteDatabase::Values;

    static SqliteHelper* getInstance();

    std::string getWritablePath() const;

    // All return whether everything ran.
    bool execQuery(const std::string& dbName, const std::string& statement, const Values& values = {});
    bool insert(const std::string& dbName, const std::string& statement, const Values& values) {
        return execQuery(dbName, statement, values);
    }

    // From column name to type. Adds the column lastUpdatedAt, which a trigger renews at each update of its
    // row. False when the table is there already; it then stays as it is.
    bool createTable(const std::string& dbName, const std::string& tableName,
                     const std::map<std::string, std::string>& columns);
    bool createTrigger(const std::string& triggerName, const std::string& dbName, const std::string& tableName,
                       const std::string& column, const std::string& value);

private:
    SqliteDatabase openDatabase(const std::string& dbName) const;

public:  // Spare: nothing calls these.
    bool update(const std::string& dbName, const std::string& statement, const Values& values) {
        return execQuery(dbName, statement, values);
    }
    bool createTable(const std::string& dbName, const std::string& statement) { return execQuery(dbName, statement); }
    bool deleteTable(const std::string& dbName, const std::string& statement) { return execQuery(dbName, statement); }
    std::vector<std::string> getAllTables(const std::string& dbName);
    double getDbSize(const std::string& dbName) const;  // bytes; 0 when there is no such file
    // The rows of a query as JSON: "metaInfo", then "row1", "row2", ...
    std::string getUploadableData(const std::string& dbName, const std::string& tableName, const std::string& query);
};

}  // namespace quobi
