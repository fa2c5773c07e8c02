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
    static constexpr int kMostHalvings = 6;

    explicit Texture(Image image, float density = 1, std::string file = {});
    // Creates the texture of an asset without decoding the file. The renderer reads the file itself, and image()
    // decodes it on demand.
    Texture(std::string shippedPath, const PngHeader& header, std::string file);

    // Returns the size in points.
    Size size() const { return {static_cast<float>(across_) / density_, static_cast<float>(down_) / density_}; }
    int pixelsAcross() const { return across_; }
    int pixelsDown() const { return down_; }
    float density() const { return density_; }
    // Returns the file name as it was first requested, or "" if the texture does not come from a file.
    const std::string& file() const { return file_; }
    // Returns the path from which the renderer can read this texture. Returns "" if it is not an asset, or if its
    // pixels have been changed.
    const std::string& shippedPath() const { return shippedPath_; }
    const Image& image() const;

    // Copies an image into the texture. `x` and `y` are in pixels from the top left. May be called while the scene is
    // drawn.
    void write(int x, int y, const Image& part);
    // Replaces whole rows with opaque pixels, which `fill` writes in place. Does nothing if the rows are outside the
    // texture.
    void writeRows(int top, int height, const std::function<void(std::span<Color>)>& fill);
    unsigned revision() const { return revision_; }

    struct Part {
        int x, y, width, height;
        bool isOpaque = false;  // true if the region has no transparent pixels and is as wide as the texture
    };
    // Returns the regions that have changed since that revision, or nullopt if the whole picture must be copied
    // again.
    std::optional<std::span<const Part>> writtenSince(unsigned revision) const;
    // Returns true if the pixels have been changed after the creation. The renderer then makes no smaller copies,
    // because they would soon be outdated.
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
    // One region for each of the latest revisions.
    std::vector<Part> written_;
};

}  // namespace engine
