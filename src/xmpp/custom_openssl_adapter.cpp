/*
 * Runs the client side of TLS over a non-blocking socket, which OpenSSL reaches through a custom
 * BIO. StartSSL() begins the handshake at once or leaves that to the connect event. Read and write
 * events then continue it until the certificate is accepted and the connect event is passed on.
 * After that, Send() and Recv() go through OpenSSL. Throughout, `state_` decides whether data
 * passes unchanged, has to wait, is encrypted or is refused.
 */
#include "xmpp/custom_openssl_adapter.h"

#include <openssl/bio.h>
#include <openssl/err.h>
#include <openssl/x509v3.h>

#include <cerrno>

#include "platform/log.h"
#include "xmpp/ssl_context.h"

namespace talk_base {

namespace {

// Translates a socket result into the form that OpenSSL expects. With -1 and a retry flag,
// SSL_get_error() reports that the operation has to wait. With -1 and no flag, it reports a
// failure. For example, EWOULDBLOCK sets the flag, but ECONNRESET does not.
int ToBioResult(BIO* bio, int result, void (*set_retry)(BIO*)) {
    // A flag left from the previous call would make a real error look temporary.
    BIO_clear_retry_flags(bio);
    if (result > 0) return result;
    const int error = static_cast<AsyncSocket*>(BIO_get_data(bio))->GetError();
    // The end of the stream is not reported as an error here, because the socket's close event follows.
    if (result == 0 || error == EWOULDBLOCK || error == EINPROGRESS) set_retry(bio);
    return -1;
}

int WriteToSocket(BIO* bio, const char* data, int length) {
    const int sent = static_cast<AsyncSocket*>(BIO_get_data(bio))->Send(data, static_cast<std::size_t>(length));
    return ToBioResult(bio, sent, [](BIO* b) { BIO_set_retry_write(b); });
}

int ReadFromSocket(BIO* bio, char* buffer, int length) {
    const int received = static_cast<AsyncSocket*>(BIO_get_data(bio))->Recv(buffer, static_cast<std::size_t>(length));
    return ToBioResult(bio, received, [](BIO* b) { BIO_set_retry_read(b); });
}

long ControlSocket(BIO* bio, int request, long, void*) {
    // OpenSSL flushes during the handshake and takes 0 as a failure. Nothing is buffered here, so
    // the answer is success.
    if (request == BIO_CTRL_FLUSH) return 1;
    const auto* socket = static_cast<AsyncSocket*>(BIO_get_data(bio));
    return request == BIO_CTRL_EOF && socket->GetState() == AsyncSocket::State::Closed;
}

// Creates a BIO through which OpenSSL reads from the socket and writes to it. The BIO does not own or close the socket.
BIO* CreateSocketBio(AsyncSocket* socket) {
    // Created once and never freed, because each BIO refers to its method table.
    static BIO_METHOD* const method = [] {
        BIO_METHOD* made = BIO_meth_new(BIO_TYPE_SOURCE_SINK | 19, "socket");
        BIO_meth_set_write(made, WriteToSocket);
        BIO_meth_set_read(made, ReadFromSocket);
        BIO_meth_set_ctrl(made, ControlSocket);
        return made;
    }();
    BIO* const bio = BIO_new(method);
    if (!bio) return nullptr;
    BIO_set_data(bio, socket);
    BIO_set_shutdown(bio, 0);
    // OpenSSL refuses to read from or write to a BIO that is not marked as initialised.
    BIO_set_init(bio, 1);
    return bio;
}

bool IsNumeric(const std::string& host) { return !IPAddress::FromString(host).empty(); }

bool VerifyPeerCertMatchesHost(X509* certificate, const std::string& host) {
    // Certificates list IP addresses separately from host names, so each kind needs its own check.
    // Both functions return negative values for internal errors, which is why the result is
    // compared with 1.
    if (IsNumeric(host)) return X509_check_ip_asc(certificate, host.c_str(), 0) == 1;
    return X509_check_host(certificate, host.data(), host.size(), 0, nullptr) == 1;
}

}  // namespace

std::unique_ptr<SSLAdapter> SSLAdapter::Create(std::unique_ptr<AsyncSocket> socket) {
    return std::make_unique<CustomOpenSSLAdapter>(std::move(socket));
}

bool InitializeSSL() { return OPENSSL_init_ssl(0, nullptr) == 1; }

int CustomOpenSSLAdapter::StartSSL(const std::string& host, bool restartable) {
    // TLS can be started once. Another call needs a Close() that returns to SSL_NONE, which does
    // not happen if `restartable` was true.
    if (state_ != SSL_NONE) return -1;
    expected_host_ = host;
    restarts_tls_on_reconnect_ = restartable;
    if (socket()->GetState() != State::Connected) {
        state_ = SSL_WAIT;
        return 0;
    }
    // Here 0 means only that the handshake has not failed. The connect event reports its end.
    return BeginSSL() ? 0 : -1;
}

int CustomOpenSSLAdapter::Send(const void* data, std::size_t length) {
    if (state_ == SSL_NONE) return SSLAdapter::Send(data, length);
    if (state_ == SSL_ERROR) return -1;
    // The handshake is pending, so the caller gets the same answer as from a full socket and tries
    // again after a later event.
    if (state_ != SSL_CONNECTED) return SetWouldBlockErrorAndFail();
    if (length == 0) return 0;
    // SSL_get_error() also looks at the error queue of the thread. An old entry there could turn a
    // simple wait into a fatal error.
    ERR_clear_error();
    std::size_t sent = 0;
    const bool done = SSL_write_ex(ssl_.get(), data, length, &sent) == 1;
    return ToSendOrRecvResult(done, sent, SSL_ERROR_WANT_READ, write_waits_until_readable_);
}

int CustomOpenSSLAdapter::Recv(void* buffer, std::size_t length) {
    if (state_ == SSL_NONE) return SSLAdapter::Recv(buffer, length);
    if (state_ == SSL_ERROR) return -1;
    if (state_ != SSL_CONNECTED) return SetWouldBlockErrorAndFail();
    if (length == 0) return 0;
    ERR_clear_error();
    std::size_t received = 0;
    const bool done = SSL_read_ex(ssl_.get(), buffer, length, &received) == 1;
    return ToSendOrRecvResult(done, received, SSL_ERROR_WANT_WRITE, read_waits_until_writable_);
}

int CustomOpenSSLAdapter::Close() {
    ssl_.reset();
    read_waits_until_writable_ = write_waits_until_readable_ = false;
    // Also leaves SSL_ERROR. In SSL_WAIT, the next connect event starts TLS again with the same
    // host; in SSL_NONE, the socket sends plain data again.
    state_ = restarts_tls_on_reconnect_ ? SSL_WAIT : SSL_NONE;
    return SSLAdapter::Close();
}

AsyncSocket::State CustomOpenSSLAdapter::GetState() const {
    const State state = SSLAdapter::GetState();
    const bool is_handshaking = state_ == SSL_WAIT || state_ == SSL_CONNECTING;
    // The socket below is connected already, but callers must not take the connection as ready
    // before the handshake ends.
    return state == State::Connected && is_handshaking ? State::Connecting : state;
}

void CustomOpenSSLAdapter::OnConnectEvent(AsyncSocket*) {
    if (state_ != SSL_WAIT) return SignalConnectEvent(this);
    if (!BeginSSL()) SignalCloseEvent(this, -1);
}

// If a write event is due too, emits it before the read event, because the handler of the read event may delete this
// socket.
void CustomOpenSSLAdapter::OnReadEvent(AsyncSocket*) {
    if (state_ == SSL_CONNECTING) {
        if (!ContinueSSL()) SignalCloseEvent(this, -1);
    } else if (state_ == SSL_NONE || state_ == SSL_CONNECTED) {
        // An earlier Send() could not continue before data arrived. Now it can, so its caller
        // needs a write event, although the socket has reported only a read event.
        if (write_waits_until_readable_) SignalWriteEvent(this);
        SignalReadEvent(this);
    }
}

void CustomOpenSSLAdapter::OnWriteEvent(AsyncSocket*) {
    if (state_ == SSL_CONNECTING) {
        if (!ContinueSSL()) SignalCloseEvent(this, -1);
    } else if (state_ == SSL_NONE || state_ == SSL_CONNECTED) {
        // Copied first, because the handler of the write event may call Recv() or Close(), which
        // change the flag.
        const bool read_too = read_waits_until_writable_;
        SignalWriteEvent(this);
        if (read_too) SignalReadEvent(this);
    }
}

bool CustomOpenSSLAdapter::BeginSSL() {
    state_ = SSL_CONNECTING;
    const SslContext context = CreateContext();
    // SSL_new() takes its own reference to the context, so the local one may end with this
    // function.
    ssl_.reset(context ? SSL_new(context.get()) : nullptr);
    BIO* const bio = ssl_ ? CreateSocketBio(socket()) : nullptr;
    if (!bio) return SetSSLErrorAndFail();
    // From here on, the SSL object owns the BIO and frees it. The same BIO serves both directions
    // and needs only one reference.
    SSL_set_bio(ssl_.get(), bio, bio);
    // With partial writes, Send() may accept less than it was given. Of 40000 bytes, it can report
    // one full record of 16384, and the caller sends the other 23616 later. The second mode allows
    // the caller to repeat a write from a buffer at another address.
    SSL_set_mode(ssl_.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    // The server name extension allows host names only, not IP addresses.
    if (!expected_host_.empty() && !IsNumeric(expected_host_))
        SSL_set_tlsext_host_name(ssl_.get(), expected_host_.c_str());
    return ContinueSSL();
}

bool CustomOpenSSLAdapter::ContinueSSL() {
    ERR_clear_error();
    const int result = SSL_connect(ssl_.get());
    if (result != 1) {
        const int error = SSL_get_error(ssl_.get(), result);
        // A handshake that waits for the socket counts as not failed, so this returns true and the
        // state stays SSL_CONNECTING.
        return error == SSL_ERROR_WANT_READ || error == SSL_ERROR_WANT_WRITE || SetSSLErrorAndFail();
    }
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "SLT", "SSL Version %s %s", SSL_get_version(ssl_.get()),
                                        SSL_get_cipher_name(ssl_.get()));
    if (!SSLPostConnectionCheck()) return SetSSLErrorAndFail();
    // Set before the event, because its handler may call Send() at once.
    state_ = SSL_CONNECTED;
    SignalConnectEvent(this);
    return true;
}

bool CustomOpenSSLAdapter::SetSSLErrorAndFail() {
    ssl_.reset();
    state_ = SSL_ERROR;
    // Differs from EWOULDBLOCK, so callers do not mistake the failure for a wait.
    SetError(-1);
    return false;
}

bool CustomOpenSSLAdapter::SSLPostConnectionCheck() const {
    const char* const error = FindCertificateError();
    if (error)
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "TLS", "Refused the certificate of %s: %s",
                                            expected_host_.c_str(), error);
    return !error;
}

