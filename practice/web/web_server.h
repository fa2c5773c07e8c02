#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <thread>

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
};

std::string encodeForAddress(std::string_view text);

// Just enough HTTP, for this machine only: one GET for each connection. The handler runs on a thread of its own.
class WebServer {
public:
    using Handler = std::function<WebAnswer(const WebRequest&)>;

    explicit WebServer(Handler handler);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::uint16_t port() const;

private:
    struct Visit {
        int socket;
        std::string heard;
        std::string unsent;
    };

    void run();
    bool attend(Visit& visit);  // false when it is over
    std::string respondTo(std::string_view head) const;

    const Handler handler_;
    const int door_;
    const int stop_bell_;
    std::thread thread_;
};

}  // namespace practice
