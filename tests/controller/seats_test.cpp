// Tests rejected requests about a seat. The error text does not tell whether the server has changed the seat. So the
// game must find out where the player sits, and show that table.

#include <chrono>
#include <thread>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/wallet.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/sign_in.h"
#include "controller/play/party.h"
#include "controller/play/tournaments.h"
#include "protocol/game/tables.h"
#include "scripted_table_test.h"
#include "session/main_app.h"

namespace {

// How long a silent server can keep the player waiting, with some time to spare.
constexpr float kMaxWaitSeconds = roles::SeatManager::kTableWaitSeconds + 3;

// Here the practice server keeps the seats itself, so a test can compare two views: the table that
// the server has stored for the player, and the table that the game shows.
class SeatTest : public ControllerTest {
protected:
    void SetUp() override { world.start(); }

    std::string serverTableOf(const std::string& player = "") { return gameServer().playerInfo(player).table; }
    // The IDs may already match while a return is still in progress, so this also requires that no
    // join or return is open.
    bool isAtAssignedTable() {
        return game().table().isCurrentTable(serverTableOf()) &&
               !game().table().seatState().isJoiningOrReturningToTable();
    }
    void rejectNextRequest(const char* topic) { gameServer().refuseOnce(topic, "Busy"); }
};

using Seat = SeatTest;
using AutoReplay = SeatTest;
using ProgramEnd = SeatTest;

TEST_F(Seat, IsKeptWhenTheServerRejectsTheFirstAttemptToRejoin) {
    for (const bool inPlay : {false, true}) {
        SCOPED_TRACE(inPlay ? "in the play scene" : "in the lobby");
        inPlay ? playUntilFirstQuestion() : joinPublicTable();
        const std::string table = serverTableOf();
        // The counter runs on through both passes, so the test remembers its value before the
        // disconnect. Two more requests mean one refused attempt and one repetition that the
        // server accepts.
        const std::size_t rejoins = requestCount("joinactivetable");
        rejectNextRequest("activetable");
        rejectNextRequest("joinactivetable");
        gameServer().disconnect();
        ASSERT_TRUE(world.runUntil([&] { return requestCount("joinactivetable") == rejoins + 2; }, 20));
        world.processUntilIdle();
        EXPECT_TRUE(isAtAssignedTable());
        EXPECT_EQ(serverTableOf(), table);
        EXPECT_EQ(game().screen().runningPlay() != nullptr, inPlay);
        EXPECT_EQ(timedMessageText(), "");
    }
}

// The server names only running games, and the game ends between the two attempts.
TEST_F(Seat, IsKeptIfTheTableFirstRejectsThePlayersReturn) {
    joinPublicTable();
    const std::string table = serverTableOf();
    // The two answers are used one after the other. The first attempt gets the table's name and is
    // refused by the table; the second question gets no name, so the game has to remember by
    // itself which table it was at.
    gameServer().answerOnce("activetable", "<table>" + table + "</table>");
    gameServer().answerOnce("activetable", "");
    rejectNextRequest("joinactivetable");
    gameServer().disconnect();
    EXPECT_TRUE(world.runUntil([this] { return requestCount("joinactivetable") == 2; }, 20));
    world.processUntilIdle();
    EXPECT_TRUE(isAtAssignedTable());
    EXPECT_EQ(serverTableOf(), table);
}

// The server names only running games, and the table needs six seconds for each reply.
TEST_F(Seat, SlowTableDoesNotOpenTheLobbyAgainAndAgain) {
    game().party().createAPartyTable();
    world.processUntilIdle();
    world.xmppServer().on("game:iq:activetable", "<query xmlns='game:iq:activetable'/>");
    // With a probability of 1 and equal minimum and maximum, the rejoin requests are delayed by
    // exactly six seconds. The count of 100 is far above what the test can use up in its 60
    // seconds.
    gameServer().setFaultMode({.probability = 1,
                               .max_count = 100,
                               .faults = {practice::Fault::DelayRequest},
                               .topic = "game:iq:joinactivetable",
                               .min_request_delay_seconds = 6,
                               .max_request_delay_seconds = 6});
    gameServer().disconnect();
    world.run(60);
    EXPECT_TRUE(isAtAssignedTable());
    // A game that gave up and asked again after each six-second reply would send about ten
    // requests in 60 seconds. The limit of two leaves room for a single repetition.
    EXPECT_LE(requestCount("joinactivetable"), 2u);
}

// A login finds the seat in two steps: it asks the server for the active table and then asks that
// table to take the player back. Each pass slows down one of these steps. The limit of 120 seconds
// has room for three slow replies in a row, which take 105 seconds.
TEST_F(Seat, IsFoundAgainIfTheServerNeeds35SecondsForEachReply) {
    for (const char* topic : {"game:iq:activetable", "game:iq:joinactivetable"}) {
        SCOPED_TRACE(topic);
        game().party().createAPartyTable();
        world.processUntilIdle();
        gameServer().setFaultMode({.probability = 1,
                                   .max_count = 100,
                                   .faults = {practice::Fault::DelayRequest},
                                   .topic = topic,
                                   .min_request_delay_seconds = 35,
                                   .max_request_delay_seconds = 35});
        world.restart();
        EXPECT_TRUE(world.runUntil([this] { return isAtAssignedTable(); }, 120));
    }
}

TEST_F(Seat, TableReceivedDuringTheSplashScreenIsShownInTheLobby) {
    joinPublicTable();
    world.restart();
    gameServer().interceptOnce("getgameconfig", nullptr);  // The splash stays open without the configuration.
    ASSERT_TRUE(world.waitUntil([this] { return game().me().isLoggedIn(); }));
    world.processUntilIdle();
    gameServer().push("yarvel:iq:tableinfo", "<type>public</type><tablestate>wait_for_players</tablestate>");
    world.processUntilIdle();
    ASSERT_TRUE(isAtAssignedTable());
    // The table has already arrived at this point. Clearing the records makes sure that the call
    // found below comes from the change to the lobby and not from the arrival during the splash
    // screen.
    screens().clearRecords();
    game().navigation().showGameSelection();
    world.processUntilIdle();
    EXPECT_TRUE(isAtAssignedTable());
    EXPECT_TRUE(screens().wasCalled("lobby.reSyncGame()"));
}

TEST_F(Seat, IsGivenUpEvenIfTheServerRejectsTheFirstLeaveRequests) {
    const std::function<void()> beginnings[] = {
        [this] { joinPublicTable(); },
        [this] { game().party().createAPartyTable(); },
        [this] { game().tournaments().sendStartTournament("open"); },
    };
    for (const auto& begin : beginnings) {
        begin();
        world.processUntilIdle();
        ASSERT_NE(serverTableOf(), "");
        rejectNextRequest("leavetable");
        game().seatManager().leaveShownTableIfAny();
        game().navigation().goBackToGameSelection();
        world.processUntilIdle();
        // This refusal is queued after the first attempt has been worked off, so that a repeated
        // leave request can be refused too. The game has to go on asking until the server has
        // freed the seat.
        rejectNextRequest("leavetable");
        EXPECT_TRUE(world.runUntil([this] { return serverTableOf().empty(); }, 10));
        // The seat is gone now. The extra seconds would reveal a late return to the table or a
        // late error text, which the two checks below could otherwise miss.
        world.run(5);
        EXPECT_EQ(game().table().currentGame(), nullptr);
        EXPECT_EQ(messageText() + timedMessageText(), "");
    }
}

TEST_F(Seat, IsKeptWhenTheServerRejectsJoiningAnotherTable) {
    game().party().createAPartyTable();
    world.processUntilIdle();
    const std::string table = serverTableOf();
    rejectNextRequest("jointable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    EXPECT_EQ(timedMessageText(), "Busy");
    EXPECT_EQ(serverTableOf(), table);
    EXPECT_TRUE(isAtAssignedTable());
    // The party is still open in the game, so it can keep the seat without asking the table to
    // take the player back. The refusal needs nothing more than the short message.
    EXPECT_EQ(requestCount("joinactivetable"), 0u);
}

TEST_F(AutoReplay, ReturnsToTheGameSelectionWhenTheServerRejectsTheNextGame) {
    joinPublicTable();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    // The server names no table and the table refuses the return, so nothing can confirm the seat
    // while the requests for the next round fail. The game then has to close the table instead of
    // waiting for it.
    gameServer().answerOnce("activetable", "");
    rejectNextRequest("joinactivetable");
    // Queues several refusals, so that a repeated request for the next round fails as well.
    for (int refusal = 0; refusal < 3; ++refusal) rejectNextRequest("nextround");
    game().table().standUpNextGame(serverTableOf(), "online", "1");
    world.run(5);
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

// The countdown of a result may end in the same frame in which the player is logged in again.
TEST_F(AutoReplay, ReturnsToTheTableRightAfterAReconnect) {
    joinPublicTable();
    gameServer().disconnect();
    ASSERT_TRUE(world.waitUntil([this] { return !game().me().isLoggedIn(); }));
    // Goes on frame by frame and stops right after the one in which the login is complete, so that
    // the call below comes at that very moment. Running until idle would skip past it. The loop
    // sleeps 500 times 5 ms at most, so a login that fails ends it after about 2.5 seconds.
    for (int frame = 0; frame < 500 && !game().me().isLoggedIn(); ++frame) {
        world.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.run(2);
    EXPECT_EQ(messageText(), "");
    EXPECT_TRUE(isAtAssignedTable());
}

// The first pass closes the program with a working connection and checks that the server has freed
// the seat. The second pass closes it while the server reads nothing, so no reply to a leave
// request can come, and checks only the time.
TEST_F(ProgramEnd, GivesUpTheSeatWithoutWaitingForADeadConnection) {
    for (const bool isConnectionDead : {false, true}) {
        game().party().createAPartyTable();
        world.processUntilIdle();
        ASSERT_NE(serverTableOf(), "");
        const auto begin = std::chrono::steady_clock::now();
        world.xmppServer().setReceiving(!isConnectionDead);
        // Starts a background task of 50 ms, so that the program is closed while other work may
        // still be running.
        g_mainApp->GetJabber().StartNotifierTask([] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });
        game().seatManager().leaveShownTableIfAny();
        engine::director().closeApplication();
        // Measures real time and not the time of the simulated world, because the question is how
        // long closing the program blocks the caller.
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
        // A server that has stopped reading cannot show whether the seat was given up. This pass
        // is the last one, so the loop can end without restarting the world.
        if (isConnectionDead) break;
        world.restart();
        EXPECT_EQ(serverTableOf(), "");
        world.start();
    }
}

TEST_F(Seat, IsGivenUpWhenThePlayerLogsOut) {
    saveGoogleLogin();
    world.restart();
    saveGoogleLogin();
    world.start();
    // The ID must be read before the logout. Afterwards the current player is a guest, and a
    // question about the guest's seat would say nothing about the seat of the Google account.
    const std::string google = gameServer().playerInfo().id;
    game().tournaments().sendStartTournament("open");
    world.processUntilIdle();
    ASSERT_NE(serverTableOf(google), "");
    game().signIn().logoutFromGoogle();
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn() && game().me().isLoggedInViaGuest(); }, 20));
    EXPECT_EQ(serverTableOf(google), "");
}

