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
#include "session/main_app.h"
#include "written_table.h"

namespace {

class Seats : public ControllerTest {
protected:
    void SetUp() override { world.start(); }

    std::string seat(const std::string& who = "") { return house().person(who).table; }
    bool isAtTheServersTable() { return game().table().isCurrentTable(seat()) && !game().table().seat().isOnWay(); }
    void refuse(const char* topic) { house().refuseOnce(topic, "Busy"); }
};

TEST_F(Seats, AreKeptWhenTheWayBackToThemIsRefused) {
    for (const bool inPlay : {false, true}) {
        SCOPED_TRACE(inPlay ? "play" : "lobby");
        inPlay ? play() : sitDown();
        const std::string table = seat();
        const std::size_t rejoins = asked("joinactivetable");
        refuse("activetable");
        refuse("joinactivetable");
        house().cutLine();
        ASSERT_TRUE(world.runUntil([&] { return asked("joinactivetable") == rejoins + 2; }, 20));
        world.settle();
        EXPECT_TRUE(isAtTheServersTable());
        EXPECT_EQ(seat(), table);
        EXPECT_EQ(game().screen().runningPlay() != nullptr, inPlay);
        EXPECT_EQ(timedMessage(), "");
    }
}

TEST_F(Seats, WhoseTableSpeaksUnderTheSplashAreShownInTheLobby) {
    sitDown();
    world.restart();
    house().overrule("getgameconfig", nullptr);  // The splash stays open without the configuration.
    ASSERT_TRUE(world.until([this] { return game().me().isLoggedIn(); }));
    world.settle();
    house().push("yarvel:iq:tableinfo", "<type>public</type><tablestate>wait_for_players</tablestate>");
    world.settle();
    ASSERT_TRUE(isAtTheServersTable());
    screens().forget();
    game().navigation().showGameSelection();
    world.settle();
    EXPECT_TRUE(isAtTheServersTable());
    EXPECT_TRUE(screens().heard("lobby.reSyncGame()"));
}

TEST_F(Seats, AreLeftHoweverOftenTheServerRefuses) {
    const std::function<void()> beginnings[] = {
        [this] { sitDown(); },
        [this] { game().party().createAPartyTable(); },
        [this] { game().tournaments().sendStartTournament("open"); },
    };
    for (const auto& begin : beginnings) {
        begin();
        world.settle();
        ASSERT_NE(seat(), "");
        refuse("leavetable");
        game().joining().leave();
        game().navigation().goBackToGameSelection();
        world.settle();
        refuse("leavetable");
        EXPECT_TRUE(world.runUntil([this] { return seat().empty(); }, 10));
        world.run(5);
        EXPECT_EQ(game().table().currentGame(), nullptr);
        EXPECT_EQ(message() + timedMessage(), "");
    }
}

TEST_F(Seats, AreNotGivenUpForOneThatIsRefused) {
    game().party().createAPartyTable();
    world.settle();
    const std::string table = seat();
    refuse("jointable");
    game().joining().joinPublicTable("public", "");
    world.settle();
    EXPECT_EQ(timedMessage(), "Busy");
    EXPECT_EQ(seat(), table);
    EXPECT_TRUE(isAtTheServersTable());
    EXPECT_EQ(asked("joinactivetable"), 0u);
}

TEST_F(Seats, AreNotLostToAnAutoReplayThatIsSwitchedOnTooLate) {
    sitDown();
    game().navigation().goBackToGameSelectionAndPlayAgain();
    house().answerOnce("activetable", "");
    for (int refusal = 0; refusal < 3; ++refusal) refuse("nextround");
    game().table().standUpNextGame(seat(), "online", "1");
    world.run(5);
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

// The countdown of a result may end in the same frame in which the player is logged in again.
TEST_F(Seats, InTheNextGameAreAskedForOnlyOnce) {
    sitDown();
    house().cutLine();
    ASSERT_TRUE(world.until([this] { return !game().me().isLoggedIn(); }));
    for (int frame = 0; frame < 500 && !game().me().isLoggedIn(); ++frame) {
        world.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    game().navigation().goBackToGameSelectionAndPlayAgain();
    world.run(2);
    EXPECT_EQ(message(), "");
    EXPECT_TRUE(isAtTheServersTable());
}

TEST_F(Seats, AreLeftBeforeTheProgramEndsButItWaitsForNoDeadLine) {
    for (const bool isLineDead : {false, true}) {
        game().party().createAPartyTable();
        world.settle();
        ASSERT_NE(seat(), "");
        const auto begin = std::chrono::steady_clock::now();
        world.server().setListening(!isLineDead);
        g_mainApp->GetJabber().StartNotifierTask([] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });
        game().joining().leave();
        engine::director().close();
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
        if (isLineDead) break;
        world.restart();
        EXPECT_EQ(seat(), "");
        world.start();
    }
}

TEST_F(Seats, OfAnAccountThatThePlayerLeavesAreGivenBack) {
    beGooglePlayer();
    world.restart();
    beGooglePlayer();
    world.start();
    const std::string google = house().person().id;
    game().tournaments().sendStartTournament("open");
    world.settle();
    ASSERT_NE(seat(google), "");
    game().signIn().logoutFromGoogle();
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn() && game().me().isLoggedInViaGuest(); }, 20));
    EXPECT_EQ(seat(google), "");
}

