/*
 * Makes the pixels of a picture's copies for GL. sizesOf() takes the whole image through
 * pixelsOf(), which multiplies it by alpha, and halves the latest copy until it has been halved
 * `most` times. halvingsFor() finds the copy that suits a drawing scale, and leastHalvings() asks
 * it which copies of a shipped picture are too large to keep.
 */
#include "engine/drawing/texture_sizes.h"

#include <algorithm>

namespace engine {
namespace {

// Returns the picture in half its size. Each new pixel is the mean of four pixels.
Pixels halved(const Pixels& from) {
    Pixels half{std::max(1, from.width / 2), std::max(1, from.height / 2), {}};
    half.colors.reserve(static_cast<std::size_t>(half.width) * half.height);
    for (int y = 0; y < half.height; ++y) {
        const Color* upper = &from.colors[static_cast<std::size_t>(2 * y) * from.width];
        // A picture that is one pixel high has no lower row, so the upper one counts twice.
        const Color* lower = 2 * y + 1 < from.height ? upper + from.width : upper;
        for (int x = 0; x < half.width; ++x) {
            const int left = 2 * x;
            const int right = std::min(left + 1, from.width - 1);
            const auto mean = [&](std::uint8_t Color::*channel) {
                const int sum =
                    upper[left].*channel + upper[right].*channel + lower[left].*channel + lower[right].*channel;
                // Adding 2 rounds to the nearest value instead of down: a sum of 7 gives 2, not 1.
                return static_cast<std::uint8_t>((sum + 2) / 4);
            };
            half.colors.push_back({mean(&Color::r), mean(&Color::g), mean(&Color::b), mean(&Color::a)});
        }
    }
    return half;
}

}  // namespace

Color multipliedByAlpha(Color color) {
    // These two cases are fast and apply to nearly all pixels.
    if (color.a == 0) return {0, 0, 0, 0};
    return color.a == 255 ? color : Color{color.a, color.a, color.a, 255} * color;
}

// The part must lie within the image, as the rows are read without a check.
Pixels pixelsOf(const Image& image, const Texture::Part& part) {
    Pixels pixels{part.width, part.height, std::vector<Color>(static_cast<std::size_t>(part.width) * part.height)};
    auto next = pixels.colors.begin();
    for (int y = part.y; y < part.y + part.height; ++y) {
        const Color* row = &image.pixels()[static_cast<std::size_t>(y) * image.width() + part.x];
        next = std::transform(row, row + part.width, next, [](Color color) { return multipliedByAlpha(color); });
    }
    return pixels;
}

std::vector<Pixels> sizesOf(const Image& image, int least, int most) {
    std::vector<Pixels> sizes;
    sizes.push_back(pixelsOf(image, {0, 0, image.width(), image.height()}));
    for (int halvings = 1; halvings <= most; ++halvings) sizes.push_back(halved(sizes.back()));
    // The full size is made even when it is not wanted, because the smaller ones are computed from
    // it.
    for (int halvings = 0; halvings < least; ++halvings) sizes[halvings] = {};
    return sizes;
}

// Chooses the smallest copy that is enlarged by at most 7 %. A copy that is enlarged more looks blurred.
int halvingsFor(float scale) {
    constexpr float kAlmostHalf = 0.535f;
    int halvings = 0;
    for (; scale > 0 && scale <= kAlmostHalf && halvings < Texture::kMostHalvings; scale *= 2) ++halvings;
    return halvings;
}

int leastHalvings(const Texture& texture, float pixelsPerPoint) {
    // A picture that was not shipped keeps its full size. A shipped one with density 2 in a frame
    // with 1 pixel per point has the scale 0.5, so its least is 1.
    return texture.shippedPath().empty() ? 0 : halvingsFor(pixelsPerPoint / texture.density());
}

}  // namespace engine
