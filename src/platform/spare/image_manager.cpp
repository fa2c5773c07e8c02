#include "platform/spare/image_manager.h"

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "engine/pictures/image.h"
#include "platform/device/device_helper.h"
#include "platform/log.h"
#include "platform/web/web_manager.h"

namespace quobi {
namespace {

constexpr ExpiringCache::LogMessages kLogMessages = {
    .tag = "IMG_MNGR",
    .readFailed = "Could NOT read image file : ",
    .fileRead = "Read image file : ",
    .fileWritten = "Wrote image file : ",
    .fileInvalid = "Invalid disk cache entry detected! Rogue URL : ",
    .fileExpired = "Disk file was not fresh. Re-downloading :  ",
};

}  // namespace

void ImageDownloader::start() {
    if (url_.empty()) return;
    request_ = engine::httpGet(url_, [this](const engine::HttpResponse& response) { onRequestComplete(response); });
}

void ImageDownloader::onRequestComplete(const engine::HttpResponse& response) {
    const bool whole = response.success && response.status == 200;
    // The callback is moved out of this object first, because it may destroy this object.
    if (const auto callback = std::move(callback_)) callback(whole ? &response.body : nullptr);
}

void ImageDownloader::cancel() {
    engine::cancelHttpRequest(request_);
    callback_ = nullptr;
}

ImageManager* ImageManager::getInstance() {
    static ImageManager manager;
    return &manager;
}

ImageManager::ImageManager() : cache_("imagecache.data", kLogMessages) {}

int ImageManager::getImage(const std::string& url, Callback callback, std::uint64_t ttlSeconds,
                           const std::string& query, bool priority) {
    const std::string key = WebManager::createUrl(url, query);
    if (key.empty() || !callback || isInBackground_ || !DeviceHelper::getInstance()->IsNetworkAvailable()) return -1;
    if (const auto hit = cache_.find(key)) {
        const std::string none;
        callback(SanitizeImage(key, *hit->body) ? hit->body.get() : &none);
        return 0;
    }
    const auto expiry = static_cast<std::uint64_t>(engine::unixTime()) + ttlSeconds;
    return downloadRequest(key, std::move(callback), expiry, priority);
}

int ImageManager::downloadRequest(const std::string& key, Callback callback, std::uint64_t expiry, bool priority) {
    Download& download = downloads_[key];
    download.callbacks.emplace(++lastRequestId_, std::move(callback));
    if (!download.downloader) download.downloader = downloadImage(key, expiry, priority);
    return lastRequestId_;
}

std::unique_ptr<ImageDownloader> ImageManager::downloadImage(const std::string& key, std::uint64_t expiry,
                                                             bool priority) {
    auto downloader = std::make_unique<ImageDownloader>(
        key, [this, key, expiry](const std::string* bytes) { onDownloaded(key, expiry, bytes); });
    if (priority) {
        downloader->startPriority();
    } else {
        downloader->start();
    }
    return downloader;
}

void ImageManager::onDownloaded(const std::string& key, std::uint64_t expiry, const std::string* bytes) {
    if (!bytes) return runCallbacks(key, nullptr);
    const std::string none;
    if (!SanitizeImage(key, *bytes)) return runCallbacks(key, &none);
    const auto body = std::make_shared<const std::string>(*bytes);
    cache_.store(key, body, expiry, [this, key, body](const std::string&) { runCallbacks(key, body.get()); });
}

void ImageManager::runCallbacks(const std::string& key, const std::string* bytes) {
    for (const auto& [id, callback] : eraseRecords(key)) callback(bytes);
}

std::map<int, ImageManager::Callback> ImageManager::eraseRecords(const std::string& key) {
    const auto download = downloads_.extract(key);
    if (!download) return {};  // The requests were cancelled while the file was being written.
    return std::move(download.mapped().callbacks);
}

bool ImageManager::SanitizeImage(const std::string& key, const std::string& bytes) {
    if (isInBackground_ || engine::Image::decode(bytes)) return true;
    cache_.remove(key);
    Log::getInstance()->writeLog(Log::Error, kLogMessages.tag, "Corrupted File");
    return false;
}

void ImageManager::cancelRequest(int id) {
    bool found = false;
    for (auto download = downloads_.begin(); download != downloads_.end();) {
        auto& waiting = download->second.callbacks;
        found = std::erase_if(waiting, [&](const auto& entry) { return id == -1 || entry.first == id; }) > 0 || found;
        download = waiting.empty() ? downloads_.erase(download) : std::next(download);
    }
    if (found) return;
    Log::getInstance()->writeLog(Log::Error, "ImageManager::cancelRequest",
                                 "Cancel Request Id (%d) not found in running request cache.\n%s", id,
                                 "Either request has already been completed, or it was never recieved");
}

std::string ImageManager::getFilePathFromUrl(const std::string& url) const {
    return engine::fullPath(getBaseFilePath() + ExpiringCache::encodeFilename(url));
}

void ImageManager::deleteFileWithUrl(const std::string& url, const std::string& query) {
    cache_.remove(WebManager::createUrl(url, query));
}

}  // namespace quobi
