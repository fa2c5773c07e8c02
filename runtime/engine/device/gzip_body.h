#pragma once

#include <curl/curl.h>
#include <zlib.h>

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// Unpacks the gzip body of an HTTP response while it arrives. libcurl could do this, but it would send an additional
// header with each request, reject bodies that are wrongly labelled, and accept incomplete ones.
class GzipBody {
public:
    // Returns whether a body that begins with these bytes can be gzip data.
    static bool canBeGzip(std::string_view firstBytes) { return firstBytes.starts_with('\x1f'); }

    GzipBody();
    ~GzipBody() { inflateEnd(&stream_); }
    GzipBody(const GzipBody&) = delete;

    // Unpacks the next part of the body and appends the result to `unpacked`, which never becomes larger than
    // `maxBytes`. Returns why the transfer must be aborted, or CURLE_OK. Ignores data after the end of the gzip data.
    CURLcode unpack(std::string_view part, std::string& unpacked, std::size_t maxBytes);
    bool isComplete() const { return isComplete_; }

private:
    z_stream stream_{};
    bool isComplete_ = false;
};

}  // namespace engine
