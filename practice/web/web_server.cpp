#include "practice/web/web_server.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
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

WebServer::WebServer(Handler handler, Witness witness)
    : handler_(std::move(handler)),
      witness_(std::move(witness)),
      door_(bindSocket("127.0.0.1", 0)),
      stop_bell_(eventfd(0, EFD_CLOEXEC)),
      clock_bell_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    startListening(door_);
    thread_ = std::thread([this] { run(); });
}

WebServer::~WebServer() {
    eventfd_write(stop_bell_, 1);
    thread_.join();
    close(clock_bell_);
    close(stop_bell_);
    close(door_);
}

std::uint16_t WebServer::port() const { return portOf(door_); }

void WebServer::advanceTo(std::int64_t milliseconds) {
    now_ = milliseconds;
    if (pace_ > 0) eventfd_write(clock_bell_, 1);
}

void WebServer::run() {
    std::list<Visit> visits;
    while (true) {
        std::vector<pollfd> sockets{{stop_bell_, POLLIN, 0}, {clock_bell_, POLLIN, 0}, {door_, POLLIN, 0}};
        for (const auto& visit : visits) {
            const short events = visit.unsent.empty() ? POLLIN : bytesDue(visit) > 0 ? POLLOUT : 0;
            sockets.push_back({visit.socket, events, 0});
        }
        poll(sockets.data(), sockets.size(), -1);
        if (sockets[0].revents) break;
        eventfd_t strokes;
        eventfd_read(clock_bell_, &strokes);

        auto socket = sockets.begin() + 3;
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
        const bool goes_on = sendWhatIsDue(visit);
        if (!goes_on) witness_(visit.request, visit.unsent.empty() ? visit.end : Download::Fate::BrokenOff);
        return goes_on;
    }
    std::array<char, 4096> buffer;
    const auto count = recv(visit.socket, buffer.data(), buffer.size(), 0);
    if (count <= 0) return count < 0 && errno == EAGAIN;
    visit.heard.append(buffer.data(), count);
    if (visit.heard.find("\r\n\r\n") != visit.heard.npos) visit.unsent = respondTo(visit);
    return visit.heard.size() < longest_head;
}

bool WebServer::sendWhatIsDue(Visit& visit) {
    const auto count = send(visit.socket, visit.unsent.data(), bytesDue(visit), MSG_NOSIGNAL);
    if (count < 0) return errno == EAGAIN;
    visit.sent += count;
    return !visit.unsent.erase(0, count).empty();
}

std::size_t WebServer::bytesDue(const Visit& visit) const {
    if (pace_ == 0) return visit.unsent.size();
    const auto due = static_cast<std::size_t>((now_ - visit.began) * pace_ / 1000);
    return due > visit.sent ? std::min(due - visit.sent, visit.unsent.size()) : 0;
}

std::string WebServer::respondTo(Visit& visit) const {
    const auto words = split(std::string_view(visit.heard).substr(0, visit.heard.find('\n')), ' ');
    const bool understood = words.size() == 3 && words[0] == "GET";
    if (understood) visit.request = readTarget(words[1]);
    visit.began = now_;
    auto answer = understood ? handler_(visit.request) : WebAnswer{"text/plain", "Only GET, please.", 400};
    const auto length = answer.body.size();
    if (answer.is_cut_short) {
        answer.body.resize(length / 2);
        visit.end = Download::Fate::CutShort;
    }
    return "HTTP/1.1 " + std::to_string(answer.status) + (answer.status == 200 ? " OK" : " Sorry") +
           "\r\nContent-Type: " + answer.type + "\r\nContent-Length: " + std::to_string(length) +
           "\r\nConnection: close\r\n\r\n" + answer.body;
}

}  // namespace practice
