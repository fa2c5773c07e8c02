#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// The review of questions that the player has got wrong. Plain records: read on the XMPP thread, then owned by whoever
// gets them on the main thread.

// How a game of review went, and what to offer after it.
struct RelearningGameplayPopupStruct {
    std::string attempted;
    std::string moretocome;
    std::string correctlyanswered;
    std::int64_t time = 0;         // seconds to show it for
    std::vector<std::string> sku;  // ids of products
};

// How the player has answered so far, for the knowledge meter.
struct RelearningStruct {
    std::vector<std::pair<std::string, std::string>> category_map_data;  // a category, and its figures
    std::vector<std::pair<std::string, std::string>> stats;              // a label, and its total
    std::string description;
    std::string button_text;
    std::string coins;
    std::string popup_text;
    std::string total_correct_change;
    std::string total_wrong_change;
    bool popup_visible = false;
    bool coin_visible = true;
    std::string error;
};
