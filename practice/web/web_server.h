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

struct WebAnswer {
    std::string type;
    std::string body;
    int status = 200;
    bool is_cut_short = false;  // Only half of the body is sent.
};

std::string encodeForAddress(std::string_view text);

// A minimal HTTP server for this machine, with one GET request for each connection. The handler is called on the web
// server's thread.
class WebServer {
public:
    using Handler = std::function<WebAnswer(const WebRequest&)>;
    // Called when a response has been sent completely, or when the client has closed the connection before that.
    using Witness = std::function<void(const WebRequest& request, Download::Fate fate)>;

    WebServer(Handler handler, Witness witness);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::uint16_t port() const;

    // Limits the speed of each response, to simulate a slow network. The speed is measured by the time that
    // setCurrentTime() sets. 0 means no limit.
    void setPace(int bytes_per_second) { pace_ = bytes_per_second; }
    void advanceTo(std::int64_t milliseconds);

private:
    struct Visit {
        int socket;
        std::string heard;
        std::string unsent;
        WebRequest request;
        std::int64_t began = 0;
        std::size_t sent = 0;
        Download::Fate end = Download::Fate::Whole;
    };

    void run();
    bool attend(Visit& visit);  // Returns false when the connection can be closed.
    bool sendWhatIsDue(Visit& visit);
    std::size_t bytesDue(const Visit& visit) const;
    std::string respondTo(Visit& visit) const;

    const Handler handler_;
    const Witness witness_;
    const int door_;
    const int stop_bell_;
    const int clock_bell_;
    std::atomic<int> pace_ = 0;
    std::atomic<std::int64_t> now_ = 0;
    std::thread thread_;
};

}  // namespace practice
