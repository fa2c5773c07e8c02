#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

namespace roles {

// A range of counts with its label. It begins after the `maxCount` of the previous range.
struct CountRange {
    std::int64_t maxCount;
    const char* label;
};

// Returns the label of the range that contains `count`, or `defaultLabel` if none does. The first range begins at
// `minCount`.
inline std::string findRangeLabel(std::int64_t count, std::int64_t minCount, std::initializer_list<CountRange> ranges,
                                  const char* defaultLabel) {
    if (count < minCount) return defaultLabel;
    for (const CountRange& range : ranges) {
        if (count <= range.maxCount) return range.label;
    }
    return defaultLabel;
}

}  // namespace roles
