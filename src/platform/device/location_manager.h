#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/device/location.h"

namespace quobi {

using LocationCallback = std::function<void(bool success, const std::string& latitude, const std::string& longitude)>;

// Where the device is, as last reported. Main thread only.
class LocationManager {
public:
    static LocationManager* getInstance();

    // Answers inside the call when the place is known and no newer one is asked for, else when the device
    // answers.
    void getLocation(LocationCallback callback, bool forceUpdate);
    // The same, and gives what is known now.
    LocationStruct getLocationSync(LocationCallback callback, bool forceUpdate);

    bool needToUpdateLocation() const;
    void updateLocation(bool success, const std::string& latitude, const std::string& longitude);

private:
    LocationStruct location_;
    std::vector<LocationCallback> waiting_;
};

}  // namespace quobi
