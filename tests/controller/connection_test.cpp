/*
 * Plays connection losses, refused logins, account changes and scene changes against a practice
 * server, and checks what the player sees and what the server receives. A test brings the game
 * into a state, makes the server or the network misbehave, lets the world run until a condition
 * holds or a time limit ends, and then reads dialogs, messages, recorded screen calls and request
 * counts. An "activetable" request at the server marks a completed login, so waiting for a login
 * means waiting for that count to grow. Order matters throughout: login handlers and faults must
 * be in place before the event that they should affect, and screen records are cleared before the
 * step whose calls are checked.
 */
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
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/seat_manager.h"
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
#include "support/unresponsive_server.h"
#include "table/yarvel_game.h"

using buzz::XmppEngine;
using testing::HasSubstr;

namespace {

// Tests compare this with the complete question of the open dialog, so it must match the game's
// text exactly. It also tells a missing connection from the maintenance notice, which has a
// different text.
constexpr char kRetryText[] = "Check your internet connection";

// Adds the steps that tests about logins share: waiting for the next login, moving from the guest
// to Google, and choosing which accounts the server accepts. The aliases below are the same class
// under several names, so a test is listed under its topic while the helpers stay in one place.
class ConnectionTest : public ControllerTest {
protected:
    // Reads the count first and then waits for one more request. Call it after the step that ends
    // the current login, but before the world runs on: if the new login has already sent its
    // request, the wait would be for yet another login. The assertion leaves just this helper when
    // it fails, and the calling test continues.
    void waitForNextLogin() {
        const std::size_t before = requestCount("activetable");
        ASSERT_TRUE(world.runUntil([&] { return requestCount("activetable") > before; }, 200));
        // The counted request is one of several that follow a login. Running until idle lets the
        // game handle the replies before a test checks its state.
        world.processUntilIdle();
    }
    // Completes a Google sign-in instead of the device, which has no Google in these tests. Call it while nobody is
    // logged in.
    void signInAtGoogle() {
        // The account is selected before the sign-in is reported as done, so that the login which
        // follows the report can use it.
        g_mainApp->account().SelectGoogleAccount("4711", "token");
        game().signIn().socialLoginDone(true);
        waitForNextLogin();
    }
    // Ends the guest's session first and waits until the client is logged out, which is the state
    // that signInAtGoogle() requires. It returns after the next completed login. If the server
    // refuses the Google account, that is the login of the guest, so tests must check which
    // account is active.
    void switchToGoogle() {
        game().signIn().doGoogleLogin();
        ASSERT_TRUE(world.waitUntil([] { return CJabber::getInstance()->IsLoggedOut(); }));
        signInAtGoogle();
    }
    // Rejects only the logins of Google accounts.
    void rejectGoogleLogins(const char* condition) {
        // The handler keeps the pointer, not a copy of the text, and it is used after this method
        // has returned. Pass a string literal or another string that lives until the handler is
        // replaced.
        world.xmppServer().setLoginHandler([condition](practice::ClientConnection& client) {
            // The domain of the login decides. Guests are still accepted, so the game can fall
            // back to the guest account while Google logins fail.
            client.login().domain.starts_with("google") ? client.refuseLogin(condition) : client.acceptLogin();
        });
    }
    // Replaces a handler that refuses logins. Such a handler stays in force across disconnects and
    // restarts of the game, so a test must call this before a Google account can log in again.
    void acceptAllLogins() {
        world.xmppServer().setLoginHandler([](practice::ClientConnection& client) { client.acceptLogin(); });
    }
    // Simulates the server's offer. Whether a dialog opens depends on the game's state, so tests
    // read dialogQuestion() afterwards to see if the offer was shown or suppressed.
    void pushMigrationQuestion() { simulatePush(UserMigrateStruct{.message = "Move your coins?"}); }
    // Signs in at Google with a guest's unconfirmed purchase, and accepts the transfer of the guest's coins. The server
    // does not reply to the transfer.
    void migrateWithOpenReceipt() {
        // The steps depend on each other: the guest needs an id before the receipt can name it,
        // and the receipt must be saved before the switch, because myJid() belongs to the Google
        // account afterwards.
        world.start();
        engine::savePayResult(0, R"({"productId":"coins","developerPayload":")" + game().me().myJid() + "\"}",
                              "signed");
        switchToGoogle();
        // The empty handler takes the transfer request and sends nothing back. It must be in place
        // before the question is answered, because the answer triggers the request.
        world.xmppServer().on("yarvel:iq:migrate", [](practice::ClientConnection&, const practice::Element&) {});
        pushMigrationQuestion();
        screens().answerQuestion(true);
    }
};

using Login = ConnectionTest;
using Connection = ConnectionTest;
using Logout = ConnectionTest;
using AccountChange = ConnectionTest;
using Rejoin = ConnectionTest;
using GoogleSignIn = ConnectionTest;
using GuestMigration = ConnectionTest;

// The game must know the server's time before it returns to a running game, because the table may send an open question
// at once.
TEST_F(Login, SendsTheFirstServerRequestsInTheRequiredOrder) {
    // Topics that are not listed here are ignored, but a listed topic that arrives twice or too
    // early breaks the comparison. "presence" is listed twice, because a second one follows the
    // device token and precedes the question about the active table.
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
    // The token must be known before the login that is examined, because the expected list
    // contains the request that reports it.
    quobi::PushNotificationHelper::getInstance()->OnPushTokenReceived("token");
    world.xmppServer().waitForLogin();  // Skips the connection of the first login.
    gameServer().disconnect();
    waitForNextLogin();

    std::vector<std::string> requestTopics;
    for (const practice::Element& stanza :
         practice::StreamReader().parseChunk(world.xmppServer().waitForLogin().receivedText())) {
        // A request is identified by the namespace of its query, for example
        // "game:iq:activetable". Other stanzas are identified by their own name, which is how
        // "presence" gets into the list.
        const std::string& topic = stanza.name == "iq" ? stanza["query"].namespace_uri : stanza.name;
        if (std::ranges::find(order, topic) != order.end()) requestTopics.push_back(topic);
    }
    EXPECT_EQ(requestTopics, order);
}

// Otherwise the banners would cover the question.
TEST_F(Login, PostponesTheRequestForInvitationsUntilTheGameHasEnded) {
    world.start();
    // Both rounds use the same world. The first one ends in the lobby without a table, so the
    // second one can start a game of its own.
    for (const bool isRestart : {false, true}) {
        SCOPED_TRACE(isRestart ? "restart of the program" : "lost connection");
        playUntilFirstQuestion();
        // Earlier logins have already asked for invitations, so the checks compare with this count
        // instead of zero.
        const std::size_t earlierRequests = requestCount("invitations");
        if (isRestart) {
            world.restart();
            logInDuringSplash();
            // Asks for the lobby on purpose. The player still has a running game, so the play
            // scene must open instead, as the assertion below requires.
            game().navigation().showGameSelection();
            world.processUntilIdle();
            ASSERT_TRUE(game().screen().runningPlay());
        } else {
            gameServer().disconnect();
            waitForNextLogin();
        }
        EXPECT_EQ(requestCount("invitations"), earlierRequests);
        // Leaving the table ends the reason for the delay, and returning to the lobby gives the
        // banners a place. The exact count after two more seconds would also reveal a request that
        // is sent twice.
        game().seatManager().leaveShownTableIfAny();
        game().navigation().goBackToGameSelection();
        world.run(2);
        EXPECT_EQ(requestCount("invitations"), earlierRequests + 1);
    }
}

