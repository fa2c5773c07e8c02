/*
 * Keeps the pixels of a picture and a log of the regions that were changed. Pixels of an asset are
 * decoded when image() is first called. Both write functions change the pixels in place, clear the
 * asset path and record one region, which raises the revision by one. A caller that remembers a
 * revision can then ask for the regions it has missed.
 */
#include "engine/pictures/texture.h"

#include <algorithm>

namespace engine {
namespace {

// Limits how many changed regions a texture records for the renderer. The limit is high enough for a new screen, which
// may add some hundred letters in one frame. Each letter is one change.
constexpr std::size_t kMaxRecordedChanges = 1024;

}  // namespace

Texture::Texture(Image image, float pixelsPerPoint, std::string file)
    : image_(std::move(image)),
      pixelWidth_(image_->width()),
      pixelHeight_(image_->height()),
      pixelsPerPoint_(pixelsPerPoint),
      file_(std::move(file)) {}

Texture::Texture(std::string assetPath, const PngHeader& header, std::string file)
    : pixelWidth_(header.width),
      pixelHeight_(header.height),
      pixelsPerPoint_(header.dotsPerInch == 144 ? 2 : 1),
      file_(std::move(file)),
      assetPath_(std::move(assetPath)) {}

const Image& Texture::image() const {
    if (!image_) image_ = Image::load(assetPath_);
    // If decoding fails, an image of the size from the header takes its place, so the returned
    // reference is valid.
    if (!image_) image_.emplace(pixelWidth_, pixelHeight_);
    return *image_;
}

void Texture::write(int x, int y, const Image& source) {
    const int left = std::max(0, x);
    const int top = std::max(0, y);
    // Clips the source to the texture. Example: at x = -3, a source 10 pixels wide gives left = 0
    // and right = 7, and copying starts at source column 3.
    const int right = std::min(image().width(), x + source.width());
    const int bottom = std::min(image().height(), y + source.height());
    if (left >= right || top >= bottom) return;
    // Must come after image(), which may still need the path to decode the pixels.
    assetPath_.clear();
    for (int row = top; row < bottom; ++row) {
        std::copy_n(&source.pixels()[static_cast<std::size_t>(row - y) * source.width() + (left - x)], right - left,
                    &image_->at(left, row));
    }
    recordChange({left, top, right - left, bottom - top});
}

void Texture::writeRows(int top, int height, const std::function<void(std::span<Color>)>& fill) {
    // Compares by subtraction, because top + height could overflow.
    if (top < 0 || height <= 0 || height > image().height() || top > image().height() - height) return;
    assetPath_.clear();
    fill({&image_->at(0, top), static_cast<std::size_t>(height) * static_cast<std::size_t>(image().width())});
    recordChange({0, top, image().width(), height, true});
}

void Texture::recordChange(const Region& region) {
    if (changedRegions_.size() == kMaxRecordedChanges) changedRegions_.erase(changedRegions_.begin());
    changedRegions_.push_back(region);
    ++revision_;
}

std::optional<std::span<const Texture::Region>> Texture::changedRegionsSince(unsigned revision) const {
    // The log holds the latest revisions without gaps. Example: after 1030 changes it holds 1024,
    // so revision 1028 yields the last 2 regions, while revision 5 misses 1025 and yields nullopt.
    const std::size_t missed = revision_ - revision;
    if (missed > changedRegions_.size()) return {};
    return std::span(changedRegions_).last(missed);
}

}  // namespace engine
