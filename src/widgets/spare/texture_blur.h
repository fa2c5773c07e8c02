#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/pictures/texture.h"
#include "engine/spare/picture_filter.h"

// Blurs a picture with a Gaussian filter, first horizontally and then vertically, for the background of a dialog. The
// filter uses OpenGL, so it works only while the game's window is open.
class TextureBlur {
public:
    static constexpr int kMaxSamples = 64;

    // Saves the blurred picture as `fileName` in the writable folder, then calls `callback`, even if saving has failed.
    // `step` is the distance between two samples in pixels.
    static void create(const engine::Texture& texture, int radius, const std::string& fileName,
                       const std::function<void()>& callback, int step = 1);

    // Returns the filter for one direction. `pixelSize` is the distance between two samples, as a fraction of the
    // picture's size.
    static engine::PictureFilter getBlurShader(engine::Vec2 pixelSize, engine::Vec2 direction,
                                               const std::vector<float>& weights);

    // Calculates the weights of the samples. The first weight is for the center pixel. All other weights are used
    // twice, once on each side of the center. Counted in this way, the weights add up to 1.
    static void calculateGaussianWeights(std::span<float> weights);
};
