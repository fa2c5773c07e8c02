#include <algorithm>
#include <atomic>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/inventory.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/tournaments.h"
#include "controller/social/friends.h"
#include "controller_test.h"
#include "engine/device/protected_store.h"
#include "java/store_plugin.h"
#include "platform/device/push_notification_helper.h"
#include "practice/server.h"
#include "protocol/account/accounts.h"
#include "protocol/account/achievements.h"
#include "session/main_app.h"
#include "support/full_door.h"
#include "table/yarvel_game.h"

using buzz::XmppEngine;
using testing::HasSubstr;

namespace {

constexpr char kRetryText[] = "Check your internet connection";

class Connection : public ControllerTest {
protected:
    void awaitNextLogin() {
        const std::size_t before = asked("activetable");
        ASSERT_TRUE(world.runUntil([&] { return asked("activetable") > before; }, 200));
        world.settle();
    }
    // Completes a Google sign-in instead of the device, which has no Google in these tests. Call it while nobody is
    // logged in.
    void signInAtGoogle() {
        g_mainApp->account().ChooseGoogle("4711", "token");
        game().signIn().socialLoginDone(true);
        awaitNextLogin();
    }
    void switchToGoogle() {
        game().signIn().doGoogleLogin();
        ASSERT_TRUE(world.until([] { return CJabber::getInstance()->IsLoggedOut(); }));
        signInAtGoogle();
    }
    // Rejects only the logins of Google accounts.
    void refuseGoogle(const char* condition) {
        world.server().onLogin([condition](practice::Player& line) {
            line.login().domain.starts_with("google") ? line.refuseLogin(condition) : line.acceptLogin();
        });
    }
    void letEverybodyIn() {
        world.server().onLogin([](practice::Player& line) { line.acceptLogin(); });
    }
    void offerToMigrate() { tell(UserMigrateStruct{.message = "Move your coins?"}); }
    // Signs in at Google with a guest's unconfirmed purchase, and accepts the transfer of the guest's coins. The server
    // does not reply to the transfer.
    void takeAPaidPurchaseToGoogle() {
        world.start();
        engine::keepPurchase(R"({"productId":"coins","developerPayload":")" + game().me().myJid() + "\"}", "signed");
        switchToGoogle();
        world.server().on("yarvel:iq:migrate", [](practice::Player&, const practice::Element&) {});
        offerToMigrate();
        screens().answer(true);
    }
};

// The game must know the server's time before it returns to a running game, because the table may send an open question
// at once.
TEST_F(Connection, EachLoginAsksTheServerInOneOrder) {
    const std::vector<std::string> order = {
        "presence",  // sent by the login itself
        "game:iq:getgameservertime",
        "game:iq:getgameconfig",
        "jabber:iq:devicetoken",
        "presence",
        "game:iq:activetable",
        "yarvel:iq:invitations",
        "yarvel:iq:leaderboard",
        "yarvel:iq:energyrefill",
    };
    world.start();
    quobi::PushNotificationHelper::getInstance()->OnPushTokenReceived("token");
    world.server().player();  // Skips the connection of the first login.
    house().cutLine();
    awaitNextLogin();

    std::vector<std::string> heard;
    for (const practice::Element& stanza : practice::StreamReader().feed(world.server().player().text())) {
        const std::string& topic = stanza.name == "iq" ? stanza["query"].space : stanza.name;
        if (std::ranges::find(order, topic) != order.end()) heard.push_back(topic);
    }
    EXPECT_EQ(heard, order);
}

TEST_F(Connection, WithoutANetworkTheSplashAsksUntilOneIsThere) {
    world.setNetwork(false);
    world.settle();
    EXPECT_EQ(question(), kRetryText);
    EXPECT_EQ(screens().buttons(), "Retry|Cancel");
    screens().answer(true);
    EXPECT_EQ(question(), kRetryText);

    world.setNetwork(true);
    world.start();
    EXPECT_EQ(question(), "");
}

TEST_F(Connection, CancellingOverTheSplashEndsTheProgramCleanly) {
    world.setNetwork(false);
    world.settle();
    screens().answer(false);
    world.stage().step();
    EXPECT_TRUE(engine::director().hasEnded());
    EXPECT_TRUE(settings().getBool("FLURRYCRASHKEY"));
}

TEST_F(Connection, WhoLeavesAGameWithoutANetworkDoesNotReadOfMaintenance) {
    world.start();
    play();
    world.setNetwork(false);
    world.server().closeDoor();
    world.run(1);
    game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.runUntil([&] { return !question().empty(); }));
    EXPECT_EQ(question(), kRetryText);
}