TEST_F(Connection, SplashScreenAsksThePlayerToRetryUntilThereIsANetwork) {
    // The network is switched off before world.start(), so the game is still on its splash screen
    // when it notices.
    world.setNetwork(false);
    world.processUntilIdle();
    EXPECT_EQ(dialogQuestion(), kRetryText);
    EXPECT_EQ(screens().questionButtons(), "Retry|Cancel");
    // Retrying without a network must lead to the same question again, not to an empty screen.
    screens().answerQuestion(true);
    EXPECT_EQ(dialogQuestion(), kRetryText);

    world.setNetwork(true);
    world.start();
    EXPECT_EQ(dialogQuestion(), "");
}

TEST_F(Connection, CancellingTheRetryQuestionOnTheSplashScreenQuitsTheGame) {
    world.setNetwork(false);
    world.processUntilIdle();
    screens().answerQuestion(false);
    // The program's end is checked after one more step of the stage, not directly after the
    // answer.
    world.stage().step();
    EXPECT_TRUE(engine::director().hasProgramEnded());
    EXPECT_TRUE(settings().getBool("FLURRYCRASHKEY"));
}

TEST_F(Connection, MissingNetworkIsNotReportedAsServerMaintenance) {
    world.start();
    playUntilFirstQuestion();
    world.setNetwork(false);
    // A server that refuses connections leads to the maintenance notice when there is a network.
    // Here both are missing, and the missing network must win, because the player can do something
    // about it.
    world.xmppServer().refuseConnections();
    world.run(1);
    game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.runUntil([&] { return !dialogQuestion().empty(); }));
    EXPECT_EQ(dialogQuestion(), kRetryText);
}

TEST_F(Connection, ReportsServerMaintenanceWhenTheServerIsUnreachableAtLaunch) {
    world.xmppServer().refuseConnections();
    ASSERT_TRUE(world.runUntil([&] { return !dialogQuestion().empty(); }));
    // The notice must still be there a second later, so a further failed attempt may not replace
    // it with another question.
    world.run(1);
    EXPECT_EQ(dialogQuestion(), "We are in Maintenance Mode, Please try after some time.");
    EXPECT_EQ(screens().questionButtons(), "Retry|Cancel");
    // The server must accept connections before the player retries. Otherwise the new attempt
    // would fail like the first one.
    world.xmppServer().acceptConnections();
    screens().answerQuestion(true);
    ASSERT_TRUE(world.runUntil([&] { return game().screen().runningLobby() != nullptr; }));
}

TEST_F(Login, IsRetriedWithPausesWhileTheServerRejectsIt) {
    // The counter is static so that the handler needs no reference to a local variable of the
    // test. A static value survives a repeated run of the test, hence the reset in the next line.
    static std::atomic<int> logins;
    logins = 0;
    world.xmppServer().setLoginHandler([](practice::ClientConnection& player) {
        ++logins;
        player.refuseLogin();
    });
    world.run(60);
    // Two logins prove that the game tries again. At most eight in 60 seconds mean one per 7.5
    // seconds or more on average, so there must be pauses between them.
    EXPECT_GE(logins, 2);
    EXPECT_LE(logins, 8);
    EXPECT_EQ(dialogQuestion(), kRetryText);

    world.xmppServer().setLoginHandler([](practice::ClientConnection& player) { player.acceptLogin(); });
    // Nobody answers the retry question here. The game must log in by itself, open the lobby and
    // remove the question.
    EXPECT_TRUE(world.runUntil([&] { return game().screen().runningLobby() && dialogQuestion().empty(); }, 60));
}

TEST_F(Connection, LossClosesPanelsDialogsAndBanners) {
    world.start();
    // Opens one example of each kind of overlay: a panel, an information dialog, a message with an
    // OK button and a banner. Each one is looked up again after the loss.
    game().adminMessages().showAlertLayer();
    game().profiles().showInfoDialog();
    game().dialogs().showOkMessage("News");
    game().banners().showNotificationMessage("Hello", 0, true);
    // Forgets the calls that opening the overlays has caused, so the checks below see calls that
    // came with the loss.
    screens().clearRecords();

    world.setNetwork(false);
    world.xmppServer().refuseConnections();
    ASSERT_TRUE(world.waitUntil([&] { return screens().wasCalled("lobby.removeTouchDisableLayer()"); }));
    EXPECT_FALSE(game().panels().findPanel(PanelKind::Alerts));
    EXPECT_TRUE(screens().wasCalled("lobby.deselectMenuItems(" + std::to_string(menu_tag::kAlerts) + ", 0)"));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Info));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::OneButton));
    EXPECT_TRUE(screens().banners.empty());
    // The level falls back to "0", so the wallet does not go on showing a value that the server
    // can no longer confirm.
    EXPECT_EQ(game().wallet().getMyLevel(), "0");
    // The old dialogs are closed first, and the retry question is expected one step later. A check
    // without this step could come too early.
    world.stage().step();
    EXPECT_EQ(dialogQuestion(), kRetryText);
    EXPECT_FALSE(game().navigation().checkOnlineOrShowRetryDialog());

    // The server is made available before the network returns, so the first attempt after the
    // return can succeed.
    world.xmppServer().acceptConnections();
    world.setNetwork(true);
    waitForNextLogin();
    EXPECT_TRUE(game().navigation().checkOnlineOrShowRetryDialog());
    EXPECT_EQ(dialogQuestion(), "");
    EXPECT_EQ(messageText(), "");
}

TEST_F(Logout, SwitchesToAGuestOnlyAfterErrorsThatInvalidateTheAccount) {
    // Each row gives an error, its subcode, a part of the expected message, and whether the game
    // must drop the Google account. An empty text means that no message may appear. The subcode
    // matters: error 2 with subcode 0 takes the account, while error 2 with subcode 1 keeps it and
    // stays silent.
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
        // Rows that take the account leave a guest behind, so each round saves the Google login
        // again. The saved login decides who logs in next, even if a guest is logged in at this
        // moment.
        saveGoogleLogin();
        // The table provides a current game, so the test can see whether the game is dropped
        // together with the account.
        game().party().createAPartyTable();
        ASSERT_TRUE(world.waitUntil([&] { return game().table().currentGame() != nullptr; }));

        // Raises the signal at the session directly, which allows each pair of error and subcode
        // without a server that produces it.
        world.session().SignalLoggedOut(error, subcode, false);
        EXPECT_THAT(timedMessageText(), HasSubstr(text));
        // HasSubstr("") accepts any text, so the line above proves nothing for rows without a
        // message. This one requires that the message is empty exactly when the expected text is.
        EXPECT_EQ(timedMessageText().empty(), !*text);
        EXPECT_EQ(game().table().currentGame() == nullptr, takesAccount);
        waitForNextLogin();
        EXPECT_EQ(game().me().isLoggedInViaGuest(), takesAccount);
        EXPECT_EQ(settings().getText("LoginKey"), takesAccount ? "GUEST" : "google");
    }
}

