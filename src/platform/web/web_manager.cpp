#include "platform/web/web_manager.h"

#include <algorithm>
#include <utility>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/device/device_helper.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/web/qb_http_client.h"

namespace quobi {
namespace {

constexpr char kCancelTag[] = "WebManager::cancelRequest";

constexpr ExpiringCache::LogTexts kLogTexts = {
    .tag = "WebManager",
    .couldNotRead = "Could NOT read WebPage file : ",
    .read = "Read WebPage file : ",
    .wrote = "Wrote WebPage file : ",
    .invalid = "Invalid disk cache entry detected! Rogue url : ",
    .notFresh = "Disk file was not fresh. Re-download :  ",
};

std::unique_ptr<WebManager>& instance() {
    static std::unique_ptr<WebManager> manager;
    return manager;
}

}  // namespace

WebManager* WebManager::getInstance() {
    if (!instance()) instance() = std::make_unique<WebManager>();
    return instance().get();
}

void WebManager::destruct() { instance().reset(); }

WebManager::WebManager() : cache_("webcache.data", kLogTexts) {}

int WebManager::getWebPage(QbRequest request) { return request.callback ? downloadRequest(std::move(request)) : -1; }

int WebManager::fetchWebPage(QbRequest request) {
    request.callback = nullptr;
    return downloadRequest(std::move(request));
}

bool WebManager::mayUseNetwork() const { return !inBackground_ && DeviceHelper::getInstance()->IsNetworkAvailable(); }

int WebManager::downloadRequest(QbRequest request) {
    // Without a slash it is no address, and must not reach the body that is kept under such a name.
    if (request.url.find('/') == std::string::npos || !mayUseNetwork()) return -1;
    const auto hit = request.cacheName.empty() ? cache_.find(request.getCacheKey()) : std::nullopt;
    if (!hit) return downloadWebPage(std::move(request));
    if (request.callback) {
        request.callback({.url = request.url,
                          .query = request.query,
                          .data = hit->body,
                          .statusCode = 200,
                          .tag = request.tag,
                          .userFlag = request.userFlag,
                          .request = &request,
                          .medium = hit->medium});
    }
    return 0;
}

int WebManager::downloadWebPage(QbRequest request) {
    const int id = generateId(request);
    request.ttl += static_cast<std::uint64_t>(engine::currentTime());  // from now on the time of expiry
    const std::string hashedUrl = request.getHashedUrl();
    auto& transfer = openTransfers_[hashedUrl];
    const bool isFirst = !transfer;
    if (isFirst) transfer = std::make_shared<Transfer>(Transfer{hashedUrl});
    transfer->waitingIds.push_back(id);
    requestsById_.emplace(id, Waiting{std::move(request), transfer});
    if (isFirst) startTransfer(transfer);
    return id;
}

void WebManager::startTransfer(const std::shared_ptr<Transfer>& transfer) {
    const QbRequest& first = requestsById_.at(transfer->waitingIds.front()).request;
    QbRequest request{.url = first.url,
                      .query = first.query,
                      .cacheName = first.cacheName,
                      .ttl = first.ttl,
                      .progressCallback = first.progressCallback};
    auto finish = main_thread_.guard(
        [this, transfer, request](const QbResponse& response) { finishTransfer(transfer, request, response); });
    request.callback = [hashedUrl = transfer->hashedUrl, finish](const QbResponse& response) mutable {
        QbHttpClient::getInstance()->downloadCallbackCleanUp(hashedUrl);
        finish(response);
    };
    auto& client = *QbHttpClient::getInstance();
    first.immediate ? client.sendImmediate(std::move(request)) : client.send(std::move(request));
}

// Those who wait hear of a body only when its file is there.
void WebManager::finishTransfer(const std::shared_ptr<Transfer>& transfer, const QbRequest& first,
                                QbResponse response) {
    response.medium = MEDIUM::Network;
    if (response.error) return executeCallbacks(*transfer, response);
    if (transfer->stage == Transfer::Stage::Fetching) transfer->stage = Transfer::Stage::Storing;
    const QbRequest& last =
        transfer->waitingIds.empty() ? first : requestsById_.at(transfer->waitingIds.back()).request;
    cache_.store(first.getCacheKey(), response.data, last.ttl,
                 [this, transfer, response](const std::string& path) mutable {
                     response.filePath = path;
                     executeCallbacks(*transfer, response);
                 });
}

void WebManager::close(Transfer& transfer) {
    if (std::exchange(transfer.stage, Transfer::Stage::Closed) != Transfer::Stage::Closed) {
        openTransfers_.erase(transfer.hashedUrl);
    }
}

void WebManager::executeCallbacks(Transfer& transfer, const QbResponse& response) {
    close(transfer);
    // A callback may cancel one that is still to be called.
    for (const int id : std::exchange(transfer.waitingIds, {})) {
        const auto waiting = requestsById_.extract(id);
        if (!waiting) continue;
        const QbRequest& request = waiting.mapped().request;
        if (!request.callback) continue;
        Log::getInstance()->writeLog(Log::Debug, "WebManager", "Executing Callback of reqId %d, for url = %s", id,
                                     transfer.hashedUrl.c_str());
        QbResponse answer = response;
        answer.url = request.url;
        answer.query = request.query;
        answer.tag = request.tag;
        answer.userFlag = request.userFlag;
        answer.requestId = id;
        answer.request = &request;
        request.callback(answer);
    }
}

void WebManager::cancelRequest(int id) {
    Log::getInstance()->writeLog(Log::Info, kCancelTag, "Cancelling request for ReqId = %d", id);
    const auto cancelled = requestsById_.extract(id);
    if (!cancelled) {
        Log::getInstance()->writeLog(Log::Error, kCancelTag,
                                     "Cancel Request Id (%d) not found in running request cache.\n%s", id,
                                     "Either request has already been completed, or it was never recieved");
        return;
    }
    const auto transfer = cancelled.mapped().transfer;
    std::erase(transfer->waitingIds, id);
    if (transfer->stage != Transfer::Stage::Fetching) return;

    const bool wasRunning = QbHttpClient::getInstance()->cancelRequest(transfer->hashedUrl);
    if (wasRunning || transfer->waitingIds.empty()) {
        close(*transfer);
    } else {
        startTransfer(transfer);
    }
}

void WebManager::cancelRequest(const std::vector<int>& ids) {
    for (const int id : ids) cancelRequest(id);
}

void WebManager::cancelRequest(const std::string& tag) {
    Log::getInstance()->writeLog(Log::Info, kCancelTag, "Cancelling requests for tag = %s", tag.c_str());
    std::vector<int> ids;
    for (const auto& [id, waiting] : requestsById_) {
        if (waiting.request.tag == tag) ids.push_back(id);
    }
    cancelRequest(ids);
}

void WebManager::cancelAll() {
    std::vector<int> ids;
    for (const auto& [id, waiting] : requestsById_) ids.push_back(id);
    cancelRequest(ids);
}

std::string WebManager::getCompleteFileName(const std::string& url, const std::string& query) const {
    return engine::fullPath(getBaseFilePath() + encodeFilename(createUrl(url, query)));
}

void WebManager::deleteFileWithUrl(const std::string& url, const std::string& query) {
    cache_.remove(createUrl(url, query));
}

void WebManager::deleteFile(const std::string& name) {
    const bool leadsOut = name.starts_with('/') || ("/" + name + "/").find("/../") != std::string::npos;
    if (leadsOut || isRecordFile(name.substr(name.rfind('/') + 1))) {
        Log::getInstance()->writeLog(Log::Error, kLogTexts.tag, "Error removing file : %s",
                                     (getBaseFilePath() + name).c_str());
        return;
    }
    cache_.removeFile(name);
}

std::string WebManager::createUrl(const std::string& url, const std::string& query) {
    return QbRequest{.url = url, .query = query}.getHashedUrl();
}

std::vector<std::string> WebManager::getAllRequestedUrls() const {
    std::vector<std::string> urls;
    for (const auto& [id, waiting] : requestsById_) urls.push_back(waiting.request.getCacheKey());
    return urls;
}

}  // namespace quobi
