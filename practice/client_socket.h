#pragma once

#include <openssl/ssl.h>

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace practice {

// The socket of one client, with a buffer for the output. Uses TLS if the client begins with a TLS handshake. Used only
// on the server's thread. Its functions never block.
class ClientSocket {
public:
    enum class CloseMode { Orderly, Abrupt, Reset };

    // Takes ownership of the descriptor.
    ClientSocket(int descriptor, SSL_CTX& tls_context);
    ~ClientSocket();
    ClientSocket(const ClientSocket&) = delete;

    int descriptor() const { return descriptor_; }
    bool isEncrypted() const { return tls_session_ != nullptr; }
    bool isClosed() const { return descriptor_ < 0; }
    bool hasPendingOutput() const { return !pending_output_.empty() && sendable_byte_count_ > 0; }

    // Returns the data that has arrived, decrypted.
    std::string read();
    void write(std::string_view text);
    // Sends as much of the buffered output as the socket accepts. After the last byte, closes the socket if
    // closeWhenFlushed() or closeAfterBytes() has requested this.
    void flush();

    // The following functions do not clear the output buffer. But text that still waits for the end of the TLS
    // handshake may be lost.
    void closeWhenFlushed(CloseMode mode);
    void closeAfterBytes(std::size_t byte_count);  // With TLS, counts encrypted bytes, including the handshake.
    void stopSending() { has_stopped_sending_ = true; }
    void limitOutput(std::size_t byte_count) { sendable_byte_count_ = byte_count; }

private:
    std::string decrypt(std::string_view encrypted_bytes);
    void encryptPendingText();
    void send(std::string_view bytes);
    void close();

    int descriptor_;
    SSL_CTX& tls_context_;
    std::unique_ptr<SSL, decltype(&SSL_free)> tls_session_{nullptr, SSL_free};
    bool has_received_data_ = false;
    std::string pending_plain_text_;
    std::string pending_output_;
    std::size_t sendable_byte_count_ = SIZE_MAX;
    std::optional<std::size_t> bytes_until_close_;
    std::optional<CloseMode> close_mode_;
    bool has_stopped_sending_ = false;
};

}  // namespace practice
