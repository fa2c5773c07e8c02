#pragma once

#include <vector>

#include "engine/pictures/texture.h"

// Prepares pictures for OpenGL. The colours are multiplied by alpha, so that smoothing adds no colour from transparent
// pixels. Mip levels are smaller copies for pictures that are drawn small. Any thread may call makeMipLevels().
namespace engine {

struct PremultipliedImage {
    int width = 0;
    int height = 0;
    std::vector<Color> colors;
};

Color premultiply(Color color);

PremultipliedImage premultiplyRegion(const Image& image, const Texture::Region& region);

// Returns one entry for each mip level from 0 to `maxLevel`. The entries below `minLevel` are empty.
std::vector<PremultipliedImage> makeMipLevels(const Image& image, int minLevel, int maxLevel);

// `scale` is the number of frame pixels for each pixel of the texture.
int mipLevelFor(float scale);

// Returns the lowest mip level that the renderer keeps of the texture. Level 0 is the full size. If a PNG asset has
// about twice the resolution of the frame or more, the renderer keeps only smaller copies of it, which saves memory.
int minMipLevel(const Texture& texture, float pixelsPerPoint);

}  // namespace engine
