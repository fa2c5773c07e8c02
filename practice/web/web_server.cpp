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

#include "practice/listening_socket.h"
#include "practice/text.h"

namespace practice {
namespace {

constexpr std::size_t max_request_size = 64 * 1024;

std::string decodeFromUrl(std::string_view text) {
    std::string decoded;
    for (std::size_t at = 0; at < text.size(); ++at) {
        unsigned char byte = text[at];
        if (byte == '%' && at + 2 < text.size()) {
            // For %2F this sets the byte to a slash. If no hex digit follows, from_chars() leaves
            // the byte unchanged, so %zz becomes a single %. A % with fewer than two characters
            // after it stays as it is, and + does not become a space.
            std::from_chars(text.data() + at + 1, text.data() + at + 3, byte, 16);
            at += 2;
        }
        decoded += static_cast<char>(byte);
    }
    return decoded;
}

WebRequest parseTarget(const std::string& target) {
    const auto mark = target.find('?');
    WebRequest request{.path = target.substr(0, mark)};
    if (mark == target.npos) return request;
    // A pair without "=" is dropped, and the last of several equal names wins. Only the values are
    // decoded, not the names.
    for (const auto& pair : split(target.substr(mark + 1), '&')) {
        const auto sign = pair.find('=');
        if (sign != pair.npos) request.parameters[pair.substr(0, sign)] = decodeFromUrl(pair.substr(sign + 1));
    }
    return request;
}

}  // namespace

std::string WebRequest::parameter(const std::string& name) const {
    const auto found = parameters.find(name);
    return found == parameters.end() ? "" : found->second;
}

std::string encodeForUrl(std::string_view text) {
    std::string encoded;
    for (const unsigned char byte : text) {
        char letters[4];
        std::snprintf(letters, sizeof letters, std::isalnum(byte) || byte == '.' ? "%c" : "%%%02X", byte);
        encoded += letters;
    }
    return encoded;
}

WebServer::WebServer(RequestHandler handler, DownloadObserver observer)
    : request_handler_(std::move(handler)),
      download_observer_(std::move(observer)),
      listening_socket_(bindSocket("127.0.0.1", 0)),
      stop_wakeup_descriptor_(eventfd(0, EFD_CLOEXEC)),
      clock_wakeup_descriptor_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    startListening(listening_socket_);
    event_loop_thread_ = std::thread([this] { runEventLoop(); });
}

WebServer::~WebServer() {
    // The loop must end before the descriptors are closed, because it polls them until then.
    eventfd_write(stop_wakeup_descriptor_, 1);
    event_loop_thread_.join();
    close(clock_wakeup_descriptor_);
    close(stop_wakeup_descriptor_);
    close(listening_socket_);
}

std::uint16_t WebServer::port() const { return portOf(listening_socket_); }

void WebServer::setCurrentTime(std::int64_t now_ms) {
    now_ms_ = now_ms;
    if (bytes_per_second_ > 0) eventfd_write(clock_wakeup_descriptor_, 1);
}

void WebServer::runEventLoop() {
    std::list<Client> clients;
    while (true) {
        std::vector<pollfd> sockets{{stop_wakeup_descriptor_, POLLIN, 0},
                                    {clock_wakeup_descriptor_, POLLIN, 0},
                                    {listening_socket_, POLLIN, 0}};
        for (const auto& client : clients) {
            // A client that has used up its bytes for now asks for no event, or poll() would
            // return at once again and again. The clock's eventfd wakes the loop when the time
            // moves on.
            const short events = client.unsent_response.empty() ? POLLIN : dueByteCount(client) > 0 ? POLLOUT : 0;
            sockets.push_back({client.socket, events, 0});
        }
        poll(sockets.data(), sockets.size(), -1);
        if (sockets[0].revents) break;
        eventfd_t wakeup_count;
        // Resets the clock's count, or the next poll() would return at once. The descriptor does
        // not block if the count is zero.
        eventfd_read(clock_wakeup_descriptor_, &wakeup_count);

        // The clients' sockets follow the three fixed ones in the order of the list. The iterator
        // must advance for every client, served or not, and new clients join only afterwards, so
        // that both stay in step.
        auto socket = sockets.begin() + 3;
        clients.remove_if([&](Client& client) {
            const bool over = socket++->revents && !serveClient(client);
            if (over) close(client.socket);
            return over;
        });
        const int descriptor = accept4(listening_socket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (descriptor >= 0) clients.push_back({descriptor});
    }
    for (const auto& client : clients) close(client.socket);
}

bool WebServer::serveClient(Client& client) {
    if (!client.unsent_response.empty()) {
        const bool goes_on = sendDueBytes(client);
        // If nothing is left, the response was sent to its end; bytes left over mean that send()
        // failed.
        if (!goes_on)
            download_observer_(client.request, client.unsent_response.empty() ? client.status_after_sending
                                                                              : Download::Status::ClosedByClient);
        return goes_on;
    }
    std::array<char, 4096> buffer;
    const auto count = recv(client.socket, buffer.data(), buffer.size(), 0);
    // 0 means that the client has closed its side, EAGAIN only that nothing has arrived yet.
    if (count <= 0) return count < 0 && errno == EAGAIN;
    client.received_text.append(buffer.data(), count);
    if (client.received_text.find("\r\n\r\n") != client.received_text.npos)
        client.unsent_response = makeResponse(client);
    return client.received_text.size() < max_request_size;
}

bool WebServer::sendDueBytes(Client& client) {
    const auto count = send(client.socket, client.unsent_response.data(), dueByteCount(client), MSG_NOSIGNAL);
    if (count < 0) return errno == EAGAIN;
    client.sent_byte_count += count;
    return !client.unsent_response.erase(0, count).empty();
}

std::size_t WebServer::dueByteCount(const Client& client) const {
    if (bytes_per_second_ == 0) return client.unsent_response.size();
    // At 1000 bytes per second, 250 bytes are due 250 ms after the start; if 200 are sent, 50 may
    // follow. The headers count too. If a limit set midway makes less due than was sent, the
    // result is 0.
    const auto due = static_cast<std::size_t>((now_ms_ - client.response_start_ms) * bytes_per_second_ / 1000);
    return due > client.sent_byte_count ? std::min(due - client.sent_byte_count, client.unsent_response.size()) : 0;
}

std::string WebServer::makeResponse(Client& client) const {
    const auto words = split(std::string_view(client.received_text).substr(0, client.received_text.find('\n')), ' ');
    const bool understood = words.size() == 3 && words[0] == "GET";
    if (understood) client.request = parseTarget(words[1]);
    client.response_start_ms = now_ms_;
    auto answer = understood ? request_handler_(client.request) : WebResponse{"text/plain", "Only GET, please.", 400};
    // Taken before the cut, so that Content-Length promises the whole body. Of 100 bytes the
    // client gets 50 and then the end of the connection, as in a broken download.
    const auto length = answer.body.size();
    if (answer.is_truncated) {
        answer.body.resize(length / 2);
        client.status_after_sending = Download::Status::Truncated;
    }
    return "HTTP/1.1 " + std::to_string(answer.status) + (answer.status == 200 ? " OK" : " Sorry") +
           "\r\nContent-Type: " + answer.type + "\r\nContent-Length: " + std::to_string(length) +
           "\r\nConnection: close\r\n\r\n" + answer.body;
}

}  // namespace practice
