#include "platform/spare/game_helper_extras.h"

#include <algorithm>

#include "engine/pictures/screenshot.h"

bool checkIfUTF(std::string_view text) {
    return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
}

void captureScreenshot(std::function<void(bool, const std::string&)> callback, const std::string& fileName) {
    engine::saveScreenshotInNextFrame(fileName, std::move(callback));
}
