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

    std::string parameter(const std::string& name) const;  // empty when there is none
};

struct WebAnswer {
    std::string type;
    std::string body;
    int status = 200;
    bool is_cut_short = false;  // the connection ends after half of the body
};

std::string encodeForAddress(std::string_view text);

// Just enough HTTP, for this machine only: one GET for each connection. The handler runs on a thread of its own.
class WebServer {
public:
    using Handler = std::function<WebAnswer(const WebRequest&)>;
    // Hears how an answer has ended.
    using Witness = std::function<void(const WebRequest& request, Download::Fate fate)>;

    WebServer(Handler handler, Witness witness);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::uint16_t port() const;

    // A slow line: of each answer go so many bytes a second, by a clock that only moves when it is told to. 0 sends all
    // at once, and needs no clock.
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
        Download::Fate end = Download::Fate::Whole;  // when all has been sent
    };

    void run();
    bool attend(Visit& visit);  // false when it is over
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
