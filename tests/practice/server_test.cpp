/*
 * Tests the practice server from both sides: a RawClient sends and checks raw text, while the
 * ClientConnection that the server hands out is used to inspect what arrived and to script
 * replies. Most tests connect, log in with logIn(), fetch the player with waitForLogin() and then
 * let the two sides act in turn. Because the client reads up to a chosen end tag, each check
 * starts where the previous read stopped. Later tests cover broken connections, restarts, failure
 * messages and thread cleanup.
 */
#include "practice/server.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <openssl/x509v3.h>

#include <filesystem>
#include <random>
#include <thread>

#include "raw_client.h"

namespace {

using practice::ClientConnection;
using practice::Element;
using practice::Server;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;
using Ending = RawClient::ReadResult;

// Reads up to the closing success tag, so that later reads see only what the server sends after
// the login. The expected address is built from the user, domain and resource that sendLogin()
// sends.
void logIn(RawClient& client) {
    client.sendLogin();
    EXPECT_THAT(client.readUntil("</success>"), HasSubstr("<jid>anna@quiz.test/phone</jid>"));
}

TEST(PracticeServer, ExchangesRequestsRepliesAndPushesWithAClient) {
    Server server;
    RawClient client(server.port());
    logIn(client);
    auto& player = server.waitForLogin();
    const auto login = player.login();
    EXPECT_EQ(login.user + " " + login.password + " " + login.domain, "anna secret quiz.test");
    EXPECT_EQ(login.version + " " + login.platform + " " + login.resource + " " + login.language,
              "3.1 android phone english");

    // The presence goes out first but is not expected until the end of the test, so the wait for
    // the later request must skip it without losing it.
    client.sendText(
        "<presence/><iq type='set' id='7' to='game.quiz.test'>"
        "<query xmlns='yarvel:iq:jointable'><table>12 &amp; 13</table></query></iq>");
    const auto join = player.expectStanza("yarvel:iq:jointable");
    // The parsed text has its entity decoded, whereas source in the next check is the stanza's
    // markup.
    EXPECT_EQ(join["query"]["table"].text, "12 & 13");
    EXPECT_THAT(join.source, AllOf(StartsWith("<iq type='set'"), EndsWith("</iq>")));
    // The reply repeats id 7 from the request, and the last argument becomes its from attribute.
    player.answer(join, "<query xmlns='yarvel:iq:jointable'/>", "12@game.quiz.test");
    EXPECT_EQ(client.readUntil("</iq>"),
              "<iq type='result' id='7' from='12@game.quiz.test' to='anna@quiz.test/phone'>"
              "<query xmlns='yarvel:iq:jointable'/></iq>");

    // push() returns the id it gave the request. The client must send back the same id for
    // expectAcknowledgement() to match it.
    const auto push = player.push("<query xmlns='yarvel:iq:tableinfo'/>");
    EXPECT_THAT(client.readUntil("</iq>"), HasSubstr("id='" + push + "'"));
    client.sendText("<iq type='result' id='" + push + "'/>");
    player.expectAcknowledgement(push);
    EXPECT_EQ(player.expectStanza("presence").source, "<presence/>") << "stanzas are kept until the test expects them";
    EXPECT_TRUE(player.receivedStanzas("yarvel:iq:leavetable").empty());

    client.sendText("</stream:stream>");
    EXPECT_EQ(client.readToEnd(), "</stream:stream>");
    player.expectDisconnect();
    EXPECT_TRUE(player.hasClientEndedStream());
}

// Handlers are chosen by a query's namespace or by the element name, and requests without one go
// to the fallback. The ping is answered although this test registers nothing for it.
TEST(PracticeServer, AnswersRequestsWithTheHandlersThatATestRegisters) {
    Server server;
    server.on("game:iq:productlist", "<query xmlns='game:iq:productlist'/>");
    server.on("message", [](ClientConnection& player, const Element& message) {
        player.send("<message>" + message["body"].text + "!</message>");
    });
    server.setUnhandledRequestHandler(
        [](ClientConnection& player, const Element& request) { player.refuse(request, "<error/>"); });
    RawClient client(server.port());
    logIn(client);

    // The last case sends two stanzas, but only the second may be answered. A reply to the error
    // with id 9 would also end in an iq tag, so the read would stop there and the comparison with
    // id 2 would fail.
    const std::pair<std::string, std::string> cases[] = {
        {"<iq type='get' id='ping'><query xmlns='google:relay'/></iq>",
         "<iq type='result' id='ping' to='anna@quiz.test/phone'></iq>"},
        {"<iq type='get' id='1'><query xmlns='game:iq:productlist'/></iq>",
         "<query xmlns='game:iq:productlist'/></iq>"},
        {"<message><body>Hello</body></message>", "<message>Hello!</message>"},
        {"<iq type='error' id='9'><query xmlns='game:iq:productlist'/></iq><iq type='get' id='2'/>",
         "<iq type='error' id='2' to='anna@quiz.test/phone'><error/></iq>"},
    };
    for (const auto& [sent, answer] : cases) {
        client.sendText(sent);
        // The last closing tag of the expected answer tells the client where to stop: for the
        // message case that is </message>. EndsWith lets a case list only the tail of a reply.
        EXPECT_THAT(client.readUntil(answer.substr(answer.rfind("</"))), EndsWith(answer));
    }
}

TEST(PracticeServer, PresentsTheTlsCertificateThatATestSelects) {
    const struct {
        practice::Certificate certificate;
        long verification_result;
    } cases[] = {{practice::Certificate::Valid, X509_V_OK},
                 {practice::Certificate::WrongHost, X509_V_ERR_HOSTNAME_MISMATCH},
                 {practice::Certificate::UnknownCa, X509_V_ERR_UNABLE_TO_GET_ISSUER_CERT_LOCALLY}};
    for (const auto& [certificate, verification_result] : cases) {
        Server server({.certificate = certificate});
        // Held by pointer so that the client can be destroyed, and its socket closed, before the
        // test waits for the disconnect.
        auto client = std::make_unique<RawClient>(server.port());
        EXPECT_EQ(client->startTls(practice::testCaCertificatePath()), verification_result);
        // Waits for the connection rather than a login, because a client that rejects the
        // certificate never logs in.
        auto& player = server.waitForConnection();
        if (verification_result == X509_V_OK) {
            logIn(*client);
            EXPECT_EQ(player.login().user, "anna");
            player.endStream();
            EXPECT_EQ(client->readToEnd(), "</stream:stream>");
        }
        client.reset();
        player.expectDisconnect();
        EXPECT_TRUE(player.isEncrypted());
        // Both sides are booleans: with a valid certificate the received text must not be empty,
        // and with the other two it must be empty, since the handshake failed before any login was
        // sent.
        EXPECT_EQ(player.receivedText().empty(), verification_result != X509_V_OK);
    }
}

TEST(PracticeServer, SendsTheLoginReplyThatATestSelects) {
    const std::pair<Server::ConnectionHandler, std::string> cases[] = {
        {[](ClientConnection& player) { player.acceptLogin(""); },
         "<success xmlns='urn:ietf:params:xml:ns:xmpp-sasl'></success>"},
        {[](ClientConnection& player) { player.refuseLogin(); }, "<not-authorized/></failure>"},
        {[](ClientConnection& player) { player.refuseLogin("use_tls"); },
         "<failure xmlns='urn:ietf:params:xml:ns:xmpp-sasl'><use_tls/></failure>"},
        {[](ClientConnection& player) { player.refuseLogin("missing-username"); },
         "<missing-username xmlns='google:auth'/></failure>"},
        {[](ClientConnection& player) { player.openStream("<stream:stream version='0.9'>"); },
         "<stream:stream version='0.9'>"},
        {[](ClientConnection& player) { player.endStreamWithError("conflict", "Replaced by new connection"); },
         "<stream:error><conflict xmlns='urn:ietf:params:xml:ns:xmpp-streams'/><text "
         "xmlns='urn:ietf:params:xml:ns:xmpp-streams'>"
         "Replaced by new connection</text></stream:error></stream:stream>"},
    };
    Server server;
    for (const auto& [script, answer] : cases) {
        // Each pass replaces the handler before its client connects. The script is captured by
        // reference, which is sound because cases is declared before the server and outlives it.
        server.setLoginHandler([&](ClientConnection& player) {
            script(player);
            // The client reads to the end, so without this disconnect most cases would wait for
            // the ten-second read timeout.
            player.disconnect();
        });
        RawClient client(server.port());
        client.sendLogin();
        EXPECT_THAT(client.readToEnd(), EndsWith(answer));
    }
}

TEST(PracticeServer, CanCloseOrResetAConnectionOrStopSendingAtAnyTime) {
    const struct {
        const char* name;
        void (*end)(ClientConnection&);
        Ending ending;
    } cases[] = {{"drop", [](ClientConnection& player) { player.disconnect(); }, Ending::Closed},
                 {"reset", [](ClientConnection& player) { player.disconnectWithTcpReset(); }, Ending::Reset},
                 {"silence", [](ClientConnection& player) { player.stopSending(); }, Ending::Timeout}};
    for (const auto& way : cases) {
        SCOPED_TRACE(way.name);
        const auto expectEnd = [&](RawClient& client) {
            // Only the silent case has to run into the time limit, so it is cut from ten seconds
            // to 50 milliseconds. The others keep the long limit, so that a slow close is not
            // taken for silence.
            if (way.ending == Ending::Timeout) client.setReadTimeout(50);
            EXPECT_EQ(client.readToEnd(), "");
            EXPECT_EQ(client.lastReadResult(), way.ending);
        };
        Server server;
        // First the connection ends as soon as it is made, before any login.
        server.setNewConnectionHandler(way.end);
        RawClient client_without_login(server.port());
        expectEnd(client_without_login);

        // An empty handler removes the previous one, so that the second client can log in.
        server.setNewConnectionHandler({});
        RawClient client_after_login(server.port());
        logIn(client_after_login);
        auto& player = server.waitForLogin();
        // Text sent before the end must arrive and text sent after it must not. The client reads
        // through the first element, and expectEnd() then requires that nothing follows.
        player.send("<last/>");
        way.end(player);
        player.send("<never/>");
        client_after_login.readUntil("<last/>");
        expectEnd(client_after_login);
        client_after_login.sendText("<presence/>");
        if (way.ending == Ending::Timeout) {
            EXPECT_NO_THROW(player.expectStanza("presence")) << "a server that stopped sending must still receive";
        } else {
            player.expectDisconnect();
        }
    }

    Server server;
    // The limit counts bytes sent by the server, so the plain client gets exactly 100. Under TLS
    // the same limit cuts the handshake before the certificate can be checked, which startTls()
    // reports as -1.
    server.setNewConnectionHandler([](ClientConnection& player) { player.disconnectAfterBytes(100); });
    RawClient plain(server.port());
    plain.sendLogin();
    EXPECT_EQ(plain.readToEnd().size(), 100);
    RawClient tls(server.port());
    EXPECT_EQ(tls.startTls(practice::testCaCertificatePath()), -1) << "the connection must close during the handshake";
}

TEST(PracticeServer, RefuseConnectionsKeepsExistingConnectionsOpen) {
    Server server({.address = "::1"});
    RawClient inside(server.port(), "::1");
    ASSERT_TRUE(inside.isConnected());
    // A client's connect can succeed while the connection is still queued in the kernel. Waiting
    // here makes sure that the server has it before it starts to refuse others.
    server.waitForConnection();
    server.refuseConnections();
    // The temporary client is destroyed at the end of this statement, so it leaves no socket open.
    EXPECT_FALSE(RawClient(server.port(), "::1").isConnected());
    logIn(inside);
    server.acceptConnections();
    RawClient next(server.port(), "::1");
    logIn(next);
}

TEST(PracticeServer, RestartedServerCanListenOnItsPreviousPort) {
    std::uint16_t port = 0;
    {
        Server server;
        port = server.port();
        RawClient client(port);
        logIn(client);
        // The server closes first, which leaves its side of the connection in TIME_WAIT on this
        // port. That is the state in which listening on the port again can fail.
        server.waitForLogin().disconnect();
        // Waits for the server's close, so that the client does not close before it.
        client.readToEnd();
    }
    Server next({.port = port});
    RawClient client(port);
    logIn(client);
}

TEST(PracticeServer, CallsTheTestsOwnTaskWhileWaitingForAClient) {
    Server server;
    RawClient client(server.port());
    client.sendLogin();
    const std::string presence = "<presence><show>away</show></presence>";
    std::size_t sent = 0;
    server.setTaskWhileWaiting([&] {
        // Sends one character per call, so the 38 characters need 38 calls and the server has to
        // assemble the stanza from tiny pieces. The size check stops the task once all is sent, as
        // it may be called again.
        if (sent < presence.size()) client.sendText(presence.substr(sent++, 1));
    });
    EXPECT_EQ(server.waitForLogin().expectStanza("presence")["show"].text, "away");
}

TEST(PracticeServer, FailedExpectationListsReceivedStanzasWithoutPasswords) {
    // Returns "none" if nothing was thrown, which makes the text checks below fail. Other
    // exceptions pass through and fail the test.
    const auto messageOfFailure = [](const std::function<void()>& wait) -> std::string {
        try {
            wait();
        } catch (const practice::ExpectationFailure& error) {
            return error.what();
        }
        return "none";
    };
    // No client ever connects here, so a short limit keeps the expected failure quick.
    Server short_wait_server({.wait_timeout = std::chrono::milliseconds(20)});
    EXPECT_THAT(messageOfFailure([&] { short_wait_server.waitForLogin(); }), HasSubstr("a player to log in"));

    // Both strings are declared outside the block because the server writes to log during its
    // lifetime and they are checked after it is gone.
    std::string log;
    std::string failure;
    {
        Server server({.log = [&](std::string_view line) { log += line; }});
        auto client = std::make_unique<RawClient>(server.port());
        logIn(*client);
        client->sendText("<presence/>");
        client.reset();
        failure = messageOfFailure([&] { server.waitForLogin().expectStanza("yarvel:iq:answer"); });
    }
    EXPECT_THAT(failure, AllOf(HasSubstr("yarvel:iq:answer"), HasSubstr("login of anna"), HasSubstr("<presence/>")));
    EXPECT_THAT(log, AllOf(HasSubstr("login of anna"), HasSubstr("<presence/>")));
    // Searches for the credential in the encoded form that sendLogin() puts on the wire. The user
    // name may appear, as the checks above require.
    EXPECT_THAT(log + failure, Not(HasSubstr("AGFubmEAc2VjcmV0")));
}

// Linux lists one directory entry per thread of the process here.
std::size_t countThreads() {
    const std::filesystem::directory_iterator tasks("/proc/self/task");
    return std::distance(begin(tasks), end(tasks));
}

TEST(PracticeServer, LeaksNoThreadsAfterFiveHundredLogins) {
    std::thread([] {}).join();  // A sanitizer starts a helper thread together with the first thread.
    const auto threads_before = countThreads();
    {
        Server server;
        std::vector<std::thread> clients;
        for (unsigned seed = 0; seed < 4; ++seed) {
            // The seed is copied because the loop changes its variable while the thread runs. Four
            // threads with 125 logins each make the 500 that the loop below waits for.
            clients.emplace_back([&, seed] {
                std::mt19937 chance(seed);
                for (int i = 0; i < 125; ++i) {
                    RawClient client(server.port());
                    if (chance() % 2) client.startTls(practice::testCaCertificatePath());
                    logIn(client);
                    client.sendText("<iq type='get' id='ping'><query xmlns='google:relay'/></iq>");
                    // About half of the clients leave without reading the answer, so the server
                    // also meets connections that close early.
                    if (chance() % 2) client.readUntil("</iq>");
                }
            });
        }
        for (unsigned i = 0; i < 500; ++i) {
            auto& player = server.waitForLogin();
            // Mixes zero to seven pushes with four ways to end. For example, i = 6 sends six
            // pushes and then resets, while i = 4 sends four and leaves the ending to the client.
            for (unsigned j = 0; j < i % 8; ++j) player.push("<query xmlns='yarvel:iq:question'/>");
            if (i % 4 == 1) player.disconnect();
            if (i % 4 == 2) player.disconnectWithTcpReset();
            if (i % 4 == 3) player.endStream();
        }
        // The threads use the server by reference, and destroying a thread that was not joined
        // would terminate the process.
        for (auto& client : clients) client.join();
        // One more login shows that the server still works after all those endings.
        RawClient last(server.port());
        logIn(last);
    }
    // The kernel still lists a thread for a short time after it was joined.
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (countThreads() > threads_before && std::chrono::steady_clock::now() < limit) std::this_thread::yield();
    // Fewer threads than before are accepted, because the first count may include threads of
    // earlier tests that the kernel had not yet removed.
    EXPECT_LE(countThreads(), threads_before);
}

}  // namespace
