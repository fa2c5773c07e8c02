#include "platform/text/json_helper.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace quobi {
namespace {

const rapidjson::Value& jsonMember(const rapidjson::Value& value, const char* name) {
    static const rapidjson::Value kNone;
    if (!value.IsObject()) return kNone;
    const auto found = value.FindMember(name);
    return found == value.MemberEnd() ? kNone : found->value;
}

}  // namespace

rapidjson::Document parseJson(std::string_view text) {
    rapidjson::Document document;
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
    return document;
}

std::string readTextMember(const rapidjson::Value& object, const char* memberName) {
    const rapidjson::Value& text = jsonMember(object, memberName);
    return text.IsString() ? std::string(text.GetString(), text.GetStringLength()) : "";
}

int readNumberMember(const rapidjson::Value& object, const char* memberName) {
    const rapidjson::Value& number = jsonMember(object, memberName);
    return number.IsInt() ? number.GetInt() : 0;
}

JsonHelper* JsonHelper::getInstance() {
    static JsonHelper instance;
    return &instance;
}

void JsonHelper::addParamToJson(const JsonParam& param) {
    auto& memory = param.document->GetAllocator();
    const auto text = [&](const std::string& value) {
        return rapidjson::Value(value.data(), static_cast<rapidjson::SizeType>(value.size()), memory);
    };
    rapidjson::Value value;
    switch (param.type) {
        case JsonParam::Text:
            value = text(param.text);
            break;
        case JsonParam::Integer:
            value = param.integer;
            break;
        case JsonParam::TextArray:
            value.SetArray();
            for (const auto& each : param.texts) value.PushBack(text(each), memory);
            break;
        case JsonParam::ValueArray:
            value.SetArray();
            for (auto* each : param.values) value.PushBack(*each, memory);
            break;
        case JsonParam::Nested:
            value = *param.nestedValue;
            break;
    }
    param.document->AddMember(text(param.name), value, memory);
}

std::string JsonHelper::getJsonString(const rapidjson::Document& document) const {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    return {buffer.GetString(), buffer.GetSize()};
}

rapidjson::Document JsonHelper::getMetaInfo(const MetaInfo& info) {
    rapidjson::Document document(rapidjson::kObjectType);
    addParamToJson({.document = &document, .name = "dbName", .text = info.dbName});
    addParamToJson({.document = &document, .name = "tableName", .text = info.tableName});
    return document;
}

}  // namespace quobi