TEST_F(Connection, AServerThatIsAwayAtTheStartIsSaidToBeAndReachedOnceItIsBack) {
    world.server().closeDoor();
    ASSERT_TRUE(world.runUntil([&] { return !question().empty(); }));
    world.run(1);
    EXPECT_EQ(question(), "We are in Maintenance Mode, Please try after some time.");
    EXPECT_EQ(screens().buttons(), "Retry|Cancel");
    world.server().openDoor();
    screens().answer(true);
    ASSERT_TRUE(world.runUntil([&] { return game().screen().runningLobby() != nullptr; }));
}

TEST_F(Connection, LoginsThatAreRefusedForEverDoNotFloodTheServer) {
    static std::atomic<int> logins;
    logins = 0;
    world.server().onLogin([](practice::Player& player) {
        ++logins;
        player.refuseLogin();
    });
    world.run(60);
    EXPECT_GE(logins, 2);
    EXPECT_LE(logins, 8);
    EXPECT_EQ(question(), kRetryText);

    world.server().onLogin([](practice::Player& player) { player.acceptLogin(); });
    EXPECT_TRUE(world.runUntil([&] { return game().screen().runningLobby() && question().empty(); }, 60));
}

TEST_F(Connection, ALogoutClearsAwayWhatBelongedToTheSession) {
    world.start();
    game().adminMessages().showAlertLayer();
    game().profiles().showInfoDialog();
    game().dialogs().acknowledge("News");
    game().banners().showNotificationMessage("Hello", 0, true);
    screens().forget();

    world.setNetwork(false);
    world.server().closeDoor();
    ASSERT_TRUE(world.until([&] { return screens().heard("lobby.removeTouchDisableLayer()"); }));
    EXPECT_FALSE(game().panels().findPanel(PanelKind::Alerts));
    EXPECT_TRUE(screens().heard("lobby.deselectMenuItems(" + std::to_string(menu_tag::kAlerts) + ", 0)"));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Info));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::OneButton));
    EXPECT_TRUE(screens().banners.empty());
    EXPECT_EQ(game().wallet().getMyLevel(), "0");
    world.stage().step();
    EXPECT_EQ(question(), kRetryText);
    EXPECT_FALSE(game().navigation().requireOnline());

    world.server().openDoor();
    world.setNetwork(true);
    awaitNextLogin();
    EXPECT_TRUE(game().navigation().requireOnline());
    EXPECT_EQ(question(), "");
    EXPECT_EQ(message(), "");
}

TEST_F(Connection, EachErrorHasItsMessageAndOnlyTheLossOfTheAccountMakesAGuest) {
    const struct {
        int error, subcode;
        const char* text;
        bool takesAccount;
    } cases[] = {
        {2, 0, "This user has signed in from some other location.", true},
        {2, 1, "", false},
        {3, 0, "This version of Jabber", false},
        {4, 0, "User is not authorised", true},
        {5, 0x1a, "Error code (0x1a).", false},
        {9, 0, "", false},
        {10, 104, "", false},
        {12, 0, "", true},
    };
    world.start();
    for (const auto& [error, subcode, text, takesAccount] : cases) {
        SCOPED_TRACE(error);
        beGooglePlayer();
        game().party().createAPartyTable();
        ASSERT_TRUE(world.until([&] { return game().table().currentGame() != nullptr; }));

        world.session().SignalLoggedOut(error, subcode, false);
        EXPECT_THAT(timedMessage(), HasSubstr(text));
        EXPECT_EQ(timedMessage().empty(), !*text);
        EXPECT_EQ(game().table().currentGame() == nullptr, takesAccount);
        awaitNextLogin();
        EXPECT_EQ(game().me().isLoggedInViaGuest(), takesAccount);
        EXPECT_EQ(settings().getText("LoginKey"), takesAccount ? "GUEST" : "google");
    }
}

// Tests an account that is used on another device, and one whose token has expired.
TEST_F(Connection, WhatAnAccountWasAskedAndShownEndsWithIt) {
    for (const bool refused : {false, true}) {
        SCOPED_TRACE(refused);
        if (refused) world.restart();
        beGooglePlayer();
        world.start();
        house().send(practice::Surprise::AccountDeletion);
        world.settle();
        ASSERT_NE(question(), "");
        game().tournaments().setTournamentRegistrations({{.tour_id = "cup", .registration = true}});
        screens().forget();

        world.session().SignalLoggedOut(refused ? XmppEngine::ERROR_NOT_AUTHORIZED : XmppEngine::ERROR_STREAM, 0,
                                        refused);
        EXPECT_EQ(question(), "");
        EXPECT_TRUE(screens().heard("closeWebView()"));
        EXPECT_TRUE(screens().heard("lobby.showFBButton(0)"));
        EXPECT_EQ(game().tournaments().getTournamentRegistrationInfoList(), "");
        awaitNextLogin();
        EXPECT_TRUE(game().me().isLoggedInViaGuest());
        world.run(1);
        EXPECT_EQ(question(), "");
    }
}

