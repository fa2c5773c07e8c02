#pragma once

#include <rapidjson/document.h>

#include <string>
#include <vector>

namespace quobi {

struct MetaInfo {
    std::string dbName, tableName;
};

// One member to add to the root object of a document.
struct JsonParam {
    rapidjson::Document* document = nullptr;
    std::string name{};
    std::string text{};                       // type 0
    int integer = 0;                          // type 1
    std::vector<std::string> texts{};         // type 2
    std::vector<rapidjson::Value*> values{};  // type 3; moved out of
    int type = 0;
    rapidjson::Value* nested = nullptr;  // type 4; moved out of, and its document must live as long
};

class JsonHelper {
public:
    static JsonHelper* getInstance();

    void addParamToJson(const JsonParam& param);
    std::string getJsonString(const rapidjson::Document& document) const;  // without blanks and line breaks
    rapidjson::Document getMetaInfo(const MetaInfo& info);
};

}  // namespace quobi
