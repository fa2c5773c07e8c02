// Tests links into the game, and the deletion of an account, which a link requests.

#include "engine/device/links.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_pages.h"
#include "controller/base/own_player.h"
#include "controller/entry/account_deletion.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "platform/deployment_config.h"
#include "platform/web/external_urls.h"
#include "scripted_table_test.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Link = roles::DeepLinks::Link;

// Base of the tests about links. A test either hands a link to the game directly, which lets
// nothing else happen yet, or uses followLink(), which also lets the game act on it.
class DeepLinks : public ControllerTest {
protected:
    // Runs the world until it is idle, so that an expectation right after this call sees what the
    // link caused, or can rely on its having caused nothing.
    void followLink(const Link& link) {
        game().deepLinks().onDataFromDeepIntegrationReceived(link);
        world.processUntilIdle();
    }
    // Opens the lobby, and processes the saved links twice. The second time must have no effect.
    void continueToLobby() {
        // Showing the lobby causes the first pass over the saved links. The explicit call below is
        // the second one, so an action that stays saved after it was carried out would be counted
        // twice.
        game().navigation().showGameSelection();
        world.processUntilIdle();
        game().deepLinks().processDeeplinksIfAny();
        world.processUntilIdle();
    }

    // Records the links that leave the game for the device's browser. Pages inside the game appear
    // as openWebView calls in screens() instead.
    const engine::LinkRecorder browser;
};

// Pairs a link with the trace that its action leaves in screens().calls. The tests compare
// strings, so a changed text in a dialog also needs a change here.
struct LinkCase {
    const char* name;
    Link link;
    std::string expectedCall;  // the call of a fake screen that the link must cause
};

// Also supplies the test names, because PrintToStringParamName prints the parameter through this
// function. Names must therefore be unique and consist of letters, digits and underscores.
void PrintTo(const LinkCase& linkCase, std::ostream* out) { *out << linkCase.name; }

// Each TEST_P of this suite runs once per LinkCase. With five tests and eleven cases, a new case
// adds five tests, so its link has to work both at once and after waiting on the splash screen.
class EachDeepLink : public DeepLinks, public testing::WithParamInterface<LinkCase> {};

TEST_P(EachDeepLink, IsFollowedImmediatelyWhenThePlayerIsLoggedIn) {
    world.start();
    addStoreProducts();
    followLink(GetParam().link);
    EXPECT_EQ(screens().callCount(GetParam().expectedCall), 1) << testing::PrintToString(screens().calls);
}

TEST_P(EachDeepLink, WaitsForTheLobbyWhenTappedBeforeTheLogin) {
    // The game gets the link before any login, and the world isn't run here, so the link can only
    // be saved for later.
    game().deepLinks().onDataFromDeepIntegrationReceived(GetParam().link);
    logInDuringSplash();
    // Asks for the saved links explicitly while the splash screen is still there. Without this
    // call, the test would not show that processing itself is held back until the lobby.
    game().deepLinks().processDeeplinksIfAny();
    world.processUntilIdle();
    EXPECT_FALSE(screens().wasCalled(GetParam().expectedCall));

    continueToLobby();
    EXPECT_EQ(screens().callCount(GetParam().expectedCall), 1) << testing::PrintToString(screens().calls);
}

TEST_P(EachDeepLink, WaitsForTheLobbyWhenTappedOnTheSplashScreen) {
    logInDuringSplash();
    // Here the login is already complete when the link arrives. This shows that being logged in is
    // not enough, and that the lobby has to be open as well.
    followLink(GetParam().link);
    EXPECT_FALSE(screens().wasCalled(GetParam().expectedCall));
    // Confirms that the link was really held back on the splash screen, and that it did not move
    // the game on by itself.
    EXPECT_TRUE(game().screen().runningSplash());

    continueToLobby();
    EXPECT_EQ(screens().callCount(GetParam().expectedCall), 1) << testing::PrintToString(screens().calls);
}

