#pragma once

#include <openssl/ssl.h>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// The smallest thing that can talk to the practice server: a blocking socket with a time limit, and OpenSSL.
class RawClient {
public:
    explicit RawClient(std::uint16_t port, const char* address = "127.0.0.1");
    ~RawClient();
    RawClient(const RawClient&) = delete;

    bool connected() const { return connected_; }
    // Trusts the given root only. X509_V_OK, or why the server is not who it should be; no handshake at all is -1.
    long startTls(const std::string& root, const char* host = "localhost");

    void say(std::string_view text);
    // As anna, whose password is "secret", unless told otherwise.
    void sayLogin(std::string_view credential = "AGFubmEAc2VjcmV0", const std::string& domain = "quiz.test");

    // Everything up to and with `end`; less when the connection ends or says nothing for ten seconds.
    std::string hear(std::string_view end);
    std::string hearAll() { return hear({}); }

    // How the last hear came to its end.
    enum class Ending { Heard, Closed, Reset, Silence };
    Ending ending() const { return ending_; }
    void setPatience(int milliseconds);

private:
    int socket_;
    bool connected_;
    std::unique_ptr<SSL, decltype(&SSL_free)> tls_{nullptr, SSL_free};
    std::string unread_;
    Ending ending_ = Ending::Heard;
};
