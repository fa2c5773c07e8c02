#pragma once

#include <vector>

#include "engine/pictures/texture.h"

// Pictures as GL is to hold them: their colours multiplied by alpha, so that smoothing brings no colour in from
// transparent pixels, and halved in size for when they are drawn small. From every thread.
namespace engine {

struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<Color> colors;
};

Color multipliedByAlpha(Color color);

Pixels pixelsOf(const Image& image, const Texture::Part& part);

// Halved `least` to `most` times; the list is counted by halvings, and empty below the least.
std::vector<Pixels> sizesOf(const Image& image, int least, int most);

// `scale` is in pixels of the frame for one of the texture.
int halvingsFor(float scale);

// A shipped picture is not kept larger than the frame shows it at its own size: that is a quarter of the memory where
// the frame has one pixel to the point.
int leastHalvings(const Texture& texture, float pixelsPerPoint);

}  // namespace engine
