#include "sdk/admob_handler.h"

namespace quobi {

void AdmobHandler::ShowAds(int position, int type, int size) {
    Log::getInstance()->writeLog(Log::Debug, "AdmobHandler", "ShowAds called with adType is  %d and adsize is %d", type,
                                 size);
    if (!adsPlugin_) return;
    bannerParameters_["AdmobType"] = std::to_string(type);
    bannerParameters_["AdmobSizeEnum"] = std::to_string(size);
    adsPlugin_->showAds(bannerParameters_, position);
}

void AdmobHandler::closeAds() const {
    if (adsPlugin_) adsPlugin_->closeAds(bannerParameters_);
}

void AdmobHandler::setAdUnitId(const std::string& id) const {
    if (adsPlugin_) adsPlugin_->setDeveloperInfo({{"AdmobID", id}});
}

void AdmobHandler::addTestDeviceId(const std::string& id) const {
    if (!adsPlugin_) return;
    adsPlugin_->call("addTestDevice", id);
    adsPlugin_->setDebugMode(true);
}

}  // namespace quobi
