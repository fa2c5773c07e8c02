#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/files/sqlite_database.h"

namespace quobi {

// Runs statements on the small databases in the writable folder. `dbName` is the name of a database file without a
// path. Each call opens the file and closes it again. Names and statements must not contain external data. Pass such
// data in `values`.
//
//     SqliteHelper::getInstance()->insert("PurchaseDb", "insert into Purchases (productId) values (?)", {id});
class SqliteHelper {
public:
    using Values = SqliteDatabase::Values;

    static SqliteHelper* getInstance();

    std::string getWritablePath() const;

    // The following functions return true on success.
    bool execQuery(const std::string& dbName, const std::string& statement, const Values& values = {});
    bool insert(const std::string& dbName, const std::string& statement, const Values& values) {
        return execQuery(dbName, statement, values);
    }

    // Creates a table. `columns` contains the name and the type of each column. The additional column lastUpdatedAt is
    // set by a trigger each time a row is updated. Returns false if the table already exists, and leaves it unchanged.
    bool createTable(const std::string& dbName, const std::string& tableName,
                     const std::map<std::string, std::string>& columns);
    bool createTrigger(const std::string& triggerName, const std::string& dbName, const std::string& tableName,
                       const std::string& column, const std::string& value);

private:
    SqliteDatabase openDatabase(const std::string& dbName) const;

public:  // The rest of this class is unused so far, but kept for later features.
    bool update(const std::string& dbName, const std::string& statement, const Values& values) {
        return execQuery(dbName, statement, values);
    }
    bool createTable(const std::string& dbName, const std::string& statement) { return execQuery(dbName, statement); }
    bool deleteTable(const std::string& dbName, const std::string& statement) { return execQuery(dbName, statement); }
    std::vector<std::string> getAllTables(const std::string& dbName);
    double getDbSize(const std::string& dbName) const;  // in bytes, 0 if the file does not exist
    // Returns the rows of a query as a JSON object with the members "metaInfo", "row1", "row2" and so on.
    std::string getUploadableData(const std::string& dbName, const std::string& tableName, const std::string& query);
};

}  // namespace quobi
