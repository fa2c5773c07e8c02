#pragma once

#include <functional>
#include <string>

// Saves a screenshot of the running scene as .png or .jpg. The scene is drawn once more off screen, without a time
// step, in the size that View::frameSize() returns.
namespace engine {

[[nodiscard]] bool saveScreenshot(const std::string& path);

// Saves the screenshot in the next frame step. Then calls `onDone` with the full path. A relative path refers to the
// writable folder.
void saveScreenshotInNextFrame(std::string path, std::function<void(bool saved, const std::string& path)> onDone);

}  // namespace engine
