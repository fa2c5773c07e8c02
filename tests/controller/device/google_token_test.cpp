/*
 * Tests what happens to a game with a Google account when the server refuses its token: the game
 * requests another token through the simulated phone and logs in again, or falls back to the guest
 * account with a message. Each test first calls startWithGoogleAccount(). A typical test then sets
 * the phone's answers, makes the practice server refuse the token and ends the connection, in this
 * order, because the next login already depends on both. The fixture's runUntil() lets the phone
 * and the game advance together, and signInCount() shows how many requests have reached Google.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/controller_test.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/store.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/dialogs.h"
#include "device/java_device.h"
#include "engine/scene/director.h"
#include "practice/server.h"
#include "sdk/google_play_games_handler.h"

using testing::HasSubstr;

namespace {

constexpr char kRefusal[] = "User is not authorised (Check your user name and password)";
// With this answer to login() the request stays open until onActionResult() is called or the game
// stops waiting.
constexpr char kNoResultYet[] = "7";

// This is a base class, so that the phone is created before the game and destroyed after it.
struct PhoneMember {
    JavaDevice phone;
};

// C++ constructs base classes in the order of this list and destroys them in reverse, so
// PhoneMember must stay in front of ControllerTest, which holds the world.
class GoogleToken : protected PhoneMember, public ControllerTest {
protected:
    // Lets the phone finish its pending work before each check, so that the condition does not
    // miss a call that is still on its way.
    bool runUntil(const GameWorld::Condition& condition, float maxSeconds) {
        return world.runUntil(
            [&] {
                phone.waitUntilIdle();
                return condition();
            },
            maxSeconds);
    }
    // Checks the kind of account too, because the game can still count as logged in with the
    // previous account when the wait begins.
    bool waitForLogin(bool (*isExpectedAccount)()) {
        const bool isLoggedIn = runUntil([&] { return game().me().isLoggedIn() && isExpectedAccount(); }, 5);
        world.processUntilIdle();
        return isLoggedIn;
    }
    void startWithGoogleAccount() {
        acceptAllTokens();
        world.start();
        game().signIn().doGoogleLogin();
        ASSERT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGoogle));
        // Drops the calls of this first sign-in, so that signInCount() starts at zero in the
        // tests.
        phone.takeCalls();
        screens().clearRecords();
    }
    void acceptAllTokens() {
        world.xmppServer().setLoginHandler([](practice::ClientConnection& client) { client.acceptLogin(); });
    }
    // Makes the server refuse the current token from now on.
    void expireToken() {
        // The lambda keeps its own copy of the token. After a renewal the store holds another one,
        // which the server must accept, as it accepts the guest's login.
        const std::string expired = engine::protectedStore().get(keys::kGoogleToken);
        world.xmppServer().setLoginHandler([expired](practice::ClientConnection& client) {
            client.login().password == expired ? client.refuseLogin() : client.acceptLogin();
        });
    }
    void loseConnectionWithExpiredToken() {
        // The refusal must be in place before the connection ends, or the game could log in again
        // with the old token.
        expireToken();
        gameServer().disconnect();
    }
    void setGoogleAnswer(const char* method, const std::string& answer) {
        phone.setAnswer(std::string("GooglePlayGameLoginManager.") + method, answer);
    }
    // Loses the connection, and waits until the game has requested a new token. Google does not answer yet.
    void waitForTokenRequest() {
        // Must be set before the connection is lost, so that the request stays open. The count
        // below has to be exactly 1, so this helper suits only a test without earlier requests.
        setGoogleAnswer("login", kNoResultYet);
        loseConnectionWithExpiredToken();
        ASSERT_TRUE(runUntil([this] { return signInCount() == 1; }, 5));
    }
    void answerTokenRequest() {
        setGoogleAnswer("isLogined", "true");
        GooglePlayGamesHandler::getInstance()->onActionResult(nullptr, 0, "");
    }
    // Ends the login, and waits for the next one.
    void waitForNextLogin(const std::function<void()>& endLogin) {
        // A new "activetable" request marks the next login. The count is taken before the login
        // ends: if it is 1 here, the wait is over at 2. Asking isLoggedIn() instead could succeed
        // at once because of the old login.
        const std::size_t before = requestCount("activetable");
        endLogin();
        ASSERT_TRUE(runUntil([&] { return requestCount("activetable") > before; }, 5));
        world.processUntilIdle();
    }
    // Returns how often the game has asked Google to sign the player in.
    std::ptrdiff_t signInCount() {
        // Collects the calls, because runUntil() polls this method and takeCalls() hands over what
        // is new. If one poll receives the login() call and the next receives nothing, both return
        // 1.
        for (std::string& call : phone.takeCalls()) calls_.push_back(std::move(call));
        return std::ranges::count(calls_, "GooglePlayGameLoginManager.login()");
    }

private:
    std::vector<std::string> calls_;
};

TEST_F(GoogleToken, IsRenewedInTheLobbyWithoutAChangeOfTheAccount) {
    startWithGoogleAccount();
    const std::string player = game().me().myBareJid();
    game().dialogs().askForConfirmation(POPUP_TYPE::Message, "Question", "Yes", "No");
    // The second round expires the renewed token, which shows that a renewal can follow an earlier
    // one.
    for (int times = 0; times < 2; ++times) {
        waitForNextLogin([this] { loseConnectionWithExpiredToken(); });
        EXPECT_EQ(game().me().myBareJid(), player);
        EXPECT_EQ(dialogQuestion(), "Question");
        EXPECT_EQ(timedMessageText() + messageText(), "");
        EXPECT_FALSE(screens().wasCalled("closeWebView()"));
    }
}

TEST_F(GoogleToken, IsRenewedDuringAGameWithoutTheLossOfTheSeat) {
    startWithGoogleAccount();
    playUntilFirstQuestion();
    const std::string player = gameServer().playerInfo().id, table = gameServer().playerInfo().table;
    // First the connection ends while the program runs, then the program itself starts again. The
    // seat must survive both.
    for (const bool isRestarted : {false, true}) {
        SCOPED_TRACE(isRestarted);
        expireToken();
        waitForNextLogin([&] { isRestarted ? world.restart() : gameServer().disconnect(); });
        EXPECT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(gameServer().playerInfo().id, player);
        EXPECT_EQ(gameServer().playerInfo().table, table);
        EXPECT_EQ(game().table().currentTableId(), table);
        EXPECT_EQ(timedMessageText() + dialogQuestion(), "");
    }
}

// The store's window covers the game, which therefore runs in the background.
TEST_F(GoogleToken, ExpiryDuringAPurchaseDoesNotDelayTheCoins) {
    startWithGoogleAccount();
    playUntilFirstQuestion();
    const std::string player = gameServer().playerInfo().id;
    const std::int64_t coins = gameServer().playerInfo().coins;
    phone.setAnswer("IAPGooglePlay.payForProduct", "");  // The player has not paid yet.
    game().store().purchaseProductForSKU("com.quobi.chips.500");
    engine::director().enterBackground();
    expireToken();
    // The payment result arrives while the game is in the background and the token has already
    // expired. The player's ID completes the JSON text: the ID 42 would give
    // "developerPayload":"42".
    phone.callNative(
        "IAPWrapper.nativeOnPayResult",
        {"engine.plugin.IAPGooglePlay", "0", "",
         R"({"productId":"com.quobi.chips.500","purchaseToken":"1","developerPayload":")" + player + "\"}", "desktop"});
    engine::director().enterForeground();
    EXPECT_TRUE(runUntil([&] { return gameServer().playerInfo().coins == coins + 500; }, 5));
    EXPECT_EQ(gameServer().playerInfo().id, player);
}

struct FailedRenewal {
    // Becomes the last part of the test's name, so it must be unique and may contain only letters,
    // digits and underscores.
    const char* name;
    const char* method;  // of the Google sign-in
    const char* answer;  // "" is also the answer if there is no token
};
// GoogleTest finds this function through the type of its argument. Without it, a failure report
// would show the bytes of the pointers.
void PrintTo(const FailedRenewal& failure, std::ostream* out) { *out << failure.name; }

// WithParamInterface adds only the parameter. TestWithParam would bring in testing::Test a second
// time, next to the one from ControllerTest.
class FailedTokenRenewal : public GoogleToken, public testing::WithParamInterface<FailedRenewal> {
protected:
    void expectGuestAndMessage() {
        // The limit has to cover the case without an answer, in which the game first waits for
        // Google. An answer after 25 seconds must still count, as a test below shows.
        ASSERT_TRUE(runUntil([this] { return timedMessageText() == kRefusal; }, 35));
        EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGuest));
        EXPECT_EQ(dialogQuestion(), "");
        EXPECT_EQ(signInCount(), 1);
    }
};

TEST_P(FailedTokenRenewal, ShowsTheRefusalAndLogsInTheGuest) {
    startWithGoogleAccount();
    game().dialogs().askForConfirmation(POPUP_TYPE::Message, "Question", "Yes", "No");
    setGoogleAnswer(GetParam().method, GetParam().answer);
    screens().clearRecords();
    loseConnectionWithExpiredToken();
    expectGuestAndMessage();
    EXPECT_TRUE(screens().wasCalled("closeWebView()"));
    EXPECT_TRUE(screens().wasCalled("lobby.showFBButton(0)"));

    answerTokenRequest();
    world.run(1);
    EXPECT_TRUE(game().me().isLoggedInViaGuest()) << "a late answer of Google has no effect";
}

TEST_P(FailedTokenRenewal, ShowsTheRefusalInTheLobbyAfterAProgramStart) {
    startWithGoogleAccount();
    expireToken();
    setGoogleAnswer(GetParam().method, GetParam().answer);
    // The phone is not part of the world, so the answer set above also applies to the restarted
    // game.
    world.restart();
    expectGuestAndMessage();
    EXPECT_TRUE(game().screen().runningLobby());
}

const FailedRenewal kFailedRenewals[] = {
    {"NoSignIn", "login", "1 refused"},
    {"NoToken", "getOAuthId", ""},
    {"OtherAccount", "getUserId", "another account"},
    {"NoAnswer", "login", kNoResultYet},
};
// The lambda makes the cases readable in the test names, which end in "/NoToken" instead of "/1",
// for example.
INSTANTIATE_TEST_SUITE_P(All, FailedTokenRenewal, testing::ValuesIn(kFailedRenewals),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(GoogleToken, TimeoutClosesPanelsThatThePlayerHasOpenedMeanwhile) {
    startWithGoogleAccount();
    waitForTokenRequest();
    // The panel is opened after the connection was lost, so it must be the end of the wait that
    // closes it.
    game().adminMessages().showAlertLayer();
    ASSERT_TRUE(isPanelOpen(PanelKind::Alerts));
    ASSERT_TRUE(runUntil([this] { return timedMessageText() == kRefusal; }, 35));
    EXPECT_FALSE(isPanelOpen(PanelKind::Alerts));
}

TEST_F(GoogleToken, IsRenewedOnlyOnceIfTheServerAlsoRefusesTheNewToken) {
    startWithGoogleAccount();
    // Refuses by domain and not by password, so that a new token does not help either, while the
    // guest can still log in.
    world.xmppServer().setLoginHandler([](practice::ClientConnection& client) {
        client.login().domain.starts_with("google") ? client.refuseLogin() : client.acceptLogin();
    });
    gameServer().disconnect();
    ASSERT_TRUE(runUntil([this] { return timedMessageText() == kRefusal; }, 5));
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGuest));
    EXPECT_EQ(signInCount(), 1);
}

TEST_F(GoogleToken, IsNotRenewedIfTheAccountHasLoggedInElsewhere) {
    startWithGoogleAccount();
    // The server still accepts the token here. The game must become a guest because of the event
    // alone, without a request to Google.
    gameServer().triggerEvent(practice::ServerEvent::LoginElsewhere);
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGuest));
    EXPECT_THAT(timedMessageText(), HasSubstr("signed in from some other location"));
    EXPECT_EQ(signInCount(), 0);
}

TEST_F(GoogleToken, IsNotAwaitedAfterThePlayerHasLoggedOut) {
    startWithGoogleAccount();
    waitForTokenRequest();
    game().signIn().logoutFromGoogle();
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGuest));
    EXPECT_EQ(timedMessageText(), "");
    answerTokenRequest();
    world.run(31);
    EXPECT_TRUE(game().me().isLoggedInViaGuest());
}

TEST_F(GoogleToken, IsAwaitedWhenTheNetworkChangesOrThePhoneIsSuspended) {
    startWithGoogleAccount();
    waitForTokenRequest();
    world.setNetwork(true);  // The phone has changed from one network to another.
    world.run(5);
    engine::director().enterBackground();
    world.run(20);
    // The answer arrives after 5 + 20 seconds, while the game is still in the background, and must
    // not be lost on the return to the foreground.
    answerTokenRequest();
    engine::director().enterForeground();
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGoogle));
    EXPECT_EQ(timedMessageText(), "");
    EXPECT_EQ(signInCount(), 1);
}

// The network is also lost for a moment, which does not end the wait.
TEST_F(GoogleToken, IsUsedIfGoogleAnswersAfter25Seconds) {
    startWithGoogleAccount();
    waitForTokenRequest();
    // The wait lasts 12 + 3 + 10 = 25 seconds in total, including the 3 seconds without a network.
    world.run(12);
    world.setNetwork(false);
    world.run(3);
    world.setNetwork(true);
    world.run(10);
    answerTokenRequest();
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGoogle));
    EXPECT_EQ(timedMessageText(), "");
    EXPECT_EQ(signInCount(), 1);
}

TEST_F(GoogleToken, IsRenewedAgainIfTheNewTokenExpiresWhileThePhoneIsSuspended) {
    startWithGoogleAccount();
    // The new token is the old one again, so the server refuses it too.
    setGoogleAnswer("getOAuthId", engine::protectedStore().get(keys::kGoogleToken));
    waitForTokenRequest();
    engine::director().enterBackground();
    world.step(3600);
    engine::director().enterForeground();
    answerTokenRequest();
    // Set after the first answer, so that the second request finds a token that differs from the
    // refused one.
    setGoogleAnswer("getOAuthId", "a third token");
    setGoogleAnswer("login", "0");
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGoogle));
    EXPECT_EQ(timedMessageText(), "");
    // The second request is allowed because an hour has passed since the first. When the new token
    // is refused at once, as in IsRenewedOnlyOnceIfTheServerAlsoRefusesTheNewToken, one request
    // must be enough.
    EXPECT_EQ(signInCount(), 2);
}

TEST_F(GoogleToken, IsRequestedAgainIfTheNetworkWasLostBeforeTheAnswer) {
    startWithGoogleAccount();
    waitForTokenRequest();
    world.setNetwork(false);
    // The reported network state alone does not rule out a working connection, so the server has
    // to turn the game away as well.
    world.xmppServer().refuseConnections();
    world.run(15);
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());

    setGoogleAnswer("login", "0");
    world.xmppServer().acceptConnections();
    world.setNetwork(true);
    EXPECT_TRUE(waitForLogin(roles::OwnPlayer::isLoggedInViaGoogle));
    // The first request was never answered, so the game needs a second one after the network has
    // returned.
    EXPECT_EQ(signInCount(), 2);
}

// The connection can still work, for example while the phone changes to another network.
TEST_F(GoogleToken, IsNotRequestedContinuouslyWhileThePhoneReportsNoNetwork) {
    startWithGoogleAccount();
    setGoogleAnswer("login", "1 no network");
    expireToken();
    world.setNetwork(false);
    // Runs for the full 10 seconds unless a seventh request comes. Together with the next line
    // this allows 2 to 6 requests: the game must try again, but with pauses.
    EXPECT_FALSE(runUntil([this] { return signInCount() > 6; }, 10));
    EXPECT_GT(signInCount(), 1);
    EXPECT_TRUE(game().me().isLoggedInViaGoogle());
}

}  // namespace
