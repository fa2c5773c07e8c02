#include "engine/device/safe_transfer.h"

#include <mutex>
#include <string_view>

namespace engine {
namespace {

struct TrustedRoots {
    std::mutex mutex;
    std::string file;
};

TrustedRoots& trustedRoots() {
    static auto* roots = new TrustedRoots;
    return *roots;
}

}  // namespace

SafeTransfer::SafeTransfer(const std::string& address) {
    curl_easy_setopt(handle(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(handle(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle(), CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle(), CURLOPT_QUICK_EXIT, 1L);  // nobody waits for a slow name server after the end
    // A phone that moves leaves dead connections, so each is for one transfer. Later versions would share it.
    curl_easy_setopt(handle(), CURLOPT_FORBID_REUSE, 1L);
    curl_easy_setopt(handle(), CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
    curl_easy_setopt(handle(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle(), CURLOPT_XFERINFOFUNCTION, &watchProgress);
    curl_easy_setopt(handle(), CURLOPT_XFERINFODATA, this);
    curl_easy_setopt(handle(), CURLOPT_HEADERFUNCTION, &watchHeaders);
    curl_easy_setopt(handle(), CURLOPT_HEADERDATA, this);
    const std::lock_guard lock(trustedRoots().mutex);
    const std::string& roots = trustedRoots().file;
    if (!roots.empty()) curl_easy_setopt(handle(), CURLOPT_CAINFO, roots.c_str());
}

CURLcode SafeTransfer::outcome(CURLcode result) const {
    if (areHeadersTooLong()) return CURLE_FILESIZE_EXCEEDED;
    // The library takes a connection that ends inside the headers for an answer without a body.
    return result == CURLE_OK && !headersEnded_ ? CURLE_PARTIAL_FILE : result;
}

std::size_t SafeTransfer::watchHeaders(const char* bytes, std::size_t, std::size_t length, SafeTransfer* self) {
    const std::string_view line(bytes, length);
    // Each redirection and each interim answer has headers of its own. The library takes any letter case.
    if (length >= 5 && curl_strnequal(bytes, "HTTP/", 5)) self->headersEnded_ = false;
    if (line == "\r\n" || line == "\n") self->headersEnded_ = true;
    self->headerBytes_ += length;
    return self->areHeadersTooLong() ? 0 : length;
}

int SafeTransfer::watchProgress(SafeTransfer* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return self->isCancelled();
}

void setHttpRoots(const std::string& file) {
    const std::lock_guard lock(trustedRoots().mutex);
    trustedRoots().file = file;
}

std::string httpRoots() {
    const std::lock_guard lock(trustedRoots().mutex);
    return trustedRoots().file;
}

}  // namespace engine
