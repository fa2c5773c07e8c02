#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/device/game_helper.h"

// Shortens a text to the maximum length of a message that the player can write, send or store.
inline std::string truncateMessage(std::string_view text) {
    constexpr int kMaxLength = 78;
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kMaxLength);
}

// Shortens a received message for display. The game never sends such long messages, but a modified program could, and
// calculating the layout of a very long text would freeze the screen.
inline std::string truncateForChatBubble(std::string_view text) {
    constexpr int kMaxLength = 300;
    std::string truncated = GameHelper::getInstance()->getTrimmedStringWithRange(text, kMaxLength);
    std::ranges::replace(truncated, '\n', ' ');
    return truncated;
}
