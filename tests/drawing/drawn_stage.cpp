/*
 * Compares a drawn picture with a saved one and fails the test if too many pixels differ. Equal
 * pixels are skipped at once, and the others are searched for in the neighborhood of the same
 * place in the other picture.
 */
#include "drawing/drawn_stage.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int kChannelTolerance = 12;

// Returns whether the color is similar to that of the given pixel, or lies between the colors of the pixels around it.
bool hasColorNear(const Image& image, int centerX, int centerY, int distance, Color color) {
    const auto isInRange = [&](std::uint8_t Color::*channel) {
        int lowest = 255, highest = 0;
        for (int y = std::max(centerY - distance, 0); y <= std::min(centerY + distance, image.height() - 1); ++y) {
            for (int x = std::max(centerX - distance, 0); x <= std::min(centerX + distance, image.width() - 1); ++x) {
                lowest = std::min<int>(lowest, image.at(x, y).*channel);
                highest = std::max<int>(highest, image.at(x, y).*channel);
            }
        }
        // With a distance of 0 the range is a single pixel, so a channel of 100 accepts 88 to 112.
        return color.*channel >= lowest - kChannelTolerance && color.*channel <= highest + kChannelTolerance;
    };
    return isInRange(&Color::r) && isInRange(&Color::g) && isInRange(&Color::b);
}

double shareOfDifferentPixels(const Image& image, const Image& saved, int distance) {
    if (saved.width() != image.width() || saved.height() != image.height()) return 1;
    std::size_t different = 0;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (image.at(x, y) == saved.at(x, y)) continue;
            // Both directions are needed. A dot that only the new picture has passes the first
            // check, because its neighborhood also contains the background, but the second check
            // finds no such color in the saved picture.
            different += !hasColorNear(image, x, y, distance, saved.at(x, y)) ||
                         !hasColorNear(saved, x, y, distance, image.at(x, y));
        }
    }
    return static_cast<double>(different) / static_cast<double>(image.pixels().size());
}

}  // namespace

void expectSavedPicture(const Image& image, const std::string& path, const PictureTolerance& tolerance) {
    const auto saved = Image::load(path);
    // A saved picture that cannot be loaded counts as a full difference, so the new picture gets
    // written below.
    const double difference = saved ? shareOfDifferentPixels(image, *saved, tolerance.distance) : 1;
    if (difference <= tolerance.maxDifferentShare) return;
    // Without a slash, npos + 1 wraps to 0 and the whole path is taken as the name.
    const std::string now = testing::TempDir() + path.substr(path.find_last_of('/') + 1);
    ADD_FAILURE() << difference * 100 << " % of the pixels differ from " << path << "; "
                  << (image.save(now) ? "the new picture is " + now : "the new picture could not be saved");
}

}  // namespace engine
