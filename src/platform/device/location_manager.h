#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/device/location.h"

namespace quobi {

using LocationCallback = std::function<void(bool success, const std::string& latitude, const std::string& longitude)>;

// Stores the location that the device reported last. Main thread only.
class LocationManager {
public:
    static LocationManager* getInstance();

    // Calls the callback immediately if the location is known and `forceUpdate` is false. Otherwise requests the
    // location and calls the callback when the device replies.
    void getLocation(LocationCallback callback, bool forceUpdate);
    // Does the same as getLocation(), and also returns the stored location.
    LocationStruct getLocationSync(LocationCallback callback, bool forceUpdate);

    bool needToUpdateLocation() const;
    void updateLocation(bool success, const std::string& latitude, const std::string& longitude);

private:
    LocationStruct location_;
    std::vector<LocationCallback> pendingCallbacks_;
};

}  // namespace quobi