const char* CustomOpenSSLAdapter::FindCertificateError() const {
    X509* const certificate = SSL_get0_peer_certificate(ssl_.get());
    // Has to come before the check of the chain, because OpenSSL reports X509_V_OK if the server
    // sent no certificate.
    if (!certificate) return "there is none";
    const long chain = SSL_get_verify_result(ssl_.get());
    if (chain != X509_V_OK) return X509_verify_cert_error_string(chain);
    // Without a host, a valid chain proves only that the certificate belongs to someone, so the
    // connection is refused.
    if (expected_host_.empty()) return "no host to compare it with";
    return VerifyPeerCertMatchesHost(certificate, expected_host_) ? nullptr : "it is for another host";
}

int CustomOpenSSLAdapter::ToSendOrRecvResult(bool has_succeeded, std::size_t byte_count, int other_direction_error,
                                             bool& waits_for_other_direction) {
    const int error = has_succeeded ? SSL_ERROR_NONE : SSL_get_error(ssl_.get(), 0);
    // Set anew by each call. If Send() fails with SSL_ERROR_WANT_READ, its flag becomes true; the
    // next success or SSL_ERROR_WANT_WRITE clears it.
    waits_for_other_direction = error == other_direction_error;
    if (has_succeeded) return static_cast<int>(byte_count);
    // The regular end of the TLS connection is not reported as an error, because the socket's close event follows.
    if (error == SSL_ERROR_WANT_READ || error == SSL_ERROR_WANT_WRITE || error == SSL_ERROR_ZERO_RETURN) {
        return SetWouldBlockErrorAndFail();
    }
    SetSSLErrorAndFail();
    return -1;
}

int CustomOpenSSLAdapter::SetWouldBlockErrorAndFail() {
    SetError(EWOULDBLOCK);
    return -1;
}

}  // namespace talk_base
