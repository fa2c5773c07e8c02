#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// Records about the knowledge meter and relearning games, in which the player practises without opponents. Those from
// the server are created on the XMPP thread and passed to the main thread.

// The content of the panel that appears when the player must wait for the next relearning questions.
struct RelearningGameplayPopupStruct {
    std::string attempted;
    std::string moretocome;
    std::string correctlyanswered;
    std::int64_t time = 0;         // seconds until the next relearning questions
    std::vector<std::string> sku;  // product IDs
};

// Statistics about all answers of the player, which are shown on the knowledge meter.
struct RelearningStruct {
    // Pairs of a category and its statistics.
    std::vector<std::pair<std::string, std::string>> category_map_data;
    // Pairs of a label and a total number.
    std::vector<std::pair<std::string, std::string>> stats;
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
