#include <algorithm>

#include "engine/pictures/frame_picture.h"
#include "platform/device/game_helper.h"

bool GameHelper::checkIfUTF(std::string_view text) const {
    return std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
}

void GameHelper::captureScreenshot(std::function<void(bool, const std::string&)> callback,
                                   const std::string& fileName) const {
    engine::saveNextFrame(fileName, std::move(callback));
}
