#pragma once

#include "engine/geometry.h"
#include "engine/image.h"
#include "engine/object.h"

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

private:
    Image image_;
    unsigned revision_ = 0;
};

}  // namespace engine
