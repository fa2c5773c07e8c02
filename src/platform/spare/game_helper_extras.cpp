#include "platform/spare/game_helper_extras.h"

#include <algorithm>

#include "engine/pictures/frame_picture.h"

bool checkIfUTF(std::string_view text) {
    return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
}

void captureScreenshot(std::function<void(bool, const std::string&)> callback, const std::string& fileName) {
    engine::saveNextFrame(fileName, std::move(callback));
}
