#include "platform/web/qb_http_client.h"

#include <algorithm>
#include <functional>

#include "platform/log.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QbHttpClient";

std::string_view serverOf(std::string_view url) { return url.substr(0, url.find_first_of("/?#", url.find("//") + 2)); }

std::unique_ptr<QbHttpClient>& instance() {
    static std::unique_ptr<QbHttpClient> instance;
    return instance;
}

}  // namespace

QbHttpClient* QbHttpClient::getInstance() {
    if (!instance()) instance() = std::make_unique<QbHttpClient>();
    return instance().get();
}

QbHttpClient::~QbHttpClient() {
    for (const auto& [url, transfer] : urlCurlMap_) transfer->cancelDownload();
}

void QbHttpClient::send(QbRequest request) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "send Request Adding to queue for downloading url %s",
                                 request.getHashedUrl().c_str());
    request.immediate = false;
    queue_.push_back(std::move(request));
    beginWaiting();
}

void QbHttpClient::sendImmediate(QbRequest request) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "sendImmediate Request Adding to queue for downloading url %s",
                                 request.getHashedUrl().c_str());
    request.immediate = true;
    queue_.push_front(std::move(request));
    beginWaiting();
}

void QbHttpClient::hurry(const std::string& hashedUrl) {
    const auto waiting = findWaiting(hashedUrl);
    if (waiting == queue_.end()) return;
    QbRequest request = std::move(*waiting);
    queue_.erase(waiting);
    sendImmediate(std::move(request));
}

QbHttpClient::Queue::iterator QbHttpClient::findWaiting(const std::string& hashedUrl) {
    return std::ranges::find(queue_, hashedUrl, &QbRequest::getHashedUrl);
}

bool QbHttpClient::mayBegin(const QbRequest& request) const {
    const auto takesSuchAPlace = [&](const auto& running) {
        return serverOf(running.first) == serverOf(request.url) && running.second->isAwaited() == request.immediate;
    };
    return !urlCurlMap_.contains(request.getHashedUrl()) &&
           std::ranges::count_if(urlCurlMap_, takesSuchAPlace) < (request.immediate ? kMostFromOneServer : 1);
}

void QbHttpClient::beginWaiting() {
    const auto next = [this] { return std::ranges::find_if(queue_, std::bind_front(&QbHttpClient::mayBegin, this)); };
    for (auto waiting = next(); waiting != queue_.end(); waiting = next()) {
        QbRequest request = std::move(*waiting);
        queue_.erase(waiting);
        begin(std::move(request));
    }
}

void QbHttpClient::begin(QbRequest request) {
    const std::string hashedUrl = request.getHashedUrl();
    request.callback = [this, hashedUrl, callback = std::move(request.callback)](const QbResponse& response) {
        downloadCallbackCleanUp(hashedUrl);
        callback(response);
    };
    const auto transfer = std::make_shared<QbCurlDownloader>(std::move(request));
    urlCurlMap_.emplace(hashedUrl, transfer);
    transfer->downloadRequest();
}

void QbHttpClient::downloadCallbackCleanUp(const std::string& hashedUrl) {
    const auto done = urlCurlMap_.extract(hashedUrl);
    Log::getInstance()->writeLog(Log::Debug, kTag,
                                 "removed from urlCurlMap for url %s deleting curlDownloader with id = %s",
                                 hashedUrl.c_str(), done.mapped()->classId().c_str());
    beginWaiting();
}

void QbHttpClient::cancelRequest(const std::string& hashedUrl) {
    if (const auto running = urlCurlMap_.find(hashedUrl); running != urlCurlMap_.end()) {
        running->second->cancelDownload();
        return downloadCallbackCleanUp(hashedUrl);
    }
    Log::getInstance()->writeLog(Log::Debug, kTag, "not found in urlCurlMap checking in request queue for url %s",
                                 hashedUrl.c_str());
    if (const auto waiting = findWaiting(hashedUrl); waiting != queue_.end()) queue_.erase(waiting);
}

void QbHttpClient::destroyInstance() { instance().reset(); }

}  // namespace quobi
