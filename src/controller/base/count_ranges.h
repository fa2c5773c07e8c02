#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

namespace roles {

// It begins where the one before it ends.
struct CountRange {
    std::int64_t last;
    const char* label;
};

// Of the range that holds the count, else `other`.
inline std::string labelOf(std::int64_t count, std::int64_t first, std::initializer_list<CountRange> ranges,
                           const char* other) {
    if (count < first) return other;
    for (const CountRange& range : ranges) {
        if (count <= range.last) return range.label;
    }
    return other;
}

}  // namespace roles
