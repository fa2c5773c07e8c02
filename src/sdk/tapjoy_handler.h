#pragma once

#include <exception>
#include <string>

#include "java/ads_plugin.h"
#include "sdk/bridge.h"

namespace quobi {

// Receives the events of the offer wall on the main thread.
class TapjoyListener {
public:
    virtual void onConnectSuccess(const char* message) = 0;
    virtual void onConnectFail(const char* message) = 0;
    virtual void onContentReceived(const char* message) = 0;
    virtual void onContentShown(const char* message) = 0;
    virtual void onContentDismissed(const char* message) = 0;
    virtual void onContentShownError(const char* message) = 0;

protected:
    ~TapjoyListener() = default;
};

class TapjoyException : public std::exception {
public:
    explicit TapjoyException(std::string message) : message_(std::move(message)) {}
    const char* what() const noexcept override { return message_.c_str(); }

private:
    std::string message_;
};

// Shows the offer wall, where players can earn coins and energy.
class TapjoyHandler final : public engine::AdsListener,
                            public SdkSingleton<TapjoyHandler>,
                            public ListenerList<TapjoyListener> {
public:
    // Loads the plug-in and sets its parameters, which connects it to the ad network. Without a key in deployment.ini,
    // the offer wall is disabled. Has no effect if the plug-in is already loaded, unless its connection has failed.
    void setParams(const std::string& sdkKey, const std::string& placement, const std::string& third);
    void setUserId(const std::string& id) const { adsPlugin_.call("setUserId", id); }

    void loadOfferWithPlacementId(const std::string& placement) const {
        adsPlugin_.call("loadOfferWithPlacementId", placement);
    }
    void showOfferWithPlacementId(const std::string& placement) const {
        adsPlugin_.call("showOfferWithPlacementId", placement);
    }

    void onAdsResult(engine::AdsResult result, const char* message) override;

    void signalConnectSuccess(const char* message) const {
        notifyListeners(&TapjoyListener::onConnectSuccess, message);
    }
    void signalConnectFail(const char* message) const { notifyListeners(&TapjoyListener::onConnectFail, message); }
    void signalContentReceived(const char* message) const {
        notifyListeners(&TapjoyListener::onContentReceived, message);
    }
    void signalContentShown(const char* message) const { notifyListeners(&TapjoyListener::onContentShown, message); }
    void signalContentDismissed(const char* message) const {
        notifyListeners(&TapjoyListener::onContentDismissed, message);
    }
    void signalContentShownError(const char* message) const {
        notifyListeners(&TapjoyListener::onContentShownError, message);
    }

private:
    PluginHandle<engine::AdsPlugin> adsPlugin_{"AddTapjoy"};
    std::string sdkKey_, placementId_;
    bool hasConnectionFailed_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    // The following two functions throw a TapjoyException if setParams() has not set a key and a placement before.
    void showOfferWall() const;
    void onActionComplete(const std::string& engagementId) const;
    void onInstallComplete(const std::string& sdkKey, const std::string& placement, const std::string& third) {
        setParams(sdkKey, placement, third);
    }
    bool isOfferWallLoaded(const std::string& placement) const {
        return adsPlugin_.call<bool>("isOfferWallLoaded", placement);
    }

private:
    void throwIfParamsMissing() const;
};

}  // namespace quobi
