#include "platform/device/location_manager.h"

#include <utility>

#include "platform/device/device_helper.h"

namespace quobi {

LocationManager* LocationManager::getInstance() {
    static LocationManager manager;
    return &manager;
}

void LocationManager::getLocation(LocationCallback callback, bool forceUpdate) {
    if (callback) pendingCallbacks_.push_back(std::move(callback));
    if (forceUpdate || needToUpdateLocation()) {
        DeviceHelper::getInstance()->getLocation();
    } else {
        const LocationStruct known = location_;
        updateLocation(true, known.latitude, known.longitude);
    }
}

LocationStruct LocationManager::getLocationSync(LocationCallback callback, bool forceUpdate) {
    getLocation(std::move(callback), forceUpdate);
    return location_;
}

bool LocationManager::needToUpdateLocation() const {
    const LocationStruct unknown;
    return location_.latitude == unknown.latitude || location_.longitude == unknown.longitude;
}

void LocationManager::updateLocation(bool success, const std::string& latitude, const std::string& longitude) {
    location_ = {latitude, longitude};
    // The list is emptied first, because a callback may request the location again.
    for (const auto& callback : std::exchange(pendingCallbacks_, {})) callback(success, latitude, longitude);
}

}  // namespace quobi