TEST_P(EachDeepLink, IsFollowedOnlyOnceWhenTappedRepeatedly) {
    // The same link arrives three times: once before the login and twice after it. Together with
    // the two passes in continueToLobby(), it still has to cause a single call.
    game().deepLinks().onDataFromDeepIntegrationReceived(GetParam().link);
    logInDuringSplash();
    followLink(GetParam().link);
    followLink(GetParam().link);

    continueToLobby();
    EXPECT_EQ(screens().callCount(GetParam().expectedCall), 1) << testing::PrintToString(screens().calls);
}

TEST_P(EachDeepLink, IsFollowedInTheLobbyAfterALostConnectionOnTheSplashScreen) {
    logInDuringSplash();
    followLink(GetParam().link);
    // Raises the logout signal by hand, with the link already saved. The logout must not discard
    // the link, which the lobby then follows once.
    game().me().SignalLoggedOut();
    addStoreProducts();

    continueToLobby();
    EXPECT_EQ(screens().callCount(GetParam().expectedCall), 1) << testing::PrintToString(screens().calls);
}

// The first two cases contain a second key that also leads to a table. They expect the action of
// message when join_table is present too, and that of join_table when create_party is. The
// leaderboard case expects the login popup with a text of its own, which distinguishes it from the
// popup of the login link.
INSTANTIATE_TEST_SUITE_P(
    All, EachDeepLink,
    testing::Values(
        LinkCase{"Party", {{"message", "1111"}, {"join_table", "1"}}, "dialog.setMessage(Joining party . . .)"},
        LinkCase{"Table", {{"join_table", "1"}, {"create_party", "1"}}, "dialog.setMessage(Searching for game)"},
        LinkCase{"NewParty", {{"create_party", "1"}}, "party.enter()"},
        LinkCase{"Coins", {{"open_product_store", "1"}}, "CoinStore.setProductList()"},
        LinkCase{"Energy", {{"open_energy_store", "1"}}, "EnergyStore.setProductList()"},
        LinkCase{"PowerUps", {{"open_powerup_store", "1"}}, "PowerUpStore.setProductList()"},
        LinkCase{"Purchase", {{"coin_sku", "chips_1"}}, "dialog.setMessage(Processing Your Request)"},
        LinkCase{"Login", {{"logintype", "google"}}, "login.showLoginPopupButtons(0, )"},
        LinkCase{"Page", {{"openweb", "internal"}, {"url", "https://quiz.test/a"}}, "openWebView(https://quiz.test/a)"},
        LinkCase{"Leaderboard",
                 {{"open_window", "leaderboard"}},
                 "login.showLoginPopupButtons(1, Login to get Leaderboard)"},
        LinkCase{"Achievements", {{"open_window", "achievement"}}, "Achievements.setList()"}),
    testing::PrintToStringParamName());

TEST_F(DeepLinks, SavedPartyLinkIsFollowedOnceAfterARestart) {
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    // The link has not been followed yet at this point. The party code has to outlast the restart
    // for the join below to happen.
    world.restart();
    world.start();
    ASSERT_NE(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().table().currentGame()->getPartyCode(), "1111");

    // The player already sits at party 1111, so this link asks for nothing new. The count stays at
    // the one request made after the restart, and the other two actions in the link are dropped
    // with it.
    followLink({{"message", "1111"}, {"create_party", "1"}, {"open_product_store", "1"}});
    EXPECT_EQ(requestCount("jointable"), 1u);
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::CoinStore));
}

TEST_F(DeepLinks, AccountDeletionAndTournamentLinksWaitForTheLobby) {
    logInDuringSplash();
    // Prepares the reply in advance. It is used up by the first deletion request, which this test
    // expects only after the player confirms.
    gameServer().answerOnce("deletedata", "<message1>Noted</message1>");
    const Link link{{"delete_account_request", "1"}, {"tournament", "start:open"}};
    // The link is delivered twice, yet the lobby must send one join request and, later, one
    // deletion request.
    game().deepLinks().onDataFromDeepIntegrationReceived(link);
    followLink(link);
    // The counts are unsigned, so a sum of zero means that neither request was sent.
    EXPECT_EQ(requestCount("deletedata") + requestCount("jointable"), 0u);

    continueToLobby();
    // The tournament comes first. The question about the deletion waits until the player has left
    // that table and is back in the lobby.
    EXPECT_EQ(requestCount("jointable"), 1u);
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    EXPECT_EQ(dialogQuestion(), "Are you sure, you want to delete your account?");
    screens().answerQuestion(true);
    world.processUntilIdle();
    EXPECT_EQ(requestCount("deletedata"), 1u);
    EXPECT_EQ(dialogQuestion(), "Noted");
}

