#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <thread>

#include "practice/game_records.h"

namespace practice {

struct WebRequest {
    std::string path;
    std::map<std::string, std::string> parameters;

    std::string parameter(const std::string& name) const;  // empty if it is missing
};

struct WebResponse {
    std::string type;
    std::string body;
    int status = 200;
    bool is_truncated = false;  // Only half of the body is sent.
};

std::string encodeForUrl(std::string_view text);

// A minimal HTTP server for this machine, with one GET request for each connection. The handler is called on the web
// server's thread.
class WebServer {
public:
    using RequestHandler = std::function<WebResponse(const WebRequest&)>;
    // Called when the server has finished sending a response, or when the client has closed the connection before that.
    using DownloadObserver = std::function<void(const WebRequest& request, Download::Status status)>;

    WebServer(RequestHandler handler, DownloadObserver observer);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::uint16_t port() const;

    // Limits the speed of each response, to simulate a slow network. The speed is measured by the time that
    // setCurrentTime() sets. 0 means no limit.
    void setDownloadSpeed(int bytes_per_second) { bytes_per_second_ = bytes_per_second; }
    void setCurrentTime(std::int64_t now_ms);

private:
    struct Client {
        int socket;
        std::string received_text;
        std::string unsent_response;
        WebRequest request;
        std::int64_t response_start_ms = 0;
        std::size_t sent_byte_count = 0;
        Download::Status status_after_sending = Download::Status::Complete;
    };

    void runEventLoop();
    bool serveClient(Client& client);  // Returns false when the connection can be closed.
    bool sendDueBytes(Client& client);
    std::size_t dueByteCount(const Client& client) const;
    std::string makeResponse(Client& client) const;

    const RequestHandler request_handler_;
    const DownloadObserver download_observer_;
    const int listening_socket_;
    const int stop_wakeup_descriptor_;
    const int clock_wakeup_descriptor_;
    std::atomic<int> bytes_per_second_ = 0;
    std::atomic<std::int64_t> now_ms_ = 0;
    std::thread event_loop_thread_;
};

}  // namespace practice
