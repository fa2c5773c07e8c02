#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>

#include "platform/web/qb_curl_downloader.h"

namespace quobi {

// Transfers over HTTP and HTTPS, side by side. Each server has places of its own: one that is silent holds up no other.
// Beside those for what somebody waits for, there is one for what is only fetched ahead. Use it through WebManager,
// which caches, and which lets requests for one address share a transfer. For the main thread.
class QbHttpClient {
public:
    static QbHttpClient* getInstance();
    ~QbHttpClient();

    void send(QbRequest request);
    void sendImmediate(QbRequest request);     // somebody waits for it: it is the next
    void hurry(const std::string& hashedUrl);  // the same for one that was sent before, unless it has begun

    void cancelRequest(const std::string& hashedUrl);  // it has no answer

private:
    using Queue = std::deque<QbRequest>;

    static constexpr int kMostFromOneServer = 6;

    Queue::iterator findWaiting(const std::string& hashedUrl);
    bool mayBegin(const QbRequest& request) const;
    void beginWaiting();  // all that may
    void begin(QbRequest request);
    void downloadCallbackCleanUp(const std::string& hashedUrl);

    Queue queue_;
    std::map<std::string, std::shared_ptr<QbCurlDownloader>> urlCurlMap_;  // what runs, by hashed URL

public:  // Spare: nothing calls these.
    void upload(QbRequest request);
    static void destroyInstance();  // breaks off what is running
};

}  // namespace quobi
