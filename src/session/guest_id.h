#pragma once

#include <string>

// A guest's id: the device's or, without one, a random one. The first one stays, since a device may fail to tell its id
// at a later start. It is kept like the secret that it is.
std::string GuestId(const std::string& device_id);
