#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/color.h"

// Pixels in memory, row by row from the top left. PNG and JPEG are told by their content. Damaged data, a side over
// 4096 pixels, or a JPEG that goes over its pixels too often gives nothing, never an exception. From every thread.
namespace engine {

// What a PNG says of itself before its pixels.
struct PngHeader {
    // None for all that is no PNG, or too large a one.
    static std::optional<PngHeader> read(std::string_view bytes);

    int width = 0;
    int height = 0;
    int dotsPerInch = 0;  // 0 when it does not say
};

class Image {
public:
    Image(int width, int height, Color fill = {0, 0, 0, 0});
    static std::optional<Image> decode(std::string_view bytes);
    static std::optional<Image> load(std::string_view file);
    // How many there are to decode, by the header; 0 when nothing would come of it.
    static std::size_t pixelsOf(std::string_view bytes);
    // As PNG or JPEG, by the name's ending.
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
