#pragma once

#include <openssl/ssl.h>

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace practice {

// The socket of one client, with a buffer for the output. Uses TLS if the client begins with a TLS handshake. Used only
// on the server's thread. Its functions never block.
class Line {
public:
    enum class End { Polite, Cut, Reset };

    // Takes ownership of the descriptor. Uses the TLS context only if the client begins with a TLS handshake.
    Line(int socket, SSL_CTX& context);
    ~Line();
    Line(const Line&) = delete;

    int socket() const { return socket_; }
    bool encrypted() const { return tls_ != nullptr; }
    bool over() const { return socket_ < 0; }
    bool hasMoreToWrite() const { return !outgoing_.empty(); }

    // Returns the data that has arrived, decrypted.
    std::string read();
    void write(std::string_view text);
    // Sends as much of the buffered output as the socket accepts. After the last byte, closes the socket if
    // closeWhenFlushed() or closeAfterBytes() has requested this.
    void flush();

    // None of these three functions discards output that was written earlier.
    void end(End end);
    void cutAfter(std::size_t bytes);  // Counts encrypted bytes, including the handshake.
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