TEST_F(DeepLinks, AccountDeletionLinkIsDiscardedWhenTheAccountChanges) {
    logInDuringSplash();
    followLink({{"delete_account_request", "1"}});
    // The saved request was meant for the previous account. If it outlived the change, the lobby
    // would ask the player to delete a different account.
    game().me().SignalAccountChanged();
    continueToLobby();
    EXPECT_EQ(dialogQuestion(), "");
}

// Runs two scenes that both end with a guest login but differ in the fate of the party code. A
// logout by the player drops the code, while a login that the server rejects keeps it, so there
// the guest joins the party.
TEST_F(DeepLinks, SavedPartyLinkIsDiscardedByALogoutButNotByARejectedLogin) {
    for (const bool isRefused : {false, true}) {
        SCOPED_TRACE(isRefused ? "the server rejects the login" : "the player logs out");
        saveGoogleLogin();
        // The lambda copies isRefused, because the server keeps the handler after this statement.
        // In the second scene it refuses just the domains that start with "google", so the login
        // as a guest still succeeds.
        world.xmppServer().setLoginHandler([isRefused](practice::ClientConnection& client) {
            isRefused&& client.login().domain.starts_with("google") ? client.refuseLogin() : client.acceptLogin();
        });
        world.restart();
        if (isRefused) followLink({{"message", "1111"}});
        ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() && game().me().isLoggedIn(); }, 20));
        if (!isRefused) {
            // Writes the code straight into the settings. A link followed here would be carried
            // out at once, because the player is already logged in and in the lobby.
            settings().setText(keys::kPendingPartyCode, "1111");
            game().signIn().logoutFromGoogle();
        }
        ASSERT_TRUE(
            world.runUntil([this] { return game().me().isLoggedIn() && game().me().isLoggedInViaGuest(); }, 20));
        // Gives the game three seconds to join. The first scene expects that nothing happens, and
        // there is no condition to wait for in that case.
        world.run(3);
        EXPECT_EQ(game().table().currentGame() != nullptr, isRefused);
    }
}

TEST_F(DeepLinks, PartyLinkIsFollowedAfterAFailedGoogleSignIn) {
    world.start();
    gameServer().disconnect();
    ASSERT_TRUE(world.waitUntil([this] { return !game().me().isLoggedIn(); }));
    // The player is offline now, so the party code has to wait for the next login.
    followLink({{"message", "1111"}});
    game().signIn().doGoogleLogin();
    // Reports the failed sign-in by hand. The game then has to log in some other way and still
    // follow the saved link, which the wait below allows 20 seconds for.
    game().signIn().socialLoginDone(false);
    EXPECT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }, 20));
}

TEST_F(DeepLinks, NewLinkReplacesASavedPartyLink) {
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    // The second link has no party code, but it still displaces the first one. The start therefore
    // opens the alerts and sends no join request.
    game().deepLinks().onDataFromDeepIntegrationReceived({{"open_window", "alert"}});
    world.start();
    EXPECT_EQ(requestCount("jointable"), 0u);
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Alerts));
}

TEST_F(DeepLinks, ReturnToTheGameWithoutALinkKeepsTheSavedPartyLink) {
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    // An empty link contains no action and, unlike the alert link in the previous test, must not
    // displace the saved one.
    game().deepLinks().onDataFromDeepIntegrationReceived({});
    world.start();
    ASSERT_NE(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().table().currentGame()->getPartyCode(), "1111");
}

TEST_F(DeepLinks, PartyLinkFollowedDuringAGameIsNotRepeatedInTheLobby) {
    world.start();
    playUntilFirstQuestion();
    followLink({{"message", "1111"}});
    world.run(2);
    game().navigation().goBackToGameSelection();
    // Asks for the saved links once more in the lobby, where a code that was left over would be
    // followed again.
    game().deepLinks().processDeeplinksIfAny();
    world.run(2);
    EXPECT_NE(game().screen().runningLobby(), nullptr);
    // One request belongs to the game that was played first and one to the party. A third would
    // mean that the lobby repeated the link.
    EXPECT_EQ(requestCount("jointable"), 2u);
}

