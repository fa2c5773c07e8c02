#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/threads/main_thread_link.h"
#include "platform/web/expiring_cache.h"
#include "platform/web/qb_request.h"

namespace quobi {

// Every download of the game: answered from memory, from the disk, or over the network, where requests for
// the same address share one transfer. For the main thread, on which the callbacks run, too; a callback may
// ask again.
class WebManager {
public:
    static WebManager* getInstance();
    static void destruct();  // with all transfers; the next use makes a new one, in the writable folder of that time

    WebManager();

    // -1: refused, the callback never runs (no callback, no address, no network, or in the background).
    //  0: answered from a cache, the callback has already run.
    // Else the id of the request, by which it can be cancelled.
    int getWebPage(QbRequest request);
    int fetchWebPage(QbRequest request);  // only fills the cache; its callback is dropped
    int downloadRequest(QbRequest request);

    // A cancelled request has no answer. Its transfer ends in the next frame, unless somebody else waits for it then,
    // or at once if it hangs and nobody else waits.
    void cancelRequest(int id);
    void cancelRequest(const std::vector<int>& ids);
    void cancelRequest(const std::string& tag);

    // Where the cached body of an address lies, however old it is; "" when there is none.
    std::string getCompleteFileName(const std::string& url, const std::string& query = "") const;
    bool isFileExist(const std::string& url) const { return !getCompleteFileName(url).empty(); }
    void deleteFileWithUrl(const std::string& url, const std::string& query = "");
    // Removes a file of the writable folder. Names that lead out of it, and the game's own records, are refused.
    void deleteFile(const std::string& name);
    std::string getBaseFilePath() const { return cache_.folder(); }

    static std::string createUrl(const std::string& url, const std::string& query);
    static std::string encodeFilename(const std::string& text) { return ExpiringCache::encodeFilename(text); }

private:
    bool mayUseNetwork() const;
    int generateId(QbRequest& request) { return request.requestId = ++lastId_; }
    int downloadWebPage(QbRequest request);
    void startTransfer(const std::string& hashedUrl, int attempts);
    void finishTransfer(const std::string& hashedUrl, QbResponse response, int attemptsLeft);
    void executeCallbacks(const std::string& hashedUrl, const QbResponse& response);
    void endUnlessAwaited(const std::string& hashedUrl);

    ExpiringCache cache_;
    std::map<int, QbRequest> requestsById_;
    std::map<std::string, std::vector<int>> waitingIds_;  // for each transfer, by hashed URL; none: it is to end
    int lastId_ = 0;
    bool inBackground_ = false;
    const MainThreadLink main_thread_;

public:  // Spare: nothing calls these.
    std::vector<std::string> getAllRequestedUrls() const;
    void cancelAll();  // also what belongs to others
    // While in the background, everything is refused.
    void setInBackground(bool inBackground) { inBackground_ = inBackground; }
    bool isInBackground() const { return inBackground_; }
    void uploadData(QbRequest request);
};

}  // namespace quobi