// Tests an account that is used on another device, and one whose token has expired.
TEST_F(Logout, ClosesDialogsAndPagesOfTheAccount) {
    for (const bool refused : {false, true}) {
        SCOPED_TRACE(refused);
        // The first round ends as a guest in a running game. The restart leads back to a state
        // before the login, so the Google login saved next is used from the beginning.
        if (refused) world.restart();
        saveGoogleLogin();
        world.start();
        // The event opens a question that concerns the current account. It must be open before the
        // logout, otherwise its disappearance would prove nothing.
        gameServer().triggerEvent(practice::ServerEvent::AccountDeletion);
        world.processUntilIdle();
        ASSERT_NE(dialogQuestion(), "");
        game().tournaments().setTournamentRegistrations({{.tour_id = "cup", .registration = true}});
        screens().clearRecords();

        world.session().SignalLoggedOut(refused ? XmppEngine::ERROR_NOT_AUTHORIZED : XmppEngine::ERROR_STREAM, 0,
                                        refused);
        // The world does not run between the signal and these checks, so the game must clean up
        // while it handles the signal, before another login can begin.
        EXPECT_EQ(dialogQuestion(), "");
        EXPECT_TRUE(screens().wasCalled("closeWebView()"));
        EXPECT_TRUE(screens().wasCalled("lobby.showFBButton(0)"));
        EXPECT_EQ(game().tournaments().getTournamentRegistrationInfoList(), "");
        waitForNextLogin();
        EXPECT_TRUE(game().me().isLoggedInViaGuest());
        // Gives a postponed dialog a second to appear. The question of the old account must not
        // come back for the guest.
        world.run(1);
        EXPECT_EQ(dialogQuestion(), "");
    }
}

// The game must clear the previous player's values itself, because the server may not send all values of the next
// player.
TEST_F(AccountChange, DiscardsBalancesAndPopUpsOfThePreviousAccount) {
    saveGoogleLogin();
    world.start();
    playUntilFirstQuestion();
    // The offer arrives while a game is running. The last check of the test makes sure that the
    // guest does not get to see it after the change.
    gameServer().push("quobi:game:adminmessage", "<type>buy_chips</type><message>Low on coins?</message>");
    gameServer().push("yarvel:iq:updatemoney",
                      "<xp>70</xp><trophy>3</trophy><has_unlimited_energy>true</has_unlimited_energy>");
    world.processUntilIdle();
    ASSERT_EQ(game().wallet().getMyXP(), "70");
    // The page for the next launch is a saved setting, so it would outlive the session if the
    // logout did not clear it.
    settings().setText(keys::kNextLaunchPage, "https://quiz.test/welcome");

    world.session().SignalLoggedOut(XmppEngine::ERROR_STREAM, 0, false);
    // Joins two values to check both at once: experience 70 and trophies 3 must each become "0",
    // which gives "00".
    EXPECT_EQ(game().wallet().getMyXP() + game().wallet().getMyTrophies(), "00");
    EXPECT_FALSE(game().wallet().hasUnlimitedEnergy());
    EXPECT_THAT(game().friends().onlinePlayers(), testing::IsEmpty());
    EXPECT_EQ(settings().getText(keys::kNextLaunchPage), "");
    waitForNextLogin();
    world.run(1);
    EXPECT_EQ(dialogQuestion(), "");
}

// The game was in the background, so it handles all these messages in one frame.
TEST_F(AccountChange, DiscardsAFriendListThatArrivedTogetherWithTheLogout) {
    saveGoogleLogin();
    world.start();
    engine::director().enterBackground();
    // The list is sent before the event that ends the login, so the game finds both waiting when
    // it returns to the foreground. The friends belong to the lost account and must not reach the
    // guest's store.
    gameServer().push("quobi:game:contacts", "<friend><name>Anna</name><jabber_id>anna@quiz.test</jabber_id></friend>");
    gameServer().triggerEvent(practice::ServerEvent::LoginElsewhere);
    ASSERT_TRUE(world.waitUntil([this] { return !game().me().isLoggedIn(); }));
    engine::director().enterForeground();
    waitForNextLogin();
    ASSERT_TRUE(game().me().isLoggedInViaGuest());
    EXPECT_FALSE(g_mainApp->GetFriendStore().GetFriendByJabberId("anna@quiz.test"));
}

// The account is lost while the lobby for the next game is opening.
TEST_F(AccountChange, DoesNotStartTheNextGameOfThePreviousAccount) {
    saveGoogleLogin();
    world.start();
    playUntilFirstQuestion();
    // This leaves a start of the next game pending. The logout follows at once, before the lobby
    // can carry it out.
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.session().SignalLoggedOut(XmppEngine::ERROR_STREAM, 0, false);
    waitForNextLogin();
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
    EXPECT_FALSE(screens().wasCalled("lobby.startGame(1)"));
    // Asks the server as well, because a screen that was not called does not prove that the player
    // has no seat at a table.
    EXPECT_EQ(gameServer().playerInfo().table, "");
}

TEST_F(Login, SwitchesTlsOnOrOffWhenTheServerRequestsIt) {
    world.start();
    // The order makes both changes visible: the first error must switch TLS off, and the second
    // must switch it on again.
    for (const int error : {XmppEngine::ERROR_TLS_NOT_SUPPORTED, XmppEngine::ERROR_USE_TLS}) {
        world.session().SignalLoggedOut(error, 0, false);
        EXPECT_EQ(timedMessageText(), "");
        EXPECT_EQ(dialogQuestion(), kRetryText);
        waitForNextLogin();
        EXPECT_EQ(g_mainApp->isUsingTLS(), error == XmppEngine::ERROR_USE_TLS);
    }
}

TEST_F(Rejoin, ReturnsToTheRunningGameAfterALostConnection) {
    world.start();
    playUntilFirstQuestion();
    const std::string table = game().table().currentTableId();
    // The play scene may have been told to synchronize or to hide its notice before, so the old
    // calls are removed before the loss.
    screens().clearRecords();

    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return screens().wasCalled("play.showOrHideOffLineLayer(1)"); }));
    EXPECT_EQ(dialogQuestion(), "");  // The play scene shows its own notice.
    ASSERT_TRUE(world.runUntil([&] { return screens().wasCalled("play.reSyncGame()"); }));
    EXPECT_TRUE(screens().wasCalled("play.showOrHideOffLineLayer(0)"));
    EXPECT_TRUE(game().screen().runningPlay());
    EXPECT_EQ(game().table().currentTableId(), table);
    EXPECT_EQ(messageText(), "");
}

// Describes one way in which a connection can end, as a parameter for the tests below.
struct ConnectionEnd {
    const char* name;
    std::optional<practice::Fault> fault;  // If it is empty, the connection is closed without a message.
};
// GoogleTest finds this function by the type of its argument and prints the name in its messages,
// instead of the bytes of the structure.
void PrintTo(const ConnectionEnd& end, std::ostream* out) { *out << end.name; }

class RejoinAfterDisconnect : public ControllerTest, public testing::WithParamInterface<ConnectionEnd> {
protected:
    void endConnection() {
        if (!GetParam().fault) return gameServer().disconnect();
        // With a probability of 1, the next request is certain to meet the fault, so the test does
        // not depend on chance.
        gameServer().setFaultMode({.probability = 1, .faults = {*GetParam().fault}});
        game().inventory().askForNextEnergy();  // Any request triggers the fault.
    }
};

