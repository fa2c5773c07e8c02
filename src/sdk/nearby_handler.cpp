#include "sdk/nearby_handler.h"

namespace {

constexpr char kTag[] = "NearbyHandler";

void log(const char* text, quobi::Log::LOGLEVEL level = quobi::Log::Info) {
    quobi::Log::getInstance()->writeLog(level, kTag, "%s", text);
}

}  // namespace

bool NearbyHandler::loadPlugin() { return plugin_.load(kTag, static_cast<ProtocolNearbyListener*>(this)); }

void NearbyHandler::publish(const std::string& message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Info, kTag, "<Publish> values = %p, %d",
                                        static_cast<void*>(plugin_.get()), isNearbyConnected);
    if (!loadPlugin()) return log("setup Nearby first <Publish>", quobi::Log::Debug);
    log("Publish in progress..");
    plugin_.call("publish", message);
}

void NearbyHandler::subscribe() {
    if (!loadPlugin()) return log("setup Nearby first <Subscribe>", quobi::Log::Debug);
    log("Subscribe in progress..");
    plugin_.call("subscribe");
}

void NearbyHandler::stopPublish() const {
    if (!plugin_) return log("setup Nearby first ", quobi::Log::Debug);
    log("stopPublish in progress..");
    plugin_.call("stopPublish");
}

void NearbyHandler::stopSubscribe() const {
    if (!plugin_) return;
    log("stopSubscribe in progress..");
    plugin_.call("stopSubscribe");
}

void NearbyHandler::stopConnection() const {
    if (!plugin_) return;
    log("stopConnection in progress..");
    plugin_.call("stopConnection");
}

void NearbyHandler::onSubscribeResult(const char* first, const char* second, const char* text) {
    log("Message recieved via Nearby..! ");
    notifyListeners(&ProtocolNearbyListener::onSubscribeResult, first, second, text);
}

void NearbyHandler::onPublisherLost(const char* first, const char* second, const char* text) {
    log("Message recieved via Nearby..! ");
    notifyListeners(&ProtocolNearbyListener::onPublisherLost, first, second, text);
}

void NearbyHandler::onPermissionChange(bool granted) {
    log("Nearby Permission changed..!");
    notifyListeners(&ProtocolNearbyListener::onPermissionChange, granted);
}

void NearbyHandler::onNearbyConnectSuccess() {
    isNearbyConnected = true;
    log("Connected to Nearby");
    notifyListeners(&ProtocolNearbyListener::onNearbyConnectSuccess);
}

void NearbyHandler::onNearbyConnectionDenied() {
    isNearbyConnected = false;
    log("Connected to Nearby denied");
    notifyListeners(&ProtocolNearbyListener::onNearbyConnectionDenied);
}

void NearbyHandler::onPublishSuccess() {
    log("Publish started successfully");
    notifyListeners(&ProtocolNearbyListener::onPublishSuccess);
}

void NearbyHandler::onSubcribeSuccess() {
    log("Subscribe started successfully");
    notifyListeners(&ProtocolNearbyListener::onSubcribeSuccess);
}

void NearbyHandler::onStopPublishSuccess() {
    log("Publish stopped successfully");
    notifyListeners(&ProtocolNearbyListener::onStopPublishSuccess);
}

void NearbyHandler::onStopSubscribeSuccess() {
    log("Subscribe stopped successfully");
    notifyListeners(&ProtocolNearbyListener::onStopSubscribeSuccess);
}

void NearbyHandler::onStopConnectionSuccess() {
    isNearbyConnected = false;
    log("Nearby Connection terminated successfully");
    notifyListeners(&ProtocolNearbyListener::onStopConnectionSuccess);
}

void NearbyHandler::setupNearby() {
    if (!loadPlugin() || isNearbyConnected) return;
    log("Nearby setup in progress..");
    plugin_.call("setupNearby");
}
