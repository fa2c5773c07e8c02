#pragma once

#include <functional>
#include <string>

// The running scene, drawn once more off screen and without a time step, saved as .png or .jpg in pixels of
// the frame.
namespace engine {

[[nodiscard]] bool saveFrame(const std::string& path);

// In the next frame step; the function gets the full path.
void saveNextFrame(std::string path, std::function<void(bool saved, const std::string& path)> whenDone);

}  // namespace engine