// The phone disconnects while the player is in the other app that contains the link.
TEST_F(DeepLinks, PageLinkFollowedDuringAGameWaitsUntilThePlayerLeavesTheTable) {
    // The record of calls accumulates, so a false result means that the page has not been opened
    // at any time so far.
    const auto isPageOpen = [this] { return screens().wasCalled("openWebView(https://quiz.test/a)"); };
    world.start();
    playUntilFirstQuestion();
    gameServer().disconnect();
    ASSERT_TRUE(world.waitUntil([this] { return !game().me().isLoggedIn(); }));
    followLink({{"openweb", "internal"}, {"url", "https://quiz.test/a"}});
    // The new login alone must not open the page, because the player still has a seat at the
    // table.
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }, 20));
    world.processUntilIdle();

    // This way back shows the lobby but keeps the seat. The page therefore stays closed although
    // the lobby is running, and opens after leaveShownTableIfAny() gives up the seat.
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.processUntilIdle();
    ASSERT_TRUE(game().screen().runningLobby());
    EXPECT_FALSE(isPageOpen());
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    EXPECT_TRUE(isPageOpen());
}

TEST_F(DeepLinks, PageAndTicketLinkFollowedOnTheSplashScreenWaitsUntilThePlayerLeavesTheTable) {
    // Adds up the page and the ticket purchase, so that one number covers both. It is 0 while the
    // link waits and 2 when both have happened.
    const auto countOpened = [this] {
        return screens().callCount("openWebView(https://quiz.test/a)") +
               screens().callCount("dialog.setMessage(Processing Your Request)");
    };
    world.start();
    playUntilFirstQuestion();
    // Restarts in the middle of a game, so the player still has a seat. That is why opening the
    // lobby below leads back to the table, as the assertion on runningPlay() checks.
    world.restart();
    logInDuringSplash();
    followLink({{"openweb", "internal"}, {"url", "https://quiz.test/a"}, {"tournament_sku", "ticket:cup"}});
    continueToLobby();
    ASSERT_TRUE(game().screen().runningPlay());
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.processUntilIdle();
    EXPECT_EQ(countOpened(), 0);

    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    EXPECT_EQ(countOpened(), 2);
}

TEST_F(DeepLinks, PartyLinkWithoutACodeDoesNotRemoveThePlayerFromTheTable) {
    world.start();
    game().party().createAPartyTable();
    world.processUntilIdle();
    const std::string table = game().table().currentTableId();
    ASSERT_NE(table, "");
    // The key is present, but the code is empty. The player must keep the table, and the count
    // below stays at the one request that created it.
    followLink({{"message", ""}});
    EXPECT_TRUE(game().table().isCurrentTable(table));
    EXPECT_EQ(requestCount("jointable"), 1u);
}

// The order matters, because the last dialog covers the others.
TEST_F(DeepLinks, ActionsOfASavedLinkAreExecutedInAFixedOrder) {
    // Lists the leaderboard first and the login last, whereas the expected order is login, page,
    // leaderboard. The order of the keys in a link therefore has no influence.
    game().deepLinks().onDataFromDeepIntegrationReceived({{"open_window", "leaderboard"},
                                                          {"openweb", "internal"},
                                                          {"url", "https://quiz.test/a"},
                                                          {"logintype", "google"}});
    world.start();
    std::vector<std::string> opened;
    // Keeps only the popups and pages that the link opens, because the start of the game causes
    // other calls too.
    for (const std::string& call : screens().calls) {
        if (call.starts_with("login.show") || call.starts_with("openWebView")) opened.push_back(call);
    }
    EXPECT_THAT(opened, ElementsAre("login.showLoginPopupButtons(0, )", "openWebView(https://quiz.test/a)",
                                    "login.showLoginPopupButtons(1, Login to get Leaderboard)"));
}

