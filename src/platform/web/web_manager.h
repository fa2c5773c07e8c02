#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/threads/main_thread_dispatcher.h"
#include "platform/web/expiring_cache.h"
#include "platform/web/qb_request.h"

namespace quobi {

// Provides files from the Internet to the whole game. They come from the memory cache, from the disk cache or from the
// network. Requests with the same QbRequest::getHashedUrl() share one transfer. Main thread only. The callbacks run on
// the main thread, too, and may send further requests.
class WebManager {
public:
    static WebManager* getInstance();
    // Cancels all downloads and deletes the object. The next call of getInstance() creates a new object.
    static void destruct();

    WebManager();

    // Returns the ID of the request, which can be used to cancel it. Returns 0 if the file was cached and the callback
    // has already run. Returns -1 if the request is rejected, and never calls the callback. A request is rejected if it
    // has no callback or no valid URL, if there is no network, or after setInBackground(true).
    int getWebPage(QbRequest request);
    int fetchWebPage(QbRequest request);  // only fills the cache, does not call the callback
    int downloadRequest(QbRequest request);

    // Cancels a request, so that its callback is not called. If no other request needs the transfer, the transfer is
    // cancelled in the next frame. A stalled transfer is cancelled immediately.
    void cancelRequest(int id);
    void cancelRequest(const std::vector<int>& ids);
    void cancelRequest(const std::string& tag);
    // Returns true if the transfer of this request has started, but has made no progress for some seconds.
    bool isStalled(int id) const;

    // Returns the path of the cached file of a URL, even if it has expired. Returns "" if there is no such file.
    std::string getCompleteFileName(const std::string& url, const std::string& query = "") const;
    bool isFileExist(const std::string& url) const { return !getCompleteFileName(url).empty(); }
    // Moves a file into the cache, as if it had been downloaded from the URL. `ttl` is its lifetime in seconds.
    void addFile(const std::string& url, const std::string& path, std::uint64_t ttl);
    void deleteFileWithUrl(const std::string& url, const std::string& query = "");
    // Removes a file from the writable folder. Rejects paths outside the folder, and names for which
    // isDatabaseOrLogFileName() returns true.
    void deleteFile(const std::string& name);
    std::string getBaseFilePath() const { return cache_.folder(); }

    static std::string createUrl(const std::string& url, const std::string& query);
    static std::string encodeFilename(const std::string& text) { return ExpiringCache::encodeFilename(text); }

private:
    bool canUseNetwork() const;
    int generateId(QbRequest& request) { return request.requestId = ++lastRequestId_; }
    int downloadWebPage(QbRequest request);
    void startTransfer(const std::string& hashedUrl, int attemptsLeft);
    bool isBodyNeeded(const std::vector<int>& requestIds) const;
    void finishTransfer(const std::string& hashedUrl, QbResponse response, int attemptsLeft);
    void executeCallbacks(const std::string& hashedUrl, const QbResponse& response);
    void cancelTransferIfUnused(const std::string& hashedUrl);

    ExpiringCache cache_;
    std::map<int, QbRequest> requestsById_;
    // IDs of the requests that share each transfer, by hashed URL. A transfer without requests is about to be
    // cancelled, or has ended while its body is still being written to a file.
    std::map<std::string, std::vector<int>> requestIdsByUrl_;
    int lastRequestId_ = 0;
    bool isInBackground_ = false;
    const MainThreadDispatcher mainThread_;

public:  // The rest of this class is unused so far, but kept for later features.
    std::vector<std::string> getAllRequestedUrls() const;
    void cancelAll();  // also cancels the requests of other modules
    // After setInBackground(true), new requests are rejected.
    void setInBackground(bool inBackground) { isInBackground_ = inBackground; }
    bool isInBackground() const { return isInBackground_; }
    void uploadData(QbRequest request);
};

}  // namespace quobi
