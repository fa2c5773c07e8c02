#include <atomic>

#include "controller_test.h"
#include "engine/device/protected_store.h"
#include "practice/server.h"
#include "session/main_app.h"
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
};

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

TEST_F(Connection, AServerThatIsAwayAtTheStartIsReachedOnceItIsBack) {
    world.server().closeDoor();
    ASSERT_TRUE(world.runUntil([&] { return question() == kRetryText; }));
    world.server().openDoor();
    screens().answer(true);
    ASSERT_TRUE(world.runUntil([&] { return game().runningLobby() != nullptr; }));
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
}

TEST_F(Connection, ALogoutClearsAwayWhatBelongedToTheSession) {
    world.start();
    game().showSettingsLayer();
    game().showInfoDialog("home");
    game().acknowledge("News");
    game().showNotificationMessage("Hello", 0, true);

    world.setNetwork(false);
    world.server().closeDoor();
    ASSERT_TRUE(world.until([&] { return screens().heard("lobby.removeTouchDisableLayer()"); }));
    EXPECT_FALSE(game().findPanel(PanelKind::Settings));
    EXPECT_FALSE(game().findDialog(DialogSlot::Info));
    EXPECT_FALSE(game().findDialog(DialogSlot::OneButton));
    EXPECT_TRUE(screens().banners.empty());
    EXPECT_EQ(game().getMyLevel(), "0");
    EXPECT_EQ(question(), kRetryText);
    EXPECT_FALSE(game().requireOnline());

    world.server().openDoor();
    world.setNetwork(true);
    awaitNextLogin();
    EXPECT_TRUE(game().requireOnline());
    EXPECT_EQ(question(), "");
    EXPECT_EQ(message(), "");
}

TEST_F(Connection, EachErrorHasItsMessageAndLeadsBackToTheGameSelection) {
    const struct {
        int error, subcode;
        const char* text;
    } cases[] = {
        {2, 0, "This user has signed in from some other location."},
        {2, 7, "Unable to connect or disconnect from the server."},
        {3, 0, "This version of Jabber"},
        {4, 0, "User is not authorised"},
        {5, 0x1a, "Error code (0x1a)."},
        {10, 104, ""},
    };
    world.start();
    for (const auto& [error, subcode, text] : cases) {
        SCOPED_TRACE(error);
        game().createAPartyTable();
        ASSERT_TRUE(world.until([&] { return game().currentGame() != nullptr; }));
        game().leaveGame(game().currentTableId());
        world.settle();

        game().OnLoggedOut(error, subcode, false);
        EXPECT_THAT(timedMessage(), HasSubstr(text));
        EXPECT_EQ(timedMessage().empty(), !*text);
        EXPECT_FALSE(game().currentGame());
        EXPECT_EQ(game().getCurrentMenuOfParallax(), MenuType::GameSelection);
        awaitNextLogin();
    }
}

TEST_F(Connection, TheServersWishForTheOtherKindOfConnectionIsFollowedWithoutAMessage) {
    world.start();
    for (const int error : {XmppEngine::ERROR_TLS_NOT_SUPPORTED, XmppEngine::ERROR_USE_TLS}) {
        game().OnLoggedOut(error, 0, false);
        EXPECT_EQ(timedMessage(), "");
        EXPECT_EQ(question(), kRetryText);
        awaitNextLogin();
        EXPECT_EQ(g_mainApp->isUsingTLS(), error == XmppEngine::ERROR_USE_TLS);
    }
}

TEST_F(Connection, ACutLineDuringAGameLeadsBackIntoIt) {
    world.start();
    play();
    const std::string table = game().currentTableId();
    screens().forget();

    house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return screens().heard("play.showOrHideOffLineLayer(1)"); }));
    EXPECT_EQ(question(), "");  // the scene has its own sign for it
    ASSERT_TRUE(world.runUntil([&] { return screens().heard("play.reSyncGame()"); }));
    EXPECT_TRUE(screens().heard("play.showOrHideOffLineLayer(0)"));
    EXPECT_TRUE(game().runningPlay());
    EXPECT_EQ(game().currentTableId(), table);
    EXPECT_EQ(message(), "");
}

// The configuration and the news of the running game come in one frame here, the first ahead.
TEST_F(Connection, ACrashDuringAGameLeadsBackIntoItAtTheNextStart) {
    world.start();
    play();
    const std::string table = game().currentTableId();
    world.restart();
    ASSERT_TRUE(world.until([&] { return game().getMineInfo() != nullptr; }));
    world.settle();
    EXPECT_TRUE(game().runningPlay());
    EXPECT_EQ(game().currentTableId(), table);
}

