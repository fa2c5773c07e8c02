#pragma once

#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/pictures/image.h"

// Applies a fragment shader to a picture, off screen. Main thread only, and not while a frame is being drawn.
namespace engine {

struct PictureFilter {
    using Value = std::variant<int, Vec2, std::vector<float>>;

    // Returns nullopt if no window is open, the picture is empty, or the shader does not compile.
    std::optional<Image> apply(const Image& source) const;

    // Written for OpenGL ES 2. The shader reads the picture from `uniform sampler2D picture`. The position of the
    // current pixel is in `varying vec2 pictureAt`. Outside the picture, the pixels of its edge are repeated.
    std::string fragmentShader;
    std::vector<std::pair<std::string, Value>> uniforms;
};

}  // namespace engine
