#pragma once

#include <string>

// Small files that are a burden to whoever opens them. No camera or program makes any like these.
namespace heavy {

// 4096 x 4096 points in 33 kB, which are gone over 800 times.
inline std::string jpeg() {
    using namespace std::string_literals;
    const std::string steps = "\xff\xdb\x00\x43\x00"s + std::string(64, '\1');
    const std::string frame = "\xff\xc2\x00\x0b\x08\x10\x00\x10\x00\x01\x01\x11\x00"s;
    // Its one code, a zero, says that nothing changes in as many blocks as the next 14 bits tell, and 16384 more.
    const std::string codes = "\xff\xc4\x00\x14\x10\x01"s + std::string(15, '\0') + "\xe0";
    const std::string scan = "\xff\xda\x00\x08\x01\x01\x00\x01\x3f\x10"s + std::string(30, '\0');
    std::string file = "\xff\xd8" + steps + frame + codes;
    for (int scans = 0; scans < 800; ++scans) file += scan;
    return file + "\xff\xd9";
}

}  // namespace heavy
