#pragma once

#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/pictures/image.h"

// Makes one picture of another with a fragment shader, off screen. Main thread only, outside the drawing of a frame.
namespace engine {

struct PictureFilter {
    using Value = std::variant<int, Vec2, std::vector<float>>;

    // None without an open window, or with a shader that does not compile.
    std::optional<Image> apply(const Image& source) const;

    // In the language of OpenGL ES 2. It reads `uniform sampler2D picture` around `varying vec2 pictureAt`; the
    // picture's edge goes on beyond it.
    std::string fragmentShader;
    std::vector<std::pair<std::string, Value>> uniforms;
};

}  // namespace engine
