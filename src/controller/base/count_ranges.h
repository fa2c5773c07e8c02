#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

namespace roles {

// A range of counts with its label. It begins after the `maxCount` of the previous range.
struct CountRange {
    std::int64_t last;
    const char* label;
};

// Returns the label of the range that contains `count`, or `defaultLabel` if none does. The first range begins at
// `minCount`.
inline std::string labelOf(std::int64_t count, std::int64_t first, std::initializer_list<CountRange> ranges,
                           const char* other) {
    if (count < first) return other;
    for (const CountRange& range : ranges) {
        if (count <= range.last) return range.label;
    }
    return other;
}

}  // namespace roles
