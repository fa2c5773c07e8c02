#pragma once

#include <span>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/object.h"
#include "engine/pictures/image.h"

// A picture that can be drawn: one pixel is one point. It lives as long as a sprite, frame or list uses it.
// It is plain data without a window; the renderer keeps a copy of its own, compares `revision`, and drops the
// copy when its Weak<const Texture> is null.
namespace engine {

class Texture : public Object {
public:
    explicit Texture(Image image) : image_(std::move(image)) {}

    Size size() const { return {static_cast<float>(image_.width()), static_cast<float>(image_.height())}; }
    const Image& image() const { return image_; }

    // All who show it show the new picture.
    void replace(Image image);
    // Into a part of it; `x` and `y` from the top left. Allowed while the tree is being drawn.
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
    unsigned revision_ = 0;
    // Of the latest revisions, one each.
    std::vector<Part> written_;
};

}  // namespace engine
