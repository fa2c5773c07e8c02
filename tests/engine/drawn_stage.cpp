/*
 * Compares a drawn picture with a stored PNG pixel by pixel, and records a failure without ending
 * the test if too many differ.
 */
#include "drawn_stage.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

void expectPicture(const Image& image, const std::string& name, int each, double few) {
    const auto saved = Image::load(std::string(TEST_DATA) + "/pictures/" + name + ".png");
    // Counts each pixel as different until a file of the same size is loaded, so a missing file
    // gives a share of 1.
    std::size_t different = image.pixels().size();
    if (saved && saved->width() == image.width() && saved->height() == image.height()) {
        different = 0;
        for (std::size_t i = 0; i < image.pixels().size(); ++i) {
            const Color now = image.pixels()[i];
            const Color then = saved->pixels()[i];
            different +=
                std::max({std::abs(now.r - then.r), std::abs(now.g - then.g), std::abs(now.b - then.b)}) > each;
        }
    }
    // With 640 x 960 = 614400 pixels and a `few` of 0.002, 1228 pixels may differ.
    const double share = static_cast<double>(different) / static_cast<double>(image.pixels().size());
    if (share <= few) return;
    const std::string path = testing::TempDir() + name + ".png";
    ADD_FAILURE() << share * 100 << " % of the pixels differ from " << name << ".png; "
                  << (image.save(path) ? "the new picture is " + path : "the new picture could not be saved");
}

}  // namespace engine
