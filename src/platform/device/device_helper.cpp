/*
 * Connects the C++ code with the Java side of the device. Questions go out through the JNI
 * functions, and some answers are kept in cached texts. Replies and events may arrive on any
 * thread, so the reporting functions post them to the main thread, where the callbacks are kept
 * and called without a lock. Posted tasks ask getInstance() again when they run instead of keeping
 * a pointer, so they do not touch an instance that destruct() has removed meanwhile.
 */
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

// The position of a name is the engine's number for that language, so the order must not change.
constexpr const char* kLanguages[] = {
    "ENGLISH", "CHINESE", "FRENCH",    "ITALIAN",   "GERMAN",     "SPANISH", "DUTCH",
    "RUSSIAN", "KOREAN",  "JAPANESE",  "HUNGARIAN", "PORTUGUESE", "ARABIC",  "NORWEGIAN",
    "POLISH",  "TURKISH", "UKRAINIAN", "ROMANIAN",  "BULGARIAN",
};

// Never destroyed, because Java threads may report events until the process ends.
struct InstanceHolder {
    // Guards the creation and the removal of the instance, but not its use.
    std::mutex mutex;
    std::unique_ptr<DeviceHelper> instance;
};

InstanceHolder& instanceHolder() {
    static auto* holder = new InstanceHolder;
    return *holder;
}

// Removes all waiting callbacks and calls them. If a callback sends a new request, the new callback waits for the next
// call of this function.
void runCallbacks(std::vector<DeviceHelper::Callback>& callbacks, bool success, const std::string& text) {
    for (const auto& callback : std::exchange(callbacks, {})) callback(success, text);
}

}  // namespace

DeviceHelper* DeviceHelper::getInstance() {
    std::unique_lock lock(instanceHolder().mutex);
    std::unique_ptr<DeviceHelper>& instance = instanceHolder().instance;
    if (instance) return instance.get();
    instance.reset(new DeviceHelper);
    lock.unlock();  // Java may report the ID during the following call, and the report calls this function.
    getAdvertisingIdJNI();
    return instance.get();
}

// The next getInstance() creates a new instance with empty caches and no listeners, and requests
// the advertising ID again.
void DeviceHelper::destruct() {
    const std::lock_guard lock(instanceHolder().mutex);
    instanceHolder().instance.reset();
}

// Runs while getInstance() holds its mutex, so nothing called from here may call getInstance() on
// the same thread.
DeviceHelper::DeviceHelper() : isOnline_(isNetworkAvailableAndroidJNI()) {}

// `load` runs without the lock, so it may take long or report back to this class. Two threads may
// therefore both load, but the first stored text wins and both return it. An empty result is not
// kept, and the next call loads again.
std::string DeviceHelper::getOrLoadText(std::string& cachedText, const std::function<std::string()>& load) {
    {
        const std::lock_guard lock(mutex_);
        if (!cachedText.empty()) return cachedText;
    }
    std::string loadedText = load();
    const std::lock_guard lock(mutex_);
    if (cachedText.empty()) cachedText = std::move(loadedText);  // another thread may have set the text first
    return cachedText;
}

void DeviceHelper::setCachedText(std::string& cachedText, const std::string& value) {
    const std::lock_guard lock(mutex_);
    cachedText = value;
}

void DeviceHelper::SetNetworkChangeListener(std::function<void(bool)> listener) {
    // Calling an empty std::function throws, so it must not get into the list.
    if (!listener) return;
    const std::lock_guard lock(mutex_);
    networkListeners_.push_back(std::move(listener));
}

void DeviceHelper::OnNetworkReachabilityChange(bool reachable) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "DeviceHelper Callback isReachable : %d", reachable);
    // The lock covers both steps, so reports from two threads are posted in the order in which
    // they set isOnline_.
    const std::lock_guard lock(mutex_);
    isOnline_ = reachable;
    for (const auto& listener : networkListeners_) PostOnMainThread::PostToMain(listener, reachable);
}

