#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "platform/web/qb_curl_downloader.h"
#include "talk/thread.h"

namespace quobi {

// Transfers over HTTP and HTTPS, one at a time on each thread. What is only fetched ahead has the first thread, so that
// nobody who waits stands behind it. What somebody waits for has the others, of which no server gets all: while one is
// silent, the rest go on. Use it through WebManager, which caches, and which lets requests for one address share
// a transfer. Called on the main thread.
class QbHttpClient : private talk_base::MessageHandler {
public:
    static QbHttpClient* getInstance();
    ~QbHttpClient() override;

    void send(QbRequest request);
    void sendImmediate(QbRequest request);  // somebody waits for it
    // Somebody waits for one that was sent before: it is the next, unless it has begun.
    void hurry(const std::string& hashedUrl);

    // A transfer under way still has a result; one that waits is withdrawn without an answer.
    void cancelRequest(const std::string& hashedUrl);

    // Every result of a download is followed by this; until then the next one for its address waits. False for the
    // result of a cancelled one.
    bool downloadCallbackCleanUp(const std::string& hashedUrl);

private:
    struct Queued {
        QbRequest request;
        bool isUpload;
    };
    using Queue = std::deque<Queued>;
    using Downloaders = std::map<std::string, std::shared_ptr<QbCurlDownloader>>;

    static constexpr int kThreads = 5;
    static constexpr int kMostFromOneServer = kThreads - 2;

    QbHttpClient() = default;
    void enqueue(QbRequest request, bool isUpload);
    void initNetworkThread(bool immediate);  // all that could do it: the first that is free does
    Queue::iterator findWaiting(const std::string& hashedUrl);
    bool mayBegin(const Queued& queued) const;
    void OnMessage(talk_base::Message* message) override;

    std::mutex mutex_;  // guards what follows
    Queue queue_;
    Downloaders urlCurlMap_;             // from the start of a transfer to the clean-up
    Downloaders urlCurlToBeRemovedMap_;  // cancelled in that time
    std::array<std::weak_ptr<QbCurlDownloader>, kThreads> running_;

    std::array<talk_base::Thread, kThreads> network_;

public:  // Spare: nothing calls these.
    void upload(QbRequest request);
    static void destroyInstance();  // breaks off what is running
};

}  // namespace quobi
