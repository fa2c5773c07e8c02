#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "protocol/game/table_requests.h"
#include "session/guest_id.h"
#include "session/session_world.h"
#include "support/full_door.h"

namespace {

using practice::Player;
using testing::HasSubstr;
using testing::Not;

// Returns a function that sends a request to the table. Its namespace is "yarvel:iq:leavetable".
std::function<void()> leave(const std::string& table) {
    return [table] {
        auto* request = new game_tasks::LeaveGameTask;
        request->LeaveGame(buzz::Jid(table));
        request->Start();
    };
}

TEST(Session, FirstStartToLoggedIn) {
    EXPECT_THROW(CJabber::getInstance(), JabberException);
    SessionWorld world;
    EXPECT_EQ(world.session->GetJabberState(), 0);
    EXPECT_TRUE(world.session->IsLoggedOut());

    world.settings.use_tls = true;
    world.session->LoginGuest("device-1");
    world.session->LoginGuest("device-2");  // has no effect, because the first login has begun
    Player& server = world.server.player();
    const practice::Login login = server.login();
    EXPECT_EQ(login.user, "d111f50a599b0a9fe3ef9e1c6b68ec88");
    EXPECT_EQ(login.password, "device-1");
    EXPECT_TRUE(server.encrypted());

    ASSERT_TRUE(world.until([&] { return world.logins == 1; }));
    EXPECT_TRUE(world.session->IsLoggedIn());
    EXPECT_EQ(world.session->GetMyJid().node(), login.user);
    EXPECT_EQ(quobi::sessionFacts().getLoginType(), quobi::LoginType::Guest);
    const std::string presence = server.expect("presence").source;
    EXPECT_THAT(presence, HasSubstr("<status>Available</status>"));
    EXPECT_THAT(presence, Not(HasSubstr("show")));
}

TEST(Session, EachKindOfLoginMakesItsOwnCredentials) {
    struct Kind {
        std::function<void(CJabber&)> logs_in;
        std::string told;
    };
    const std::string hashed = quobi::md5("anna");
    const Kind kinds[] = {
        {[](CJabber& session) { session.LoginGuest("anna"); }, "guest " + hashed + " anna"},
        {[](CJabber& session) { session.LoginGuest("anna", "secret"); }, "guest anna secret"},
        {[](CJabber& session) { session.LoginGoogle("anna", "token"); }, "google " + hashed + " token"},
        {[](CJabber& session) { session.LoginFacebook("anna", "token"); }, "facebook anna token"},
    };
    SessionWorld world;
    for (const Kind& kind : kinds) {
        kind.logs_in(*world.session);
        const practice::Login login = world.server.player().login();
        EXPECT_EQ(world.session->getLoginTypeValue() + " " + login.user + " " + login.password, kind.told);
        EXPECT_TRUE(world.session->isMainThreadActive());
        world.session->Clear(false);
        EXPECT_FALSE(world.session->isMainThreadActive());
    }
}

struct End {
    const char* name;
    bool open;  // whether the stream is open when the login ends
    std::function<void(Player&)> happens;
    const char* told;
    bool keeps_address;
};
void PrintTo(const End& end, std::ostream* out) { *out << end.name; }

class SessionEnds : public testing::TestWithParam<End> {};

TEST_P(SessionEnds, TellAndKeepOrDropTheAddress) {
    const End& end = GetParam();
    SessionWorld world;
    talk_base::SocketAddress::AddCachedHost("other.test", world.address);
    if (end.open) {
        end.happens(world.logIn());
    } else {
        world.server.onLogin(end.happens);
        world.session->LoginGuest("device-1");
    }
    EXPECT_EQ(world.nextEnd(), end.told);
    EXPECT_EQ(world.knowsServerAddress(), end.keeps_address);
    EXPECT_EQ(world.session->GetJabberState(), 0);
    EXPECT_EQ(world.session->getLoginType(), quobi::LoginType::None);

    world.server.onLogin([](Player& player) { player.acceptLogin(); });
    world.logIn();
    world.letPass();
    EXPECT_TRUE(world.ends.empty());
}

const std::vector<End> kEnds = {
    {"Refused", false, [](Player& player) { player.refuseLogin(); }, "4 0 log in again", true},
    {"MomentsTrouble", false, [](Player& player) { player.refuseLogin("temporary-auth-failure"); }, "6 0 stay out",
     true},
    {"StreamErrorBefore", false, [](Player& player) { player.endWithError("conflict"); }, "2 0 stay out", true},
    {"Replaced", true, [](Player& player) { player.endWithError("conflict", "Replaced by new connection"); },
     "2 0 stay out", false},
    {"ShutDown", true, [](Player& player) { player.endWithError("system-shutdown"); }, "2 1 stay out", false},
    {"ShutDownBefore", false, [](Player& player) { player.endWithError("system-shutdown"); }, "2 1 stay out", true},
    {"LineCut", true, [](Player& player) { player.drop(); }, "8 0 stay out", true},
    {"LineReset", true, [](Player& player) { player.reset(); }, "8 0 stay out", true},
    {"OldVersion", false,
     [](Player& player) { player.openStream("<stream xmlns='jabber:client' version='1.0' id='7'>"); }, "3 0 stay out",
     true},
    {"TlsNotSupported", false, [](Player& player) { player.refuseLogin("tls_not_supported"); }, "13 0 stay out", false},
    {"TlsRequired", false, [](Player& player) { player.refuseLogin("use_tls"); }, "14 0 stay out", false},
    {"GoodbyeBefore", false, [](Player& player) { player.endStream(); }, "9 0 stay out", false},
    {"Goodbye", true, [](Player& player) { player.endStream(); }, "9 0 stay out", false},
    {"Nonsense", true, [](Player& player) { player.send("&<"); }, "1 0 stay out", false},
};
INSTANTIATE_TEST_SUITE_P(All, SessionEnds, testing::ValuesIn(kEnds),
                         [](const auto& info) { return std::string(info.param.name); });

TEST(Session, LogsOut) {
    for (const bool relogin : {true, false}) {
        SessionWorld world;
        Player& server = world.logIn();
        world.session->DoLogout(relogin);
        world.session->DoLogout(relogin);
        EXPECT_EQ(world.nextEnd(), relogin ? "0 0 log in again" : "0 0 stay out");
        EXPECT_TRUE(world.knowsServerAddress());
        server.expectGone();
        EXPECT_TRUE(server.saidGoodbye());
        world.logIn();
        world.letPass();
        EXPECT_TRUE(world.ends.empty());
    }
}

// The login has succeeded on its own thread, but the main thread has not run a frame since.
TEST(Session, LogsOutBeforeItHasHeardThatItIsLoggedIn) {
    for (const bool relogin : {true, false}) {
        SessionWorld world;
        world.session->LoginGuest("device-1");
        ASSERT_TRUE(stepUntil([&] { return world.session->IsLoggedIn(); }, [] {}));
        world.session->DoLogout(relogin);
        EXPECT_EQ(world.nextEnd(), relogin ? "0 0 log in again" : "0 0 stay out");
    }
}

// Records the signals for maintenance, timeouts and the end of a login, in their order.
struct News : sigslot::has_slots<> {
    explicit News(CJabber& session) {
        session.SignalMaintenance.connect(this, &News::noteMaintenance);
        session.SignalPacketReceiptFailed.connect(this, &News::note);
        session.SignalLoggedOut.connect(this, &News::noteEnd);
    }
    void noteMaintenance() { note("maintenance"); }
    void noteEnd(int, int, bool) { note("end"); }
    void note(const std::string& text) { list.push_back(text); }

