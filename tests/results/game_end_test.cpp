/*
 * Plays whole games against the practice server and checks how the player gets from the result to
 * the next game or back to the lobby. Each test gets a fresh ScreenWorld and calls playUntil,
 * which joins a table and answers questions until a given text appears. From there the test
 * advances the world's time, taps, presses keys or triggers server events. It then compares what
 * the screen shows with what the server has recorded about the player's table.
 */
#include <gmock/gmock.h>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/economy/wallet.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "practice/server.h"
#include "screens/screen_world.h"
#include "widgets/web/web_view_layer.h"

namespace {

// Tests the result screen together with the real scenes before and after it. The results come from the practice server.
class GameEnd : public testing::Test {
protected:
    GameEnd() {
        world.start();
        world.run(1);
        world.pressBack();  // closes the question for the guest's name
    }

    // Joins a table and taps the right answers until expectedText is on the screen. It returns as
    // soon as the text appears, so the waiting times in the tests count from that moment. A failed
    // assertion ends this helper but not the test that called it.
    void playUntil(const char* gameType, const char* expectedText, const char* code = "") {
        world.game().seatManager().joinPublicTable(gameType, code);
        std::string answered;
        const auto answerCurrentQuestion = [&] {
            const auto question = world.gameServer().currentQuestion();
            // The predicate runs repeatedly, so the stored id keeps it from answering one question
            // twice. The check for the answer's text waits for the options, as the server can have
            // a question before the screen shows it.
            if (question && question->id != answered && world.shows(question->right_answer)) {
                world.run(1.5f);  // The options slide in.
                world.tap(question->right_answer);
                answered = question->id;
            }
            return world.shows(expectedText);
        };
        ASSERT_TRUE(world.runUntil(answerCurrentQuestion)) << testing::PrintToString(world.texts());
    }

    // Arriving is not enough: two more seconds give a late search or game start time to show
    // itself before the table is checked on both sides. Returns false if the lobby takes longer
    // than five seconds or if the client or the server still holds a table.
    bool waitForIdleLobby() {
        const bool arrived = world.runUntil([] { return controller().screen().runningLobby() != nullptr; }, 5);
        world.run(2);
        return arrived && !world.game().table().currentGame() && world.gameServer().playerInfo().table.empty();
    }

    // The robots never answer correctly and a game has two questions, so the player can win by
    // answering both. Text questions let playUntil find the right answer among the shown texts.
    ScreenWorld world{{.serverOptions = {.gameplay = {.robot_right_answer_probability = 0,
                                                      .max_questions_per_game = 2,
                                                      .question_kinds = {"text"}}}}};
};

TEST_F(GameEnd, WinnerSeesTheNewCoinBalanceAndCanReturnToTheLobby) {
    playUntil("public", "GAME STATS");
    // The chest is in view 2.6 seconds after the result appears and gone after 5 seconds, so the
    // two pictures show both states.
    world.run(2.6f);
    world.savePicture("game-won-chest");
    world.run(2.4f);
    world.savePicture("game-won");
    EXPECT_TRUE(world.shows("2/2"));
    EXPECT_EQ(world.game().wallet().getMoneyInInt(), world.gameServer().playerInfo().coins);
    EXPECT_TRUE(world.shows(world.game().wallet().getMoneyInFormat()));

    world.tap("home.png");
    EXPECT_TRUE(waitForIdleLobby());
}

TEST_F(GameEnd, LevelMessageAppearsAfterTheTreasureChest) {
    const char* const message = "Congratulations, you have levelled up to Level 2";
    // With 99 points beforehand, the points for the win lift the player to level 2.
    world.gameServer().setExperience(99);
    playUntil("public", "GAME STATS");
    // The message has to come between 4 and 6 seconds after the result, because the chest is shown
    // before that.
    EXPECT_FALSE(world.waitFor(message, 4));
    EXPECT_TRUE(world.waitFor(message, 2));
    world.run(0.5f);
    world.savePicture("game-new-level");
}

TEST_F(GameEnd, LevelMessageAppearsInTheLobbyIfTheResultScreenCannotShowIt) {
    const char* const message = "Congratulations, you have levelled up to Level 50";
    const struct {
        const char *gameType, *code, *lastText;
    } cases[] = {
        {"tournament", "open", "ACHIEVEMENT UNLOCKED"},  // A web page shows the result.
        {"relearning", "", "KNOWLEDGE METER"},
        {"public", "", "GAME STATS"},  // The player leaves shortly before the treasure chest disappears.
    };
    for (const auto& [gameType, code, lastText] : cases) {
        SCOPED_TRACE(gameType);
        playUntil(gameType, lastText, code);
        world.gameServer().push("yarvel:iq:updatemoney", "<level>50</level>");
        // Stays just under the 4 seconds after which the result screen could show the message
        // itself, so the message must wait for the lobby.
        EXPECT_FALSE(world.waitFor(message, 3.9f));
        world.pressBack();
        EXPECT_TRUE(world.waitFor(message, 10));
        EXPECT_TRUE(world.game().screen().runningLobby());
        // Gives the message time to go away, since the next case first expects the same text to be
        // absent.
        world.run(4);
    }
}

TEST_F(GameEnd, AutoReplayStartsTheNextGameAtTheSameTable) {
    playUntil("public", "Auto Replay Is Active.");
    const std::string table = world.gameServer().playerInfo().table;
    ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion().has_value(); }));
    EXPECT_TRUE(world.waitFor(world.gameServer().currentQuestion()->text, 10));
    EXPECT_FALSE(world.shows("GAME STATS"));
    EXPECT_EQ(world.gameServer().playerInfo().table, table);
    // The one join request is that of playUntil, so the second game began without a new search.
    EXPECT_EQ(world.gameServer().receivedStanzas("jointable").size(), 1);
}

