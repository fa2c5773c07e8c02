#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/device/game_helper.h"

// Shortens a text to the maximum length of a chat message or a predefined message.
inline std::string truncateMessage(std::string_view text) {
    constexpr int kMaxLength = 78;
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kMaxLength);
}

// Shortens a message for display, and replaces its line breaks with spaces. The game never sends such long messages,
// but a modified program could, and calculating the layout of a long text is slow.
inline std::string truncateForChatBubble(std::string_view text) {
    constexpr int kMaxLength = 300;
    std::string truncated = GameHelper::getInstance()->getTrimmedStringWithRange(text, kMaxLength);
    std::ranges::replace(truncated, '\n', ' ');
    return truncated;
}
