#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/pictures/texture.h"
#include "engine/spare/picture_filter.h"

// A Gaussian blur, across and then down, for the background of a dialog. It needs the game's window.
class TextureBlur {
public:
    static constexpr int kMostSamples = 64;

    // Saves the result under `fileName` in the writable folder, then calls back. Samples lie `step` pixels apart.
    static void create(const engine::Texture& texture, int radius, const std::string& fileName,
                       const std::function<void()>& callback, int step = 1);

    // One pass. `pixelSize` is the distance between two samples, in fractions of the picture.
    static engine::PictureFilter getBlurShader(engine::Vec2 pixelSize, engine::Vec2 direction,
                                               const std::vector<float>& weights);

    // The middle's first; each of the others counts on both sides. All together they make 1.
    static void calculateGaussianWeights(std::span<float> weights);
};