// At a party, the player would lose the seat.
TEST_F(GameEnd, AutoReplayDoesNotCloseAWebPageExceptAtAParty) {
    for (const auto& [gameType, code, isPageKept] : {std::tuple{"public", "", true}, {"party", "1111", false}}) {
        SCOPED_TRACE(gameType);
        playUntil(gameType, "Auto Replay Is Active.", code);
        openWebView(world.gameServer().url("/help"));
        // Long enough for the countdown to run out while the page covers the result.
        world.run(25);
        // One flag serves both checks: a page that stays open costs the player the seat, while at
        // a party the page closes and the seat is kept.
        EXPECT_EQ(WebViewLayer::current() != nullptr, isPageKept);
        EXPECT_EQ(world.gameServer().playerInfo().table.empty(), isPageKept);
    }
}

TEST_F(GameEnd, PlayerReturnsToTheLobbyWhenTheTableCloses) {
    const auto isSearchOrStoreOpen = [this] {
        return world.shows("FINDING PLAYERS") || world.game().panels().isPanelOpen(PanelKind::EnergyStore);
    };
    // With energy, the end of the countdown could start a search; without energy, it could open
    // the store. Neither may happen once the table has closed.
    for (const int energy : {5, 0}) {
        playUntil("public", "Auto Replay Is Active.");
        // The latest results push carries the time of the next game on the server's clock. The
        // table closes about 0.6 seconds before it, so the 3 seconds of watching below run past
        // the moment when auto replay would act.
        const double nextGame =
            std::stod(world.gameServer().sentPushes("broadcast:results").back()["utc_timeout"].text);
        ASSERT_TRUE(world.runUntil([&] { return world.gameServer().now() > nextGame - 0.6; }));
        world.gameServer().setEnergy(energy);
        world.gameServer().triggerEvent(practice::ServerEvent::TableClosed);
        EXPECT_FALSE(world.runUntil(isSearchOrStoreOpen, 3)) << "with energy " << energy;
        EXPECT_TRUE(waitForIdleLobby());
    }
}

TEST_F(GameEnd, PlayAgainButtonFindsANewTableWhenAutoReplayIsOff) {
    playUntil("public", "GAME STATS");
    const std::string table = world.gameServer().playerInfo().table;
    // Auto replay is on at first, so this tap turns it off. The player then loses the seat when
    // the countdown ends, which the next line waits for.
    world.tap("yq_win_autoreplay_checked.png");
    ASSERT_TRUE(world.runUntil([this] { return world.gameServer().playerInfo().table.empty(); }));
    world.run(5);

    world.tap("AGAIN");
    world.run(3);
    world.savePicture("game-another");
    ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion().has_value(); }));
    EXPECT_TRUE(world.waitFor(world.gameServer().currentQuestion()->text, 10));
    EXPECT_FALSE(world.shows("GAME STATS"));
    EXPECT_NE(world.gameServer().playerInfo().table, table);
}

