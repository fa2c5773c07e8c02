#include "engine/web/page_files.h"

#include "engine/web/addresses.h"

namespace engine {
namespace {

constexpr std::size_t kMostFiles = 64;
constexpr std::size_t kMostPixels = 16 << 20;
constexpr std::size_t kMostStyleBytes = 1 << 20;
constexpr std::size_t kLeastStyleCost = 4 << 10;

}  // namespace

const PageFiles::File* PageFiles::find(const std::string& address) {
    if (const auto known = files_.find(address); known != files_.end()) return &known->second;
    if (isWebAddress(address) && files_.size() < kMostFiles) {
        files_[address];
        wanted_.insert(address);
    }
    return nullptr;
}

cairo_surface_t* PageFiles::picture(const std::string& address) {
    const File* file = find(address);
    return file ? file->picture.get() : nullptr;
}

std::string PageFiles::styleSheet(const std::string& address) {
    const File* file = find(address);
    if (!file || file->picture) return "";
    styleBytes_ += std::max(file->bytes.size(), kLeastStyleCost);
    return styleBytes_ <= kMostStyleBytes ? file->bytes : "";
}

void PageFiles::add(const std::string& address, const std::string& bytes) {
    File& file = files_[address];
    // Decoding is what takes the time.
    if (const auto image = pixels_ < kMostPixels ? Image::decode(bytes) : std::nullopt) {
        pixels_ += image->pixels().size();
        if (pixels_ > kMostPixels) return;
        file.picture = cairoSurfaceOf(*image);
    } else if (bytes.size() > kMostStyleBytes) {
        return;
    }
    file.bytes = bytes;
}

}  // namespace engine
