#pragma once

#include <string>

// Returns the id for the guest account of this device. It is also the guest's password. The first call returns
// `device_id`, or a random id if `device_id` is empty, and saves the result in the protected store. Later calls return
// the saved id, because a device may fail to report its own id at a later start.
std::string LoadOrCreateGuestId(const std::string& device_id);