// The game must clear the previous player's values itself, because the server may not send all values of the next
// player.
TEST_F(Connection, WhatCameForOneAccountNeverReachesTheNext) {
    beGooglePlayer();
    world.start();
    play();
    house().push("quobi:game:adminmessage", "<type>buy_chips</type><message>Low on coins?</message>");
    house().push("yarvel:iq:updatemoney",
                 "<xp>70</xp><trophy>3</trophy><has_unlimited_energy>true</has_unlimited_energy>");
    world.settle();
    ASSERT_EQ(game().wallet().getMyXP(), "70");
    settings().setText(keys::kNextLaunchPage, "https://quiz.test/welcome");

    world.session().SignalLoggedOut(XmppEngine::ERROR_STREAM, 0, false);
    EXPECT_EQ(game().wallet().getMyXP() + game().wallet().getMyTrophies(), "00");
    EXPECT_FALSE(game().wallet().hasUnlimitedEnergy());
    EXPECT_THAT(game().friends().onlinePlayers(), testing::IsEmpty());
    EXPECT_EQ(settings().getText(keys::kNextLaunchPage), "");
    awaitNextLogin();
    world.run(1);
    EXPECT_EQ(question(), "");
}

// The game was in the background, so it handles all these messages in one frame.
TEST_F(Connection, TheLastNewsOfFriendsGoesWithAnAccountThatIsTakenElsewhere) {
    beGooglePlayer();
    world.start();
    engine::director().toBackground();
    house().push("quobi:game:contacts", "<friend><name>Anna</name><jabber_id>anna@quiz.test</jabber_id></friend>");
    house().send(practice::Surprise::AccountTaken);
    ASSERT_TRUE(world.until([this] { return !game().me().isLoggedIn(); }));
    engine::director().toForeground();
    awaitNextLogin();
    ASSERT_TRUE(game().me().isLoggedInViaGuest());
    EXPECT_FALSE(g_mainApp->GetFriendStore().GetFriendByJabberId("anna@quiz.test"));
}

// The account is lost while the lobby for the next game is opening.
TEST_F(Connection, AnAccountThatIsLostBetweenTwoGamesIsNotPlayedAgain) {
    beGooglePlayer();
    world.start();
    play();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.session().SignalLoggedOut(XmppEngine::ERROR_STREAM, 0, false);
    awaitNextLogin();
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
    EXPECT_FALSE(screens().heard("lobby.startGame(1)"));
    EXPECT_EQ(house().person().table, "");
}

TEST_F(Connection, TheServersWishForTheOtherKindOfConnectionIsFollowedWithoutAMessage) {
    world.start();
    for (const int error : {XmppEngine::ERROR_TLS_NOT_SUPPORTED, XmppEngine::ERROR_USE_TLS}) {
        world.session().SignalLoggedOut(error, 0, false);
        EXPECT_EQ(timedMessage(), "");
        EXPECT_EQ(question(), kRetryText);
        awaitNextLogin();
        EXPECT_EQ(g_mainApp->isUsingTLS(), error == XmppEngine::ERROR_USE_TLS);
    }
}

TEST_F(Connection, ACutLineDuringAGameLeadsBackIntoIt) {
    world.start();
    play();
    const std::string table = game().table().currentTableId();
    screens().forget();

    house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return screens().heard("play.showOrHideOffLineLayer(1)"); }));
    EXPECT_EQ(question(), "");  // The play scene shows its own notice.
    ASSERT_TRUE(world.runUntil([&] { return screens().heard("play.reSyncGame()"); }));
    EXPECT_TRUE(screens().heard("play.showOrHideOffLineLayer(0)"));
    EXPECT_TRUE(game().screen().runningPlay());
    EXPECT_EQ(game().table().currentTableId(), table);
    EXPECT_EQ(message(), "");
}

struct LineEnd {
    const char* name;
    std::optional<practice::Rudeness> goodbye;  // If it is empty, the connection is cut.
};
void PrintTo(const LineEnd& end, std::ostream* out) { *out << end.name; }

