#include "widgets/spare/texture_blur.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/device/files.h"
#include "platform/log.h"

using namespace engine;

namespace {

// Along (dx, dy), which is also the distance between samples. The picture's edge goes on beyond it.
Image blurred(const Image& source, int dx, int dy, std::span<const float> weights) {
    const int reach = static_cast<int>(weights.size()) - 1;
    const auto channel = [](float sum) { return static_cast<std::uint8_t>(std::clamp(sum + 0.5f, 0.0f, 255.0f)); };
    Image result(source.width(), source.height());
    for (int y = 0; y < source.height(); ++y) {
        for (int x = 0; x < source.width(); ++x) {
            float r = 0, g = 0, b = 0, a = 0;
            for (int i = -reach; i <= reach; ++i) {
                const Color sample = source.at(std::clamp(x + i * dx, 0, source.width() - 1),
                                               std::clamp(y + i * dy, 0, source.height() - 1));
                const float weight = weights[std::abs(i)];
                r += weight * sample.r;
                g += weight * sample.g;
                b += weight * sample.b;
                a += weight * sample.a;
            }
            result.at(x, y) = {channel(r), channel(g), channel(b), channel(a)};
        }
    }
    return result;
}

}  // namespace

void TextureBlur::create(const Texture& texture, int radius, const std::string& fileName,
                         const std::function<void()>& callback, int step) {
    std::vector<float> weights(std::clamp(step > 0 ? radius / step : 0, 1, kMostSamples));
    calculateGaussianWeights(weights);
    const Image result = blurred(blurred(texture.image(), step, 0, weights), 0, step, weights);
    if (!result.save(writableFolder() + fileName)) {
        quobi::Log::getInstance()->writeLog(1, "TextureBlur", "could not save %s", fileName.c_str());
    }
    if (callback) callback();
}

void TextureBlur::calculateGaussianWeights(std::span<float> weights) {
    if (weights.empty()) return;
    const auto count = static_cast<float>(weights.size());
    weights[0] = 1;
    for (std::size_t i = 1; i < weights.size(); ++i) {
        const float way = static_cast<float>(i) / (count - 1);
        weights[i] = std::exp(-4.4999995f * way * way) / (count * 0.8355428f);
        weights[0] -= 2 * weights[i];
    }
}