TEST_F(DeepLinks, TournamentStartLinkMakesThePlayerLeaveTheCurrentTable) {
    world.start();
    joinPublicTable();
    // Watching leaves the current seat alone. With "start:cup", the game leaves the table and asks
    // for a tournament seat, and the part after the colon becomes the game_id "cup".
    followLink({{"tournament", "watch:cup"}});
    EXPECT_EQ(requestCount("leavetable"), 0u);
    followLink({{"tournament", "start:cup"}});
    EXPECT_EQ(requestCount("leavetable"), 1u);
    // Takes the last request, because the first one came from joinPublicTable().
    const practice::Element join = gameServer().receivedStanzas("jointable").back()["query"];
    EXPECT_EQ(join["type"].text, "tournament");
    EXPECT_EQ(join["game_id"].text, "cup");
}

TEST_F(DeepLinks, OpenOnlyWebPagesAndAppStorePages) {
    world.start();
    // Removes the calls made during the start, which would otherwise break the comparison with an
    // empty list.
    screens().clearRecords();
    // Tries each URL both inside the game and in the browser. The last one, "http", checks that a
    // bare scheme name without "://" isn't enough.
    for (const char* url :
         {"javascript:alert(1)", "file:///data/secrets", "intent://x", "content://contacts", "http"}) {
        followLink({{"openweb", "internal"}, {"url", url}});
        followLink({{"openweb", "external"}, {"url", url}});
    }
    // A store page is a matter for the device, so it isn't opened inside the game, but the same
    // URL works as an external link below.
    followLink({{"openweb", "internal"}, {"url", "market://details?id=quiz"}});
    EXPECT_THAT(screens().calls, IsEmpty());

    followLink({{"openweb", "external"}, {"url", "market://details?id=quiz"}});
    followLink({{"openweb", "external"}, {"url", "HTTPS://quiz.test"}});
    // The list is compared as a whole, so it also proves that none of the URLs refused above
    // reached the browser. The scheme may be in capitals, and the URL is passed on unchanged.
    EXPECT_THAT(browser.openedLinks(), ElementsAre("market://details?id=quiz", "HTTPS://quiz.test"));
}

TEST_F(DeepLinks, OnlyTheGamesOwnTournamentPageReceivesThePlayersId) {
    world.start();
    screens().clearRecords();
    const std::string home = quobi::deploymentConfig().text("pages", "home");
    // Only the first URL gets the id. The second already has a uid, the third has no tid, and the
    // last one is on another host, so these three are opened as they are.
    for (const std::string& url :
         {home + "?tid=1", home + "?tid=1&uid=2", home, std::string("https://evil.test/?tid=1")})
        followLink({{"openweb", "internal"}, {"url", url}});
    EXPECT_THAT(screens().calls, ElementsAre("openWebView(" + home + "?tid=1&uid=" + game().me().myJid() + ")",
                                             "openWebView(" + home + "?tid=1&uid=2)", "openWebView(" + home + ")",
                                             "openWebView(https://evil.test/?tid=1)"));
}

using GamePages = ControllerTest;

// The configured URL may be an http URL, because hosts usually redirect their http pages to https.
TEST_F(GamePages, OnlyHttpsPagesOnConfiguredHostsAreTrusted) {
    const struct {
        std::string configuredUrl, url;
        bool isGamePage;
    } cases[] = {
        {"http://quiz.test/cup", "https://quiz.test/cup?round=2", true},
        {"http://quiz.test:80", "HTTPS://Quiz.test:443/", true},
        {"https://quiz.test/", "https://quiz.test:8443/", true},
        {"http://quiz.test/cup", "http://quiz.test/cup", false},
        {"https://quiz.test/cup", "http://quiz.test/cup", false},
        {"http://quiz.test:8080/", "https://quiz.test/", false},
        {"http://quiz.test/", "https://quiz.test:8443/", false},
        {"http://quiz.test/", "https://quiz.test@evil.test/", false},
        {"http://", "https://", false},
    };
    // Binds the last field as expected, because its own name would hide the function isGamePage()
    // that the loop calls.
    for (const auto& [configuredUrl, url, expected] : cases) {
        EXPECT_EQ(isGamePage(url, {.tournamentUrl = configuredUrl}), expected) << configuredUrl << " and " << url;
    }
}

