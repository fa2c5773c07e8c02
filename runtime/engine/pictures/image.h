#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/color.h"

// Pixels in memory, row by row from the top left. The decoder recognises PNG and JPEG by their content. It rejects
// incomplete files, sides of more than 4096 pixels, and JPEGs with too many scans. Callable from every thread.
namespace engine {

// The properties of a PNG, which are read without decoding its pixels.
struct PngHeader {
    // Returns nullopt if the data is not a PNG or the picture is too large.
    static std::optional<PngHeader> read(std::string_view bytes);

    int width = 0;
    int height = 0;
    int dotsPerInch = 0;  // 0 if the file does not specify it
};

class Image {
public:
    Image(int width, int height, Color fill = {0, 0, 0, 0});
    static std::optional<Image> decode(std::string_view bytes);
    static std::optional<Image> load(std::string_view file);
    // Saves a PNG or a JPEG. The path must end in .png or .jpg.
    [[nodiscard]] bool save(const std::string& path) const;

    int width() const { return width_; }
    int height() const { return height_; }
    Color& at(int x, int y) { return pixels_[static_cast<std::size_t>(y) * width_ + x]; }
    Color at(int x, int y) const { return pixels_[static_cast<std::size_t>(y) * width_ + x]; }
    const std::vector<Color>& pixels() const { return pixels_; }

private:
    int width_;
    int height_;
    std::vector<Color> pixels_;
};

}  // namespace engine
