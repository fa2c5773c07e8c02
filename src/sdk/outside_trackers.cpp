#include "sdk/outside_trackers.h"

namespace {

void logTracked(const char* tag, const std::string& event, const engine::TextMap& parameters) {
    std::string text = event;
    for (const auto& [name, value] : parameters) text.append(", ").append(name).append("=").append(value);
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, tag, "%s", text.c_str());
}

}  // namespace

void FlurryHandler::logEvent(const char* event, const engine::TextMap* parameters) const {
    logTracked("FLURRY", event, *parameters);
}

void AppsFlyerHandler::setUserId(const std::string& id) const { logTracked("AppsFlyerHandler", "user", {{"id", id}}); }

void AppsFlyerHandler::trackEvent(const std::string& event, const engine::TextMap& parameters) const {
    logTracked("AppsFlyerHandler", event, parameters);
}