TEST_F(GamePages, PagesOfHelpDesksAndSponsorsAreNotTrusted) {
    const ConfigValues config{.helpSupportUrl = "https://help.test/",
                              .tournamentPromoButtonGotoUrl = "https://sponsor.test/"};
    // Both URLs equal their configured value exactly and are still rejected. What counts is which
    // setting a URL comes from, not merely that it is configured.
    for (const std::string& url : {config.helpSupportUrl, config.tournamentPromoButtonGotoUrl}) {
        EXPECT_FALSE(isGamePage(url, config)) << url;
    }
}

TEST_F(DeepLinks, RecognizeUrlsThatCloseAWebPage) {
    world.start();
    // The added query shows that the closing URL is recognized even when something follows it.
    EXPECT_TRUE(game().deepLinks().isDeepLinkOrFinishUrlString(quobi::urlThatClosesPage() + "?done"));
    EXPECT_TRUE(game().deepLinks().isDeepLinkOrFinishUrlString("quobiyarvel://open"));
    EXPECT_FALSE(game().deepLinks().isDeepLinkOrFinishUrlString("https://quiz.test/help"));
}

TEST(AccountDeletionCountdown, ShowsDaysHoursMinutesAndSeconds) {
    // Negative times are shown as zero, and fractions of a second are cut off: 3,725,999 ms are
    // 3725 s, or 1 h 2 min 5 s. Days appear from 86,400,000 ms on. For 200,000,000 ms, two days
    // take 172,800 s of the 200,000 s, and the remaining 27,200 s are 7 h 33 min 20 s.
    for (const auto& [milliseconds, text] :
         std::initializer_list<std::pair<double, const char*>>{{-5000, "00h 00m 00s"},
                                                               {3'725'999, "01h 02m 05s"},
                                                               {86'400'000, "01d 00h 00m 00s"},
                                                               {172'799'999, "01d 23h 59m 59s"},
                                                               {200'000'000, "2d 07h 33m 20s"}}) {
        EXPECT_EQ(roles::AccountDeletion::humanReadableTimeFromMillisecond(milliseconds), text);
    }
}

// Only Java can parse the URL of a link. So in these tests, the link of a button consists only of the key.
class AccountDeletion : public ScriptedTableTest {
protected:
    void SetUp() override {
        ScriptedTableTest::SetUp();
        // Sends a pressed button down the same path as a tapped link: the text of its actionlink
        // becomes the key that followLink() passes to the game.
        game().accountDeletion().setLinkHandler([this](const std::string& key) { followLink(key); });
    }
    void followLink(const std::string& key) { game().deepLinks().onDataFromDeepIntegrationReceived({{key, "true"}}); }
    // The kind assigns the button to a dialog: button1 belongs to message1 and button2 to
    // message2. Buttons with an empty link just close the dialog.
    static std::string button(const std::string& kind, const std::string& text, const std::string& link) {
        return tag(kind, tag("buttontext", text) + tag("actionlink", link));
    }
    // The dialog shows these as "Keep|Later", with the last one first. So answerQuestion(true)
    // presses Keep and cancels the deletion, and answerQuestion(false) presses Later.
    static std::string noticeButtons() {
        return button("button2", "Later", "") + button("button2", "Keep", "delete_account_request_cancel");
    }
    // The word "time" in the message is the place of the countdown: with 60 seconds, the text
    // becomes "Gone in 00h 01m 00s." The default of 3725 seconds is 01h 02m 05s.
    void pushDeletionNotice(const std::string& seconds = "3725") {
        pushFromTable("rbz:iq:accountdeletion",
                      tag("message", "Gone in time.") + tag("time", seconds) + noticeButtons());
    }
    // Takes the player to a table, where no question may be visible, and back to the lobby, where
    // a waiting notice can appear again. A failed ASSERT ends this helper but not the test that
    // calls it.
    void playAndReturnToLobby() {
        pushTableInfo("public", "ask_question");
        ASSERT_TRUE(game().screen().runningPlay());
        EXPECT_EQ(dialogQuestion(), "");
        game().seatManager().leaveShownTableIfAny();
        game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }));
        world.processUntilIdle();
    }
};