class LineEnds : public ControllerTest, public testing::WithParamInterface<LineEnd> {
protected:
    void endLine() {
        if (!GetParam().goodbye) return house().cutLine();
        house().setMood({.rudeness = 1, .kinds = {*GetParam().goodbye}});
        game().inventory().askForNextEnergy();  // Any request triggers the fault.
    }
};

TEST_P(LineEnds, LeadAGooglePlayerBackIntoTheRunningGame) {
    beGooglePlayer();
    world.start();
    play();
    const std::string player = house().person().id, table = house().person().table;
    const auto isBack = [&] { return game().me().isLoggedIn() && screens().heard("play.reSyncGame()"); };
    const auto expectTheSame = [&] {
        EXPECT_EQ(house().person().id, player);
        EXPECT_TRUE(game().me().isLoggedInViaGoogle());
        EXPECT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(game().table().currentTableId(), table);
        EXPECT_EQ(timedMessage() + message() + question(), "");
    };
    screens().forget();
    endLine();
    ASSERT_TRUE(world.runUntil([&] { return screens().heard("play.showOrHideOffLineLayer(1)"); }, 0.5f));
    ASSERT_TRUE(world.runUntil(isBack, 2));
    expectTheSame();

    world.restart();
    ASSERT_TRUE(world.until([&] { return game().me().getMineInfo() != nullptr; }));
    world.settle();
    expectTheSame();
}

const LineEnd kLineEnds[] = {
    {"Goodbye", practice::Rudeness::EndStream}, {"Error", practice::Rudeness::EndWithError}, {"Cut", {}}};
INSTANTIATE_TEST_SUITE_P(All, LineEnds, testing::ValuesIn(kLineEnds),
                         [](const auto& info) { return std::string(info.param.name); });

// The server has two addresses, and one of them does not respond.
class TwoAddresses : public ControllerTest, public testing::WithParamInterface<bool> {
protected:
    TwoAddresses() : ControllerTest({.lockstep = true}) {
        talk_base::SocketAddress::clearCache();
        talk_base::SocketAddress::SetResolver([](const std::string&) {
            std::vector addresses = {talk_base::IPAddress::FromString("127.0.0.1"),
                                     talk_base::IPAddress::FromString("127.0.0.2")};
            if (GetParam()) std::swap(addresses[0], addresses[1]);
            return addresses;
        });
    }
    ~TwoAddresses() override { talk_base::SocketAddress::SetResolver(nullptr); }

    double secondsToComeBackAfter(const std::function<void(practice::Player&)>& end) {
        const double before = house().now();
        const std::size_t logins = asked("activetable");
        end(world.server().player());
        EXPECT_TRUE(world.runUntil([&] { return asked("activetable") > logins; }));
        return house().now() - before;
    }

private:
    const FullDoor dead_{{"127.0.0.2", world.server().port()}};
};

TEST_P(TwoAddresses, AreTriedInTurnAfterAFailureButTheGoodOneFirstAfterACutLine) {
    ASSERT_TRUE(world.runUntil([&] { return game().screen().runningLobby() != nullptr; }));
    for (int times = 0; times < 2; ++times) {
        EXPECT_LT(secondsToComeBackAfter([](practice::Player& line) { line.drop(); }), 2);
        world.run(31);  // After 30 s online, the session logs in again without a pause.
    }
    const auto shutDown = [](practice::Player& line) { line.endWithError("system-shutdown"); };
    EXPECT_LT(secondsToComeBackAfter(shutDown), 17) << "the dead one is waited for once";
}
INSTANTIATE_TEST_SUITE_P(InEitherOrder, TwoAddresses, testing::Bool());

TEST_F(Connection, ALineThatEndsTwiceOverTheSplashOrAtTheFirstQuestionsIsTakenUpAgainSoon) {
    for (const bool overSplash : {true, false}) {
        SCOPED_TRACE(overSplash);
        if (!overSplash) world.start();
        house().setMood({.rudeness = 1, .most = 2, .kinds = {practice::Rudeness::EndStream}});
        if (!overSplash) game().inventory().askForNextEnergy();
        ASSERT_TRUE(world.runUntil([&] { return house().rudeDeeds().size() == 2; }, 1));
        ASSERT_TRUE(world.runUntil([&] { return game().me().isLoggedIn() && game().screen().runningLobby(); }, 2));
        EXPECT_EQ(timedMessage() + message() + question(), "");
        house().forget();
        world.run(31);  // After 30 s online, the session logs in again without a pause.
    }
}

