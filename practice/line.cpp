/*
 * Carries bytes between a non-blocking socket and the server, through OpenSSL memory buffers if
 * the client speaks TLS. Output goes from write() through send(), which applies muting and the
 * byte limit, into a queue that flush() hands to the socket. A requested end is first just
 * recorded, and flush() closes the socket when the queue is empty.
 */
#include "practice/line.h"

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

Line::Line(int socket, SSL_CTX& context) : socket_(socket), context_(context) {}

Line::~Line() { close(); }

std::string Line::read() {
    std::string text;
    std::array<char, 16384> buffer;
    while (!over()) {
        const auto count = recv(socket_, buffer.data(), buffer.size(), 0);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) break;
        // Zero means that the client has closed its side. Text that was read before is still
        // returned.
        if (count <= 0) {
            close();
            break;
        }
        const std::string_view wire(buffer.data(), count);
        if (!std::exchange(first_byte_seen_, true) && wire.front() == tls_handshake) {
            tls_.reset(SSL_new(&context_));
            // The TLS session takes ownership of both buffers and frees them with itself.
            SSL_set_bio(tls_.get(), BIO_new(BIO_s_mem()), BIO_new(BIO_s_mem()));
            SSL_set_accept_state(tls_.get());
        }
        text += tls_ ? decrypt(wire) : wire;
    }
    return text;
}

std::string Line::decrypt(std::string_view wire) {
    // SSL_get_error() also looks at the thread's error queue, so an old entry would falsify its
    // result.
    ERR_clear_error();
    BIO_write(SSL_get_rbio(tls_.get()), wire.data(), static_cast<int>(wire.size()));
    std::string text;
    std::array<char, 16384> buffer;
    int count;
    while ((count = SSL_read(tls_.get(), buffer.data(), buffer.size())) > 0) text.append(buffer.data(), count);
    // Must precede encryptWaiting(), whose OpenSSL calls would change what this reports.
    const int error = SSL_get_error(tls_.get(), count);
    // SSL_read() also advances the handshake, and this sends the bytes it produced.
    encryptWaiting();
    // SSL_ERROR_WANT_READ means that more data must arrive first. All other errors mean that the client has ended the
    // TLS session, or that the handshake has failed.
    if (error != SSL_ERROR_WANT_READ) end(End::Cut);
    return text;
}

void Line::write(std::string_view text) {
    if (!tls_) return send(text);
    waiting_for_handshake_ += text;
    encryptWaiting();
}

void Line::encryptWaiting() {
    if (SSL_is_init_finished(tls_.get()) && !waiting_for_handshake_.empty()) {
        ERR_clear_error();
        SSL_write(tls_.get(), waiting_for_handshake_.data(), static_cast<int>(waiting_for_handshake_.size()));
        waiting_for_handshake_.clear();
    }
    char* wire = nullptr;
    const auto length = BIO_get_mem_data(SSL_get_wbio(tls_.get()), &wire);
    send({wire, static_cast<std::size_t>(length)});
    // send() has copied the bytes. Without the reset, they would go out again next time.
    BIO_reset(SSL_get_wbio(tls_.get()));
}

void Line::send(std::string_view wire) {
    if (mute_ || end_) return;
    if (bytes_left_) {
        // With 10 bytes left, for example, 25 bytes are shortened to 10, the limit drops to 0 and
        // the line is cut.
        wire = wire.substr(0, *bytes_left_);
        *bytes_left_ -= wire.size();
    }
    outgoing_ += wire;
    if (bytes_left_ == 0) end_ = End::Cut;
}

void Line::end(End end) {
    if (end_ || (mute_ && end == End::Polite)) return;
    if (end == End::Polite && tls_) {
        // The TLS goodbye must be queued before end_ is set, because send() drops everything
        // afterwards.
        SSL_shutdown(tls_.get());
        encryptWaiting();
    }
    end_ = end;
}

void Line::cutAfter(std::size_t bytes) {
    bytes_left_ = bytes;
    if (bytes == 0) end(End::Cut);
}

void Line::flush() {
    while (!over() && !outgoing_.empty()) {
        const auto count = ::send(socket_, outgoing_.data(), outgoing_.size(), MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) return;
        if (count < 0) return close();
        outgoing_.erase(0, count);
    }
    if (end_) close();
}

void Line::close() {
    if (over()) return;
    if (end_ == End::Reset) {
        // A linger time of zero makes close() reset the connection instead of ending it in order.
        const linger at_once{.l_onoff = 1, .l_linger = 0};
        setsockopt(socket_, SOL_SOCKET, SO_LINGER, &at_once, sizeof at_once);
    }
    ::close(std::exchange(socket_, -1));
    outgoing_.clear();
}

}  // namespace practice
