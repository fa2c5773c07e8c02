#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "engine/device/transfers.h"
#include "platform/web/qb_request.h"

namespace quobi {

// One transfer. For the main thread, on which it tells its progress and its result, and the callbacks end.
class QbCurlDownloader : public std::enable_shared_from_this<QbCurlDownloader> {
public:
    // Addresses come from other players too: beyond these limits a transfer fails. It may take as long as it needs.
    static constexpr std::size_t kLargestBody = 64 << 20;
    static constexpr std::uint64_t kLongestSilence = 60'000;  // ms
    static constexpr std::int64_t kLeastProgress = 1024;      // bytes; what brings less in that time counts as silent
    static constexpr std::uint64_t kHangsAfter = 5'000;       // ms of silence; it may still go on

    explicit QbCurlDownloader(QbRequest request);

    void downloadRequest();

    void hurry() { engine::hurryTransfer(transfer_); }            // unless it has begun
    void cancelDownload() { engine::cancelTransfer(transfer_); }  // it calls nobody any more

    float progress() const;  // percent
    bool hangs() const;      // as over a line that is dead by now
    const std::string& classId() const { return classId_; }

private:
    void watchProgress(CURL* handle);
    void dispatchDownloadCallback(CURLcode result);
    QbResponse responseTo(CURLcode result) const;  // without a body
    void takeBody(QbResponse& response);
    static int downloadProgressFunc(void* downloader, curl_off_t total, curl_off_t now, curl_off_t uploadTotal,
                                    curl_off_t uploadNow);
    void onProgressUpdate(curl_off_t downloaded, curl_off_t total);

    const QbRequest request_;
    const std::string classId_;
    engine::SafeTransfer transfer_;
    std::atomic<std::int64_t> downloaded_ = 0, totalSize_ = 0;
    std::atomic<bool> progressPosted_ = false;
    std::atomic<std::uint64_t> movedAt_ = 0;  // when there was progress the last time; 0 before it begins

    // The network thread's, until the transfer has ended. Its beginning counts as progress, however long it has waited.
    std::int64_t moved_ = -kLeastProgress;  // bytes in both directions, by then
    bool isSilent_ = false;

public:  // Spare: nothing calls these.
    void uploadData();
    // The same form on the calling thread, without an answer: a failure is only told on standard error.
    static void uploadData(const std::string& url, const std::map<std::string, std::string>& params);
    // Every pair as "key=value&", as they stand.
    static std::string getPostData(const std::map<std::string, std::string>& params);
    bool shouldCancelDownload() const { return transfer_.isCancelled(); }
    std::int64_t totalDownloadSize() const { return totalSize_; }

private:
    void setForm(CURL* handle) const;
    void dispatchUploadCallback(CURLcode result);
};

}  // namespace quobi