class SilentSeats : public WrittenTable {
protected:
    void refuseEvery(const std::string& topic) {
        world.server().on(topic, [topic](practice::Player& player, const practice::Element& request) {
            player.refuse(request, query(topic, tag("error", "Busy")));
        });
    }
    // Rejects these requests, although the server has given the player a seat at kOtherTable.
    void refuseAndSeat(const std::string& topic) {
        refuseEvery(topic);
        grant("game:iq:activetable", tag("table", kOtherTable));
        grant("game:iq:joinactivetable");
    }
    // Collects all requests about the topic, without a reply. The test can reply later.
    using Requests = std::vector<practice::Element>;
    std::shared_ptr<Requests> hold(const std::string& topic) {
        const auto requests = std::make_shared<Requests>();
        world.server().on(
            topic, [requests](practice::Player&, const practice::Element& request) { requests->push_back(request); });
        return requests;
    }
    void grant(const practice::Element& request, const std::string& table) {
        line->answer(request, query("yarvel:iq:jointable"), table);
        world.settle();
    }
    using WrittenTable::grant;
    void refuse(const practice::Element& request, const std::string& topic) {
        line->refuse(request, query(topic, tag("error", "Busy")));
        world.settle();
    }
    void goHome() {
        game().joining().leave();
        game().navigation().goBackToGameSelection();
        world.settle();
    }
    void invite(const std::string& table) {
        say("yarvel:iq:invitation", tag("table_id", table) + tag("sender", "a@quiz.test") + tag("msg", "Come"));
    }
    void accept(const std::string& table) {
        invite(table);
        const Banner banner = screens().banners.back();
        banner.answer(true);
    }
};

TEST_F(SilentSeats, AreFoundAfterARefusal) {
    for (const bool invited : {false, true}) {
        SCOPED_TRACE(invited ? "invitation" : "join");
        if (invited) describe("public", "handle_answers");
        refuseAndSeat(invited ? "yarvel:iq:invitereply" : "yarvel:iq:jointable");
        if (invited) {
            accept(kOtherTable);
        } else {
            game().joining().joinPublicTable("party", "1");
        }
        world.settle();
        EXPECT_TRUE(game().table().seat().isReturning());
        describe("party", "wait_for_players", "", kOtherTable);
        EXPECT_TRUE(game().table().isCurrentTable(kOtherTable));
        EXPECT_FALSE(game().table().seat().isOnWay());
    }
}

