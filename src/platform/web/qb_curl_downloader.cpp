/*
 * Runs one transfer and turns its outcome into a QbResponse. downloadRequest() gives the transfer
 * to the engine. While it runs, curl calls downloadProgressFunc() on the network thread, which
 * aborts a transfer without progress and posts progress to the main thread. At the end,
 * dispatchDownloadCallback() builds the response and passes it to the callback of the request. The
 * object must be owned by a shared_ptr, because it hands out shared_from_this().
 */
#include "platform/web/qb_curl_downloader.h"

#include "engine/core/main_thread.h"
#include "platform/log.h"
#include "talk/clock.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QbCurlDownloader";
constexpr long kMaxRedirections = 10;

std::string nextDownloaderId() {
    static std::atomic<int> count = 0;
    return std::to_string(++count);
}

// Escapes spaces in the URL. URLs from players' records may contain unescaped spaces.
std::string escapeSpaces(const std::string& url) {
    std::string escaped;
    // "a b" becomes "a%20b". Existing escapes stay as they are. The response later reports the URL
    // without this change.
    for (const char c : url) escaped += c == ' ' ? std::string("%20") : std::string(1, c);
    return escaped;
}

void setError(QbResponse& response, CURLcode code) {
    response.error = true;
    response.curlCode = code;
    response.errorText = curl_easy_strerror(code);
}

}  // namespace

QbCurlDownloader::QbCurlDownloader(QbRequest request)
    : request_(std::move(request)),
      downloaderId_(nextDownloaderId()),
      transfer_(escapeSpaces(request_.url), kMaxBodyBytes) {}

void QbCurlDownloader::downloadRequest() {
    const auto configure = [this](CURL* handle) {
        enableProgressCallback(handle);
        // Makes curl report a status of 400 or above as an error. setResponseBody() handles the
        // other unwanted ones.
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, kMaxRedirections);
    };
    // The first argument shares ownership of this object but points to its transfer. This keeps
    // the object alive for the functions that capture only `this`.
    engine::runTransfer({shared_from_this(), &transfer_},
                        request_.immediate ? engine::TransferPriority::Urgent : engine::TransferPriority::Prefetch,
                        configure, [this](CURLcode result) { dispatchDownloadCallback(result); });
}

void QbCurlDownloader::enableProgressCallback(CURL* handle) {
    // By default, curl does not call the progress function.
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &downloadProgressFunc);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, this);
}

void QbCurlDownloader::dispatchDownloadCallback(CURLcode result) {
    QbResponse response = makeResponse(result);
    if (!response.error) setResponseBody(response);
    if (response.curlCode == CURLE_FILESIZE_EXCEEDED) {
        Log::getInstance()->writeLog(Log::Error, kTag, "Too large to download : %s", response.url.c_str());
    }
    Log::getInstance()->writeLog(Log::Debug, kTag, "dispatchDownloadCallback url is %s for classId %s",
                                 request_.getHashedUrl().c_str(), downloaderId_.c_str());
    if (request_.callback) request_.callback(response);
}

QbResponse QbCurlDownloader::makeResponse(CURLcode result) const {
    QbResponse response;
    response.url = request_.url;
    response.query = request_.query;
    response.customCacheKey = request_.customCacheKey;
    // When downloadProgressFunc() stops the transfer, curl reports an abort by the callback. The
    // flag turns this into a timeout for the caller.
    if (result != CURLE_OK) setError(response, hasTimedOut_ ? CURLE_OPERATION_TIMEDOUT : result);
    return response;
}

// Stores the body in the response if the status is 200 or 204. With any other status, reports an error, because the
// body is incomplete or is not the requested file.
void QbCurlDownloader::setResponseBody(QbResponse& response) {
    long status = 0;
    curl_easy_getinfo(transfer_.handle(), CURLINFO_RESPONSE_CODE, &status);
    // A status such as 206, a part of the file, gets this far without a curl error.
    if (status != 200 && status != 204) return setError(response, CURLE_HTTP_RETURNED_ERROR);
    const char* type = nullptr;
    curl_easy_getinfo(transfer_.handle(), CURLINFO_CONTENT_TYPE, &type);
    // The type is null if the server sent none. The text belongs to the curl handle, so it is
    // copied.
    if (type) response.contentType = type;
    response.statusCode = status;
    response.data = std::make_shared<const std::string>(transfer_.takeBody());
}

int QbCurlDownloader::downloadProgressFunc(void* downloader, curl_off_t total, curl_off_t downloadedBytes, curl_off_t,
                                           curl_off_t uploadedBytes) {
    auto& self = *static_cast<QbCurlDownloader*>(downloader);
    const std::uint64_t time = talk_base::Time();
    // The first call compares 0 with -1024 + 1024 and so starts the clock. After that, 1023
    // further bytes are not progress yet, but 1024 are.
    if (downloadedBytes + uploadedBytes >= self.bytesAtLastProgress_ + kMinProgressBytes) {
        self.bytesAtLastProgress_ = downloadedBytes + uploadedBytes;
        self.lastProgressTimeMs_ = time;
    }
    // curl also calls this function while no data arrives, so a silent connection is noticed. With
    // the last progress at 2,000 ms and a timeout of 15,000 ms, the transfer ends at 17,000 ms.
    self.hasTimedOut_ = time - self.lastProgressTimeMs_ >= self.noProgressTimeout(downloadedBytes);
    // Any value other than 0 makes curl abort the transfer.
    if (self.hasTimedOut_) return 1;
    self.onProgressUpdate(downloadedBytes, total);
    return 0;
}

std::uint64_t QbCurlDownloader::noProgressTimeout(curl_off_t downloadedBytes) const {
    // A repeatable download with 100 KiB received may pause for 15 seconds. From 256 KiB on, it
    // gets 60 seconds.
    const bool isCheapToRepeat = request_.canBeRepeated && downloadedBytes < kMaxRepeatedBytes;
    return isCheapToRepeat ? kRepeatTimeoutMilliseconds : kNoProgressTimeoutMilliseconds;
}

// Calls the progress callback on the main thread. At most one call is posted at a time. It reports the latest values
// when it runs.
void QbCurlDownloader::onProgressUpdate(curl_off_t downloaded, curl_off_t total) {
    totalBytes_ = total;
    // Both values are stored even without a callback, because progress() reads them too.
    if (downloadedBytes_.exchange(downloaded) == downloaded || !request_.progressCallback) return;
    if (isProgressUpdatePending_.exchange(true)) return;
    engine::performOnMainThread([self = shared_from_this()] {
        // Reset before the values are read, so that a change arriving afterwards posts a new call
        // and is not lost.
        self->isProgressUpdatePending_ = false;
        // The download may have been cancelled after this function was posted.
        if (self->transfer_.isCancelled()) return;
        self->request_.progressCallback({static_cast<double>(self->totalBytes_), self->progress()});
    });
}

bool QbCurlDownloader::isStalled() const {
    // Read once, so that both comparisons use the same value. 0 means not started, which does not
    // count as stalled.
    const std::uint64_t lastProgressTime = lastProgressTimeMs_;
    return lastProgressTime > 0 && talk_base::Time() >= lastProgressTime + kStalledAfterMilliseconds;
}

float QbCurlDownloader::progress() const {
    const std::int64_t total = totalBytes_;
    // curl reports a total of 0 while the size is unknown; the check avoids dividing by it. 512 of
    // 2048 bytes give 25.
    return total < 1 ? 0 : static_cast<float>(static_cast<double>(downloadedBytes_) * 100 / static_cast<double>(total));
}

}  // namespace quobi