// In this test, the configuration and the reply about the running game arrive in the same frame, the configuration
// first.
TEST_F(Connection, ACrashDuringAGameLeadsBackIntoItAtTheNextStart) {
    world.start();
    play();
    const std::string table = game().table().currentTableId();
    world.restart();
    ASSERT_TRUE(world.until([&] { return game().me().getMineInfo() != nullptr; }));
    world.settle();
    EXPECT_TRUE(game().screen().runningPlay());
    EXPECT_EQ(game().table().currentTableId(), table);
}

TEST_F(Connection, AGooglePlayerStaysOneOverACutLine) {
    beGooglePlayer();
    world.start();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
    EXPECT_TRUE(settings().getBool("GOOGLEREWARDKEY"));
    house().cutLine();
    awaitNextLogin();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
}

TEST_F(Connection, AMomentsTroubleOfTheSignInLeadsAGooglePlayerBackIntoTheRunningGame) {
    beGooglePlayer();
    world.start();
    play();
    const std::string table = house().person().table;
    for (const char* trouble : {"temporary-auth-failure", "aborted"}) {
        SCOPED_TRACE(trouble);
        refuseGoogle(trouble);
        house().cutLine();
        world.run(2);
        EXPECT_FALSE(game().me().isLoggedIn());
        letEverybodyIn();
        awaitNextLogin();
        EXPECT_TRUE(game().me().isLoggedInViaGoogle());
        EXPECT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(game().table().currentTableId(), table);
        EXPECT_EQ(timedMessage() + question(), "");
    }
}

TEST_F(Connection, AGooglePlayerWhomTheServerRefusesIsToldAndPlaysOnAsAGuest) {
    const auto expectToBeTold = [this](const char* when) {
        SCOPED_TRACE(when);
        EXPECT_TRUE(world.runUntil([this] { return timedMessage().starts_with("User is not authorised"); }, 20));
        ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
        EXPECT_TRUE(game().me().isLoggedInViaGuest());
    };
    world.start();
    refuseGoogle("not-authorized");
    switchToGoogle();
    expectToBeTold("at the sign-in");

    letEverybodyIn();
    beGooglePlayer();
    world.restart();
    world.start();
    refuseGoogle("invalid-authzid");
    house().cutLine();
    expectToBeTold("after a cut line");

    beGooglePlayer();
    world.restart();
    expectToBeTold("at the next start");
}

TEST_F(Connection, AGoogleAccountThatWasNeverLetInGivesWayToTheGuest) {
    world.start();
    const std::string guest = game().me().myBareJid();
    refuseGoogle("temporary-auth-failure");
    switchToGoogle();
    EXPECT_EQ(game().me().myBareJid(), guest);
    EXPECT_EQ(timedMessage(), "Error Logging into Google");

    g_mainApp->account().ChooseGoogle("4711", "token");
    world.restart();
    world.start();
    EXPECT_EQ(game().me().myBareJid(), guest) << "the program had ended before the server's answer";

    letEverybodyIn();
    switchToGoogle();
    refuseGoogle("temporary-auth-failure");
    house().cutLine();
    world.run(2);
    EXPECT_TRUE(game().me().isLoggedInViaGoogle()) << "it has been let in by now";
}

struct FirstLogin {
    const char* name;
    std::function<void(practice::Player&)> serverDoes;
    const char* text;  // shown to the guest; "" if the Google login is repeated
    std::function<void(GameWorld&)> meanwhile = nullptr;
};
void PrintTo(const FirstLogin& login, std::ostream* out) { *out << login.name; }

void staySilent(practice::Player&) {}

class Trial : public Connection, public testing::WithParamInterface<FirstLogin> {};

// Only the first login of the Google account fails. The server would accept the second one.
TEST_P(Trial, OfAGoogleAccountIsOverWhenALoginHasFailedByItself) {
    const auto& [name, serverDoes, text, meanwhile] = GetParam();
    world.start();
    static std::atomic<bool> isFirst;
    isFirst = true;
    world.server().onLogin([&serverDoes](practice::Player& line) {
        if (line.login().domain.starts_with("google") && isFirst.exchange(false)) return serverDoes(line);
        line.acceptLogin();
    });
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.until([] { return CJabber::getInstance()->IsLoggedOut(); }));
    g_mainApp->account().ChooseGoogle("4711", "token");
    game().signIn().socialLoginDone(true);
    if (meanwhile) {
        world.run(1);
        meanwhile(world);
    }
    EXPECT_TRUE(world.runUntil([&] { return timedMessage() == text; }));
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn() && message().empty(); }));
    EXPECT_EQ(game().me().isLoggedInViaGuest(), *text != 0);
    EXPECT_EQ(question(), "");
}