TEST_F(SilentSeats, AreAskedForWhenAPromisedOneDoesNotCome) {
    const roles::Seat& seat = game().table().seat();
    world.server().on("yarvel:iq:jointable", [](practice::Player& player, const practice::Element& request) {
        player.answer(request, query("yarvel:iq:jointable"), kTable);
    });
    grant("game:iq:activetable", tag("table", kTable));
    grant("game:iq:joinactivetable");
    game().joining().joinPublicTable("public", "");
    EXPECT_TRUE(world.runUntil([&] { return !line->heard("game:iq:joinactivetable").empty(); }, 20));
    EXPECT_EQ(seat.table, kTable);
    grant("game:iq:activetable", tag("table", ""));
    EXPECT_TRUE(world.runUntil([&] { return !seat.isOnWay(); }, 20));
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(SilentSeats, OfAnInvitationAreAskedForFromAnotherTableToo) {
    describe("public");
    grant("yarvel:iq:invitereply");
    grant("game:iq:activetable", tag("table", kOtherTable));
    grant("game:iq:joinactivetable");
    accept(kOtherTable);
    world.run(15);
    EXPECT_TRUE(game().table().seat().isOnWay());
    EXPECT_THAT(line->heard("game:iq:joinactivetable"), testing::SizeIs(1));
}

TEST_F(SilentSeats, AreNotWaitedForAfterAnAutoReplayThatCameTooLate) {
    describe("public", "results");
    grant("yarvel:iq:nextround");
    game().table().standUpNextGame(kTable, "online", "1");
    game().navigation().goBackToGameSelectionAndPlayAgain();
    grant("game:iq:activetable", tag("table", kTable));
    world.run(15);
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
    game().navigation().goBackToGameSelectionAndPlayAgain();
    grant("game:iq:activetable", tag("table", ""));
    say("yarvel:iq:invitation", tag("table_id", kOtherTable) + "<destroy/>");  // This invitation is for another table.
    world.run(15);
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

// When the connection is cut, the server has read none of the requests, or it has given the player a seat at another
// table.
TEST_F(SilentSeats, ThatWereQuitStayQuitWhateverThePlayerHasAskedForBeforeTheLineWasCut) {
    const std::pair<const char*, std::function<void()>> wishes[] = {
        {"nothing", [] {}},
        {"play", [this] { game().joining().joinPublicTable("public", ""); }},
        {"an invitation", [this] { accept(kOtherTable); }},
        {"a tournament",
         [this] {
             game().deepLinks().onDataFromDeepIntegrationReceived({{"tournament", "start:1"}});
         }},
    };
    for (const auto& [name, ask] : wishes) {
        for (const char* place : {kTable, kOtherTable}) {
            SCOPED_TRACE(std::string(name) + ", " + place);
            for (const char* topic : {"yarvel:iq:leavetable", "yarvel:iq:jointable", "yarvel:iq:invitereply"})
                hold(topic);
            describe("public", "handle_answers");
            goHome();
            ask();
            world.settle();
            const auto leave = hold("yarvel:iq:leavetable");
            const auto enter = hold("game:iq:joinactivetable");
            grant("game:iq:activetable", tag("table", place));
            house().cutLine();
            ASSERT_TRUE(world.runUntil([&] { return !leave->empty() || !enter->empty(); }, 20));
            const bool mayBeWanted = place == kOtherTable && name != wishes[0].first;
            EXPECT_EQ(enter->size(), mayBeWanted);
            EXPECT_EQ(leave->size(), !mayBeWanted);
            world.server().player();
            grant("game:iq:activetable");
            world.restart();
            SetUp();
        }
    }
}

// When the connection is cut, the server has read only one of the two requests.
TEST_F(SilentSeats, ThatWereCalledOffAreNotTakenForThoseOfAnInvitation) {
    for (const bool isInvited : {false, true}) {
        hold("yarvel:iq:jointable");
        hold("yarvel:iq:invitereply");
        game().joining().joinPublicTable("tournament", "1");
        world.settle();
        game().joining().leave();
        accept(kOtherTable);
        const auto leave = hold("yarvel:iq:leavetable");
        const auto enter = hold("game:iq:joinactivetable");
        grant("game:iq:activetable", tag("table", isInvited ? kOtherTable : kTable));
        house().cutLine();
        ASSERT_TRUE(world.runUntil([&] { return !leave->empty() || !enter->empty(); }, 20));
        EXPECT_EQ(enter->size(), isInvited);
        world.server().player();
        grant("game:iq:activetable");
        world.restart();
        SetUp();
    }
}

TEST_F(SilentSeats, OfAnInvitationAreOfferedAgainWhenTheLineWasCutBeforeTheAnswer) {
    const auto replies = hold("yarvel:iq:invitereply");
    for (const bool hasTable : {false, true}) {
        SCOPED_TRACE(hasTable);
        if (hasTable) describe("party");
        accept(kOtherTable);
        world.settle();
        screens().banners.clear();
        house().cutLine();
        EXPECT_TRUE(world.runUntil([this] { return !banners().empty(); }, 20));
        EXPECT_THAT(banners(), testing::Contains("Come"));
        line = &world.server().player();
    }
    world.run(5);
    EXPECT_EQ(replies->size(), 2u);
}

TEST_F(SilentSeats, ThatNeverCameAreNotLeft) {
    grant("game:iq:activetable");
    world.server().on("yarvel:iq:jointable", [](practice::Player&, const practice::Element&) {});
    game().joining().joinPublicTable("public", "");
    game().joining().leave();
    const std::size_t logins = asked("getgameconfig");
    house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return asked("getgameconfig") > logins; }, 20));
    world.run(5);
    EXPECT_EQ(asked("leavetable"), 0u);
}