TEST_P(RejoinAfterDisconnect, KeepsTheGoogleLoginAndReturnsToTheRunningGame) {
    saveGoogleLogin();
    world.start();
    playUntilFirstQuestion();
    // The id and the table are taken from the server before the loss. Comparing them later shows
    // that the same player is back at the same table, not a new one who happens to be in a game.
    const std::string player = gameServer().playerInfo().id, table = gameServer().playerInfo().table;
    const auto isBack = [&] { return game().me().isLoggedIn() && screens().wasCalled("play.reSyncGame()"); };
    // Used after the reconnection and again after the restart. Both must lead to the same player,
    // table and scene without a message. The joined text is empty just when its three parts are.
    const auto expectTheSame = [&] {
        EXPECT_EQ(gameServer().playerInfo().id, player);
        EXPECT_TRUE(game().me().isLoggedInViaGoogle());
        EXPECT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(game().table().currentTableId(), table);
        EXPECT_EQ(timedMessageText() + messageText() + dialogQuestion(), "");
    };
    screens().clearRecords();
    endConnection();
    // The notice must appear within half a second and the game must be back within two, so the
    // first login attempt cannot be preceded by a long pause.
    ASSERT_TRUE(world.runUntil([&] { return screens().wasCalled("play.showOrHideOffLineLayer(1)"); }, 0.5f));
    ASSERT_TRUE(world.runUntil(isBack, 2));
    expectTheSame();

    world.restart();
    ASSERT_TRUE(world.waitUntil([&] { return game().me().getMineInfo() != nullptr; }));
    world.processUntilIdle();
    expectTheSame();
}

// The last row leaves the fault empty, which makes endConnection() close the connection without a
// stream end.
const ConnectionEnd kConnectionEnds[] = {{"StreamEnd", practice::Fault::EndStream},
                                         {"StreamError", practice::Fault::EndStreamWithError},
                                         {"ConnectionLoss", {}}};
// The names become part of the test names, so they must be unique and consist of letters, digits
// or underscores.
INSTANTIATE_TEST_SUITE_P(All, RejoinAfterDisconnect, testing::ValuesIn(kConnectionEnds),
                         [](const auto& info) { return std::string(info.param.name); });

// The server has two addresses, and one of them does not respond.
class ServerAddresses : public ControllerTest, public testing::WithParamInterface<bool> {
protected:
    ServerAddresses() : ControllerTest({.lockstep = true}) {
        // The cache is cleared before the new resolver is set, because a cached result from an
        // earlier test would hide the two addresses.
        talk_base::SocketAddress::clearCache();
        talk_base::SocketAddress::SetResolver([](const std::string&) {
            std::vector addresses = {talk_base::IPAddress::FromString("127.0.0.1"),
                                     talk_base::IPAddress::FromString("127.0.0.2")};
            if (GetParam()) std::swap(addresses[0], addresses[1]);
            return addresses;
        });
    }
    // The resolver is set for the whole process, not for one fixture, and would still be in force
    // in later tests without this reset.
    ~ServerAddresses() override { talk_base::SocketAddress::SetResolver(nullptr); }

    // Returns the time between the end of the current connection and the next completed login,
    // measured with the server's clock. The number of logins is read before the connection ends,
    // so a quick reconnection is counted, too.
    double measureReconnectSeconds(const std::function<void(practice::ClientConnection&)>& end) {
        const double before = gameServer().now();
        const std::size_t logins = requestCount("activetable");
        end(world.xmppServer().waitForLogin());
        EXPECT_TRUE(world.runUntil([&] { return requestCount("activetable") > logins; }));
        return gameServer().now() - before;
    }

private:
    // Occupies the second address at the port of the practice server. The base class is
    // constructed first, so the world and its port exist when this member is initialized.
    const UnresponsiveServer unresponsiveServer_{{"127.0.0.2", world.xmppServer().port()}};
};

TEST_P(ServerAddresses, UnresponsiveAddressDelaysReconnectingAtMostOnce) {
    ASSERT_TRUE(world.runUntil([&] { return game().screen().runningLobby() != nullptr; }));
    // Two rounds are needed to see that a delay does not return with a later loss. The same limit
    // of two seconds holds for both orders of the addresses.
    for (int times = 0; times < 2; ++times) {
        EXPECT_LT(measureReconnectSeconds([](practice::ClientConnection& client) { client.disconnect(); }), 2);
        world.run(31);  // After 30 s online, the session logs in again without a pause.
    }
    // An announced shutdown is a different case from a closed connection. Its limit is wider, 17
    // instead of 2 seconds, which leaves room for one futile attempt.
    const auto shutDown = [](practice::ClientConnection& client) { client.endStreamWithError("system-shutdown"); };
    EXPECT_LT(measureReconnectSeconds(shutDown), 17) << "the client tries the unresponsive address only once";
}
INSTANTIATE_TEST_SUITE_P(All, ServerAddresses, testing::Bool(),
                         [](const auto& info) { return info.param ? "UnresponsiveFirst" : "UnresponsiveLast"; });

TEST_F(Connection, IsRestoredQuicklyAfterTwoLossesInARow) {
    for (const bool overSplash : {true, false}) {
        SCOPED_TRACE(overSplash);
        if (!overSplash) world.start();
        // Exactly two connections are lost, and the third may stay. In the first round the faults
        // are set before the game has started, so the requests of the login itself trigger them.
        gameServer().setFaultMode({.probability = 1, .max_count = 2, .faults = {practice::Fault::EndStream}});
        // A game that is already in the lobby may have nothing to send, so this request triggers
        // the first fault. The second one meets the login that follows.
        if (!overSplash) game().inventory().askForNextEnergy();
        ASSERT_TRUE(world.runUntil([&] { return gameServer().injectedFaults().size() == 2; }, 1));
        ASSERT_TRUE(world.runUntil([&] { return game().me().isLoggedIn() && game().screen().runningLobby(); }, 2));
        EXPECT_EQ(timedMessageText() + messageText() + dialogQuestion(), "");
        // The loop waits for exactly two recorded faults. Without this line, those of the first
        // round would be counted in the second.
        gameServer().clearHistory();
        world.run(31);  // After 30 s online, the session logs in again without a pause.
    }
}

// In this test, the configuration and the reply about the running game arrive in the same frame, the configuration
// first.
TEST_F(Rejoin, ReturnsToTheRunningGameAfterARestart) {
    world.start();
    playUntilFirstQuestion();
    const std::string table = game().table().currentTableId();
    world.restart();
    // The player's own data shows that the login after the restart has progressed far enough. The
    // idle run that follows completes the change of scene.
    ASSERT_TRUE(world.waitUntil([&] { return game().me().getMineInfo() != nullptr; }));
    world.processUntilIdle();
    EXPECT_TRUE(game().screen().runningPlay());
    EXPECT_EQ(game().table().currentTableId(), table);
}

TEST_F(Login, KeepsTheGoogleAccountAfterALostConnection) {
    saveGoogleLogin();
    world.start();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
    EXPECT_TRUE(settings().getBool("GOOGLEREWARDKEY"));
    gameServer().disconnect();
    waitForNextLogin();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
}

TEST_F(Rejoin, ReturnsToTheRunningGameAfterATemporaryGoogleLoginFailure) {
    saveGoogleLogin();
    world.start();
    playUntilFirstQuestion();
    const std::string table = gameServer().playerInfo().table;
    // Both conditions describe a passing problem. They must not cost the player the account or the
    // seat, unlike "not-authorized" in the sign-in tests below.
    for (const char* error : {"temporary-auth-failure", "aborted"}) {
        SCOPED_TRACE(error);
        rejectGoogleLogins(error);
        gameServer().disconnect();
        // Leaves two seconds in which logins are refused. If the game fell back to the guest, whom
        // the handler accepts, the next check would find a player who is logged in.
        world.run(2);
        EXPECT_FALSE(game().me().isLoggedIn());
        acceptAllLogins();
        waitForNextLogin();
        EXPECT_TRUE(game().me().isLoggedInViaGoogle());
        EXPECT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(game().table().currentTableId(), table);
        EXPECT_EQ(timedMessageText() + dialogQuestion(), "");
    }
}

