/*
 * Blurs a picture in two passes, where the result of the horizontal pass is the input of the
 * vertical one. Both passes share one set of weights.
 */
#include "widgets/spare/texture_blur.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/device/files.h"
#include "platform/log.h"

using namespace engine;

void TextureBlur::create(const Texture& texture, int radius, const std::string& fileName,
                         const std::function<void()>& callback, int step) {
    // A radius of 10 with a step of 2 gives 5 weights. A step of 0 or less gives 1 weight and
    // avoids a division by zero.
    std::vector<float> weights(std::clamp(step > 0 ? radius / step : 0, 1, kMaxSamples));
    calculateGaussianWeights(weights);
    std::optional<Image> picture = texture.image();
    const Vec2 pixelSize{static_cast<float>(step) / static_cast<float>(picture->width()),
                         static_cast<float>(step) / static_cast<float>(picture->height())};
    for (const Vec2 direction : {Vec2{1, 0}, Vec2{0, 1}}) {
        // If the first pass yields no picture, the second is skipped and the error is logged
        // below.
        if (picture) picture = getBlurShader(pixelSize, direction, weights).apply(*picture);
    }
    if (!picture || !picture->save(writableFolder() + fileName)) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "TextureBlur", "could not save %s", fileName.c_str());
    }
    if (callback) callback();
}

PictureFilter TextureBlur::getBlurShader(Vec2 pixelSize, Vec2 direction, const std::vector<float>& weights) {
    return {readFile("Shaders/TextureBlur.fsh"),
            {{"pixelSize", pixelSize},
             {"direction", direction},
             {"radius", static_cast<int>(weights.size())},
             {"weights", weights}}};
}

void TextureBlur::calculateGaussianWeights(std::span<float> weights) {
    if (weights.empty()) return;
    const auto count = static_cast<float>(weights.size());
    weights[0] = 1;
    for (std::size_t i = 1; i < weights.size(); ++i) {
        // With 2 weights, `way` is 1, so the outer weight is about 0.0066 and the center keeps
        // about 0.9867. A single weight does not enter the loop, so the divisor is not 0.
        const float way = static_cast<float>(i) / (count - 1);
        weights[i] = std::exp(-4.4999995f * way * way) / (count * 0.8355428f);
        weights[0] -= 2 * weights[i];
    }
}