TEST_F(SilentSeats, ThatTheServerHasTakenBackMayBeTakenAgain) {
    refuseEvery("yarvel:iq:leavetable");  // Rejects the request, although the server has executed it.
    describe("party");
    grant("game:iq:activetable");
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    world.settle();
    world.server().on("yarvel:iq:jointable", [](practice::Player& player, const practice::Element& request) {
        player.answer(request, query("yarvel:iq:jointable"), kTable);
    });
    game().joining().joinPublicTable("party", "1");
    world.settle();
    describe("party");
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
}

TEST_F(SilentSeats, ThatTheServerTakesAwayAreWaitedAtNoLonger) {
    describe("public");
    grant("game:iq:activetable");
    say("yarvel:iq:updateseat", tag("leave", game().me().myBareJid()));
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(SilentSeats, ToWhichThePlayerIsReturningOutlastTheTableThatIsShown) {
    describe("party");
    grant("game:iq:joinactivetable");
    grant("yarvel:iq:leavetable");
    game().joining().joinActiveTable(kOtherTable);
    game().joining().leaveTable(kTable);
    world.settle();
    EXPECT_THAT(line->heard("yarvel:iq:leavetable"), testing::IsEmpty());
    EXPECT_TRUE(game().table().seat().isAt(kOtherTable));
}

// The server removes all players from a table when its game is over.
TEST_F(SilentSeats, AreNoConditionForReadingAResult) {
    const std::pair<const char*, std::function<void()>> requests[] = {
        {"yarvel:iq:nextround", [this] { game().table().standUpNextGame(kTable, "offline", "1"); }},
        {"yarvel:iq:jointable", [this] { game().joining().joinPublicTable("public", ""); }},
    };
    for (const auto& [topic, ask] : requests) {
        SCOPED_TRACE(topic);
        refuseEvery(topic);
        describe("public", "handle_answers");
        say("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
        grant("game:iq:activetable");
        ask();
        world.settle();
        EXPECT_TRUE(game().table().isCurrentTable(kTable));
    }
}

TEST_F(SilentSeats, ThatOneAccountHasLeftAreTheNextOnesToKeep) {
    grant("game:iq:activetable", tag("table", kTable));
    refuseEvery("yarvel:iq:leavetable");
    describe("public");
    game().joining().leave();
    world.settle();
    g_mainApp->account().ChooseGoogle("4711", "token");
    house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return game().table().seat().table == kTable; }, 20));
}

TEST_F(SilentSeats, ThatACutLineHasCostAreTakenAgainByTheLinkToTheirParty) {
    describe("party", "wait_for_players", tag("table_invite_password", "1111"));
    const auto check = hold("game:iq:activetable");
    const auto join = hold("yarvel:iq:jointable");
    house().cutLine();
    ASSERT_TRUE(world.runUntil([&] { return !check->empty(); }, 20));
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    world.server().player().answer(check->at(0), query("game:iq:activetable"));
    EXPECT_TRUE(world.runUntil([&] { return !join->empty(); }, 5));
}

TEST_F(SilentSeats, ThatAnInvitationCallsAwayFromAreTakenAgainByTheirPartysLink) {
    const auto join = hold("yarvel:iq:jointable");
    const auto reply = hold("yarvel:iq:invitereply");
    describe("party", "wait_for_players", tag("table_invite_password", "1111"));
    accept(kOtherTable);
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    world.settle();
    line->answer(reply->at(0), query("yarvel:iq:invitereply", tag("accept", "yes")));
    EXPECT_TRUE(world.runUntil([&] { return !join->empty(); }, 5));
}

TEST_F(SilentSeats, OfALinkAreAskedForAlsoWhenTheTableBeforeSpeaksInThatMoment) {
    const auto join = hold("yarvel:iq:jointable");
    grant("yarvel:iq:leavetable");
    game().joining().joinPublicTable("public", "");
    world.settle();
    grant(join->at(0), kTable);
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    tell(YarvelTableInfoStruct{.tableJid = kTable, .type = "public"});
    EXPECT_TRUE(world.runUntil([&] { return join->size() == 2; }, 5));
}

