#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/web/qb_curl_downloader.h"

namespace quobi {

// Owns the running downloads of WebManager. Other modules use WebManager instead, which has a cache and combines equal
// requests. Main thread only.
class QbHttpClient {
public:
    static QbHttpClient* getInstance();
    static void destroyInstance();  // cancels all running downloads
    ~QbHttpClient();

    void send(QbRequest request);
    void sendImmediate(QbRequest request);          // for files that are needed immediately
    void prioritize(const std::string& hashedUrl);  // gives high priority to a download that has not started yet

    bool isStalled(const std::string& hashedUrl) const;
    // Cancels a request, so that its callback is not called. Returns false if the download has already ended.
    bool cancelRequest(const std::string& hashedUrl);

private:
    void startDownload(QbRequest request);
    void downloadCallbackCleanUp(const std::string& hashedUrl);

    std::map<std::string, std::shared_ptr<QbCurlDownloader>> downloadsByUrl_;  // The keys are hashed URLs.

public:  // The rest of this class is unused so far, but kept for later features.
    void upload(QbRequest request);
};

}  // namespace quobi
