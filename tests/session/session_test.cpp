/*
 * Drives a CJabber session against a practice server and checks what the game would see: logins,
 * logouts, time-outs, requests and replies. A SessionWorld joins the session, its settings, the
 * server and a clock that the tests advance by hand, so that time-outs of many seconds need no
 * real waiting. A typical test sets a login handler, starts a login, acts on the returned
 * ClientConnection and then compares the text from waitForLogout. Server settings and handlers
 * must be in place before the login starts. The session works on other threads, so the tests wait
 * for a condition or a thread before they check a result or move the clock.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "protocol/game/table_requests.h"
#include "session/guest_id.h"
#include "session/session_world.h"
#include "support/unresponsive_server.h"

namespace {

using practice::ClientConnection;
using testing::HasSubstr;
using testing::Not;

// Returns a function that sends a request to the table. Its namespace is "yarvel:iq:leavetable".
std::function<void()> makeLeaveRequest(const std::string& table) {
    // The table name is captured by value because the function runs later, when the caller's
    // string may be gone. The request itself is also created only at that time, on the thread that
    // runs the function.
    return [table] {
        auto* request = new game_tasks::LeaveGameTask;
        request->LeaveGame(buzz::Jid(table));
        request->Start();
    };
}

TEST(Session, LogsInAGuestOverTls) {
    // This has to stay above the SessionWorld: as long as there is no session, asking for the
    // instance must throw.
    EXPECT_THROW(CJabber::getInstance(), JabberException);
    SessionWorld world;
    EXPECT_EQ(world.session->GetJabberState(), 0);
    EXPECT_TRUE(world.session->IsLoggedOut());

    world.settings.use_tls = true;
    world.session->LoginGuest("device-1");
    world.session->LoginGuest("device-2");  // has no effect, because the first login has begun
    ClientConnection& server = world.server.waitForLogin();
    const practice::Login login = server.login();
    // For a guest login with only an ID, the user name is a hash and the password is the plain ID.
    // The password also proves that the first login won, as the second one would have sent
    // "device-2".
    EXPECT_EQ(login.user, "d111f50a599b0a9fe3ef9e1c6b68ec88");
    EXPECT_EQ(login.password, "device-1");
    EXPECT_TRUE(server.isEncrypted());

    ASSERT_TRUE(world.waitUntil([&] { return world.loginCount == 1; }));
    EXPECT_TRUE(world.session->IsLoggedIn());
    EXPECT_EQ(world.session->GetMyJid().node(), login.user);
    EXPECT_EQ(quobi::sessionInfo().getLoginType(), quobi::LoginType::Guest);
    const std::string presence = server.expectStanza("presence").source;
    EXPECT_THAT(presence, HasSubstr("<status>Available</status>"));
    // The presence must not contain the word at all, neither as an element nor in any other text.
    EXPECT_THAT(presence, Not(HasSubstr("show")));
}

TEST(Session, UsesTheRightCredentialsForEachLoginType) {
    // One way to log in, with the login type, user name and password it should lead to, joined by
    // spaces.
    struct Kind {
        std::function<void(CJabber&)> logs_in;
        std::string credentials;
    };
    const std::string hashed = quobi::md5("anna");
    // The ID is hashed for a guest without a password and for Google. A guest with a password and
    // a Facebook user keep their name as it is, so the same "anna" reaches the server in two
    // forms.
    const Kind kinds[] = {
        {[](CJabber& session) { session.LoginGuest("anna"); }, "guest " + hashed + " anna"},
        {[](CJabber& session) { session.LoginGuest("anna", "secret"); }, "guest anna secret"},
        {[](CJabber& session) { session.LoginGoogle("anna", "token"); }, "google " + hashed + " token"},
        {[](CJabber& session) { session.LoginFacebook("anna", "token"); }, "facebook anna token"},
    };
    SessionWorld world;
    for (const Kind& kind : kinds) {
        kind.logs_in(*world.session);
        const practice::Login login = world.server.waitForLogin().login();
        EXPECT_EQ(world.session->getLoginTypeValue() + " " + login.user + " " + login.password, kind.credentials);
        EXPECT_TRUE(world.session->isMainThreadActive());
        // The session is shared by all kinds, and a login has no effect while another is under
        // way. Clear must therefore have stopped the main thread by the time it returns, or the
        // next kind could not start.
        world.session->Clear(false);
        EXPECT_FALSE(world.session->isMainThreadActive());
    }
}

// One way in which the server can end a login, and what the session must report and remember
// afterwards.
struct LoginEnd {
    const char* name;
    bool is_stream_open;  // whether the stream is open when the login ends
    std::function<void(ClientConnection&)> server_action;
    // Two numbers from the logout signal, followed by the advice to the game. For example, "2 1
    // stay out" is expected after a system-shutdown error, while a conflict error gives "2 0 stay
    // out".
    const char* expected_logout;
    bool keeps_server_address;
};
// GoogleTest finds this function through the namespace of its argument and prints the name in
// failure messages instead of the raw bytes of the struct. It must stay in the same namespace as
// LoginEnd.
void PrintTo(const LoginEnd& end, std::ostream* out) { *out << end.name; }

class SessionEnd : public testing::TestWithParam<LoginEnd> {};

TEST_P(SessionEnd, ReportsItsErrorAndRemovesAFailedServerAddress) {
    const LoginEnd& end = GetParam();
    SessionWorld world;
    // The cache now holds the server's address under a second host name too.
    talk_base::SocketAddress::AddCachedHost("other.test", world.address);
    // With an open stream, the action runs once on a connection that is already logged in.
    // Otherwise it becomes the login handler, which must be set before the login starts, or the
    // server could answer in its usual way first.
    if (end.is_stream_open) {
        end.server_action(world.logIn());
    } else {
        world.server.setLoginHandler(end.server_action);
        world.session->LoginGuest("device-1");
    }
    EXPECT_EQ(world.waitForLogout(), end.expected_logout);
    EXPECT_EQ(world.knowsServerAddress(), end.keeps_server_address);
    EXPECT_EQ(world.session->GetJabberState(), 0);
    EXPECT_EQ(world.session->getLoginType(), quobi::LoginType::None);

    // The failing handler is still installed and would also end the next login, so an accepting
    // one replaces it. The round trip after the login leaves time for a late second report of the
    // old logout, which would then show up in the list.
    world.server.setLoginHandler([](ClientConnection& player) { player.acceptLogin(); });
    world.logIn();
    world.waitForRoundTrip();
    EXPECT_TRUE(world.logouts.empty());
}

// The moment of an error matters, not only its kind: system-shutdown gives "2 1 stay out" both
// times, but the address is dropped when the stream was open and kept during the login. A lost or
// reset connection keeps the address, while an orderly end of the stream drops it. Only the plain
// refusal advises the game to log in again.
const std::vector<LoginEnd> kLoginEnds = {
    {"Rejected", false, [](ClientConnection& player) { player.refuseLogin(); }, "4 0 log in again", true},
    {"TemporaryError", false, [](ClientConnection& player) { player.refuseLogin("temporary-auth-failure"); },
     "6 0 stay out", true},
    {"StreamErrorDuringLogin", false, [](ClientConnection& player) { player.endStreamWithError("conflict"); },
     "2 0 stay out", true},
    {"Replaced", true,
     [](ClientConnection& player) { player.endStreamWithError("conflict", "Replaced by new connection"); },
     "2 0 stay out", false},
    {"ShutDown", true, [](ClientConnection& player) { player.endStreamWithError("system-shutdown"); }, "2 1 stay out",
     false},
    {"ShutDownDuringLogin", false, [](ClientConnection& player) { player.endStreamWithError("system-shutdown"); },
     "2 1 stay out", true},
    {"ConnectionLoss", true, [](ClientConnection& player) { player.disconnect(); }, "8 0 stay out", true},
    {"ConnectionReset", true, [](ClientConnection& player) { player.disconnectWithTcpReset(); }, "8 0 stay out", true},
    {"OldVersion", false,
     [](ClientConnection& player) { player.openStream("<stream xmlns='jabber:client' version='1.0' id='7'>"); },
     "3 0 stay out", true},
    {"TlsNotSupported", false, [](ClientConnection& player) { player.refuseLogin("tls_not_supported"); },
     "13 0 stay out", false},
    {"TlsRequired", false, [](ClientConnection& player) { player.refuseLogin("use_tls"); }, "14 0 stay out", false},
    {"StreamEndDuringLogin", false, [](ClientConnection& player) { player.endStream(); }, "9 0 stay out", false},
    {"StreamEnd", true, [](ClientConnection& player) { player.endStream(); }, "9 0 stay out", false},
    {"InvalidXml", true, [](ClientConnection& player) { player.send("&<"); }, "1 0 stay out", false},
};
// The names become part of the test names, such as
// All/SessionEnd.ReportsItsErrorAndRemovesAFailedServerAddress/Replaced. GoogleTest requires them
// to be unique and to consist of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(All, SessionEnd, testing::ValuesIn(kLoginEnds),
                         [](const auto& info) { return std::string(info.param.name); });

TEST(Session, LogsOutAndCanLogInAgain) {
    for (const bool relogin : {true, false}) {
        SessionWorld world;
        ClientConnection& server = world.logIn();
        world.session->DoLogout(relogin);
        // The second call must not cause a second logout. The check for an empty list at the end
        // of the loop would find it.
        world.session->DoLogout(relogin);
        EXPECT_EQ(world.waitForLogout(), relogin ? "0 0 log in again" : "0 0 stay out");
        EXPECT_TRUE(world.knowsServerAddress());
        // Waiting for the disconnect first makes the next check meaningful: by then, the end of
        // the stream must have arrived if the client sent one.
        server.expectDisconnect();
        EXPECT_TRUE(server.hasClientEndedStream());
        world.logIn();
        world.waitForRoundTrip();
        EXPECT_TRUE(world.logouts.empty());
    }
}

// The login has succeeded on its own thread, but the main thread has not run a frame since.
TEST(Session, CanLogOutBeforeTheMainThreadHandlesTheLogin) {
    for (const bool relogin : {true, false}) {
        SessionWorld world;
        world.session->LoginGuest("device-1");
        // The step function is empty, so the main thread runs nothing while it waits.
        // world.waitUntil would let it handle the login, and the case under test would be gone.
        ASSERT_TRUE(stepUntil([&] { return world.session->IsLoggedIn(); }, [] {}));
        world.session->DoLogout(relogin);
        EXPECT_EQ(world.waitForLogout(), relogin ? "0 0 log in again" : "0 0 stay out");
    }
}

// Records the signals for maintenance, timeouts and the end of a login, in their order.
struct SignalRecorder : sigslot::has_slots<> {
    // The base class has_slots breaks these connections when the recorder is destroyed, so a
    // recorder may be gone before its session. A failed packet receipt is recorded with its own
    // text, the other two signals with a fixed word.
    explicit SignalRecorder(CJabber& session) {
        session.SignalMaintenance.connect(this, &SignalRecorder::onMaintenance);
        session.SignalPacketReceiptFailed.connect(this, &SignalRecorder::recordSignal);
        session.SignalLoggedOut.connect(this, &SignalRecorder::onLoggedOut);
    }
    void onMaintenance() { recordSignal("maintenance"); }
    void onLoggedOut(int, int, bool) { recordSignal("end"); }
    void recordSignal(const std::string& text) { records.push_back(text); }

    std::vector<std::string> records;
};

TEST(Session, ReportsServerMaintenanceWhenNoServerAddressIsLeft) {
    SessionWorld world;
    SignalRecorder signals(*world.session);
    // The end of an open stream removes the server's address, as in the StreamEnd case above. It
    // was the only one, so maintenance must be reported, and that before the end of the login.
    world.logIn().endStream();
    world.waitForLogout();
    EXPECT_THAT(signals.records, testing::ElementsAre("maintenance", "end"));
}

TEST(Session, ReportsServerMaintenanceWhenANumericHostAcceptsNoLogin) {
    SessionWorld world;
    // A numeric host needs no look-up and thus no entry in the cache. The empty cache alone must
    // not count as maintenance here; what decides is whether the server accepted the login.
    world.settings.server = talk_base::SocketAddress("127.0.0.1", world.server.port());
    talk_base::SocketAddress::clearCache();
    SignalRecorder signals(*world.session);
    world.logIn().endStream();
    world.waitForLogout();
    EXPECT_THAT(signals.records, testing::ElementsAre("end"));

    // Now the stream ends before the login is accepted, which does count as maintenance. The
    // recorder keeps its earlier entry, so the list below starts with the "end" of the first
    // login.
    world.server.setLoginHandler([](ClientConnection& player) { player.endStream(); });
    world.session->LoginGuest("device-1");
    world.waitForLogout();
    EXPECT_THAT(signals.records, testing::ElementsAre("end", "maintenance", "end"));
}

TEST(Session, ChangeBetweenTlsAndAPlainConnectionIsNotReportedAsServerMaintenance) {
    for (const char* request : {"tls_not_supported", "use_tls"}) {
        SCOPED_TRACE(request);
        SessionWorld world;
        SignalRecorder signals(*world.session);
        // Both refusals remove the server's address, as the cases TlsNotSupported and TlsRequired
        // show. Without a special rule, the empty cache would look like maintenance.
        world.server.setLoginHandler([request](ClientConnection& player) { player.refuseLogin(request); });
        world.session->LoginGuest("device-1");
        world.waitForLogout();
        EXPECT_THAT(signals.records, testing::ElementsAre("end"));
    }
}

TEST(Session, StopsLoggingInWithoutDelayWhenTheServerClosesTheConnection) {
    for (const bool refused : {true, false}) {
        SessionWorld world;
        // Covers two ways to fail: the connection is refused outright, or it is accepted and
        // closed during the login. The clock is not advanced, so the logout cannot come from a
        // time-out.
        if (refused) world.server.refuseConnections();
        world.server.setLoginHandler([](ClientConnection& player) { player.disconnect(); });
        world.session->LoginGuest("device-1");
        EXPECT_EQ(world.waitForLogout(), "0 0 stay out");
        EXPECT_FALSE(world.knowsServerAddress());
    }
}

// A situation in which the server stays silent, and the time after which the session must give up.
struct TimeoutCase {
    const char* name;
    // The session must survive one second less than this and be logged out six seconds after that
    // check. For 15, it is still active after 14 seconds and has ended after 20.
    int seconds;
    // Brings the session to the point where the time-out is running. It must not return earlier,
    // because the test moves the clock right afterwards.
    std::function<void(SessionWorld&)> start;
    const char* expected_signal;
};
void PrintTo(const TimeoutCase& timeoutCase, std::ostream* out) { *out << timeoutCase.name; }

class SessionTimeout : public testing::TestWithParam<TimeoutCase> {};

TEST_P(SessionTimeout, DisconnectsAndDiscardsTheServerAddress) {
    const TimeoutCase& timeoutCase = GetParam();
    SessionWorld world;
    talk_base::SocketAddress::AddCachedHost("other.test", world.address);
    SignalRecorder signals(*world.session);
    timeoutCase.start(world);
    // Lets the login thread finish its work before the clock jumps. A time-out that started only
    // after the jump would be measured from the wrong moment.
    world.waitForLoginThread();

    world.clock.Advance((timeoutCase.seconds - 1) * 1000);
    world.waitForLoginThread();
    world.waitForRoundTrip();
    EXPECT_TRUE(world.logouts.empty());
    EXPECT_FALSE(world.session->IsLoggedOut());
    // The timeouts of tasks are checked every five seconds.
    world.clock.Advance(6000);
    EXPECT_EQ(world.waitForLogout(), "0 0 stay out");
    EXPECT_FALSE(world.knowsServerAddress());
    // The list must match exactly, so two requests that expire together may still cause only one
    // time-out signal and one end.
    EXPECT_THAT(signals.records, testing::ElementsAre(timeoutCase.expected_signal, "end"));
}

// The expected text of the last case contains the type name as GCC and Clang encode it, with the
// length before each part: 10 for game_tasks and 13 for LeaveGameTask. Renaming the class or its
// namespace changes this text.
const std::vector<TimeoutCase> kTimeoutCases = {
    {"Connecting", 15,
     [](SessionWorld& world) {
         // Static, so that the server still exists after this function has returned and the
         // session goes on trying to connect to its port.
         static const UnresponsiveServer unresponsiveServer;
         world.settings.server = talk_base::SocketAddress("localhost", unresponsiveServer.port());
         world.session->LoginGuest("device-1");
         world.waitUntil([&] { return world.stateChangeCount > 0; });  // The connection timeout has started.
     },
     "timeout task name:  nullptr"},
    {"Login", 30,
     [](SessionWorld& world) {
         world.server.setLoginHandler([](ClientConnection&) {});
         world.session->LoginGuest("device-1");
         // The client is connected, and the timeout of the login has started.
         world.waitUntil([&] { return world.stateChangeCount > 1; });
     },
     "timeout task name:  nullptr"},
    {"Ping", 30,
     [](SessionWorld& world) {
         // The handler sends no reply, so the login succeeds but the stanzas of this namespace
         // stay unanswered.
         world.server.on("google:relay", [](ClientConnection&, const practice::Element&) {});
         world.logIn();
     },
     "timeout task name:  nullptr"},
    {"Request", 30,
     [](SessionWorld& world) {
         ClientConnection& server = world.logIn();
         world.session->StartNotifierTask(makeLeaveRequest("table@quiz.test"));
         // Both requests time out at the same moment, but the login must end only once.
         world.session->StartNotifierTask(makeLeaveRequest("table@quiz.test"));
         // Both requests must have reached the server before the clock moves, so that both are
         // waiting for a reply when the time runs out.
         server.expectStanza("yarvel:iq:leavetable");
         server.expectStanza("yarvel:iq:leavetable");
         // The server still sends small messages, but no reply.
         server.expectReply(server.push("<query xmlns='nobody:listens'>" + std::string(3000, 'x') + "</query>"));
     },
     "timeout task name: N10game_tasks13LeaveGameTaskE"},
};
INSTANTIATE_TEST_SUITE_P(All, SessionTimeout, testing::ValuesIn(kTimeoutCases),
                         [](const auto& info) { return std::string(info.param.name); });

// The connection receives 1,500 bytes per second. With TLS, it then takes 11 seconds until the client can read the next
// part of the message.
TEST(Session, StaysLoggedInWhileALargeMessageArrives) {
    for (const bool use_tls : {true, false}) {
        SCOPED_TRACE(use_tls);
        SessionWorld world;
        world.settings.use_tls = use_tls;
        // A TLS record holds up to 16,384 bytes and can be decrypted only as a whole. At 1,500
        // bytes per second, this takes about 11 seconds, during which the client gets no new data
        // although bytes arrive.
        ClientConnection& server = world.logIn();
        // Plays the given time in steps of five seconds. Each step lets through the bytes for that
        // time, for example 7,500 at 1,500 per second, and waits for the server and then the
        // client to handle them before the clock moves. The seconds should be a multiple of five:
        // 12 would be played as 15.
        const auto receive = [&](int bytes_per_second, int seconds) {
            for (; seconds > 0; seconds -= 5) {
                server.limitOutput(bytes_per_second * 5);
                world.server.runOnServerThread([] {});
                world.waitForLoginThread();
                world.clock.Advance(5000);
                world.waitForLoginThread();
            }
        };
        const auto sendRequestAndLargePush = [&] {
            world.session->StartNotifierTask(makeLeaveRequest("t@quiz.test"));
            const practice::Element request = server.expectStanza("yarvel:iq:leavetable");
            // The output is blocked before the push, so that no part of the message gets through
            // until receive allows it.
            server.limitOutput(0);
            server.push("<query xmlns='quobi:game:contacts'>" + std::string(100'000, 'x') + "</query>");
            return request;
        };
        const practice::Element request = sendRequestAndLargePush();
        // The steps up to the 15 seconds below let through 60,000, 22,500 and 22,500 bytes,
        // together 105,000, which is enough for the message of just over 100,000. The request
        // waits 140 seconds in all before its answer, but the connection is never silent for 30
        // seconds in a row.
        receive(0, 20);
        receive(1500, 40);
        for (int bursts = 0; bursts < 3; ++bursts) {
            receive(1500, 5);
            receive(0, 10);
        }
        receive(1500, 15);
        receive(0, 20);
        EXPECT_TRUE(world.session->IsLoggedIn()) << "the reply may follow the message";
        server.answer(request);
        receive(1500, 35);
        EXPECT_TRUE(world.session->IsLoggedIn());

        // This request is never answered. Only about 60,000 bytes of the message arrive before the
        // silence: after 20 seconds the login must still stand, after 30 it must have ended.
        sendRequestAndLargePush();
        receive(1500, 40);
        receive(0, 20);
        EXPECT_TRUE(world.session->IsLoggedIn());
        receive(0, 10);
        EXPECT_EQ(world.waitForLogout(), "0 0 stay out") << "the connection has been silent for 30 seconds";
    }
}

// After a restart of the server, each login may take long.
TEST(Session, WaitsLongerForTheServerFromTheThirdLoginOn) {
    SessionWorld world;
    const auto expectTimeoutAfter = [&](int seconds) {
        // Must be read before the login starts. Two further state changes then show that the
        // client is connected and waits for the login, as in the Login case of the time-outs
        // above.
        const int state_changes = world.stateChangeCount;
        world.session->LoginGuest("device-1");
        world.waitUntil([&] { return world.stateChangeCount > state_changes + 1; });  // The time-out has started.
        world.clock.Advance((seconds - 1) * 1000);
        world.waitForRoundTrip();
        EXPECT_TRUE(world.logouts.empty()) << seconds;
        world.clock.Advance(1000);
        world.waitForLogout();
    };
    // The second round expects 30, 30 and 60 seconds again, which proves that the successful login
    // at the end of the first round has reset the count.
    for (int times = 0; times < 2; ++times) {
        world.server.refuseConnections();  // These attempts do not count, because they do not reach the server.
        for (int attempt = 0; attempt < 2; ++attempt) {
            world.session->LoginGuest("device-1");
            world.waitForLogout();
        }
        world.server.acceptConnections();
        world.server.setLoginHandler([](ClientConnection&) {});
        expectTimeoutAfter(30);
        expectTimeoutAfter(30);
        expectTimeoutAfter(60);
        // A logout during the login is neither a success nor a reset, so the next login still gets
        // 60 seconds.
        world.session->LoginGuest("device-1");
        world.session->DoLogout(true);
        world.waitForLogout();
        expectTimeoutAfter(60);  // Only a successful login shows that the server is fast again.
        world.server.setLoginHandler([](ClientConnection& player) { player.acceptLogin(); });
        world.logIn().endStream();
        world.waitForLogout();
    }
}

TEST(Session, CanLogInAgainAfterTheNetworkWasLost) {
    SessionWorld world;
    world.runPostedFunctions();  // The session observes the network from the first frame on.
    ClientConnection& before = world.logIn();
    // The server falls silent first, so that the old connection behaves as if the network were
    // gone and the logout below cannot count on an answer.
    before.stopSending();
    ASSERT_TRUE(world.knowsServerAddress());
    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(false);
    // The change of the network is handled in a function posted to the main thread, so the address
    // is still known until this call.
    world.runPostedFunctions();
    EXPECT_FALSE(world.knowsServerAddress()) << "the address may differ in the next network";
    world.session->DoLogout(false);
    EXPECT_EQ(world.waitForLogout(), "0 0 stay out");

    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(true);
    world.logIn();
    EXPECT_TRUE(world.session->IsLoggedIn());
}

TEST(Session, SendsRequestsInTheOrderInWhichTheyWereMade) {
    SessionWorld world;
    ClientConnection& server = world.logIn();
    for (int number = 0; number < 10; ++number) {
        // The function is accepted while the session is logged in; DropsRequestsUnlessLoggedIn
        // covers the opposite.
        EXPECT_TRUE(world.session->StartNotifierTask(makeLeaveRequest("t" + std::to_string(number) + "@quiz.test")));
    }
    for (int number = 0; number < 10; ++number) {
        EXPECT_EQ(server.expectStanza("yarvel:iq:leavetable").attribute("to"),
                  "t" + std::to_string(number) + "@quiz.test");
    }
}

TEST(Session, SendsPendingRequestsBeforeALogout) {
    SessionWorld world;
    ClientConnection& server = world.logIn();
    std::atomic<bool> isBusy = true;
    // Blocks the thread that runs the requests, so that the leave request and the logout both
    // queue up behind it. The function holds a reference to the local flag, so the test has to
    // release it before it returns.
    world.session->StartNotifierTask([&] { isBusy.wait(true); });
    world.session->StartNotifierTask(makeLeaveRequest("t@quiz.test"));
    world.session->DoLogout(true);
    // The flag must change before the notification, because a woken waiter reads it again and goes
    // on sleeping if it is still true.
    isBusy = false;
    isBusy.notify_one();
    EXPECT_EQ(server.expectStanza("yarvel:iq:leavetable").attribute("to"), "t@quiz.test");
    server.expectDisconnect();
}

// Holds a login inside the look-up of its host name until the test supplies the result. The
// constructor returns only when the resolver has been called, so each test begins in the middle of
// the look-up. Each test must call finishLookup, or the resolver would stay blocked.
class HostNameLookup : public testing::Test {
protected:
    HostNameLookup() {
        // The static members keep their values from one test to the next, so they are reset before
        // the resolver can use them. The cache is emptied as well, since a known address would
        // make the look-up unnecessary.
        count = 0;
        may_answer = false;
        talk_base::SocketAddress::clearCache();
        talk_base::SocketAddress::SetResolver([](const std::string&) {
            ++count;
            count.notify_one();
            may_answer.wait(false);
            return addresses;
        });
        world.session->LoginGuest("device-1");
        count.wait(0);
    }
    // Runs before the world is destroyed, as members are destroyed after the body of the
    // destructor.
    ~HostNameLookup() override { talk_base::SocketAddress::SetResolver(nullptr); }

    void finishLookup(std::vector<talk_base::IPAddress> result) {
        // The result must be stored before the flag is set. The flag is atomic and passes the
        // vector on to the resolver's thread, which reads it without a lock.
        addresses = std::move(result);
        may_answer = true;
        may_answer.notify_all();
    }

    SessionWorld world;
    static inline std::atomic<int> count;

private:
    static inline std::atomic<bool> may_answer;
    static inline std::vector<talk_base::IPAddress> addresses;
};

// The player may put the game into the background while the host name cannot be resolved, for example without a
// network.
TEST_F(HostNameLookup, CanBeInterruptedByALogout) {
    world.session->DoLogout(true);
    finishLookup({});
    EXPECT_EQ(world.waitForLogout(), "0 0 log in again");
    EXPECT_EQ(count, 1) << "a failed look-up is not repeated in the same login";
    // The resolver is still installed and would now return an empty list at once, so the next
    // login needs an address in the cache.
    world.addServerAddress();
    world.logIn();
    EXPECT_TRUE(world.logouts.empty());
}

TEST_F(HostNameLookup, LeavesTheFullTimeForTheConnection) {
    // Longer than the 15 seconds allowed for connecting, so the login would fail if the time of
    // the look-up were counted.
    world.clock.Advance(18'000);
    finishLookup({world.address});
    // Also stops at a logout, so that a failure shows at once and not only when the waiting time
    // is over.
    EXPECT_TRUE(world.waitUntil([&] { return world.loginCount > 0 || !world.logouts.empty(); }));
    EXPECT_TRUE(world.session->IsLoggedIn());
}

// The server does not read for a while. The socket buffers are full in both directions, so that the last request cannot
// be sent completely.
TEST(Session, LogoutWaitsAtMostOneSecondForUnsentRequests) {
    for (const bool use_tls : {true, false}) {
        SessionWorld world;
        world.settings.use_tls = use_tls;
        // Logs in, fills the connection in both directions and starts a logout that cannot finish.
        // The return type is written out because the lambda would otherwise return a copy of the
        // connection.
        const auto log_out = [&]() -> ClientConnection& {
            ClientConnection& server = world.logIn();
            world.server.setReceiving(false);
            std::atomic<bool> isBusy = true;
            // Holds back the client while the picture, the leave request and the logout are queued
            // in this order and the server fills the other direction.
            world.session->StartNotifierTask([&] { isBusy.wait(true); });
            world.session->SetVCard({.raw_picture = std::string(3'000'000, 'x')});
            world.session->StartNotifierTask(makeLeaveRequest("t@quiz.test"));
            world.session->DoLogout(true);
            server.push("<query xmlns='yarvel:iq:question'>" + std::string(1'000'000, 'x') + "</query>");
            world.server.runOnServerThread([] {});  // Waits until the server has sent the push.
            isBusy = false;
            isBusy.notify_one();
            EXPECT_TRUE(world.waitUntil([&] { return !world.session->IsLoggedIn(); }));
            world.waitForRoundTrip();
            return server;
        };
        ClientConnection& server = log_out();
        // The session no longer counts as logged in, but the logout must not be reported while
        // requests are still unsent and the second has not passed.
        EXPECT_TRUE(world.logouts.empty());
        world.server.setReceiving(true);
        EXPECT_EQ(world.waitForLogout(), "0 0 log in again");
        EXPECT_EQ(server.expectStanza("yarvel:iq:leavetable").attribute("to"), "t@quiz.test");
        EXPECT_TRUE(server.hasClientEndedStream());

        // This time the server does not read again, so only the clock can end the wait. The
        // requests are given up after one second.
        log_out();
        world.clock.Advance(1000);
        EXPECT_EQ(world.waitForLogout(), "0 0 log in again");

        // The previous round left the server not reading, and it could not handle the new login
        // like this.
        world.server.setReceiving(true);
        log_out();
        // Must return although data is still unsent and the clock does not move.
        world.session->Clear(false);  // called when the program ends
    }
}

TEST(Session, SendsALargeRequestCompletelyWhenTheServerReadsSlowly) {
    SessionWorld world;
    practice::ClientConnection& server = world.logIn();
    world.server.setReceiving(false);
    world.session->SetVCard({.raw_picture = std::string(6'000'000, 'x')});
    world.waitForRoundTrip();
    world.server.setReceiving(true);
    // The picture arrives as text, which is longer than its raw bytes. Base64, for example, makes
    // 8,000,000 characters out of 6,000,000 bytes.
    EXPECT_GT(server.expectStanza("quobi:game:vcards")["query"]["vcard"]["PHOTO"]["BINVAL"].text.size(), 6'000'000u);
}

TEST(Session, DropsRequestsUnlessLoggedIn) {
    SessionWorld world;
    std::atomic<int> runs = 0;
    // Returns whether the session accepted the function. The counter shows at the end that a
    // rejected function was not kept and run later either.
    const auto offer = [&] { return world.session->StartNotifierTask([&] { ++runs; }); };
    EXPECT_FALSE(offer());
    // The handler does nothing, so the login stays open until the test itself accepts it below.
    // This gives time for an offer in the middle of the login.
    world.server.setLoginHandler([](ClientConnection&) {});
    world.session->LoginGuest("device-1");
    ClientConnection& server = world.server.waitForConnection();
    server.login();
    EXPECT_FALSE(offer());
    server.acceptLogin();
    ASSERT_TRUE(world.waitUntil([&] { return world.session->IsLoggedIn(); }));
    server.endStream();
    ASSERT_TRUE(world.waitUntil([&] { return !world.session->IsLoggedIn(); }));
    EXPECT_FALSE(offer());
    world.waitForLogout();
    EXPECT_FALSE(offer());
    EXPECT_EQ(runs, 0);
}

TEST(Session, DoesNotReportThePreviousLogoutDuringTheNextLogin) {
    SessionWorld world;
    world.logIn();
    world.session->Clear(false);
    EXPECT_EQ(world.session->getLoginType(), quobi::LoginType::None);

    world.logIn();
    const int logins = world.loginCount;
    world.session->DoLogout(false);
    // No LoginGuest follows, yet another login is expected: with true, Clear logs in again by
    // itself. The logout requested just before must be dropped, or the game would take it for the
    // end of the new login.
    world.session->Clear(true);  // before the game is notified of the logout
    ASSERT_TRUE(world.waitUntil([&] { return world.loginCount > logins; }));
    world.waitForRoundTrip();
    EXPECT_TRUE(world.logouts.empty());
    EXPECT_TRUE(world.session->IsLoggedIn());
}

TEST(Session, WaitsLongerAfterEachRejectedLogin) {
    SessionWorld world;
    world.server.setLoginHandler([](ClientConnection& player) { player.refuseLogin(); });
    const auto fail = [&] {
        world.session->LoginGuest("device-1");
        return world.waitForLogout();
    };
    EXPECT_EQ(fail(), "4 0 log in again");
    EXPECT_EQ(world.session->LoginDelayMilliseconds(), 0);
    // The first rejection allows an immediate new attempt. From the second on, the delay doubles
    // from 1 to 32 seconds and then stays at 60 instead of reaching 64. The session only reports
    // the delay and does not enforce it: the attempts here follow each other without moving the
    // clock.
    for (const int seconds : {1, 2, 4, 8, 16, 32, 60, 60}) {
        EXPECT_EQ(fail(), "4 0 stay out");
        EXPECT_EQ(world.session->LoginDelayMilliseconds(), seconds * 1000);
    }
    world.server.setLoginHandler([](ClientConnection& player) { player.acceptLogin(); });
    ClientConnection& server = world.logIn();
    // A login that lasted 30 seconds counts as a success, so its end causes no delay. The next
    // test shows the opposite, where the server ends each login at once.
    world.clock.Advance(30'000);
    server.endStream();
    world.waitForLogout();
    EXPECT_EQ(world.session->LoginDelayMilliseconds(), 0);
}

TEST(Session, WaitsLongerAfterEachLoginThatTheServerEndsImmediately) {
    for (const bool relogin : {true, false}) {
        SessionWorld world;
        // Accepted logins count as failures here, because the stream ends without any time
        // passing. The delay starts at zero and then grows as it does after rejections.
        for (const int seconds : {0, 1, 2, 4}) {
            world.logIn().endStream();
            world.waitForLogout();
            EXPECT_EQ(world.session->LoginDelayMilliseconds(), seconds * 1000);
        }
        world.logIn();
        world.session->DoLogout(relogin);
        world.waitForLogout();
        EXPECT_EQ(world.session->LoginDelayMilliseconds(), 0) << "a logout by the player is no failure";
    }
}

TEST(Session, CreatesAPermanentGuestIdWhenTheDeviceHasNoId) {
    const SessionWorld world;
    const std::string id = LoadOrCreateGuestId("");
    EXPECT_EQ(id.size(), 32);
    // The second call must return the same ID, so it is saved when it is created.
    EXPECT_EQ(LoadOrCreateGuestId(""), id);
    EXPECT_EQ(LoadOrCreateGuestId("device-1"), id) << "the saved ID is used even if the device has an ID later";
}

// Keeps only the latest reply, as a short text. A new signal overwrites it, so a test has to wait
// for one reply before it causes the next.
struct ReplyRecorder : sigslot::has_slots<> {
    explicit ReplyRecorder(CJabber& session) {
        session.SignalMessageReceived.connect(this, &ReplyRecorder::onChatMessage);
        session.SignalVcardInfo.connect(this, &ReplyRecorder::onVcard);
        session.SignalVcardInfoError.connect(this, &ReplyRecorder::onVcardError);
        session.SignalPushTokenSet.connect(this, &ReplyRecorder::onPushTokenSet);
        session.SignalFriendsList.connect(this, &ReplyRecorder::onFriendsList);
    }
    void onChatMessage(const buzz::Jid& from, const std::string& text, MessageReceivedType, bool) {
        lastReply = from.Str() + ": " + text;
    }
    void onVcard(std::shared_ptr<VCardInfoStrt> card) { lastReply = "card of " + card->fb_id; }
    void onVcardError() { lastReply = "no card"; }
    void onPushTokenSet() { lastReply = "token"; }
    void onFriendsList(const std::vector<FriendInfo>& friends, bool end) {
        lastReply = std::to_string(friends.size()) + (end ? " friends" : " friends, more to come");
    }
    std::string lastReply;
};

TEST(Session, DeliversServerRepliesAndPushesOnTheMainThread) {
    SessionWorld world;
    ClientConnection& server = world.logIn();
    ReplyRecorder replies(*world.session);
    // The old text is not cleared, so each expected text must differ from the one before.
    // Otherwise the check would succeed before the new reply arrives.
    const auto isReported = [&](const std::string& text) {
        return world.waitUntil([&] { return replies.lastReply == text; });
    };

    world.session->SendMessageW(buzz::Jid("ben@quiz.test/phone"), "Hello");
    // The message goes to the account: the resource "/phone" is removed from the address.
    EXPECT_EQ(server.expectStanza("message").attribute("to"), "ben@quiz.test");
    server.send("<message from='ben@quiz.test' type='chat'><body>Hi</body></message>");
    EXPECT_TRUE(isReported("ben@quiz.test: Hi"));

    world.session->GetVcardInfo({.fb_id = "7"});
    // The reply contains no ID, so the 7 in the reported card must come from the request.
    server.answer(server.expectStanza("quobi:game:vcards"), "<query xmlns='quobi:game:vcards'/>");
    EXPECT_TRUE(isReported("card of 7"));
    world.session->SetVCard({.nickname = "Anna"});
    server.refuse(server.expectStanza("quobi:game:vcards"));
    EXPECT_TRUE(isReported("no card"));

    world.session->SetPushToken("token");
    server.answer(server.expectStanza("jabber:iq:devicetoken"));
    EXPECT_TRUE(isReported("token"));

    // The <end/> element marks the list as complete. Without it, the recorder would note "2
    // friends, more to come".
    server.push("<query xmlns='quobi:game:contacts'><friend/><friend/><end/></query>");
    EXPECT_TRUE(isReported("2 friends"));
}

// On a slow connection, a large picture can take minutes.
TEST(Session, WaitsForAPlayersCardWithoutEndingTheLogin) {
    SessionWorld world;
    ClientConnection& server = world.logIn();
    ReplyRecorder replies(*world.session);
    world.session->GetVcardInfo({.fb_id = "7"});
    const practice::Element request = server.expectStanza("quobi:game:vcards");
    // Makes 100 seconds in total, far more than the 30 after which a leave request would end the
    // login. The small steps let the connection exchange data in between; in a single jump, it
    // would seem silent for too long.
    for (int polls = 0; polls < 20; ++polls) {
        world.clock.Advance(5000);
        world.waitForRoundTrip();
    }
    EXPECT_TRUE(world.logouts.empty());
    server.answer(request, "<query xmlns='quobi:game:vcards'/>");
    EXPECT_TRUE(world.waitUntil([&] { return replies.lastReply == "card of 7"; }));
}

}  // namespace
