#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/expiring_cache.h"
#include "platform/qb_request.h"

namespace quobi {

// Every download of the game: answered from memory, from the disk, or over the network, where requests for
// the same address share one transfer. For the main thread, on which the callbacks run, too; a callback may
// ask again.
class WebManager {
public:
    static WebManager* getInstance();

    WebManager();

    // -1: refused, the callback never runs (no callback, no address, no network, or in the background).
    //  0: answered from a cache, the callback has already run.
    // Else the id of the request, by which it can be cancelled.
    int getWebPage(QbRequest request);
    int fetchWebPage(QbRequest request);  // only fills the cache; its callback is dropped
    int downloadRequest(QbRequest request);

    // A cancelled request has no answer. Cancelling breaks off the transfer that others may share: they get
    // its error, or a new transfer when it had not begun.
    void cancelRequest(int id);
    void cancelRequest(const std::vector<int>& ids);
    void cancelRequest(const std::string& tag);
    void cancelAll();
    std::vector<std::string> getAllRequestedUrls() const;

    // Where the cached body of an address lies, however old it is; "" when there is none.
    std::string getCompleteFileName(const std::string& url, const std::string& query = "") const;
    bool isFileExist(const std::string& url) const { return !getCompleteFileName(url).empty(); }
    void deleteFileWithUrl(const std::string& url, const std::string& query = "");
    std::string getBaseFilePath() const { return cache_.folder(); }

    static std::string createUrl(const std::string& url, const std::string& query);
    static std::string encodeFilename(const std::string& text) { return ExpiringCache::encodeFilename(text); }

    // While in the background, everything is refused.
    void setInBackground(bool inBackground) { inBackground_ = inBackground; }
    bool isInBackground() const { return inBackground_; }

    void uploadData(QbRequest request);  // in spare/, as the game uploads nothing

private:
    // One transfer, and who waits for it. It answers nobody else.
    struct Transfer {
        std::string hashedUrl;
        std::vector<int> waitingIds;
    };
    struct Waiting {
        QbRequest request;
        std::shared_ptr<Transfer> transfer;
    };

    bool mayUseNetwork() const;
    int downloadWebPage(QbRequest request);
    void startTransfer(const std::shared_ptr<Transfer>& transfer);
    void finishTransfer(const std::shared_ptr<Transfer>& transfer, std::uint64_t expiry, QbResponse response);
    void executeCallbacks(Transfer& transfer, const QbResponse& response);

    ExpiringCache cache_;
    std::map<int, Waiting> requestsById_;
    std::map<std::string, std::shared_ptr<Transfer>> transfers_;  // those that new requests may join
    int lastId_ = 0;
    bool inBackground_ = false;
    std::shared_ptr<const bool> alive_ = std::make_shared<bool>(true);  // for results that come too late
};

}  // namespace quobi
