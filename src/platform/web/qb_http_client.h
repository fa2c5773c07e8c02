#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/web/qb_curl_downloader.h"

namespace quobi {

// The downloads that have been sent and not answered yet. Use it through WebManager, which caches, and which lets
// requests for one address share a transfer. For the main thread.
class QbHttpClient {
public:
    static QbHttpClient* getInstance();
    static void destroyInstance();  // breaks off what is running
    ~QbHttpClient();

    void send(QbRequest request);
    void sendImmediate(QbRequest request);     // somebody waits for it
    void hurry(const std::string& hashedUrl);  // the same for one that was sent before

    bool hangs(const std::string& hashedUrl) const;
    // The request gets no answer any more. False when it has had one.
    bool cancelRequest(const std::string& hashedUrl);

private:
    void begin(QbRequest request);
    void downloadCallbackCleanUp(const std::string& hashedUrl);

    std::map<std::string, std::shared_ptr<QbCurlDownloader>> urlCurlMap_;  // by hashed URL

public:  // Spare: nothing calls these.
    void upload(QbRequest request);
};

}  // namespace quobi
