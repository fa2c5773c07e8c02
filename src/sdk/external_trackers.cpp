/*
 * Both handlers pass their events to one helper, which joins the name and the parameters into a
 * single debug log line.
 */
#include "sdk/external_trackers.h"

namespace {

// The event "user" with the id 42 gives "user, id=42".
void logTrackedEvent(const char* tag, const std::string& event, const engine::TextMap& parameters) {
    std::string text = event;
    for (const auto& [name, value] : parameters) text.append(", ").append(name).append("=").append(value);
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, tag, "%s", text.c_str());
}

}  // namespace

// `parameters` is dereferenced at once, so an event without parameters needs a pointer to an empty
// map, not a null pointer.
void FlurryHandler::logEvent(const char* event, const engine::TextMap* parameters) const {
    logTrackedEvent("FLURRY", event, *parameters);
}

void AppsFlyerHandler::setUserId(const std::string& id) const {
    logTrackedEvent("AppsFlyerHandler", "user", {{"id", id}});
}

void AppsFlyerHandler::trackEvent(const std::string& event, const engine::TextMap& parameters) const {
    logTrackedEvent("AppsFlyerHandler", event, parameters);
}
