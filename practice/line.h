#pragma once

#include <openssl/ssl.h>

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace practice {

// One connection as bytes: the socket, TLS if the client begins it, and what is still to be written.
// Lives on the server's thread and never blocks it.
class Line {
public:
    enum class End { Polite, Cut, Reset };

    // Takes over the socket. The context is asked only when the first byte is that of a TLS handshake.
    Line(int socket, SSL_CTX& context);
    ~Line();
    Line(const Line&) = delete;

    int socket() const { return socket_; }
    bool encrypted() const { return tls_ != nullptr; }
    bool over() const { return socket_ < 0; }
    bool hasMoreToWrite() const { return !outgoing_.empty(); }

    // What has come, in the clear.
    std::string read();
    void write(std::string_view text);
    // Writes what the socket takes; afterwards carries out an end that has been asked for.
    void flush();

    // Each of these keeps its place behind what was written before it.
    void end(End end);
    void cutAfter(std::size_t bytes);  // counted on the wire, a handshake's bytes too
    void mute() { mute_ = true; }

private:
    std::string decrypt(std::string_view wire);
    void encryptWaiting();
    void send(std::string_view wire);
    void close();

    int socket_;
    SSL_CTX& context_;
    std::unique_ptr<SSL, decltype(&SSL_free)> tls_{nullptr, SSL_free};
    bool first_byte_seen_ = false;
    std::string waiting_for_handshake_;
    std::string outgoing_;
    std::optional<std::size_t> bytes_left_;
    std::optional<End> end_;
    bool mute_ = false;
};

}  // namespace practice
