#pragma once

#include <cairo.h>

#include <functional>
#include <memory>

#include "engine/pictures/image.h"

// Between Cairo, which draws letters and pages, and the engine's pictures.
namespace engine {

// Transparent wherever `draw` leaves it alone.
Image drawnByCairo(int width, int height, const std::function<void(cairo_t*)>& draw);

struct DestroySurface {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
using CairoSurface = std::unique_ptr<cairo_surface_t, DestroySurface>;

CairoSurface cairoSurfaceOf(const Image& image);

// Each pixel is the mean of those that it covers.
Image resized(const Image& image, float scale);

}  // namespace engine
