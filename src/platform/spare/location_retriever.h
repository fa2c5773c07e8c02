#pragma once

#include <vector>

#include "java/protocol_generic.h"
#include "platform/device/location_manager.h"

namespace quobi {

// Requests the location from the location plug-in. Without this plug-in, no callback is called. Main thread only.
class LocationRetriever : public ProtocolGenericListener {
public:
    static LocationRetriever* getInstance();
    static void destruct();
    ~LocationRetriever();
    LocationRetriever(const LocationRetriever&) = delete;
    LocationRetriever& operator=(const LocationRetriever&) = delete;

    void getLocation(LocationCallback callback);
    void onActionResult(bool success, std::string latitude, std::string longitude) override;
    void onLocationUpdated(bool success, const std::string& latitude, const std::string& longitude);

private:
    LocationRetriever();

    engine::Weak<ProtocolGeneric> plugin_;
    std::vector<LocationCallback> pendingCallbacks_;
};

}  // namespace quobi
