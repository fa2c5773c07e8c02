#include "engine/http.h"

#include "engine/device_log.h"
#include "engine/main_thread.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace {

using engine::HttpResponse;

// Answers one connection after the other with what `serve` does to its socket.
class LocalServer {
public:
    explicit LocalServer(std::function<void(int)> serve) : listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener_, 8);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
        thread_ = std::thread([this, serve = std::move(serve)] {
            for (int client; (client = accept(listener_, nullptr, nullptr)) >= 0; close(client)) serve(client);
        });
        setenv("no_proxy", "127.0.0.1", 1);
    }

    ~LocalServer() {
        shutdown(listener_, SHUT_RDWR);
        thread_.join();
        close(listener_);
    }

    std::string address(const std::string& scheme = "http") const {
        return scheme + "://127.0.0.1:" + std::to_string(port_);
    }

private:
    int listener_;
    int port_ = 0;
    std::thread thread_;
};

std::string requestOn(int client) {
    std::string request;
    char bytes[4096];
    while (!request.ends_with("\r\n\r\n")) {
        const auto count = read(client, bytes, sizeof bytes);
        if (count <= 0) break;
        request.append(bytes, count);
    }
    return request;
}

void reply(int client, const std::string& answer) {
    EXPECT_EQ(write(client, answer.data(), answer.size()), static_cast<ssize_t>(answer.size()));
}

// Steps the main thread until `done`, for 10 s at most.
template <typename Condition>
bool stepUntil(Condition done) {
    for (int i = 0; i < 1000 && !done(); ++i) {
        for (auto& function : engine::takePosted()) function->run();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return done();
}

TEST(Http, AnswersComeToTheMainThreadAlsoForFailures) {
    const LocalServer server([](int client) {
        const auto request = requestOn(client);
        const bool found = request.starts_with("GET /found?a=%20b ");
        reply(client, found ? "HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nhello"
                            : "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\nConnection: close\r\n\r\nnone");
    });
    struct Case {
        std::string address;
        bool success;
        int status;
        std::string body;
    };
    const Case cases[] = {
        {server.address() + "/found?a=%20b", true, 200, "hello"},
        {server.address() + "/other", false, 404, "none"},
        {"http://127.0.0.1:1/secret-token", false, 0, ""},
        {"file:///etc/hostname", false, 0, ""},
        {"no address", false, 0, ""},
    };
    engine::claimMainThread();
    const engine::LogRecorder log;
    for (const auto& expected : cases) {
        std::optional<HttpResponse> got;
        engine::httpGet(expected.address, [&](const HttpResponse& response) {
            EXPECT_TRUE(engine::isMainThread());
            got = response;
        });
        ASSERT_TRUE(stepUntil([&] { return got.has_value(); })) << expected.address;
        EXPECT_EQ(got->success, expected.success) << expected.address;
        EXPECT_EQ(got->status, expected.status) << expected.address;
        EXPECT_EQ(got->body, expected.body) << expected.address;
    }
    EXPECT_FALSE(log.contains("secret-token"));
}

TEST(Http, ACancelledRequestAnswersNobodyAndASilentServerHoldsUpNoOther) {
    std::atomic<int> asked = 0;
    const LocalServer silent([&](int client) {
        requestOn(client);
        ++asked;
        char byte;
        while (read(client, &byte, 1) > 0) {
        }
        ++asked;  // the client has hung up
    });
    const LocalServer quick([](int client) {
        requestOn(client);
        reply(client, "HTTP/1.1 204 No Content\r\nConnection: close\r\n\r\n");
    });
    int answers = 0;
    const auto request = engine::httpGet(silent.address(), [&](const HttpResponse&) { answers += 100; });
    ASSERT_TRUE(stepUntil([&] { return asked == 1; }));
    engine::httpGet(quick.address(), [&](const HttpResponse& response) { answers += response.success; });
    ASSERT_TRUE(stepUntil([&] { return answers == 1; }));

    engine::cancelHttp(request);
    ASSERT_TRUE(stepUntil([&] { return asked == 2; }));
    for (auto& function : engine::takePosted()) function->run();
    EXPECT_EQ(answers, 1);
}

TEST(Http, TheEndOfTheProgramBreaksOffOpenTransfers) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto program = [] {
        std::atomic<bool> asked = false;
        const LocalServer silent([&](int client) {
            requestOn(client);
            asked = true;
            char byte;
            while (read(client, &byte, 1) > 0) {
            }
        });
        engine::httpGet(silent.address(), [](const HttpResponse&) { std::abort(); });
        while (!asked) std::this_thread::yield();
        std::exit(0);
    };
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EXIT(program(), testing::ExitedWithCode(0), "");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

struct Free {
    void operator()(SSL_CTX* context) const { SSL_CTX_free(context); }
    void operator()(SSL* connection) const { SSL_free(connection); }
    void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
    void operator()(X509* certificate) const { X509_free(certificate); }
};

// For 127.0.0.1, signed by nobody but itself.
std::unique_ptr<SSL_CTX, Free> selfSigned() {
    const std::unique_ptr<EVP_PKEY, Free> key(EVP_EC_gen("P-256"));
    const std::unique_ptr<X509, Free> certificate(X509_new());
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    X509_set_issuer_name(certificate.get(), name);
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    std::unique_ptr<SSL_CTX, Free> context(SSL_CTX_new(TLS_server_method()));
    SSL_CTX_use_certificate(context.get(), certificate.get());
    SSL_CTX_use_PrivateKey(context.get(), key.get());
    return context;
}

TEST(Http, AServerWithoutAValidCertificateHearsNothing) {
    const auto context = selfSigned();
    std::atomic<bool> met = false;
    const LocalServer server([&](int client) {
        const std::unique_ptr<SSL, Free> connection(SSL_new(context.get()));
        SSL_set_fd(connection.get(), client);
        char request[100];
        EXPECT_FALSE(SSL_accept(connection.get()) == 1 && SSL_read(connection.get(), request, sizeof request) > 0);
        met = true;
    });
    std::optional<HttpResponse> got;
    engine::httpGet(server.address("https"), [&](const HttpResponse& response) { got = response; });
    ASSERT_TRUE(stepUntil([&] { return got && met; }));
    EXPECT_FALSE(got->success);
    EXPECT_EQ(got->status, 0);
}

}  // namespace
