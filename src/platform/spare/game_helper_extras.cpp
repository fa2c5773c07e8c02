#include <algorithm>

#include "platform/game_helper.h"

bool GameHelper::checkIfUTF(std::string_view text) const {
    return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
}
