#pragma once

#include <openssl/ssl.h>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// A minimal client for the practice server. Uses a blocking socket with a time limit, and OpenSSL.
class RawClient {
public:
    explicit RawClient(std::uint16_t port, const char* address = "127.0.0.1");
    ~RawClient();
    RawClient(const RawClient&) = delete;

    bool isConnected() const { return is_connected_; }
    // Begins TLS and trusts only the given CA certificate. Returns X509_V_OK, the reason why the server's certificate
    // is invalid, or -1 if the handshake failed for another reason.
    long startTls(const std::string& ca_certificate, const char* host = "localhost");

    void sendText(std::string_view text);
    // Sends the login of the user "anna" with the password "secret", unless other credentials are given.
    void sendLogin(std::string_view credential = "AGFubmEAc2VjcmV0", const std::string& domain = "quiz.test");

    // Reads until `end` arrives, and returns the text up to and including `end`. Returns all unread text if the
    // connection ends before that, or if the server sends nothing for ten seconds.
    std::string readUntil(std::string_view end);
    std::string readToEnd() { return readUntil({}); }

    // The reason why the last readUntil() returned.
    enum class ReadResult { EndFound, Closed, Reset, Timeout };
    ReadResult lastReadResult() const { return last_read_result_; }
    void setReadTimeout(int milliseconds);

private:
    int socket_;
    bool is_connected_;
    std::unique_ptr<SSL, decltype(&SSL_free)> tls_{nullptr, SSL_free};
    std::string unread_;
    ReadResult last_read_result_ = ReadResult::EndFound;
};
