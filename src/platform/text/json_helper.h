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
    enum Type { Text, Integer, Texts, Values, Nested };  // which of the fields below holds it

    rapidjson::Document* document = nullptr;
    std::string name{};
    std::string text{};
    int integer = 0;
    std::vector<std::string> texts{};
    std::vector<rapidjson::Value*> values{};  // moved out of
    Type type = Text;
    rapidjson::Value* nested = nullptr;  // moved out of, and its document must live as long
};

// Builds and writes the JSON that the game sends. It keeps nothing, so every thread may use it.
class JsonHelper {
public:
    static JsonHelper* getInstance();

    void addParamToJson(const JsonParam& param);
    std::string getJsonString(const rapidjson::Document& document) const;  // without blanks and line breaks

public:  // Spare: nothing calls these.
    rapidjson::Document getMetaInfo(const MetaInfo& info);
};

}  // namespace quobi
