#pragma once

#include <curl/curl.h>

#include <atomic>
#include <cstddef>
#include <memory>
#include <string>
#include <utility>

namespace engine {

// Every HTTP transfer is one of these, since addresses come from other players too: only http and https, also behind a
// redirection, certificates are checked, and headers and body have an end. How long it may take is its owner's rule.
class SafeTransfer {
public:
    SafeTransfer(std::string address, std::size_t longestBody);
    SafeTransfer(const SafeTransfer&) = delete;

    const std::string& server() const { return server_; }  // that the address names

    void open();                                    // makes libcurl's handle, which takes some kilobytes
    CURL* handle() const { return handle_.get(); }  // null until then
    static const SafeTransfer* of(CURL* handle);
    std::string takeBody() { return std::move(body_); }

    // Only for cancelTransfer, which makes it end at once.
    void cancel() { cancelled_ = true; }
    bool isCancelled() const { return cancelled_; }

    // What became of the transfer for which the library returned `result`.
    CURLcode outcome(CURLcode result) const;

private:
    static constexpr std::size_t kMostHeaderBytes = 1 << 20;  // the library keeps all that follow a body, however many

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

// Later transfers trust the roots in this file (PEM) in place of the system's, for development servers; the system's
// folder of single roots still counts. "" ends it.
void setHttpRoots(const std::string& file);
std::string httpRoots();

}  // namespace engine
