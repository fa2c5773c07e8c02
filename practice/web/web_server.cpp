#include "practice/web/web_server.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cctype>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <list>
#include <utility>
#include <vector>

#include "practice/door.h"
#include "practice/text.h"

namespace practice {
namespace {

constexpr std::size_t longest_head = 64 * 1024;

std::string decodeFromAddress(std::string_view text) {
    std::string decoded;
    for (std::size_t at = 0; at < text.size(); ++at) {
        unsigned char byte = text[at];
        if (byte == '%' && at + 2 < text.size()) {
            std::from_chars(text.data() + at + 1, text.data() + at + 3, byte, 16);
            at += 2;
        }
        decoded += static_cast<char>(byte);
    }
    return decoded;
}

WebRequest readTarget(const std::string& target) {
    const auto mark = target.find('?');
    WebRequest request{.path = target.substr(0, mark)};
    if (mark == target.npos) return request;
    for (const auto& pair : split(target.substr(mark + 1), '&')) {
        const auto sign = pair.find('=');
        if (sign != pair.npos) request.parameters[pair.substr(0, sign)] = decodeFromAddress(pair.substr(sign + 1));
    }
    return request;
}

}  // namespace

std::string WebRequest::parameter(const std::string& name) const {
    const auto found = parameters.find(name);
    return found == parameters.end() ? "" : found->second;
}

std::string encodeForAddress(std::string_view text) {
    std::string encoded;
    for (const unsigned char byte : text) {
        char letters[4];
        std::snprintf(letters, sizeof letters, std::isalnum(byte) || byte == '.' ? "%c" : "%%%02X", byte);
        encoded += letters;
    }
    return encoded;
}

WebServer::WebServer(Handler handler)
    : handler_(std::move(handler)), door_(bindSocket("127.0.0.1", 0)), stop_bell_(eventfd(0, EFD_CLOEXEC)) {
    startListening(door_);
    thread_ = std::thread([this] { run(); });
}

WebServer::~WebServer() {
    eventfd_write(stop_bell_, 1);
    thread_.join();
    close(stop_bell_);
    close(door_);
}

std::uint16_t WebServer::port() const { return portOf(door_); }

void WebServer::run() {
    std::list<Visit> visits;
    while (true) {
        std::vector<pollfd> sockets{{stop_bell_, POLLIN, 0}, {door_, POLLIN, 0}};
        for (const auto& visit : visits) {
            const short events = visit.unsent.empty() ? POLLIN : POLLOUT;
            sockets.push_back({visit.socket, events, 0});
        }
        poll(sockets.data(), sockets.size(), -1);
        if (sockets[0].revents) break;

        auto socket = sockets.begin() + 2;
        visits.remove_if([&](Visit& visit) {
            const bool over = socket++->revents && !attend(visit);
            if (over) close(visit.socket);
            return over;
        });
        const int newcomer = accept4(door_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (newcomer >= 0) visits.push_back({newcomer});
    }
    for (const auto& visit : visits) close(visit.socket);
}

bool WebServer::attend(Visit& visit) {
    if (!visit.unsent.empty()) {
        const auto count = send(visit.socket, visit.unsent.data(), visit.unsent.size(), MSG_NOSIGNAL);
        if (count < 0) return errno == EAGAIN;
        return !visit.unsent.erase(0, count).empty();
    }
    std::array<char, 4096> buffer;
    const auto count = recv(visit.socket, buffer.data(), buffer.size(), 0);
    if (count <= 0) return count < 0 && errno == EAGAIN;
    visit.heard.append(buffer.data(), count);
    if (visit.heard.find("\r\n\r\n") != visit.heard.npos) visit.unsent = respondTo(visit.heard);
    return visit.heard.size() < longest_head;
}

std::string WebServer::respondTo(std::string_view head) const {
    const auto words = split(head.substr(0, head.find('\n')), ' ');
    const bool understood = words.size() == 3 && words[0] == "GET";
    const auto answer = understood ? handler_(readTarget(words[1])) : WebAnswer{"text/plain", "Only GET, please.", 400};
    return "HTTP/1.1 " + std::to_string(answer.status) + (answer.status == 200 ? " OK" : " Sorry") +
           "\r\nContent-Type: " + answer.type + "\r\nContent-Length: " + std::to_string(answer.body.size()) +
           "\r\nConnection: close\r\n\r\n" + answer.body;
}

}  // namespace practice