TEST_F(GoogleSignIn, ShowsAMessageAndLogsInTheGuestWhenTheServerRejectsTheAccount) {
    // Waits for the message first and for the guest's login afterwards. The start of the message
    // is enough, because the full text continues with a hint. The parameter names the stage in
    // which a check fails.
    const auto expectRejectionMessage = [this](const char* when) {
        SCOPED_TRACE(when);
        EXPECT_TRUE(world.runUntil([this] { return timedMessageText().starts_with("User is not authorised"); }, 20));
        ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
        EXPECT_TRUE(game().me().isLoggedInViaGuest());
    };
    world.start();
    rejectGoogleLogins("not-authorized");
    switchToGoogle();
    expectRejectionMessage("at the sign-in");

    // Google logins must work again here, so that the account can log in once before it is refused
    // in the middle of a session.
    acceptAllLogins();
    saveGoogleLogin();
    world.restart();
    world.start();
    rejectGoogleLogins("invalid-authzid");
    gameServer().disconnect();
    expectRejectionMessage("after a lost connection");

    // The refusing handler is still installed, so the saved account fails with the first login
    // after the restart.
    saveGoogleLogin();
    world.restart();
    expectRejectionMessage("at the next start");
}

TEST_F(GoogleSignIn, ReturnsToTheGuestAccountWhenTheFirstGoogleLoginFails) {
    world.start();
    // The bare id is kept to prove that the same guest returns, not a new one with none of the
    // player's progress.
    const std::string guest = game().me().myBareJid();
    rejectGoogleLogins("temporary-auth-failure");
    switchToGoogle();
    EXPECT_EQ(game().me().myBareJid(), guest);
    EXPECT_EQ(timedMessageText(), "Error Logging into Google");

    // Selects the account without completing a login. After the restart the game must not rely on
    // this selection and has to use the guest.
    g_mainApp->account().SelectGoogleAccount("4711", "token");
    world.restart();
    world.start();
    EXPECT_EQ(game().me().myBareJid(), guest) << "the Google account has never logged in";

    acceptAllLogins();
    // Now the account logs in successfully once. The same temporary error that led back to the
    // guest above must leave the Google account in place from here on.
    switchToGoogle();
    rejectGoogleLogins("temporary-auth-failure");
    gameServer().disconnect();
    world.run(2);
    EXPECT_TRUE(game().me().isLoggedInViaGoogle()) << "the Google account has logged in before";
}

// Describes how the first login of a Google account fails and what the player should see. The last
// member is an extra step that runs while the server holds that login, and it is empty for cases
// where the server's action is enough.
struct FirstLogin {
    const char* name;
    std::function<void(practice::ClientConnection&)> serverAction;
    const char* expectedMessage;  // shown to the guest; "" if the Google login is repeated
    std::function<void(GameWorld&)> duringLogin = nullptr;
};
void PrintTo(const FirstLogin& login, std::ostream* out) { *out << login.name; }

// Leaves the login open, so it ends through a time limit of the client or through the extra step
// of the case.
void sendNoReply(practice::ClientConnection&) {}

class FirstGoogleLogin : public ConnectionTest, public testing::WithParamInterface<FirstLogin> {};

// Only the first login of the Google account fails. The server would accept the second one.
TEST_P(FirstGoogleLogin, ReturnsToTheGuestAccountOnlyWhenTheServerCausesTheFailure) {
    const auto& [name, serverDoes, text, meanwhile] = GetParam();
    world.start();
    static std::atomic<bool> isFirst;
    isFirst = true;
    world.xmppServer().setLoginHandler([&serverDoes](practice::ClientConnection& client) {
        // The domain is checked first, so the login of a guest does not use up the flag.
        // exchange(false) returns true once, for the first Google login, and false afterwards,
        // which sends later logins to acceptLogin().
        if (client.login().domain.starts_with("google") && isFirst.exchange(false)) return serverDoes(client);
        client.acceptLogin();
    });
    // Performs the steps of switchToGoogle() one by one, because that helper would wait for the
    // next completed login and leave no moment for the extra step.
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.waitUntil([] { return CJabber::getInstance()->IsLoggedOut(); }));
    g_mainApp->account().SelectGoogleAccount("4711", "token");
    game().signIn().socialLoginDone(true);
    if (meanwhile) {
        // The flag turns false when the server has received the Google login, so the extra step
        // surely meets a login in progress.
        ASSERT_TRUE(world.waitUntil([] { return !isFirst; }));
        meanwhile(world);
    }
    // For cases without a message this is normally true at once. The decisive checks are then the
    // ones below: a Google login and no dialog.
    EXPECT_TRUE(world.runUntil([&] { return timedMessageText() == text; }));
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn() && messageText().empty(); }));
    EXPECT_EQ(game().me().isLoggedInViaGuest(), *text != 0);
    EXPECT_EQ(dialogQuestion(), "");
}

constexpr char kNoGoogle[] = "Error Logging into Google";
// The server causes the failure in the cases with a text, and the guest must return. In the cases
// with "", the reason is a change of TLS, a logout by the game or a missing network. None of these
// speaks against the account, so the game tries it again.
const FirstLogin kFirstLogins[] = {
    {"Rejected", [](auto& client) { client.refuseLogin(); },
     "User is not authorised (Check your user name and password)"},
    {"TemporaryError", [](auto& client) { client.refuseLogin("temporary-auth-failure"); }, kNoGoogle},
    {"UnknownHost", [](auto& client) { client.endStreamWithError("host-unknown"); }, kNoGoogle},
    {"StreamEnd", [](auto& client) { client.endStream(); }, kNoGoogle},
    {"ConnectionLoss", [](auto& client) { client.disconnect(); }, kNoGoogle},
    {"NoReply", sendNoReply, kNoGoogle},
    {"WithoutTls", [](auto& client) { client.refuseLogin("tls_not_supported"); }, ""},
    {"WithTls", [](auto& client) { client.refuseLogin("use_tls"); }, ""},
    {"EndedByTheGame", sendNoReply, "", [](GameWorld&) { g_mainApp->DoLogoutMainApp(false); }},
    {"NetworkLoss", sendNoReply, "",
     [](GameWorld& world) {
         // The first login has to end while the game sees no network, so the network is restored
         // after the wait and not before it.
         world.setNetwork(false);
         EXPECT_TRUE(world.runUntil([&] { return world.game().me().isLoggedIn(); }))
             << "the first login ends meanwhile";
         world.setNetwork(true);
     }},
};
INSTANTIATE_TEST_SUITE_P(All, FirstGoogleLogin, testing::ValuesIn(kFirstLogins),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(Logout, DeletesTheGoogleCredentialsAndLogsInAGuest) {
    saveGoogleLogin();
    world.start();
    game().signIn().logoutFromGoogle();
    waitForNextLogin();
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
    // Both parts of the login must go: the token from the protected store and the user id from the
    // settings. Either one left behind could bring the account back at the next start.
    EXPECT_EQ(engine::protectedStore().get("googleauthtoken"), "");
    EXPECT_EQ(settings().getText("googleuserid"), "");
    EXPECT_TRUE(screens().wasCalled("lobby.showFBButton(0)"));

    // The offer to move coins needs a Google account as its target, so it must not be shown to the
    // guest.
    pushMigrationQuestion();
    EXPECT_EQ(dialogQuestion(), "");
}

TEST_F(Logout, IsCompletedAtTheNextStartIfTheGameQuitsMeanwhile) {
    saveGoogleLogin();
    world.start();
    game().signIn().logoutFromGoogle();
    ASSERT_EQ(messageText(), "Logging Out");
    EXPECT_TRUE(game().me().isLoggedInViaGoogle()) << "late messages of this login belong to the Google account";
    // Quits while the logout is still in progress. The game must have saved the wish to log out
    // before this point, or the next start would use the Google account again.
    world.restart();
    world.start();
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
}

TEST_F(GuestMigration, SendsThePlayersDecisionAboutTheTransferToTheServer) {
    world.start();
    // The server expects the part of the id before the "@", so the guest's name is extracted while
    // the guest is still logged in.
    const std::string guest = buzz::Jid(game().me().myJid()).node();
    engine::savePayResult(0, R"({"productId":"coins","developerPayload":")" + game().me().myJid() + "\"}", "signed");
    // The server's counts grow over both rounds. The first transfer answer gives one "migrate"
    // request and the second gives two. There is a single receipt, so "payment" goes from 0 to 1
    // in the first round and stays at 1.
    for (const bool wanted : {true, false}) {
        switchToGoogle();
        EXPECT_TRUE(game().me().isLoggedInViaGoogle());
        EXPECT_TRUE(screens().wasCalled("lobby.showFBButton(1)"));
        // In the first round the receipt must wait until the player has decided about the
        // transfer, so no payment request may have been sent yet.
        EXPECT_EQ(requestCount("payment"), wanted ? 0u : 1u);
        pushMigrationQuestion();
        EXPECT_EQ(screens().questionButtons(), "Yes|No");
        screens().answerQuestion(wanted);
        world.processUntilIdle();
        ASSERT_EQ(requestCount("migrate"), wanted ? 1u : 2u);
        const practice::Element answer = gameServer().receivedStanzas("migrate").back()["query"];
        // The server needs the guest's id even when the player declines, because the answer always
        // names the account that it is about.
        EXPECT_EQ(answer["old_id"].text, guest);
        EXPECT_EQ(answer["migrate"].text, wanted ? "true" : "false");
        EXPECT_EQ(requestCount("payment"), 1u) << "the receipt of the guest's purchase";
        game().signIn().logoutFromGoogle();
        waitForNextLogin();
    }
}

