#pragma once

#include <string>

// Where the device is, as it says itself; "0.0" while that is not known.
struct LocationStruct {
    std::string latitude = "0.0";
    std::string longitude = "0.0";
};
