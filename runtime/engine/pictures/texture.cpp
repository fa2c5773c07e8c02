#include "engine/pictures/texture.h"

#include <algorithm>

namespace engine {
namespace {

// Limits how many changed regions a texture records for the renderer. The limit is high enough for a new screen, which
// may add some hundred letters in one frame. Each letter is one change.
constexpr std::size_t kRememberedWrites = 1024;

}  // namespace

Texture::Texture(Image image, float density, std::string file)
    : image_(std::move(image)),
      across_(image_->width()),
      down_(image_->height()),
      density_(density),
      file_(std::move(file)) {}

Texture::Texture(std::string shippedPath, const PngHeader& header, std::string file)
    : across_(header.width),
      down_(header.height),
      density_(header.dotsPerInch == 144 ? 2 : 1),
      file_(std::move(file)),
      shippedPath_(std::move(shippedPath)) {}

const Image& Texture::image() const {
    if (!image_) image_ = Image::load(shippedPath_);
    if (!image_) image_.emplace(across_, down_);
    return *image_;
}

void Texture::write(int x, int y, const Image& part) {
    const int left = std::max(0, x);
    const int top = std::max(0, y);
    const int right = std::min(image().width(), x + part.width());
    const int bottom = std::min(image().height(), y + part.height());
    if (left >= right || top >= bottom) return;
    shippedPath_.clear();
    for (int row = top; row < bottom; ++row) {
        std::copy_n(&part.pixels()[static_cast<std::size_t>(row - y) * part.width() + (left - x)], right - left,
                    &image_->at(left, row));
    }
    noteWritten({left, top, right - left, bottom - top});
}

void Texture::writeRows(int top, int height, const std::function<void(std::span<Color>)>& fill) {
    if (top < 0 || height <= 0 || height > image().height() || top > image().height() - height) return;
    shippedPath_.clear();
    fill({&image_->at(0, top), static_cast<std::size_t>(height) * static_cast<std::size_t>(image().width())});
    noteWritten({0, top, image().width(), height, true});
}

void Texture::noteWritten(const Part& part) {
    if (written_.size() == kRememberedWrites) written_.erase(written_.begin());
    written_.push_back(part);
    ++revision_;
}

std::optional<std::span<const Texture::Part>> Texture::writtenSince(unsigned revision) const {
    const std::size_t missed = revision_ - revision;
    if (missed > written_.size()) return {};
    return std::span(written_).last(missed);
}

}  // namespace engine
