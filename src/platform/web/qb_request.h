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

// The answer to a request, lent for the call of its callback. A copy may be kept; it shares the body.
struct QbResponse {
    std::string url{};
    std::string query{};
    std::string cacheName{};
    std::shared_ptr<const std::string> data{};  // the body; null when there is none
    std::int64_t statusCode = 0;                // 200 from a cache, 0 for a failed transfer
    bool error = false;                         // also for every answer but a whole 200 or 204
    std::string tag{};
    bool userFlag = false;
    int requestId = 0;       // 0 from a cache
    std::string filePath{};  // the cached file of a download; only the folder when it could not be written
    std::string contentType{};
    std::string errorText{};
    int curlCode = 0;
    const QbRequest* request = nullptr;
    MEDIUM medium = MEDIUM::None;

    std::string_view body() const { return data ? std::string_view(*data) : std::string_view(); }
};

struct ProgressUpdate {
    double totalSize = 0;  // expected bytes, 0 when the server does not tell
    float percent = 0;
};

// What to fetch, and whom to tell on the main thread:
//
//     WebManager::getInstance()->getWebPage({.url = address, .callback = [](const QbResponse& response) { ... }});
struct QbRequest {
    std::string url{};
    std::string query{};      // only tells cache entries of one address apart; it is not sent
    std::string cacheName{};  // keeps the body under this name instead, and always fetches it anew
    std::string tag{};
    bool immediate = false;  // somebody waits for it; else it is fetched ahead, and holds up nobody who waits
    bool userFlag = false;
    std::uint64_t ttl = 86400;  // seconds that the cached body stays good
    int requestId = 0;
    std::map<std::string, std::string> postParams{};
    std::function<void(const QbResponse&)> callback{};
    std::function<void(const ProgressUpdate&)> progressCallback{};
    std::function<void(const QbResponse&)> uploadCallback{};

    // Requests with the same hashed URL share a transfer. No address holds the zero that parts it from a name.
    std::string getHashedUrl() const { return cacheName.empty() ? getCacheKey() : url + '\0' + cacheName; }

    // What the body is kept under.
    std::string getCacheKey() const {
        if (!cacheName.empty()) return cacheName;
        return query.empty() ? url : url + "?" + query;
    }
};

}  // namespace quobi
