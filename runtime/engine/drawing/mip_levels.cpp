/*
 * Turns an image into pixels for OpenGL. makeMipLevels() multiplies the full picture by its alpha
 * and then halves the latest copy again and again, so the means are taken of colours that alpha
 * has already weighted. mipLevelFor() picks a level for a drawing scale, and minMipLevel() uses it
 * to tell which large levels need not be kept.
 */
#include "engine/drawing/mip_levels.h"

#include <algorithm>

namespace engine {
namespace {

// Returns the picture in half its size. Each new pixel is the mean of four pixels.
PremultipliedImage halfSizeOf(const PremultipliedImage& from) {
    // An odd size is rounded down, so 5 columns become 2 and the fifth is not used. A side of 1
    // stays 1, and its single row or column then counts twice in the mean.
    PremultipliedImage half{std::max(1, from.width / 2), std::max(1, from.height / 2), {}};
    half.colors.reserve(static_cast<std::size_t>(half.width) * half.height);
    for (int y = 0; y < half.height; ++y) {
        const Color* upper = &from.colors[static_cast<std::size_t>(2 * y) * from.width];
        const Color* lower = 2 * y + 1 < from.height ? upper + from.width : upper;
        for (int x = 0; x < half.width; ++x) {
            const int left = 2 * x;
            const int right = std::min(left + 1, from.width - 1);
            const auto mean = [&](std::uint8_t Color::*channel) {
                const int sum =
                    upper[left].*channel + upper[right].*channel + lower[left].*channel + lower[right].*channel;
                return static_cast<std::uint8_t>((sum + 2) / 4);
            };
            half.colors.push_back({mean(&Color::r), mean(&Color::g), mean(&Color::b), mean(&Color::a)});
        }
    }
    return half;
}

}  // namespace

Color premultiply(Color color) {
    // These two cases are frequent and need no multiplication.
    if (color.a == 0) return {0, 0, 0, 0};
    return color.a == 255 ? color : Color{color.a, color.a, color.a, 255} * color;
}

PremultipliedImage premultiplyRegion(const Image& image, const Texture::Region& region) {
    PremultipliedImage pixels{region.width, region.height,
                              std::vector<Color>(static_cast<std::size_t>(region.width) * region.height)};
    auto next = pixels.colors.begin();
    for (int y = region.y; y < region.y + region.height; ++y) {
        const Color* row = &image.pixels()[static_cast<std::size_t>(y) * image.width() + region.x];
        next = std::transform(row, row + region.width, next, [](Color color) { return premultiply(color); });
    }
    return pixels;
}

std::vector<PremultipliedImage> makeMipLevels(const Image& image, int minLevel, int maxLevel) {
    std::vector<PremultipliedImage> levels;
    levels.push_back(premultiplyRegion(image, {0, 0, image.width(), image.height()}));
    for (int level = 1; level <= maxLevel; ++level) levels.push_back(halfSizeOf(levels.back()));
    // The large levels can be emptied only now, because each level was computed from the one
    // before it. `minLevel` must not exceed the number of entries.
    for (int level = 0; level < minLevel; ++level) levels[level] = {};
    return levels;
}

// Chooses the smallest copy that is enlarged by at most 7 %. A copy that is enlarged more looks blurred.
int mipLevelFor(float scale) {
    constexpr float kAlmostHalf = 0.535f;
    int level = 0;
    // Each halving of the copy doubles the scale at which it is drawn: 0.25 becomes 0.5 and then
    // 1, which gives level 2. A scale of 0 or less gives level 0.
    for (; scale > 0 && scale <= kAlmostHalf && level < Texture::kMaxMipLevel; scale *= 2) ++level;
    return level;
}

int minMipLevel(const Texture& texture, float pixelsPerPoint) {
    return texture.assetPath().empty() ? 0 : mipLevelFor(pixelsPerPoint / texture.pixelsPerPoint());
}

}  // namespace engine
