#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/device/http.h"
#include "platform/web/expiring_cache.h"

namespace quobi {

// One download through the engine's HTTP client. The callback gets the bytes, or null; never after the end of this.
class ImageDownloader {
public:
    using Callback = std::function<void(const std::string* bytes)>;

    explicit ImageDownloader(std::string url = "", Callback callback = {})
        : url_(std::move(url)), callback_(std::move(callback)) {}
    ~ImageDownloader() { cancel(); }
    ImageDownloader(const ImageDownloader&) = delete;
    ImageDownloader& operator=(const ImageDownloader&) = delete;

    void start();
    void startPriority() { start(); }  // the engine runs all transfers side by side, so there is none to overtake
    void cancel();

private:
    void onRequestComplete(const engine::HttpResponse& response);

    std::string url_;
    Callback callback_;
    engine::HttpRequestId request_;
};

// Images by address, kept in memory and on the disk until their time. Requests for one address share a download.
// For the main thread; callbacks may ask again.
class ImageManager {
public:
    // Null when the download failed, empty when the bytes are no image. Lent for the call.
    using Callback = ImageDownloader::Callback;

    static ImageManager* getInstance();
    ImageManager();

    // -1: refused. 0: the callback has already run. Else the id of the request.
    int getImage(const std::string& url, Callback callback, std::uint64_t ttlSeconds, const std::string& query = "",
                 bool priority = false);
    void cancelRequest(int id);  // -1 for all; the last one of an address ends its download
    void cancelAll() { cancelRequest(-1); }

    std::string getFilePathFromUrl(const std::string& url) const;  // "" when there is no file
    void deleteFileWithUrl(const std::string& url, const std::string& query = "");
    std::string getBaseFilePath() const { return cache_.folder(); }

    void setInBackground(bool inBackground) { inBackground_ = inBackground; }
    bool isInBackground() const { return inBackground_; }

private:
    struct Download {
        std::map<int, Callback> waiting;
        std::unique_ptr<ImageDownloader> downloader;
    };

    int downloadRequest(const std::string& key, Callback callback, std::uint64_t expiry, bool priority);
    std::unique_ptr<ImageDownloader> downloadImage(const std::string& key, std::uint64_t expiry, bool priority);
    bool SanitizeImage(const std::string& key, const std::string& bytes);
    void onDownloaded(const std::string& key, std::uint64_t expiry, const std::string* bytes);
    void answer(const std::string& key, const std::string* bytes);
    std::map<int, Callback> eraseRecords(const std::string& key);  // gives those who waited

    ExpiringCache cache_;
    std::map<std::string, Download> downloads_;
    int lastId_ = 0;
    bool inBackground_ = false;
};

}  // namespace quobi
