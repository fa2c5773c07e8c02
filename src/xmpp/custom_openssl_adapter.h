#pragma once

#include <openssl/ssl.h>

#include <memory>
#include <string>

#include "xmpp/ssl_adapter.h"

namespace talk_base {

// Adds TLS to a socket with OpenSSL. After StartSSL(), the connect event is emitted only when the server has proven
// with its certificate that it is the requested host. After a TLS error, nothing is sent or received until Close(), so
// that no data is sent without encryption by mistake.
class CustomOpenSSLAdapter final : public SSLAdapter {
public:
    explicit CustomOpenSSLAdapter(std::unique_ptr<AsyncSocket> socket) : SSLAdapter(std::move(socket)) {}

    int StartSSL(const std::string& host, bool restartable) override;
    int Send(const void* data, std::size_t length) override;
    int Recv(void* buffer, std::size_t length) override;
    int Close() override;
    State GetState() const override;

protected:
    void OnConnectEvent(AsyncSocket* socket) override;
    void OnReadEvent(AsyncSocket* socket) override;
    void OnWriteEvent(AsyncSocket* socket) override;

private:
    enum SSLState { SSL_NONE, SSL_WAIT, SSL_CONNECTING, SSL_CONNECTED, SSL_ERROR };

    // These functions return false if TLS has failed. The state is then SSL_ERROR.
    bool BeginSSL();
    bool ContinueSSL();
    bool SetSSLErrorAndFail();

    bool SSLPostConnectionCheck() const;
    const char* FindCertificateError() const;  // Returns null if the certificate is valid.
    int ToSendOrRecvResult(bool has_succeeded, std::size_t byte_count, int other_direction_error,
                           bool& waits_for_other_direction);
    int SetWouldBlockErrorAndFail();

    SSLState state_ = SSL_NONE;
    std::string expected_host_;
    bool restarts_tls_on_reconnect_ = false;
    bool read_waits_until_writable_ = false;
    bool write_waits_until_readable_ = false;
    std::unique_ptr<SSL, decltype(&SSL_free)> ssl_{nullptr, SSL_free};
};

}  // namespace talk_base
