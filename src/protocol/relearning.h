#pragma once

#include <cstdint>
#include <string>
#include <vector>

// How a game of review went, and what to offer after it.
struct RelearningGameplayPopupStruct {
    std::string attempted;
    std::string moretocome;
    std::string correctlyanswered;
    std::int64_t time = 0;         // seconds to show it for
    std::vector<std::string> sku;  // ids of products
};