// Adds the replies that a server may give to a request: a refusal, a refusal despite a seat, or
// none until the test sends one. The tests rely on the newest handler of a topic being in force,
// and so they change the server's behavior in the middle of a test by setting another handler.
class SeatManager : public ScriptedTableTest {
protected:
    static constexpr char kServer[] = "game.quiz.example";

    void rejectAllRequests(const std::string& topic) {
        // The topic is captured by value, because the handler stays registered after this method
        // has returned.
        world.xmppServer().on(topic, [topic](practice::ClientConnection& player, const practice::Element& request) {
            player.refuse(request, query(topic, tag("error", "Busy")));
        });
    }
    // Rejects these requests, although the server has given the player a seat at kOtherTable.
    void rejectButSeatPlayer(const std::string& topic) {
        rejectAllRequests(topic);
        acceptRequests("game:iq:activetable", tag("table", kOtherTable));
        acceptRequests("game:iq:joinactivetable");
    }
    // Collects all requests about the topic, without a reply. The test can reply later.
    using Requests = std::vector<practice::Element>;
    // The handler and the test share the list, so it stays valid even if the test drops its
    // pointer while the handler is still registered. The list holds copies of the requests, so
    // that a test can answer one of them many steps later. When another handler takes over the
    // topic, the list stops growing.
    std::shared_ptr<Requests> holdRequests(const std::string& topic) {
        const auto requests = std::make_shared<Requests>();
        world.xmppServer().on(topic, [requests](practice::ClientConnection&, const practice::Element& request) {
            requests->push_back(request);
        });
        return requests;
    }
    // Ends the login while the player is at a party. In the next login, the server names no table, because it names
    // only running games. So the game has to ask the table itself. Returns the requests to this table.
    std::shared_ptr<Requests> loginAgainWithUnnamedTable() {
        // The description has to come first, because pushTableInfo makes the server name this
        // table. The next line takes that answer back.
        pushTableInfo("party");
        acceptRequests("game:iq:activetable");
        const auto rejoin = holdRequests("game:iq:joinactivetable");
        gameServer().disconnect();
        EXPECT_TRUE(world.runUntil([&] { return !rejoin->empty(); }, 20));
        // The messages that the test pushes from now on must go to the new login. The rejoin
        // request in the returned list also belongs to this connection.
        connection = &world.xmppServer().waitForLogin();
        return rejoin;
    }
    // The sender decides what the game learns. A reply from a table's address tells the game where
    // the seat is, while a reply from kServer confirms a seat without naming the table.
    void acceptSeatRequest(const practice::Element& request, const std::string& table) {
        connection->answer(request, query("yarvel:iq:jointable"), table);
        world.processUntilIdle();
    }
    void rejectRequest(const practice::Element& request, const std::string& topic) {
        connection->refuse(request, query(topic, tag("error", "Busy")));
        world.processUntilIdle();
    }
    void returnToLobby() {
        game().seatManager().leaveShownTableIfAny();
        game().navigation().goBackToGameSelection();
        world.processUntilIdle();
    }
    void pushInvitation(const std::string& table) {
        pushFromTable("yarvel:iq:invitation",
                      tag("table_id", table) + tag("sender", "a@quiz.test") + tag("msg", "Come"));
    }
    void acceptInvitation(const std::string& table) {
        pushInvitation(table);
        // Requires that the game has shown a banner for the invitation. The banner is copied
        // before it is answered, because the answer may change the list that back() points into.
        const Banner banner = screens().banners.back();
        banner.onAnswered(true);
    }
};

TEST_F(SeatManager, FindsTheTableWhenTheServerAssignsItButRejectsTheJoin) {
    for (const bool invited : {false, true}) {
        SCOPED_TRACE(invited ? "invitation" : "join");
        if (invited) pushTableInfo("public", "handle_answers");
        // Must follow the description of the public table, which makes the server name kTable.
        // From here on the server names kOtherTable, although it refuses the request itself.
        rejectButSeatPlayer(invited ? "yarvel:iq:invitereply" : "yarvel:iq:jointable");
        if (invited) {
            acceptInvitation(kOtherTable);
        } else {
            game().seatManager().joinPublicTable("party", "1");
        }
        world.processUntilIdle();
        // The refusal alone does not end the attempt. The game has asked the server, has been told
        // about kOtherTable, and now waits for this table to describe itself.
        EXPECT_TRUE(game().table().seatState().isReturningToTable());
        pushTableInfo("party", "wait_for_players", "", kOtherTable);
        EXPECT_TRUE(game().table().isCurrentTable(kOtherTable));
        EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
    }
}

