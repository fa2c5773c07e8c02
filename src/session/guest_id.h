#pragma once

#include <string>

// Who a guest is: the device's id or, without one, a random id. The first is kept like the secret that it is, since a
// device may fail to tell its id at a later start.
std::string GuestId(const std::string& device_id);
