/*
 * Runs the web manager against local web servers and checks what reaches the callbacks, the
 * servers and the disk. A test sends requests from the main thread and then steps `world_` until
 * the callbacks have filled `answers_`. The servers answer on other threads meanwhile, and two
 * semaphores can hold an answer at a chosen point. Destroying the manager waits for its file work,
 * so tests recreate it before they read the cache index or count files. Manual clocks let expiry
 * and timeouts happen without real waiting. The last two tests cover a plain form upload and the
 * joining of files.
 */
#include "platform/web/web_manager.h"

#include <gtest/gtest.h>
#include <sys/time.h>

#include <algorithm>
#include <array>
#include <optional>
#include <semaphore>

#include "engine/device/device_clock.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/files/join_splitted_file.h"
#include "platform/web/qb_http_client.h"
#include "support/full_disk.h"
#include "support/gzip_bomb.h"
#include "support/processor_time.h"
#include "support/web_server.h"
#include "talk/clock.h"
#include "world.h"

namespace {

using quobi::MEDIUM;
using quobi::QbResponse;

// The time in Unix seconds at which the test clocks start. The expiry times in the cache index are
// this value plus the `ttl` of a request, for example 1700000100 for a `ttl` of 100.
constexpr double kStart = 1'700'000'000;
// How long the server waits until the test releases `gate_`. This time expires only when a test has failed.
constexpr std::chrono::seconds kGateTimeout(60);

// The order of the members matters, because they are destroyed in reverse: the server goes before
// the semaphores that its handler waits for, and `world_`, whose folder and main thread the others
// use, goes last.
class WebManagerTest : public testing::Test {
protected:
    // Requests are rejected while the device is offline, and the device helper is shared by all
    // tests, so each test first reports a network.
    WebManagerTest() { quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(true); }
    // The manager goes before the client that it uses. The final step lets tasks that still wait
    // for the main thread run while the members of the fixture exist.
    ~WebManagerTest() override {
        web_.reset();
        quobi::QbHttpClient::destroyInstance();
        world_.step();
    }

    // Answers a request of the test. The answer depends on the path.
    void serve(WebServer::Connection& connection) {
        const std::string target = connection.target();
        if (target.starts_with("/hops/")) {
            // The number in the path counts down: "/hops/2" redirects to "/hops/1", then to
            // "/hops/0", which answers. "/hops/10" therefore takes ten redirects.
            const int left = std::stoi(target.substr(6));
            if (left == 0) return connection.respond("arrived");
            return connection.respond("", "302 Found", "Location: /hops/" + std::to_string(left - 1) + "\r\n");
        }
        if (target == "/to-file") return connection.respond("", "302 Found", "Location: file:///etc/hostname\r\n");
        if (target == "/missing") return connection.respond("no such page", "404 Not Found");
        if (target == "/cut") {
            // Announces 100 bytes but sends 18, so the client can tell that the body is
            // incomplete.
            connection.sendHeaders(100);
            return connection.write("only the beginning");
        }
        if (target.starts_with("/status/")) return connection.respond("", target.substr(8) + " Whatever");
        // The blank line that ends the headers is missing, although the status line already says
        // 200.
        if (target == "/cut-headers") return connection.write("HTTP/1.1 200 OK\r\nContent-Type: image/png\r\n");
        // The interim response is complete, but the headers of the final one are cut. A client
        // that remembers only that some header block has ended would take this for a success.
        if (target == "/later-cut") return connection.write("HTTP/1.1 100 Continue\r\n\r\nhttp/1.1 200 OK\r\nA: b\r\n");
        if (target == "/to-cut-headers") return connection.respond("", "302 Found", "Location: /cut-headers\r\n");
        if (target.starts_with("/megabytes/")) {  // without a Content-Length header
            connection.write("HTTP/1.1 200 OK\r\n\r\n");
            // Without an announced length, the end of the connection is the end of the body. The
            // limit on the size must therefore be checked while data arrives.
            for (int left = std::stoi(target.substr(11)); left > 0; --left) connection.write(std::string(1 << 20, 'm'));
            return;
        }
        if (target == "/trailer") return connection.respondWithLongTrailer();
        if (target == "/packed") return connection.write(makeGzipBombResponse(1));
        if (target.starts_with("/gzip/")) {  // without a Content-Length header
            // For "/gzip/1/cut" the number ends at the slash, so one megabyte is packed, and half
            // of the packed bytes are sent. With no length announced, only the gzip data itself
            // shows that something is missing.
            const std::string packed = gzipRepeated(std::string(1 << 20, 'm'), std::stoi(target.substr(6)));
            connection.write("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\n\r\n");
            return connection.write(target.ends_with("/cut") ? packed.substr(0, packed.size() / 2) : packed);
        }
        if (target.starts_with("/parts-of/")) {
            const std::string part(std::stoul(target.substr(10)), 'd');
            // "/parts-of/4096" announces 409600 bytes and sends them as 100 parts. Each part needs
            // one release of `gate_`, so the test decides when data arrives, and one part is one
            // percent.
            connection.sendHeaders(100 * part.size());
            for (int left = 100; left > 0 && gate_.try_acquire_for(kGateTimeout); --left) {
                // Checked after the wait, so that a test can clear the flag, release the gate once
                // and thereby end this answer without another part.
                if (!isSendingParts_) return;
                connection.write(part);
            }
            return;
        }
        if (target.starts_with("/gate")) {
            connection.sendHeaders(4);
            connection.write("ab");
            // Signals only after the first half is written, so a test that has seen the signal
            // knows that the transfer is running.
            gateReached_.release();
            if (!gate_.try_acquire_for(kGateTimeout)) return;
            return connection.write("cd");
        }
        connection.respond("body of " + target);
    }

    void recreateWebManager() {
        // Imitates a restart of the game. The old manager must be gone, with its index written,
        // before the new one reads the folder.
        web_.reset();
        web_.emplace();
    }

