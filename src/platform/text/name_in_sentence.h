#pragma once

#include <algorithm>
#include <string>

#include "platform/device/game_helper.h"

namespace quobi {

// Prepares a player's name for the beginning of an English sentence on the screen. Adds an invisible mark before an
// Arabic or Hebrew name. Without this mark, the whole sentence would be arranged from right to left.
inline std::string nameInSentence(const std::string& name) {
    const auto isRightToLeft = [](wchar_t letter) { return letter >= 0x590 && letter <= 0x8FF; };
    return std::ranges::any_of(utf8_to_wstring(name), isRightToLeft) ? "\u200E" + name : name;
}

}  // namespace quobi
