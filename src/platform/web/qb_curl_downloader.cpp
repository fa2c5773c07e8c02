#include "platform/web/qb_curl_downloader.h"

#include "engine/core/main_thread.h"
#include "platform/log.h"
#include "talk/clock.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QbCurlDownloader";
constexpr long kMostRedirections = 10;

std::string nextClassId() {
    static std::atomic<int> count = 0;
    return std::to_string(++count);
}

// Escapes spaces in the URL. URLs from players' records may contain unescaped spaces.
std::string escapeBlanks(const std::string& url) {
    std::string escaped;
    for (const char c : url) escaped += c == ' ' ? std::string("%20") : std::string(1, c);
    return escaped;
}

void fail(QbResponse& response, CURLcode code) {
    response.error = true;
    response.curlCode = code;
    response.errorText = curl_easy_strerror(code);
}

}  // namespace

QbCurlDownloader::QbCurlDownloader(QbRequest request)
    : request_(std::move(request)), classId_(nextClassId()), transfer_(escapeBlanks(request_.url), kLargestBody) {}

void QbCurlDownloader::downloadRequest() {
    const auto prepare = [this](CURL* handle) {
        watchProgress(handle);
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, kMostRedirections);
    };
    engine::runTransfer({shared_from_this(), &transfer_},
                        request_.immediate ? engine::Need::Awaited : engine::Need::Ahead, prepare,
                        [this](CURLcode result) { dispatchDownloadCallback(result); });
}

void QbCurlDownloader::watchProgress(CURL* handle) {
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &downloadProgressFunc);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, this);
}

void QbCurlDownloader::dispatchDownloadCallback(CURLcode result) {
    QbResponse response = responseTo(result);
    if (!response.error) takeBody(response);
    if (response.curlCode == CURLE_FILESIZE_EXCEEDED) {
        Log::getInstance()->writeLog(Log::Error, kTag, "Too large to download : %s", response.url.c_str());
    }
    Log::getInstance()->writeLog(Log::Debug, kTag, "dispatchDownloadCallback url is %s for classId %s",
                                 request_.getHashedUrl().c_str(), classId_.c_str());
    if (request_.callback) request_.callback(response);
}

QbResponse QbCurlDownloader::responseTo(CURLcode result) const {
    QbResponse response;
    response.url = request_.url;
    response.query = request_.query;
    response.cacheName = request_.cacheName;
    if (result != CURLE_OK) fail(response, isSilent_ ? CURLE_OPERATION_TIMEDOUT : result);
    return response;
}

// Stores the body in the response if the status is 200 or 204. With any other status, reports an error, because the
// body is incomplete or is not the requested file.
void QbCurlDownloader::takeBody(QbResponse& response) {
    long status = 0;
    curl_easy_getinfo(transfer_.handle(), CURLINFO_RESPONSE_CODE, &status);
    if (status != 200 && status != 204) return fail(response, CURLE_HTTP_RETURNED_ERROR);
    const char* type = nullptr;
    curl_easy_getinfo(transfer_.handle(), CURLINFO_CONTENT_TYPE, &type);
    if (type) response.contentType = type;
    response.statusCode = status;
    response.data = std::make_shared<const std::string>(transfer_.takeBody());
}

int QbCurlDownloader::downloadProgressFunc(void* downloader, curl_off_t total, curl_off_t now, curl_off_t,
                                           curl_off_t uploadNow) {
    auto& self = *static_cast<QbCurlDownloader*>(downloader);
    const std::uint64_t time = talk_base::Time();
    if (now + uploadNow >= self.moved_ + kLeastProgress) {
        self.moved_ = now + uploadNow;
        self.movedAt_ = time;
    }
    self.isSilent_ = time - self.movedAt_ >= kLongestSilence;
    if (self.isSilent_) return 1;
    self.onProgressUpdate(now, total);
    return 0;
}

// Calls the progress callback on the main thread. At most one call is posted at a time. It reports the latest values
// when it runs.
void QbCurlDownloader::onProgressUpdate(curl_off_t downloaded, curl_off_t total) {
    totalSize_ = total;
    if (downloaded_.exchange(downloaded) == downloaded || !request_.progressCallback) return;
    if (progressPosted_.exchange(true)) return;
    engine::performOnMainThread([self = shared_from_this()] {
        self->progressPosted_ = false;
        if (self->transfer_.isCancelled()) return;
        self->request_.progressCallback({static_cast<double>(self->totalSize_), self->progress()});
    });
}

bool QbCurlDownloader::hangs() const {
    const std::uint64_t movedAt = movedAt_;
    return movedAt > 0 && talk_base::Time() >= movedAt + kHangsAfter;
}

float QbCurlDownloader::progress() const {
    const std::int64_t total = totalSize_;
    return total < 1 ? 0 : static_cast<float>(static_cast<double>(downloaded_) * 100 / static_cast<double>(total));
}

}  // namespace quobi