    // Requests `target`, and appends the result to `answers_` as "LABEL:BODY".
    int requestPage(const std::string& target, const std::string& label, bool immediate = false) {
        return web_->getWebPage(
            {.url = server_.url(target), .tag = label, .immediate = immediate, .callback = makeRecorder()});
    }
    // The returned callback refers to the fixture. It stores the answers in the order of their
    // arrival, and keeps the last response for tests that need more than its body.
    std::function<void(const QbResponse&)> makeRecorder() {
        return [this](const QbResponse& response) {
            answers_.push_back(response.tag + ":" + (response.error ? "error" : std::string(response.body())));
            lastResponse_ = response;
        };
    }
    // Waits until the server has sent half of a body. The server sends the rest after `gate_.release()`.
    void waitAtGate() {
        // Polls instead of blocking, because the main thread has to go on stepping for the request
        // to be sent. A success uses up the signal, so a second call waits for another request.
        ASSERT_TRUE(world_.stepUntil([&] { return gateReached_.try_acquire(); }));
    }
    // Counts all answers since `answers_` was last cleared, not just new ones, and more than
    // `count` also satisfies it.
    bool waitForAnswers(std::size_t count) {
        return world_.stepUntil([&] { return answers_.size() >= count; });
    }
    QbResponse fetchPage(quobi::QbRequest request) {
        request.callback = makeRecorder();
        // Taken before the request is made, so the wait below is right whether the answer comes
        // during the call or in a later step.
        const std::size_t count = answers_.size();
        // Accepted requests return 0 when the cache answers them, or a positive number for a
        // download. Rejected ones return -1 and would get no answer.
        EXPECT_GE(web_->getWebPage(std::move(request)), 0);
        EXPECT_TRUE(waitForAnswers(count + 1));
        return lastResponse_;
    }

    using Answers = std::vector<std::string>;