TEST_F(AccountDeletion, CanBeRequestedAndCancelled) {
    // The reply contains two messages, which become two dialogs in a row, each with its own pair
    // of buttons.
    gameServer().answerOnce("deletedata", tag("message1", "Noted") + tag("message2", "Gone in time.") +
                                              tag("time", "60") + button("button1", "Close", "") +
                                              button("button1", "Quit", "") + noticeButtons());
    followLink("delete_account_request");
    screens().answerQuestion(false);
    EXPECT_EQ(messageText(), "") << "the deletion needs a confirmation";
    followLink("delete_account_request");
    screens().answerQuestion(true);
    EXPECT_EQ(messageText(), "Processing...");
    // Requesting and cancelling use the same request. The reject flag tells them apart: "false"
    // asks for the deletion, and "true" takes it back.
    EXPECT_EQ(lastRequest("rbz:iq:deletedata")["reject"].text, "false");
    EXPECT_EQ(dialogQuestion(), "Noted");
    EXPECT_EQ(screens().questionButtons(), "Quit|Close");

    screens().answerQuestion(false);
    EXPECT_EQ(dialogQuestion(), "Gone in 00h 01m 00s.");
    EXPECT_EQ(screens().questionButtons(), "Keep|Later");

    gameServer().answerOnce("deletedata", tag("reject", "true") + tag("message1", "Welcome back"));
    screens().answerQuestion(true);
    EXPECT_EQ(lastRequest("rbz:iq:deletedata")["reject"].text, "true");
    // Lets the countdown time pass, which must not write over the server's final message.
    world.run(2);
    EXPECT_EQ(dialogQuestion(), "Welcome back");
    EXPECT_EQ(messageText(), "");
}

TEST_F(AccountDeletion, CountdownChangesOnlyTheDialogAboutTheDeletion) {
    pushDeletionNotice("2");
    // Runs longer than the two seconds of the notice, so the countdown has to stop at zero.
    world.run(5);
    EXPECT_EQ(dialogQuestion(), "Gone in 00h 00m 00s.");

    pushDeletionNotice();
    // The extra tenth of a second ensures that one full second has been counted: 3725 becomes
    // 3724, which is 01h 02m 04s.
    world.run(1.1f);
    EXPECT_EQ(dialogQuestion(), "Gone in 01h 02m 04s.");
    // This question waits behind the notice and appears when Later closes it. Two more seconds
    // must then leave its text alone.
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "Fine?", "Yes", "No");
    screens().answerQuestion(false);
    world.run(2);
    EXPECT_EQ(dialogQuestion(), "Fine?");
}

TEST_F(AccountDeletion, NoticeReappearsInTheLobbyUntilThePlayerAnswersIt) {
    pushDeletionNotice();
    playAndReturnToLobby();
    // Later counts as an answer, so the next return to the lobby shows no notice.
    screens().answerQuestion(false);
    playAndReturnToLobby();
    EXPECT_EQ(dialogQuestion(), "");

    pushDeletionNotice();
    // The server refuses the cancellation, so the deletion still stands. After the error message
    // is closed, the notice has to appear again on the next return to the lobby.
    gameServer().refuseOnce("deletedata", "");
    screens().answerQuestion(true);
    world.processUntilIdle();
    EXPECT_EQ(dialogQuestion(), "Please try again later");
    screens().answerQuestion(true);
    world.processUntilIdle();
    playAndReturnToLobby();

    // This reply confirms the cancellation without a message, so no dialog follows, and the notice
    // is gone for good.
    gameServer().answerOnce("deletedata", tag("reject", "true"));
    screens().answerQuestion(true);
    world.processUntilIdle();
    EXPECT_EQ(dialogQuestion(), "");
    playAndReturnToLobby();
    EXPECT_EQ(dialogQuestion(), "");
}

TEST_F(AccountDeletion, NoticeReappearsWhenTheServerDoesNotConfirmTheCancellation) {
    pushDeletionNotice();
    // The handler does nothing, so the request remains unanswered until the connection breaks.
    gameServer().interceptOnce("deletedata", [](practice::ClientConnection&, const practice::Element&) {});
    screens().answerQuestion(true);
    world.processUntilIdle();
    EXPECT_EQ(dialogQuestion(), "") << "the request to cancel is pending";
    gameServer().disconnect();
    // Recognizes the notice by its buttons, because its text changes with the countdown.
    EXPECT_TRUE(world.runUntil([this] { return screens().questionButtons() == "Keep|Later"; }, 60));
}

