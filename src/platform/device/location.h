#pragma once

#include <string>

// The location that the device has reported. Both values are "0.0" while the location is unknown.
struct LocationStruct {
    std::string latitude = "0.0";
    std::string longitude = "0.0";
};
