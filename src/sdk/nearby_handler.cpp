#include "sdk/nearby_handler.h"

namespace {

constexpr char kTag[] = "NearbyHandler";

void log(const char* text, quobi::Log::LOGLEVEL level = quobi::Log::Info) {
    quobi::Log::getInstance()->writeLog(level, kTag, "%s", text);
}

}  // namespace

bool NearbyHandler::load() { return plugin_.load(kTag, static_cast<ProtocolNearbyListener*>(this)); }

void NearbyHandler::publish(const std::string& message) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Info, kTag, "<Publish> values = %p, %d",
                                        static_cast<void*>(plugin_.get()), isNearbyConnected);
    if (!load()) return log("setup Nearby first <Publish>", quobi::Log::Debug);
    log("Publish in progress..");
    plugin_.call("publish", message);
}

void NearbyHandler::subscribe() {
    if (!load()) return log("setup Nearby first <Subscribe>", quobi::Log::Debug);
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
    tell(&ProtocolNearbyListener::onSubscribeResult, first, second, text);
}

void NearbyHandler::onPublisherLost(const char* first, const char* second, const char* text) {
    log("Message recieved via Nearby..! ");
    tell(&ProtocolNearbyListener::onPublisherLost, first, second, text);
}

void NearbyHandler::onPermissionChange(bool granted) {
    log("Nearby Permission changed..!");
    tell(&ProtocolNearbyListener::onPermissionChange, granted);
}

void NearbyHandler::onNearbyConnectSuccess() {
    isNearbyConnected = true;
    log("Connected to Nearby");
    tell(&ProtocolNearbyListener::onNearbyConnectSuccess);
}

void NearbyHandler::onNearbyConnectionDenied() {
    isNearbyConnected = false;
    log("Connected to Nearby denied");
    tell(&ProtocolNearbyListener::onNearbyConnectionDenied);
}

void NearbyHandler::onPublishSuccess() {
    log("Publish started successfully");
    tell(&ProtocolNearbyListener::onPublishSuccess);
}

void NearbyHandler::onSubcribeSuccess() {
    log("Subscribe started successfully");
    tell(&ProtocolNearbyListener::onSubcribeSuccess);
}

void NearbyHandler::onStopPublishSuccess() {
    log("Publish stopped successfully");
    tell(&ProtocolNearbyListener::onStopPublishSuccess);
}

void NearbyHandler::onStopSubscribeSuccess() {
    log("Subscribe stopped successfully");
    tell(&ProtocolNearbyListener::onStopSubscribeSuccess);
}

void NearbyHandler::onStopConnectionSuccess() {
    isNearbyConnected = false;
    log("Nearby Connection terminated successfully");
    tell(&ProtocolNearbyListener::onStopConnectionSuccess);
}

void NearbyHandler::setupNearby() {
    if (!load() || isNearbyConnected) return;
    log("Nearby setup in progress..");
    plugin_.call("setupNearby");
}
