/*
 * Speaks to the server in raw text over one blocking socket, so tests compare exactly what was
 * sent. The constructor connects, startTls() can then put TLS on the same socket, and from then on
 * sendText() and readUntil() go through OpenSSL. Received bytes collect in unread_, so a read can
 * return one part and leave the rest for the next.
 */
#include "raw_client.h"

#include <netdb.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <utility>

RawClient::RawClient(std::uint16_t port, const char* address) {
    addrinfo* found = nullptr;
    addrinfo numeric{};
    numeric.ai_flags = AI_NUMERICHOST;
    numeric.ai_socktype = SOCK_STREAM;
    getaddrinfo(address, std::to_string(port).c_str(), &numeric, &found);
    socket_ = socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    setReadTimeout(10000);
    is_connected_ = connect(socket_, found->ai_addr, found->ai_addrlen) == 0;
    freeaddrinfo(found);
}

RawClient::~RawClient() { close(socket_); }

void RawClient::setReadTimeout(int milliseconds) {
    // For example, 50 becomes 0 seconds and 50000 microseconds.
    const timeval limit{.tv_sec = milliseconds / 1000, .tv_usec = milliseconds % 1000 * 1000};
    setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
}

long RawClient::startTls(const std::string& ca_certificate, const char* host) {
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    SSL_CTX_load_verify_locations(context.get(), ca_certificate.c_str(), nullptr);
    tls_.reset(SSL_new(context.get()));
    SSL_set1_host(tls_.get(), host);
    SSL_set_verify(tls_.get(), SSL_VERIFY_PEER, nullptr);
    SSL_set_fd(tls_.get(), socket_);
    const bool connected = SSL_connect(tls_.get()) == 1;
    const long verification_result = SSL_get_verify_result(tls_.get());
    // A certificate error takes precedence over -1. If the connection breaks before a certificate
    // was checked, the stored result is still X509_V_OK, and -1 keeps that from looking like
    // success.
    return connected || verification_result != X509_V_OK ? verification_result : -1;
}

void RawClient::sendText(std::string_view text) {
    if (tls_) {
        SSL_write(tls_.get(), text.data(), static_cast<int>(text.size()));
    } else {
        // MSG_NOSIGNAL turns a write to a connection that the server has already reset into an
        // error, instead of a SIGPIPE that would end the test process.
        send(socket_, text.data(), text.size(), MSG_NOSIGNAL);
    }
}

void RawClient::sendLogin(std::string_view credential, const std::string& domain) {
    const std::string space = " xmlns=\"urn:ietf:params:xml:ns:xmpp-sasl\"";
    sendText("<stream:stream to=\"" + domain +
             "\" xml:lang=\"*\" version=\"1.0\" oversion=\"2.0\" "
             "xmlns:stream=\"http://etherx.jabber.org/streams\" xmlns=\"jabber:client\">\r\n"
             "<quobiauth" +
             space + "><auth" + space + " mechanism=\"PLAIN\">" + std::string(credential) + "</auth><version" + space +
             ">3.1</version><platform" + space + ">android</platform><resource" + space + ">phone</resource><language" +
             space + ">english</language></quobiauth>");
}

std::string RawClient::readUntil(std::string_view end) {
    std::array<char, 4096> buffer;
    // An empty end would be found at position 0 at once, so it is tested first and the loop runs
    // until a read fails.
    while (end.empty() || unread_.find(end) == unread_.npos) {
        // An orderly close does not set errno, so a leftover EAGAIN would be reported as Timeout.
        errno = 0;
        const auto count =
            tls_ ? SSL_read(tls_.get(), buffer.data(), buffer.size()) : recv(socket_, buffer.data(), buffer.size(), 0);
        if (count <= 0) {
            last_read_result_ = errno == ECONNRESET ? ReadResult::Reset
                                : errno == EAGAIN   ? ReadResult::Timeout
                                                    : ReadResult::Closed;
            return std::exchange(unread_, {});
        }
        unread_.append(buffer.data(), count);
    }
    last_read_result_ = ReadResult::EndFound;
    // If a five-character end is found at position 40, length is 45, and the text after it stays
    // in unread_.
    const auto length = unread_.find(end) + end.size();
    const auto text = unread_.substr(0, length);
    unread_.erase(0, length);
    return text;
}
