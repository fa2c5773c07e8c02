/*
 * Moves bytes between one client's socket and the server, with OpenSSL working on memory buffers
 * in between. read() takes what has arrived and passes it through decrypt() if there is a TLS
 * session. write() leads to send(), through encryptPendingText() with TLS, and send() only appends
 * to a buffer. The buffered output leaves when flush() runs.
 */
#include "practice/client_socket.h"

#include <openssl/err.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <utility>

namespace practice {
namespace {

constexpr char tls_handshake = 0x16;

}  // namespace

ClientSocket::ClientSocket(int descriptor, SSL_CTX& tls_context) : descriptor_(descriptor), tls_context_(tls_context) {}

ClientSocket::~ClientSocket() { close(); }

std::string ClientSocket::read() {
    std::string text;
    std::array<char, 16384> buffer;
    while (!isClosed()) {
        const auto count = recv(descriptor_, buffer.data(), buffer.size(), 0);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) break;
        if (count <= 0) {
            close();
            break;
        }
        const std::string_view wire(buffer.data(), count);
        // Only the first byte of the connection decides between TLS and plain text. Later data is
        // not examined again.
        if (!std::exchange(has_received_data_, true) && wire.front() == tls_handshake) {
            tls_session_.reset(SSL_new(&tls_context_));
            SSL_set_bio(tls_session_.get(), BIO_new(BIO_s_mem()), BIO_new(BIO_s_mem()));
            SSL_set_accept_state(tls_session_.get());
        }
        text += tls_session_ ? decrypt(wire) : wire;
    }
    return text;
}

std::string ClientSocket::decrypt(std::string_view encrypted_bytes) {
    ERR_clear_error();
    BIO_write(SSL_get_rbio(tls_session_.get()), encrypted_bytes.data(), static_cast<int>(encrypted_bytes.size()));
    std::string text;
    std::array<char, 16384> buffer;
    int count;
    while ((count = SSL_read(tls_session_.get(), buffer.data(), buffer.size())) > 0) text.append(buffer.data(), count);
    // Must come before encryptPendingText(), which clears the OpenSSL error queue and makes
    // further calls on the session.
    const int error = SSL_get_error(tls_session_.get(), count);
    encryptPendingText();
    // SSL_ERROR_WANT_READ means that more data must arrive first. Any other error ends the connection.
    if (error != SSL_ERROR_WANT_READ) closeWhenFlushed(CloseMode::Abrupt);
    return text;
}

void ClientSocket::write(std::string_view text) {
    if (!tls_session_) return send(text);
    pending_plain_text_ += text;
    encryptPendingText();
}

// Also called when no text is waiting, because the handshake itself produces bytes for the client.
// Text stays in pending_plain_text_ until the handshake is finished.
void ClientSocket::encryptPendingText() {
    if (SSL_is_init_finished(tls_session_.get()) && !pending_plain_text_.empty()) {
        ERR_clear_error();
        SSL_write(tls_session_.get(), pending_plain_text_.data(), static_cast<int>(pending_plain_text_.size()));
        pending_plain_text_.clear();
    }
    char* wire = nullptr;
    const auto length = BIO_get_mem_data(SSL_get_wbio(tls_session_.get()), &wire);
    send({wire, static_cast<std::size_t>(length)});
    BIO_reset(SSL_get_wbio(tls_session_.get()));
}

void ClientSocket::send(std::string_view bytes) {
    if (has_stopped_sending_ || close_mode_) return;
    // With 5 bytes left and 8 bytes to send, keeps the first 5, and the count drops to 0. The
    // check below then requests the close. Without a limit, the empty optional is not equal to 0.
    if (bytes_until_close_) {
        bytes = bytes.substr(0, *bytes_until_close_);
        *bytes_until_close_ -= bytes.size();
    }
    pending_output_ += bytes;
    if (bytes_until_close_ == 0) close_mode_ = CloseMode::Abrupt;
}

void ClientSocket::closeWhenFlushed(CloseMode mode) {
    if (close_mode_ || (has_stopped_sending_ && mode == CloseMode::Orderly)) return;
    if (mode == CloseMode::Orderly && tls_session_) {
        // Produces the TLS closing message. It must be buffered before close_mode_ is set, because
        // send() discards everything after that.
        SSL_shutdown(tls_session_.get());
        encryptPendingText();
    }
    close_mode_ = mode;
}

void ClientSocket::closeAfterBytes(std::size_t byte_count) {
    bytes_until_close_ = byte_count;
    // With 0 bytes left, the close cannot wait for the next call of send().
    if (byte_count == 0) closeWhenFlushed(CloseMode::Abrupt);
}

void ClientSocket::flush() {
    while (!isClosed() && hasPendingOutput()) {
        const auto length = std::min(pending_output_.size(), sendable_byte_count_);
        const auto count = ::send(descriptor_, pending_output_.data(), length, MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) return;
        if (count < 0) return close();
        pending_output_.erase(0, count);
        sendable_byte_count_ -= count;
    }
    // If limitOutput() holds back a part of the output, the socket stays open until the rest has
    // been sent.
    if (close_mode_ && pending_output_.empty()) close();
}

void ClientSocket::close() {
    if (isClosed()) return;
    if (close_mode_ == CloseMode::Reset) {
        // A linger time of zero makes close() reset the TCP connection instead of ending it
        // normally.
        const linger at_once{.l_onoff = 1, .l_linger = 0};
        setsockopt(descriptor_, SOL_SOCKET, SO_LINGER, &at_once, sizeof at_once);
    }
    ::close(std::exchange(descriptor_, -1));
    pending_output_.clear();
}

}  // namespace practice
