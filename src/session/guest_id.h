#pragma once

#include <string>

// Returns the id of the guest account. The first call creates it from the device id, or at random if the device has
// none. Later calls return the saved id, because a device may fail to report its own id at a later start. The id is
// also the guest's password, so it is saved in the protected store.
std::string LoadOrCreateGuestId(const std::string& device_id);
