/*
 * Unpacks gzip data in steps of one buffer. The zlib stream keeps its state between calls of
 * unpack(), so a body may be split at any byte.
 */
#include "engine/device/gzip_body.h"

#include <array>

namespace engine {

GzipBody::GzipBody() {
    constexpr int kGzipFormat = 16;
    inflateInit2(&stream_, MAX_WBITS + kGzipFormat);
}

CURLcode GzipBody::unpack(std::string_view part, std::string& unpacked, std::size_t maxBytes) {
    std::array<char, 1 << 16> buffer;
    stream_.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(part.data()));
    stream_.avail_in = static_cast<uInt>(part.size());
    // Zero lets the loop start, as if a full buffer had just been emptied.
    stream_.avail_out = 0;
    // zlib fills the whole buffer as long as there is more to unpack.
    while (!isComplete_ && stream_.avail_out == 0) {
        stream_.next_out = reinterpret_cast<Bytef*>(buffer.data());
        stream_.avail_out = static_cast<uInt>(buffer.size());
        const int result = inflate(&stream_, Z_NO_FLUSH);
        // Z_BUF_ERROR only means that no progress was possible, for example because the previous
        // round used up the input while exactly filling the buffer.
        if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR) return CURLE_BAD_CONTENT_ENCODING;
        isComplete_ = result == Z_STREAM_END;
        const std::size_t count = buffer.size() - stream_.avail_out;
        if (unpacked.size() + count > maxBytes) return CURLE_FILESIZE_EXCEEDED;
        unpacked.append(buffer.data(), count);
    }
    return CURLE_OK;
}

}  // namespace engine
