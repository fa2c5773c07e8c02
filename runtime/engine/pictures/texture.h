#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/object.h"
#include "engine/pictures/image.h"

// A picture that can be drawn. It is plain data and needs no window. The renderer keeps its own copy, updates it when
// `revision` changes, and deletes it after the texture has been destroyed.
namespace engine {

class Texture : public Object {
public:
    // The highest mip level that the renderer makes of a texture. Level 0 has the full size, and every further level is
    // half as large as the level before.
    static constexpr int kMaxMipLevel = 6;

    explicit Texture(Image image, float pixelsPerPoint = 1, std::string file = {});
    // Creates the texture of an asset without decoding the file. The renderer reads the file itself, and image()
    // decodes it on demand.
    Texture(std::string assetPath, const PngHeader& header, std::string file);

    // Returns the size in points.
    Size size() const {
        return {static_cast<float>(pixelWidth_) / pixelsPerPoint_, static_cast<float>(pixelHeight_) / pixelsPerPoint_};
    }
    int pixelWidth() const { return pixelWidth_; }
    int pixelHeight() const { return pixelHeight_; }
    float pixelsPerPoint() const { return pixelsPerPoint_; }
    // Returns the file name as it was first requested, or "" if the texture does not come from a file.
    const std::string& file() const { return file_; }
    // Returns the path from which the renderer can read this texture. Returns "" if it is not a PNG asset, or if its
    // pixels have been changed.
    const std::string& assetPath() const { return assetPath_; }
    const Image& image() const;

    // Copies an image into the texture. `x` and `y` are in pixels from the top left. May be called while the scene is
    // drawn.
    void write(int x, int y, const Image& source);
    // Replaces whole rows with opaque pixels, which `fill` writes in place. Does nothing if any of the rows is outside
    // the texture.
    void writeRows(int top, int height, const std::function<void(std::span<Color>)>& fill);
    unsigned revision() const { return revision_; }

    struct Region {
        int x, y, width, height;
        bool isOpaque = false;  // set by writeRows()
    };
    // Returns the regions that have changed since that revision, or nullopt if the whole picture must be copied again.
    std::optional<std::span<const Region>> changedRegionsSince(unsigned revision) const;
    // Returns true if the pixels have been changed after the creation. The renderer then makes no smaller copies,
    // because each change would make them outdated.
    bool isModified() const { return !changedRegions_.empty(); }

private:
    void recordChange(const Region& region);

    mutable std::optional<Image> image_;
    int pixelWidth_;
    int pixelHeight_;
    float pixelsPerPoint_;
    std::string file_;
    std::string assetPath_;
    unsigned revision_ = 0;
    // One region for each of the latest revisions.
    std::vector<Region> changedRegions_;
};

}  // namespace engine
