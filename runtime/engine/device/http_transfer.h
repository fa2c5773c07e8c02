#pragma once

#include <curl/curl.h>

#include <atomic>
#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/device/gzip_body.h"

namespace engine {

// An HTTP transfer with safety limits, which are needed because URLs may come from other players. It allows only http
// and https, also after a redirection. It checks certificates, and limits the size of the headers and the body. A body
// with the header "Content-Encoding: gzip" is unpacked, and the limit also applies to the unpacked body. The caller
// sets the time limit.
class HttpTransfer {
public:
    HttpTransfer(std::string url, std::size_t maxBodyBytes);
    HttpTransfer(const HttpTransfer&) = delete;

    const std::string& server() const { return server_; }  // the part of the URL that identifies the server

    // Creates libcurl's handle. Called only when the transfer starts, because each handle needs several kilobytes.
    void open();
    CURL* handle() const { return handle_.get(); }  // null before open()
    static const HttpTransfer* of(CURL* handle);
    std::string takeBody() { return std::move(body_); }

    // Only marks the transfer as cancelled. Call cancelTransfer() instead, which also stops the transfer.
    void cancel() { cancelled_ = true; }
    bool isCancelled() const { return cancelled_; }

    // Returns the result of the transfer. `curlResult` is the result from libcurl, which reports some failures as
    // success.
    CURLcode finalResult(CURLcode curlResult) const;

private:
    // Needed because libcurl stores the headers after a body (trailers) without any limit.
    static constexpr std::size_t kMaxHeaderBytes = 1 << 20;

    static std::size_t onHeaderLine(const char* line, std::size_t, std::size_t length, HttpTransfer* self);
    static std::size_t onBodyData(const char* bytes, std::size_t, std::size_t count, HttpTransfer* self);
    CURLcode addToBody(std::string_view bytes);

    const std::string url_;
    const std::string server_;
    const std::size_t maxBodyBytes_;
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle_{nullptr, curl_easy_cleanup};
    std::atomic<bool> cancelled_ = false;
    bool areHeadersComplete_ = false;
    std::size_t headerBytes_ = 0;
    bool isGzipAnnounced_ = false;  // The latest headers say that the body is gzip data.
    std::optional<GzipBody> gzipBody_;
    std::size_t receivedBodyBytes_ = 0;
    std::string body_;
    CURLcode abortReason_ = CURLE_OK;
};

// Sets a PEM file with CA certificates for later transfers and web pages. A server needs this if the system does not
// know its CA. For transfers, the file replaces the system's certificate file, but not the system's certificate folder.
// "" restores the system's file.
void setCaCertificatesFile(const std::string& file);
std::string caCertificatesFile();

}  // namespace engine
