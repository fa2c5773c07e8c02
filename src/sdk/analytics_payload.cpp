#include "sdk/analytics_payload.h"

#include "engine/device/http.h"
#include "platform/deployment.h"
#include "platform/text/json_helper.h"
#include "platform/text/read_number.h"
#include "sdk/analytics_handler.h"
#include "talk/url_encode.h"

namespace quobi {

void AnalyticsHandler::sendEvent(const char* event, const engine::TextMap& parameters) const {
    const std::string address = buildRequest(event, parameters);
    if (!address.empty()) engine::httpGet(address);
}

std::string AnalyticsHandler::buildRequest(const char* event, const engine::TextMap& parameters) {
    const std::string host = deployment().text("hosts", "analytics");
    if (host.empty()) return "";
    rapidjson::Document document(rapidjson::kObjectType);
    addParamToJson({.document = &document, .name = "eventId", .value = event});
    for (const auto& [name, value] : parameters) addParamToJson({.document = &document, .name = name, .value = value});
    const std::string json = JsonHelper::getInstance()->getJsonString(document);
    Log::getInstance()->writeLog(Log::Debug, "Json String is ", "%s", json.c_str());
    return "https://" + host + "/analytics.php?" + addParam("payload", json, true);
}

std::string AnalyticsHandler::addParam(const std::string& key, const std::string& value, bool isFirst) {
    return (isFirst ? "" : "&") + key + "=" + talk_base::UrlEncodeString(value);
}

void AnalyticsHandler::addParamToJson(const ::JsonParam& param) {
    quobi::JsonParam member{.document = param.document, .name = param.name};
    rapidjson::Document object(rapidjson::kObjectType, &param.document->GetAllocator());
    switch (param.type) {
        case ::JsonParam::Text:
            member.text = param.value;
            break;
        case ::JsonParam::Integer:
            member.type = quobi::JsonParam::Integer;
            member.integer = readNumber(param.value);
            break;
        case ::JsonParam::Array:
            member.type = quobi::JsonParam::Texts;
            member.texts = param.values;
            break;
        case ::JsonParam::Object:
            addParamToJson({.document = &object, .name = param.name, .value = param.value});
            member.name = param.objectName;
            member.type = quobi::JsonParam::Nested;
            member.nested = &object;
            break;
        default:
            return;
    }
    JsonHelper::getInstance()->addParamToJson(member);
}

}  // namespace quobi
