/*
 * Checks HTTP requests against small servers that run inside the test program. A request returns
 * at once, and its callback arrives later as a posted function, so each test keeps running posted
 * functions until the answer it needs is there. Besides plain answers and failures, the tests
 * cover size limits, cancelling, the number of parallel transfers, proxies, certificates and the
 * end of the program. Callbacks write to local variables of the test, which must therefore wait
 * for them or cancel the request before it returns.
 */
#include "engine/device/http.h"

#include "engine/core/main_thread.h"
#include "engine/device/device_log.h"
#include "fresh_data_folder.h"
#include "support/gzip_bomb.h"
#include "support/step_until.h"
#include "support/web_server.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <deque>
#include <thread>

namespace {

using engine::HttpResponse;

// Does the part of a frame that HTTP needs: it runs posted functions on the calling thread.
// Callbacks can therefore change the tests' variables without a lock. The leading :: selects the
// general helper instead of calling this function again.
bool stepUntil(const std::function<bool()>& done) {
    return ::stepUntil(done, [] {
        for (auto& function : engine::takePostedFunctions()) function->run();
    });
}

TEST(Http, ReportsResponsesAndFailedRequestsOnTheMainThread) {
    const WebServer server([](auto& connection) {
        // The answer breaks off inside a header, after a valid status line. The response then has
        // status 200 and still counts as failed, so callers must look at success.
        if (connection.target() == "/cut") return connection.write("HTTP/1.1 200 OK\r\nContent-Le");
        const bool found = connection.target() == "/found?a=%20b";
        found ? connection.respond("hello") : connection.respond("none", "404 Not Found");
    });
    struct Case {
        std::string address;
        bool success;
        int status;
        std::string body;
    };
    const Case cases[] = {
        {server.url("/found?a=%20b"), true, 200, "hello"},
        {server.url("/other"), false, 404, "none"},
        {server.url("/cut"), false, 200, ""},
        {"http://127.0.0.1:1/secret-token", false, 0, ""},
        {"file:///etc/hostname", false, 0, ""},
        {"no address", false, 0, ""},
    };
    // Makes the test's thread the one that isMainThread() accepts inside the callback.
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
    // The refused address contains this text, so a log message about the failure must not quote
    // the full address.
    EXPECT_FALSE(log.contains("secret-token"));
}

TEST(Http, RejectsOversizedResponses) {
    const WebServer server([](auto& connection) {
        if (connection.target() == "/trailer") return connection.respondWithLongTrailer();
        if (connection.target() == "/packed") return connection.write(makeGzipBombResponse(1));
        // 17 << 20 is 17 MiB. The three targets are too large in different places: the plain body,
        // the trailer after the body, and the body once it is unpacked.
        connection.respond(std::string(17 << 20, 'b'));
    });
    for (const char* target : {"/body", "/trailer", "/packed"}) {
        std::optional<bool> success;
        engine::httpGet(server.url(target), [&](const HttpResponse& response) { success = response.success; });
        ASSERT_TRUE(stepUntil([&] { return success.has_value(); }));
        EXPECT_FALSE(*success) << target;
    }
}

TEST(Http, PendingRequestDoesNotDelayOtherRequestsAndCanBeCancelled) {
    // Atomic, because the server's handler changes it outside the test's thread. 1 means that the
    // request has arrived, 2 that its connection is closed.
    std::atomic<int> asked = 0;
    const WebServer silent([&](auto& connection) {
        ++asked;
        connection.waitUntilClientCloses();
        ++asked;  // The client has closed the connection.
    });
    const WebServer quick([](auto& connection) { connection.respond("", "204 No Content"); });
    int answers = 0;
    // Adds 100 where the quick request adds 1, so the sum tells which callback ran.
    const auto request = engine::httpGet(silent.url("/"), [&](const HttpResponse&) { answers += 100; });
    ASSERT_TRUE(stepUntil([&] { return asked == 1; }));
    engine::httpGet(quick.url("/"), [&](const HttpResponse& response) { answers += response.success; });
    ASSERT_TRUE(stepUntil([&] { return answers == 1; }));

    engine::cancelHttpRequest(request);
    ASSERT_TRUE(stepUntil([&] { return asked == 2; }));
    // Runs what may still be posted after the cancellation, so that a late callback would show up
    // in the sum.
    for (auto& function : engine::takePostedFunctions()) function->run();
    EXPECT_EQ(answers, 1);
}

TEST(Http, OpensANewConnectionForEachRequest) {
    const WebServer server([](auto& connection) {
        // The server does not announce the end of the connection, so the client may try to use it for another request.
        connection.write("HTTP/1.1 204 No Content\r\n\r\n");
        // A second request on this connection would never be answered, as the handler only waits
        // for the end. The second round thus succeeds only over a new connection.
        connection.waitUntilClientCloses();
    });
    for (int answers = 0; answers < 2;) {
        const int before = answers;
        engine::httpGet(server.url("/"), [&](const HttpResponse& response) { answers += response.success; });
        // Only a successful answer raises the count, so a failed request also ends the test here.
        ASSERT_TRUE(stepUntil([&] { return answers > before; }));
    }
}

TEST(Http, AddsNoDelayToFastResponses) {
    const WebServer server([](auto& connection) { connection.respond("", "204 No Content"); });
    const auto start = std::chrono::steady_clock::now();
    for (int answers = 0; answers < 10;) {
        const int before = answers;
        engine::httpGet(server.url("/"), [&](const HttpResponse& response) { answers += response.success; });
        ASSERT_TRUE(stepUntil([&] { return answers > before; }));
    }
    // Ten requests run one after another, so a fixed delay of half a second for each would already
    // break the limit.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST(Http, BypassesTheProxyForLocalServers) {
    const WebServer server([](auto& connection) { connection.respond("hello"); });
    // The proxy address points to port 1 of this machine, where no proxy is expected, so a request
    // sent through it would fail.
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    // The local server must be reached directly whether no_proxy is empty, names another host or
    // covers all hosts.
    for (const char* listed : {"", "elsewhere.test", "*"}) {
        setenv("no_proxy", listed, 1);
        std::optional<bool> success;
        engine::httpGet(server.url("/"), [&](const HttpResponse& response) { success = response.success; });
        ASSERT_TRUE(stepUntil([&] { return success.has_value(); }));
        EXPECT_TRUE(*success) << listed;
    }
    // The environment belongs to the whole process, so the settings would otherwise affect later
    // tests.
    for (const char* name : {"http_proxy", "no_proxy"}) unsetenv(name);
}

TEST(Http, RunsAtMost100TransfersAndStartsTheLatestRequestNext) {
    // A deque adds servers without moving the existing ones. Each request gets its own server,
    // which shows whether that request has started.
    std::deque<WebServer> silent;
    std::vector<engine::HttpRequestId> requests;
    for (int i = 0; i < 150; ++i) {
        silent.emplace_back([](auto& connection) { connection.waitUntilClientCloses(); });
        requests.push_back(engine::httpGet(silent.back().url("/")));
    }
    const auto isAsked = [](const WebServer& server) { return !server.requestedTargets().empty(); };
    const auto asked = [&] { return std::ranges::count_if(silent, isAsked); };
    ASSERT_TRUE(stepUntil([&] { return asked() >= 100; }));
    const WebServer server([](auto& connection) { connection.respond("hello"); });
    bool answered = false;
    engine::httpGet(server.url("/"), [&](const HttpResponse&) { answered = true; });
    // Gives a transfer beyond the limit time to reach its server. Without the pause, the two
    // checks below could pass too early.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_EQ(asked(), 100);
    EXPECT_FALSE(isAsked(server));

    // Servers and requests share their indexes, so this finds the request of a server that was
    // asked. Its place must go to the newest request: one of the 50 older waiting ones would
    // occupy it without ever finishing.
    engine::cancelHttpRequest(requests[std::ranges::find_if(silent, isAsked) - silent.begin()]);
    EXPECT_TRUE(stepUntil([&] { return answered; }));
    for (const auto& request : requests) engine::cancelHttpRequest(request);
}

// Takes half a minute, because the HTTP library cannot use a simulated clock.
TEST(Http, RequestFailsWhenTheServerNeverResponds) {
    const WebServer silent([](auto& connection) { connection.waitUntilClientCloses(); });
    std::optional<bool> success;
    engine::httpGet(silent.url("/"), [&](const HttpResponse& response) { success = response.success; });
    ASSERT_TRUE(stepUntil([&] { return success.has_value(); }));
    // An optional equals false only if it holds false, so an empty one would not pass.
    EXPECT_EQ(success, false);
}

TEST(Http, AbortsTransfersWhenTheProgramExits) {
    // The child process starts the test program anew up to this test, instead of continuing a fork
    // in which other threads are missing.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto program = [] {
        std::atomic<bool> asked = false;
        const WebServer silent([&](auto& connection) {
            asked = true;
            connection.waitUntilClientCloses();
        });
        // A callback during the exit would abort the child, which then would not end with code 0.
        engine::httpGet(silent.url("/"), [](const HttpResponse&) { std::abort(); });
        while (!asked) std::this_thread::yield();
        // std::exit does not destroy local variables, so the server stays and keeps the connection
        // open. The client must end the transfer itself.
        std::exit(0);
    };
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EXIT(program(), testing::ExitedWithCode(0), "");
    // 20 s is less than the half minute after which a silent server's request fails, so an exit
    // that waits for that failure is noticed.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

TEST(Http, IdleHttpThreadDoesNotDelayTheExitOfTheProgram) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto program = [] {
        // Static, because a function given to std::atexit cannot capture local variables.
        static std::chrono::steady_clock::time_point end;
        // This handler is registered before the transfers begin, so it runs after they have been shut down.
        std::atexit([] {
            // std::_Exit ends the process at once with code 1. Calling std::exit again from an
            // exit handler would be undefined.
            if (std::chrono::steady_clock::now() - end > std::chrono::milliseconds(900)) std::_Exit(1);
        });
        const WebServer server([](auto& connection) { connection.respond("", "204 No Content"); });
        bool answered = false;
        engine::httpGet(server.url("/"), [&](const HttpResponse&) { answered = true; });
        stepUntil([&] { return answered; });
        // Measured after the answer, so only the shutdown of a thread without work counts towards
        // the 900 ms.
        end = std::chrono::steady_clock::now();
        std::exit(0);
    };
    EXPECT_EXIT(program(), testing::ExitedWithCode(0), "");
}

TEST(Http, SendsNoRequestToAServerWithAnInvalidCertificate) {
    const FreshDataFolder folder;
    const WebServer server([](auto& connection) { connection.respond("secret"); }, folder.path() + "/root.pem");
    std::optional<HttpResponse> got;
    engine::httpGet(server.url("/"), [&](const HttpResponse& response) { got = response; });
    ASSERT_TRUE(stepUntil([&] { return got.has_value(); }));
    // The connection must fail during the TLS handshake, before the client reveals the requested
    // path. Status 0 below shows that no response was read.
    EXPECT_TRUE(server.requestedTargets().empty());
    EXPECT_FALSE(got->success);
    EXPECT_EQ(got->status, 0);
}

}  // namespace
