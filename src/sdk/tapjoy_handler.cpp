#include "sdk/tapjoy_handler.h"

namespace quobi {
namespace {

constexpr char kTag[] = "TAPJOY";

}  // namespace

void TapjoyHandler::setParams(const std::string& sdkKey, const std::string& placement, const std::string& third) {
    if ((adsPlugin_ && !hasConnectionFailed_) || sdkKey.empty()) return;
    hasConnectionFailed_ = false;
    sdkKey_ = sdkKey;
    placementId_ = placement;
    if (adsPlugin_.load(kTag, this)) adsPlugin_.call("setParams", sdkKey, placement, third);
}

void TapjoyHandler::onAdsResult(engine::AdsResult result, const char* message) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "ResultCode is %d and msg is %s ", result, message);
    switch (result) {
        case engine::OfferWallConnected:
            return signalConnectSuccess(message);
        case engine::OfferWallFailed:
            hasConnectionFailed_ = true;
            return signalConnectFail(message);
        case engine::AdReceived:
            return signalContentReceived(message);
        case engine::AdShown:
            return signalContentShown(message);
        case engine::AdDismissed:
            return signalContentDismissed(message);
        case engine::AdError:
            return signalContentShownError(message);
        default:
            return;
    }
}

}  // namespace quobi
