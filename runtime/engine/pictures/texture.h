#pragma once

#include <functional>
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
    explicit Texture(Image image, float density = 1, std::string file = {});
    // A shipped picture, which stays in its file: the renderer reads it from there, and `image` only when it is asked.
    Texture(std::string shippedPath, const PngHeader& header, std::string file);

    // In points.
    Size size() const { return {static_cast<float>(across_) / density_, static_cast<float>(down_) / density_}; }
    int pixelsAcross() const { return across_; }
    int pixelsDown() const { return down_; }
    float density() const { return density_; }
    // As it was first asked for; empty when it comes from none.
    const std::string& file() const { return file_; }
    // Empty for all other pictures, and once it has been changed.
    const std::string& shippedPath() const { return shippedPath_; }
    const Image& image() const;

    // Into a part of it; `x` and `y` in pixels from the top left. Allowed while the tree is being drawn.
    void write(int x, int y, const Image& part);
    // Into whole rows, which become opaque. `fill` writes them in place. Nothing when there are no such rows.
    void writeRows(int top, int height, const std::function<void(std::span<Color>)>& fill);
    unsigned revision() const { return revision_; }

    struct Part {
        int x, y, width, height;
        bool isOpaque = false;  // and as wide as the texture
    };
    // What has been written since that revision; null when the whole picture has to be taken anew.
    std::optional<std::span<const Part>> writtenSince(unsigned revision) const;
    // Letters come and go in it, and smaller copies of it would not be worth keeping.
    bool isWrittenInto() const { return !written_.empty(); }

private:
    void noteWritten(const Part& part);

    mutable std::optional<Image> image_;
    int across_;
    int down_;
    float density_;
    std::string file_;
    std::string shippedPath_;
    unsigned revision_ = 0;
    // Of the latest revisions, one each.
    std::vector<Part> written_;
};

}  // namespace engine