// The server repeats its offer at each login.
TEST_F(GuestMigration, IsOfferedOnlyAfterAGuestSessionAndUntilThePlayerDecides) {
    // This check has a side effect: it sends the offer, and if the game accepts it, the dialog
    // stays open. The test uses that later, when it answers the question of the last successful
    // check.
    const auto isAsked = [this] {
        pushMigrationQuestion();
        return dialogQuestion() == "Move your coins?";
    };
    const auto restart = [this] {
        world.restart();
        world.start();
    };
    const auto loseConnection = [this] {
        gameServer().disconnect();
        waitForNextLogin();
    };
    saveGoogleLogin();
    world.start();
    EXPECT_FALSE(isAsked()) << "nobody has played as a guest";

    // The logout creates a session as a guest. The return to Google then has an account from which
    // coins could be moved, so the offer becomes valid.
    game().signIn().logoutFromGoogle();
    waitForNextLogin();
    switchToGoogle();
    EXPECT_TRUE(isAsked());
    loseConnection();
    EXPECT_TRUE(isAsked());
    restart();
    EXPECT_TRUE(isAsked());

    // After the player has declined, the offer must stay away in this session, after a lost
    // connection and after a restart, so the decision has to be saved.
    screens().answerQuestion(false);
    world.processUntilIdle();
    EXPECT_FALSE(isAsked());
    loseConnection();
    EXPECT_FALSE(isAsked());
    restart();
    EXPECT_FALSE(isAsked());
}

// If the parameter is false, the server transfers the guest's winnings but replies with an error.
class GuestProgress : public ConnectionTest, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(All, GuestProgress, testing::Bool(),
                         [](const auto& info) { return info.param ? "Accepted" : "TransferredButRejected"; });

TEST_P(GuestProgress, AppearsInTheGoogleAccountAsSoonAsTheServerTransfersIt) {
    world.start();
    // Gives the guest a registration, an achievement and experience before the switch. These are
    // the three things that must show up in the Google account later.
    game().tournaments().notifyTournamentRegistration("open");
    gameServer().triggerEvent(practice::ServerEvent::Achievement);
    gameServer().setExperience(700);
    world.processUntilIdle();
    switchToGoogle();
    // Calls the getter twice with an idle run between, so that the list is counted after replies
    // to the first call have been handled. The first result is dropped on purpose.
    const auto achievementsToClaim = [this] {
        game().achievements().getAchievementStruct();
        world.processUntilIdle();
        return std::ranges::count(game().achievements().getAchievementStruct()->achievements, "unlocked",
                                  &AchievementsInfoStruct::lock);
    };
    // The Google account must have nothing of its own yet. Otherwise the later checks could
    // succeed without a transfer.
    ASSERT_EQ(achievementsToClaim(), 0);
    ASSERT_FALSE(game().tournaments().getUserRegistartionStatus("open"));

    pushMigrationQuestion();
    // The fault is set after the offer and before the answer, so it affects the transfer request.
    // The server does the work and reports an error, and the game has to find out that the
    // winnings have arrived.
    if (!GetParam()) gameServer().setFaultMode({.probability = 1, .faults = {practice::Fault::ExecuteButRefuse}});
    screens().answerQuestion(true);
    world.processUntilIdle();
    // Level "4" results from the 700 points of the guest, as the Google account had no points
    // added in this test.
    EXPECT_EQ(game().wallet().getMyLevel(), "4");
    EXPECT_EQ(timedMessageText(), "") << "a transferred level is no level-up";
    EXPECT_EQ(achievementsToClaim(), 1);
    EXPECT_TRUE(game().tournaments().getUserRegistartionStatus("open"));
}

TEST_F(GuestMigration, RepeatsARejectedTransferRequestUntilTheAccountChanges) {
    world.start();
    switchToGoogle();
    // The refusal is prepared before the answer, so it meets the first transfer request.
    gameServer().refuseOnce("migrate", "The server is busy");
    pushMigrationQuestion();
    screens().answerQuestion(true);
    ASSERT_TRUE(world.runUntil([this] { return requestCount("migrate") == 1; }));
    pushMigrationQuestion();
    EXPECT_EQ(dialogQuestion(), "") << "the player has already answered this question";
    // Keeps the server away until the game has noticed the loss. It is then prepared to refuse the
    // repeated request as well, which must follow the next login and raises the count to two.
    world.xmppServer().refuseConnections();
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    world.xmppServer().acceptConnections();
    gameServer().refuseOnce("migrate", "The server is busy");
    waitForNextLogin();
    EXPECT_EQ(requestCount("migrate"), 2u);

    game().signIn().logoutFromGoogle();
    waitForNextLogin();
    // The second request was refused, too, so a repetition would still be due. It must not be sent
    // for the new guest, and the count stays at two.
    world.run(5);
    EXPECT_EQ(requestCount("migrate"), 2u);
}

TEST_F(GuestMigration, TransfersPurchasesEvenIfTheGameQuitsBeforeTheServerReplies) {
    migrateWithOpenReceipt();
    // Lets the answer reach the server before the game quits. The reply is suppressed, so the game
    // ends with an undecided transfer.
    world.processUntilIdle();
    world.restart();
    world.start();
    world.run(5);
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
    // The guest's receipt must be sent even though the transfer was not confirmed, and exactly
    // once, because the purchase would otherwise be lost or reported twice.
    EXPECT_EQ(requestCount("payment"), 1u);
    pushMigrationQuestion();
    EXPECT_NE(dialogQuestion(), "") << "the server may not have received the answer";
}

