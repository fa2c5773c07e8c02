#pragma once

#include <rapidjson/document.h>

#include <string>
#include <string_view>
#include <vector>

namespace quobi {

// JSON from outside, which may be nested as deeply as it likes. No JSON gives a document with HasParseError.
rapidjson::Document readJson(std::string_view text);

// A member of an object; "" or 0 when `value` is no object, or the member is missing or of another type.
std::string jsonText(const rapidjson::Value& value, const char* member);
int jsonNumber(const rapidjson::Value& value, const char* member);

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
