#include "sdk/singular_handler.h"

namespace quobi {
namespace {

constexpr char kTag[] = "SINGULAR";
constexpr char PLUGIN_NAME[] = "PluginSingular";

}  // namespace

SingularHandler::SingularHandler() : plugin_(PLUGIN_NAME) {
    if (!plugin_.load(kTag))
        Log::getInstance()->writeLog(Log::Error, kTag, "Problem in loading %s PlugIn", PLUGIN_NAME);
}

void SingularHandler::startSession(const std::string& key, const std::string& secret, const std::string& deviceId) {
    isStarted_ = !key.empty() && !secret.empty();
    if (isStarted_) plugin_.call("init", key, secret, deviceId);
}

void SingularHandler::registerForUninstallTracking(const std::string& pushToken) const {
    if (isStarted_) plugin_.call("registerForUninstallTracking", pushToken);
}

void SingularHandler::logEvent(const std::string& event, const engine::TextMap& parameters) const {
    if (isStarted_) plugin_.call("trackEvent", event, parameters);
}

}  // namespace quobi
