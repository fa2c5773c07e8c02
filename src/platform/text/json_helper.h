#pragma once

#include <rapidjson/document.h>

#include <string>
#include <string_view>
#include <vector>

namespace quobi {

// Parses external JSON text, which may be nested to any depth. HasParseError() of the result is true if the text is
// invalid.
rapidjson::Document parseJson(std::string_view text);

// The following functions return a member of a JSON object. They return "" or 0 if `object` is no JSON object, or if
// the member is missing or has another type.
std::string readTextMember(const rapidjson::Value& object, const char* memberName);
int readNumberMember(const rapidjson::Value& object, const char* memberName);

struct MetaInfo {
    std::string dbName, tableName;
};

// Describes a value that JsonHelper adds to a document.
struct JsonParam {
    enum Type { Text, Integer, TextArray, ValueArray, Nested };  // selects the member below that contains the value

    rapidjson::Document* document = nullptr;
    std::string name{};
    std::string text{};
    int integer = 0;
    std::vector<std::string> texts{};
    std::vector<rapidjson::Value*> values{};  // moved into `document` in the same way as `nestedValue`
    Type type = Text;
    // The value is moved into `document`, but its memory still belongs to the document in which it was created. Do not
    // destroy that document while `document` is used.
    rapidjson::Value* nestedValue = nullptr;
};

// Creates JSON texts. Has no state, so it can be used on any thread.
class JsonHelper {
public:
    static JsonHelper* getInstance();

    void addParamToJson(const JsonParam& param);
    std::string getJsonString(const rapidjson::Document& document) const;  // without spaces and line breaks

public:  // The rest of this class is unused so far, but kept for later features.
    rapidjson::Document getMetaInfo(const MetaInfo& info);
};

}  // namespace quobi
