#pragma once

#include <zlib.h>

#include <string>

// Repeats the text this many times and compresses it with gzip.
inline std::string gzipRepeated(const std::string& text, int times) {
    constexpr int kAsGzip = 16;
    z_stream stream{};
    deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, MAX_WBITS + kAsGzip, 8, Z_DEFAULT_STRATEGY);
    std::string packed, buffer(1 << 16, 0);
    while (times-- > 0) {
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
        stream.avail_in = static_cast<uInt>(text.size());
        do {
            stream.next_out = reinterpret_cast<Bytef*>(buffer.data());
            stream.avail_out = static_cast<uInt>(buffer.size());
            deflate(&stream, times == 0 ? Z_FINISH : Z_NO_FLUSH);
            packed.append(buffer, 0, buffer.size() - stream.avail_out);
        } while (stream.avail_out == 0);
    }
    deflateEnd(&stream);
    return packed;
}

// Returns an HTTP response of a few kilobytes that unpacks to this many megabytes. It is compressed even if the client
// has not asked for compression.
inline std::string makeGzipBombResponse(int megabytes) {
    return "HTTP/1.1 200 OK\r\nTransfer-Encoding: gzip, gzip\r\n\r\n" +
           gzipRepeated(gzipRepeated(std::string(1 << 20, 0), megabytes), 1);
}
