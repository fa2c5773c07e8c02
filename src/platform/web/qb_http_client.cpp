#include "platform/web/qb_http_client.h"

#include <algorithm>

#include "platform/log.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QbHttpClient";

std::string_view serverOf(std::string_view url) { return url.substr(0, url.find_first_of("/?#", url.find("//") + 2)); }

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
        for (const auto& transfer : running_) {
            if (const auto running = transfer.lock()) running->cancelDownload();
        }
    }
    for (talk_base::Thread& thread : network_) thread.Stop();
}

void QbHttpClient::send(QbRequest request) {
    request.immediate = false;
    enqueue(std::move(request), false);
}

void QbHttpClient::sendImmediate(QbRequest request) {
    request.immediate = true;
    enqueue(std::move(request), false);
}

void QbHttpClient::enqueue(QbRequest request, bool isUpload) {
    const bool immediate = request.immediate;
    if (!isUpload) {
        Log::getInstance()->writeLog(Log::Debug, kTag, "%s Request Adding to queue for downloading url %s",
                                     immediate ? "sendImmediate" : "send", request.getHashedUrl().c_str());
    }
    {
        const std::lock_guard lock(mutex_);
        queue_.push_back({std::move(request), isUpload});
    }
    initNetworkThread(immediate);
}

void QbHttpClient::initNetworkThread(bool immediate) {
    for (int thread = immediate ? 1 : 0; thread < (immediate ? kThreads : 1); ++thread) {
        network_[thread].Start();
        network_[thread].Post(this, thread);
    }
}

void QbHttpClient::hurry(const std::string& hashedUrl) {
    {
        const std::lock_guard lock(mutex_);
        const auto waiting = findWaiting(hashedUrl);
        if (waiting == queue_.end()) return;
        waiting->request.immediate = true;
        std::rotate(queue_.begin(), waiting, std::next(waiting));
    }
    initNetworkThread(true);
}

QbHttpClient::Queue::iterator QbHttpClient::findWaiting(const std::string& hashedUrl) {
    return std::ranges::find_if(
        queue_, [&](const Queued& queued) { return !queued.isUpload && queued.request.getHashedUrl() == hashedUrl; });
}

bool QbHttpClient::mayBegin(const Queued& queued) const {
    if (queued.isUpload) return true;
    const std::string url = queued.request.getHashedUrl();
    if (urlCurlMap_.contains(url) || urlCurlToBeRemovedMap_.contains(url)) return false;
    const auto isFromSameServer = [&](const auto& transfer) { return serverOf(transfer.first) == serverOf(url); };
    return !queued.request.immediate || std::ranges::count_if(urlCurlMap_, isFromSameServer) < kMostFromOneServer;
}

void QbHttpClient::OnMessage(talk_base::Message* message) {
    const int thread = message->id;
    std::shared_ptr<QbCurlDownloader> downloader;
    bool isUpload = false;
    {
        const std::lock_guard lock(mutex_);
        const auto next = std::ranges::find_if(
            queue_, [&](const Queued& queued) { return queued.request.immediate == (thread > 0) && mayBegin(queued); });
        if (next == queue_.end()) return;
        isUpload = next->isUpload;
        const std::string url = next->request.getHashedUrl();
        running_[thread] = downloader = std::make_shared<QbCurlDownloader>(std::move(next->request));
        if (!isUpload) urlCurlMap_[url] = downloader;
        queue_.erase(next);
    }
    if (isUpload) {
        QbCurlDownloader::uploadData(std::move(downloader));
    } else {
        QbCurlDownloader::downloadRequest(std::move(downloader));
    }
}

void QbHttpClient::cancelRequest(const std::string& hashedUrl) {
    const std::lock_guard lock(mutex_);
    auto& log = *Log::getInstance();
    if (auto running = urlCurlMap_.extract(hashedUrl)) {
        running.mapped()->cancelDownload();
        log.writeLog(Log::Debug, kTag,
                     "removed from urlCurlMap and added to urlCurlToBeRemovedMap for deleting url %s class Id for curl "
                     "downloader is %s",
                     hashedUrl.c_str(), running.mapped()->classId().c_str());
        urlCurlToBeRemovedMap_.insert(std::move(running));
        return;
    }
    log.writeLog(Log::Debug, kTag, "not found in urlCurlMap checking in request queue for url %s", hashedUrl.c_str());
    const auto waiting = findWaiting(hashedUrl);
    if (waiting == queue_.end()) return;
    log.writeLog(Log::Debug, kTag, "found in request queue for url %s removing", hashedUrl.c_str());
    queue_.erase(waiting);
}

bool QbHttpClient::downloadCallbackCleanUp(const std::string& hashedUrl) {
    Downloaders::node_type done;  // ends without the lock, as its callbacks may own anything
    const std::lock_guard lock(mutex_);
    const bool cancelled = urlCurlToBeRemovedMap_.contains(hashedUrl);
    done = (cancelled ? urlCurlToBeRemovedMap_ : urlCurlMap_).extract(hashedUrl);
    if (!done) {
        Log::getInstance()->writeLog(Log::Debug, kTag, "Nothing Remopved from cleanup");
        return false;
    }
    Log::getInstance()->writeLog(Log::Debug, kTag, "removed from %s for url %s deleting curlDownloader with id = %s",
                                 cancelled ? "urlCurlToBeRemovedMap" : "urlCurlMap", hashedUrl.c_str(),
                                 done.mapped()->classId().c_str());
    // One that has been passed over may begin now.
    if (!queue_.empty()) {
        for (const bool immediate : {false, true}) initNetworkThread(immediate);
    }
    return !cancelled;
}

void QbHttpClient::destroyInstance() { instance().reset(); }

}  // namespace quobi