    World world_;
    std::counting_semaphore<> gateReached_{0}, gate_{0};
    // Atomic, because the test changes it while the handler reads it on a thread of the server.
    std::atomic<bool> isSendingParts_ = true;
    WebServer server_{[this](auto& connection) { serve(connection); }};
    std::optional<quobi::WebManager> web_{std::in_place};
    Answers answers_;
    QbResponse lastResponse_;
};

TEST_F(WebManagerTest, ReadsCachedResponsesFromMemoryAndAfterARestartFromTheDisk) {
    engine::TestClock clock(kStart);
    const quobi::QbRequest request{
        .url = server_.url("/a b.png"), .query = "q", .tag = "T", .userFlag = true, .ttl = 100};
    auto response = fetchPage(request);
    EXPECT_EQ(response.body(), "body of /a%20b.png");
    EXPECT_EQ(response.medium, MEDIUM::Network);
    EXPECT_EQ(response.statusCode, 200);
    EXPECT_EQ(response.requestId, 1);
    EXPECT_EQ(response.contentType, "image/png");
    EXPECT_TRUE(response.userFlag);
    EXPECT_EQ(engine::readFile(response.filePath), response.body());
    EXPECT_EQ(web_->getCompleteFileName(request.url, "q"), response.filePath);

    response = fetchPage(request);
    EXPECT_EQ(response.medium, MEDIUM::Memory);
    // Answers from the cache have no number of their own, unlike the download above, which was
    // number 1.
    EXPECT_EQ(response.requestId, 0);

    recreateWebManager();
    // A record is the cache key, which includes the query, then a space and the expiry time:
    // 1700000000 + 100.
    EXPECT_EQ(world_.content("webcache.data"), request.url + "?q 1700000100\n");
    response = fetchPage(request);
    EXPECT_EQ(response.medium, MEDIUM::Disk);
    EXPECT_EQ(response.body(), "body of /a%20b.png");
    EXPECT_EQ(server_.requestedTargets().size(), 1u);

    // The clock now shows exactly the expiry time, which already counts as expired. The new
    // response gets the expiry time 1700000200, so another 101 seconds are needed below to pass
    // it.
    clock.advance(100);
    EXPECT_EQ(fetchPage(request).medium, MEDIUM::Network) << "expired while running";
    EXPECT_EQ(fetchPage(request).medium, MEDIUM::Disk) << "the new response is only in the disk cache";

    clock.advance(101);
    recreateWebManager();
    EXPECT_FALSE(web_->isFileExist(request.url + "?q")) << "expired before the start";
    // The manager started above has dropped the expired record. Destroying it writes the index
    // without that record, which the next line checks.
    recreateWebManager();
    EXPECT_EQ(world_.content("webcache.data"), "");
}

// No frames are drawn while the game is in the background, and the system may end it there.
TEST_F(WebManagerTest, WritesTheCacheIndexWithoutAnotherFrame) {
    fetchPage({.url = server_.url("/x")});
    const auto isIndexWritten = [&] { return world_.content("webcache.data").starts_with(server_.url("/x")); };
    // The second argument takes the place of drawing a frame and does nothing, so the index must
    // be written without help from the frame loop.
    EXPECT_TRUE(stepUntil(isIndexWritten, [] {}));
}

TEST_F(WebManagerTest, DownloadsAPageAgainWhenItsCacheRecordOrFileIsInvalid) {
    const auto urls = {server_.url("/x"), server_.url("/y")};
    // The index starts with an empty line and a line without an expiry time. Neither may keep the
    // records after them from being read.
    std::string records = "\nnonsense\n";
    for (const auto& url : urls) {
        world_.put(quobi::WebManager::encodeFilename(url), "old");
        // Both files exist, but the expiry time of "/x" is not a number, so its record is invalid.
        // The record of "/y" is valid for long, and its file is removed further down.
        records += url + (url.ends_with("x") ? " soon\n" : " 99999999999\n");
    }
    world_.put("webcache.data", records);
    recreateWebManager();
    EXPECT_FALSE(web_->isFileExist(server_.url("/x")));
    EXPECT_EQ(fetchPage({.url = server_.url("/x")}).medium, MEDIUM::Network);

    std::filesystem::remove(web_->getCompleteFileName(server_.url("/y")));
    EXPECT_EQ(fetchPage({.url = server_.url("/y")}).medium, MEDIUM::Network);
    web_->deleteFileWithUrl(server_.url("/y"));
    EXPECT_FALSE(web_->isFileExist(server_.url("/y")));
    EXPECT_EQ(fetchPage({.url = server_.url("/y")}).medium, MEDIUM::Network);
}

TEST_F(WebManagerTest, ReportsFailedTransfersAndCachesNothing) {
    // Ten redirects are still followed, while the eleven of "/hops/11" below are an error.
    // Likewise an empty 204 response is a success, while 206, 304 and a 302 without a target are
    // failures.
    EXPECT_EQ(fetchPage({.url = server_.url("/hops/10")}).body(), "arrived");
    EXPECT_FALSE(fetchPage({.url = server_.url("/status/204")}).error);
    recreateWebManager();  // waits until the cache index is written
    const std::size_t files = world_.fileCount();
    for (const auto& url :
         {server_.url("/hops/11"), server_.url("/missing"), server_.url("/cut"), server_.url("/to-file"),
          server_.url("/status/206"), server_.url("/status/304"), server_.url("/status/302"),
          server_.url("/cut-headers"), server_.url("/to-cut-headers"), server_.url("/later-cut"),
          server_.url("/megabytes/70"), server_.url("/trailer"), server_.url("/packed"), server_.url("/gzip/70"),
          server_.url("/gzip/1/cut"), std::string("file:///etc/hostname"), std::string("http://127.0.0.1:1/")}) {
        const auto response = fetchPage({.url = url});
        EXPECT_TRUE(response.error) << url;
        // A failure hides the status that the server sent: even for the 404 page the status code
        // is 0, and `curlCode` and `errorText` tell what happened. Callers cannot tell a missing
        // page by its status.
        EXPECT_EQ(response.statusCode, 0) << url;
        EXPECT_FALSE(response.data) << url;
        EXPECT_NE(response.curlCode, 0) << url;
        EXPECT_NE(response.errorText, "") << url;
        EXPECT_FALSE(web_->isFileExist(url)) << url;
    }
    // Catches partly written files that `isFileExist` would not show, because the index does not
    // list them.
    EXPECT_EQ(world_.fileCount(), files);
}

TEST_F(WebManagerTest, UnpacksABodyOnlyIfItIsGzipDataAndAnnouncedAsSuch) {
    const std::string packed = gzipRepeated("fact ", 2);
    // Header name and value are compared without regard to case or a trailing space, and "x-gzip"
    // means the same as "gzip". Announced data that is not gzip is passed on as it is, and gzip
    // data that was not announced stays packed.
    const struct {
        std::string header, sentBody, expectedBody;
    } cases[] = {
        {"Content-Encoding: gzip\r\n", packed, "fact fact "},
        {"content-encoding:X-GZIP \r\n", packed, "fact fact "},
        {"", packed, packed},  // an archive
        {"Content-Encoding: gzip\r\n", "a fact", "a fact"},
        {"Content-Encoding: utf-8\r\n", "a fact", "a fact"},
    };
    for (const auto& each : cases) {
        const WebServer server([&](auto& connection) { connection.respond(each.sentBody, "200 OK", each.header); });
        const auto response = fetchPage({.url = server.url("/facts")});
        EXPECT_EQ(response.body(), each.expectedBody) << each.header;
        EXPECT_EQ(engine::readFile(response.filePath), each.expectedBody) << each.header;
    }
    // The limit applies to the unpacked size: 60 megabytes are accepted here, while 70 fail in the
    // test above, although both are tiny when packed.
    EXPECT_EQ(fetchPage({.url = server_.url("/gzip/60")}).body().size(), 60u << 20);
}

TEST_F(WebManagerTest, RepeatsAnIncompleteDownload) {
    for (const bool isReset : {false, true}) {
        int visits = 0;
        const WebServer server([&](auto& connection) {
            connection.sendHeaders(10);
            // Odd visits get 5 of the 10 announced bytes and even visits get all. "/file" fails on
            // visit 1 and succeeds on visit 2; "/notice" is visit 3, fails, and must not cause a
            // fourth.
            if (++visits % 2 == 0) return connection.write("first last");
            connection.write("first");
            // The connection ends once by a normal close and once by a reset, which the client
            // sees as different errors. Both must lead to a repetition.
            if (isReset) connection.resetOnClose();
        });
        EXPECT_EQ(fetchPage({.url = server.url("/file")}).body(), "first last");

        web_->fetchWebPage({.url = server.url("/notice")});
        EXPECT_TRUE(world_.stepUntil([&] { return web_->getAllRequestedUrls().empty(); }));
        EXPECT_EQ(server.requestedTargets(), (Answers{"/file", "/file", "/notice"}))
            << "requests without a callback must not be repeated";
    }
}

TEST_F(WebManagerTest, SimultaneousRequestsForOneUrlShareOneDownload) {
    engine::TestClock clock(kStart);
    std::vector<float> percents;
    // The two requests ask for 5 and 50 seconds. The later one counts, so after 49 seconds the
    // page is still valid.
    quobi::QbRequest first{.url = server_.url("/gate"), .tag = "first", .ttl = 5, .callback = makeRecorder()};
    first.progressCallback = [&](const quobi::ProgressUpdate& update) {
        EXPECT_EQ(update.totalSize, 4);
        EXPECT_TRUE(answers_.empty());
        percents.push_back(update.percent);
    };
    EXPECT_EQ(web_->getWebPage(first), 1);
    EXPECT_EQ(web_->getWebPage({.url = first.url, .tag = "second", .ttl = 50, .callback = makeRecorder()}), 2);
    // The server stops after 2 of 4 bytes, which is 50 percent. Waiting for this report before the
    // release makes sure that it arrives separately from the final 100.
    ASSERT_TRUE(world_.stepUntil([&] { return percents == std::vector<float>{50}; }));
    gate_.release();
    ASSERT_TRUE(waitForAnswers(2));
    EXPECT_EQ(answers_, (Answers{"first:abcd", "second:abcd"}));
    EXPECT_EQ(lastResponse_.requestId, 2);
    EXPECT_EQ(server_.requestedTargets().size(), 1u);
    EXPECT_EQ(percents.back(), 100);
    clock.advance(49);
    EXPECT_EQ(fetchPage({.url = first.url}).medium, MEDIUM::Memory) << "the latest request determines the expiry";
}

TEST_F(WebManagerTest, SharedDownloadContinuesUntilAllItsRequestsAreCancelled) {
    std::string progressReports;
    const auto askWithProgress = [&](const std::string& label) {
        quobi::QbRequest request{.url = server_.url("/gate"), .tag = label, .callback = makeRecorder()};
        // Copies the label, because the callback is called long after the parameter is gone.
        request.progressCallback = [&progressReports, label](const auto&) { progressReports += label; };
        return web_->getWebPage(request);
    };
    const int first = askWithProgress("first");
    const int second = requestPage("/gate", "second");
    waitAtGate();
    ASSERT_TRUE(world_.stepUntil([&] { return progressReports == "first"; }));
    web_->cancelRequest(first);
    // Joins the running transfer after half of the body has arrived, and must still get the whole
    // body. The second request is cancelled only afterwards, so the transfer has a waiting request
    // at every moment.
    requestPage("/gate", "third");
    web_->cancelRequest(second);
    gate_.release();
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(answers_, Answers{"third:abcd"});
    EXPECT_EQ(progressReports, "first") << "progress was reported to a cancelled request";
    EXPECT_EQ(server_.requestedTargets().size(), 1u);
}

TEST_F(WebManagerTest, NewRequestDoesNotGetTheResponseOfACancelledTransfer) {
    const int first = requestPage("/gate", "cancelled");
    waitAtGate();
    // Cancels a request that is still waiting for a free transfer.
    web_->cancelRequest(requestPage("/logo", "cancelled too"));
    web_->cancelRequest(first);
    // Made in the same frame as the cancellation, so it takes over the running transfer instead of
    // starting another. Cancelling it and stepping the world finally ends that transfer.
    const int again = requestPage("/gate", "at once");
    world_.step();
    EXPECT_EQ(server_.requestedTargets().size(), 1u)
        << "a repeated request must not start another transfer in the same frame";
    web_->cancelRequest(again);
    world_.step();
    requestPage("/gate", "later");
    // The server has not noticed yet that the first transfer was cancelled.
    gate_.release();
    waitAtGate();
    // Two releases are needed: the first ends the answer to the cancelled transfer, whose "cd"
    // nobody receives, and the second completes the new one.
    gate_.release();
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(answers_, Answers{"later:abcd"});
    EXPECT_EQ(server_.requestedTargets().size(), 2u);
    EXPECT_TRUE(web_->getAllRequestedUrls().empty());

    requestPage("/e", "all");
    web_->cancelAll();
    EXPECT_EQ(fetchPage({.url = server_.url("/e")}).body(), "body of /e");
    // The two answers are "later" and the page just fetched. The request cancelled by cancelAll()
    // must not have added a third, although the same URL was requested again at once.
    EXPECT_EQ(answers_.size(), 2u);
}

TEST_F(WebManagerTest, StartsUrgentRequestsBeforePrefetches) {
    requestPage("/gate", "archive");
    // While this download is held, the prefetches after it have to wait, so their order can still
    // be changed by the urgent requests.
    waitAtGate();
    requestPage("/theme", "theme");
    requestPage("/logo", "logo");
    requestPage("/face", "face", true);
    requestPage("/logo", "logo", true);  // The prefetched logo becomes urgent.
    gate_.release();
    ASSERT_TRUE(waitForAnswers(5));
    // Five answers need just four transfers, because both requests for the logo share one. The
    // theme, which was requested before the face but stayed a prefetch, comes last.
    EXPECT_EQ(server_.requestedTargets().size(), 4u);
    EXPECT_EQ(server_.requestedTargets().back(), "/theme");
}

// For example, the video of a coming question must not wait until all pictures of players are loaded.
TEST_F(WebManagerTest, ManyUrgentRequestsDoNotBlockPrefetches) {
    requestPage("/gate", "silent face", true);
    waitAtGate();
    requestPage("/film", "film");
    // Requests one picture more than can be transferred at the same time, even if the first transfer has ended by then.
    for (const char* face : {"/ann", "/ben", "/cem", "/dan", "/eve", "/fay", "/gil"}) requestPage(face, "face", true);
    gate_.release();
    // Nine answers: the held picture, the film and seven more pictures. The film must not come
    // last, although all pictures are urgent.
    ASSERT_TRUE(waitForAnswers(9));
    EXPECT_NE(server_.requestedTargets().back(), "/film");
}

TEST_F(WebManagerTest, SilentServersDoNotBlockOtherDownloads) {
    // Players can have pictures on servers that never answer.
    const auto staySilent = [](auto& connection) { connection.waitUntilClientCloses(); };
    const std::array<WebServer, 3> silent{WebServer(staySilent), WebServer(staySilent), WebServer(staySilent)};
    std::vector<int> faces;
    const auto load = [&](const WebServer& server, const char* face) {
        faces.push_back(web_->getWebPage({.url = server.url(face), .immediate = true, .callback = makeRecorder()}));
    };
    for (const WebServer& server : silent) {
        for (const char* face : {"/ann", "/ben", "/cem", "/dan", "/eve", "/fay"}) load(server, face);
        // Waits until the server is in use, so that the last two pictures join a queue behind
        // requests that get no answer.
        ASSERT_TRUE(world_.stepUntil([&] { return !server.requestedTargets().empty(); }));
        for (const char* face : {"/gil", "/own"}) load(server, face);
    }
    requestPage("/question", "question", true);
    requestPage("/theme", "theme");
    EXPECT_TRUE(waitForAnswers(2));
    // The order in which these two finish is not fixed, so they are sorted before the comparison.
    std::ranges::sort(answers_);
    EXPECT_EQ(answers_, (Answers{"question:body of /question", "theme:body of /theme"}));

    // The first six numbers belong to the first silent server. Cancelling them must free its place
    // for "/gil" or "/own", which have waited until now.
    web_->cancelRequest(std::vector(faces.begin(), faces.begin() + 6));
    const auto isOther = [](const std::string& face) { return face == "/gil" || face == "/own"; };
    EXPECT_TRUE(world_.stepUntil([&] { return isOther(silent[0].requestedTargets().back()); }))
        << "the other pictures must be requested next";
    // The handlers of the silent servers return when the client closes its connections, so the
    // remaining requests are cancelled before the servers are destroyed.
    web_->cancelRequest(faces);
}

// A single push message can name a very large number of files for the coming questions.
TEST_F(WebManagerTest, ThousandsOfWaitingRequestsDoNotSlowDownNewRequests) {
    const WebServer silent([](auto& connection) { connection.waitUntilClientCloses(); });
    std::vector<int> requests;
    const auto requestMore = [&](const char* urgent) {
        for (int i = 0; i < 5'000; ++i) {
            // The growing number makes each URL different, so that no two requests share a
            // download.
            const std::string url = silent.url("/" + std::to_string(requests.size()));
            requests.push_back(web_->getWebPage({.url = url, .immediate = true, .callback = makeRecorder()}));
        }
        answers_.clear();
        requestPage(urgent, "urgent", true);
        EXPECT_TRUE(waitForAnswers(1));
    };
    const double atFirst = processorSeconds([&] { requestMore("/ann"); });
    for (const char* urgent : {"/ben", "/cem"}) requestMore(urgent);
    // The first round starts with an empty queue, the fourth with about 15,000 waiting requests.
    // If the work for a request grew with the queue, the fourth round would take about seven times
    // as long (on average 17,500 waiting instead of 2,500). Processor time is compared, so waiting
    // for the server does not count.
    EXPECT_LT(processorSeconds([&] { requestMore("/dan"); }), 2 * atFirst);
    web_->cancelRequest(requests);
}

TEST_F(WebManagerTest, CachesEmptyResponsesOnlyForRequestsWithoutACallback) {
    const std::string url = server_.url("/status/200");
    EXPECT_EQ(fetchPage({.url = url}).statusCode, 200);
    // A caller that wants a body would gain nothing from a stored empty one. Without a callback
    // the stored response serves as a sign that the request has arrived.
    EXPECT_FALSE(web_->isFileExist(url));
    web_->fetchWebPage({.url = url});
    EXPECT_TRUE(world_.stepUntil([&] { return web_->isFileExist(url); }))
        << "the response shows that the server has received the request";
}

TEST_F(WebManagerTest, SlowDownloadsContinueButStalledDownloadsFail) {
    // Removes the client made under the real clock, so that the one used below starts with the
    // manual clock.
    quobi::QbHttpClient::destroyInstance();
    talk_base::ManualClock clock;
    int parts = 0;
    const auto makeRequestForParts = [&](const char* size) {
        quobi::QbRequest request{.url = server_.url("/parts-of/") + size, .callback = makeRecorder()};
        // The body has 100 parts, so the percentage, rounded to the nearest integer, is the number
        // of parts received.
        request.progressCallback = [&](const auto& update) { parts = static_cast<int>(update.percent + 0.5f); };
        parts = 0;
        answers_.clear();
        return request;
    };
    // Lets the server send `count` parts of the body. Advances the clock by `pause` milliseconds after each part.
    const auto sendParts = [&](int count, std::uint64_t pause) {
        // Fixed before the loop, because `parts` changes while the parts arrive.
        const int last = parts + count;
        for (int sent = parts + 1; sent <= last && answers_.empty(); ++sent) {
            gate_.release();
            // The clock moves only after the part has been received. Otherwise the pause could
            // pass before the data and look like a stall. An answer also ends the wait, because
            // after a timeout no more parts arrive.
            ASSERT_TRUE(world_.stepUntil([&] { return parts == sent || !answers_.empty(); }));
            clock.Advance(pause);
        }
    };
    const auto disconnect = [&] {
        // Cleared before the release, so the handler that wakes up returns instead of sending
        // another part.
        isSendingParts_ = false;
        gate_.release();
        // The server answers this request after it has closed the other connection.
        fetchPage({.url = server_.url("/missing")});
        // Removes releases that no handler has used. One left over would let the next download
        // send a part before the test asks for it.
        while (gate_.try_acquire()) {
        }
        isSendingParts_ = true;
    };
    web_->getWebPage(makeRequestForParts("4096"));
    // 64 parts with pauses of 14 seconds take almost 15 minutes, so there is no limit on the total
    // time. Pauses of 50 seconds are also accepted, but 61 seconds without data, as below, are a
    // timeout.
    sendParts(64, 14'000);
    // A large download is not repeated after a short interruption, because too much would be lost.
    sendParts(36, 50'000);
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(lastResponse_.body().size(), 100 * 4096);
    EXPECT_EQ(server_.requestedTargets().size(), 1u);

    auto& client = *quobi::QbHttpClient::getInstance();  // does not repeat downloads
    client.send(makeRequestForParts("1024"));
    sendParts(1, 61'000);
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(lastResponse_.curlCode, CURLE_OPERATION_TIMEDOUT);
    disconnect();

    client.send(makeRequestForParts("1"));  // too few bytes to count as progress
    // The pauses are short, yet one byte every 10 seconds is too slow. The loop ends as soon as
    // the timeout is reported.
    sendParts(100, 10'000);
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(lastResponse_.curlCode, CURLE_OPERATION_TIMEDOUT);
    disconnect();
}

// After a phone has changed its network, nothing arrives on its old connections.
TEST_F(WebManagerTest, RepeatsDownloadsOnDeadConnectionsAfterAShortTimeout) {
    talk_base::ManualClock clock;
    std::atomic<int> visits = 0;
    const WebServer server(
        [&](auto& connection) { ++visits == 1 ? connection.waitUntilClientCloses() : connection.respond("picture"); });
    for (const char* face : {"/ann", "/ben", "/cem", "/dan", "/eve", "/fay", "/gil"}) {
        web_->getWebPage({.url = server.url(face), .immediate = true, .callback = makeRecorder()});
    }
    web_->getWebPage({.url = server.url("/theme"), .callback = makeRecorder()});
    ASSERT_TRUE(world_.stepUntil([&] { return visits == 1; }));
    // The clock is advanced just once, by far less than the 61 seconds used for the silent server
    // in the next test. The repeated request and the seven others must then succeed without
    // another timeout.
    clock.Advance(16'000);
    ASSERT_TRUE(waitForAnswers(8));
    EXPECT_EQ(answers_, Answers(8, ":picture"));
}

TEST_F(WebManagerTest, DownloadFromASilentServerFailsAfterThreeAttempts) {
    talk_base::ManualClock clock;
    const WebServer silent([](auto& connection) { connection.waitUntilClientCloses(); });
    web_->getWebPage({.url = silent.url("/ann"), .callback = makeRecorder()});
    for (std::size_t attempt = 1; attempt <= 3; ++attempt) {
        ASSERT_TRUE(world_.stepUntil([&] { return silent.requestedTargets().size() == attempt; }));
        // The first two timeouts must stay hidden from the callback, because another attempt
        // follows. Only the third is reported.
        EXPECT_TRUE(answers_.empty());
        clock.Advance(61'000);
    }
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(lastResponse_.curlCode, CURLE_OPERATION_TIMEDOUT);
}

TEST_F(WebManagerTest, MemoryCacheRemovesTheLeastRecentlyUsedPage) {
    const auto source = [&](const char* name) {
        // The query is part of the cache key, so the same path yields separate pages of 12
        // megabytes.
        return fetchPage({.url = server_.url("/megabytes/12"), .query = name}).medium;
    };
    source("a");
    source("b");
    EXPECT_EQ(source("a"), MEDIUM::Memory);
    // Two pages (24 megabytes) fit into memory, three (36) do not. Since "a" was read after "b",
    // the third page displaces "b", which then has to come from the disk.
    source("c");
    EXPECT_EQ(source("a"), MEDIUM::Memory);
    EXPECT_EQ(source("b"), MEDIUM::Disk);
}

TEST_F(WebManagerTest, CachedFileThatIsDeletedInTheCallbackIsNotWrittenAgain) {
    const std::string url = server_.url("/megabytes/20");  // takes several frames to be written
    bool discarded = false;
    const auto discard = [&](const QbResponse&) {
        // The repeated requests share the download, so the callback may run several times. Only
        // the first run deletes the file.
        if (std::exchange(discarded, true)) return;
        EXPECT_TRUE(web_->isFileExist(url));
        web_->deleteFileWithUrl(url);
    };
    ASSERT_TRUE(world_.stepUntil([&] {
        // Repeats the request in every frame.
        if (!discarded) web_->getWebPage({.url = url, .callback = discard});
        // Waits for the remaining work too, because a write that is still going on could bring the
        // file back after its deletion.
        return discarded && web_->getAllRequestedUrls().empty();
    }));
    recreateWebManager();
    EXPECT_FALSE(web_->isFileExist(url));
    EXPECT_EQ(world_.content("webcache.data"), "");
    EXPECT_EQ(server_.requestedTargets().size(), 1u);
}

// The later request must not start a transfer, because it is answered with the written file. The transfer would
// continue after that, and delay the next request.
TEST_F(WebManagerTest, AnswersANewRequestWithACancelledDownloadThatIsBeingSaved) {
    recreateWebManager();  // waits until the cache index is written
    const std::size_t files = world_.fileCount();
    const int first = requestPage("/megabytes/20", "cancelled");
    // A new file in the folder shows that the body has begun to be saved. Cancelling at this
    // moment comes too late to stop the transfer, but before the request could be answered.
    ASSERT_TRUE(world_.stepUntil([&] { return world_.fileCount() > files; }));
    web_->cancelRequest(first);
    world_.step();
    requestPage("/megabytes/20", "later");
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(lastResponse_.body().size(), 20u << 20);
    EXPECT_EQ(server_.requestedTargets().size(), 1u);
}

TEST_F(WebManagerTest, DeleteFileDoesNotDeleteDatabasesOrFilesInOtherFolders) {
    const std::string url = server_.url("/x");
    fetchPage({.url = url});
    for (const char* name : {"theme.png", "PurchaseDb", "../outside"}) world_.put(name, "bytes");
    // A plain media file may be deleted, but not a database, a path through a folder or an empty
    // name. "./PurchaseDb" checks that another spelling of the path does not get round this rule.
    for (const char* name : {"theme.png", "PurchaseDb", "./PurchaseDb", "../outside", ""}) web_->deleteFile(name);
    EXPECT_EQ(world_.content("theme.png"), "");
    EXPECT_EQ(world_.content("PurchaseDb"), "bytes");
    EXPECT_EQ(world_.content("../outside"), "bytes");
    web_->deleteFile(quobi::WebManager::encodeFilename(url));
    // Deleting by file name must also remove the copy in memory, otherwise this request would
    // still be answered from there.
    EXPECT_EQ(fetchPage({.url = url}).medium, MEDIUM::Network);
}

TEST_F(WebManagerTest, AddedFileReplacesTheCachedBodyUntilItExpires) {
    engine::TestClock clock(kStart);
    const quobi::QbRequest flag{.url = server_.url("/flag")};
    fetchPage(flag);
    world_.put("flag.png", "unpacked flag");
    // Takes over the file: its content replaces the cached body, in memory as well, and nothing is
    // left at the old path.
    web_->addFile(flag.url, world_.path("flag.png"), 100);
    EXPECT_EQ(fetchPage(flag).body(), "unpacked flag");
    EXPECT_EQ(world_.content("flag.png"), "");
    recreateWebManager();
    EXPECT_EQ(fetchPage(flag).body(), "unpacked flag");
    clock.advance(101);
    recreateWebManager();
    EXPECT_FALSE(web_->isFileExist(flag.url));
}

TEST_F(WebManagerTest, DeletesLogsAndMediaAMonthAfterTheirLastChange) {
    const engine::TestClock clock(kStart);
    const auto put = [](const std::string& name, int days) {
        World::put(name, "old");
        // Sets the time of the last change to the given number of days before the start of the
        // test clock. The names differ in their kind, and the ages of 31 and 29 days lie on both
        // sides of a month.
        const timeval then{.tv_sec = static_cast<time_t>(kStart) - days * 24 * 3600, .tv_usec = 0};
        ASSERT_EQ(utimes(World::path(name).c_str(), std::array{then, then}.data()), 0);
    };
    web_.reset();
    const std::string category = "https://quiz.test/category.png";
    const std::string cached = quobi::WebManager::encodeFilename(category);
    const std::vector<std::string> removed{"2023-10-14.log.txt", "anna.jpg", "questionaudio.mp37", "unlisted.qbimg"};
    const std::vector<std::string> kept{"2023-10-16.log.txt", "ben.jpg", "new.qbimg"};
    for (const std::string& name : removed) put(name, 31);
    for (const std::string& name : kept) put(name, 29);
    for (const std::string& name : {cached, std::string("facts.txt")}) put(name, 170);
    // This record is valid for ten more days (1700000000 + 864000 seconds), which protects its
    // file in spite of the 170 days. The text file is kept because it is neither a log nor media.
    world_.put("webcache.data", category + " 1700864000\n");
    web_.emplace();
    web_.reset();  // waits until the old files are removed
    for (const std::string& name : removed) EXPECT_EQ(World::content(name), "") << name;
    for (const std::string& name : kept) EXPECT_EQ(World::content(name), "old") << name;
    EXPECT_EQ(World::content(cached), "old") << "the cache still lists this file";
    EXPECT_EQ(World::content("facts.txt"), "old");
}

TEST_F(WebManagerTest, KeepsOldFilesAndNoIncompleteFilesWhenTheDiskIsFull) {
    // The server repeats the path in its body, so the long name makes a body of 509 bytes ("body
    // of /" and 500 letters), more than the 200 that can be written below.
    const quobi::QbRequest named{.url = server_.url("/" + std::string(500, 'k')), .customCacheKey = "keys.ini"};
    world_.put(quobi::WebManager::encodeFilename("keys.ini"), "old keys");
    world_.put(quobi::WebManager::encodeFilename("half"), std::string(150, 'h'));
    world_.put(quobi::WebManager::encodeFilename("whole"), "old");
    std::optional<FullDisk> full(std::in_place, 200);
    const auto response = fetchPage(named);
    const auto picture = fetchPage({.url = server_.url("/" + std::string(500, 'p'))});
    std::string joined = "no result";
    // Each half has 150 bytes and could be written alone, but both together exceed the 200. The
    // failure thus comes in the middle of joining, and the old "whole" file must survive it.
    quobi::JoinSplittedFile::getInstance()->joinWebPages(
        {"half", "half"}, "whole", [&](bool success, const auto&) { joined = success ? "joined" : "failed"; });
    full.reset();

    EXPECT_EQ(response.body().size(), 509u) << "the response itself must be complete";
    // Without a saved file the path is just the folder, so callers must not take a path in the
    // response as proof of a file.
    EXPECT_EQ(response.filePath, engine::writableFolder());
    EXPECT_EQ(engine::readFile(web_->getCompleteFileName("keys.ini")), "old keys");
    EXPECT_FALSE(web_->isFileExist(picture.url));
    EXPECT_EQ(joined, "failed");
    EXPECT_EQ(world_.content(quobi::WebManager::encodeFilename("whole")), "old");
    recreateWebManager();
    // Neither response may be listed, not even the one with a custom key whose old file still
    // exists.
    EXPECT_EQ(world_.content("webcache.data"), "");
}

TEST_F(WebManagerTest, AFileThatAPowerCutHasEmptiedIsFetchedAgain) {
    const std::string url = server_.url("/face");
    fetchPage({.url = url});
    recreateWebManager();
    // The index still lists the page as valid, but its file is empty. An empty file counts as
    // missing, and the new download is then cached normally.
    world_.put(quobi::WebManager::encodeFilename(url), "");
    EXPECT_EQ(fetchPage({.url = url}).body(), "body of /face");
    EXPECT_EQ(fetchPage({.url = url}).medium, MEDIUM::Memory);
}

TEST_F(WebManagerTest, DownloadsACachedFileAgainWhenItCannotBeRead) {
    const std::string url = server_.url("/x");
    const char* const unreadable = "/proc/sys/vm/drop_caches";  // not even root can read this file
    // The link makes the file exist while reading it fails, which differs from a missing file.
    // Both the joining and the request must notice this.
    std::filesystem::create_symlink(unreadable, world_.path(quobi::WebManager::encodeFilename(url)));
    world_.put(quobi::WebManager::encodeFilename("part"), "readable");
    world_.put("webcache.data", url + " 99999999999\n");
    recreateWebManager();
    std::string joined = "no result";
    quobi::JoinSplittedFile::getInstance()->joinWebPages(
        {"part", url}, "whole", [&](bool success, const auto&) { joined = success ? "joined" : "failed"; });
    EXPECT_EQ(joined, "failed");
    EXPECT_EQ(fetchPage({.url = url}).body(), "body of /x");
}

TEST_F(WebManagerTest, DownloadsAgainForEachRequestWithACustomCacheKey) {
    engine::TestClock clock(kStart);
    auto response = fetchPage({.url = server_.url("/one"), .customCacheKey = "events.ini", .ttl = 10});
    EXPECT_EQ(response.filePath, web_->getCompleteFileName("events.ini"));
    // A failed download under the same key must leave the earlier file and its record as they
    // were.
    EXPECT_TRUE(fetchPage({.url = server_.url("/missing"), .customCacheKey = "events.ini", .ttl = 20}).error);
    EXPECT_EQ(engine::readFile(response.filePath), "body of /one");
    response = fetchPage({.url = server_.url("/two"), .customCacheKey = "events.ini", .ttl = 30});
    EXPECT_EQ(response.medium, MEDIUM::Network);
    EXPECT_EQ(engine::readFile(response.filePath), "body of /two");
    EXPECT_EQ(web_->getWebPage({.url = "events.ini", .callback = makeRecorder()}), -1)
        << "a URL that a player has set must not open files of the cache";
    recreateWebManager();
    // The last successful request sets the expiry time: 1700000000 + 30.
    EXPECT_EQ(world_.content("webcache.data"), "events.ini 1700000030\n");
}

TEST_F(WebManagerTest, DownloadsDifferentUrlsWithTheSameCacheKeySeparately) {
    for (const char* target : {"/one", "/two"}) {
        web_->getWebPage(
            {.url = server_.url(target), .customCacheKey = "keys.ini", .tag = target, .callback = makeRecorder()});
    }
    ASSERT_TRUE(waitForAnswers(2));
    EXPECT_EQ(answers_, (Answers{"/one:body of /one", "/two:body of /two"}));
    // Both responses go to the same file, and the later one replaces the earlier. The callbacks
    // still get their own bodies.
    EXPECT_EQ(engine::readFile(web_->getCompleteFileName("keys.ini")), "body of /two");
}

TEST_F(WebManagerTest, RejectsInvalidRequestsAndRequestsWhileOffline) {
    fetchPage({.url = server_.url("/x")});
    answers_.clear();
    EXPECT_EQ(web_->getWebPage({.url = server_.url("/x")}), -1) << "this request needs a callback";
    EXPECT_EQ(web_->getWebPage({.url = "", .callback = makeRecorder()}), -1);
    web_->setInBackground(true);
    EXPECT_EQ(requestPage("/x", "background"), -1);
    web_->setInBackground(false);
    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(false);
    // The page was fetched at the start of this test, so these rejections come from the state of
    // the game or device and not from a missing page.
    EXPECT_EQ(requestPage("/x", "no network, though cached"), -1);
    EXPECT_TRUE(answers_.empty());
    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(true);
    // The page is already cached, so there is nothing to load, and the given callback gets no
    // answer.
    EXPECT_EQ(web_->fetchWebPage({.url = server_.url("/x"), .callback = makeRecorder()}), 0);
    EXPECT_TRUE(answers_.empty());
}

TEST_F(WebManagerTest, HttpsRequiresATrustedCertificate) {
    const std::string root = world_.path("root.pem");
    const WebServer secure([](auto& connection) { connection.respond("secret"); }, root);
    EXPECT_EQ(fetchPage({.url = secure.url("/x")}).curlCode, CURLE_PEER_FAILED_VERIFICATION);
    // The same address works as soon as its root certificate is configured, so the earlier failure
    // is not remembered. The setting is cleared at the end because the configuration outlives this
    // test.
    quobi::deploymentConfig().set("server", "extra_roots", root);
    EXPECT_EQ(fetchPage({.url = secure.url("/x")}).body(), "secret");
    quobi::deploymentConfig().set("server", "extra_roots", "");
}

TEST_F(WebManagerTest, UploadsAFormWhileADownloadIsRunning) {
    std::string form;
    const WebServer server([&](auto& connection) {
        form = connection.body();
        connection.respond("ignored");
    });
    requestPage("/gate", "download");
    waitAtGate();
    quobi::QbRequest upload{.url = server.url("/form"), .postParams = {{"b", "2"}, {"a", "1"}}};
    upload.uploadCallback = [&](const QbResponse& response) { answers_.push_back(response.error ? "failed" : "sent"); };
    web_->uploadData(upload);
    requestPage("/urgent", "urgent", true);
    gate_.release();
    ASSERT_TRUE(waitForAnswers(3));
    std::sort(answers_.begin(), answers_.end());
    EXPECT_EQ(answers_, (Answers{"download:abcd", "sent", "urgent:body of /urgent"}));
    // The parameters are sent in the order of their names, not in the order given, and each is
    // followed by "&", even the last.
    EXPECT_EQ(form, "a=1&b=2&");
    web_->setInBackground(true);
    web_->uploadData(upload);
    // In the background an upload fails during the call itself: the answer is there without a step
    // of the world.
    EXPECT_EQ(answers_.back(), "failed");
}

TEST(QbCurlDownloader, PostsAFormAndPrintsAnErrorOnlyIfItFails) {
    const World world;
    const WebServer server([](auto& connection) {
        EXPECT_EQ(connection.body(), "a=1&");
        connection.respond("ignored");
    });
    testing::internal::CaptureStderr();
    for (const auto& url : {server.url("/form"), std::string("file:///etc/hostname")}) {
        quobi::QbCurlDownloader::uploadData(url, {{"a", "1"}});
    }
    // The whole text is compared, so the successful upload must have printed nothing. The address
    // with the file scheme is refused before any transfer.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "curl_easy_perform() failed: Unsupported protocol\n");
    EXPECT_EQ(server.requestedTargets(), std::vector<std::string>{"/form"});
}

TEST(JoinSplittedFile, JoinsPartsInOrderAndFailsIfOneIsMissing) {
    const World world;
    // The parts are looked up under their encoded names, as cached pages are, and each contains
    // its own name, which makes the order visible.
    for (const char* part : {"1", "2", "3"}) world.put(quobi::WebManager::encodeFilename(part), part);
    std::string result;
    const auto join = [&](const std::vector<std::string>& parts) {
        quobi::JoinSplittedFile::getInstance()->joinWebPages(
            parts, "whole", [&](bool success, const std::string& path) {
                // A failure passes an empty path; any other would show up behind "failed" in the
                // comparison.
                result = success ? engine::readFile(path) : "failed" + path;
            });
        return result;
    };
    EXPECT_EQ(join({"3", "1", "2"}), "312");
    EXPECT_EQ(join({"1", "2"}), "12");
    EXPECT_EQ(join({"1", "missing", "2"}), "failed");
    EXPECT_EQ(join({}), "failed");
    // The two failed attempts must have left the result of the last successful one unchanged.
    EXPECT_EQ(world.content(quobi::WebManager::encodeFilename("whole")), "12");
}

}  // namespace
