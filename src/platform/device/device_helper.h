#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "java/java_values.h"
#include "platform/device/device_jni.h"

namespace quobi {

// Provides information about the device and reports its events.
//
//     auto* device = quobi::DeviceHelper::getInstance();
//     if (!device->IsNetworkAvailable()) showNetworkRetryDialog();
//     device->SetNetworkChangeListener([this](bool online) { ... });
//
// Callbacks and listeners run on the main thread. Functions that take a callback must be called there, too. All other
// information can be read on any thread. However, a value that must be requested from Java is "" on a thread that is
// not attached to the Java VM.
class DeviceHelper {
public:
    using TextMap = engine::TextMap;
    using Callback = std::function<void(bool success, const std::string& text)>;

    static DeviceHelper* getInstance();
    // Destroys the instance with its listeners and callbacks. No other thread may use the instance at that time.
    static void destruct();

    bool IsNetworkAvailable() const { return isOnline_; }
    // Adds a listener that is called at each report of the network state. Listeners cannot be removed.
    void SetNetworkChangeListener(std::function<void(bool online)> listener);

    // The following values are cached once they are known. getUniqueIdentifier() returns "" while the device is still
    // creating the ID. The callback receives the ID as soon as it is available.
    std::string getUniqueIdentifier(bool flag, Callback callback);
    std::string getNormalizedDeviceId() { return getUniqueIdentifier(false, nullptr); }
    // Send only a hash of this ID to other companies, because the ID can be the password of the guest account.
    std::string getAndroidId() { return getOrLoadText(androidId_, getAndroidIdJNI); }
    std::string getAdvertisingId();  // "" until the device has reported it
    std::string getOperator() { return getOrLoadText(networkOperator_, getOperatorJNI); }
    std::string getDeviceOEM() { return getOrLoadText(deviceOem_, getDeviceOEMJNI); }

    // The following values are not cached.
    std::string getAppName() const { return getAppNameJNI(); }
    std::string getAppVersion() const { return getAppVersionJNI(); }
    std::string getInstallerStoreName() const { return getInstallerStoreNameJNI(); }
    std::string getDeviceModel() const { return getDeviceModelJNI(); }
    std::string getDeviceOsVer() const { return getDeviceOSVersionJNI(); }
    std::string getNetworkType() const { return getNetworkTypeJNI(); }
    std::string getCurrencyCode() const { return getCurrencyCodeJNI(); }
    std::string getAllowedPermissions() const { return getAllowedPermissionsJNI(); }
    std::string getLocaleLanguage() const;  // English name in capitals, such as "GERMAN"

    // Requests the location for LocationManager, which receives the reply. Use LocationManager::getLocation() instead.
    void getLocation() const { getLocationJNI(); }

    // Copies an image to a folder that other apps can read. Wait for the callback before copying the next image,
    // because the device's next reply is passed to all waiting callbacks.
    void saveAndGetImagePathInExternalStorage(const std::string& path, Callback callback);
    // Passes the device's next reply to the callback, without copying another image.
    void awaitImagePath(Callback callback) { imagePathCallbacks_.push_back(std::move(callback)); }

    // Returns the keys and values of the URL's query.
    TextMap getKeyValueFromUrl(const std::string& url) const { return getKeyValueFromUrlJNI(url); }

    // Receives the keys and values of links from the device or the game server. The controller sets this callback on
    // the main thread. Links that arrive before that are dropped.
    std::function<void(const TextMap& message)> m_deepIntegrationCallback;
    // Sets the listener for the source of the installation, such as an advertisement. If the device has reported the
    // source before any listener was set, the first listener is called immediately.
    void SetAttributionListener(std::function<void(const std::string& referral)> listener);

    // These functions report events and replies, mostly from the Java side. They can be called on any thread.
    void OnNetworkReachabilityChange(bool reachable);
    void onMessageFromIntentRecieved(const TextMap& message);  // called when a link is received
    void onAttributionReceived(const std::string& referral);
    void onDeviceIdRcvd(bool success, const std::string& id);
    void onAdvertisingIdReceived(const std::string& id);
    void updateLocation(bool success, const std::string& latitude, const std::string& longitude);
    void onExternalPathReceived(bool success, const std::string& path);

private:
    DeviceHelper();

    // Returns the cached text. If it is empty, calls `load` first and stores the result.
    std::string getOrLoadText(std::string& cachedText, const std::function<std::string()>& load);
    void setCachedText(std::string& cachedText, const std::string& value);

    std::atomic<bool> isOnline_;
    std::mutex mutex_;  // guards the network listeners and the cached texts
    std::vector<std::function<void(bool)>> networkListeners_;
    std::string uniqueId_, androidId_, advertisingId_, deviceOem_, networkOperator_;

    // The following members are only used on the main thread.
    std::vector<Callback> deviceIdCallbacks_, imagePathCallbacks_;
    std::function<void(const std::string&)> attributionListener_;
    std::string pendingAttribution_;
};

}  // namespace quobi
