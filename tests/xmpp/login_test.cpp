/*
 * Runs the XMPP client against a practice server and checks logins, refusals, broken connections
 * and unusual input. Most tests set up a ClientWorld, change its settings, connect, and then wait
 * for a state or process messages before they compare what both ends saw: the signalled states and
 * the last error on the client's side, the ClientConnection on the server's. The last two tests
 * build their client by hand, one on a thread of its own and one with a pre-authenticator that
 * fails.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "client_world.h"
#include "engine/device/files.h"
#include "fresh_data_folder.h"
#include "platform/log.h"
#include "xmpp/constants.h"
#include "xmpp/spare/pre_auth_login.h"
#include "xmpp/spare/xmpp_auth.h"
#include "xmpp/spare/xmpp_thread.h"

namespace {

using buzz::XmppEngine;
using practice::ClientConnection;
using testing::ElementsAre;

TEST(Login, SucceedsWithAndWithoutTls) {
    ClientWorld world;
    world.settings.app_version = "3.1";
    world.settings.platform = "android";
    world.settings.resource = "phone";
    // Both rounds use the same world, so the second one also shows that a client can log in again
    // after a disconnect.
    for (const bool use_tls : {true, false}) {
        world.settings.use_tls = use_tls;
        ClientConnection& player = world.logIn();
        EXPECT_EQ(player.isEncrypted(), use_tls);
        const practice::Login login = player.login();
        EXPECT_EQ(login.user + " " + login.password + " " + login.domain, "anna secret quiz.test");
        EXPECT_EQ(login.version + " " + login.platform + " " + login.resource + " " + login.language,
                  "3.1 android phone english");
        EXPECT_EQ(world.pump->client()->jid().BareJid().Str(), "anna@quiz.test");

        world.pump->DoDisconnect();
        // The second call must change nothing: the list of states below has STATE_CLOSED just
        // once.
        world.pump->DoDisconnect();
        player.expectDisconnect();
        EXPECT_TRUE(player.hasClientEndedStream());
        EXPECT_THAT(world.signalledStates,
                    ElementsAre(XmppEngine::STATE_OPENING, XmppEngine::STATE_OPEN, XmppEngine::STATE_CLOSED));
        EXPECT_EQ(world.lastError, XmppEngine::ERROR_NONE);
        // The tasks need another round of messages to end after the connection has closed.
        world.processMessages();
        EXPECT_TRUE(world.pump->AllTasksEnded());
        // After the end a stanza is refused with an error code, not kept for a later connection.
        EXPECT_EQ(world.pump->SendStanza(buzz::XmlElement(buzz::QN_PRESENCE)), buzz::RESULT_BAD_STATE);
    }
}

TEST(Login, ReportsWhyTheServerRefusedIt) {
    // Pairs what the server does during the login with the error that the client must report for
    // it.
    const std::pair<practice::Server::ConnectionHandler, XmppEngine::Error> cases[] = {
        {[](ClientConnection& player) { player.openStream("<stream xmlns='jabber:client' version='1.0' id='7'>"); },
         XmppEngine::ERROR_VERSION},
        {[](ClientConnection& player) { player.refuseLogin(); }, XmppEngine::ERROR_NOT_AUTHORIZED},
        {[](ClientConnection& player) { player.refuseLogin("missing-username"); }, XmppEngine::ERROR_MISSING_USERNAME},
        {[](ClientConnection& player) { player.refuseLogin("tls_not_supported"); },
         XmppEngine::ERROR_TLS_NOT_SUPPORTED},
        {[](ClientConnection& player) { player.refuseLogin("use_tls"); }, XmppEngine::ERROR_USE_TLS},
        {[](ClientConnection& player) { player.endStreamWithError("conflict"); }, XmppEngine::ERROR_STREAM},
        {[](ClientConnection& player) { player.openStream(), player.endStream(); }, XmppEngine::ERROR_STREAM_CLOSED},
        {[](ClientConnection& player) { player.openStream(), player.send("&"), player.send("<"); },
         XmppEngine::ERROR_MALFORMED_XML},
    };
    // One world serves all cases, so a failed login must leave nothing behind that disturbs the
    // next one. Eight cases, with and without TLS, make 16 logins.
    ClientWorld world;
    for (const auto& [script, error] : cases) {
        world.server.setLoginHandler(script);
        for (const bool use_tls : {true, false}) {
            world.settings.use_tls = use_tls;
            world.connect();
            // Stops the test on failure, because the next case would start while this login is
            // still going on. The error in the message tells which case it was.
            ASSERT_TRUE(world.waitUntil([&] { return world.state() == XmppEngine::STATE_CLOSED; })) << error;
            EXPECT_EQ(world.lastError, error);
            EXPECT_TRUE(world.waitUntil([&] { return world.pump->AllTasksEnded(); }));
        }
    }
}

TEST(Login, SendsNothingToAServerWithAnInvalidCertificate) {
    for (const practice::Certificate certificate :
         {practice::Certificate::WrongHost, practice::Certificate::UnknownCa}) {
        ClientWorld world({.certificate = certificate});
        world.settings.use_tls = true;
        auto socket = std::make_unique<XmppSocket>(world.settings);
        // The socket moves into the world below; this reference lets the test go on reading its
        // state.
        const XmppSocket& connection = *socket;
        // Counts the close events. It is declared after the world and so destroyed first, and
        // has_slots then disconnects it from the signal.
        struct : sigslot::has_slots<> {
            void record(int) { ++count; }
            int count = 0;
        } closes;
        socket->SignalCloseEvent.connect(&closes, &decltype(closes)::record);
        world.connect(std::move(socket));
        // The failure shows in one of two ways: as a close event, or as a socket that is still in
        // STATE_OPEN while the client is already in STATE_OPENING.
        EXPECT_TRUE(world.waitUntil([&] {
            const bool failed_at_once = connection.state() == buzz::AsyncSocket::STATE_OPEN;
            return closes.count > 0 || (failed_at_once && world.state() == XmppEngine::STATE_OPENING);
        }));
        // Even data that is sent explicitly after the failure must not reach the server, neither
        // encrypted nor as plain text.
        world.pump->client()->SendRaw("hello");
        world.processMessages();
        world.closeConnection();
        ClientConnection& player = world.server.waitForConnection();
        player.expectDisconnect();
        // Shows that the client did begin with TLS, so the empty text below does not come from a
        // connection without any attempt.
        EXPECT_TRUE(player.isEncrypted());
        EXPECT_EQ(player.receivedText(), "");
        // None is fine too, since the wait above also accepts a failure without a close event.
        EXPECT_LE(closes.count, 1);
    }
}

TEST(XmppClient, StaysConnectedAfterInvalidOrVeryLongStanzas) {
    const FreshDataFolder folder;
    ClientWorld world;
    world.settings.use_tls = true;
    ClientConnection& server = world.logIn();
    std::string deep;
    // Wraps the text once per round, which gives 128 nested elements inside the message.
    for (int i = 0; i < 128; ++i) deep = "<a>" + deep + "</a>";
    // The second message has a namespace with an encoded line break in it.
    server.send("<message>" + deep + "</message><message><a xmlns='x&#10;y'/></message>");
    // The message is longer than the client reads for one socket event. No later data arrives to wake the client.
    server.send("<message>" + std::string(200'000, 't') + "</message><iq type='get' id='still-there'/>");
    // The reply proves that the client has read past all the stanzas before it. XMPP demands an
    // answer to a request of type "get", so one that nobody handles gets an error.
    EXPECT_EQ(server.expectReply("still-there").attribute("type"), "error");
    EXPECT_EQ(world.state(), XmppEngine::STATE_OPEN);
    // The open connection alone would not tell whether the deep stanza was skipped or passed on.
    EXPECT_NE(engine::readFile(quobi::Log::getInstance()->getLogFileName()).find("Skipped a stanza: too deep"),
              std::string::npos);
}

TEST(XmppClient, ReadsLargeAmountsOfDataInSmallParts) {
    ClientWorld world;
    ClientConnection& server = world.logIn();
    struct : sigslot::has_slots<> {
        void record(const char*, std::size_t length) {
            // Lets data accumulate in the socket.
            if (bytes == 0) std::this_thread::sleep_for(std::chrono::milliseconds(50));
            bytes += length;
        }
        std::size_t bytes = 0;
    } input;
    // Connected after the login, so the bytes of the login are not counted.
    world.pump->client()->SignalLogInput.connect(&input, &decltype(input)::record);
    // 2 << 20 is 2,097,152 bytes. Blanks between stanzas have no meaning in XMPP, so the client
    // has to read them but has nothing to handle.
    constexpr std::size_t kFlood = 2 << 20;
    server.send(std::string(kFlood, ' '));
    std::size_t most_in_one_turn = 0;
    // The lambda keeps the total of its previous call. If the total goes from 65,536 to 131,072
    // between two checks, 65,536 bytes came in that turn.
    EXPECT_TRUE(world.waitUntil([&, before = std::size_t{0}]() mutable {
        most_in_one_turn = std::max(most_in_one_turn, input.bytes - before);
        before = input.bytes;
        return input.bytes == kFlood;
    }));
    // The limit is 65,536 bytes, so the flood takes at least 32 turns, and other messages get
    // their chance in between.
    EXPECT_LE(most_in_one_turn, 64u << 10);
}

TEST(Login, UsesTlsEvenIfTheSettingIsSwitchedOffMeanwhile) {
    ClientWorld world;
    world.settings.use_tls = true;
    world.connect();
    world.settings.use_tls = false;  // The setting is changed during the login.
    // From this state on, a client that followed the changed setting would send its opening as
    // plain text. The round of messages below gives such text the chance to go out before the
    // connection is closed.
    EXPECT_TRUE(world.waitUntil([&] { return world.state() == XmppEngine::STATE_OPENING; }));
    world.processMessages();
    world.closeConnection();
    ClientConnection& player = world.server.waitForConnection();
    player.expectDisconnect();
    EXPECT_EQ(player.receivedText(), "");
}

TEST(Login, FailsImmediatelyWhenTheHostCannotBeResolved) {
    ClientWorld world;
    // With a cached address the resolver below would not be asked.
    talk_base::SocketAddress::clearCache();
    talk_base::SocketAddress::SetResolver([](const std::string&) { return std::vector<talk_base::IPAddress>(); });
    world.connect();
    // Does not stop the test on failure, so the line below is reached and the resolver, which is
    // shared by the whole process, is reset for later tests.
    EXPECT_TRUE(world.waitUntil([&] { return world.pump->AllTasksEnded(); }));
    talk_base::SocketAddress::SetResolver(nullptr);
    // The client goes straight to closed without having opened anything. As no error is set
    // either, the state is the sole sign of the failure.
    EXPECT_THAT(world.signalledStates, ElementsAre(XmppEngine::STATE_CLOSED));
    EXPECT_EQ(world.lastError, XmppEngine::ERROR_NONE);
    EXPECT_TRUE(world.settings.server.ip_address().empty()) << "the next login must resolve the host again";
}

// The client does not report a lost connection. Its owner must detect the timeout and disconnect. The client then
// reports that it is closed.
TEST(Login, ClosesOnceAndEndsAllTasksWhereverTheConnectionBreaks) {
    ClientWorld world;
    world.server.refuseConnections();
    world.connect();
    // Gives the refusal time to arrive. The client still signals nothing, so the one state below
    // comes from DoDisconnect().
    for (int i = 0; i < 20; ++i) world.processMessages();
    world.pump->DoDisconnect();
    EXPECT_THAT(world.signalledStates, ElementsAre(XmppEngine::STATE_CLOSED));
    world.server.acceptConnections();

    for (const bool use_tls : {true, false}) {
        world.settings.use_tls = use_tls;
        bool logged_in = false;
        // Breaks the connection a little later in each round, after 0, 61, 122 bytes with TLS or
        // 0, 17, 34 without, until the login gets through.
        for (std::size_t bytes = 0; !logged_in; bytes += use_tls ? 61 : 17) {
            // Ends the loop if the login does not succeed at all: with TLS after 164 rounds at
            // most, as 163 * 61 = 9943 is the last value below the limit.
            ASSERT_LT(bytes, 10000);
            world.server.setNewConnectionHandler(
                [bytes](ClientConnection& player) { player.disconnectAfterBytes(bytes); });
            world.connect();
            ClientConnection& player = world.server.waitForConnection();
            const auto is_open = [&] { return world.state() == XmppEngine::STATE_OPEN; };
            // The result is not checked, because both outcomes are valid here.
            world.waitUntil([&] { return player.isDisconnected() || is_open(); });
            world.processMessages();
            // Has to be read before DoDisconnect(), which closes the client in either case.
            logged_in = is_open();
            world.pump->DoDisconnect();
            EXPECT_EQ(world.state(), XmppEngine::STATE_CLOSED);
            EXPECT_EQ(std::count(world.signalledStates.begin(), world.signalledStates.end(), XmppEngine::STATE_CLOSED),
                      1);
            world.processMessages();
            EXPECT_TRUE(world.pump->AllTasksEnded());
        }
    }
}

TEST(XmppThread, LogsInAndDisconnectsOnItsOwnThread) {
    practice::Server server;
    // There is no ClientWorld here, so the test itself makes the client accept the certificate of
    // the practice server. This must happen before the login.
    quobi::deploymentConfig().set("server", "extra_roots", practice::testCaCertificatePath());
    buzz::XmppClientSettings settings;
    settings.user = "anna";
    settings.host = "quiz.test";
    settings.password = talk_base::CryptString("secret");
    settings.use_tls = true;
    settings.server = talk_base::SocketAddress("localhost", server.port());

    XmppThread thread;
    // The settings are handed over before the thread starts to run.
    thread.Login(settings);
    thread.Start();
    ClientConnection& player = server.waitForLogin();
    EXPECT_EQ(player.login().password, "secret");
    // The client does not know this query and must answer with an error, which shows that its
    // thread still reads and replies after the login.
    EXPECT_EQ(player.expectReply(player.push("<query xmlns='new:thing'/>")).attribute("type"), "error");
    thread.Disconnect();
    player.expectDisconnect();
    EXPECT_TRUE(player.hasClientEndedStream());
}

TEST(PreAuthLogin, ReportsTheErrorOfItsPreAuthenticator) {
    // A pre-authenticator that has already failed, with 7 as a code that is easy to recognize.
    struct RefusingAuth : XmppAuth {
        using XmppAuth::XmppAuth;
        bool IsAuthorized() const override { return false; }
        bool HadError() const override { return true; }
        int GetError() const override { return 7; }
    };
    struct StateRecorder : XmppPumpNotify {
        void OnStateChange(XmppEngine::State now) override {
            state = now;
            // The error is fetched during the callback, as the test does not own the login and so
            // does not rely on it after the wait.
            if (state == XmppEngine::STATE_CLOSED) error = login->GetError(&subcode);
        }
        const buzz::PreAuthLogin* login = nullptr;
        XmppEngine::State state{};
        XmppEngine::Error error{};
        int subcode = 0;
    } recorder;
    ClientWorld world;
    XmppPump pump(&recorder);
    auto* const login = new buzz::PreAuthLogin(pump, world.settings, std::make_unique<XmppSocket>(world.settings),
                                               std::make_unique<RefusingAuth>(world.settings));
    // Must come before Start(), because the callback uses this pointer.
    recorder.login = login;
    login->Start();
    EXPECT_TRUE(world.waitUntil([&] { return recorder.state == XmppEngine::STATE_CLOSED; }));
    EXPECT_EQ(recorder.error, XmppEngine::ERROR_AUTH_FAILED);
    // The code of the pre-authenticator comes through unchanged, next to the general error.
    EXPECT_EQ(recorder.subcode, 7);
}

}  // namespace