// Looks in the cache, then in the saved settings, and asks the device last, so `flag` matters only
// when neither has an ID. If the device has none yet, the callback stays in the list until
// onDeviceIdRcvd().
std::string DeviceHelper::getUniqueIdentifier(bool flag, Callback callback) {
    if (callback) deviceIdCallbacks_.push_back(std::move(callback));
    std::string id = getOrLoadText(uniqueId_, [flag] {
        std::string savedId = engine::settings().getText(keys::kUniqueIdentifier);
        if (!savedId.empty()) return savedId;
        savedId = getDeviceIdJNI(flag);
        if (!savedId.empty()) engine::settings().setText(keys::kUniqueIdentifier, savedId);
        return savedId;
    });
    // Only calls the callbacks, and does not store the ID again. Otherwise this ID could replace a newer one that the
    // device has just reported.
    if (!id.empty()) PostOnMainThread::PostToMain([id] { runCallbacks(getInstance()->deviceIdCallbacks_, true, id); });
    return id;
}

void DeviceHelper::onDeviceIdRcvd(bool success, const std::string& id) {
    PostOnMainThread::PostToMain([success, id] {
        DeviceHelper& device = *getInstance();
        // The ID is stored before the callbacks run, so that one that asks for it gets the new ID.
        // An empty ID clears the cache but not the saved setting, from which the next question
        // loads it again.
        device.setCachedText(device.uniqueId_, id);
        if (!id.empty()) engine::settings().setText(keys::kUniqueIdentifier, id);
        runCallbacks(device.deviceIdCallbacks_, success, id);
    });
}

std::string DeviceHelper::getAdvertisingId() {
    return getOrLoadText(advertisingId_, [] {
        // This only sends the request, and the empty text keeps the cache open for
        // onAdvertisingIdReceived(). Until then, each call sends another request.
        getAdvertisingIdJNI();
        return std::string();
    });
}

void DeviceHelper::onAdvertisingIdReceived(const std::string& id) {
    PostOnMainThread::PostToMain([id] { getInstance()->setCachedText(getInstance()->advertisingId_, id); });
}

std::string DeviceHelper::getLocaleLanguage() const {
    const auto language = static_cast<std::size_t>(engine::currentLanguage());
    // A number outside the list gives "ENGLISH". A negative one does, too, because the cast makes
    // it very large.
    return language < std::size(kLanguages) ? kLanguages[language] : kLanguages[0];
}

void DeviceHelper::updateLocation(bool success, const std::string& latitude, const std::string& longitude) {
    // The texts are captured as copies, because the caller's strings may be gone when the task
    // runs.
    PostOnMainThread::PostToMain([success, latitude, longitude] {
        LocationManager::getInstance()->updateLocation(success, latitude, longitude);
    });
}

void DeviceHelper::saveAndGetImagePathInExternalStorage(const std::string& path, Callback callback) {
    // The callback must be in the list before the request goes out, or a quick reply could miss
    // it.
    if (callback) awaitImagePath(std::move(callback));
    saveAndGetImagePathInExternalStorageJNI(path);
}

void DeviceHelper::onExternalPathReceived(bool success, const std::string& path) {
    PostOnMainThread::PostToMain([success, path] { runCallbacks(getInstance()->imagePathCallbacks_, success, path); });
}

void DeviceHelper::onMessageFromIntentRecieved(const TextMap& message) {
    PostOnMainThread::PostToMain([message] {
        // Calls a copy, so the callback may replace m_deepIntegrationCallback while it runs.
        if (const auto callback = getInstance()->m_deepIntegrationCallback) callback(message);
    });
}

void DeviceHelper::onAttributionReceived(const std::string& referral) {
    PostOnMainThread::PostToMain([referral] {
        DeviceHelper& device = *getInstance();
        if (const auto listener = device.attributionListener_) {
            listener(referral);
        } else {
            // Only the latest report is kept: a second one before any listener is set replaces the
            // first.
            device.pendingAttribution_ = referral;
        }
    });
}

void DeviceHelper::SetAttributionListener(std::function<void(const std::string&)> listener) {
    attributionListener_ = std::move(listener);
    // The waiting text is taken out before the call, so it is delivered only once.
    if (const std::string attribution = std::exchange(pendingAttribution_, ""); !attribution.empty())
        attributionListener_(attribution);
}

}  // namespace quobi
