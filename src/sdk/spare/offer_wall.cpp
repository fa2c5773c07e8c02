#include "sdk/tapjoy_handler.h"

namespace quobi {

void TapjoyHandler::showOfferWall() const {
    throwIfParamsMissing();
    adsPlugin_.call("showOfferWall");
}

void TapjoyHandler::onActionComplete(const std::string& engagementId) const {
    Log::getInstance()->writeLog(Log::Debug, "TAPJOY", " onActionComplete called with engagementId %s",
                                 engagementId.c_str());
    throwIfParamsMissing();
    adsPlugin_.call("onActionComplete", engagementId);
}

void TapjoyHandler::throwIfParamsMissing() const {
    if (sdkKey_.empty() || placementId_.empty()) throw TapjoyException(" SetParams for tapjoy first ");
}

}  // namespace quobi