constexpr char kNoGoogle[] = "Error Logging into Google";
const FirstLogin kFirstLogins[] = {
    {"Refused", [](auto& line) { line.refuseLogin(); }, "User is not authorised (Check your user name and password)"},
    {"MomentsTrouble", [](auto& line) { line.refuseLogin("temporary-auth-failure"); }, kNoGoogle},
    {"UnknownHost", [](auto& line) { line.endWithError("host-unknown"); }, kNoGoogle},
    {"Goodbye", [](auto& line) { line.endStream(); }, kNoGoogle},
    {"Cut", [](auto& line) { line.drop(); }, kNoGoogle},
    {"Silence", staySilent, kNoGoogle},
    {"WithoutTls", [](auto& line) { line.refuseLogin("tls_not_supported"); }, ""},
    {"WithTls", [](auto& line) { line.refuseLogin("use_tls"); }, ""},
    {"EndedByTheGame", staySilent, "", [](GameWorld&) { g_mainApp->DoLogoutMainApp(false); }},
    {"NetworkGone", staySilent, "",
     [](GameWorld& world) {
         world.setNetwork(false);
         world.run(40);
         world.setNetwork(true);
     }},
};
INSTANTIATE_TEST_SUITE_P(All, Trial, testing::ValuesIn(kFirstLogins),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(Connection, LeavingGoogleForgetsItsSecretsAndMakesAGuest) {
    beGooglePlayer();
    world.start();
    game().signIn().logoutFromGoogle();
    awaitNextLogin();
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
    EXPECT_EQ(engine::protectedStore().get("googleauthtoken"), "");
    EXPECT_EQ(settings().getText("googleuserid"), "");
    EXPECT_TRUE(screens().heard("lobby.showFBButton(0)"));

    offerToMigrate();
    EXPECT_EQ(question(), "");
}

TEST_F(Connection, ALogoutHoldsAlsoWhenTheProgramEndsInTheMiddleOfIt) {
    beGooglePlayer();
    world.start();
    game().signIn().logoutFromGoogle();
    ASSERT_EQ(message(), "Logging Out");
    EXPECT_TRUE(game().me().isLoggedInViaGoogle()) << "what the login still brings is not the guest's";
    world.restart();
    world.start();
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
}

TEST_F(Connection, AGuestWhoSwitchesToGoogleIsAskedAboutTheCoins) {
    world.start();
    const std::string guest = buzz::Jid(game().me().myJid()).node();
    engine::keepPurchase(R"({"productId":"coins","developerPayload":")" + game().me().myJid() + "\"}", "signed");
    switchToGoogle();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
    EXPECT_TRUE(screens().heard("lobby.showFBButton(1)"));

    EXPECT_EQ(asked("payment"), 0u);
    for (const bool wanted : {true, false}) {
        offerToMigrate();
        EXPECT_EQ(screens().buttons(), "Yes|No");
        screens().answer(wanted);
        world.settle();
        ASSERT_EQ(asked("migrate"), wanted ? 1u : 2u);
        const practice::Element answer = house().heard("migrate").back()["query"];
        EXPECT_EQ(answer["old_id"].text, guest);
        EXPECT_EQ(answer["migrate"].text, wanted ? "true" : "false");
        EXPECT_EQ(asked("payment"), 1u) << "what the guest had paid for goes along";
    }
}

// If the parameter is false, the server transfers the guest's winnings but replies with an error.
class Inheritance : public Connection, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(ToldOrNot, Inheritance, testing::Bool());

TEST_P(Inheritance, IsThereAsSoonAsItHasGoneAlong) {
    world.start();
    game().tournaments().notifyTournamentRegistration("open");
    house().send(practice::Surprise::Achievement);
    house().setExperience(700);
    world.settle();
    switchToGoogle();
    const auto achievementsToClaim = [this] {
        game().achievements().getAchievementStruct();
        world.settle();
        return std::ranges::count(game().achievements().getAchievementStruct()->achievements, "unlocked",
                                  &AchievementsInfoStruct::lock);
    };
    ASSERT_EQ(achievementsToClaim(), 0);
    ASSERT_FALSE(game().tournaments().getUserRegistartionStatus("open"));

    offerToMigrate();
    if (!GetParam()) house().setMood({.rudeness = 1, .kinds = {practice::Rudeness::DoAndRefuse}});
    screens().answer(true);
    world.settle();
    EXPECT_EQ(game().wallet().getMyLevel(), "4");
    EXPECT_EQ(timedMessage(), "") << "nobody is congratulated on it";
    EXPECT_EQ(achievementsToClaim(), 1);
    EXPECT_TRUE(game().tournaments().getUserRegistartionStatus("open"));
}