// The server transfers a guest's winnings only once. It rejects all further requests, even if its first reply was lost.
TEST_F(GuestMigration, TransfersPurchasesEvenIfTheServersReplyIsLost) {
    migrateWithOpenReceipt();
    gameServer().disconnect();
    // Replaces the silent handler before the next login, so the repeated transfer request gets an
    // error. The game must send the receipt nevertheless.
    world.xmppServer().on("yarvel:iq:migrate",
                          [](practice::ClientConnection& player, const practice::Element& request) {
                              player.refuse(request, "<error code='400'/>");
                          });
    waitForNextLogin();
    world.run(5);
    EXPECT_GE(requestCount("payment"), 1u);  // twice if the reply to the receipt was lost, too
}

// The server may transfer the guest's level late. The game must not celebrate it as a new level, although it already
// knows a lower level of the account.
TEST_F(GuestMigration, TransferredLevelIsNotCelebratedAsALevelUp) {
    world.start();
    gameServer().setExperience(700);
    world.processUntilIdle();
    switchToGoogle();
    pushMigrationQuestion();
    // Delays one request by exactly two seconds, as the lower and the upper limit are equal. It is
    // set just before the answer, so the transfer is the request that is held back.
    gameServer().setFaultMode({.probability = 1,
                               .max_count = 1,
                               .faults = {practice::Fault::DelayRequest},
                               .min_request_delay_seconds = 2,
                               .max_request_delay_seconds = 2});
    screens().answerQuestion(true);
    world.processUntilIdle();
    // Makes the server send new values of the Google account while the transfer is delayed. The
    // game thereby learns level "1", which the assertion below confirms, and the later jump to "4"
    // looks like a level-up.
    gameServer().setEnergy(7);
    world.processUntilIdle();
    ASSERT_EQ(game().wallet().getMyLevel(), "1");
    ASSERT_TRUE(world.runUntil([this] { return game().wallet().getMyLevel() == "4"; }, 5));
    EXPECT_EQ(timedMessageText(), "");

    // Gives the transfer time to settle before the player gains experience in the ordinary way,
    // which must be celebrated.
    world.run(1);
    gameServer().setExperience(1'000'000);
    world.processUntilIdle();
    EXPECT_THAT(timedMessageText(), HasSubstr("levelled up")) << "a level that is won after the transfer is a level-up";
}

TEST_F(GuestMigration, SucceedsAfterTheServerWasBusyForAMinute) {
    world.start();
    gameServer().setExperience(700);
    world.processUntilIdle();
    switchToGoogle();
    pushMigrationQuestion();
    // The count of 10'000 is high enough to cover the whole minute. The requests are refused
    // without any effect, so a later repetition has to do the actual transfer.
    gameServer().setFaultMode(
        {.probability = 1, .max_count = 10'000, .faults = {practice::Fault::RefuseWithoutEffect}});
    screens().answerQuestion(true);
    world.run(60);
    gameServer().setFaultMode({});
    // The limit is a little longer than a minute, because the pause between repetitions may have
    // grown while the server was busy.
    EXPECT_TRUE(world.runUntil([this] { return game().wallet().getMyLevel() == "4"; }, 65));
}

// The server executes each of these requests only once, and rejects a repeated request.
TEST_F(GuestMigration, RepeatsARejectedTransferOnlyOnceIfTheServerHasExecutedIt) {
    world.start();
    switchToGoogle();
    pushMigrationQuestion();
    const std::size_t configurations = requestCount("getgameconfig");
    // The first transfer is executed although its reply is an error. The game repeats it once and
    // is refused, because the work is done. A third request would be pointless, so the count must
    // stay at two.
    gameServer().setFaultMode({.probability = 1, .max_count = 1, .faults = {practice::Fault::ExecuteButRefuse}});
    screens().answerQuestion(true);
    world.processUntilIdle();
    // The server refuses this request for a lasting reason. It must not be repeated even within
    // the long run below.
    game().inventory().acceptSendEnergy("accept", "anna", "2", "no such gift");
    world.run(200);
    EXPECT_EQ(requestCount("migrate"), 2u);
    EXPECT_EQ(requestCount("acceptsendenergy"), 1u) << "this gift does not exist";
    EXPECT_LE(requestCount("getgameconfig"), configurations + 2);
}

// The connection works and the server accepts logins, but it does not reply to any request.
TEST_F(Login, StaysConnectedWhenTheServerIgnoresTheFirstRequests) {
    for (const bool isInGame : {false, true}) {
        SCOPED_TRACE(isInGame);
        world.start();
        if (isInGame) playUntilFirstQuestion();
        static std::atomic<int> logins;
        logins = 0;
        world.xmppServer().setLoginHandler([](practice::ClientConnection& client) {
            ++logins;
            client.acceptLogin();
        });
        // Set before the connection ends, so the requests after the next login are already
        // ignored. Logins have their own handler and still succeed.
        gameServer().setFaultMode({.probability = 1, .max_count = 10'000, .faults = {practice::Fault::IgnoreRequest}});
        gameServer().disconnect();
        ASSERT_TRUE(world.runUntil([this] { return logins == 1 && game().me().isLoggedIn(); }));
        // Causes one more request without a reply, this time outside the usual sequence after a
        // login.
        quobi::PushNotificationHelper::getInstance()->OnPushTokenReceived("token");
        // The time is long enough for a client that takes missing replies for a dead connection to
        // log in again. The counter must still be one afterwards.
        world.run(200);
        EXPECT_EQ(logins, 1);
        // Replies are needed again before the restart, because the second round begins with an
        // ordinary start and a game.
        gameServer().setFaultMode({});
        world.restart();
    }
}

// Pings would detect the dead connection up to 20 s later.
TEST_F(Connection, CountsAsLostWhenNoReplyAndNoResultFollowAQuizAnswer) {
    world.start();
    playUntilFirstQuestion();
    const practice::CurrentQuestion open = *gameServer().currentQuestion();
    // The connection stays open but the server falls silent, so the client gets no sign of a loss
    // except the missing reply and result.
    world.xmppServer().waitForLogin().stopSending();
    game().questions().selectAnswer(open.right_answer, open.id);
    EXPECT_TRUE(world.runUntil([this] { return screens().wasCalled("play.showOrHideOffLineLayer(1)"); }, 36));
}

TEST_F(Connection, RemainsOpenWhenTheReplyToAQuizAnswerIsMissingAfterTheResult) {
    world.start();
    playUntilFirstQuestion();
    // The answer gets no reply, but the connection still carries other messages such as the
    // result. That proves it alive, so the client may not give it up.
    world.xmppServer().on("yarvel:iq:answer", [](practice::ClientConnection&, const practice::Element&) {});
    const practice::CurrentQuestion open = *gameServer().currentQuestion();
    game().questions().selectAnswer(open.right_answer, open.id);
    // Runs longer than the 36 seconds allowed for detecting a loss in the test above, so a wrong
    // decision would show up.
    world.run(40);
    EXPECT_FALSE(screens().wasCalled("play.showOrHideOffLineLayer(1)"));
}

TEST_F(Connection, RemainsOpenWhenTheReplyToAnAnswerIsMissingInARelearningGame) {
    world.start();
    game().seatManager().joinPublicTable("relearning", "");
    // This kind of game does not go through playUntilFirstQuestion(), so the test waits for the
    // first question and opens the play scene itself.
    ASSERT_TRUE(world.runUntil([this] { return gameServer().currentQuestion().has_value(); }, 30));
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    world.xmppServer().on("yarvel:iq:answer", [](practice::ClientConnection&, const practice::Element&) {});
    const practice::CurrentQuestion open = *gameServer().currentQuestion();
    game().questions().selectAnswer(open.right_answer, open.id);
    world.run(40);
    EXPECT_FALSE(screens().wasCalled("play.showOrHideOffLineLayer(1)"));
}

TEST_F(Connection, RemainsOpenWhenTheServerIgnoresFeedbackAndScreenshotReports) {
    world.start();
    playUntilFirstQuestion();
    for (const char* topic : {"yarvel:iq:answerfeedback", "yarvel:iq:questionScreenShot"}) {
        world.xmppServer().on(topic, [](practice::ClientConnection&, const practice::Element&) {});
    }
    // Copies the id before the reports are sent, because the server may open another question
    // while the world runs.
    const std::string question = gameServer().currentQuestion()->id;
    game().table().sendFeedback(game().table().currentTableId(), question, "good");
    game().table().sendScreenShotQuestionId(question);
    world.run(40);
    EXPECT_FALSE(screens().wasCalled("play.showOrHideOffLineLayer(1)"));
}

TEST_F(Connection, RemainsOpenWhenTheServerIgnoresMigrationAndGiftRequests) {
    world.start();
    switchToGoogle();
    for (const char* topic : {"yarvel:iq:migrate", "yarvel:iq:acceptsendenergy"}) {
        world.xmppServer().on(topic, [](practice::ClientConnection&, const practice::Element&) {});
    }
    pushMigrationQuestion();
    screens().answerQuestion(true);
    game().inventory().acceptSendEnergy("accept", "anna", "2", "alert7");
    // The count is taken after both requests. If it is unchanged after 100 seconds, the client has
    // not logged in again because of the missing replies.
    const std::size_t logins = requestCount("activetable");
    world.run(100);
    EXPECT_EQ(requestCount("activetable"), logins);
}

TEST_F(GoogleSignIn, CanBeginWhileTheGameServerIsUnreachable) {
    world.start();
    world.xmppServer().refuseConnections();
    gameServer().disconnect();
    // Waits for the pause between two login attempts.
    ASSERT_TRUE(world.runUntil([] { return CJabber::getInstance()->IsLoggedOut(); }, 60));
    game().signIn().doGoogleLogin();
    // The server becomes reachable after the sign-in has begun but before the account is reported,
    // so the helper's wait for a login can succeed.
    world.xmppServer().acceptConnections();
    signInAtGoogle();
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
}

// The server restarts during the sign-in, so the guest's first login fails, too.
TEST_F(GoogleSignIn, ShowsItsFailureOnceTheGameServerIsReachableAgain) {
    world.start();
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.waitUntil([] { return CJabber::getInstance()->IsLoggedOut(); }));
    world.xmppServer().refuseConnections();
    g_mainApp->account().SelectGoogleAccount("4711", "token");
    game().signIn().socialLoginDone(true);
    // Ten seconds without a server make the Google login fail and also the guest's login that
    // follows. The message has to survive this until the guest is back.
    world.run(10);
    world.xmppServer().acceptConnections();
    EXPECT_TRUE(world.runUntil([this] { return timedMessageText() == "Error Logging into Google"; }, 60));
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
}

// While the server is away, so many logins fail that the next one would have to wait for a minute.
TEST_F(GoogleSignIn, FailureLogsTheGuestInAgainWithoutDelay) {
    for (const char* condition : {"temporary-auth-failure", "not-authorized"}) {
        SCOPED_TRACE(condition);
        world.start();
        world.xmppServer().refuseConnections();
        gameServer().disconnect();
        // A minute of failed logins makes the pause between attempts grow. The limit of three
        // seconds below shows that the guest does not inherit this pause.
        world.run(60);
        ASSERT_TRUE(world.runUntil([] { return CJabber::getInstance()->IsLoggedOut(); }));
        game().signIn().doGoogleLogin();
        // The refusing handler must be installed before the server accepts connections, otherwise
        // the Google login could succeed.
        rejectGoogleLogins(condition);
        world.xmppServer().acceptConnections();
        g_mainApp->account().SelectGoogleAccount("4711", "token");
        game().signIn().socialLoginDone(true);
        EXPECT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }, 3));
        EXPECT_TRUE(game().me().isLoggedInViaGuest());
        EXPECT_NE(timedMessageText(), "");
        world.restart();
    }
}