TEST_F(Connection, AGooglePlayerStaysOneOverACutLine) {
    beGooglePlayer();
    world.start();
    EXPECT_TRUE(game().isLoggedInViaGoogle());
    EXPECT_TRUE(settings().getBool("GOOGLEREWARDKEY"));
    house().cutLine();
    awaitNextLogin();
    EXPECT_TRUE(game().isLoggedInViaGoogle());
}

TEST_F(Connection, LeavingGoogleForgetsItsSecretsAndMakesAGuest) {
    beGooglePlayer();
    world.start();
    game().logoutFromGoogle();
    awaitNextLogin();
    EXPECT_TRUE(game().isLoggedInViaGuest());
    EXPECT_EQ(engine::protectedStore().get("googleauthtoken"), "");
    EXPECT_EQ(settings().getText("googleuserid"), "");
    EXPECT_TRUE(screens().heard("lobby.showFBButton(0)"));

    game().onMigrationInfoReceived({.message = "Move your coins?"});
    EXPECT_EQ(question(), "");
}

TEST_F(Connection, AGuestWhoSwitchesToGoogleIsAskedAboutTheCoins) {
    world.start();
    const std::string guest = buzz::Jid(game().myJid()).node();
    game().doGoogleLogin();
    ASSERT_TRUE(world.until([&] { return settings().getText("LoginKey") == "google"; }));
    EXPECT_FALSE(game().isLoggedIn());

    beGooglePlayer();
    game().socialLoginDone(true);
    awaitNextLogin();
    EXPECT_TRUE(game().isLoggedInViaGoogle());
    EXPECT_TRUE(screens().heard("lobby.showFBButton(1)"));

    game().onMigrationInfoReceived({.message = "Move your coins?"});
    EXPECT_EQ(screens().buttons(), "Yes|No");
    screens().answer(true);
    world.settle();
    ASSERT_EQ(asked("migrate"), 1u);
    EXPECT_EQ(house().heard("migrate")[0]["query"]["old_id"].text, guest);
    EXPECT_EQ(house().heard("migrate")[0]["query"]["migrate"].text, "true");
}

TEST_F(Connection, AFailedSignInAtGoogleLeavesAGuest) {
    world.start();
    game().doGoogleLogin();
    ASSERT_TRUE(world.until([&] { return settings().getText("LoginKey") == "google"; }));
    game().socialLoginDone(false);
    awaitNextLogin();
    EXPECT_TRUE(game().isLoggedInViaGuest());
    EXPECT_EQ(settings().getText("GuestLoginKey"), "GUEST");
}

using Navigation = ControllerTest;

TEST_F(Navigation, TheWayBackFromAGameWaitsForTheCurtain) {
    world.start();
    play();
    game().goBackToGameSelection(false);
    EXPECT_FALSE(game().currentGame());
    EXPECT_TRUE(screens().heard("play.animateInTransitionalClouds()"));
    world.run(0.9f);
    EXPECT_TRUE(game().runningPlay());
    world.run(0.3f);
    EXPECT_EQ(game().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, PlayingAgainKeepsTheTableAndStartsInTheNewLobby) {
    world.start();
    play();
    game().goBackToGameSelectionAndPlayAgain(false);
    world.stage().step();
    EXPECT_TRUE(screens().heard("lobby.startGame(1)"));
    EXPECT_EQ(game().currentGame()->getGameState(), TABLE_WAITING);
}

TEST_F(Navigation, ATableThatIsGivenUpWhileItsSceneIsComingLeavesThePlayerInTheLobby) {
    world.start();
    sitDown();
    game().showGamePlayScene();
    game().goBackToGameSelection(false);
    world.settle();
    EXPECT_EQ(game().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(Navigation, AJoinFromThePlaySceneAlsoForgetsTheLinkThatAskedForIt) {
    world.start();
    play();
    settings().setText("PartyCode", "123456");
    game().OnJoinPublicTableSuccess();
    EXPECT_EQ(settings().getText("PartyCode"), "");
}

TEST_F(Navigation, TheBlockingQuestionCannotBeCancelled) {
    world.start();
    play();
    game().showBlockingNetworkPopup();
    EXPECT_EQ(question(), "");
    world.setNetwork(false);
    game().showBlockingNetworkPopup();
    screens().answer(false);
    EXPECT_EQ(question(), kRetryText);
}

}  // namespace
