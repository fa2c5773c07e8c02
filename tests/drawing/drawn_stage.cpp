#include "drawing/drawn_stage.h"

#include <cstdlib>

namespace engine {

namespace {

constexpr int kChannelTolerance = 12;
constexpr double kMaxDifferentShare = 0.002;

bool areAlike(Color a, Color b) {
    return std::abs(a.r - b.r) <= kChannelTolerance && std::abs(a.g - b.g) <= kChannelTolerance &&
           std::abs(a.b - b.b) <= kChannelTolerance;
}

double shareOfDifferentPixels(const Image& image, const Image& saved) {
    if (saved.width() != image.width() || saved.height() != image.height()) return 1;
    std::size_t different = 0;
    for (std::size_t i = 0; i < image.pixels().size(); ++i) {
        different += !areAlike(image.pixels()[i], saved.pixels()[i]);
    }
    return static_cast<double>(different) / static_cast<double>(image.pixels().size());
}

}  // namespace

void expectSavedPicture(const Image& image, const std::string& path) {
    const auto saved = Image::load(path);
    const double difference = saved ? shareOfDifferentPixels(image, *saved) : 1;
    if (difference <= kMaxDifferentShare) return;
    const std::string now = testing::TempDir() + path.substr(path.find_last_of('/') + 1);
    ADD_FAILURE() << difference * 100 << " % of the pixels differ from " << path << "; "
                  << (image.save(now) ? "the new picture is " + now : "the new picture could not be saved");
}

}  // namespace engine
