#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/device/http.h"
#include "platform/web/expiring_cache.h"

namespace quobi {

// Downloads one file with the engine's HTTP client. The callback receives the bytes, or null on failure. It is never
// called after this object has been destroyed.
class ImageDownloader {
public:
    using Callback = std::function<void(const std::string* bytes)>;

    explicit ImageDownloader(std::string url = "", Callback callback = {})
        : url_(std::move(url)), callback_(std::move(callback)) {}
    ~ImageDownloader() { cancel(); }
    ImageDownloader(const ImageDownloader&) = delete;
    ImageDownloader& operator=(const ImageDownloader&) = delete;

    void start();
    void startPriority() { start(); }  // engine::httpGet() has no priorities.
    void cancel();

private:
    void onRequestComplete(const engine::HttpResponse& response);

    std::string url_;
    Callback callback_;
    engine::HttpRequestId request_;
};

// Downloads images and caches them by URL, in memory and on the disk. Requests for the same URL share a download. Main
// thread only. Callbacks may send further requests.
class ImageManager {
public:
    // Receives null if the download failed, or an empty text if the file is not an image. The bytes are valid only
    // during the call.
    using Callback = ImageDownloader::Callback;

    static ImageManager* getInstance();
    ImageManager();

    // Returns the ID of the request, 0 if the callback has already run, or -1 if the request is rejected.
    int getImage(const std::string& url, Callback callback, std::uint64_t ttlSeconds, const std::string& query = "",
                 bool priority = false);
    void cancelRequest(int id);  // -1 cancels all requests. A download stops when its last request is cancelled.
    void cancelAll() { cancelRequest(-1); }

    std::string getFilePathFromUrl(const std::string& url) const;  // "" if there is no file
    void deleteFileWithUrl(const std::string& url, const std::string& query = "");
    std::string getBaseFilePath() const { return cache_.folder(); }

    void setInBackground(bool inBackground) { isInBackground_ = inBackground; }
    bool isInBackground() const { return isInBackground_; }

private:
    struct Download {
        std::map<int, Callback> callbacks;
        std::unique_ptr<ImageDownloader> downloader;
    };

    int downloadRequest(const std::string& key, Callback callback, std::uint64_t expiry, bool priority);
    std::unique_ptr<ImageDownloader> downloadImage(const std::string& key, std::uint64_t expiry, bool priority);
    bool SanitizeImage(const std::string& key, const std::string& bytes);
    void onDownloaded(const std::string& key, std::uint64_t expiry, const std::string* bytes);
    void runCallbacks(const std::string& key, const std::string* bytes);
    std::map<int, Callback> eraseRecords(const std::string& key);  // returns the waiting callbacks

    ExpiringCache cache_;
    std::map<std::string, Download> downloads_;
    int lastRequestId_ = 0;
    bool isInBackground_ = false;
};

}  // namespace quobi
