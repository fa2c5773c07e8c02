#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/device/game_helper.h"

// Shortens a text to the maximum length of a message that the player can write, send or store.
inline std::string cutToMessageLength(std::string_view text) {
    constexpr int kLongestMessage = 78;
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestMessage);
}

// Shortens a received message for display. The game never sends such long messages, but a modified program could, and
// calculating the layout of a very long text would freeze the screen.
inline std::string cutToBubble(std::string_view text) {
    constexpr int kLongestShown = 300;
    std::string shown = GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestShown);
    std::ranges::replace(shown, '\n', ' ');
    return shown;
}
