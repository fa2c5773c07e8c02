#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "engine/device/transfers.h"
#include "platform/web/qb_request.h"

namespace quobi {

// Downloads one URL. Main thread only. The callbacks are called and destroyed on the main thread, too.
class QbCurlDownloader : public std::enable_shared_from_this<QbCurlDownloader> {
public:
    // A transfer fails if the body is too large, or if it makes no progress for too long. These limits protect the game
    // from hostile servers, because URLs may come from other players. The total time is not limited.
    static constexpr std::size_t kMaxBodyBytes = 64 << 20;
    static constexpr std::uint64_t kNoProgressTimeoutMilliseconds = 60'000;
    // If WebManager can repeat the download, this shorter timeout applies until kMaxRepeatedBytes have been received.
    // After a change of the network, the old connections are dead, and would delay all other downloads from the server.
    // The timeout is longer than the usual interruptions of a mobile connection.
    static constexpr std::uint64_t kRepeatTimeoutMilliseconds = 15'000;
    static constexpr std::int64_t kMaxRepeatedBytes = 256 << 10;
    // The transfer makes progress when at least this many further bytes have been sent or received.
    static constexpr std::int64_t kMinProgressBytes = 1024;
    // isStalled() returns true after this time without progress. The transfer still continues.
    static constexpr std::uint64_t kStalledAfterMilliseconds = 5'000;

    explicit QbCurlDownloader(QbRequest request);

    void downloadRequest();

    void prioritize() { engine::prioritizeTransfer(transfer_); }  // has no effect after the transfer has started
    void cancelDownload() { engine::cancelTransfer(transfer_); }  // No callback is called after this.

    float progress() const;  // in percent
    bool isStalled() const;  // for example after a lost connection
    const std::string& classId() const { return downloaderId_; }

private:
    void enableProgressCallback(CURL* handle);
    void dispatchDownloadCallback(CURLcode result);
    QbResponse makeResponse(CURLcode result) const;  // The response has no body yet.
    void setResponseBody(QbResponse& response);
    static int downloadProgressFunc(void* downloader, curl_off_t total, curl_off_t downloadedBytes,
                                    curl_off_t uploadTotal, curl_off_t uploadedBytes);
    std::uint64_t noProgressTimeout(curl_off_t downloadedBytes) const;
    void onProgressUpdate(curl_off_t downloaded, curl_off_t total);

    const QbRequest request_;
    const std::string downloaderId_;
    engine::HttpTransfer transfer_;
    std::atomic<std::int64_t> downloadedBytes_ = 0, totalBytes_ = 0;
    std::atomic<bool> isProgressUpdatePending_ = false;
    std::atomic<std::uint64_t> lastProgressTimeMs_ = 0;  // 0 before the transfer has started

    // The number of bytes that had been transferred when the transfer last made progress. It starts below 0, so that
    // the first call of downloadProgressFunc() always sets `lastProgressTimeMs_`. Used only on the network thread.
    std::int64_t bytesAtLastProgress_ = -kMinProgressBytes;
    bool hasTimedOut_ = false;  // The network thread sets this. The main thread reads it after the transfer has ended.

public:  // The rest of this class is unused so far, but kept for later features.
    void uploadData();
    // Uploads the parameters on the calling thread. Errors are only written to the standard error output.
    static void uploadData(const std::string& url, const std::map<std::string, std::string>& params);
    // Returns all pairs in the form "key=value&", without URL encoding.
    static std::string getPostData(const std::map<std::string, std::string>& params);
    bool shouldCancelDownload() const { return transfer_.isCancelled(); }
    std::int64_t totalDownloadSize() const { return totalBytes_; }

private:
    void setPostFields(CURL* handle) const;
    void dispatchUploadCallback(CURLcode result);
};

}  // namespace quobi