TEST_F(Connection, TheAnswerAboutAGuestsCoinsStandsUntilTheServerHasTakenItOrTheAccountChanges) {
    beGooglePlayer();
    world.start();
    house().refuseOnce("migrate", "The server is busy");
    offerToMigrate();
    screens().answer(true);
    ASSERT_TRUE(world.runUntil([this] { return asked("migrate") == 1; }));
    offerToMigrate();
    EXPECT_EQ(question(), "") << "it has been answered";
    world.server().closeDoor();
    house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    world.server().openDoor();
    house().refuseOnce("migrate", "The server is busy");
    awaitNextLogin();
    EXPECT_EQ(asked("migrate"), 2u);

    game().signIn().logoutFromGoogle();
    awaitNextLogin();
    world.run(5);
    EXPECT_EQ(asked("migrate"), 2u);
}

TEST_F(Connection, WhatAGuestHasPaidForGoesAlongAlsoWhenTheProgramEndsBeforeTheServersYes) {
    takeAPaidPurchaseToGoogle();
    world.settle();
    world.restart();
    world.start();
    world.run(5);
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
    EXPECT_EQ(asked("payment"), 1u);
}

// The server transfers a guest's winnings only once. It rejects all further requests, even if its first reply was lost.
TEST_F(Connection, WhatAGuestHasPaidForGoesAlongAlsoWhenTheServersYesIsLost) {
    takeAPaidPurchaseToGoogle();
    house().cutLine();
    world.server().on("yarvel:iq:migrate", [](practice::Player& player, const practice::Element& request) {
        player.refuse(request, "<error code='400'/>");
    });
    awaitNextLogin();
    world.run(5);
    EXPECT_GE(asked("payment"), 1u);  // twice if the reply to the receipt was lost, too
}

// The server may transfer the guest's level late. The game must not celebrate it as a new level, although it already
// knows a lower level of the account.
TEST_F(Connection, AGuestsLevelIsNoRiseAlsoWhenOtherNewsComeBeforeIt) {
    world.start();
    house().setExperience(700);
    world.settle();
    switchToGoogle();
    offerToMigrate();
    house().setMood(
        {.rudeness = 1, .most = 1, .kinds = {practice::Rudeness::AnswerLate}, .shortest_delay = 2, .longest_delay = 2});
    screens().answer(true);
    world.settle();
    house().setEnergy(7);
    world.settle();
    ASSERT_EQ(game().wallet().getMyLevel(), "1");
    ASSERT_TRUE(world.runUntil([this] { return game().wallet().getMyLevel() == "4"; }, 5));
    EXPECT_EQ(timedMessage(), "");

    world.run(1);
    house().setExperience(1'000'000);
    world.settle();
    EXPECT_THAT(timedMessage(), HasSubstr("levelled up")) << "what is won from now on is one";
}

