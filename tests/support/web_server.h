#pragma once

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// An HTTP server on this machine whose responses are written by the test. It handles one connection at a time.
class WebServer {
public:
    class Connection {
    public:
        std::string target() const {  // "/path?query"
            const auto start = request_.find(' ') + 1;
            return request_.substr(start, request_.find(' ', start) - start);
        }
        std::string body() const { return request_.substr(request_.find("\r\n\r\n") + 4); }

        void write(const std::string& bytes) {
            if (tls_) {
                SSL_write(tls_.get(), bytes.data(), static_cast<int>(bytes.size()));
            } else {
                send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            }
        }
        // Sends an empty body, followed by two megabytes of trailing headers.
        void respondWithLongTrailer() {
            std::string bytes = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n";
            for (int i = 0; i < 2048; ++i) bytes += "More: " + std::string(1024, 'm') + "\r\n";
            write(bytes + "\r\n");
        }
        void respond(const std::string& body, const std::string& status = "200 OK", const std::string& header = "") {
            sendHeaders(body.size(), status, header);
            write(body);
        }
        void sendHeaders(std::size_t length, const std::string& status = "200 OK", const std::string& header = "") {
            write("HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Type: " + contentType() + "\r\n" + header +
                  "Content-Length: " + std::to_string(length) + "\r\n\r\n");
        }
        // Makes the client get a connection error instead of a normal end when the server closes the connection.
        void resetOnClose() {
            const linger atOnce{1, 0};
            setsockopt(socket_, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
        }
        void waitUntilClientCloses() {
            while (!read().empty()) {
            }
        }

    private:
        friend WebServer;
        struct SslDeleter {
            void operator()(SSL* tls) const { SSL_free(tls); }
        };

        // Returns the content type for the extension of the path, and HTML if there is none.
        std::string contentType() const {
            const std::string path = target().substr(0, target().find('?'));
            if (path.ends_with(".css")) return "text/css";
            if (path.ends_with(".png")) return "image/png";
            if (path.ends_with(".jpg")) return "image/jpeg";
            return "text/html; charset=utf-8";
        }
        std::string read() {
            char bytes[4096];
            const auto count = tls_ ? SSL_read(tls_.get(), bytes, sizeof bytes) : recv(socket_, bytes, sizeof bytes, 0);
            return {bytes, static_cast<std::size_t>(count > 0 ? count : 0)};
        }
        bool readRequest() {
            while (request_.find("\r\n\r\n") == std::string::npos || body().size() < expectedBodyLength()) {
                const std::string more = read();
                if (more.empty()) return false;
                request_ += more;
            }
            return true;
        }
        std::size_t expectedBodyLength() const {
            const auto header = request_.find("Content-Length: ");
            return header == std::string::npos ? 0 : std::stoul(request_.substr(header + 16));
        }

        int socket_ = -1;
        std::unique_ptr<SSL, SslDeleter> tls_;
        std::string request_;
    };

    // If a path is given, the server uses TLS and writes its certificate to that file.
    explicit WebServer(std::function<void(Connection&)> handleRequest, const std::string& certificatePath = "")
        : handleRequest_(std::move(handleRequest)), listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        if (!certificatePath.empty()) makeCertificate(certificatePath);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener_, 8);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
        thread_ = std::thread([this] { run(); });
    }

    ~WebServer() {
        shutdown(listener_, SHUT_RDWR);
        {
            const std::lock_guard lock(mutex_);
            if (openSocket_ >= 0) shutdown(openSocket_, SHUT_RDWR);
        }
        thread_.join();
        close(listener_);
    }

    std::string url(const std::string& target) const {
        return (context_ ? "https" : "http") + ("://127.0.0.1:" + std::to_string(port_)) + target;
    }

    // Returns the targets of all requests so far.
    std::vector<std::string> requestedTargets() const {
        const std::lock_guard lock(mutex_);
        return requestedTargets_;
    }

private:
    struct Deleter {
        void operator()(SSL_CTX* context) const { SSL_CTX_free(context); }
        void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
        void operator()(X509* certificate) const { X509_free(certificate); }
        void operator()(std::FILE* file) const { std::fclose(file); }
    };

    void run() {
        sigset_t blockedSignals;  // OpenSSL may write to a closed connection, which raises SIGPIPE.
        sigemptyset(&blockedSignals);
        sigaddset(&blockedSignals, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &blockedSignals, nullptr);
        for (int client; (client = accept(listener_, nullptr, nullptr)) >= 0;) {
            setOpenSocket(client);
            {
                Connection connection;
                connection.socket_ = client;
                if (context_) {
                    connection.tls_.reset(SSL_new(context_.get()));
                    SSL_set_fd(connection.tls_.get(), client);
                }
                if ((!context_ || SSL_accept(connection.tls_.get()) == 1) && waitForRequest(client) &&
                    connection.readRequest()) {
                    {
                        const std::lock_guard lock(mutex_);
                        requestedTargets_.push_back(connection.target());
                    }
                    handleRequest_(connection);
                }
            }
            setOpenSocket(-1);
            close(client);
        }
    }

    // Returns false if the client has sent nothing for a second while another connection waits. Browsers open
    // connections in advance and may never use them.
    bool waitForRequest(int client) const {
        pollfd request{client, POLLIN, 0};
        pollfd nextConnection{listener_, POLLIN, 0};
        while (poll(&request, 1, 1000) == 0) {
            if (poll(&nextConnection, 1, 0) > 0) return false;
        }
        return true;
    }

    void setOpenSocket(int client) {
        const std::lock_guard lock(mutex_);
        openSocket_ = client;
    }

    // Selects HTTP/2 if the client offers it, as real servers do. This server does not support HTTP/2, so such a client
    // gets no valid response.
    static int preferHttp2(SSL*, const unsigned char** chosen, unsigned char* length, const unsigned char* offered,
                           unsigned bytes, void*) {
        constexpr unsigned char kHttp2[] = {2, 'h', '2'};
        const int result =
            SSL_select_next_proto(const_cast<unsigned char**>(chosen), length, kHttp2, sizeof kHttp2, offered, bytes);
        return result == OPENSSL_NPN_NEGOTIATED ? SSL_TLSEXT_ERR_OK : SSL_TLSEXT_ERR_NOACK;
    }

    // Creates a self-signed certificate for 127.0.0.1.
    void makeCertificate(const std::string& path) {
        const std::unique_ptr<EVP_PKEY, Deleter> key(EVP_EC_gen("P-256"));
        const std::unique_ptr<X509, Deleter> certificate(X509_new());
        X509_set_version(certificate.get(), X509_VERSION_3);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        const auto* text = reinterpret_cast<const unsigned char*>("test server");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        X509_EXTENSION* host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
        X509_add_ext(certificate.get(), host, -1);
        X509_EXTENSION_free(host);
        X509_sign(certificate.get(), key.get(), EVP_sha256());

        context_.reset(SSL_CTX_new(TLS_server_method()));
        SSL_CTX_set_alpn_select_cb(context_.get(), &preferHttp2, nullptr);
        SSL_CTX_use_certificate(context_.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context_.get(), key.get());
        const std::unique_ptr<std::FILE, Deleter> file(std::fopen(path.c_str(), "w"));
        PEM_write_X509(file.get(), certificate.get());
    }

    const std::function<void(Connection&)> handleRequest_;
    const int listener_;
    int port_ = 0;
    std::unique_ptr<SSL_CTX, Deleter> context_;
    mutable std::mutex mutex_;
    int openSocket_ = -1;
    std::vector<std::string> requestedTargets_;
    std::thread thread_;
};
