#pragma once

#include <cairo.h>

#include <functional>
#include <memory>

#include "engine/pictures/image.h"

// Converts between Cairo, which draws text and web pages, and the engine's images.
namespace engine {

// Returns an image with what `draw` has drawn. The rest of the image is transparent.
Image drawnByCairo(int width, int height, const std::function<void(cairo_t*)>& draw);

struct DestroySurface {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using CairoSurface = std::unique_ptr<cairo_surface_t, DestroySurface>;

CairoSurface cairoSurfaceOf(const Image& image);

// Returns the image in another size. Each new pixel is the mean of the pixels that it covers.
Image resized(const Image& image, float scale);

}  // namespace engine