TEST_F(Connection, AGuestsWinningsComeAlongOnceTheServerHasTheTime) {
    world.start();
    house().setExperience(700);
    world.settle();
    switchToGoogle();
    offerToMigrate();
    house().setMood({.rudeness = 1, .most = 10'000, .kinds = {practice::Rudeness::JustRefuse}});
    screens().answer(true);
    world.run(60);
    house().setMood({});
    EXPECT_TRUE(world.runUntil([this] { return game().wallet().getMyLevel() == "4"; }, 65));
}

// The server executes each of these requests only once, and rejects a repeated request.
TEST_F(Connection, WhatTheServerHasDoneButRefusedIsAskedForOnceMore) {
    world.start();
    switchToGoogle();
    offerToMigrate();
    const std::size_t configurations = asked("getgameconfig");
    house().setMood({.rudeness = 1, .most = 1, .kinds = {practice::Rudeness::DoAndRefuse}});
    screens().answer(true);
    world.settle();
    game().inventory().acceptSendEnergy("accept", "anna", "2", "no such gift");
    world.run(200);
    EXPECT_EQ(asked("migrate"), 2u);
    EXPECT_EQ(asked("acceptsendenergy"), 1u) << "there is none";
    EXPECT_LE(asked("getgameconfig"), configurations + 2);
}

// The connection works and the server accepts logins, but it does not reply to any request.
TEST_F(Connection, NothingThatEachLoginAsksAnewEndsIt) {
    for (const bool isInGame : {false, true}) {
        SCOPED_TRACE(isInGame);
        world.start();
        if (isInGame) play();
        static std::atomic<int> logins;
        logins = 0;
        world.server().onLogin([](practice::Player& line) {
            ++logins;
            line.acceptLogin();
        });
        house().setMood({.rudeness = 1, .most = 10'000, .kinds = {practice::Rudeness::Ignore}});
        house().cutLine();
        ASSERT_TRUE(world.runUntil([this] { return logins == 1 && game().me().isLoggedIn(); }));
        quobi::PushNotificationHelper::getInstance()->OnPushTokenReceived("token");
        world.run(200);
        EXPECT_EQ(logins, 1);
        house().setMood({});
        world.restart();
    }
}

// Pings would detect the dead connection up to 20 s later.
TEST_F(Connection, ALineThatDiesWithoutAWordIsGivenUpForThePlayersAnswer) {
    world.start();
    play();
    house().setMood({.rudeness = 1, .most = 10'000, .kinds = {practice::Rudeness::Ignore}});
    const practice::OpenQuestion open = *house().question();
    game().questions().selectAnswer(open.right, open.id);
    EXPECT_TRUE(world.runUntil([this] { return screens().heard("play.showOrHideOffLineLayer(1)"); }, 36));
}

TEST_F(Connection, AnAnswerThatTheServerNeverConfirmsEndsNotOneLoginAfterTheOther) {
    beGooglePlayer();
    world.start();
    for (const char* topic : {"yarvel:iq:migrate", "yarvel:iq:acceptsendenergy"}) {
        world.server().on(topic, [](practice::Player&, const practice::Element&) {});
    }
    offerToMigrate();
    screens().answer(true);
    game().inventory().acceptSendEnergy("accept", "anna", "2", "alert7");
    const std::size_t logins = asked("activetable");
    world.run(100);
    EXPECT_EQ(asked("activetable"), logins);
}

TEST_F(Connection, AGuestMayChooseGoogleWhileTheServerIsAway) {
    world.start();
    world.server().closeDoor();
    house().cutLine();
    // Waits for the pause between two login attempts.
    ASSERT_TRUE(world.runUntil([] { return CJabber::getInstance()->IsLoggedOut(); }, 60));
    game().signIn().doGoogleLogin();
    world.server().openDoor();
    signInAtGoogle();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
}

// The server restarts during the sign-in, so the guest's first login fails, too.
TEST_F(Connection, AGuestReadsThatGoogleHasFailedAlsoWhenTheWholeServerWasAway) {
    world.start();
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.until([] { return CJabber::getInstance()->IsLoggedOut(); }));
    world.server().closeDoor();
    g_mainApp->account().ChooseGoogle("4711", "token");
    game().signIn().socialLoginDone(true);
    world.run(10);
    world.server().openDoor();
    EXPECT_TRUE(world.runUntil([this] { return timedMessage() == "Error Logging into Google"; }, 60));
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
}

using Navigation = ControllerTest;

TEST_F(Navigation, TheWayBackFromAGameWaitsForTheCurtain) {
    world.start();
    play();
    game().navigation().goBackToGameSelection();
    EXPECT_FALSE(game().table().currentGame());
    EXPECT_TRUE(screens().heard("play.animateInTransitionalClouds()"));
    world.run(0.9f);
    EXPECT_TRUE(game().screen().runningPlay());
    world.run(0.3f);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, PlayingAgainKeepsTheTableAndStartsInTheNewLobby) {
    world.start();
    play();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.stage().step();
    EXPECT_TRUE(screens().heard("lobby.startGame(1)"));
    EXPECT_EQ(game().table().currentGame()->getGameState(), TABLE_WAITING);
}

TEST_F(Navigation, ATableThatIsGivenUpWhileItsSceneIsComingLeavesThePlayerInTheLobby) {
    world.start();
    sitDown();
    game().navigation().showGamePlayScene();
    game().navigation().goBackToGameSelection();
    world.settle();
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, ATableThatIsGivenUpWhileTheLobbyForItsNextGameIsComingIsNotWaitedFor) {
    world.start();
    play();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    game().navigation().goBackToGameSelection();
    world.settle();
    EXPECT_FALSE(screens().heard("lobby.startGame(1)"));
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, AJoinFromThePlaySceneForgetsTheLinkToAnotherTable) {
    world.start();
    play();
    settings().setText("PartyCode", "123456");
    game().joining().joinPublicTable("public", "");
    EXPECT_EQ(settings().getText("PartyCode"), "");
}

TEST_F(Navigation, TheBlockingQuestionCannotBeCancelled) {
    world.start();
    play();
    game().navigation().showBlockingNetworkPopup();
    EXPECT_EQ(question(), "");
    world.setNetwork(false);
    game().navigation().showBlockingNetworkPopup();
    screens().answer(false);
    EXPECT_EQ(question(), kRetryText);
}

}  // namespace
