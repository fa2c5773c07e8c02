#pragma once

#include <curl/curl.h>

#include <atomic>
#include <cstddef>
#include <memory>
#include <string>
#include <utility>

namespace engine {

// An HTTP transfer with safety limits, which are needed because URLs may come from other players. It allows only http
// and https, also after a redirection. It checks certificates, and limits the size of the headers and the body. The
// caller sets the time limit.
class SafeTransfer {
public:
    SafeTransfer(std::string address, std::size_t longestBody);
    SafeTransfer(const SafeTransfer&) = delete;

    const std::string& server() const { return server_; }  // host and port in the URL

    // Creates libcurl's handle. Called only when the transfer starts, because each handle needs several kilobytes.
    void open();
    CURL* handle() const { return handle_.get(); }  // null before open()
    static const SafeTransfer* of(CURL* handle);
    std::string takeBody() { return std::move(body_); }

    // Only marks the transfer as cancelled. Call cancelTransfer() instead, which also stops the transfer.
    void cancel() { cancelled_ = true; }
    bool isCancelled() const { return cancelled_; }

    // Returns the result of the transfer. `curlResult` is the result from libcurl, which reports some failures as
    // success.
    CURLcode outcome(CURLcode result) const;

private:
    // Needed because libcurl stores the headers after a body (trailers) without any limit.
    static constexpr std::size_t kMostHeaderBytes = 1 << 20;

    static std::size_t watchHeaders(const char* line, std::size_t, std::size_t length, SafeTransfer* self);
    static std::size_t takeBytes(const char* bytes, std::size_t, std::size_t count, SafeTransfer* self);

    const std::string address_;
    const std::string server_;
    const std::size_t longestBody_;
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle_{nullptr, curl_easy_cleanup};
    std::atomic<bool> cancelled_ = false;
    bool headersEnded_ = false;
    std::size_t headerBytes_ = 0;
    std::string body_;
    CURLcode refusal_ = CURLE_OK;
};

// Sets a PEM file with CA certificates for later transfers. Development servers need this. The file replaces the
// system's certificate file, but the system's certificate folder is still used. "" restores the system's file.
void setHttpRoots(const std::string& file);
std::string httpRoots();

}  // namespace engine
