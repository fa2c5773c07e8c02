#include "sdk/admob_handler.h"

namespace quobi {

void AdmobHandler::ShowAds(int position, int type, int size) {
    Log::getInstance()->writeLog(Log::Debug, "AdmobHandler", "ShowAds called with adType is  %d and adsize is %d", type,
                                 size);
    if (!ads_) return;
    adParameters_["AdmobType"] = std::to_string(type);
    adParameters_["AdmobSizeEnum"] = std::to_string(size);
    ads_->showAds(adParameters_, position);
}

void AdmobHandler::closeAds() const {
    if (ads_) ads_->closeAds(adParameters_);
}

void AdmobHandler::setAdUnitId(const std::string& id) const {
    if (ads_) ads_->configDeveloperInfo({{"AdmobID", id}});
}

void AdmobHandler::addTestDeviceId(const std::string& id) const {
    if (!ads_) return;
    ads_->call("addTestDevice", id);
    ads_->setDebugMode(true);
}

}  // namespace quobi
