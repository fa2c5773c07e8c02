/*
 * Checks how the client moves between the game selection, the waiting room, the bidding and the
 * first question, and how it recovers from results, closed tables, lost connections, restarts and
 * time in the background. The tests drive a LobbyWorld, which joins the client to a practice
 * server: input goes in through taps, keys, controller calls or pushed server messages, then run,
 * waitFor or runUntil let time pass. Afterwards the screen, the client's current table and the
 * server's playerInfo() have to agree. Since a world is built anew for a test, or for a single
 * case of it, state carries over only where a test plays several games in one world on purpose.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/seat_manager.h"
#include "lobby_world.h"
#include "results/result_layer.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

// The tests tell the two confirmations apart by these texts. Neither contains the other, so the
// party question cannot be taken for the general one.
constexpr char kQuitQuestion[] = "Are you sure, you want to quit?";
constexpr char kQuitPartyQuestion[] = "Are you sure, you want to quit the party ?";

// The common end of most ways back. It waits 1.2 seconds for the page change, then checks the
// menu, the absence of a current game and the pictures in view. With EXPECT alone, a failure lists
// everything that differs and lets the caller continue.
void expectGameSelection(LobbyWorld& world) {
    world.run(1.2f);
    EXPECT_EQ(world.lobby().getCurrentMenu(), MenuType::GameSelection);
    EXPECT_EQ(world.game().table().currentGame(), nullptr);
    // Each picture must be there exactly once; a count of two would reveal a second game selection
    // on top of the old one.
    for (const char* picture : {kPlayButton, "share.png", "setting.png", "yq_mainscreen_trophy.png"}) {
        EXPECT_EQ(world.countPictures(picture), 1) << picture;
    }
    // Pictures and texts of the pages the player may have come from. They must be gone, not merely
    // covered by the menu.
    for (const char* picture : {kBackButton, "playersearching.png", "Searching ...", "PARTY CODE", "PLAYERS",
                                "categories.png", "yq_ui_bidding_amount.png", "yq_ui_bidding_textbg.png"}) {
        EXPECT_FALSE(world.shows(picture)) << picture;
    }
}

// To be called when a table is on its way to its first question. A failing ASSERT returns from
// this function but does not stop the calling test.
void expectSceneChangeToTheQuestion(LobbyWorld& world) {
    // Takes the server's question as the starting point, because the client shows it later. The
    // check also ensures that the optional has a value when the text is read at the end.
    ASSERT_TRUE(world.runUntil([&] { return world.gameServer().currentQuestion().has_value(); }));
    world.run(0.9f);
    // 0.9 seconds into the scene change the lobby must still be running. The clouds are counted in
    // this phase, and the question has to follow within 5 seconds.
    ASSERT_TRUE(world.game().screen().runningLobby());
    world.savePicture("clouds");
    EXPECT_GT(world.countClouds(), 15);
    EXPECT_TRUE(world.waitFor(world.gameServer().currentQuestion()->text, 5));
}

TEST(GameStart, PlayButtonLeadsToTheFirstQuestionInEveryGame) {
    LobbyWorld world;
    // The second game uses the same world, so it fails if leaving the first table did not reset
    // the client completely.
    for (int game = 0; game < 2; ++game) {
        world.tap(kPlayButton);
        for (const char* page : {"FINDING PLAYERS", "BID NOW", "SELECTED CATEGORIES"}) ASSERT_TRUE(world.waitFor(page));
        expectSceneChangeToTheQuestion(world);

        // Leaving the table and returning to the menu are separate calls. The id must be read
        // first, because no current game is left once the game selection is back.
        world.game().seatManager().leaveTable(world.game().table().currentTableId());
        world.game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.waitFor(kPlayButton));
        expectGameSelection(world);
    }
}

TEST(GameStart, TapsAndTheBackKeyDoNothingDuringTheSceneChange) {
    LobbyWorld world;
    world.goToBidding();
    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    world.pressBack();
    world.waitUntilTapsAreAccepted();
    // Remembered while the dialog is open, since the tap during the scene change aims at this
    // point and not at a button found on the screen.
    const Vec2 yes = TestStage::centerOf(*on_screen::find("Yes"));
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().isCloudsAnimating(); }));
    world.run(0.1f);
    world.tapAt(yes);
    world.pressBack();
    // The quit question was open when the scene change began. If the tap or the key still reached
    // it, the player would leave the table and play would not start within 3 seconds.
    EXPECT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }, 3));
    EXPECT_TRUE(world.waitFor(world.gameServer().currentQuestion()->text, 5));
}

TEST(GameStart, ReturnsToTheLobbyWhenTheTableClosesDuringTheSceneChange) {
    LobbyWorld world;
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().isCloudsAnimating(); }));
    // The event arrives after the clouds have started to move and before play runs, so the client
    // has to abandon the change and clear the clouds.
    world.gameServer().triggerEvent(practice::ServerEvent::TableClosed);
    expectGameSelection(world);
    EXPECT_EQ(world.countClouds(), 0);

    world.run(3);
    // The next game must show its clouds again, which fails if the client still believes that the
    // abandoned scene change is going on.
    world.tap(kPlayButton);
    expectSceneChangeToTheQuestion(world);
}

TEST(GameStart, TournamentsAndRelearningGamesStartAfterShowingANotice) {
    const struct {
        const char* type;
        const char* code;
        const char* notice;
    } cases[] = {{"tournament", "open", "STARTING TOURNAMENT"}, {"relearning", "", "STARTING RELEARNING GAME "}};
    // A world for each case keeps the notice of the first game from being mistaken for that of the
    // second.
    for (const auto& [type, code, notice] : cases) {
        SCOPED_TRACE(type);
        LobbyWorld world;
        world.game().seatManager().joinPublicTable(type, code);
        EXPECT_TRUE(world.waitFor(notice, 2));
        world.run(1);
        world.savePicture(type);
        EXPECT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    }
}

// Tournaments and relearning games begin directly from the game selection. Its buttons are still visible between the
// clouds.
TEST(GameStart, GameTypeMatchesTheTableWhenPlayIsTappedDuringATournamentStart) {
    for (const auto& [type, code] : {std::pair{"tournament", "open"}, std::pair{"relearning", ""}}) {
        SCOPED_TRACE(type);
        LobbyWorld world;
        // Found before joining, when the game selection is certainly open. Later taps use the
        // point alone, so they also hit it when the button is hidden.
        const engine::Vec2 play = engine::TestStage::centerOf(*on_screen::find(kPlayButton));
        world.game().seatManager().joinPublicTable(type, code);
        // The condition taps Play as a side effect at each evaluation while the lobby is running.
        // That spreads the taps over the joining, the notice and the scene change.
        ASSERT_TRUE(world.runUntil([&] {
            if (world.game().screen().runningLobby()) world.stage().tap(play);
            return world.game().screen().runningPlay() != nullptr;
        }));
        // An early tap may have joined a public table, which is correct.
        ASSERT_TRUE(world.game().table().currentGame());
        EXPECT_EQ(world.game().table().currentGame()->getTableId(), world.gameServer().playerInfo().table);
        // The remembered type and the type of the table are stored separately. If a tap on Play
        // changed the first alone, the player would be in a tournament under the rules of a public
        // game.
        EXPECT_EQ(world.game().table().getGameType(), world.game().table().currentGame()->getTableType());
    }
}

// Interrupts the connection for a moment, as when the device changes to another network.
void interruptConnection(LobbyWorld& world) {
    // Counting "activetable" requests shows when the client has logged in again. The count must be
    // read before disconnecting; only a higher one proves a new login.
    const int logins = world.requestCount("activetable");
    world.gameServer().disconnect();
    world.setNetwork(false);
    // One step runs with the network off, so that the client lives through the offline state
    // before the network returns.
    world.step();
    world.setNetwork(true);
    ASSERT_TRUE(world.runUntil([&] { return world.requestCount("activetable") > logins; }));
    world.run(0.7f);
}

TEST(Tournament, WaitingNoticeReturnsAfterReconnectingAndRestarting) {
    const char* kNotice = "JOINING TOURNAMENT";
    // The three calls of expectNotice need up to 28 seconds each, 84 in all. A start delay of 300
    // seconds leaves the tournament waiting during the whole test.
    LobbyWorld world({.gameplay = {.tournament_start_delay_seconds = 300}});
    // Expects the notice within 20 seconds and again 5 seconds later, so one that only flashes up
    // is not enough. The tap on Play must not reach the button under the notice and change the
    // game type.
    const auto expectNotice = [&](const char* when) {
        SCOPED_TRACE(when);
        ASSERT_TRUE(world.waitFor(kNotice, 20));
        world.run(5);
        EXPECT_TRUE(world.shows(kNotice));
        world.tap(kPlayButton);
        world.run(3);
        EXPECT_TRUE(world.game().table().getGameType() == "tournament");
    };
    world.game().seatManager().joinPublicTable("tournament", "open");
    expectNotice("after joining");
    world.savePicture("tournament-awaited");
    // New connections are refused before the old one is dropped. In the other order the client
    // might be logged in again before the test sees it logged out.
    world.xmppServer().refuseConnections();
    world.gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return !world.game().me().isLoggedIn(); }));
    EXPECT_FALSE(world.shows(kNotice));
    world.xmppServer().acceptConnections();
    expectNotice("after a lost connection");
    world.restart();
    world.start();
    expectNotice("after a restart");

    world.pressBack();
    EXPECT_TRUE(world.shows("Are you sure, you want to quit the tournament ?"));
    world.run(0.5f);
    world.savePicture("tournament-quit");
    world.tap("No");
    world.run(0.5f);
    EXPECT_TRUE(world.shows(kNotice));
    // After "No" the server must still have the player at the table; closing the question may not
    // send a leave.
    EXPECT_NE(world.gameServer().playerInfo().table, "");
    world.pressBack();
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_FALSE(world.shows(kNotice));
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
    world.run(1);
    // A last check that the given-up tournament is forgotten: Play has to lead into a search for a
    // public table.
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST(Tournament, QuitConfirmationCanBeAnsweredAfterReconnecting) {
    LobbyWorld world({.gameplay = {.tournament_start_delay_seconds = 300}});
    world.game().seatManager().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.waitFor("JOINING TOURNAMENT", 5));
    world.run(5);
    // The question is opened before the connection drops and answered only after the login. "Yes"
    // must still reach the table, which the empty table on the server confirms.
    world.pressBack();
    interruptConnection(world);
    world.run(5);
    world.savePicture("tournament-quit-reconnected");
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
}

TEST(Tournament, WaitingNoticeReturnsAfterReconnectingIfThePlayerCameFromAnotherGame) {
    LobbyWorld world({.gameplay = {.tournament_start_delay_seconds = 300}});
    // The player first sits in the waiting room of a public table. After the reconnection the
    // client must restore the tournament, which was joined last, and not the search it came from.
    world.tap(kPlayButton);
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS", 5));
    world.game().seatManager().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.waitFor("JOINING TOURNAMENT", 20));
    world.run(5);
    interruptConnection(world);
    world.run(10);
    world.savePicture("tournament-from-game-reconnected");
    EXPECT_TRUE(world.shows("JOINING TOURNAMENT"));
}

// The server sends no description of the table before the tournament begins.
TEST(Tournament, WaitingNoticeStaysWithoutADescriptionOfTheTable) {
    const char* kNotice = "JOINING TOURNAMENT";
    const char* kTable = "tournament@game.quiz.example";
    LobbyWorld world;
    // The answers below are replaced only after the first login is complete, so they affect the
    // joining and later logins.
    world.xmppServer().waitForLogin();
    for (const char* topic : {"game:iq:activetable", "game:iq:joinactivetable"})
        world.xmppServer().on(topic, std::string("<query xmlns='") + topic + "'/>");
    world.xmppServer().on("yarvel:iq:jointable",
                          [=](practice::ClientConnection& player, const practice::Element& request) {
                              // The join succeeds but carries no details. The sender's address,
                              // kTable, is all the client gets to know of the table.
                              player.answer(request, "<query xmlns='yarvel:iq:jointable'/>", kTable);
                          });
    // Both rounds share one world. Leaving comes first, so the second round also shows that the
    // tournament can be joined again afterwards.
    for (const bool isPlayerLeaving : {true, false}) {
        world.game().seatManager().joinPublicTable("tournament", "open");
        world.run(60);
        EXPECT_TRUE(world.shows(kNotice));
        world.savePicture("tournament-without-table");
        // Here "getgameconfig" marks a new login. As in interruptConnection, the count is read
        // before the connection is dropped.
        const int logins = world.requestCount("getgameconfig");
        world.gameServer().disconnect();
        ASSERT_TRUE(world.runUntil([&] { return world.requestCount("getgameconfig") > logins; }));
        // The reference is taken after the new login, because the push below has to go through the
        // present connection and not the one that was closed.
        practice::ClientConnection& connection = world.xmppServer().waitForLogin();
        world.run(60);
        EXPECT_TRUE(world.shows(kNotice));
        world.savePicture("tournament-without-table-reconnected");
        if (isPlayerLeaving) {
            world.pressBack();
            world.tap("Yes");
            expectGameSelection(world);
            // The leave must be sent although the client has never received a description of the
            // table, and it must be sent once.
            EXPECT_EQ(world.requestCount("leavetable"), 1);
        } else {
            // The first description of the table comes with a question already being asked. The
            // client must go straight from the notice to play.
            connection.push("<query xmlns='yarvel:iq:tableinfo'>" + makeElement("type", "tournament") +
                                makeElement("tablestate", "ask_question") + "</query>",
                            kTable);
            EXPECT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }, 5));
            world.run(1);
        }
        EXPECT_FALSE(world.shows(kNotice));
    }
}

TEST(PlayAgain, OpensTheWaitingRoomInsteadOfTheGameSelection) {
    // A single question brings the result page as early as possible.
    LobbyWorld world({.gameplay = {.max_questions_per_game = 1}});
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([] { return on_screen::findNode<ResultLayer>() != nullptr; }));
    world.game().navigation().goBackToGameSelectionAndPlayAgain();
    // The waiting room must open within 2 seconds, and the missing Play button below shows that
    // the game selection has not been put in front of it.
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS", 2));
    world.run(1);
    world.savePicture("again");
    EXPECT_FALSE(world.shows(kPlayButton));
    EXPECT_TRUE(world.shows("yq_mainscreen_trophy.png"));

    world.tap(kBackButton);
    expectGameSelection(world);
}

TEST(GameResult, ReplacesTheBiddingPageAndClosesItsDialogs) {
    LobbyWorld world;
    world.goToBidding();
    // Opens the info dialog, so that the result has to clear two things: the bidding page and a
    // dialog lying over it.
    world.tapAt({visibleSize().width / 2, 115});  // the player's own portrait
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Info));
    world.pushFromTable("broadcast:results", makeElement("playerid", world.game().me().myBareJid()));
    world.run(1);
    EXPECT_TRUE(on_screen::findNode<ResultLayer>());
    EXPECT_FALSE(world.shows("categories.png"));
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Info));
    // The server changes the energy while the result is on the screen. The display must follow,
    // from whatever it showed to "4/10".
    world.gameServer().setEnergy(4);
    world.processUntilIdle();
    EXPECT_TRUE(world.shows("4/10"));

    world.game().navigation().goBackToGameSelection();
    expectGameSelection(world);
    EXPECT_FALSE(on_screen::findNode<ResultLayer>());
}

TEST(GameResult, IsShownWhenReceivedDuringTheSceneChange) {
    LobbyWorld world;
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().isCloudsAnimating(); }));
    // The result overtakes the first question: it is pushed while the clouds move towards play. It
    // must not end up hidden behind them or be dropped.
    world.pushFromTable("broadcast:results", makeElement("playerid", world.game().me().myBareJid()));
    world.run(1.5f);
    world.savePicture("result");
    EXPECT_TRUE(on_screen::findNode<ResultLayer>());
    EXPECT_EQ(world.countClouds(), 0);
}

// The player waits for the tournament at the game selection, under a notice that cannot be closed.
TEST(Tournament, EndBeforeTheFirstQuestionReturnsThePlayerToTheGameSelection) {
    for (const bool withResult : {false, true}) {
        SCOPED_TRACE(withResult ? "the tournament sends a result" : "the table closes");
        LobbyWorld world;
        world.game().seatManager().joinPublicTable("tournament", "open");
        world.run(0.5f);
        if (withResult) {
            world.pushFromTable("broadcast:results", makeElement("playerid", world.game().me().myBareJid()));
            // Checked without running any time in between, so the notice has to close with the
            // arrival of the result and not later.
            EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
            world.game().navigation().goBackToGameSelection();
        } else {
            // In this case the test does not navigate. The client itself must react to the closed
            // table and give the game selection back.
            world.gameServer().triggerEvent(practice::ServerEvent::TableClosed);
        }
        world.run(3);
        expectGameSelection(world);
        EXPECT_FALSE(world.shows("JOINING TOURNAMENT"));
    }
}

TEST(RelearningGame, StartNoticeClosesWhenThePlayerQuits) {
    LobbyWorld world;
    world.game().seatManager().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.waitFor("STARTING RELEARNING GAME ", 5));
    // Synchronising the game again must not remove the notice; the ASSERT that follows makes sure
    // there is one left to close.
    world.lobby().reSyncGame();
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));

    world.pressBack();
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST(Tournament, StartNoticeClosesWhenThePlayerQuits) {
    LobbyWorld world;
    world.game().seatManager().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.waitFor("STARTING TOURNAMENT", 5));
    world.run(0.5f);
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));

    // The tournament is given up through navigation instead of the back key, so no dialog is
    // answered on the way. The notice must close all the same.
    world.game().navigation().goBackToGameSelection();
    expectGameSelection(world);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST(Tournament, IsNotJoinedAgainAfterItsResultWasShown) {
    LobbyWorld world({.gameplay = {.max_questions_per_game = 1}});
    world.game().seatManager().joinPublicTable("tournament", "open");
    // Waits for the state in the client rather than for the result page. There may be no game
    // while joining is under way, so the pointer is tested first.
    ASSERT_TRUE(world.runUntil([&] {
        const YarvelGame* game = world.game().table().currentGame();
        return game && game->getGameState() == TABLE_GAME_RESULT;
    }));
    // The game selection is opened while the finished tournament may still be the client's table.
    // It must not take that for a tournament to wait for.
    world.game().navigation().showGameSelection();
    world.run(2);
    EXPECT_TRUE(world.shows(kPlayButton));
    EXPECT_FALSE(world.shows("JOINING TOURNAMENT"));
    world.pressBack();
    expectGameSelection(world);
}

TEST(Tournament, ShowsTheCurrentQuestionWhenTheAppReturnsFromTheBackground) {
    LobbyWorld world;
    world.game().seatManager().joinPublicTable("tournament", "open");
    world.run(1);
    director().enterBackground();
    world.run(30);
    director().enterForeground();
    // The client was away for 30 seconds, during which the server went on. The shown text is
    // compared with the server's current question, first for number 2 and then for 3, to prove
    // that the client keeps up after its return.
    for (const int number : {2, 3}) {
        ASSERT_TRUE(world.runUntil([&] {
            const auto question = world.gameServer().currentQuestion();
            return question && question->number == number;
        }));
        world.run(2);
        EXPECT_TRUE(world.shows(world.gameServer().currentQuestion()->text)) << number;
    }
}

TEST(AppInBackground, DoesNotCancelAnAcceptedPartyInvitation) {
    LobbyWorld world;
    world.game().seatManager().joinPublicTable("tournament", "open");
    world.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    world.run(1);
    // The app goes to the background and back directly after this tap, without a run() in between.
    // Accepting must survive that, and the party must replace the tournament joined before.
    world.stage().tap(TestStage::centerOf(*on_screen::find("acceptbtn.png")));
    director().enterBackground();
    director().enterForeground();
    world.run(5);
    EXPECT_EQ(world.game().table().getGameType(), "party");
    EXPECT_EQ(world.game().table().currentTableId(), world.gameServer().playerInfo().table);
}

TEST(Tournament, ClosingTheResultPageAfterARestartOpensTheGameSelection) {
    LobbyWorld world({.gameplay = {.max_questions_per_game = 1}});
    world.game().seatManager().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.runUntil([] { return WebViewLayer::current() != nullptr; }));
    world.restart();
    world.start();
    // After the restart the result page has to be restored within 5 seconds. The back key then
    // needs a game selection to lead to, although this run of the program has not shown one before
    // the result.
    ASSERT_TRUE(world.runUntil([] { return WebViewLayer::current() != nullptr; }, 5));
    world.pressBack();
    expectGameSelection(world);
}

TEST(Tournament, WaitingNoticeClosesWhenTheBiddingStarts) {
    LobbyWorld world;
    world.game().seatManager().joinPublicTable("tournament", "open");
    world.run(0.5f);
    // The server's offer is imitated with one category and a bid of 100. It comes during the
    // waiting notice, which would cover the bidding page if it stayed.
    world.pushFromTable("broadcast:bidcategory", makeElement("listlength", "1") + makeElement("bidvalue", "100") +
                                                     makeElement("timeout", "9000") +
                                                     makeElement("category", makeElement("name", "A1")));
    world.run(0.5f);
    EXPECT_TRUE(world.shows("BID NOW"));
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST(PartyRoom, PlayerCountOfAPartyIsHiddenAtTheNextPublicTable) {
    LobbyWorld world;
    world.goToParty();
    // The party is left without going back to the game selection, so the lobby passes directly
    // from one table to the next and must clear the party's player count itself.
    world.game().seatManager().leaveTable(world.game().table().currentTableId());
    world.game().seatManager().joinPublicTable("public", "");
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS"));
    EXPECT_FALSE(world.shows("partcountbg.png"));
}

TEST(GameResult, ClosingTheResultShowsTheGameSelectionAgain) {
    LobbyWorld world;
    // The result is delivered to the screen without a server message or a table. This isolates the
    // exchange of the lobby for the result page and back.
    world.game().screen().updateUIOnNetworkEvent({UiEvent::GameResult, std::make_shared<YarvelGameResult>()});
    world.run(1);
    ASSERT_TRUE(on_screen::findNode<ResultLayer>());

    world.game().navigation().goBackToGameSelection();
    expectGameSelection(world);
}

TEST(GameStart, BackKeyCancelsTheSearchWhenNoTableIsFound) {
    LobbyWorld world;
    // Called on the lobby itself, so the page changes but no table arrives. After 5 seconds the
    // Play button must be gone, which leaves the back key as the way out.
    world.lobby().startGame(false);
    world.run(5);
    ASSERT_FALSE(world.shows(kPlayButton));

    world.pressBack();
    expectGameSelection(world);
}

// Ties a page to the way to reach it and to the question it asks on leaving. A null question
// stands for a page that is left immediately.
struct Page {
    const char* title;
    std::function<void(LobbyWorld&)> openPage;
    const char* quitQuestion;  // asked before the player leaves the page
};

// The order and number of the entries matter to RepeatedlyEnteringAndLeavingTables, which selects
// them by visit % 3.
const Page kPages[] = {
    {"FINDING PLAYERS", [](LobbyWorld& world) { world.goToMatchMaking(); }, nullptr},
    {"FINDING FRIENDS", [](LobbyWorld& world) { world.goToParty(); }, kQuitPartyQuestion},
    {"BID NOW", [](LobbyWorld& world) { world.goToBidding(); }, kQuitQuestion},
};

TEST(BackNavigation, BackButtonAndBackKeyLeaveTheWaitingRoomAndTheBidding) {
    for (const Page& page : kPages) {
        for (const bool byKey : {false, true}) {
            SCOPED_TRACE(std::string(page.title) + (byKey ? " by the back key" : " by the back button"));
            LobbyWorld world;
            const auto goBack = [&] { byKey ? world.pressBack() : world.tap(kBackButton); };
            page.openPage(world);
            // Places a bid where the page offers categories. Leaving must then restore the coins
            // on the screen, which are compared with the server's at the end.
            if (world.shows("categories.png")) world.tap("categories.png");
            goBack();
            if (page.quitQuestion) {
                EXPECT_TRUE(world.shows(page.quitQuestion));
                world.tap("No");
                EXPECT_TRUE(world.shows(page.title));
                // The seat must still exist after "No". Only the second attempt, answered with
                // "Yes", may empty the table on the server.
                EXPECT_NE(world.gameServer().playerInfo().table, "");
                world.run(0.5f);
                goBack();
                world.tap("Yes");
            }
            expectGameSelection(world);
            EXPECT_EQ(world.gameServer().playerInfo().table, "");
            EXPECT_EQ(world.shownCoins(), world.gameServer().playerInfo().coins);
        }
    }
}

TEST(Party, PlayButtonStartsANewSearchAfterLeavingAStartingParty) {
    LobbyWorld world;
    world.goToParty();
    ASSERT_TRUE(world.waitFor("has joined", 10));
    world.tap("START NOW");
    // Comes directly after the start of the party was requested, so the player leaves while the
    // start is still under way. Its notice must go, and Play must begin a fresh search.
    world.pressBack();
    world.tap("Yes");
    EXPECT_FALSE(world.shows("Starting Party"));
    world.run(1.2f);
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST(BackNavigation, AsksForConfirmationBeforeLeavingATableWhoseGameIsAnnounced) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    // Until this message the waiting room can be left without a question. Once the game is
    // announced the back key has to ask, and the player keeps the seat until "Yes".
    world.pushFromTable("broadcast:gameinfo", "");
    world.pressBack();
    EXPECT_TRUE(world.shows(kQuitQuestion));
    EXPECT_NE(world.gameServer().playerInfo().table, "");
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
}

TEST(BackNavigation, PressingBackTwiceWithinFourSecondsEndsTheProgram) {
    LobbyWorld world;
    world.tap(kPartyButton);
    // This press only closes the party dialog. The 5 seconds after it keep it from counting as the
    // first of the two presses that end the program.
    world.pressBack();
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Party));
    world.run(5);

    // A pause of 5 seconds exceeds the limit of four, so the next press shows the hint again
    // instead of ending the program. The pause of 2 seconds stays below it, and the press after
    // the loop ends it.
    for (const float pause : {5.0f, 2.0f}) {
        world.pressBack();
        EXPECT_TRUE(world.shows("Press Back Button again to Exit"));
        world.run(pause);
        EXPECT_FALSE(director().hasProgramEnded());
    }
    world.stage().releaseKey(kBackKey);
    world.step();
    EXPECT_TRUE(director().hasProgramEnded());
}

TEST(BackNavigation, RepeatedlyEnteringAndLeavingTablesLeaksNoNodesOrTimers) {
    LobbyWorld world({.config = {{"public_energy", "0"}}});
    std::map<int, on_screen::ObjectCounts> firstCounts;
    for (int visit = 0; visit < 20; ++visit) {
        const Page& page = kPages[visit % 3];
        // Refills the energy, so that repeated visits do not fail because it has run out.
        world.gameServer().setEnergy(10);
        page.openPage(world);
        world.tap(kBackButton);
        if (page.quitQuestion) world.tap("Yes");
        world.run(5);
        const on_screen::ObjectCounts now = world.countObjects();
        // Only the first visit to a page stores its counts, as emplace does not replace an entry.
        // Visits 3, 6 and 9 are measured against visit 0, for example, so slow growth adds up and
        // shows.
        const on_screen::ObjectCounts& then = firstCounts.emplace(visit % 3, now).first->second;
        EXPECT_LE(now.nodes, then.nodes) << "visit " << visit;
        EXPECT_LE(now.timers, then.timers) << "visit " << visit;
        EXPECT_LE(now.listeners, then.listeners) << "visit " << visit;
    }
}

TEST(LostConnection, LobbyStaysUsableWhenTheEnergyAnimationIsInterrupted) {
    LobbyWorld world;
    world.tap(kPlayButton);
    // The connection is lost right after the tap on Play, before any time has run, so the start of
    // the search is interrupted in its animation.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    world.run(3);
    EXPECT_TRUE(world.shows("Check your internet connection"));
    EXPECT_FALSE(world.shows("Searching for game"));

    world.xmppServer().acceptConnections();
    world.setNetwork(true);
    // One request was made at the first login; a second one shows that the client is connected
    // again.
    ASSERT_TRUE(world.runUntil([&] { return world.requestCount("activetable") > 1; }));
    world.run(4);
    expectGameSelection(world);
    world.goToMatchMaking();
}

// While the connection is lost, the game may have begun and taken the player's coins. So the back key must ask before
// it leaves the table.
TEST(LostConnection, BackKeyStillAsksForConfirmationBeforeLeavingTheWaitingRoom) {
    for (const bool isReconnected : {false, true}) {
        SCOPED_TRACE(isReconnected ? "reconnected, during the active table check" : "still offline");
        LobbyWorld world;
        world.goToMatchMaking();
        if (isReconnected) {
            // The handler receives the request and answers nothing. The client therefore remains
            // in its check for previous games while the back key is pressed.
            world.gameServer().interceptOnce("activetable",
                                             [](practice::ClientConnection&, const practice::Element&) {});
            world.gameServer().disconnect();
            ASSERT_TRUE(world.waitFor("Checking for any previous games"));
        } else {
            world.xmppServer().refuseConnections();
            world.setNetwork(false);
            ASSERT_TRUE(world.waitFor("Check your internet connection"));
        }
        world.run(1);
        world.pressBack();
        world.savePicture(isReconnected ? "quit-while-checking" : "quit-offline");
        EXPECT_TRUE(world.shows(kQuitQuestion));
        EXPECT_TRUE(world.game().table().currentGame());
    }
}

TEST(LostConnection, CancelLeadsToTheGameSelectionWhenTheGameOpensOffline) {
    LobbyWorld world;
    world.goToBidding();
    // The order matters: the server must have its question before the line is lost, so that the
    // client is already on its way to play and opens it offline.
    ASSERT_TRUE(world.runUntil([&] { return world.gameServer().currentQuestion().has_value(); }));
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    world.run(0.5f);
    // The network is still off, so retrying cannot succeed, and the choice must be offered again
    // for "Cancel" to be found.
    world.tap("Retry");
    world.run(0.5f);
    world.tap("Cancel");
    EXPECT_TRUE(world.waitFor(kPlayButton, 5));
}

TEST(Reconnection, GameStartsWhenTheConnectionIsBrieflyLostDuringTheBidding) {
    LobbyWorld world;
    world.goToBidding();
    world.tap("categories.png");
    // Only the connection is dropped; the network stays available. The client must log in again by
    // itself, reach the running game and show the same coins as the server, including the bid.
    world.gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    EXPECT_EQ(world.shownCoins(), world.gameServer().playerInfo().coins);
}

TEST(Reconnection, RestoresTheWaitingRoomOrTheBiddingPage) {
    for (const Page& page : kPages) {
        SCOPED_TRACE(page.title);
        LobbyWorld world;
        page.openPage(world);
        if (world.shows("categories.png")) world.tap("categories.png");
        interruptConnection(world);
        EXPECT_TRUE(world.waitUntil([&] { return !world.shows("categories_icon.png"); }))
            << "the icons of the categories must be downloaded";
        world.savePicture(std::string("reconnected-") + page.title);
        EXPECT_TRUE(world.shows(page.title)) << testing::PrintToString(world.texts());
        EXPECT_FALSE(world.shows(kPlayButton));
        // With the categories on the screen, the bid of 50 is already subtracted in the display
        // but not yet on the server: 4,950 is shown for 5,000. On the other pages both are equal.
        const int bid = world.shows("categories.png") ? 50 : 0;
        EXPECT_EQ(world.shownCoins(), world.gameServer().playerInfo().coins - bid);
        expectSceneChangeToTheQuestion(world);
    }
}

TEST(Reconnection, DoesNotReturnToTheWaitingRoomJustBeforeTheBidding) {
    LobbyWorld world;
    world.tap(kPlayButton);
    // Marks the short time in which the server has moved on to the bidding while the client still
    // waits for the offer.
    ASSERT_TRUE(world.runUntil([&] { return world.gameServer().playerInfo().table_state == "bid_on_category"; }));
    interruptConnection(world);
    world.savePicture("reconnected-before-bidding");
    EXPECT_EQ(world.game().screen().getGlobalState(), YarvelGlobalState::ScrollingToBidding);
    EXPECT_FALSE(world.shows("FINDING PLAYERS"));
    const Node* opponent = on_screen::find(world.game().table().currentGame()->getPlayers().at(1)->playerName);
    ASSERT_TRUE(opponent);
    // Below 170 the portrait has left its seat in the waiting room and is at the height of the
    // bidding, where the player's own portrait lies at 115.
    EXPECT_LT(TestStage::centerOf(*opponent).y, 170);

    ASSERT_TRUE(world.waitFor("BID NOW", 10));
    world.tap("categories.png");
    EXPECT_TRUE(world.shows("4,950"));
}

TEST(Reconnection, RemovesPlayersWhoHaveLeftTheWaitingRoom) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.addPlayer("ann");  // The server's table does not contain this player.
    world.run(1);
    interruptConnection(world);
    EXPECT_FALSE(world.shows("ann"));
    // The seat given to "ann" must be searching again, which makes four open seats around the
    // player.
    EXPECT_EQ(world.countTexts("Searching ..."), 4);
}

TEST(Reconnection, UpdatesTheNameAndTheCountdownOfTheParty) {
    LobbyWorld world;
    world.goToParty("1111");
    // These pushes change the client alone, so its name and countdown no longer match the server's
    // table. After the reconnection the server's values must win.
    world.pushFromTable("broadcast:setpartyconfig", makeElement("party_name", "Outdated"));
    world.pushFromTable("broadcast:extendautogamestart", makeElement("timetostart", "0"));
    interruptConnection(world);
    EXPECT_FALSE(world.shows("Outdated"));
    EXPECT_TRUE(world.shows("STARTING IN "));
}

TEST(Reconnection, RestartingTheProgramRestoresTheBiddingPage) {
    LobbyWorld world;
    world.goToBidding();
    world.restart();
    world.start();
    ASSERT_TRUE(world.waitFor("BID NOW", 5));
    world.run(0.5f);
    world.savePicture("restart-bidding");
    world.tap("categories.png");
    EXPECT_TRUE(world.shows("4,950"));
    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    // The bid made after the restart must reach the server once; restoring the page may not repeat
    // it.
    EXPECT_EQ(world.requestCount("bid"), 1);
}

}  // namespace
