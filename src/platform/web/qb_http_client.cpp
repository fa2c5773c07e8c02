/*
 * Keeps a downloader in a map under its hashed URL from the start of a download until it ends or
 * is cancelled. send() and sendImmediate() set the immediate flag and continue in startDownload(),
 * which wraps the callback so that the map entry is removed first. The other lookups use the same
 * map, so a URL that has already finished is simply not found there.
 */
#include "platform/web/qb_http_client.h"

#include "platform/log.h"

namespace quobi {
namespace {

constexpr char kTag[] = "QbHttpClient";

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
    for (const auto& [url, transfer] : downloadsByUrl_) transfer->cancelDownload();
}

void QbHttpClient::send(QbRequest request) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "send Request Adding to queue for downloading url %s",
                                 request.getHashedUrl().c_str());
    request.immediate = false;
    startDownload(std::move(request));
}

void QbHttpClient::sendImmediate(QbRequest request) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "sendImmediate Request Adding to queue for downloading url %s",
                                 request.getHashedUrl().c_str());
    request.immediate = true;
    startDownload(std::move(request));
}

void QbHttpClient::prioritize(const std::string& hashedUrl) {
    if (const auto sent = downloadsByUrl_.find(hashedUrl); sent != downloadsByUrl_.end()) sent->second->prioritize();
}

void QbHttpClient::startDownload(QbRequest request) {
    const std::string hashedUrl = request.getHashedUrl();
    // Removes the entry before the caller gets the response, so that a callback which sends the
    // same URL again finds the key free. Otherwise emplace() would keep the old downloader in the
    // map.
    request.callback = [this, hashedUrl, callback = std::move(request.callback)](const QbResponse& response) {
        downloadCallbackCleanUp(hashedUrl);
        callback(response);
    };
    const auto transfer = std::make_shared<QbCurlDownloader>(std::move(request));
    // Registered before the start, so that the clean-up finds the entry even if the callback runs
    // during downloadRequest().
    downloadsByUrl_.emplace(hashedUrl, transfer);
    transfer->downloadRequest();
}

void QbHttpClient::downloadCallbackCleanUp(const std::string& hashedUrl) {
    // The key must be present, because mapped() needs a non-empty node. The node holds its
    // downloader until the log line has read the ID.
    const auto done = downloadsByUrl_.extract(hashedUrl);
    Log::getInstance()->writeLog(Log::Debug, kTag,
                                 "removed from urlCurlMap for url %s deleting curlDownloader with id = %s",
                                 hashedUrl.c_str(), done.mapped()->classId().c_str());
}

bool QbHttpClient::isStalled(const std::string& hashedUrl) const {
    const auto sent = downloadsByUrl_.find(hashedUrl);
    return sent != downloadsByUrl_.end() && sent->second->isStalled();
}

bool QbHttpClient::cancelRequest(const std::string& hashedUrl) {
    const auto sent = downloadsByUrl_.find(hashedUrl);
    if (sent == downloadsByUrl_.end()) return false;
    sent->second->cancelDownload();
    downloadCallbackCleanUp(hashedUrl);
    return true;
}

void QbHttpClient::destroyInstance() { instance().reset(); }

}  // namespace quobi
