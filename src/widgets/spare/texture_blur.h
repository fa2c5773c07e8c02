#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/pictures/texture.h"
#include "engine/spare/picture_filter.h"

// Blurs a picture with a Gaussian filter, first horizontally and then vertically, for the background of a dialog.
// Requires the game's window.
class TextureBlur {
public:
    static constexpr int kMostSamples = 64;

    // Saves the blurred picture as `fileName` in the writable folder, then calls `callback`. `step` is the distance
    // between two samples in pixels.
    static void create(const engine::Texture& texture, int radius, const std::string& fileName,
                       const std::function<void()>& callback, int step = 1);

    // Returns the filter for one direction. `pixelSize` is the distance between two samples, as a fraction of the
    // picture's size.
    static engine::PictureFilter getBlurShader(engine::Vec2 pixelSize, engine::Vec2 direction,
                                               const std::vector<float>& weights);

    // Calculates the weights of the samples. The first weight is for the center pixel. Every other weight is used on
    // both sides of the center. The sum of all weights in the filter is 1.
    static void calculateGaussianWeights(std::span<float> weights);
};