// The clouds need a second to cover the result screen. Until then, its buttons are visible between them.
TEST_F(GameEnd, HomeButtonDoesNotCancelAPartyLinkDuringTheSceneChange) {
    for (const bool byKey : {false, true}) {
        SCOPED_TRACE(byKey ? "back key" : "home button");
        playUntil("public", "GAME STATS");
        world.run(1);
        // The position is taken before the clouds move in, so the later tap goes to the same point
        // whatever covers it.
        const engine::Vec2 home = engine::TestStage::centerOf(*on_screen::find("home.png"));
        world.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
        world.run(0.2f);
        world.savePicture(byKey ? "clouds-over-result-key" : "clouds-over-result");
        // If the clouds already hid the button, the press below would prove nothing.
        ASSERT_TRUE(world.shows("home.png"));
        byKey ? world.pressBack() : world.tapAt(home);
        EXPECT_TRUE(world.waitFor("FINDING FRIENDS", 10));
        world.run(1);
        // Leaves the party again, so that the second round also starts from an idle lobby.
        world.pressBack();
        world.tap("Yes");
        ASSERT_TRUE(waitForIdleLobby());
    }
}

TEST_F(GameEnd, CountdownToTheNextGameDisappearsWhenTheServerRemovesThePlayer) {
    playUntil("public", "Next Round Will Start In");
    const std::string table = world.gameServer().playerInfo().table;
    world.run(3);
    world.gameServer().triggerEvent(practice::ServerEvent::RemovalFromTable);
    world.run(1);
    world.savePicture("game-seat-lost");
    EXPECT_FALSE(world.shows("Next Round Will Start In"));
    EXPECT_TRUE(world.shows("GAME STATS"));
    world.tap("AGAIN");
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS", 5));
    // An empty name would also differ from the old table, so it takes both checks to prove that
    // the player has a new seat.
    EXPECT_NE(world.gameServer().playerInfo().table, "");
    EXPECT_NE(world.gameServer().playerInfo().table, table);
}

// A player who reconnects after the countdown sees the result again, until the table sends an event of its next game.
TEST_F(GameEnd, BackKeyAsksForConfirmationWhenTheNextGameHasAlreadyStarted) {
    const auto disconnectWithoutTableCheck = [this] {
        // The empty handler swallows the next activetable request, so the client gets no answer to
        // it after reconnecting.
        world.gameServer().interceptOnce("activetable", [](practice::ClientConnection&, const practice::Element&) {});
        world.gameServer().disconnect();
    };
    playUntil("public", "Next Round Will Start In");
    disconnectWithoutTableCheck();
    ASSERT_TRUE(world.runUntil([this] { return !world.shows("Next Round") && world.shows("GAME STATS"); }, 20));
    world.gameServer().setMessageDelays(2);  // Delays the events of the table, too.
    disconnectWithoutTableCheck();
    const auto playsAgain = [this] {
        return world.gameServer().seatEvents().back().kind == practice::SeatEvent::Kind::PlaysAgain;
    };
    ASSERT_TRUE(world.runUntil(playsAgain, 5));
    // The server has already moved on to the next game, but its delayed events have not reached
    // the screen. Leaving now would abandon a running game, so the back key has to ask first.
    ASSERT_TRUE(world.shows("GAME STATS"));

    world.stage().releaseKey(engine::kBackKey);
    world.run(0.1f);
    world.savePicture("game-not-shown-yet");
    ASSERT_TRUE(world.shows("Are you sure, you want to quit?"));
    world.tap("No");
    EXPECT_TRUE(world.waitFor("BID NOW", 60));
}

TEST_F(GameEnd, PlayAgainButtonStartsNoSearchWhenOffline) {
    playUntil("public", "GAME STATS");
    world.tap("yq_win_autoreplay_checked.png");
    // The player must have left the old table before the connection is cut, so that the button
    // stands for a new search.
    ASSERT_TRUE(world.runUntil([this] { return !world.game().table().currentGame(); }));
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    ASSERT_TRUE(world.waitUntil([this] { return world.shows("YOU ARE OFFLINE!!!!"); }));
    world.savePicture("game-offline");

    world.tap("AGAIN");
    world.step(0.5f);
    EXPECT_FALSE(world.shows("Searching for game"));
}

TEST_F(GameEnd, LinkOpensThePartyDialogAfterARelearningGame) {
    playUntil("relearning", "KNOWLEDGE METER");
    world.run(1);
    world.pressBack();
    // The link is sent only after the game is gone on both sides, so nothing of the relearning
    // game may keep the dialog from opening.
    ASSERT_TRUE(waitForIdleLobby());
    world.game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    world.run(1);
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Party));
}

TEST_F(GameEnd, StartLearningButtonStartsTheNextRelearningGame) {
    playUntil("relearning", "KNOWLEDGE METER");
    world.run(1);
    world.savePicture("game-relearned");
    world.tap("START LEARNING");
    world.run(2);
    ASSERT_TRUE(world.runUntil([this] { return world.gameServer().currentQuestion().has_value(); }));
    EXPECT_TRUE(world.waitFor(world.gameServer().currentQuestion()->text, 10));
}

}  // namespace
