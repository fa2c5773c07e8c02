#pragma once

#include <string>
#include <string_view>

#include "platform/game_helper.h"

// No message that is sent, composed or stored is longer than this.
inline std::string cutToMessageLength(std::string_view text) {
    constexpr int kLongestMessage = 78;
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestMessage);
}
