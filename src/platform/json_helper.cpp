/*
 * Builds JSON documents member by member and turns them into text. addParamToJson() picks the
 * field of JsonParam that belongs to `type` and stores it in the document's root, which must
 * already be an object. getMetaInfo() uses it with the default type 0.
 */
#include "platform/json_helper.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace quobi {

JsonHelper* JsonHelper::getInstance() {
    static JsonHelper instance;
    return &instance;
}

void JsonHelper::addParamToJson(const JsonParam& param) {
    auto& memory = param.document->GetAllocator();
    const auto text = [&](const std::string& value) {
        // Copies the bytes into the document's own memory, so the member stays valid after `param`
        // is gone.
        return rapidjson::Value(value.data(), static_cast<rapidjson::SizeType>(value.size()), memory);
    };
    rapidjson::Value value;
    switch (param.type) {
        case 0:
            value = text(param.text);
            break;
        case 1:
            value = param.integer;
            break;
        case 2:
            value.SetArray();
            for (const auto& each : param.texts) value.PushBack(text(each), memory);
            break;
        case 3:
            value.SetArray();
            // RapidJSON moves the value, so `*each` is null afterwards.
            for (auto* each : param.values) value.PushBack(*each, memory);
            break;
        case 4:
            value = *param.nested;
            break;
        default:
            // An unknown type adds no member.
            return;
    }
    // AddMember() does not look for an existing name, so adding the same name twice yields two
    // members.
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
