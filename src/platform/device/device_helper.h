#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "java/java_values.h"
#include "platform/device/device_jni.h"

namespace quobi {

// The device: its facts, and what happens on it.
//
//     auto* device = quobi::DeviceHelper::getInstance();
//     if (!device->IsNetworkAvailable()) showNetworkRetryDialog();
//     device->SetNetworkChangeListener([this](bool online) { ... });
//
// Answers and events always come on the main thread, in a later frame. Every thread may ask for facts. Only those that
// Java knows, such as the main thread, learn what is not known here yet; the others get "". Requests with a callback
// belong to the main thread.
class DeviceHelper {
public:
    using TextMap = engine::TextMap;
    using Callback = std::function<void(bool success, const std::string& text)>;

    static DeviceHelper* getInstance();
    // Forgets the instance with its listeners and callbacks, while no other thread uses it.
    static void destruct();

    bool IsNetworkAvailable() const { return online_; }
    // Called at each report of the network's state, for good.
    void SetNetworkChangeListener(std::function<void(bool online)> listener);

    // Kept once known. The empty id means that the callback is called when the device has made one.
    std::string getUniqueIdentifier(bool flag, Callback callback);
    std::string getNormalizedDeviceId() { return getUniqueIdentifier(false, nullptr); }
    std::string getAndroidId() { return keep(androidId_, getAndroidIdJNI); }  // a guest's password is made of it
    std::string getAdvertisingId();                                           // "" until it has arrived
    std::string getOperator() { return keep(operator_, getOperatorJNI); }
    std::string getDeviceOEM() { return keep(oem_, getDeviceOEMJNI); }

    // Asked at every call.
    std::string getAppName() const { return getAppNameJNI(); }
    std::string getAppVersion() const { return getAppVersionJNI(); }
    std::string getInstallerStoreName() const { return getInstallerStoreNameJNI(); }
    std::string getDeviceModel() const { return getDeviceModelJNI(); }
    std::string getDeviceOsVer() const { return getDeviceOSVersionJNI(); }
    std::string getNetworkType() const { return getNetworkTypeJNI(); }
    std::string getCurrencyCode() const { return getCurrencyCodeJNI(); }
    std::string getAllowedPermissions() const { return getAllowedPermissionsJNI(); }
    std::string getLocaleLanguage() const;  // the English name in capitals

    // LocationManager gets the answer; ask there.
    void getLocation() const { getLocationJNI(); }

    // Copies an image to where other apps can read it. One answer serves all requests that wait.
    void saveAndGetImagePathInExternalStorage(const std::string& path, Callback callback);

    // The keys and values of a link.
    TextMap getKeyValueFromUrl(const std::string& url) const { return getKeyValueFromUrlJNI(url); }

    // Links that opened the game. For a higher room to fill in, on the main thread; what arrives earlier is dropped.
    std::function<void(const TextMap& message)> m_deepIntegrationCallback;
    // Where the installation came from. The device says so once, often before the game is ready: that is told at once.
    void SetAttributionListener(std::function<void(const std::string& data)> listener);

    // What the device reports, on any thread.
    void OnNetworkReachabilityChange(bool reachable);
    void onMessageFromIntentRecieved(const TextMap& message);
    void onAttributionReceived(const std::string& data);
    void onDeviceIdRcvd(bool success, const std::string& id);
    void onAdvertisingIdReceived(const std::string& id);
    void updateLocation(bool success, const std::string& latitude, const std::string& longitude);
    void onExternalPathReceived(bool success, const std::string& path);

private:
    DeviceHelper();

    // The text, which is asked for while it is empty.
    std::string keep(std::string& text, const std::function<std::string()>& ask);
    void set(std::string& text, const std::string& value);

    std::atomic<bool> online_;
    std::mutex mutex_;  // guards the listeners and the texts
    std::vector<std::function<void(bool)>> listeners_;
    std::string uniqueId_, androidId_, advertisingId_, oem_, operator_;

    // Main thread only.
    std::vector<Callback> idCallbacks_, pathCallbacks_;
    std::function<void(const std::string&)> attributionListener_;
    std::string earlyAttribution_;
};

}  // namespace quobi
