#pragma once

#include <string>

// Who a guest is: the device's id, or for a device without one a random id, made once and kept like the secret it is.
std::string GuestId(const std::string& device_id);
