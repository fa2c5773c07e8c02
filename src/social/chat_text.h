#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/device/game_helper.h"

// No message that is sent, composed or stored is longer than this.
inline std::string cutToMessageLength(std::string_view text) {
    constexpr int kLongestMessage = 78;
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestMessage);
}

// The game sends nothing near this long, but another player's program may, and laying that out would stall the screen.
inline std::string cutToBubble(std::string_view text) {
    constexpr int kLongestShown = 300;
    std::string shown = GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestShown);
    std::ranges::replace(shown, '\n', ' ');
    return shown;
}