TEST_F(SilentSeats, ThatWereQuitAreLeftAlsoWhenAnotherOneIsRefused) {
    const auto leave = hold("yarvel:iq:leavetable");
    const auto join = hold("yarvel:iq:jointable");
    grant("game:iq:joinactivetable");
    describe("party");
    goHome();
    game().joining().joinPublicTable("public", "");
    refuse(leave->at(0), "yarvel:iq:leavetable");
    refuse(join->at(0), "yarvel:iq:jointable");
    ASSERT_TRUE(world.runUntil([&] { return leave->size() == 2; }, 5));
    line->answer(leave->at(1), query("yarvel:iq:leavetable"), kTable);

    // The player returns to the lobby before the first reply.
    game().joining().joinPublicTable("public", "");
    world.settle();
    goHome();
    game().joining().joinPublicTable("party", "1111");
    grant(join->at(1), kTable);
    refuse(join->at(2), "yarvel:iq:jointable");
    EXPECT_TRUE(world.runUntil([&] { return leave->size() == 3; }, 5));
    EXPECT_THAT(line->heard("game:iq:joinactivetable"), testing::IsEmpty());
}

TEST_F(SilentSeats, AreStillWantedWhenTheTableBeforeCloses) {
    const auto leave = hold("yarvel:iq:leavetable");
    const auto join = hold("yarvel:iq:jointable");
    describe("party");
    goHome();
    game().joining().joinPublicTable("public", "");
    say("yarvel:iq:tableupdate", "<kill/>");
    line->answer(leave->at(0), query("yarvel:iq:leavetable"), kTable);
    world.settle();
    ASSERT_EQ(join->size(), 1u);
    grant(join->at(0), kOtherTable);
    describe("party", "wait_for_players", "", kOtherTable);

    const auto reply = hold("yarvel:iq:invitereply");
    accept(kTable);
    world.settle();
    say("yarvel:iq:invitation", tag("table_id", kOtherTable) + "<destroy/>");
    line->answer(reply->at(0), query("yarvel:iq:invitereply", tag("accept", "yes")));
    world.settle();
    describe("party");
    EXPECT_TRUE(game().table().isCurrentTable(kTable));
    EXPECT_EQ(leave->size(), 1u);
}

// The game keeps its model of the table, because the result is still shown.
TEST_F(SilentSeats, ThatWereQuitDoNotKeepThePlayerFromComingBack) {
    grant("yarvel:iq:leavetable");
    const auto join = hold("yarvel:iq:jointable");
    describe("party", "handle_answers", tag("table_invite_password", "1111"));
    game().joining().leave();
    world.settle();
    say("yarvel:iq:broadcast:results", tag("playerid", game().me().myBareJid()));
    ASSERT_TRUE(game().table().isCurrentTable(kTable));
    invite(kTable);
    EXPECT_THAT(banners(), testing::Contains("Come"));
    game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    world.settle();
    EXPECT_TRUE(screens().heard("party.enter()"));
    game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    EXPECT_TRUE(world.runUntil([&] { return join->size() == 1; }, 5));
}

// The game does not know the ID of the table yet. A change of the network during the sign-in logs in the same account
// again.
TEST_F(SilentSeats, ThatWereAskedForBeforeASignInAreLeftAfterIt) {
    const auto leave = hold("yarvel:iq:leavetable");
    const auto join = hold("yarvel:iq:jointable");
    grant("game:iq:activetable", tag("table", kTable));
    grant("game:iq:joinactivetable");
    game().joining().joinPublicTable("party", "1111");
    world.settle();
    ASSERT_EQ(join->size(), 1u);
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.until([] { return g_mainApp->GetJabber().IsLoggedOut(); }));
    game().navigation().OnNetworkConnectivityChanged(true);
    EXPECT_TRUE(world.runUntil([&] { return !leave->empty(); }, 20));
}

TEST_F(SilentSeats, ThatNeverCameCostNoEnergyOnTheScreen) {
    const auto join = hold("yarvel:iq:jointable");
    grant("game:iq:activetable");
    const std::string energy = game().wallet().getMyEnergy();
    game().wallet().advanceEnergy(advance_cause::kJoin, -1);  // The play button does the same.
    game().joining().joinPublicTable("public", "");
    world.settle();
    grant(join->at(0), kTable);
    world.run(15);
    EXPECT_FALSE(game().table().seat().isOnWay());
    EXPECT_EQ(game().wallet().getMyEnergy(), energy);
}

}  // namespace
