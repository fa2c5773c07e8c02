#pragma once

#include <cairo.h>

#include <functional>
#include <memory>

#include "engine/pictures/image.h"

// Converts pictures from Cairo, which draws letters and scales pictures, to the engine's images and back.
namespace engine {

// Calls `draw` and returns the picture that it has drawn. All other pixels are transparent.
Image drawWithCairo(int width, int height, const std::function<void(cairo_t*)>& draw);

struct CairoSurfaceDeleter {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using CairoSurface = std::unique_ptr<cairo_surface_t, CairoSurfaceDeleter>;

CairoSurface toCairoSurface(const Image& image);

Image scaledImage(const Image& image, float scale);

}  // namespace engine
