/*
 * Plays whole trips of a player through the lobby: from the game selection through the waiting
 * room and the bidding to the first question, and back again after quitting, a result, a closed
 * table, a cut line or a restart. A test builds its own LobbyWorld, acts on it by taps, keys,
 * server messages or direct controller calls, and lets time pass with run, waitFor or runUntil
 * before it looks. Expectations compare three views of the same moment: what the screen shows,
 * what the client holds in game(), and what the server records in house().person(). The helpers
 * and the page table in the anonymous namespace carry the checks that several trips share.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/joining.h"
#include "lobby_world.h"
#include "results/result_layer.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

// Neither of the two texts contains the other, so a page that asks the wrong question cannot pass
// by accident. The blank before the question mark of the party text belongs to what the tests look
// for.
constexpr char kQuit[] = "Are you sure, you want to quit?";
constexpr char kQuitParty[] = "Are you sure, you want to quit the party ?";

// Lets 1.2 seconds pass before it looks, so callers need not wait for a page change to finish. It
// uses EXPECT throughout: one run reports all differences, and the calling test goes on after a
// failure.
void expectGameSelection(LobbyWorld& world) {
    world.run(1.2f);
    EXPECT_EQ(world.lobby().getCurrentMenu(), MenuType::GameSelection);
    EXPECT_EQ(world.game().table().currentGame(), nullptr);
    // Counting exactly one, rather than asking whether the picture is shown, also catches a second
    // menu left lying over or under the first.
    for (const char* thing : {kPlayButton, "share.png", "setting.png", "yq_mainscreen_trophy.png"}) {
        EXPECT_EQ(world.countOf(thing), 1) << thing;
    }
    // These belong to the waiting room, the party room and the bidding. One of them still in view
    // means that the lobby came back without clearing the page before.
    for (const char* thing : {kBackButton, "playersearching.png", "Searching ...", "PARTY CODE", "PLAYERS",
                              "categories.png", "yq_ui_bidding_amount.png", "yq_ui_bidding_textbg.png"}) {
        EXPECT_FALSE(world.shows(thing)) << thing;
    }
}

// A failed ASSERT in here ends only this helper, not the test that called it. The caller needs a
// table on its way to the first question, because the helper does nothing to start one.
void expectCloudsAndThenTheQuestion(LobbyWorld& world) {
    // The server has its question before the client shows it. Waiting for the server's side puts
    // the next checks into the middle of the scene change; it also guarantees that the optional is
    // filled when its text is read below.
    ASSERT_TRUE(world.runUntil([&] { return world.house().question().has_value(); }));
    world.run(0.9f);
    // After 0.9 seconds the lobby must still be the running scene, or the clouds would be counted
    // in the wrong one.
    ASSERT_TRUE(world.game().screen().runningLobby());
    world.savePicture("clouds");
    EXPECT_GT(world.cloudsInView(), 15);
    EXPECT_TRUE(world.waitFor(world.house().question()->text, 5));
}

TEST(Journeys, PlayLeadsThroughTheCloudsToTheFirstQuestionAlsoTheSecondTime) {
    LobbyWorld world;
    // Both games run in the same world, so anything the first one leaves behind, such as a table
    // or a cloud state, meets the second.
    for (int game = 0; game < 2; ++game) {
        world.tap(kPlayButton);
        for (const char* page : {"FINDING PLAYERS", "BID NOW", "SELECTED CATEGORIES"}) ASSERT_TRUE(world.waitFor(page));
        expectCloudsAndThenTheQuestion(world);

        // The table id comes from the current table, so it has to be read before the way back,
        // after which no current game may remain.
        world.game().joining().leaveTable(world.game().table().currentTableId());
        world.game().navigation().goBackToGameSelection();
        ASSERT_TRUE(world.waitFor(kPlayButton));
        expectGameSelection(world);
    }
}

TEST(Journeys, UnderTheCloudsNothingLeadsElsewhere) {
    LobbyWorld world;
    world.goToBidding();
    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    world.pressBack();
    world.awaitNewcomer();
    // The place of the button is noted while the question is still open. Later the tap goes to
    // this point whatever lies there, which is how a late finger would hit the screen.
    const Vec2 yes = Stage::middleOf(*sight::find("Yes"));
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().isCloudsAnimating(); }));
    world.run(0.1f);
    world.tapAt(yes);
    world.pressBack();
    // Neither the tap on the old place of "Yes" nor the back key may stop the change of scene:
    // play has to run within 3 seconds.
    EXPECT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }, 3));
    EXPECT_TRUE(world.waitFor(world.house().question()->text, 5));
}

// The table is closed after the clouds have started and before play runs, so the client must undo
// a scene change that is half done.
TEST(Journeys, ATableThatClosesUnderTheCloudsLeadsBackAndTheNextOneHasItsCloudsAgain) {
    LobbyWorld world;
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().isCloudsAnimating(); }));
    world.house().send(practice::Surprise::TableClosed);
    expectGameSelection(world);
    EXPECT_EQ(world.cloudsInView(), 0);

    world.run(3);
    // A second start shows that the broken-off clouds have left no mark that would suppress or
    // shorten the next ones.
    world.tap(kPlayButton);
    expectCloudsAndThenTheQuestion(world);
}

TEST(Journeys, TournamentsAndRelearningAreAnnouncedAndBegin) {
    // The blank at the end of the relearning notice is part of the text searched for. Each case
    // gets a fresh world, so the first game cannot influence the second.
    const struct {
        const char* type;
        const char* code;
        const char* notice;
    } cases[] = {{"tournament", "open", "STARTING TOURNAMENT"}, {"relearning", "", "STARTING RELEARNING GAME "}};
    for (const auto& [type, code, notice] : cases) {
        SCOPED_TRACE(type);
        LobbyWorld world;
        world.game().joining().joinPublicTable(type, code);
        EXPECT_TRUE(world.waitFor(notice, 2));
        world.run(1);
        world.savePicture(type);
        EXPECT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    }
}

// Tournaments and relearning games begin directly from the game selection. Its buttons are still visible between the
// clouds.
TEST(Journeys, TapsOnPlayDoNotMakeATournamentOrRelearningPlayByThePublicRules) {
    for (const auto& [type, code] : {std::pair{"tournament", "open"}, std::pair{"relearning", ""}}) {
        SCOPED_TRACE(type);
        LobbyWorld world;
        // The place is taken before joining, while the button can certainly be found. The taps
        // below then need no button in view.
        const engine::Vec2 play = engine::Stage::middleOf(*sight::find(kPlayButton));
        world.game().joining().joinPublicTable(type, code);
        // This condition also acts: each time it is evaluated while the lobby runs, it taps Play
        // once more. The taps therefore cover the whole stretch from joining to the start of play.
        ASSERT_TRUE(world.runUntil([&] {
            if (world.game().screen().runningLobby()) world.stage().tap(play);
            return world.game().screen().runningPlay() != nullptr;
        }));
        // An early tap may have joined a public table, which is correct.
        ASSERT_TRUE(world.game().table().currentGame());
        // Two pairs must agree: the client's table with the one the server has for the player, and
        // the game type the client remembers with the type of the table itself. A tap that changed
        // only the remembered type would fail the second check.
        EXPECT_EQ(world.game().table().currentGame()->getTableId(), world.house().person().table);
        EXPECT_EQ(world.game().table().getGameType(), world.game().table().currentGame()->getTableType());
    }
}

TEST(Journeys, ATournamentIsWaitedForUnderItsNoticeAlsoAfterACutLineAndARestart) {
    const char* kNotice = "JOINING TOURNAMENT";
    // One round of expectNotice takes at most 20 + 5 + 3 = 28 seconds, three rounds 84. A wait of
    // 300 keeps the tournament from beginning in between.
    LobbyWorld world({.shape = {.tournament_wait = 300}});
    // Beyond finding the notice, this checks that it lasts 5 seconds and that a tap on Play does
    // not turn the tournament into another type of game.
    const auto expectNotice = [&](const char* when) {
        SCOPED_TRACE(when);
        ASSERT_TRUE(world.waitFor(kNotice, 20));
        world.run(5);
        EXPECT_TRUE(world.shows(kNotice));
        world.tap(kPlayButton);
        world.run(3);
        EXPECT_TRUE(world.game().table().getGameType() == "tournament");
    };
    world.game().joining().joinPublicTable("tournament", "open");
    expectNotice("at first");
    world.savePicture("tournament-awaited");
    // The door is closed before the line is cut. Otherwise the client could log in again at once,
    // and the logged-out state awaited below might pass unseen.
    world.server().closeDoor();
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return !world.game().me().isLoggedIn(); }));
    EXPECT_FALSE(world.shows(kNotice));
    world.server().openDoor();
    expectNotice("after a cut line");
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
    // "No" must leave the seat alone on the server too, not just close the question on the screen.
    EXPECT_NE(world.house().person().table, "");
    world.pressBack();
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_FALSE(world.shows(kNotice));
    EXPECT_EQ(world.house().person().table, "");
    world.run(1);
    // Play has to search for a public table again, which shows that the tournament is no longer
    // remembered after "Yes".
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST(Journeys, PlayingAgainBeginsAtTheSeats) {
    // With a single question the result comes right after it, so the test need not play a longer
    // game.
    LobbyWorld world({.shape = {.questions = 1}});
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([] { return sight::findNode<ResultLayer>() != nullptr; }));
    world.game().navigation().goBackToGameSelectionAndPlayAgain();
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS", 2));
    world.run(1);
    world.savePicture("again");
    EXPECT_FALSE(world.shows(kPlayButton));
    // The trophy of the game selection stays in view while its Play button is gone: the waiting
    // room opens within the lobby, without the selection coming up first.
    EXPECT_TRUE(world.shows("yq_mainscreen_trophy.png"));

    world.tap(kBackButton);
    expectGameSelection(world);
}

TEST(Journeys, AResultThatComesToTheLobbyTakesThePlaceOfItsPageAndOfWhatLiesOverThat) {
    LobbyWorld world;
    world.goToBidding();
    // This opens the info dialog over the bidding page. The result that follows must remove both
    // layers, the page and the dialog.
    world.tapAt({visibleSize().width / 2, 115});  // the player's own portrait
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Info));
    world.say("broadcast:results", tag("playerid", world.game().me().myBareJid()));
    world.run(1);
    EXPECT_TRUE(sight::findNode<ResultLayer>());
    EXPECT_FALSE(world.shows("categories.png"));
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Info));
    // Energy that changes on the server must still reach the display while the result is shown: 4
    // of 10 reads "4/10".
    world.house().setEnergy(4);
    world.settle();
    EXPECT_TRUE(world.shows("4/10"));

    world.game().navigation().goBackToGameSelection();
    expectGameSelection(world);
    EXPECT_FALSE(sight::findNode<ResultLayer>());
}

TEST(Journeys, AResultThatOvertakesTheFirstQuestionIsNotLeftBehindTheClouds) {
    LobbyWorld world;
    world.tap(kPlayButton);
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().isCloudsAnimating(); }));
    // The result is sent while the clouds move, so it competes with the change to play. After 1.5
    // seconds the result must be there and no cloud may be left.
    world.say("broadcast:results", tag("playerid", world.game().me().myBareJid()));
    world.run(1.5f);
    world.savePicture("result");
    EXPECT_TRUE(sight::findNode<ResultLayer>());
    EXPECT_EQ(world.cloudsInView(), 0);
}

// The player waits for the tournament at the game selection, under a notice that cannot be closed.
TEST(Journeys, ATournamentThatEndsBeforeItsFirstQuestionGivesTheGameSelectionBack) {
    for (const bool withResult : {false, true}) {
        SCOPED_TRACE(withResult ? "with a result" : "closed");
        LobbyWorld world;
        world.game().joining().joinPublicTable("tournament", "open");
        world.run(0.5f);
        if (withResult) {
            world.say("broadcast:results", tag("playerid", world.game().me().myBareJid()));
            // The notice must already be gone here, with no run() between the message and this
            // check.
            EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
            // A result has to be left by navigation, whereas a closed table must bring the player
            // back without any help from the test.
            world.game().navigation().goBackToGameSelection();
        } else {
            world.house().send(practice::Surprise::TableClosed);
        }
        world.run(3);
        expectGameSelection(world);
        EXPECT_FALSE(world.shows("JOINING TOURNAMENT"));
    }
}

TEST(Journeys, ARelearningGameThatIsQuitInTheLobbyTakesItsNoticeAlong) {
    LobbyWorld world;
    world.game().joining().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.waitFor("STARTING RELEARNING GAME ", 5));
    // The notice has to outlast a new synchronisation of the game. Only then does quitting test
    // that it is removed.
    world.lobby().reSyncGame();
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));

    world.pressBack();
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST(Journeys, ATournamentThatIsGivenUpAtTheGameSelectionTakesItsNoticeAlong) {
    LobbyWorld world;
    world.game().joining().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.waitFor("STARTING TOURNAMENT", 5));
    world.run(0.5f);
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Message));

    // Going back through navigation asks no question, so the notice must close by this way as well
    // and not just by an answer in a dialog.
    world.game().navigation().goBackToGameSelection();
    expectGameSelection(world);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST(Journeys, ALobbyThatComesAfterATournamentDoesNotJoinIt) {
    LobbyWorld world({.shape = {.questions = 1}});
    world.game().joining().joinPublicTable("tournament", "open");
    // The game may be absent while the client is still joining, hence the check for null before
    // its state is read.
    ASSERT_TRUE(world.runUntil([&] {
        const YarvelGame* game = world.game().table().currentGame();
        return game && game->getGameState() == TABLE_GAME_RESULT;
    }));
    world.game().navigation().showGameSelection();
    world.run(2);
    EXPECT_TRUE(world.shows(kPlayButton));
    EXPECT_FALSE(world.shows("JOINING TOURNAMENT"));
    // Up to here only the screen is checked. That no current game remains is required after the
    // back key, by expectGameSelection.
    world.pressBack();
    expectGameSelection(world);
}

TEST(Journeys, ATournamentThatBeginsWhileThePhoneIsAwayIsPlayedFromItsPresentQuestionOn) {
    LobbyWorld world;
    world.game().joining().joinPublicTable("tournament", "open");
    world.run(1);
    director().toBackground();
    world.run(30);
    director().toForeground();
    // Question 2 must be current at some moment after the return, then question 3. The screen is
    // compared with the server's question of that moment, so a client that resumed where it was
    // put away would fail.
    for (const int number : {2, 3}) {
        ASSERT_TRUE(world.runUntil([&] {
            const auto question = world.house().question();
            return question && question->number == number;
        }));
        world.run(2);
        EXPECT_TRUE(world.shows(world.house().question()->text)) << number;
    }
}

TEST(Journeys, AnInvitationThatIsAcceptedInPlaceOfATournamentCountsAlsoWhenThePhoneIsPutAway) {
    LobbyWorld world;
    world.game().joining().joinPublicTable("tournament", "open");
    world.house().send(practice::Surprise::Invitation);
    world.run(1);
    world.stage().tap(Stage::middleOf(*sight::find("acceptbtn.png")));
    // No time is run between the tap and the background, so the app goes away while the invitation
    // has just been accepted. Type and table must nevertheless be those of the party.
    director().toBackground();
    director().toForeground();
    world.run(5);
    EXPECT_EQ(world.game().table().getGameType(), "party");
    EXPECT_EQ(world.game().table().currentTableId(), world.house().person().table);
}

TEST(Journeys, FromATournamentsResultThatARestartHasBroughtBackItsPageLeadsToTheGameSelection) {
    LobbyWorld world({.shape = {.questions = 1}});
    world.game().joining().joinPublicTable("tournament", "open");
    ASSERT_TRUE(world.runUntil([] { return WebViewLayer::current() != nullptr; }));
    // The restart happens with the result page open. The page must come back within 5 seconds, and
    // from there the back key has to find a lobby to return to.
    world.restart();
    world.start();
    ASSERT_TRUE(world.runUntil([] { return WebViewLayer::current() != nullptr; }, 5));
    world.pressBack();
    expectGameSelection(world);
}

TEST(Journeys, ATournamentThatBidsIsNotKeptFromItByItsNotice) {
    LobbyWorld world;
    world.game().joining().joinPublicTable("tournament", "open");
    world.run(0.5f);
    // An offer written by hand: a list of length 1 with the category "A1" at a bid of 100. It
    // arrives while the notice is up, and the notice must give way to the bidding page.
    world.say("broadcast:bidcategory", tag("listlength", "1") + tag("bidvalue", "100") + tag("timeout", "9000") +
                                           tag("category", tag("name", "A1")));
    world.run(0.5f);
    EXPECT_TRUE(world.shows("BID NOW"));
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Message));
}

TEST(Journeys, NothingOfAPartyComesAlongToTheNextTable) {
    LobbyWorld world;
    world.goToParty();
    world.game().joining().leaveTable(world.game().table().currentTableId());
    world.game().joining().joinPublicTable("public", "");
    ASSERT_TRUE(world.waitFor("FINDING PLAYERS"));
    EXPECT_FALSE(world.shows("partcountbg.png"));
}

TEST(Journeys, TheGameSelectionComesBackAfterAResultThatHasTakenItsPlace) {
    LobbyWorld world;
    // The event is handed to the screen directly with an empty result, so the lobby is replaced
    // without a table ever having been joined.
    world.game().screen().updateUIOnNetworkEvent({UiEvent::GameResult, std::make_shared<YarvelGameResult>()});
    world.run(1);
    ASSERT_TRUE(sight::findNode<ResultLayer>());

    world.game().navigation().goBackToGameSelection();
    expectGameSelection(world);
}

TEST(Journeys, TheBackKeyEndsTheWayToATableThatNeverComes) {
    LobbyWorld world;
    world.lobby().startGame(false);
    world.run(5);
    ASSERT_FALSE(world.shows(kPlayButton));

    world.pressBack();
    expectGameSelection(world);
}

struct Page {
    const char* title;
    std::function<void(LobbyWorld&)> goThere;
    const char* question;  // asked before the player leaves the page
};

// A null question means that the page is left at once. TwentyTrips picks its page by trip % 3, so
// a change in the number of entries must be made there too.
const Page kPages[] = {
    {"FINDING PLAYERS", [](LobbyWorld& world) { world.goToMatchMaking(); }, nullptr},
    {"FINDING FRIENDS", [](LobbyWorld& world) { world.goToParty(); }, kQuitParty},
    {"BID NOW", [](LobbyWorld& world) { world.goToBidding(); }, kQuit},
};

TEST(Leaving, EachPageIsLeftByItsButtonOrByTheBackKey) {
    for (const Page& page : kPages) {
        for (const bool byKey : {false, true}) {
            SCOPED_TRACE(std::string(page.title) + (byKey ? " by key" : ""));
            LobbyWorld world;
            const auto goBack = [&] { byKey ? world.pressBack() : world.tap(kBackButton); };
            page.goThere(world);
            // On the bidding page a bid is placed first. The coins compared at the end then show
            // whether the display gives the bid back after quitting.
            if (world.shows("categories.png")) world.tap("categories.png");
            goBack();
            if (page.question) {
                EXPECT_TRUE(world.shows(page.question));
                world.tap("No");
                EXPECT_TRUE(world.shows(page.title));
                EXPECT_NE(world.house().person().table, "");
                world.run(0.5f);
                goBack();
                world.tap("Yes");
            }
            expectGameSelection(world);
            EXPECT_EQ(world.house().person().table, "");
            EXPECT_EQ(world.coinsShown(), world.house().person().coins);
        }
    }
}

TEST(Leaving, APartyThatStartsTakesItsNoticeAlongAndLeavesPlayAlive) {
    LobbyWorld world;
    world.goToParty();
    ASSERT_TRUE(world.waitFor("has joined", 10));
    // The party is quit straight after its start was requested. Neither the notice nor the pending
    // start may block the next public game.
    world.tap("START NOW");
    world.pressBack();
    world.tap("Yes");
    EXPECT_FALSE(world.shows("Starting Party"));
    world.run(1.2f);
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 5));
}

TEST(Leaving, APublicTableIsLeftOnlyAfterAQuestionOnceItsGameIsAnnounced) {
    // The same page is otherwise left without a question, as its null entry in kPages says. The
    // announcement of the game alone makes the difference here.
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.say("broadcast:gameinfo", "");
    world.pressBack();
    EXPECT_TRUE(world.shows(kQuit));
    EXPECT_NE(world.house().person().table, "");
    world.tap("Yes");
    expectGameSelection(world);
    EXPECT_EQ(world.house().person().table, "");
}

TEST(Leaving, TheGameEndsAtASecondBackKeyWithinFourSeconds) {
    LobbyWorld world;
    world.tap(kPartyButton);
    world.pressBack();
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Party));
    world.run(5);

    // The first press is followed by 5 seconds, which is longer than the limit of four, so the
    // second press only warns again. After 2 more seconds the third falls within the limit and
    // ends the game.
    for (const float pause : {5.0f, 2.0f}) {
        world.pressBack();
        EXPECT_TRUE(world.shows("Press Back Button again to Exit"));
        world.run(pause);
        EXPECT_FALSE(director().hasEnded());
    }
    world.stage().releaseKey(kBackKey);
    world.step();
    EXPECT_TRUE(director().hasEnded());
}

TEST(Leaving, TwentyTripsLeaveNoMoreBehindThanTheFirstOfTheirKind) {
    LobbyWorld world({.config = {{"public_energy", "0"}}});
    std::map<int, sight::Counts> first;
    for (int trip = 0; trip < 20; ++trip) {
        const Page& page = kPages[trip % 3];
        // Refilled before each trip, so that twenty of them cannot fail for lack of energy.
        world.house().setEnergy(10);
        page.goThere(world);
        world.tap(kBackButton);
        if (page.question) world.tap("Yes");
        world.run(5);
        const sight::Counts now = world.counts();
        // emplace keeps an entry that exists already, so trips 0, 1 and 2 set the measure for
        // their pages. Trip 7, for example, is compared with trip 1, because both have remainder
        // 1.
        const sight::Counts& then = first.emplace(trip % 3, now).first->second;
        EXPECT_LE(now.nodes, then.nodes) << "trip " << trip;
        EXPECT_LE(now.timers, then.timers) << "trip " << trip;
        EXPECT_LE(now.listeners, then.listeners) << "trip " << trip;
    }
}

// Interrupts the connection for a moment, as when the device changes to another network.
void loseLineForAMoment(LobbyWorld& world) {
    // A new login is recognised by one more "activetable" request. The count is taken before the
    // cut, or the request could be missed.
    const int logins = world.asked("activetable");
    world.house().cutLine();
    world.setNetwork(false);
    world.step();
    world.setNetwork(true);
    ASSERT_TRUE(world.runUntil([&] { return world.asked("activetable") > logins; }));
    world.run(0.7f);
}

TEST(CutLine, WhileTheEnergyFliesNothingIsLeftBlocked) {
    LobbyWorld world;
    world.tap(kPlayButton);
    world.server().closeDoor();
    world.setNetwork(false);
    world.run(3);
    EXPECT_TRUE(world.shows("Check your internet connection"));
    EXPECT_FALSE(world.shows("Searching for game"));

    world.server().openDoor();
    world.setNetwork(true);
    // The first request belongs to the start of the world, so a count above 1 means that the
    // client has logged in again.
    ASSERT_TRUE(world.runUntil([&] { return world.asked("activetable") > 1; }));
    world.run(4);
    expectGameSelection(world);
    world.goToMatchMaking();
}

// While the connection is lost, the game may have begun and taken the player's coins. So the back key must ask before
// it leaves the table.
TEST(CutLine, InTheWaitingRoomIsNotTakenForALeaveWithoutAQuestion) {
    for (const bool isBack : {false, true}) {
        SCOPED_TRACE(isBack ? "back, before the server has told where they sit" : "still cut");
        LobbyWorld world;
        world.goToMatchMaking();
        if (isBack) {
            // The request is swallowed without an answer, which holds the client at "Checking for
            // any previous games" while the back key is pressed.
            world.house().overrule("activetable", [](practice::Player&, const practice::Element&) {});
            world.house().cutLine();
            ASSERT_TRUE(world.waitFor("Checking for any previous games"));
        } else {
            world.server().closeDoor();
            world.setNetwork(false);
            ASSERT_TRUE(world.waitFor("Check your internet connection"));
        }
        world.run(1);
        world.pressBack();
        world.savePicture(isBack ? "quit-while-checking" : "quit-without-a-line");
        EXPECT_TRUE(world.shows(kQuit));
        EXPECT_TRUE(world.game().table().currentGame());
    }
}

TEST(CutLine, ThatNobodyNoticesDuringTheBiddingLeadsIntoTheRunningGame) {
    LobbyWorld world;
    world.goToBidding();
    world.tap("categories.png");
    // The network stays on and the door open, so the client can reconnect by itself. The bid
    // placed before the cut must still agree with the server's coins once play runs.
    world.house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    EXPECT_EQ(world.coinsShown(), world.house().person().coins);
}

TEST(CutLine, EachPageOfATableIsFoundAgainAndItsGameIsReached) {
    for (const Page& page : kPages) {
        SCOPED_TRACE(page.title);
        LobbyWorld world;
        page.goThere(world);
        if (world.shows("categories.png")) world.tap("categories.png");
        loseLineForAMoment(world);
        EXPECT_TRUE(world.until([&] { return !world.shows("categories_icon.png"); })) << "their own icons never come";
        world.savePicture(std::string("cut-") + page.title);
        EXPECT_TRUE(world.shows(page.title)) << testing::PrintToString(world.texts());
        EXPECT_FALSE(world.shows(kPlayButton));
        // While the bidding is open the display has already subtracted a bid that the server's
        // coins still include: 5,000 there, 4,950 on the screen.
        const int bid = world.shows("categories.png") ? 50 : 0;
        EXPECT_EQ(world.coinsShown(), world.house().person().coins - bid);
        expectCloudsAndThenTheQuestion(world);
    }
}

TEST(CutLine, BeforeTheOfferThePlayersTravelOnTheRoadUntilItComes) {
    LobbyWorld world;
    world.tap(kPlayButton);
    // The server is already at the bidding but its offer has not reached the client. The line is
    // cut in exactly this gap.
    ASSERT_TRUE(world.runUntil([&] { return world.house().person().table_state == "bid_on_category"; }));
    loseLineForAMoment(world);
    world.savePicture("cut-before-offer");
    EXPECT_EQ(world.game().screen().getGlobalState(), YarvelGlobalState::ScrollingToBidding);
    EXPECT_FALSE(world.shows("FINDING PLAYERS"));
    const Node* opponent = sight::find(world.game().table().currentGame()->getPlayers().at(1)->playerName);
    ASSERT_TRUE(opponent);
    // The opponent must stand near the lower portraits of the bidding, where the player's own is
    // tapped at 115, and no longer at a seat of the waiting room.
    EXPECT_LT(Stage::middleOf(*opponent).y, 170);

    ASSERT_TRUE(world.waitFor("BID NOW", 10));
    world.tap("categories.png");
    EXPECT_TRUE(world.shows("4,950"));
}

TEST(CutLine, WhoeverHasGoneMeanwhileGivesUpTheSeat) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.arrives("ann");  // The server's table does not contain this player.
    world.run(1);
    loseLineForAMoment(world);
    EXPECT_FALSE(world.shows("ann"));
    EXPECT_EQ(world.countOfText("Searching ..."), 4);
}

TEST(CutLine, ThePartyRoomCatchesUpWithItsTable) {
    LobbyWorld world;
    world.goToParty("1111");
    // Both messages put a wrong state into the client only: another name and a countdown of 0. The
    // reconnection must replace them with what the server's table holds.
    world.say("broadcast:setpartyconfig", tag("party_name", "Outdated"));
    world.say("broadcast:extendautogamestart", tag("timetostart", "0"));
    loseLineForAMoment(world);
    EXPECT_FALSE(world.shows("Outdated"));
    EXPECT_TRUE(world.shows("STARTING IN "));
}

TEST(CutLine, ARestartDuringTheBiddingLeadsBackIntoIt) {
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
    // One tap, one request: the return into the bidding must not send the bid a second time.
    EXPECT_EQ(world.asked("bid"), 1);
}

}  // namespace
