#include "platform/web/qb_http_client.h"

#include <algorithm>

#include "platform/log.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QbHttpClient";

// The library's own end comes after ours, since it was started before.
std::unique_ptr<QbHttpClient>& instance() {
    static std::unique_ptr<QbHttpClient> instance = (curl_global_init(CURL_GLOBAL_ALL), nullptr);
    return instance;
}

}  // namespace

QbHttpClient* QbHttpClient::getInstance() {
    auto& client = instance();
    if (!client) client.reset(new QbHttpClient);
    return client.get();
}

QbHttpClient::~QbHttpClient() {
    {
        const std::lock_guard lock(mutex_);
        queue_.clear();
        if (const auto running = running_.lock()) running->cancelDownload();
    }
    network_.Stop();
}

void QbHttpClient::send(QbRequest request) { enqueue(std::move(request), false, false); }
void QbHttpClient::sendImmediate(QbRequest request) { enqueue(std::move(request), false, true); }

void QbHttpClient::enqueue(QbRequest request, bool isUpload, bool front) {
    initNetworkThread();
    if (!isUpload) {
        Log::getInstance()->writeLog(Log::Debug, kTag, "%s Request Adding to queue for downloading url %s",
                                     front ? "sendImmediate" : "send", request.getHashedUrl().c_str());
    }
    {
        const std::lock_guard lock(mutex_);
        queue_.insert(front ? queue_.begin() : queue_.end(), Queued{std::move(request), isUpload});
    }
    network_.Post(this);
}

void QbHttpClient::OnMessage(talk_base::Message*) {
    std::shared_ptr<QbCurlDownloader> downloader;
    bool isUpload = false;
    {
        const std::lock_guard lock(mutex_);
        const auto next = std::find_if(queue_.begin(), queue_.end(), [&](const Queued& queued) {
            const std::string url = queued.request.getHashedUrl();
            return queued.isUpload || (!urlCurlMap_.contains(url) && !urlCurlToBeRemovedMap_.contains(url));
        });
        if (next == queue_.end()) return;
        isUpload = next->isUpload;
        const std::string url = next->request.getHashedUrl();
        running_ = downloader = std::make_shared<QbCurlDownloader>(std::move(next->request));
        if (!isUpload) urlCurlMap_[url] = downloader;
        queue_.erase(next);
    }
    if (isUpload) {
        QbCurlDownloader::uploadData(std::move(downloader));
    } else {
        QbCurlDownloader::downloadRequest(std::move(downloader));
    }
}

bool QbHttpClient::cancelRequest(const std::string& hashedUrl) {
    const std::lock_guard lock(mutex_);
    auto& log = *Log::getInstance();
    if (auto running = urlCurlMap_.extract(hashedUrl)) {
        running.mapped()->cancelDownload();
        log.writeLog(Log::Debug, kTag,
                     "removed from urlCurlMap and added to urlCurlToBeRemovedMap for deleting url %s class Id for curl "
                     "downloader is %s",
                     hashedUrl.c_str(), running.mapped()->classId().c_str());
        urlCurlToBeRemovedMap_.insert(std::move(running));
        return true;
    }
    log.writeLog(Log::Debug, kTag, "not found in urlCurlMap checking in request queue for url %s", hashedUrl.c_str());
    const auto last = std::find_if(queue_.rbegin(), queue_.rend(), [&](const Queued& queued) {
        return !queued.isUpload && queued.request.getHashedUrl() == hashedUrl;
    });
    if (last != queue_.rend()) {
        log.writeLog(Log::Debug, kTag, "found in request queue for url %s removing", hashedUrl.c_str());
        queue_.erase(std::next(last).base());
    }
    return false;
}

void QbHttpClient::downloadCallbackCleanUp(const std::string& hashedUrl) {
    Downloaders::node_type done;  // ends without the lock, as its callbacks may own anything
    {
        const std::lock_guard lock(mutex_);
        const bool cancelled = urlCurlToBeRemovedMap_.contains(hashedUrl);
        done = (cancelled ? urlCurlToBeRemovedMap_ : urlCurlMap_).extract(hashedUrl);
        if (!done) {
            Log::getInstance()->writeLog(Log::Debug, kTag, "Nothing Remopved from cleanup");
            return;
        }
        Log::getInstance()->writeLog(
            Log::Debug, kTag, "removed from %s for url %s deleting curlDownloader with id = %s",
            cancelled ? "urlCurlToBeRemovedMap" : "urlCurlMap", hashedUrl.c_str(), done.mapped()->classId().c_str());
    }
    network_.Post(this);  // the next one for this address may have been passed over
}

void QbHttpClient::destroyInstance() { instance().reset(); }

}  // namespace quobi
