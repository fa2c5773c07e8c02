#include "sdk/tapjoy_handler.h"

namespace quobi {

void TapjoyHandler::showOfferWall() const {
    checkParams();
    ads_.call("showOfferWall");
}

void TapjoyHandler::onActionComplete(const std::string& engagementId) const {
    Log::getInstance()->writeLog(Log::Debug, "TAPJOY", " onActionComplete called with engagementId %s",
                                 engagementId.c_str());
    checkParams();
    ads_.call("onActionComplete", engagementId);
}

void TapjoyHandler::checkParams() const {
    if (sdkKey_.empty() || placement_.empty()) throw TapjoyException(" SetParams for tapjoy first ");
}

}  // namespace quobi