using Navigation = ControllerTest;

using PartyLink = ControllerTest;

TEST_F(Navigation, LeavingAGameOpensTheLobbyAfterTheTransitionAnimation) {
    world.start();
    playUntilFirstQuestion();
    game().navigation().goBackToGameSelection();
    // The table is given up at once, while the scene changes later. The play scene must therefore
    // cope with a short time without a current game.
    EXPECT_FALSE(game().table().currentGame());
    EXPECT_TRUE(screens().wasCalled("play.animateInTransitionalClouds()"));
    // The two waits enclose the end of the animation: after 0.9 seconds the play scene still runs,
    // and after 1.2 seconds in total the lobby must be open.
    world.run(0.9f);
    EXPECT_TRUE(game().screen().runningPlay());
    world.run(0.3f);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, PlayAgainStartsTheNextGameAtTheSameTable) {
    world.start();
    playUntilFirstQuestion();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.stage().step();
    EXPECT_TRUE(screens().wasCalled("lobby.startGame(1)"));
    EXPECT_EQ(game().table().currentGame()->getGameState(), TABLE_WAITING);
}

TEST_F(Navigation, GoingBackBeforeThePlaySceneOpensKeepsThePlayerInTheLobby) {
    world.start();
    joinPublicTable();
    game().navigation().showGamePlayScene();
    // Both calls happen without a frame between them, so the opening of the play scene is still
    // pending and must be withdrawn.
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, PlayAgainIsCancelledWhenThePlayerGoesBackToTheLobby) {
    world.start();
    playUntilFirstQuestion();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    // The later wish counts. This call must remove the pending start of a new game that the line
    // above has left for the lobby.
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    EXPECT_FALSE(screens().wasCalled("lobby.startGame(1)"));
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(PartyLink, IsNoLongerSavedAfterThePlayerJoinsAPublicTable) {
    world.start();
    playUntilFirstQuestion();
    settings().setText("PartyCode", "123456");
    // No frame runs before the check, so joining a public table must delete the saved party code
    // directly.
    game().seatManager().joinPublicTable("public", "");
    EXPECT_EQ(settings().getText("PartyCode"), "");
}

TEST_F(Navigation, BlockingNetworkPopupReappearsWhenCancelledOffline) {
    world.start();
    playUntilFirstQuestion();
    game().navigation().showBlockingNetworkPopup();
    // With a working network the call must not open a question, so the test can tell the two cases
    // apart by the dialog alone.
    EXPECT_EQ(dialogQuestion(), "");
    world.setNetwork(false);
    game().navigation().showBlockingNetworkPopup();
    // Cancelling does not help while the network is missing. The question must return at once,
    // which is what makes this dialog block the game.
    screens().answerQuestion(false);
    EXPECT_EQ(dialogQuestion(), kRetryText);
}

}  // namespace