    std::vector<std::string> list;
};

TEST(Session, TellsThatNoAddressIsLeft) {
    SessionWorld world;
    News news(*world.session);
    world.logIn().endStream();
    world.nextEnd();
    EXPECT_THAT(news.list, testing::ElementsAre("maintenance", "end"));
}

TEST(Session, ANumericHostIsItsOwnAddress) {
    SessionWorld world;
    world.settings.server = talk_base::SocketAddress("127.0.0.1", world.server.port());
    talk_base::SocketAddress::clearCache();
    News news(*world.session);
    world.logIn().endStream();
    world.nextEnd();
    EXPECT_THAT(news.list, testing::ElementsAre("end"));

    world.server.onLogin([](Player& player) { player.endStream(); });
    world.session->LoginGuest("device-1");
    world.nextEnd();
    EXPECT_THAT(news.list, testing::ElementsAre("end", "maintenance", "end"));
}

TEST(Session, EndsALoginAtOnceWhenTheServerEndsItsConnection) {
    for (const bool refused : {true, false}) {
        SessionWorld world;
        if (refused) world.server.closeDoor();
        world.server.onLogin([](Player& player) { player.drop(); });
        world.session->LoginGuest("device-1");
        EXPECT_EQ(world.nextEnd(), "0 0 stay out");
        EXPECT_FALSE(world.knowsServerAddress());
    }
}

struct Silence {
    const char* name;
    int seconds;
    std::function<void(SessionWorld&)> begins;
    const char* told;
};
void PrintTo(const Silence& silence, std::ostream* out) { *out << silence.name; }

class SessionSilences : public testing::TestWithParam<Silence> {};

TEST_P(SessionSilences, EndTheLogin) {
    const Silence& silence = GetParam();
    SessionWorld world;
    talk_base::SocketAddress::AddCachedHost("other.test", world.address);
    News news(*world.session);
    silence.begins(world);
    world.catchUp();

    world.clock.Advance((silence.seconds - 1) * 1000);
    world.catchUp();
    world.letPass();
    EXPECT_TRUE(world.ends.empty());
    EXPECT_FALSE(world.session->IsLoggedOut());
    // The timeouts of tasks are checked every five seconds.
    world.clock.Advance(6000);
    EXPECT_EQ(world.nextEnd(), "0 0 stay out");
    EXPECT_FALSE(world.knowsServerAddress());
    EXPECT_THAT(news.list, testing::ElementsAre(silence.told, "end"));
}

const std::vector<Silence> kSilences = {
    {"NobodyAnswersTheDoor", 15,
     [](SessionWorld& world) {
         static const FullDoor door;
         world.settings.server = talk_base::SocketAddress("localhost", door.port());
         world.session->LoginGuest("device-1");
         world.until([&] { return world.state_changes > 0; });  // The connection timeout has started.
     },
     "timeout task name:  nullptr"},
    {"Login", 30,
     [](SessionWorld& world) {
         world.server.onLogin([](Player&) {});
         world.session->LoginGuest("device-1");
         // The client is connected, and the timeout of the login has started.
         world.until([&] { return world.state_changes > 1; });
     },
     "timeout task name:  nullptr"},
    {"Ping", 30,
     [](SessionWorld& world) {
         world.server.on("google:relay", [](Player&, const practice::Element&) {});
         world.logIn();
     },
     "timeout task name:  nullptr"},
    {"Request", 30,
     [](SessionWorld& world) {
         Player& server = world.logIn();
         world.session->StartNotifierTask(leave("table@quiz.test"));
         // Both requests time out at the same moment, but the login must end only once.
         world.session->StartNotifierTask(leave("table@quiz.test"));
         server.expect("yarvel:iq:leavetable");
         server.expect("yarvel:iq:leavetable");
     },
     "timeout task name: N10game_tasks13LeaveGameTaskE"},
};
INSTANTIATE_TEST_SUITE_P(All, SessionSilences, testing::ValuesIn(kSilences),
                         [](const auto& info) { return std::string(info.param.name); });

TEST(Session, SurvivesTheLossOfTheNetwork) {
    SessionWorld world;
    world.run();  // The session observes the network from the first frame on.
    Player& before = world.logIn();
    before.fallSilent();
    ASSERT_TRUE(world.knowsServerAddress());
    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(false);
    world.run();
    EXPECT_FALSE(world.knowsServerAddress()) << "the next network may know other addresses";
    world.session->DoLogout(false);
    EXPECT_EQ(world.nextEnd(), "0 0 stay out");

    quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(true);
    world.logIn();
    EXPECT_TRUE(world.session->IsLoggedIn());
}

TEST(Session, SendsRequestsInTheirOrder) {
    SessionWorld world;
    Player& server = world.logIn();
    for (int number = 0; number < 10; ++number) {
        EXPECT_TRUE(world.session->StartNotifierTask(leave("t" + std::to_string(number) + "@quiz.test")));
    }
    for (int number = 0; number < 10; ++number) {
        EXPECT_EQ(server.expect("yarvel:iq:leavetable").attribute("to"), "t" + std::to_string(number) + "@quiz.test");
    }
}

TEST(Session, SendsWhatWasAskedForJustBeforeALogout) {
    SessionWorld world;
    Player& server = world.logIn();
    std::atomic<bool> isBusy = true;
    world.session->StartNotifierTask([&] { isBusy.wait(true); });
    world.session->StartNotifierTask(leave("t@quiz.test"));
    world.session->DoLogout(true);
    isBusy = false;
    isBusy.notify_one();
    EXPECT_EQ(server.expect("yarvel:iq:leavetable").attribute("to"), "t@quiz.test");
    server.expectGone();
}

// The player may put the game into the background while the host name cannot be resolved, for example without a
// network.
TEST(Session, LogsOutWhileItLooksForAServerThatIsNotFound) {
    static std::atomic<bool> is_looking, may_answer;
    is_looking = may_answer = false;
    SessionWorld world;
    talk_base::SocketAddress::clearCache();
    talk_base::SocketAddress::SetResolver([](const std::string&) {
        is_looking = true;
        is_looking.notify_one();
        may_answer.wait(false);
        return std::vector<talk_base::IPAddress>();
    });
    world.session->LoginGuest("device-1");
    is_looking.wait(false);
    world.session->DoLogout(true);
    may_answer = true;
    may_answer.notify_one();
    EXPECT_EQ(world.nextEnd(), "0 0 log in again");
    talk_base::SocketAddress::SetResolver(nullptr);
    world.addServerAddress();
    world.logIn();
    EXPECT_TRUE(world.ends.empty());
}

// The server does not read for a while. The socket buffers are full in both directions, so that the last request cannot
// be sent completely.
TEST(Session, HasItsLastRequestReadButLetsNobodyWaitForThat) {
    for (const bool use_tls : {true, false}) {
        SessionWorld world;
        world.settings.use_tls = use_tls;
        const auto log_out = [&]() -> Player& {
            Player& server = world.logIn();
            world.server.setListening(false);
            std::atomic<bool> isBusy = true;
            world.session->StartNotifierTask([&] { isBusy.wait(true); });
            world.session->SetVCard({.raw_picture = std::string(3'000'000, 'x')});
            world.session->StartNotifierTask(leave("t@quiz.test"));
            world.session->DoLogout(true);
            server.push("<query xmlns='yarvel:iq:question'>" + std::string(1'000'000, 'x') + "</query>");
            world.server.perform([] {});  // Waits until the server has sent the push.
            isBusy = false;
            isBusy.notify_one();
            EXPECT_TRUE(world.until([&] { return !world.session->IsLoggedIn(); }));
            world.letPass();
            return server;
        };
        Player& server = log_out();
        EXPECT_TRUE(world.ends.empty());
        world.server.setListening(true);
        EXPECT_EQ(world.nextEnd(), "0 0 log in again");
        EXPECT_EQ(server.expect("yarvel:iq:leavetable").attribute("to"), "t@quiz.test");
        EXPECT_TRUE(server.saidGoodbye());

        log_out();
        world.clock.Advance(1000);
        EXPECT_EQ(world.nextEnd(), "0 0 log in again");

        world.server.setListening(true);
        log_out();
        world.session->Clear(false);  // called when the program ends
    }
}

TEST(Session, SendsTheRestOfALargeRequestOnceTheLineTakesIt) {
    SessionWorld world;
    practice::Player& server = world.logIn();
    world.server.setListening(false);
    world.session->SetVCard({.raw_picture = std::string(6'000'000, 'x')});
    world.letPass();
    world.server.setListening(true);
    EXPECT_GT(server.expect("quobi:game:vcards")["query"]["vcard"]["PHOTO"]["BINVAL"].text.size(), 6'000'000u);
}

TEST(Session, DropsRequestsUnlessLoggedIn) {
    SessionWorld world;
    std::atomic<int> runs = 0;
    const auto offer = [&] { return world.session->StartNotifierTask([&] { ++runs; }); };
    EXPECT_FALSE(offer());
    world.server.onLogin([](Player&) {});
    world.session->LoginGuest("device-1");
    Player& server = world.server.caller();
    server.login();
    EXPECT_FALSE(offer());
    server.acceptLogin();
    ASSERT_TRUE(world.until([&] { return world.session->IsLoggedIn(); }));
    server.endStream();
    ASSERT_TRUE(world.until([&] { return !world.session->IsLoggedIn(); }));
    EXPECT_FALSE(offer());
    world.nextEnd();
    EXPECT_FALSE(offer());
    EXPECT_EQ(runs, 0);
}

TEST(Session, LeavesNothingForTheNextLogin) {
    SessionWorld world;
    world.logIn();
    world.session->Clear(false);
    EXPECT_EQ(world.session->getLoginType(), quobi::LoginType::None);

    world.logIn();
    const int logins = world.logins;
    world.session->DoLogout(false);
    world.session->Clear(true);  // before the game is notified of the logout
    ASSERT_TRUE(world.until([&] { return world.logins > logins; }));
    world.letPass();
    EXPECT_TRUE(world.ends.empty());
    EXPECT_TRUE(world.session->IsLoggedIn());
}

TEST(Session, SlowsDownWhenLoginsKeepFailing) {
    SessionWorld world;
    world.server.onLogin([](Player& player) { player.refuseLogin(); });
    const auto fail = [&] {
        world.session->LoginGuest("device-1");
        return world.nextEnd();
    };
    EXPECT_EQ(fail(), "4 0 log in again");
    EXPECT_EQ(world.session->PauseBeforeLogin(), 0);
    for (const int seconds : {1, 2, 4, 8, 16, 32, 60, 60}) {
        EXPECT_EQ(fail(), "4 0 stay out");
        EXPECT_EQ(world.session->PauseBeforeLogin(), seconds * 1000);
    }
    world.server.onLogin([](Player& player) { player.acceptLogin(); });
    Player& server = world.logIn();
    world.clock.Advance(30'000);
    server.endStream();
    world.nextEnd();
    EXPECT_EQ(world.session->PauseBeforeLogin(), 0);
}

TEST(Session, SlowsDownWhenLoginsOpenAndEndAtOnce) {
    for (const bool relogin : {true, false}) {
        SessionWorld world;
        for (const int seconds : {0, 1, 2, 4}) {
            world.logIn().endStream();
            world.nextEnd();
            EXPECT_EQ(world.session->PauseBeforeLogin(), seconds * 1000);
        }
        world.logIn();
        world.session->DoLogout(relogin);
        world.nextEnd();
        EXPECT_EQ(world.session->PauseBeforeLogin(), 0) << "a chosen logout is no failure";
    }
}

TEST(Session, GivesAGuestWithoutDeviceIdAnIdOfTheirOwn) {
    const SessionWorld world;
    const std::string id = GuestId("");
    EXPECT_EQ(id.size(), 32);
    EXPECT_EQ(GuestId(""), id);
    EXPECT_EQ(GuestId("device-1"), id) << "a start without an id makes no other player";
}

struct Mailbox : sigslot::has_slots<> {
    explicit Mailbox(CJabber& session) {
        session.SignalMessageReceived.connect(this, &Mailbox::noteChat);
        session.SignalVcardInfo.connect(this, &Mailbox::noteCard);
        session.SignalVcardInfoError.connect(this, &Mailbox::noteNoCard);
        session.SignalPushTokenSet.connect(this, &Mailbox::noteToken);
        session.SignalFriendsList.connect(this, &Mailbox::noteFriends);
    }
    void noteChat(const buzz::Jid& from, const std::string& text, MessageReceivedType, bool) {
        last = from.Str() + ": " + text;
    }
    void noteCard(std::shared_ptr<VCardInfoStrt> card) { last = "card of " + card->fb_id; }
    void noteNoCard() { last = "no card"; }
    void noteToken() { last = "token"; }
    void noteFriends(const std::vector<FriendInfo>& friends, bool end) {
        last = std::to_string(friends.size()) + (end ? " friends" : " friends, more to come");
    }
    std::string last;
};

TEST(Session, AsksAndHearsInTheMainThread) {
    SessionWorld world;
    Player& server = world.logIn();
    Mailbox box(*world.session);
    const auto hears = [&](const std::string& text) { return world.until([&] { return box.last == text; }); };

    world.session->SendMessageW(buzz::Jid("ben@quiz.test/phone"), "Hello");
    EXPECT_EQ(server.expect("message").attribute("to"), "ben@quiz.test");
    server.send("<message from='ben@quiz.test' type='chat'><body>Hi</body></message>");
    EXPECT_TRUE(hears("ben@quiz.test: Hi"));

    world.session->GetVcardInfo({.fb_id = "7"});
    server.answer(server.expect("quobi:game:vcards"), "<query xmlns='quobi:game:vcards'/>");
    EXPECT_TRUE(hears("card of 7"));
    world.session->SetVCard({.nickname = "Anna"});
    server.refuse(server.expect("quobi:game:vcards"));
    EXPECT_TRUE(hears("no card"));

    world.session->SetPushToken("token");
    server.answer(server.expect("jabber:iq:devicetoken"));
    EXPECT_TRUE(hears("token"));

    server.push("<query xmlns='quobi:game:contacts'><friend/><friend/><end/></query>");
    EXPECT_TRUE(hears("2 friends"));
}

}  // namespace