TEST_F(AccountDeletion, ServersReplyIsShownWhenThePlayerReturnsToTheLobby) {
    const std::pair<const char*, std::string> answers[] = {
        {"delete_account_request", tag("message1", "Noted")},
        {"delete_account_request_cancel", tag("message1", "Welcome back") + tag("reject", "true")}};
    for (const auto& [link, answer] : answers) {
        practice::Element request;
        // Holds the reply back and keeps a copy of the request, so that the test can answer it
        // later, when the player sits at a table.
        gameServer().interceptOnce(
            "deletedata", [&](practice::ClientConnection&, const practice::Element& asked) { request = asked; });
        followLink(link);
        // Only the request for deletion asks for a confirmation. The link that cancels it is
        // carried out without a question.
        if (!dialogQuestion().empty()) screens().answerQuestion(true);
        world.processUntilIdle();
        ASSERT_EQ(messageText(), "Processing...");
        pushTableInfo("party");  // A banner may have led the player to this table.
        connection->answer(request, query("rbz:iq:deletedata", answer));
        world.processUntilIdle();
        EXPECT_EQ(messageText() + dialogQuestion(), "");

        game().seatManager().leaveShownTableIfAny();
        game().navigation().goBackToGameSelection();
        world.run(0.1f);  // The game shows each notice in its own frame.
        // Looks for the shown text as a complete message1 element, so an empty dialog would not
        // pass.
        EXPECT_THAT(answer, testing::HasSubstr(tag("message1", dialogQuestion())));
        // Closes the notice, because the next round takes any open question for a confirmation.
        screens().answerQuestion(true);
        world.processUntilIdle();
    }
}

TEST_F(AccountDeletion, CancellationRemovesWaitingNoticesAboutTheDeletion) {
    practice::Element request;
    gameServer().interceptOnce("deletedata",
                               [&](practice::ClientConnection&, const practice::Element& asked) { request = asked; });
    followLink("delete_account_request");
    screens().answerQuestion(true);
    world.processUntilIdle();
    pushTableInfo("party");
    // Both messages of this reply wait while the player is at the party table, and both concern
    // the deletion. The cancellation below makes them obsolete, so that its own reply is the one
    // shown in the lobby.
    connection->answer(request, query("rbz:iq:deletedata", tag("message1", "Noted") + tag("message2", "Gone in time.") +
                                                               tag("time", "60") + button("button1", "Close", "") +
                                                               button("button1", "Delete", "delete_account_request") +
                                                               noticeButtons()));
    world.processUntilIdle();
    gameServer().answerOnce("deletedata", tag("reject", "true") + tag("message1", "Welcome back"));
    followLink("delete_account_request_cancel");
    world.processUntilIdle();
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    world.run(1);
    EXPECT_EQ(dialogQuestion(), "Welcome back");
}

TEST_F(AccountDeletion, NoticeWithoutButtonsCanBeClosed) {
    pushFromTable("rbz:iq:accountdeletion", tag("message", "Gone soon."));
    EXPECT_EQ(dialogQuestion(), "Gone soon.");
    // The server sent no buttons, but the player still needs a way to close the notice. Having
    // been closed, it does not return after the next game.
    screens().answerQuestion(true);
    EXPECT_EQ(dialogQuestion(), "");
    playAndReturnToLobby();
    EXPECT_EQ(dialogQuestion(), "");
}

TEST_F(AccountDeletion, NoticeWaitsUntilOtherDialogsClose) {
    // Occupies the screen with a dialog of a different slot. The notice has to wait for it and
    // must not remove it.
    game().party().joinPartyDialog();
    pushDeletionNotice();
    EXPECT_EQ(dialogQuestion(), "");
    EXPECT_NE(game().dialogs().findDialog(DialogSlot::Party), nullptr);
    game().dialogs().removePartyDialog();
    world.processUntilIdle();
    EXPECT_NE(dialogQuestion(), "");
}

}  // namespace
