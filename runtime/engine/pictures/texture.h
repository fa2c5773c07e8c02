#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/object.h"
#include "engine/pictures/image.h"

// A picture that can be drawn. It lives as long as a sprite, frame or list uses it.
// It is plain data without a window; the renderer keeps a copy of its own, compares `revision`, and drops the
// copy when its Weak<const Texture> is null.
namespace engine {

class Texture : public Object {
public:
    // How much smaller than itself the renderer's copies of it get.
    static constexpr int kMostHalvings = 6;

    // The density is how many pixels make a point.
    explicit Texture(Image image, float density = 1, std::string file = {})
        : image_(std::move(image)), density_(density), file_(std::move(file)) {}

    // In points.
    Size size() const {
        return {static_cast<float>(image_.width()) / density_, static_cast<float>(image_.height()) / density_};
    }
    float density() const { return density_; }
    // As it was first asked for; empty when it comes from none.
    const std::string& file() const { return file_; }
    const Image& image() const { return image_; }

    // All who show it show the new picture.
    void replace(Image image);
    // Into a part of it; `x` and `y` in pixels from the top left. Allowed while the tree is being drawn.
    void write(int x, int y, const Image& part);
    unsigned revision() const { return revision_; }

    struct Part {
        int x, y, width, height;
    };
    // What has been written since that revision; null when the whole picture has to be taken anew.
    std::optional<std::span<const Part>> writtenSince(unsigned revision) const;
    // Letters come and go in it, and smaller copies of it would not be worth keeping.
    bool isWrittenInto() const { return !written_.empty(); }

private:
    Image image_;
    float density_;
    std::string file_;
    unsigned revision_ = 0;
    // Of the latest revisions, one each.
    std::vector<Part> written_;
};

}  // namespace engine
