#include "engine/pictures/image.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cstring>
#include <memory>

#include "engine/device/files.h"

namespace engine {
namespace {

constexpr int kMaxSide = 4096;
// Limits the time for decoding a JPEG, because each scan covers the whole picture. Cameras write one to three scans,
// and image editors about ten.
constexpr int kMaxScans = 32;

// Initializes both formats before the first picture is decoded or saved. Otherwise SDL_image would initialize a format
// when it decodes the first picture of that format, which is not thread-safe. After this call, several threads may
// decode pictures at the same time.
void initializeFormats() { [[maybe_unused]] static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); }

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

struct StreamCloser {
    void operator()(SDL_RWops* stream) const { SDL_RWclose(stream); }
};
using Stream = std::unique_ptr<SDL_RWops, StreamCloser>;

// Reads big-endian numbers, as they are stored in PNG and JPEG. Bytes after the end are read as 0.
class BigEndianReader {
public:
    explicit BigEndianReader(std::string_view bytes) : bytes_(bytes) {}
    unsigned byteAt(std::size_t i) const { return i < bytes_.size() ? static_cast<unsigned char>(bytes_[i]) : 0; }
    unsigned uint16At(std::size_t i) const { return byteAt(i) << 8 | byteAt(i + 1); }
    unsigned uint32At(std::size_t i) const { return uint16At(i) << 16 | uint16At(i + 2); }

private:
    std::string_view bytes_;
};

// Returns false if a side is 0 or too long. This is checked before decoding, because otherwise a small file could
// demand gigabytes of memory.
bool isAllowedSize(unsigned width, unsigned height) {
    return width > 0 && height > 0 && width <= kMaxSide && height <= kMaxSide;
}

constexpr std::size_t kFirstChunk = 8;  // byte offset, after the signature of a PNG

// Calls `visit(kind, chunk)` for each complete chunk of a PNG. A chunk consists of length, kind, data and checksum.
template <class Visit>
void visitChunks(std::string_view png, Visit visit) {
    constexpr std::size_t kAroundData = 12;
    png.remove_prefix(kFirstChunk);
    while (png.size() >= kAroundData && BigEndianReader(png).uint32At(0) <= png.size() - kAroundData) {
        const std::size_t length = kAroundData + BigEndianReader(png).uint32At(0);
        visit(png.substr(4, 4), png.substr(0, length));
        png.remove_prefix(length);
    }
}

// Returns false if the data is not a PNG or the picture is too large.
bool isAllowedPng(std::string_view data) {
    constexpr std::string_view kStart("\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR", 16);  // signature and start of the size chunk
    const BigEndianReader bytes(data);
    return data.starts_with(kStart) && isAllowedSize(bytes.uint32At(16), bytes.uint32At(20));
}

// Keeps only the chunks that the pixels need. Otherwise the decoder would also decompress text chunks, which can grow a
// thousandfold.
std::string removeMetadata(std::string_view png) {
    std::string kept(png.substr(0, kFirstChunk));
    visitChunks(png, [&kept](std::string_view kind, std::string_view chunk) {
        constexpr std::string_view kKinds[] = {"IHDR", "PLTE", "tRNS", "IDAT", "IEND"};
        if (std::ranges::count(kKinds, kind)) kept += chunk;
    });
    return kept;
}

// Returns the position of the next marker outside the pixel data. Skips the restart markers and the escaped bytes
// within the pixel data.
std::size_t nextMarker(std::string_view jpeg, std::size_t from) {
    const BigEndianReader bytes(jpeg);
    const auto isMarker = [](unsigned kind) { return kind > 1 && kind != 0xff && (kind < 0xd0 || kind > 0xd7); };
    std::size_t at = jpeg.find('\xff', from);
    while (at != jpeg.npos && !isMarker(bytes.byteAt(at + 1))) at = jpeg.find('\xff', at + 1);
    return at;
}

// Returns false if the data is not a JPEG, the picture is too large, there are too many scans, or the end is missing.
// The decoder would fill the missing part of a picture with grey and report success.
bool isAllowedJpeg(std::string_view data) {
    constexpr unsigned kEnd = 0xd9, kScan = 0xda;
    if (!data.starts_with("\xff\xd8\xff")) return false;
    const BigEndianReader bytes(data);
    bool hasSize = false;
    int scans = 0;
    for (std::size_t at = nextMarker(data, 2); at != data.npos;
         at = nextMarker(data, at + 2 + bytes.uint16At(at + 2))) {
        const unsigned marker = bytes.byteAt(at + 1);
        const bool isFrame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        if (isFrame && !isAllowedSize(bytes.uint16At(at + 7), bytes.uint16At(at + 5))) return false;
        hasSize |= isFrame;
        if (marker == kScan && ++scans > kMaxScans) return false;
        if (marker == kEnd) return hasSize && scans > 0;
    }
    return false;
}

Surface decodeSurface(std::string_view bytes) {
    const bool png = isAllowedPng(bytes);
    if (!png && !isAllowedJpeg(bytes)) return nullptr;
    initializeFormats();
    const std::string pixels = png ? removeMetadata(bytes) : "";
    if (png) bytes = pixels;
    const Stream stream(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())));
    const Surface decoded(png ? IMG_LoadPNG_RW(stream.get()) : IMG_LoadJPG_RW(stream.get()));
    return Surface(decoded ? SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
}

}  // namespace

Image::Image(int width, int height, Color fill)
    : width_(width), height_(height), pixels_(static_cast<std::size_t>(width) * height, fill) {}

std::optional<Image> Image::decode(std::string_view bytes) {
    const Surface surface = decodeSurface(bytes);
    if (!surface || !isAllowedSize(surface->w, surface->h)) return {};
    Image image(surface->w, surface->h);
    const auto* row = static_cast<const char*>(surface->pixels);
    for (int y = 0; y < image.height(); ++y, row += surface->pitch) {
        std::memcpy(&image.at(0, y), row, static_cast<std::size_t>(image.width()) * sizeof(Color));
    }
    return image;
}

std::optional<Image> Image::load(std::string_view file) { return decode(readFile(file)); }

std::optional<PngHeader> PngHeader::read(std::string_view data) {
    constexpr unsigned kPerMetre = 1;
    if (!isAllowedPng(data)) return {};
    const BigEndianReader bytes(data);
    PngHeader header{static_cast<int>(bytes.uint32At(16)), static_cast<int>(bytes.uint32At(20))};
    visitChunks(data, [&header](std::string_view kind, std::string_view chunk) {
        const BigEndianReader density(chunk);
        if (kind != "pHYs" || density.byteAt(16) != kPerMetre) return;
        header.dotsPerInch = static_cast<int>(density.uint32At(8) * 0.0254 + 0.5);
    });
    return header;
}

bool Image::save(const std::string& path) const {
    initializeFormats();
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color*>(pixels_.data()), width_, height_, 32,
                                                             width_ * static_cast<int>(sizeof(Color)),
                                                             SDL_PIXELFORMAT_RGBA32));
    if (!surface) return false;
    if (path.ends_with(".png")) return IMG_SavePNG(surface.get(), path.c_str()) == 0;
    if (path.ends_with(".jpg")) return IMG_SaveJPG(surface.get(), path.c_str(), 90) == 0;
    return false;
}

}  // namespace engine
