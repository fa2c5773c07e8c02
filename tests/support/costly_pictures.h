#pragma once

#include <cairo.h>
#include <zlib.h>

#include <string>

// These functions create small picture files that are expensive to open. The first two pictures have 4096 x 4096
// pixels.

// Creates a JPEG file with this number of scans: 32 kB for 800 scans. A decoder visits all pixels in each scan,
// although no scan changes any of them.
inline std::string makeSlowJpeg(int scans) {
    using namespace std::string_literals;
    std::string jpeg = "\xff\xd8\xff\xdb\x00\x43\x00"s + std::string(64, 1);  // quantization table
    jpeg += "\xff\xc2\x00\x0b\x08\x10\x00\x10\x00\x01\x01\x11\x00"s;          // frame header with the size
    // Huffman table with a code of one bit for empty blocks
    jpeg += "\xff\xc4\x00\x14\x10\x01"s + std::string(15, 0) + "\xe0";
    while (scans-- > 0) jpeg += "\xff\xda\x00\x08\x01\x01\x00\x01\x3f\x10"s + std::string(30, 0);
    return jpeg + "\xff\xd9";
}

inline std::string makeHugePng() {
    std::string png;
    const auto write = [](void* target, const unsigned char* bytes, unsigned length) {
        static_cast<std::string*>(target)->append(reinterpret_cast<const char*>(bytes), length);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A1, 4096, 4096);
    cairo_surface_write_to_png_stream(surface, write, &png);
    cairo_surface_destroy(surface);
    return png;
}

inline std::string makePngChunk(std::string kind, const std::string& content) {
    const auto number = [](unsigned long value) {
        std::string bytes;
        for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(value >> shift);
        return bytes;
    };
    kind += content;
    const auto* bytes = reinterpret_cast<const Bytef*>(kind.data());
    return number(content.size()) + kind + number(crc32(0, bytes, static_cast<uInt>(kind.size())));
}

// Inserts this number of texts into a PNG file. Each text has 8 MB, and is compressed to 8 kB.
inline std::string addLargePngTexts(const std::string& png, int texts) {
    constexpr std::size_t kHeaderEnd = 33;
    const std::string text(7'990'000, 'a');
    uLongf length = compressBound(text.size());
    std::string packed(length, 0);
    compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(text.data()),
             text.size());
    const std::string chunk = makePngChunk("zTXt", std::string("k\0\0", 3) + packed.substr(0, length));
    std::string heavy = png;
    while (texts-- > 0) heavy.insert(kHeaderEnd, chunk);
    return heavy;
}
