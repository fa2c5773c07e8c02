/*
 * Sends one event to the game's own analytics service as a GET request: the event name and its
 * parameters become one JSON object, which travels URL-encoded in the query, and without a
 * configured host nothing is sent.
 */
#include "engine/device/http.h"
#include "platform/deployment_config.h"
#include "platform/text/json_helper.h"
#include "sdk/analytics_handler.h"
#include "talk/url_encode.h"

namespace quobi {

void AnalyticsHandler::sendEvent(const char* event, const engine::TextMap& parameters) const {
    const std::string url = buildRequest(event, parameters);
    if (!url.empty()) engine::httpGet(url);
}

std::string AnalyticsHandler::buildRequest(const char* event, const engine::TextMap& parameters) {
    const std::string host = deploymentConfig().text("hosts", "analytics");
    if (host.empty()) return "";
    rapidjson::Document document(rapidjson::kObjectType);
    JsonHelper& helper = *JsonHelper::getInstance();
    helper.addParamToJson({.document = &document, .name = "eventId", .text = event});
    for (const auto& [name, value] : parameters) {
        helper.addParamToJson({.document = &document, .name = name, .text = value});
    }
    const std::string json = helper.getJsonString(document);
    Log::getInstance()->writeLog(Log::Debug, "Json String is ", "%s", json.c_str());
    // The text before addParam already ends in "?", so the payload must count as the first
    // parameter and get no "&" in front.
    return "https://" + host + "/analytics.php?" + addParam("payload", json, true);
}

// Encodes only the value, so the key must already fit into a URL. Key "a" and value "1" give
// "a=1", or "&a=1" if the parameter is not the first.
std::string AnalyticsHandler::addParam(const std::string& key, const std::string& value, bool isFirst) {
    return (isFirst ? "" : "&") + key + "=" + talk_base::UrlEncodeString(value);
}

}  // namespace quobi