TEST_F(SeatManager, KeepsASeatThatTheServerAssignsDespiteAnErrorAfterACancelledSearch) {
    acceptRequests("game:iq:activetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    returnToLobby();
    // This refusal belongs to the search that the player has cancelled. The server names no table
    // at this time, so the game has no seat to give up and the matter is closed.
    rejectRequest(join->at(0), "yarvel:iq:jointable");

    rejectButSeatPlayer("yarvel:iq:jointable");
    const auto leave = holdRequests("yarvel:iq:leavetable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    // The second search has not been cancelled. If the game still counted the seat as a result of
    // the first one, it would send a leave request here and lose the table that the player wants.
    EXPECT_TRUE(leave->empty());
    EXPECT_TRUE(game().table().seatState().hasSeatAt(kOtherTable));
}

// The tests below use the freedom that the protocol gives to the server. The reply to a request for a seat may arrive
// after the table's first messages. It may come from the game server instead of the table. The server may name a table
// as the active one only while its game is running.

TEST_F(SeatManager, ShowsATableThatSendsItsDescriptionBeforeTheReply) {
    // Each case is one way to ask for a seat, with the topic of its request and the sender of the
    // reply. The case with kServer is the hardest one: its reply does not name the table, so the
    // game has to connect it with the messages that came before.
    const std::string joinTopic = "yarvel:iq:jointable";
    const struct {
        const char* name;
        std::function<void()> requestSeat;
        std::string topic;
        const char* replySender;
    } cases[] = {
        {"play", [this] { game().seatManager().joinPublicTable("public", ""); }, joinTopic, kTable},
        {"reply from the server", [this] { game().seatManager().joinPublicTable("public", ""); }, joinTopic, kServer},
        {"tournament", [this] { game().tournaments().sendStartTournament("open"); }, joinTopic, kTable},
        {"party link",
         [this] {
             game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
         },
         joinTopic, kTable},
        {"invitation", [this] { acceptInvitation(kTable); }, "yarvel:iq:invitereply", kTable},
    };
    // The player starts in the lobby, at the result of another table, or at the result of the same
    // table. In the last situation the early messages come from a table that the game already
    // shows, so its address does not tell whether they belong to the old seat or to the new one.
    for (const std::string previousTable : {"", kOtherTable, kTable}) {
        for (const auto& [name, requestSeat, topic, replySender] : cases) {
            if (previousTable == kTable && name == std::string("invitation")) continue;  // not shown at that table
            SCOPED_TRACE(std::string(name) + ", previous table: " + previousTable);
            const auto requests = holdRequests(topic);
            acceptRequests("yarvel:iq:leavetable");
            if (!previousTable.empty()) pushTableInfo("public", "results", "", previousTable);
            requestSeat();
            ASSERT_TRUE(world.runUntil([&] { return !requests->empty(); }, 5));
            // Read after the request has been sent, because sending it may already have closed the
            // previous table. Until the reply arrives, the messages below must neither open a new
            // game nor replace this one.
            const YarvelGame* const previousGame = game().table().currentGame();
            pushTableInfo("public", "wait_for_players", tag("name", "old"));
            pushTableInfo("public");
            // Both descriptions above carry the amount 700. The check for 900 after the reply
            // shows that the game has kept the later messages too and has applied them after the
            // descriptions.
            pushFromTable("yarvel:iq:updatemoney", tag("money", "900"));
            pushFromTable("yarvel:iq:playeradd", tag("playerid", "ben@quiz.test") + tag("playername", "Ben"));
            pushFromTable("yarvel:iq:broadcast:gameinfo", tag("totalpot", "90"));
            EXPECT_EQ(game().table().currentGame(), previousGame);

            // The descriptions have made the server name kTable. This takes the name away, so that
            // the reply and the early messages are the only signs of the seat.
            acceptRequests("game:iq:activetable");
            connection->answer(requests->at(0), query(topic, tag("accept", "yes")), replySender);
            world.processUntilIdle();
            ASSERT_TRUE(game().table().isCurrentTable(kTable));
            EXPECT_TRUE(model().getPlayerInfoForId("ben@quiz.test"));
            EXPECT_TRUE(model().getGameInfo());
            EXPECT_EQ(game().wallet().getMoneyInInt(), 900);
            // Waits longer than the game waits for a silent table. If the game had opened the
            // table without ending the wait for it, the table would be closed during this time.
            world.run(kMaxWaitSeconds);
            EXPECT_TRUE(game().table().isCurrentTable(kTable));
            EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
            returnToLobby();
        }
    }
}

TEST_F(SeatManager, IgnoresAnEarlyDescriptionOfATableThatTheReplyDoesNotConfirm) {
    const auto join = holdRequests("yarvel:iq:jointable");
    const auto leave = holdRequests("yarvel:iq:leavetable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    // The game may have a seat at either table when this description arrives. The reply then comes
    // from kTable, so the description of kOtherTable must not be shown, and the screen stays empty
    // until kTable describes itself.
    pushTableInfo("public", "wait_for_players", "", kOtherTable);
    acceptSeatRequest(join->at(0), kTable);
    EXPECT_FALSE(game().table().currentGame());
    pushTableInfo("public");
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
    returnToLobby();
    // Completes the first leave request, so that it does not hold back the next search. Its entry
    // stays in the list, which is why the second leave request is found at index 1 below.
    connection->answer(leave->at(0), query("yarvel:iq:leavetable"), kTable);

    // The player cancels the request before the reply, and the server does not name the table.
    acceptRequests("game:iq:activetable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    // This message is the only one that tells the game the address of the table, since the reply
    // below comes from kServer.
    pushFromTable("yarvel:iq:tableinfo", tag("type", "public"));
    game().seatManager().leaveShownTableIfAny();
    acceptSeatRequest(join->at(1), kServer);
    EXPECT_FALSE(game().table().currentGame());
    // One leave request comes from the first half of the test and one from the cancelled search.
    // The second one must go to the sender of the early description, because neither the server
    // nor the reply has named the table.
    ASSERT_EQ(leave->size(), 2u);
    EXPECT_EQ(leave->at(1).attribute("to"), kTable);
}

TEST_F(SeatManager, WaitsLongEnoughForATableThatTheReplyDoesNotName) {
    const auto join = holdRequests("yarvel:iq:jointable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    acceptSeatRequest(join->at(0), kServer);
    // Stops one second before the limit. The notice must still be shown, and a description that
    // arrives this late must still open the table without an error.
    world.run(roles::SeatManager::kTableDescriptionWaitSeconds - 1);
    EXPECT_NE(messageText(), "");
    pushTableInfo("public");
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
    EXPECT_EQ(timedMessageText(), "");
}

TEST_F(SeatManager, KeepsTheSeatWhileTheNextGameGathersPlayers) {
    // A table that accepts the return keeps the player while it gathers others, even if the next
    // game is at another table in the end. The last case has no next table: the refused return has
    // to close the table, and the pass ends there.
    const struct {
        const char* name;
        bool isAccepted;
        const char* nextTable;
        float seconds;
    } cases[] = {{"same table", true, kTable, 25},
                 {"other table", true, kOtherTable, 5},
                 {"the table has removed the player", false, nullptr, 25}};
    for (const auto& [name, isAccepted, nextTable, seconds] : cases) {
        SCOPED_TRACE(name);
        const std::string rejoinTopic = "game:iq:joinactivetable";
        pushTableInfo("public", "results");
        acceptRequests("game:iq:activetable");
        if (isAccepted) {
            // Confirms the return and describes the table right afterwards, like a table that is
            // still waiting for players. The description has no list of players.
            world.xmppServer().on(rejoinTopic, [&](practice::ClientConnection& player,
                                                   const practice::Element& request) {
                player.answer(request, query(rejoinTopic));
                player.push(query("yarvel:iq:tableinfo", tag("type", "public") + tag("tablestate", "wait_for_players")),
                            kTable);
            });
        } else {
            rejectAllRequests(rejoinTopic);
        }
        game().navigation().goBackToGameSelectionAndPlayAgain();
        world.run(seconds);
        EXPECT_EQ(game().table().isCurrentTable(kTable), isAccepted);
        EXPECT_EQ(screens().dialogText(DialogSlot::TimedMessage), "");
        if (!nextTable) continue;
        pushFromTable("yarvel:iq:tableinfo", tag("type", "public") + tag("tablestate", "wait_for_players"), nextTable);
        // The description of the next table must have ended the wait. Otherwise the time limit
        // would run out here, and the table would be closed or an error would be shown.
        world.run(kMaxWaitSeconds);
        EXPECT_TRUE(game().table().isCurrentTable(nextTable));
        EXPECT_EQ(screens().dialogText(DialogSlot::TimedMessage), "");
    }
}

// The server has rejected the request, but has given the player the seat.
TEST_F(SeatManager, ReturnsToAnUnknownTableWhenItStartsTheGame) {
    rejectAllRequests("yarvel:iq:jointable");
    acceptRequests("game:iq:activetable");
    const auto rejoin = holdRequests("game:iq:joinactivetable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    // The server names no table, so the game has no address that it could ask. This changes with
    // the message below.
    EXPECT_EQ(rejoin->size(), 0u);
    // The sender has the resource "/game" after the table's address. The request to return must go
    // to the address without it.
    pushFromTable("yarvel:iq:broadcast:gameinfo", tag("totalpot", "90"), std::string(kTable) + "/game");
    ASSERT_EQ(rejoin->size(), 1u);
    EXPECT_EQ(rejoin->at(0).attribute("to"), kTable);
}

TEST_F(SeatManager, DelaysThePartyDialogOfALinkWhileAnUnknownTableMayHaveStartedAGame) {
    const auto check = holdRequests("game:iq:activetable");
    rejectAllRequests("game:iq:joinactivetable");
    pushFromTable("yarvel:iq:broadcast:gameinfo", tag("totalpot", "90"));
    // A game message from a table that the game does not know makes it ask the server where the
    // player sits. The question stays unanswered for now, so the dialog of the link has to wait.
    ASSERT_EQ(check->size(), 1u);
    game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    world.processUntilIdle();
    EXPECT_FALSE(screens().wasCalled("party.enter()"));
    // The server names no table, and the table that sent the message refuses the player. Both
    // facts together settle that there is no seat, so the dialog may open.
    connection->answer(check->at(0), query("game:iq:activetable"));
    world.processUntilIdle();
    EXPECT_TRUE(screens().wasCalled("party.enter()"));
}

// The table does not reply after a login, so the lobby opens.
TEST_F(SeatManager, ReturnsToASilentTableWhenItStartsTheGame) {
    // The beginning of a game can show itself in two ways: by the information about the pot or by
    // a fresh list of questions. Each of them alone has to be enough to make the game ask the
    // table again.
    const std::pair<const char*, std::string> firstMessages[] = {
        {"yarvel:iq:broadcast:gameinfo", tag("totalpot", "90")},
        {"yarvel:iq:questionlist", tag("fresh_list", "true") + tag("question_list", tag("question", "Who?"))}};
    for (const auto& [space, fields] : firstMessages) {
        SCOPED_TRACE(space);
        const auto rejoin = loginAgainWithUnnamedTable();
        ASSERT_TRUE(world.runUntil([this] { return !game().table().currentGame(); }, 6));
        pushFromTable(space, fields);
        // The first request was sent after the login and got no reply. The second one is the
        // reaction to the table's message.
        EXPECT_EQ(rejoin->size(), 2u);
    }
}

TEST_F(SeatManager, LeavesAWaitingTableAfterALoginThatNamesNoActiveTable) {
    pushTableInfo("party");
    const auto leave = holdRequests("yarvel:iq:leavetable");
    const auto rejoin = holdRequests("game:iq:joinactivetable");
    acceptRequests("game:iq:activetable");
    // The leave request is held, so the connection is lost before the game learns whether the
    // server has read it.
    returnToLobby();
    ASSERT_EQ(leave->size(), 1u);
    gameServer().disconnect();
    // The server names no table after the login, but it would do the same for a table that still
    // waits for players. So the game has to repeat the leave request, and it must not ask the
    // table to take the player back.
    EXPECT_TRUE(world.runUntil([&] { return leave->size() == 2; }, 20));
    EXPECT_EQ(rejoin->size(), 0u);
}

// If the table has rejected the player's return, the link to it is still saved.
TEST_F(SeatManager, LeavingAPartyAlsoRemovesASavedLinkToThisParty) {
    acceptRequests("yarvel:iq:leavetable");
    // The party that the player leaves has the password 1111. A saved link with this code would
    // lead back to it and has to go, while a link with 2222 belongs to a different party and has
    // to stay.
    for (const char* code : {"1111", "2222"}) {
        pushTableInfo("party", "ask_question", tag("table_invite_password", "1111"));
        settings().setText(keys::kPendingPartyCode, code);
        game().seatManager().leaveTable(kTable);
        EXPECT_EQ(settings().getText(keys::kPendingPartyCode), code == std::string("1111") ? "" : code);
    }
}

TEST_F(SeatManager, KeepsThePartyOfALinkEvenIfItConfirmsTheReturnLate) {
    pushTableInfo("party", "wait_for_players", tag("table_invite_password", "1111"));
    acceptRequests("game:iq:activetable", tag("table", kTable));
    const auto rejoin = holdRequests("game:iq:joinactivetable");
    const auto leave = holdRequests("yarvel:iq:leavetable");
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return !rejoin->empty(); }, 20));
    // The link leads to the party that the player is already returning to. The game must not treat
    // it as a wish for another table, because it would then give up this seat first.
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    world.run(kMaxWaitSeconds);
    EXPECT_TRUE(leave->empty());
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
}

// The server names only running games, so the game cannot know yet that the player still has a seat.
TEST_F(SeatManager, LeavesAQuitTableWhenItStartsTheGame) {
    const std::string joinTopic = "yarvel:iq:jointable";
    const std::string leaveTopic = "yarvel:iq:leavetable";
    const auto startGame = [this] {
        pushFromTable("yarvel:iq:tableinfo", tag("type", "public") + tag("tablestate", "ask_question"));
    };
    // Leaves the table in vain: the table refuses the request, and the server names no active
    // table. The answer for the active table is set after the description, which would otherwise
    // overwrite it.
    const auto quitTable = [&](const char* state) {
        rejectAllRequests(leaveTopic);
        pushTableInfo("public", state);
        acceptRequests("game:iq:activetable");
        game().seatManager().leaveShownTableIfAny();
    };
    // In each case, quit ends with the game unsure about a seat that the player no longer wants,
    // and startGame gives the sign that the seat still exists. The game must then leave the table
    // instead of showing it. In the last case the sign is not a message but the end of the
    // countdown on the result.
    const struct {
        const char* name;
        std::function<void()> quit;
        std::function<void()> startGame;
    } cases[] = {
        {"a tournament that the server has not named",
         [&] {
             const auto join = holdRequests(joinTopic);
             game().tournaments().sendStartTournament("open");
             world.processUntilIdle();
             acceptSeatRequest(join->at(0), kServer);
             returnToLobby();
         },
         startGame},
        {"the server has rejected the request, but has given the player the seat",
         [&] {
             const auto join = holdRequests(joinTopic);
             game().seatManager().joinPublicTable("public", "");
             world.processUntilIdle();
             returnToLobby();
             rejectRequest(join->at(0), joinTopic);
         },
         startGame},
        {"the table has rejected the leave requests",
         [&] {
             quitTable("wait_for_players");
             returnToLobby();
         },
         startGame},
        {"the server has rejected another request since then",
         [&] {
             quitTable("wait_for_players");
             returnToLobby();
             world.run(60);
             rejectAllRequests(joinTopic);
             game().seatManager().joinPublicTable("public", "");
         },
         startGame},
        {"the table has not told whether the player still has a seat",
         [&] {
             pushTableInfo("public", "handle_answers");
             pushFromTable("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
             acceptRequests("game:iq:activetable");
             const auto rejoin = holdRequests("game:iq:joinactivetable");
             rejectAllRequests("yarvel:iq:nextround");
             game().table().standUpNextGame(kTable, "online", "1");
             world.run(31);  // until the request to return has timed out
             ASSERT_EQ(rejoin->size(), 1u);
             returnToLobby();
         },
         startGame},
        {"the result is still shown",
         [&] {
             quitTable("handle_answers");
             pushFromTable("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
         },
         [this] { game().navigation().goBackToGameSelectionAndPlayAgain(); }},
    };
    for (const auto& [name, quit, startGame] : cases) {
        SCOPED_TRACE(name);
        acceptRequests("game:iq:activetable");
        quit();
        // Lets repeated requests and time limits run out, so that a leave request after this point
        // can only be the reaction to startGame.
        world.run(60);
        // Starts a new list after the long wait. Requests that were refused earlier are not in it,
        // so exactly one entry is expected.
        const auto leave = holdRequests(leaveTopic);
        startGame();
        world.processUntilIdle();
        EXPECT_EQ(leave->size(), 1u);
        for (const practice::Element& request : *leave) connection->answer(request, query(leaveTopic), kTable);
        world.processUntilIdle();
        EXPECT_EQ(game().table().currentGame(), nullptr);
        EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
        // Prepares the next case: leave requests succeed again, so that the table of this case
        // does not stay behind as an open seat.
        acceptRequests(leaveTopic);
        returnToLobby();
    }
}

// The table sends its description only when the tournament begins.
TEST_F(SeatManager, WaitsForATournamentWithoutATimeLimit) {
    constexpr char kNotice[] = "JOINING TOURNAMENT";
    const struct {
        const char* name;
        const char* replySender;
        std::function<void()> end;
        bool isAtTable;
    } cases[] = {
        {"the tournament begins", kTable, [this] { pushTableInfo("tournament", "ask_question"); }, true},
        {"an unnamed tournament begins", kServer, [this] { pushTableInfo("tournament", "ask_question"); }, true},
        {"the table closes", kTable, [this] { pushFromTable("yarvel:iq:tableupdate", "<kill>Closed</kill>"); }, false},
        {"the player presses the back key", kTable, [this] { returnToLobby(); }, false},
    };
    for (const auto& [name, replySender, end, isAtTable] : cases) {
        SCOPED_TRACE(name);
        const auto join = holdRequests("yarvel:iq:jointable");
        const auto leave = holdRequests("yarvel:iq:leavetable");
        acceptRequests("game:iq:activetable");
        acceptRequests("game:iq:joinactivetable");
        game().tournaments().sendStartTournament("open");
        world.processUntilIdle();
        acceptSeatRequest(join->at(0), replySender);
        // Repeats the long wait and the loss of the connection, because the game must keep on
        // waiting after more than one login.
        for (int login = 0; login < 2; ++login) {
            world.run(60);
            ASSERT_EQ(messageText(), kNotice);
            // The game requests its configuration after a login, so a higher count shows that the
            // new login has got that far. The count is read before the disconnect, as in the first
            // pass it already includes earlier logins.
            const std::size_t logins = requestCount("getgameconfig");
            gameServer().disconnect();
            ASSERT_TRUE(world.runUntil([&] { return requestCount("getgameconfig") > logins; }, 20));
            connection = &world.xmppServer().waitForLogin();
        }
        world.run(60);
        EXPECT_EQ(messageText(), kNotice);
        // The game has been connected three times by now and has still sent a single request for a
        // seat. It neither asks for the tournament again after a login nor gives the seat up.
        EXPECT_EQ(join->size(), 1u);
        EXPECT_EQ(leave->size(), 0u);
        end();
        world.run(5);
        EXPECT_EQ(messageText(), "");
        EXPECT_EQ(game().table().isCurrentTable(kTable), isAtTable);
        // The comparison gives 1 for the back key and 0 for the other cases. When the tournament
        // begins, the seat is wanted, and when the table closes, there is no seat left to give up.
        EXPECT_EQ(leave->size(), name == std::string("the player presses the back key"));
        acceptRequests("yarvel:iq:leavetable");
        returnToLobby();
        world.run(1);
    }
}

// The tournament has closed, or has begun without the player. The server may still name its table.
TEST_F(SeatManager, ReportsATournamentThatRejectsThePlayersReturn) {
    for (const char* activeTable : {"", kTable}) {
        SCOPED_TRACE(activeTable);
        const auto join = holdRequests("yarvel:iq:jointable");
        acceptRequests("game:iq:activetable", tag("table", activeTable));
        rejectAllRequests("game:iq:joinactivetable");
        game().tournaments().sendStartTournament("open");
        // The request may have to wait for work that the previous pass has left behind, so the
        // test runs the world for up to five seconds instead of expecting the request at once.
        ASSERT_TRUE(world.runUntil([&] { return !join->empty(); }, 5));
        acceptSeatRequest(join->at(0), kTable);
        gameServer().disconnect();
        EXPECT_TRUE(world.runUntil([&] { return timedMessageText() == "Error Joining Active Game"; }, 20));
        EXPECT_EQ(messageText(), "");
        EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
        connection = &world.xmppServer().waitForLogin();
        world.run(5);  // until the text has disappeared
    }
}

// The game server has replied to the request instead of the table, so the game does not know the table.
TEST_F(SeatManager, StopsWaitingWhenAnUnnamedTableCloses) {
    for (const char* type : {"tournament", "party"}) {
        SCOPED_TRACE(type);
        const auto join = holdRequests("yarvel:iq:jointable");
        pushTableInfo("public", "wait_for_players", "", kOtherTable);
        acceptRequests("game:iq:activetable");
        game().seatManager().joinPublicTable(type, "1111");
        world.processUntilIdle();
        acceptSeatRequest(join->at(0), kServer);
        // The game does not know the address of its new table, but it does know that kOtherTable
        // is the previous one. So this message must not end the wait.
        pushFromTable("yarvel:iq:tableupdate", "<kill>Game over</kill>", kOtherTable);  // from the previous table
        EXPECT_NE(messageText(), "");
        // kTable is an address that the game has not seen before. It has to conclude that this is
        // the table it waits for, show the closing text, and remove the notice.
        pushFromTable("yarvel:iq:tableupdate", "<kill>Cancelled</kill>");
        EXPECT_EQ(timedMessageText(), "Cancelled");
        EXPECT_EQ(messageText(), "");
        world.run(5);  // until the text has disappeared
    }
}

TEST_F(SeatManager, AsksTheServerAboutTheSeatWhenAJoinedTableSendsNothing) {
    // A reference to the live state, so that the conditions below see the changes that the game
    // makes while the world runs.
    const roles::SeatState& seat = game().table().seatState();
    // The reply names the table, but no description follows. After its time limit, the game asks
    // the server, which confirms kTable, and then asks the table to take the player back.
    world.xmppServer().on("yarvel:iq:jointable",
                          [](practice::ClientConnection& player, const practice::Element& request) {
                              player.answer(request, query("yarvel:iq:jointable"), kTable);
                          });
    acceptRequests("game:iq:activetable", tag("table", kTable));
    acceptRequests("game:iq:joinactivetable");
    game().seatManager().joinPublicTable("public", "");
    EXPECT_TRUE(world.runUntil([&] { return !connection->receivedStanzas("game:iq:joinactivetable").empty(); }, 20));
    EXPECT_EQ(seat.tableId, kTable);
    // The server withdraws the table while the game still waits for a description. The next
    // question about the seat must end the wait and open the game selection.
    acceptRequests("game:iq:activetable", tag("table", ""));
    EXPECT_TRUE(world.runUntil([&] { return !seat.isJoiningOrReturningToTable(); }, 20));
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(SeatManager, RejoinsTheTableOfAnAcceptedInvitationIfItSendsNothing) {
    pushTableInfo("public");
    acceptRequests("yarvel:iq:invitereply");
    // Replaces the answer that the description of the public table has set. The server now names
    // the table of the invitation.
    acceptRequests("game:iq:activetable", tag("table", kOtherTable));
    acceptRequests("game:iq:joinactivetable");
    acceptInvitation(kOtherTable);
    world.run(kMaxWaitSeconds);
    // The table is still silent, but the server has named it. So the game goes on waiting, and it
    // sends no more than one request to return within this time.
    EXPECT_TRUE(game().table().seatState().isJoiningOrReturningToTable());
    EXPECT_THAT(connection->receivedStanzas("game:iq:joinactivetable"), testing::SizeIs(1));
}

TEST_F(SeatManager, StopsWaitingForTheNextGameWhenTheSeatIsLost) {
    pushTableInfo("public", "results");
    acceptRequests("yarvel:iq:nextround");
    game().table().standUpNextGame(kTable, "online", "1");
    game().navigation().goBackToGameSelectionAndPlayAgain();
    // In the first half, the server still names the table, so the game may wait beyond its time
    // limit. The second half takes the name away, and the same wait has to end in the game
    // selection.
    acceptRequests("game:iq:activetable", tag("table", kTable));
    world.run(kMaxWaitSeconds);
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
    game().navigation().goBackToGameSelectionAndPlayAgain();
    acceptRequests("game:iq:activetable", tag("table", ""));
    pushFromTable("yarvel:iq:invitation",
                  tag("table_id", kOtherTable) + "<destroy/>");  // This invitation is for another table.
    world.run(kMaxWaitSeconds);
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

// When the connection is cut, the server has read none of the requests, or it has given the player a seat at another
// table.
TEST_F(SeatManager, ReconnectDoesNotReturnThePlayerToATableTheyHaveLeft) {
    const std::pair<const char*, std::function<void()>> nextRequests[] = {
        {"nothing", [] {}},
        {"play", [this] { game().seatManager().joinPublicTable("public", ""); }},
        {"an invitation", [this] { acceptInvitation(kOtherTable); }},
        {"a tournament",
         [this] {
             game().deepLinks().onDataFromDeepIntegrationReceived({{"tournament", "start:1"}});
         }},
    };
    for (const auto& [name, ask] : nextRequests) {
        for (const char* table : {kTable, kOtherTable}) {
            SCOPED_TRACE(std::string(name) + ", seat at " + table);
            // Nobody answers these requests, so the game does not know at the disconnect which of
            // them the server has read.
            for (const char* topic : {"yarvel:iq:leavetable", "yarvel:iq:jointable", "yarvel:iq:invitereply"})
                holdRequests(topic);
            pushTableInfo("public", "handle_answers");
            returnToLobby();
            ask();
            world.processUntilIdle();
            // New lists, because the old handlers have already received requests. From here on the
            // lists show what the game does after the login: it leaves the named table or returns
            // to it.
            const auto leave = holdRequests("yarvel:iq:leavetable");
            const auto enter = holdRequests("game:iq:joinactivetable");
            acceptRequests("game:iq:activetable", tag("table", table));
            gameServer().disconnect();
            ASSERT_TRUE(world.runUntil([&] { return !leave->empty() || !enter->empty(); }, 20));
            // A seat at kTable is not wanted in any case, since the player has left it. A seat at
            // kOtherTable is wanted if the player has asked for something afterwards: "play"
            // expects one return and no leave request, "nothing" expects the opposite. The names
            // can be compared as pointers, because both come from the same array.
            const bool mayBeWanted = table == kOtherTable && name != nextRequests[0].first;
            EXPECT_EQ(enter->size(), mayBeWanted);
            EXPECT_EQ(leave->size(), !mayBeWanted);
            // Waits for the login to finish and then restarts without an active table, so that the
            // next pass does not inherit a seat or an open request. SetUp fetches the new
            // connection.
            world.xmppServer().waitForLogin();
            acceptRequests("game:iq:activetable");
            world.restart();
            SetUp();
        }
    }
}

// When the connection is cut, the server has read only one of the two requests.
TEST_F(SeatManager, ReconnectKeepsTheSeatOfAnInvitationButNotOfACancelledSearch) {
    for (const bool isInvited : {false, true}) {
        holdRequests("yarvel:iq:jointable");
        holdRequests("yarvel:iq:invitereply");
        // This search is cancelled before its reply, and the invitation is accepted afterwards. So
        // the game has two open requests with different meanings when the connection is lost.
        game().seatManager().joinPublicTable("tournament", "1");
        world.processUntilIdle();
        game().seatManager().leaveShownTableIfAny();
        acceptInvitation(kOtherTable);
        const auto leave = holdRequests("yarvel:iq:leavetable");
        const auto enter = holdRequests("game:iq:joinactivetable");
        // The server has read either the invitation or the search. The invitation names its table,
        // so the game can recognize kOtherTable as wanted. Any other table must come from the
        // cancelled search and is left.
        acceptRequests("game:iq:activetable", tag("table", isInvited ? kOtherTable : kTable));
        gameServer().disconnect();
        ASSERT_TRUE(world.runUntil([&] { return !leave->empty() || !enter->empty(); }, 20));
        EXPECT_EQ(enter->size(), isInvited);
        world.xmppServer().waitForLogin();
        acceptRequests("game:iq:activetable");
        world.restart();
        SetUp();
    }
}

// The player cancels a search before the server's reply arrives, and asks for another game. Then the connection is
// lost. The seat that the server has for them belongs to the last request that was sent.
TEST_F(SeatManager, ReconnectLeavesATableThatWasAssignedByACancelledSearch) {
    // The deciding question is which request the seat belongs to. If the tournament request was
    // not sent, the seat comes from the public search and is not wanted. If it was sent, the seat
    // is the tournament's. In the third case the player has asked for a public table again, so the
    // seat of the first search fits.
    const struct {
        const char* next;
        bool isNextSent;  // since the server has refused the search
        bool isSeatWanted;
    } cases[] = {{"tournament", false, false}, {"tournament", true, true}, {"public", false, true}};
    for (const bool hasQuitTable : {false, true}) {
        for (const auto& [next, isNextSent, isSeatWanted] : cases) {
            SCOPED_TRACE(std::string(next) + (isNextSent ? ", sent" : "") + (hasQuitTable ? ", after a table" : ""));
            const auto join = holdRequests("yarvel:iq:jointable");
            const auto leave = holdRequests("yarvel:iq:leavetable");
            const auto enter = holdRequests("game:iq:joinactivetable");
            if (hasQuitTable) {
                pushTableInfo("party");
                returnToLobby();
            }
            game().seatManager().joinPublicTable("public", "");
            // The search waits for the end of the leave request. The refusal lets it go out, and
            // it also leaves the game with a table that it still has to give up.
            if (hasQuitTable) rejectRequest(leave->at(0), "yarvel:iq:leavetable");
            world.processUntilIdle();
            game().seatManager().leaveShownTableIfAny();
            game().seatManager().joinPublicTable(next, "");
            // The second request is held back as long as the first search has no reply. Only the
            // refusal in the next step lets it go out, which raises the count to two.
            ASSERT_EQ(join->size(), 1u);
            if (isNextSent) rejectRequest(join->at(0), "yarvel:iq:jointable");
            ASSERT_EQ(join->size(), isNextSent ? 2u : 1u);

            // Clears the list but keeps the handler, so that the checks below count what is sent
            // after the connection is lost.
            leave->clear();
            acceptRequests("game:iq:activetable", tag("table", kOtherTable));
            gameServer().disconnect();
            ASSERT_TRUE(world.runUntil([&] { return !leave->empty() || !enter->empty(); }, 20));
            EXPECT_EQ(enter->size(), isSeatWanted);
            EXPECT_EQ(leave->size(), !isSeatWanted);
            world.xmppServer().waitForLogin();
            acceptRequests("game:iq:activetable");
            world.restart();
            SetUp();
        }
    }
}

TEST_F(SeatManager, ShowsAnInvitationAgainWhenThePlayersReplyIsLost) {
    const auto replies = holdRequests("yarvel:iq:invitereply");
    for (const bool hasTable : {false, true}) {
        SCOPED_TRACE(hasTable ? "at a table" : "in the lobby");
        if (hasTable) pushTableInfo("party");
        acceptInvitation(kOtherTable);
        world.processUntilIdle();
        // Removes the banner that has just been answered. A banner found after the login is then a
        // new one.
        screens().banners.clear();
        gameServer().disconnect();
        EXPECT_TRUE(world.runUntil([this] { return !bannerTexts().empty(); }, 20));
        EXPECT_THAT(bannerTexts(), testing::Contains("Come"));
        connection = &world.xmppServer().waitForLogin();
    }
    world.run(5);
    // One reply per pass. After the login the game must show the invitation again and leave the
    // answer to the player, and it must not repeat the lost reply by itself.
    EXPECT_EQ(replies->size(), 2u);
}

TEST_F(SeatManager, SendsNoLeaveRequestWhenTheServerAssignedNoTable) {
    acceptRequests("game:iq:activetable");
    world.xmppServer().on("yarvel:iq:jointable", [](practice::ClientConnection&, const practice::Element&) {});
    game().seatManager().joinPublicTable("public", "");
    // The player cancels while the request has no reply, so there is no table that a leave request
    // could be sent to.
    game().seatManager().leaveShownTableIfAny();
    const std::size_t logins = requestCount("getgameconfig");
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return requestCount("getgameconfig") > logins; }, 20));
    // Gives the game time after the login to ask for its seat. The server names no table, so the
    // cancelled search has left nothing to give up.
    world.run(5);
    EXPECT_EQ(requestCount("leavetable"), 0u);
}

TEST_F(SeatManager, DoesNotWaitForTheLeaveReplyOfAClosedTable) {
    const auto leave = holdRequests("yarvel:iq:leavetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    pushTableInfo("party");
    returnToLobby();
    ASSERT_EQ(leave->size(), 1u);
    // The leave request stays without a reply in this test. The closing message has to take its
    // place, because the next search would otherwise be held back.
    pushFromTable("yarvel:iq:tableupdate", "<kill/>");
    game().seatManager().joinPublicTable("public", "");
    world.run(1);
    EXPECT_EQ(join->size(), 1u);
}

TEST_F(SeatManager, CanRejoinAPartyAfterTheServerRejectedTheLeaveRequest) {
    rejectAllRequests("yarvel:iq:leavetable");  // Rejects the request, although the server has executed it.
    pushTableInfo("party");
    acceptRequests("game:iq:activetable");
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    world.xmppServer().on("yarvel:iq:jointable",
                          [](practice::ClientConnection& player, const practice::Element& request) {
                              player.answer(request, query("yarvel:iq:jointable"), kTable);
                          });
    game().seatManager().joinPublicTable("party", "1");
    world.processUntilIdle();
    // The refused leave request makes the game look for signs of a seat that it still has to give
    // up. After the new request, a description of the same table is no such sign any more and has
    // to open the table.
    pushTableInfo("party");
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
}

TEST_F(SeatManager, ReturnsToTheGameSelectionWhenTheServerRemovesThePlayer) {
    pushTableInfo("public");
    // Must follow the description, which makes the server name the table. The player has to end up
    // in the lobby because the server knows of no other seat.
    acceptRequests("game:iq:activetable");
    pushFromTable("yarvel:iq:updateseat", tag("leave", game().me().myBareJid()));
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(SeatManager, LeavingTheShownTableDoesNotCancelTheReturnToAnotherTable) {
    pushTableInfo("party");
    acceptRequests("game:iq:joinactivetable");
    acceptRequests("yarvel:iq:leavetable");
    game().seatManager().joinActiveTable(kOtherTable);
    // The game is already on its way to kOtherTable when it is told to leave the shown table. This
    // must not end the new attempt, and the test expects no leave request at all.
    game().seatManager().leaveTable(kTable);
    world.processUntilIdle();
    EXPECT_THAT(connection->receivedStanzas("yarvel:iq:leavetable"), testing::IsEmpty());
    EXPECT_TRUE(game().table().seatState().hasSeatAt(kOtherTable));
}

// In this test, the server removes all players from a table when its game is over.
TEST_F(SeatManager, KeepsTheGameResultOpenAfterThePlayerHasLostTheSeat) {
    // The player can ask for the next round or for a new search while the result is shown. Both
    // requests are refused, and the server names no table any more.
    const std::pair<const char*, std::function<void()>> requests[] = {
        {"yarvel:iq:nextround", [this] { game().table().standUpNextGame(kTable, "offline", "1"); }},
        {"yarvel:iq:jointable", [this] { game().seatManager().joinPublicTable("public", ""); }},
    };
    for (const auto& [topic, ask] : requests) {
        SCOPED_TRACE(topic);
        rejectAllRequests(topic);
        pushTableInfo("public", "handle_answers");
        pushFromTable("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
        acceptRequests("game:iq:activetable");
        ask();
        world.processUntilIdle();
        // Without a seat the game would normally close the table, but then the player could not
        // read the result. So the model of the table has to stay.
        EXPECT_TRUE(game().table().isCurrentTable(kTable));
    }
}

TEST_F(SeatManager, NewAccountReturnsToATableThatThePreviousAccountLeft) {
    acceptRequests("game:iq:activetable", tag("table", kTable));
    // The refusal keeps the table in the game's memory as one that has to be left. That wish
    // belongs to the account that was active at the time.
    rejectAllRequests("yarvel:iq:leavetable");
    pushTableInfo("public");
    game().seatManager().leaveShownTableIfAny();
    world.processUntilIdle();
    g_mainApp->account().SelectGoogleAccount("4711", "token");
    gameServer().disconnect();
    // The server names the same table for the new account. The game has to return to it and must
    // not apply the earlier wish to leave.
    ASSERT_TRUE(world.runUntil([this] { return game().table().seatState().tableId == kTable; }, 20));
}

TEST_F(SeatManager, PartyLinkRejoinsAPartyWhoseSeatWasLostWithTheConnection) {
    pushTableInfo("party", "wait_for_players", tag("table_invite_password", "1111"));
    const auto check = holdRequests("game:iq:activetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([&] { return !check->empty(); }, 20));
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    // The question about the seat was sent in the new login, so the answer has to go through that
    // connection and not through the member, which still points to the old one. The answer names
    // no table, so the party can be reached only by a new join with the code of the link.
    world.xmppServer().waitForLogin().answer(check->at(0), query("game:iq:activetable"));
    EXPECT_TRUE(world.runUntil([&] { return !join->empty(); }, 5));
}

// The new seat replaces the one that the player is leaving.
TEST_F(SeatManager, FollowsALinkAfterALoginWithoutWaitingForThePreviousTable) {
    const auto leave = holdRequests("yarvel:iq:leavetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    pushTableInfo("tournament");
    acceptRequests("game:iq:activetable");
    game().deepLinks().onDataFromDeepIntegrationReceived({{"join_table", "1"}});
    // The link leads to another table, so the game first leaves the tournament. The request stays
    // unanswered until the connection is lost.
    ASSERT_TRUE(world.runUntil([&] { return !leave->empty(); }, 5));
    gameServer().disconnect();
    EXPECT_TRUE(world.runUntil([&] { return !join->empty(); }, 20));
    // After the login the game joins the new table directly. A second leave request would mean
    // that it still deals with the old seat first.
    EXPECT_EQ(leave->size(), 1u);
}

TEST_F(SeatManager, PartyLinkOverridesAnInvitationThatWasJustAccepted) {
    const auto join = holdRequests("yarvel:iq:jointable");
    const auto reply = holdRequests("yarvel:iq:invitereply");
    pushTableInfo("party", "wait_for_players", tag("table_invite_password", "1111"));
    acceptInvitation(kOtherTable);
    // The link leads to the party that is still shown, but the player has just accepted an
    // invitation elsewhere. The later wish counts, so the game must not take the link as
    // fulfilled.
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    world.processUntilIdle();
    // The confirmation of the invitation arrives after the link. It must not replace the link's
    // target, so a join request for the party still has to follow.
    connection->answer(reply->at(0), query("yarvel:iq:invitereply", tag("accept", "yes")));
    EXPECT_TRUE(world.runUntil([&] { return !join->empty(); }, 5));
}

TEST_F(SeatManager, FollowsAPartyLinkEvenIfThePreviouslyRequestedTableOpensFirst) {
    const auto join = holdRequests("yarvel:iq:jointable");
    acceptRequests("yarvel:iq:leavetable");
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    acceptSeatRequest(join->at(0), kTable);
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    // The first table opens although the player has followed a link in the meantime. The link has
    // to stay pending through this, and the second join request shows that it does.
    simulatePush(YarvelTableInfoStruct{.tableJid = kTable, .type = "public"});
    EXPECT_TRUE(world.runUntil([&] { return join->size() == 2; }, 5));
}

TEST_F(SeatManager, FollowsAPartyLinkWithoutReturningToAnUnnamedTableFirst) {
    const auto join = holdRequests("yarvel:iq:jointable");
    // The server would name kTable if asked, so a return to it is possible. The game has to follow
    // the link all the same, as the player's latest wish.
    acceptRequests("game:iq:activetable", tag("table", kTable));
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    acceptSeatRequest(join->at(0), kServer);
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([&] { return join->size() == 2; }, 5));
}

TEST_F(SeatManager, RepeatsARejectedLeaveRequestEvenIfTheNextJoinIsRejectedToo) {
    const auto leave = holdRequests("yarvel:iq:leavetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    acceptRequests("game:iq:joinactivetable");
    pushTableInfo("party");
    returnToLobby();
    game().seatManager().joinPublicTable("public", "");
    rejectRequest(leave->at(0), "yarvel:iq:leavetable");
    rejectRequest(join->at(0), "yarvel:iq:jointable");
    // Both requests have been refused, so the player may still sit at the party. The game repeats
    // the leave request and does not return to the table, even though its new search has failed.
    ASSERT_TRUE(world.runUntil([&] { return leave->size() == 2; }, 5));
    connection->answer(leave->at(1), query("yarvel:iq:leavetable"), kTable);

    // The player returns to the lobby before the first reply.
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    returnToLobby();
    game().seatManager().joinPublicTable("party", "1111");
    // The second search was cancelled, but its reply now confirms a seat at kTable. The request
    // for the party is sent after that and is refused in the next step, so the unwanted seat at
    // kTable remains.
    acceptSeatRequest(join->at(1), kTable);
    rejectRequest(join->at(2), "yarvel:iq:jointable");
    // The third leave request is for the seat of the cancelled search. The first two belonged to
    // the party from the beginning of the test.
    EXPECT_TRUE(world.runUntil([&] { return leave->size() == 3; }, 5));
    EXPECT_THAT(connection->receivedStanzas("game:iq:joinactivetable"), testing::IsEmpty());
}

TEST_F(SeatManager, ContinuesJoiningATableWhenThePreviousTableCloses) {
    const auto leave = holdRequests("yarvel:iq:leavetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    pushTableInfo("party");
    returnToLobby();
    game().seatManager().joinPublicTable("public", "");
    // This closing message comes from the table that the player is leaving. It must not cancel the
    // search that waits behind the leave request, and the reply to that request, which follows
    // late, must not send the search twice.
    pushFromTable("yarvel:iq:tableupdate", "<kill/>");
    connection->answer(leave->at(0), query("yarvel:iq:leavetable"), kTable);
    world.processUntilIdle();
    ASSERT_EQ(join->size(), 1u);
    acceptSeatRequest(join->at(0), kOtherTable);
    pushTableInfo("party", "wait_for_players", "", kOtherTable);

    const auto reply = holdRequests("yarvel:iq:invitereply");
    // The second half goes the other way: the player sits at kOtherTable and is invited to kTable,
    // the table that has closed before. Its earlier end must not stop the game from opening it
    // again.
    acceptInvitation(kTable);
    world.processUntilIdle();
    // The end of an invitation to the previous table arrives before the reply. It has nothing to
    // do with kTable, so the game has to go on waiting for kTable.
    pushFromTable("yarvel:iq:invitation", tag("table_id", kOtherTable) + "<destroy/>");
    connection->answer(reply->at(0), query("yarvel:iq:invitereply", tag("accept", "yes")));
    world.processUntilIdle();
    pushTableInfo("party");
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
    // The only leave request is the one from the first half. The move from kOtherTable to kTable
    // sends none.
    EXPECT_EQ(leave->size(), 1u);
}

// The game keeps its model of the table, because the result is still shown.
TEST_F(SeatManager, CanReturnToAPartyWhoseResultIsStillShown) {
    acceptRequests("yarvel:iq:leavetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    pushTableInfo("party", "handle_answers", tag("table_invite_password", "1111"));
    game().seatManager().leaveShownTableIfAny();
    world.processUntilIdle();
    pushFromTable("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
    // The seat has been given up, yet the table still counts as the current one because of the
    // result. The steps below must not conclude from this that the player still sits there.
    ASSERT_TRUE(game().table().isCurrentTable(kTable));
    // An invitation to a table where the player has a seat would be pointless, but this seat is
    // gone, so the banner has to appear.
    pushInvitation(kTable);
    EXPECT_THAT(bannerTexts(), testing::Contains("Come"));
    game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    world.processUntilIdle();
    EXPECT_TRUE(screens().wasCalled("party.enter()"));
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([&] { return join->size() == 1; }, 5));
}

// The game does not know the ID of the table yet. A change of the network during the sign-in logs in the same account
// again.
TEST_F(SeatManager, LeavesTheRequestedTableAfterAGoogleLogin) {
    const auto leave = holdRequests("yarvel:iq:leavetable");
    const auto join = holdRequests("yarvel:iq:jointable");
    acceptRequests("game:iq:activetable", tag("table", kTable));
    acceptRequests("game:iq:joinactivetable");
    game().seatManager().joinPublicTable("party", "1111");
    world.processUntilIdle();
    // The request has reached the server but has no reply, so the answer for the active table is
    // the game's first chance to learn the table's ID.
    ASSERT_EQ(join->size(), 1u);
    game().signIn().doGoogleLogin();
    // The network change has to fall into the gap between the logout and the new login. Without
    // this wait it could come too early.
    ASSERT_TRUE(world.waitUntil([] { return g_mainApp->GetJabber().IsLoggedOut(); }));
    game().navigation().OnNetworkConnectivityChanged(true);
    // The seat was requested before the sign-in and is not wanted any more, even if the
    // interrupted sign-in logs in the same account again. So the game has to leave the named
    // table.
    EXPECT_TRUE(world.runUntil([&] { return !leave->empty(); }, 20));
}

TEST_F(SeatManager, OpensTheLobbyWhenAnUnnamedTableDoesNotTakeThePlayerBack) {
    for (const bool isReturnConfirmed : {false, true}) {
        SCOPED_TRACE(isReturnConfirmed ? "no description" : "no reply");
        const auto rejoin = loginAgainWithUnnamedTable();
        if (isReturnConfirmed) connection->answer(rejoin->at(0), query("game:iq:joinactivetable"), kTable);
        // A table that has confirmed the return gets more time to send its description, up to 12
        // seconds here. Without any reply, the lobby has to open within 6 seconds.
        EXPECT_TRUE(world.runUntil([this] { return !game().table().currentGame(); }, isReturnConfirmed ? 12 : 6));
        EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
        // The game must not start another attempt by itself after the lobby has opened. The single
        // request in the list is the one from the login.
        world.run(20);
        EXPECT_EQ(rejoin->size(), 1u);
    }
}

// The table does not describe itself again before the next game.
TEST_F(SeatManager, StopsWaitingForADescriptionWhenTheNextGameBegins) {
    acceptRequests("game:iq:joinactivetable");
    const auto startNextGame = [this] { pushFromTable("yarvel:iq:broadcast:gameinfo", tag("totalpot", "90")); };
    const auto startBidding = [this] {
        pushFromTable("yarvel:iq:broadcast:bidcategory", "<category><name>Art</name></category>");
    };
    for (const bool isGameFirst : {false, true}) {
        SCOPED_TRACE(isGameFirst ? "the game begins before the countdown ends" : "the game begins late");
        pushTableInfo("public", "results");
        if (isGameFirst) startNextGame();
        game().navigation().goBackToGameSelectionAndPlayAgain();
        if (!isGameFirst) {
            // One second after the limit, the notice must still be there: the seat is confirmed,
            // and the table may still be gathering players. Only then does the game begin in this
            // pass.
            world.run(roles::SeatManager::kTableDescriptionWaitSeconds + 1);
            ASSERT_EQ(messageText(), "Fetching game information.");
            startNextGame();
        }
        startBidding();
        // Checks the text second by second, so that a notice that appears for a short time is
        // found too. The output names the second in which it happened.
        for (int seconds = 0; seconds < 25; ++seconds) {
            EXPECT_EQ(messageText(), "") << "after " << seconds << " s";
            world.run(1);
        }
        EXPECT_TRUE(game().table().isCurrentTable(kTable));
        returnToLobby();
    }
    // The number covers both passes. Once a game has begun, the missing description is no reason
    // to ask the table again.
    EXPECT_THAT(connection->receivedStanzas("game:iq:joinactivetable"), testing::SizeIs(1));
}

// Other players may have joined the table while the player was offline.
TEST_F(SeatManager, RequestsAMissingDescriptionAgainWithoutANoticeWhenTheGameBegins) {
    const auto rejoin = loginAgainWithUnnamedTable();
    EXPECT_NE(messageText(), "");
    // The first message makes the game request the description again, which raises the count from
    // one to two. The repeated messages must leave it at two, because that request is still open,
    // and they must not bring the notice back.
    for (int repetition = 0; repetition < 3; ++repetition) {
        pushFromTable("yarvel:iq:broadcast:gameinfo", tag("totalpot", "90"));
        EXPECT_EQ(messageText(), "");
        EXPECT_EQ(rejoin->size(), 2u);
    }
}

// The server moves the player to another table for the next game, and its messages overtake each other.
TEST_F(SeatManager, IgnoresLateMessagesOfThePreviousTable) {
    pushTableInfo("public", "results");
    acceptRequests("game:iq:activetable");
    acceptRequests("game:iq:joinactivetable");
    game().navigation().goBackToGameSelectionAndPlayAgain();
    const std::string description = tag("type", "public") + tag("tablestate", "wait_for_players");
    // The description of the new table arrives first, and a late one from the previous table
    // follows. The game must stay at kOtherTable.
    for (const char* table : {kOtherTable, kTable}) pushFromTable("yarvel:iq:tableinfo", description, table);
    const auto countSeatChecks = [this] { return connection->receivedStanzas("game:iq:activetable").size(); };
    // A game message from an unknown table makes the game ask the server about the seat. The
    // previous table is known, so its late list of questions must not raise this count.
    const std::size_t seatChecks = countSeatChecks();
    pushFromTable("yarvel:iq:questionlist", tag("fresh_list", "true") + tag("question_list", tag("question", "Who?")));
    EXPECT_EQ(countSeatChecks(), seatChecks);
    EXPECT_TRUE(game().table().isCurrentTable(kOtherTable));
}

// The server moves the player to another table after a game, and later back to the first one.
TEST_F(SeatManager, ReturnsToThePreviousTableForTheNextGame) {
    const std::string description = tag("type", "public") + tag("tablestate", "wait_for_players");
    const auto startGame = [this](const char* table) {
        pushFromTable("yarvel:iq:broadcast:gameinfo", tag("totalpot", "90"), table);
    };
    const auto rejoin = holdRequests("game:iq:joinactivetable");
    // After a game at the other table, a description from kTable is a real move back and opens it
    // at once, without a request. If no game was played there, it may be a late message and is
    // ignored until kTable starts a game, which leads to one request. The list of requests lasts
    // for both passes, so the pass that expects zero has to come first.
    for (const bool hasPlayedAtOtherTable : {true, false}) {
        SCOPED_TRACE(hasPlayedAtOtherTable ? "after a game at the other table" : "without a game at the other table");
        pushTableInfo("public", "results");
        game().navigation().goBackToGameSelectionAndPlayAgain();
        pushFromTable("yarvel:iq:tableinfo", description, kOtherTable);
        if (hasPlayedAtOtherTable) startGame(kOtherTable);
        pushFromTable("yarvel:iq:tableinfo", description);
        EXPECT_EQ(game().table().isCurrentTable(kTable), hasPlayedAtOtherTable);
        startGame(kTable);
        EXPECT_EQ(rejoin->size(), hasPlayedAtOtherTable ? 0u : 1u);
    }
}

TEST_F(SeatManager, ShowsTheClosingTextOfATableThatThePlayerHasQuit) {
    constexpr char kText[] = "The tournament was cancelled";
    acceptRequests("yarvel:iq:leavetable");
    pushTableInfo("tournament", "handle_answers");
    acceptRequests("game:iq:activetable");
    game().seatManager().leaveShownTableIfAny();
    world.processUntilIdle();
    // The results keep the table open although the player has left it. Returning to the lobby then
    // closes it, and the closing text below comes from a table that is no longer shown.
    pushFromTable("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
    returnToLobby();
    world.run(2);  // until the lobby is open
    pushFromTable("yarvel:iq:tableupdate", tag("kill", kText));
    EXPECT_EQ(timedMessageText(), kText);
}

TEST_F(SeatManager, RestoresTheEnergyWhenTheServerAssignsNoSeat) {
    const auto join = holdRequests("yarvel:iq:jointable");
    acceptRequests("game:iq:activetable");
    // Read before the deduction of 1 that the next line adds, so that the last check can tell
    // whether this deduction has been taken back.
    const std::string energy = game().wallet().getMyEnergy();
    game().wallet().addPendingEnergy(change_cause::kJoin, -1);  // The play button does the same.
    game().seatManager().joinPublicTable("public", "");
    world.processUntilIdle();
    // The table confirms the request but sends no description, and the server names no table. So
    // the attempt ends after the time limit without a seat, and the player must not pay for it.
    acceptSeatRequest(join->at(0), kTable);
    world.run(kMaxWaitSeconds);
    EXPECT_FALSE(game().table().seatState().isJoiningOrReturningToTable());
    EXPECT_EQ(game().wallet().getMyEnergy(), energy);
}

}  // namespace
