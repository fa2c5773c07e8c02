#include <filesystem>
#include <memory>

#include "platform/files/sqlite_helper.h"
#include "platform/text/json_helper.h"

namespace quobi {
namespace {

bool holdsIntegers(sqlite3_stmt* row, int column) {
    const char* type = sqlite3_column_decltype(row, column);
    return type && std::string_view(type) == "INTEGER";
}

}  // namespace

std::vector<std::string> SqliteHelper::getAllTables(const std::string& dbName) {
    std::vector<std::string> names;
    openDatabase(dbName).query("SELECT name FROM sqlite_master WHERE type='table';", {},
                               [&](sqlite3_stmt* row) { names.push_back(SqliteDatabase::columnText(row, 0)); });
    return names;
}

double SqliteHelper::getDbSize(const std::string& dbName) const {
    std::error_code error;
    const auto size = std::filesystem::file_size(getWritablePath() + dbName, error);
    return error ? 0 : static_cast<double>(size);
}

std::string SqliteHelper::getUploadableData(const std::string& dbName, const std::string& tableName,
                                            const std::string& query) {
    auto& json = *JsonHelper::getInstance();
    rapidjson::Document result(rapidjson::kObjectType);
    auto info = json.getMetaInfo({dbName, tableName});
    json.addParamToJson({.document = &result, .name = "metaInfo", .type = JsonParam::Nested, .nestedValue = &info});

    // Each row's document owns the texts of the row, so it must exist until the result has been written.
    std::vector<std::unique_ptr<rapidjson::Document>> rows;
    openDatabase(dbName).query(query, {}, [&](sqlite3_stmt* row) {
        auto& object = *rows.emplace_back(std::make_unique<rapidjson::Document>(rapidjson::kObjectType));
        for (int i = 0; i < sqlite3_column_count(row); ++i) {
            json.addParamToJson({.document = &object,
                                 .name = sqlite3_column_name(row, i),
                                 .text = SqliteDatabase::columnText(row, i),
                                 .integer = sqlite3_column_int(row, i),
                                 .type = holdsIntegers(row, i) ? JsonParam::Integer : JsonParam::Text});
        }
        json.addParamToJson({.document = &result,
                             .name = "row" + std::to_string(rows.size()),
                             .type = JsonParam::Nested,
                             .nestedValue = &object});
    });
    return json.getJsonString(result);
}

}  // namespace quobi
