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
constexpr int kMaxAttempts = 3;  // for a download that is interrupted or makes no progress

constexpr ExpiringCache::LogMessages kLogMessages = {
    .tag = "WebManager",
    .readFailed = "Could NOT read WebPage file : ",
    .fileRead = "Read WebPage file : ",
    .fileWritten = "Wrote WebPage file : ",
    .fileInvalid = "Invalid disk cache entry detected! Rogue url : ",
    .fileExpired = "Disk file was not fresh. Re-download :  ",
};

// Returns true if the connection was lost during the transfer, for example because the server was restarted or the
// phone has changed its network.
bool isInterrupted(const QbResponse& response) {
    constexpr int kCodes[] = {CURLE_PARTIAL_FILE, CURLE_RECV_ERROR, CURLE_OPERATION_TIMEDOUT};
    return std::ranges::find(kCodes, response.curlCode) != std::end(kCodes);
}

std::uint64_t expiryTime(std::uint64_t ttl) { return static_cast<std::uint64_t>(engine::unixTime()) + ttl; }

std::unique_ptr<WebManager>& instance() {
    static std::unique_ptr<WebManager> manager;
    return manager;
}

}  // namespace

WebManager* WebManager::getInstance() {
    if (!instance()) instance() = std::make_unique<WebManager>();
    return instance().get();
}

void WebManager::destruct() {
    instance().reset();
    QbHttpClient::destroyInstance();
}

WebManager::WebManager() : cache_("webcache.data", kLogMessages) { cache_.removeOldFiles(); }

int WebManager::getWebPage(QbRequest request) { return request.callback ? downloadRequest(std::move(request)) : -1; }

int WebManager::fetchWebPage(QbRequest request) {
    request.callback = nullptr;
    return downloadRequest(std::move(request));
}

bool WebManager::canUseNetwork() const { return !isInBackground_ && DeviceHelper::getInstance()->IsNetworkAvailable(); }

int WebManager::downloadRequest(QbRequest request) {
    // Rejects texts without a slash, because they are not URLs.
    if (request.url.find('/') == std::string::npos || !canUseNetwork()) return -1;
    auto hit = request.customCacheKey.empty() ? cache_.find(request.getCacheKey()) : std::nullopt;
    if (hit && request.callback && hit->body->empty()) {
        // Removes an empty cached file, for example after a power failure, so that it is downloaded again.
        cache_.remove(request.getCacheKey());
        hit.reset();
    }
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
    request.ttl = expiryTime(request.ttl);  // ttl is the expiry time from here on.
    const std::string hashedUrl = request.getHashedUrl();
    const bool immediate = request.immediate;
    const auto [waiting, isNew] = requestIdsByUrl_.try_emplace(hashedUrl);
    waiting->second.push_back(id);
    requestsById_.emplace(id, std::move(request));
    if (isNew) {
        startTransfer(hashedUrl, kMaxAttempts);
    } else if (immediate) {
        QbHttpClient::getInstance()->prioritize(hashedUrl);
    }
    return id;
}

void WebManager::startTransfer(const std::string& hashedUrl, int attemptsLeft) {
    const std::vector<int>& waiting = requestIdsByUrl_.at(hashedUrl);
    const QbRequest& first = requestsById_.at(waiting.front());
    QbRequest request{.url = first.url, .query = first.query, .customCacheKey = first.customCacheKey};
    if (first.progressCallback) {
        request.progressCallback = mainThread_.bindToOwner([this, id = first.requestId](const ProgressUpdate& update) {
            const auto waiting = requestsById_.find(id);
            if (waiting == requestsById_.end()) return;
            // Copied, because the callback may cancel the request, which destroys the original.
            const auto progressCallback = waiting->second.progressCallback;
            progressCallback(update);
        });
    }
    request.callback = mainThread_.bindToOwner([this, hashedUrl, attemptsLeft](const QbResponse& response) {
        finishTransfer(hashedUrl, response, attemptsLeft - 1);
    });
    request.canBeRepeated = attemptsLeft > 1 && isBodyNeeded(waiting);
    const bool isUrgent = std::ranges::any_of(waiting, [&](int id) { return requestsById_.at(id).immediate; });
    auto& client = *QbHttpClient::getInstance();
    if (isUrgent) {
        client.sendImmediate(std::move(request));
    } else {
        client.send(std::move(request));
    }
}

// Only requests with a callback need the body. If there is no such request, an interrupted download is not repeated,
// and an empty body is also saved in the cache.
bool WebManager::isBodyNeeded(const std::vector<int>& requestIds) const {
    return std::ranges::any_of(requestIds, [&](int id) { return requestsById_.at(id).callback != nullptr; });
}

