#include "platform/device/device_helper.h"

#include <memory>
#include <utility>

#include "engine/device/language.h"
#include "engine/device/settings.h"
#include "platform/device/location_manager.h"
#include "platform/log.h"
#include "platform/settings_keys.h"
#include "platform/threads/post_on_main_thread.h"

using buzz::PostOnMainThread;

namespace quobi {
namespace {

constexpr char kTag[] = "DeviceHelper";

constexpr const char* kLanguages[] = {
    "ENGLISH", "CHINESE", "FRENCH",    "ITALIAN",   "GERMAN",     "SPANISH", "DUTCH",
    "RUSSIAN", "KOREAN",  "JAPANESE",  "HUNGARIAN", "PORTUGUESE", "ARABIC",  "NORWEGIAN",
    "POLISH",  "TURKISH", "UKRAINIAN", "ROMANIAN",  "BULGARIAN",
};

// Never destroyed, because Java threads may report events until the process ends.
struct Holder {
    std::mutex mutex;
    std::unique_ptr<DeviceHelper> instance;
};

Holder& holder() {
    static auto* holder = new Holder;
    return *holder;
}

// Removes all waiting callbacks and calls them. If a callback sends a new request, the new callback waits for the next
// reply.
void answer(std::vector<DeviceHelper::Callback>& waiting, bool success, const std::string& text) {
    for (const auto& callback : std::exchange(waiting, {})) callback(success, text);
}

}  // namespace

DeviceHelper* DeviceHelper::getInstance() {
    const std::lock_guard lock(holder().mutex);
    if (!holder().instance) holder().instance.reset(new DeviceHelper);
    return holder().instance.get();
}

void DeviceHelper::destruct() {
    const std::lock_guard lock(holder().mutex);
    holder().instance.reset();
}

DeviceHelper::DeviceHelper() : online_(isNetworkAvailableAndroidJNI()) { getAdvertisingIdJNI(); }

std::string DeviceHelper::keep(std::string& text, const std::function<std::string()>& ask) {
    {
        const std::lock_guard lock(mutex_);
        if (!text.empty()) return text;
    }
    std::string answer = ask();
    const std::lock_guard lock(mutex_);
    if (text.empty()) text = std::move(answer);  // another thread may have set the text first
    return text;
}

void DeviceHelper::set(std::string& text, const std::string& value) {
    const std::lock_guard lock(mutex_);
    text = value;
}

void DeviceHelper::SetNetworkChangeListener(std::function<void(bool)> listener) {
    if (!listener) return;
    const std::lock_guard lock(mutex_);
    listeners_.push_back(std::move(listener));
}

void DeviceHelper::OnNetworkReachabilityChange(bool reachable) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "DeviceHelper Callback isReachable : %d", reachable);
    const std::lock_guard lock(mutex_);
    online_ = reachable;
    for (const auto& listener : listeners_) PostOnMainThread::PostToMain(listener, reachable);
}

std::string DeviceHelper::getUniqueIdentifier(bool flag, Callback callback) {
    if (callback) idCallbacks_.push_back(std::move(callback));
    std::string id = keep(uniqueId_, [flag] {
        std::string known = engine::settings().getText(keys::kUniqueIdentifier);
        if (!known.empty()) return known;
        known = getDeviceIdJNI(flag);
        if (!known.empty()) engine::settings().setText(keys::kUniqueIdentifier, known);
        return known;
    });
    // Only calls the callbacks, and does not store the ID again. Otherwise this ID could replace a newer one that the
    // device has just reported.
    if (!id.empty()) PostOnMainThread::PostToMain([id] { answer(getInstance()->idCallbacks_, true, id); });
    return id;
}

void DeviceHelper::onDeviceIdRcvd(bool success, const std::string& id) {
    PostOnMainThread::PostToMain([success, id] {
        DeviceHelper& device = *getInstance();
        device.set(device.uniqueId_, id);
        if (!id.empty()) engine::settings().setText(keys::kUniqueIdentifier, id);
        answer(device.idCallbacks_, success, id);
    });
}

std::string DeviceHelper::getAdvertisingId() {
    return keep(advertisingId_, [] {
        getAdvertisingIdJNI();
        return std::string();
    });
}

void DeviceHelper::onAdvertisingIdReceived(const std::string& id) {
    PostOnMainThread::PostToMain([id] { getInstance()->set(getInstance()->advertisingId_, id); });
}

std::string DeviceHelper::getLocaleLanguage() const {
    const auto language = static_cast<std::size_t>(engine::currentLanguage());
    return language < std::size(kLanguages) ? kLanguages[language] : kLanguages[0];
}

void DeviceHelper::updateLocation(bool success, const std::string& latitude, const std::string& longitude) {
    PostOnMainThread::PostToMain([success, latitude, longitude] {
        LocationManager::getInstance()->updateLocation(success, latitude, longitude);
    });
}

void DeviceHelper::saveAndGetImagePathInExternalStorage(const std::string& path, Callback callback) {
    if (callback) pathCallbacks_.push_back(std::move(callback));
    saveAndGetImagePathInExternalStorageJNI(path);
}

void DeviceHelper::onExternalPathReceived(bool success, const std::string& path) {
    PostOnMainThread::PostToMain([success, path] { answer(getInstance()->pathCallbacks_, success, path); });
}

void DeviceHelper::onMessageFromIntentRecieved(const TextMap& message) {
    PostOnMainThread::PostToMain([message] {
        if (const auto callback = getInstance()->m_deepIntegrationCallback) callback(message);
    });
}

void DeviceHelper::onAttributionReceived(const std::string& data) {
    PostOnMainThread::PostToMain([data] {
        DeviceHelper& device = *getInstance();
        if (const auto listener = device.attributionListener_) {
            listener(data);
        } else {
            device.earlyAttribution_ = data;
        }
    });
}

void DeviceHelper::SetAttributionListener(std::function<void(const std::string&)> listener) {
    attributionListener_ = std::move(listener);
    if (const std::string early = std::exchange(earlyAttribution_, ""); !early.empty()) attributionListener_(early);
}

}  // namespace quobi
