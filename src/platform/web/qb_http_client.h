#pragma once

#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "platform/web/qb_curl_downloader.h"
#include "talk/thread.h"

namespace quobi {

// Transfers over HTTP and HTTPS, one at a time on a thread of its own. Use it through WebManager, which
// caches, and which lets requests for one address share a transfer. Called on the main thread.
class QbHttpClient : private talk_base::MessageHandler {
public:
    static QbHttpClient* getInstance();
    ~QbHttpClient() override;

    void send(QbRequest request);
    void sendImmediate(QbRequest request);  // ahead of those that wait

    // True when the transfer was under way: it still has a result, most likely an error. One that waits is
    // withdrawn without an answer.
    bool cancelRequest(const std::string& hashedUrl);

    // Every result of a download is followed by this; until then the next one for its address waits.
    void downloadCallbackCleanUp(const std::string& hashedUrl);

private:
    struct Queued {
        QbRequest request;
        bool isUpload;
    };
    using Downloaders = std::map<std::string, std::shared_ptr<QbCurlDownloader>>;

    QbHttpClient() = default;
    void initNetworkThread() { network_.Start(); }  // only the first call counts
    void enqueue(QbRequest request, bool isUpload, bool front);
    void OnMessage(talk_base::Message* message) override;

    std::mutex mutex_;  // guards what follows
    std::deque<Queued> queue_;
    Downloaders urlCurlMap_;             // from the start of a transfer to the clean-up
    Downloaders urlCurlToBeRemovedMap_;  // cancelled in that time
    std::weak_ptr<QbCurlDownloader> running_;

    talk_base::Thread network_;

public:  // Spare: nothing calls these.
    void upload(QbRequest request);
    static void destroyInstance();  // breaks off what is running
};

}  // namespace quobi
