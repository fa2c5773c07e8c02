#pragma once

#include <functional>
#include <string>

// Saves a screenshot of the running scene as .png or .jpg. The scene is drawn once more off screen, without a time
// step, in the resolution of the window.
namespace engine {

[[nodiscard]] bool saveScreenshot(const std::string& path);

// Saves the screenshot in the next frame step. Then calls `onDone` with the full path.
void saveScreenshotInNextFrame(std::string path, std::function<void(bool saved, const std::string& path)> onDone);

}  // namespace engine
