#include "platform/spare/location_retriever.h"

#include <memory>
#include <utility>

#include "java/plugin_manager.h"
#include "platform/log.h"

namespace quobi {
namespace {

constexpr char kName[] = "LocationRetriever";  // name of the plug-in, also used as log tag
std::unique_ptr<LocationRetriever> instance;

}  // namespace

LocationRetriever* LocationRetriever::getInstance() {
    if (!instance) instance.reset(new LocationRetriever);
    return instance.get();
}

void LocationRetriever::destruct() { instance.reset(); }

LocationRetriever::LocationRetriever() : plugin_(engine::loadPlugin<ProtocolGeneric>(kName)) {
    if (plugin_) {
        Log::getInstance()->writeLog(Log::Debug, kName, "%s PlugIn Loaded Succesfully", kName);
        plugin_->setListener(this);
    } else {
        Log::getInstance()->writeLog(Log::Error, kName, "Problem in loading %s PlugIn", kName);
    }
}

LocationRetriever::~LocationRetriever() {
    if (plugin_) engine::unloadPlugin(kName);
}

void LocationRetriever::getLocation(LocationCallback callback) {
    if (callback) pendingCallbacks_.push_back(std::move(callback));
    if (plugin_) plugin_->call("getLocation");
}

void LocationRetriever::onActionResult(bool success, std::string latitude, std::string longitude) {
    onLocationUpdated(success, latitude, longitude);
}

void LocationRetriever::onLocationUpdated(bool success, const std::string& latitude, const std::string& longitude) {
    for (const auto& callback : std::exchange(pendingCallbacks_, {})) callback(success, latitude, longitude);
}

}  // namespace quobi
