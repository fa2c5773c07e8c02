#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace quobi {

struct QbRequest;

enum class MEDIUM { None, Memory, Disk, Network };

// The response to a request. It is valid only while the callback runs. The callback may store a copy, which shares the
// body.
struct QbResponse {
    std::string url{};
    std::string query{};
    std::string customCacheKey{};
    std::shared_ptr<const std::string> data{};  // the body after a successful download
    std::int64_t statusCode = 0;                // 200 for a cached body, 0 after any error
    bool error = false;                         // for a download: true unless it is complete with status 200 or 204
    std::string tag{};
    bool userFlag = false;
    int requestId = 0;  // 0 for a cached body
    // Set after WebManager has tried to save a download in the cache: the path of the file, or only its folder if the
    // file could not be written or has already been removed again.
    std::string filePath{};
    std::string contentType{};  // unused so far
    std::string errorText{};
    int curlCode = 0;
    const QbRequest* request = nullptr;  // valid only while the callback runs, also in a copy
    MEDIUM medium = MEDIUM::None;

    std::string_view body() const { return data ? std::string_view(*data) : std::string_view(); }
};

struct ProgressUpdate {
    double totalSize = 0;  // in bytes, 0 if the server does not send it; unused so far
    float percent = 0;
};

// Describes a download or an upload. The callbacks run on the main thread.
//
//     WebManager::getInstance()->getWebPage({.url = url, .callback = [](const QbResponse& response) { ... }});
struct QbRequest {
    std::string url{};
    std::string query{};  // Distinguishes cached bodies of the same URL. It is not sent to the server.
    // If set, the downloaded body is saved in the cache under this key instead of the URL. The request never reads the
    // body from the cache.
    std::string customCacheKey{};
    std::string tag{};
    bool immediate = false;  // true if the file is needed immediately, false to prefetch it with low priority
    bool userFlag = false;
    std::uint64_t ttl = 86400;  // lifetime of the cached body in seconds
    int requestId = 0;
    bool canBeRepeated = false;  // WebManager sets this if it will repeat the download after a timeout
    std::map<std::string, std::string> postParams{};
    std::function<void(const QbResponse&)> callback{};
    std::function<void(const ProgressUpdate&)> progressCallback{};
    std::function<void(const QbResponse&)> uploadCallback{};

    // Requests with the same hashed URL share a transfer. The URL and the custom key are separated by a zero byte,
    // which no URL contains.
    std::string getHashedUrl() const { return customCacheKey.empty() ? getCacheKey() : url + '\0' + customCacheKey; }

    // Returns the key under which the body is cached.
    std::string getCacheKey() const {
        if (!customCacheKey.empty()) return customCacheKey;
        return query.empty() ? url : url + "?" + query;
    }
};

}  // namespace quobi
