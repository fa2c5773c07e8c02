#include "engine/device/http_transfer.h"

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <string_view>

namespace engine {
namespace {

struct CaCertificatesState {
    std::mutex mutex;
    std::string file;
};

CaCertificatesState& caCertificatesState() {
    static auto* roots = new CaCertificatesState;
    return *roots;
}

// Returns the part of the URL that identifies the server, without the user name.
std::string serverOf(const std::string& url) {
    const std::string server = url.substr(0, url.find_first_of("/?#", url.find("//") + 2));
    return server.substr(server.rfind('@') + 1);
}

// Returns the hosts that are contacted without a proxy. They include localhost, because a proxy would look for that
// host on its own machine.
std::string hostsWithoutProxy() {
    const std::string thisMachine = "localhost,127.0.0.0/8,::1";
    const char* listed = std::getenv("no_proxy");
    if (!listed) listed = std::getenv("NO_PROXY");
    if (!listed) return thisMachine;
    return listed == std::string_view("*") ? listed : thisMachine + "," + listed;
}

// Returns the value of a header line if the header has this name.
std::optional<std::string> valueOf(std::string_view line, std::string_view name) {
    constexpr std::string_view kBlanks = " \t\r\n";
    if (line.size() < name.size() || !curl_strnequal(line.data(), name.data(), name.size())) return std::nullopt;
    line.remove_prefix(std::min(line.size(), line.find_first_not_of(kBlanks, name.size())));
    return std::string(line.substr(0, line.find_last_not_of(kBlanks) + 1));
}

// Returns true if this header line says that the server has compressed the body for the transfer. Such a transfer is
// aborted, because libcurl would decompress the body, and a few bytes could become gigabytes.
bool isCompressedForTransfer(std::string_view header) {
    const auto encoding = valueOf(header, "Transfer-Encoding:");
    return encoding && !curl_strequal(encoding->c_str(), "chunked") && !curl_strequal(encoding->c_str(), "identity");
}

// Returns true if this header line says that the body is gzip data.
bool announcesGzip(std::string_view header) {
    const auto encoding = valueOf(header, "Content-Encoding:");
    return encoding && (curl_strequal(encoding->c_str(), "gzip") || curl_strequal(encoding->c_str(), "x-gzip"));
}

}  // namespace

HttpTransfer::HttpTransfer(std::string url, std::size_t maxBodyBytes)
    : url_(std::move(url)), server_(serverOf(url_)), maxBodyBytes_(maxBodyBytes) {}

void HttpTransfer::open() {
    handle_.reset(curl_easy_init());
    curl_easy_setopt(handle(), CURLOPT_PRIVATE, this);
    curl_easy_setopt(handle(), CURLOPT_URL, url_.c_str());
    curl_easy_setopt(handle(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle(), CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle(), CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
    curl_easy_setopt(handle(), CURLOPT_NOSIGNAL, 1L);
    // When the program ends, it must not wait for a slow DNS server.
    curl_easy_setopt(handle(), CURLOPT_QUICK_EXIT, 1L);
    // Uses a new connection for each transfer. After a phone has changed its network, its old connections are dead.
    curl_easy_setopt(handle(), CURLOPT_FORBID_REUSE, 1L);
    // Uses HTTP/1.1, so that each transfer has its own connection. With HTTP/2, several transfers would share one.
    curl_easy_setopt(handle(), CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
    curl_easy_setopt(handle(), CURLOPT_HEADERFUNCTION, &onHeaderLine);
    curl_easy_setopt(handle(), CURLOPT_HEADERDATA, this);
    curl_easy_setopt(handle(), CURLOPT_WRITEFUNCTION, &onBodyData);
    curl_easy_setopt(handle(), CURLOPT_WRITEDATA, this);
    // libcurl checks this limit only when the server announces the size of the body. onBodyData() always checks it.
    curl_easy_setopt(handle(), CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(maxBodyBytes_));
    const std::lock_guard lock(caCertificatesState().mutex);
    const std::string& roots = caCertificatesState().file;
    if (!roots.empty()) curl_easy_setopt(handle(), CURLOPT_CAINFO, roots.c_str());
}

const HttpTransfer* HttpTransfer::of(CURL* handle) {
    const HttpTransfer* transfer = nullptr;
    curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
    return transfer;
}

CURLcode HttpTransfer::finalResult(CURLcode curlResult) const {
    if (abortReason_ != CURLE_OK) return abortReason_;
    // libcurl also reports success if the connection is lost within the headers, or within gzip data of unknown length.
    const bool isComplete = areHeadersComplete_ && (!gzipBody_ || gzipBody_->isComplete());
    return curlResult == CURLE_OK && !isComplete ? CURLE_PARTIAL_FILE : curlResult;
}

std::size_t HttpTransfer::onHeaderLine(const char* bytes, std::size_t, std::size_t length, HttpTransfer* self) {
    const std::string_view line(bytes, length);
    // A status line begins new headers, for example after a redirection. libcurl accepts it in any letter case.
    if (length >= 5 && curl_strnequal(bytes, "HTTP/", 5)) self->areHeadersComplete_ = self->isGzipAnnounced_ = false;
    if (announcesGzip(line)) self->isGzipAnnounced_ = true;
    if (line == "\r\n" || line == "\n") self->areHeadersComplete_ = true;
    self->headerBytes_ += length;
    if (self->headerBytes_ > kMaxHeaderBytes) self->abortReason_ = CURLE_FILESIZE_EXCEEDED;
    if (isCompressedForTransfer(line)) self->abortReason_ = CURLE_BAD_CONTENT_ENCODING;
    return self->abortReason_ == CURLE_OK ? length : 0;
}

std::size_t HttpTransfer::onBodyData(const char* bytes, std::size_t, std::size_t count, HttpTransfer* self) {
    self->abortReason_ = self->addToBody({bytes, count});
    return self->abortReason_ == CURLE_OK ? count : 0;
}

CURLcode HttpTransfer::addToBody(std::string_view bytes) {
    receivedBodyBytes_ += bytes.size();
    if (receivedBodyBytes_ > maxBodyBytes_) return CURLE_FILESIZE_EXCEEDED;
    // Some servers also announce gzip for files that are not compressed.
    if (isGzipAnnounced_ && receivedBodyBytes_ == bytes.size() && GzipBody::canBeGzip(bytes)) gzipBody_.emplace();
    if (gzipBody_) return gzipBody_->unpack(bytes, body_, maxBodyBytes_);
    body_.append(bytes);
    return CURLE_OK;
}

void setCaCertificatesFile(const std::string& file) {
    const std::lock_guard lock(caCertificatesState().mutex);
    caCertificatesState().file = file;
}

std::string caCertificatesFile() {
    const std::lock_guard lock(caCertificatesState().mutex);
    return caCertificatesState().file;
}

}  // namespace engine
