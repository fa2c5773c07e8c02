/*
 * Keeps the files of a page and holds down their number and size. During layout, find reserves an
 * empty entry for an unknown address and notes it as wanted; addPicture or addStyleSheet fills it
 * later, for the next layout to find.
 */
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
        // The empty entry counts towards kMostFiles and keeps the address from being wanted again,
        // even if its file never comes.
        files_[address];
        wanted_.insert(address);
    }
    return nullptr;
}

std::string PageFiles::styleSheet(const std::string& address) {
    const File* file = find(address);
    if (!file) return "";
    // An empty sheet costs 4096 bytes too, so after 256 requests the megabyte is used up and a
    // circle of imports ends.
    styleBytes_ += std::max(file->styleSheet.size(), kLeastStyleCost);
    return styleBytes_ <= kMostStyleBytes ? file->styleSheet : "";
}

bool PageFiles::takeRoomFor(std::size_t pixels) {
    // pixels_ never exceeds kMostPixels, so the subtraction cannot wrap around, as a sum with a
    // huge number could.
    const bool hasRoom = pixels <= kMostPixels - pixels_;
    if (hasRoom) pixels_ += pixels;
    return hasRoom;
}

void PageFiles::addPicture(const std::string& address, const Texture& picture) {
    add(address, {.size = picture.size(), .picture = cairoSurfaceOf(picture.image())});
}

void PageFiles::addStyleSheet(const std::string& address, const std::string& text) {
    if (text.size() <= kMostStyleBytes) add(address, {.styleSheet = text});
}

}  // namespace engine
