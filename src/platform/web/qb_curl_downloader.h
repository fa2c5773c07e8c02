#pragma once

#include <curl/curl.h>

#include <atomic>
#include <memory>
#include <string>

#include "platform/web/qb_request.h"

namespace engine {
class SafeTransfer;
}

namespace quobi {

// One transfer. It blocks the network thread until it is over, and tells its progress and its result on the
// main thread, where the callbacks also end: the network thread hands its share over with the result.
class QbCurlDownloader : public std::enable_shared_from_this<QbCurlDownloader> {
public:
    // Addresses come from other players too, and a transfer holds up those behind it. Beyond these it fails.
    static constexpr std::int64_t kLargestBody = 64 << 20;
    static constexpr std::uint64_t kLongestSilence = 60'000;  // ms
    static constexpr std::uint64_t kLongestTransfer = 30 * 60'000;

    explicit QbCurlDownloader(QbRequest request);

    static void downloadRequest(std::shared_ptr<QbCurlDownloader> downloader);

    // From any thread. The transfer ends within a second and still has a result, but no more progress.
    void cancelDownload() { cancelled_ = true; }

    float progress() const;  // percent
    const std::string& classId() const { return classId_; }

private:
    QbResponse download();
    static void dispatchDownloadCallback(std::shared_ptr<QbCurlDownloader> downloader, QbResponse response);

    std::string address() const;  // players' records hold some, too, and nobody escapes the blanks in them
    // Runs the transfer of a prepared handle into `body`, and gives a response without it.
    QbResponse perform(const engine::SafeTransfer& transfer, std::string& body);
    static std::size_t write_data(const char* bytes, std::size_t size, std::size_t count, void* body);
    static int downloadProgressFunc(void* downloader, curl_off_t total, curl_off_t now, curl_off_t uploadTotal,
                                    curl_off_t uploadNow);
    void onProgressUpdate(curl_off_t downloaded, curl_off_t total);

    const QbRequest request_;  // the network thread reads its address and form, the main thread all else
    const std::string classId_;
    std::atomic<bool> cancelled_ = false;
    std::atomic<std::int64_t> downloaded_ = 0, totalSize_ = 0;
    std::atomic<bool> progressPosted_ = false;
    std::int64_t moved_ = 0;  // bytes in both directions so far, and when they last grew
    std::uint64_t movedAt_ = 0;
    std::uint64_t startedAt_ = 0;
    CURLcode brokenOffFor_ = CURLE_OK;

public:  // Spare: nothing calls these.
    static void uploadData(std::shared_ptr<QbCurlDownloader> uploader);
    // The same form on the calling thread, without an answer: a failure is only told on standard error.
    static void uploadData(const std::string& url, const std::map<std::string, std::string>& params);
    // Every pair as "key=value&", as they stand.
    static std::string getPostData(const std::map<std::string, std::string>& params);
    bool shouldCancelDownload() const { return cancelled_; }
    std::int64_t totalDownloadSize() const { return totalSize_; }

private:
    QbResponse upload();
    static void dispatchUploadCallback(std::shared_ptr<QbCurlDownloader> uploader, QbResponse response);
};

}  // namespace quobi