// May repeat a transfer that was interrupted. Otherwise saves a complete body in the cache, and then calls the
// callbacks.
void WebManager::finishTransfer(const std::string& hashedUrl, QbResponse response, int attemptsLeft) {
    const auto waiting = requestIdsByUrl_.find(hashedUrl);
    if (waiting == requestIdsByUrl_.end()) return;
    response.medium = MEDIUM::Network;
    const bool needsBody = isBodyNeeded(waiting->second);
    if (needsBody && isInterrupted(response) && attemptsLeft > 0) return startTransfer(hashedUrl, attemptsLeft);
    const bool isBodyMissing = waiting->second.empty() || (needsBody && response.body().empty());
    if (response.error || isBodyMissing) return executeCallbacks(hashedUrl, response);
    const QbRequest& last = requestsById_.at(waiting->second.back());
    cache_.store(last.getCacheKey(), response.data, last.ttl,
                 [this, hashedUrl, response](const std::string& path) mutable {
                     response.filePath = path;
                     executeCallbacks(hashedUrl, response);
                 });
}

void WebManager::executeCallbacks(const std::string& hashedUrl, const QbResponse& response) {
    const auto waiting = requestIdsByUrl_.extract(hashedUrl);
    if (!waiting) return;
    for (const int id : waiting.mapped()) {
        const auto answered = requestsById_.extract(id);
        if (!answered) continue;  // An earlier callback has cancelled this request.
        const QbRequest& request = answered.mapped();
        if (!request.callback) continue;
        Log::getInstance()->writeLog(Log::Debug, "WebManager", "Executing Callback of reqId %d, for url = %s", id,
                                     hashedUrl.c_str());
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
    const std::string hashedUrl = cancelled.mapped().getHashedUrl();
    const auto waiting = requestIdsByUrl_.find(hashedUrl);
    if (waiting == requestIdsByUrl_.end() || std::erase(waiting->second, id) == 0 || !waiting->second.empty()) return;
    // A screen that is opened again cancels its requests and immediately sends them again. So the transfer continues
    // until the next frame, and the new requests can share it. A stalled transfer is cancelled immediately, so that the
    // new requests start a new transfer.
    if (QbHttpClient::getInstance()->isStalled(hashedUrl)) return cancelTransferIfUnused(hashedUrl);
    mainThread_.post([this, hashedUrl] { cancelTransferIfUnused(hashedUrl); });
}

void WebManager::cancelTransferIfUnused(const std::string& hashedUrl) {
    const auto waiting = requestIdsByUrl_.find(hashedUrl);
    if (waiting == requestIdsByUrl_.end() || !waiting->second.empty()) return;
    // cancelRequest() returns false if the transfer has already ended and its body is still being written to a file.
    // The entry then remains, so that new requests for the URL also receive this body.
    if (QbHttpClient::getInstance()->cancelRequest(hashedUrl)) requestIdsByUrl_.erase(waiting);
}

void WebManager::cancelRequest(const std::vector<int>& ids) {
    for (const int id : ids) cancelRequest(id);
}

void WebManager::cancelRequest(const std::string& tag) {
    Log::getInstance()->writeLog(Log::Info, kCancelTag, "Cancelling requests for tag = %s", tag.c_str());
    std::vector<int> ids;
    for (const auto& [id, request] : requestsById_) {
        if (request.tag == tag) ids.push_back(id);
    }
    cancelRequest(ids);
}

bool WebManager::isStalled(int id) const {
    const auto waiting = requestsById_.find(id);
    return waiting != requestsById_.end() && QbHttpClient::getInstance()->isStalled(waiting->second.getHashedUrl());
}

void WebManager::cancelAll() {
    std::vector<int> ids;
    for (const auto& [id, request] : requestsById_) ids.push_back(id);
    cancelRequest(ids);
}

std::string WebManager::getCompleteFileName(const std::string& url, const std::string& query) const {
    return engine::fullPath(getBaseFilePath() + encodeFilename(createUrl(url, query)));
}

void WebManager::addFile(const std::string& url, const std::string& path, std::uint64_t ttl) {
    cache_.addFile(url, path, expiryTime(ttl));
}

void WebManager::deleteFileWithUrl(const std::string& url, const std::string& query) {
    cache_.remove(createUrl(url, query));
}

void WebManager::deleteFile(const std::string& name) {
    const bool isOutsideFolder = name.starts_with('/') || ("/" + name + "/").find("/../") != std::string::npos;
    if (isOutsideFolder || isDatabaseOrLogFileName(name.substr(name.rfind('/') + 1))) {
        Log::getInstance()->writeLog(Log::Error, kLogMessages.tag, "Error removing file : %s",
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
    for (const auto& [id, request] : requestsById_) urls.push_back(request.getCacheKey());
    return urls;
}

}  // namespace quobi
