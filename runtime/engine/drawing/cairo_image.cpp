/*
 * Moves pictures between Image, whose colours are not multiplied by alpha, and Cairo surfaces,
 * whose colours are. drawWithCairo() reads a surface back after drawing, and toCairoSurface()
 * fills one from an image. scaledImage() combines both: it paints the converted picture onto a
 * smaller or larger surface.
 */
#include "engine/drawing/cairo_image.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/mip_levels.h"

// Cairo stores a pixel as a 32-bit number with alpha in the highest byte. The colours are multiplied by alpha.
namespace engine {
namespace {

// The stride is in bytes and may be larger than the width needs, so it is added before the cast.
std::uint32_t* rowOf(cairo_surface_t* surface, int y) {
    return reinterpret_cast<std::uint32_t*>(cairo_image_surface_get_data(surface) +
                                            y * cairo_image_surface_get_stride(surface));
}

Color colorOf(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    // Avoids a division by zero below.
    if (alpha == 0) return colors::white.withAlpha(0);
    const auto channel = [&](int shift) {
        // Divides by alpha with rounding: a channel of 64 with an alpha of 128 gives (64 * 255 +
        // 64) / 128 = 128. The limit catches channels larger than alpha.
        return static_cast<std::uint8_t>(std::min((((pixel >> shift) & 255) * 255 + alpha / 2) / alpha, 255u));
    };
    return {channel(16), channel(8), channel(0), static_cast<std::uint8_t>(alpha)};
}

std::uint32_t pixelOf(Color color) {
    const auto [r, g, b, a] = premultiply(color);
    return std::uint32_t{a} << 24 | r << 16 | g << 8 | b;
}

}  // namespace

Image drawWithCairo(int width, int height, const std::function<void(cairo_t*)>& draw) {
    const CairoSurface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(surface.get()), cairo_destroy);
    draw(cairo.get());
    // Cairo may hold back drawing until the flush, so the pixels must not be read earlier.
    cairo_surface_flush(surface.get());
    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        const std::uint32_t* row = rowOf(surface.get(), y);
        std::transform(row, row + width, &image.at(0, y), colorOf);
    }
    return image;
}

CairoSurface toCairoSurface(const Image& image) {
    CairoSurface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.width(), image.height()));
    for (int y = 0; y < image.height(); ++y) {
        const auto row = image.pixels().begin() + static_cast<std::ptrdiff_t>(y) * image.width();
        std::transform(row, row + image.width(), rowOf(surface.get(), y), pixelOf);
    }
    // Tells Cairo that the pixels were changed without its functions.
    cairo_surface_mark_dirty(surface.get());
    return surface;
}

Image scaledImage(const Image& image, float scale) {
    // Keeps at least one pixel per side: 4 pixels at a scale of 0.1 round to 0 and become 1.
    const auto pixels = [scale](int side) { return std::max(1, static_cast<int>(std::lround(scale * side))); };
    const int width = pixels(image.width());
    const int height = pixels(image.height());
    const CairoSurface whole = toCairoSurface(image);
    return drawWithCairo(width, height, [&](cairo_t* cairo) {
        // Uses the rounded size, so that the picture fills the surface exactly: 15 pixels at 0.5
        // become 8, a factor of 8 / 15. The scale must be set before the source, which is fixed to
        // the coordinates in effect at that moment.
        cairo_scale(cairo, 1.0 * width / image.width(), 1.0 * height / image.height());
        cairo_set_source_surface(cairo, whole.get(), 0, 0);
        // Repeats the pixels of the edge outside the picture. Otherwise the edge would become partly transparent.
        cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
        cairo_paint(cairo);
    });
}

}  // namespace engine
