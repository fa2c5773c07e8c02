// Tests the pushes of tables and friends, also at unexpected times.

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/wallet.h"
#include "controller/entry/configuring.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/invitations.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/tournaments.h"
#include "engine/device/device_clock.h"
#include "protocol/game/tables.h"
#include "protocol/store/rewards.h"
#include "session/main_app.h"
#include "written_table.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TablePushes : public WrittenTable {
protected:
    // Pushes all events that the game accepts only from the current table.
    void sayEverything(const std::string& from) {
        const std::string player = tag("playerid", "anna@quiz.test");
        say("yarvel:iq:playeradd", player, from);
        say("yarvel:iq:updateseat", tag("leave", "ben@quiz.test") + tag("table_owner", "anna@quiz.test"), from);
        say("yarvel:iq:broadcast:setpartyconfig", tag("party_name", "Theirs"), from);
        say("yarvel:iq:broadcast:extendautogamestart", tag("timetostart", "5000"), from);
        say("yarvel:iq:broadcast:activatepartyjoin", tag("player", "anna@quiz.test") + tag("activate", "true"), from);
        say("yarvel:iq:broadcast:gameinfo", tag("maxnumofquestions", "7"), from);
        say("yarvel:iq:broadcast:bidcategory", "", from);
        say("yarvel:iq:broadcast:received", tag("bid", tag("player", player)), from);
        say("yarvel:iq:broadcast:finalcategory", tag("money", "1"), from);
        say("yarvel:iq:question", "", from);
        say("yarvel:iq:questionlist", tag("fresh_list", "true") + tag("question_list", ""), from);
        say("yarvel:iq:processanswer", tag("answer", tag("player", player)), from);
        say("yarvel:iq:broadcast:roundresult", tag("claim", tag("player", player)), from);
        say("yarvel:iq:broadcast:results", "", from);
    }
    void comeBackTo(const std::string& state) {
        grant("game:iq:joinactivetable");
        game().joining().joinActiveTable(kTable);
        world.settle();
        EXPECT_EQ(message(), "Fetching game information.");
        describe("public", state);
    }
    // Simulates the push, so that the game handles it at once.
    void describeAnswering(const char* table) {
        tell(YarvelTableInfoStruct{.tableJid = table, .tableState = "handle_answers"});
    }
};

TEST_F(TablePushes, OnlyTheCurrentTableIsHeardWhateverItsResource) {
    sayEverything(kTable);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_EQ(game().table().getMaxNumberOfQuestionsInRound(), 7);

    describe("party");
    screens().forget();
    sayEverything(kOtherTable);
    say("yarvel:iq:tableupdate", tag("kill", "Over"), kOtherTable);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_THAT(screens().calls, IsEmpty());
    EXPECT_EQ(game().wallet().getMoney(), "700");

    sayEverything(std::string(kTable) + "/dealer");
    say("yarvel:iq:broadcast:tourroundresult", "", kOtherTable);
    using enum UiEvent;
    EXPECT_THAT(shown(),
                ElementsAre(PlayerJoined, PlayerLeft, GameInfo, BiddingCategories, BidReceived, FinalCategories,
                            Question, Question, Answer, RoundResult, GameResult, TournamentRoundResult));
    EXPECT_EQ(model().getPartyName(), "Theirs");
}

TEST_F(TablePushes, ATableThatIsGivenUpLeavesItsSceneUnharmedForTheLastSecond) {
    describe("party");
    game().navigation().showGamePlayScene();
    world.settle();
    say("yarvel:iq:questionlist", tag("fresh_list", "true") + tag("question_list", "") + tag("question_list", ""));
    game().party().showLateJoinDialog("Y");
    game().navigation().goBackToGameSelection();
    screens().forget();

    screens().answer(true);
    game().questions().feedNextQuestionInQueue();
    game().questions().selectAnswer("Paris", "q1");
    game().questions().sendBid({}, false);
    sayEverything(kTable);
    world.run(30);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_THAT(line->heard("yarvel:iq:activatepartyjoin"), IsEmpty());
    EXPECT_NE(game().screen().runningLobby(), nullptr);
}

TEST_F(TablePushes, TheWayBackLeadsToThePlaySceneOnlyWhileQuestionsAreAsked) {
    comeBackTo("show_info");
    EXPECT_NE(game().screen().runningLobby(), nullptr);
    EXPECT_THAT(shown(), ElementsAre(UiEvent::TableShown));
    EXPECT_EQ(message(), "");

    screens().forget();
    comeBackTo("handle_answers");
    EXPECT_NE(game().screen().runningPlay(), nullptr);
    EXPECT_THAT(shown(), ElementsAre(UiEvent::TableShown));
    EXPECT_EQ(screens().count("play.createElementsIfMissing()"), 1);
}

TEST_F(TablePushes, OfTwoDescriptionsDuringAChangeOfSceneTheNewSceneGetsTheLast) {
    comeBackTo("show_info");
    screens().forget();
    describeAnswering(kTable);
    describeAnswering(kOtherTable);
    tell(YarvelQuestion{.sender = kTable});
    EXPECT_THAT(shown(), IsEmpty());
    world.settle();
    EXPECT_EQ(model().getTableId(), kOtherTable);
    EXPECT_EQ(screens().count("play.enter()"), 1);
    EXPECT_THAT(shown(), ElementsAre(UiEvent::TableShown));
}

TEST_F(TablePushes, WhatWasOnItsWayAtTheLogoutDoesNoHarm) {
    describe("party");
    grant("game:iq:activetable");
    world.server().closeDoor();
    world.setNetwork(false);
    ASSERT_TRUE(world.until([this] { return !game().me().isLoggedIn(); }));
    world.settle();

    tell(YarvelTableInfoStruct{.tableJid = kOtherTable, .players = {{.playerId = "anna@quiz.test"}}});
    tell(YarvelPlayerStruct{.sender = kOtherTable, .playerId = "ben@quiz.test"});
    tell(SeatUpdate{"anna@quiz.test", kOtherTable, "ben@quiz.test"});
    game().questions().selectAnswer("Paris", "q1");

    world.server().openDoor();
    world.setNetwork(true);
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn() && !game().table().currentGame(); }));
    EXPECT_EQ(asked("yarvel:iq:answer"), 1u) << "until the table speaks, its question may still be open";
}

TEST_F(TablePushes, ADescriptionThatOvertakesItsReplyLeavesNoNoticeBehind) {
    world.server().on("game:iq:joinactivetable", [](practice::Player&, const practice::Element&) {});
    game().joining().joinActiveTable(kTable);
    const practice::Element request = line->expect("game:iq:joinactivetable");
    describe("public");
    line->answer(request);
    world.settle();
    EXPECT_EQ(message(), "");
}

TEST_F(TablePushes, AClosedTableSendsThePlayerBackAndSaysWhy) {
    say("yarvel:iq:tableupdate", tag("kill", "No seat"));
    EXPECT_EQ(timedMessage(), "No seat");

    describe("party");
    screens().forget();
    say("yarvel:iq:tableupdate", tag("kill", "The party is over"));
    EXPECT_TRUE(screens().heard("lobby.resetBackToGameSelection()"));
    EXPECT_THAT(banners(), ElementsAre("The party is over"));

    describe("public");
    game().navigation().showGamePlayScene();
    world.settle();
    say("yarvel:iq:tableupdate", tag("kill", ""));
    EXPECT_EQ(game().table().currentGame(), nullptr);
    EXPECT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }, 2));
}

TEST_F(TablePushes, OnlyTheAwaitedTableEndsTheWayToItByClosing) {
    grant("game:iq:joinactivetable");
    game().joining().joinActiveTable(kTable);
    world.settle();
    say("yarvel:iq:tableupdate", tag("kill", "The old one"), kOtherTable);
    EXPECT_EQ(message() + timedMessage(), "Fetching game information.");
    say("yarvel:iq:tableupdate", tag("kill", "The new one"));
    EXPECT_EQ(message() + timedMessage(), "The new one");
}

TEST_F(TablePushes, ATableThatThePlayerIsLeavingClosesWithoutAWord) {
    house().overrule("leavetable", [](practice::Player&, const practice::Element&) {});  // The reply is delayed.
    describe("party");
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    const std::size_t checks = asked("activetable");
    say("yarvel:iq:tableupdate", tag("kill", "The party is over"));
    EXPECT_EQ(timedMessage(), "");
    EXPECT_EQ(asked("activetable"), checks);
}

// Only the server knows whether the player has given up the previous seat for the new one.
TEST_F(TablePushes, AnAwaitedTableThatClosesDuringAnotherGameLeavesThePlayerWhereTheServerDoes) {
    grant("yarvel:iq:invitereply", tag("accept", "yes"));
    grant("yarvel:iq:leavetable");
    const std::string party = tag("table_id", kOtherTable) + tag("sender", "anna@quiz.test") + tag("msg", "Come");
    for (const std::string seat : {kTable, ""}) {
        for (const bool isWithdrawn : {false, true}) {
            SCOPED_TRACE(seat + (isWithdrawn ? " after a withdrawal" : ""));
            describe("public");
            grant("game:iq:activetable", tag("table", seat));
            say("yarvel:iq:invitation", party);
            const Banner banner = screens().banners.back();
            banner.answer(true);
            world.settle();
            ASSERT_TRUE(game().table().seat().isOnWay());
            isWithdrawn ? say("yarvel:iq:invitation", party + tag("destroy", ""))
                        : say("yarvel:iq:tableupdate", tag("kill", "The party is over"), kOtherTable);
            EXPECT_FALSE(game().table().seat().isOnWay());
            EXPECT_EQ(game().table().currentTableId(), seat);
            EXPECT_EQ(timedMessage(), isWithdrawn ? "" : "The party is over");
            world.run(3);
        }
    }
}

TEST_F(TablePushes, TheAdminsSuccessorIsAnnouncedUntilThePartyEnds) {
    describe("party", "wait_for_players", seated("anna@quiz.test", "Anna") + tag("table_owner", "anna@quiz.test"));
    say("yarvel:iq:playeradd", tag("playerid", game().me().myBareJid()) + tag("playername", "Me"));
    say("yarvel:iq:updateseat", tag("leave", "anna@quiz.test") + tag("table_owner", game().me().myBareJid()));
    EXPECT_TRUE(model().isPartyAdmin());
    EXPECT_THAT(banners(), ElementsAre("Anna has left the party", "You are the new Admin"));
    say("yarvel:iq:tableupdate", tag("kill", ""));
    EXPECT_THAT(banners(), ElementsAre("Anna has left the party"));
}

TEST_F(TablePushes, AnOldGameIsLeftForThePartyThatALinkHasParked) {
    grant("yarvel:iq:leavetable");
    settings().setText(keys::kParkedPartyCode, "1111");
    comeBackTo("wait_for_players");
    EXPECT_EQ(model().getPartyCode(), "1111");
    EXPECT_EQ(settings().getText(keys::kParkedPartyCode), "");
}

class QuestionLists : public TablePushes {
protected:
    std::int64_t deadline = 2'000'000'000;

    // A question's id is its number, or "ad" for an advertisement.
    void sendList(bool fresh, const std::vector<std::string>& ids, const std::string& more = {}) {
        std::string fields = tag("fresh_list", fresh ? "true" : "false") + more;
        for (const std::string& id : ids) {
            fields += tag("question_list", tag("id", id) + tag("questionNumber", id) + tag("extraques_type", id) +
                                               tag("utc_timeout", std::to_string(deadline)) + tag("timeout", "8000") +
                                               tag("option", tag("text", "Paris")));
        }
        say("yarvel:iq:questionlist", fields);
    }
    void endRound(const std::string& fields) {
        say("yarvel:iq:broadcast:roundresult", tag("claim", tag("player", "")) + fields);
    }
    std::vector<std::string> askedSoFar() {
        std::vector<std::string> ids;
        for (const YarvelAnimations& event : screens().events) {
            if (const auto question = event.payload.as<YarvelQuestion>()) ids.push_back(question->id);
        }
        return ids;
    }
    void feed(int times) {
        while (times-- > 0) game().questions().feedNextQuestionInQueue();
    }
};

TEST_F(QuestionLists, AFreshListIsAskedAtItsOwnPaceWithoutItsAdvertisement) {
    describe("public");
    sendList(true, {"1", "2", "3", "ad"}, tag("scheduled_question_time", "10000"));
    EXPECT_THAT(askedSoFar(), ElementsAre("1"));
    world.run(9.5);
    EXPECT_THAT(askedSoFar(), ElementsAre("1"));
    world.run(1);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
    EXPECT_EQ(model().question().options.at(0).text, "Paris");
    world.run(40);
    feed(1);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "3"));
}

TEST_F(QuestionLists, AreAskedByTheServersTimeHoweverBusyThePhoneWas) {
    describe("tournament");
    sendList(true, {"1", "2", "3", "4", "5", "6"}, tag("scheduled_question_time", "10000"));
    world.step(9);
    world.run(1.2f);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
    world.run(9);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
    world.run(1);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "3"));

    world.step(25);  // The fourth question is over by then.
    world.run(1);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "3", "5"));
    world.run(4);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "3", "5", "6"));
}

TEST_F(QuestionLists, ThatComeLateDelayOnlyTheirFirstQuestion) {
    describe("tournament");
    const auto begun = static_cast<std::int64_t>(engine::currentTime()) - 7;
    deadline = begun + 8;
    sendList(true, {"1", "2"}, tag("scheduled_question_time", "10000"));
    world.run(4.2f);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
}

TEST_F(QuestionLists, LaterQuestionsGoBeforeTheLastExceptInATournament) {
    describe("public");
    sendList(true, {"1", "2", "3"});
    sendList(false, {"4", "5"});
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
    feed(3);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "4", "5", "3"));

    describe("tournament");
    screens().forget();
    sendList(true, {"1", "2", "3"});
    world.run(26);
    sendList(false, {"4", "5"});  // The timer has already run, so it shows none of these questions.
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
    feed(3);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "3", "4", "5"));
}

TEST_F(QuestionLists, RelearningWaitsForThePlayer) {
    describe("relearning");
    sendList(true, {"1", "2"});
    sendList(false, {"3"});
    world.run(30);
    EXPECT_THAT(askedSoFar(), ElementsAre("1"));
}

TEST_F(QuestionLists, WhoComesBackIsNotAskedTheOpenQuestionAgain) {
    comeBackTo("handle_answers");
    sendList(true, {"3"});
    sendList(true, {"3", "4"});
    world.run(30);
    EXPECT_THAT(askedSoFar(), IsEmpty());
    feed(1);
    sendList(true, {"1", "2"});
    EXPECT_THAT(askedSoFar(), ElementsAre("4", "1"));
}

TEST_F(QuestionLists, ARoundBringsDeadlinesCloserOrCallsForTheSurvey) {
    describe("public");
    sendList(true, {"1", "2", "3", "4", "5", "survey"});
    endRound(tag("time_saved", "2500"));
    feed(2);
    EXPECT_EQ(model().question().questionUtcTimeout, deadline - 4);

    const double serverTime = engine::currentTime() - 300;
    house().answerOnce("getgameservertime", tag("server_time", std::to_string(static_cast<std::int64_t>(serverTime))));
    game().configuring().syncServerTime();
    world.settle();
    endRound(tag("survey_next", "true"));
    world.run(8.5);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2", "3", "survey"));
    EXPECT_NEAR(static_cast<double>(model().question().questionUtcTimeout), serverTime + 8 + 15, 2);
}

TEST_F(QuestionLists, TheResultOrANewTableEndsTheFlow) {
    describe("public");
    sendList(true, {"1", "2"});
    say("yarvel:iq:broadcast:results", "");
    world.run(30);
    sendList(true, {"1", "2"});
    describe("public", "wait_for_players", "", kOtherTable);
    feed(1);
    world.run(30);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "1"));
}

TEST_F(QuestionLists, AGameGoesOnWithoutALineUntilItsQuestionsRunOut) {
    describe("public");
    game().navigation().showGamePlayScene();
    world.settle();
    sendList(true, {"1", "2"});
    world.server().closeDoor();
    world.setNetwork(false);
    world.settle();
    feed(1);
    EXPECT_THAT(askedSoFar(), ElementsAre("1", "2"));
    EXPECT_EQ(question(), "");
    feed(1);
    EXPECT_EQ(question(), "Check your internet connection");
}

class InvitationPushes : public WrittenTable {
protected:
    void invite(const std::string& table, const std::string& more = {}) {
        say("yarvel:iq:invitation",
            tag("table_id", table) + tag("sender", "fb_42@quiz.test") + tag("msg", "Come") + more);
    }
    void inviteToTournament(const std::string& key, const std::string& page) {
        invite(kTable, tag("tabletype", "tournament") + tag("entry_key", key) + tag("goto_url", page) +
                           tag("popup_msg", "It begins"));
    }
    void acceptLast() {
        const Banner banner = screens().banners.back();
        banner.answer(true);
    }
};

TEST_F(InvitationPushes, AnAcceptedOneStartsTheWaitAndARefusedSeatEndsIt) {
    invite(kTable, tag("tabletype", "party") + tag("table_invite_password", "77"));
    EXPECT_EQ(screens().banners.back().playerId, "fb_42@quiz.test");
    house().refuseOnce("invitereply", "Full");
    acceptLast();
    EXPECT_TRUE(screens().heard("lobby.startGame(0)"));
    EXPECT_EQ(game().table().getGameType(), "party");
    EXPECT_EQ(lastAsked("yarvel:iq:invitereply")["table_invite_password"].text, "77");
    EXPECT_TRUE(screens().heard("lobby.resetBackToGameSelection()"));
    EXPECT_EQ(timedMessage(), "Full");
}

TEST_F(InvitationPushes, ARequestForEnergyShowsItsBannerUntilTheServerAnswers) {
    game().invitations().sendInviteList({});
    EXPECT_THAT(banners(), ElementsAre("Sending Request"));
    world.settle();
    EXPECT_EQ(asked("yarvel:iq:get:shareviachips"), 1u);
    EXPECT_THAT(banners(), IsEmpty());
}

TEST_F(InvitationPushes, NoneIsShownForWhereThePlayerSitsOrForNoTableAndAWithdrawnOneGoes) {
    invite(kTable);
    describe("tournament", "wait_for_players", tag("entry_key", "cup"));
    EXPECT_THAT(banners(), IsEmpty()) << "a link or a code may have been quicker";
    invite(kTable);
    invite("");
    inviteToTournament("cup", "https://quiz.test/cup");
    EXPECT_THAT(banners(), IsEmpty());

    invite(kOtherTable);
    EXPECT_THAT(banners(), ElementsAre("Come"));
    invite(kOtherTable, "<destroy/>");
    EXPECT_THAT(banners(), IsEmpty());
    EXPECT_NE(game().table().currentGame(), nullptr);
    invite(kTable, "<destroy/>");
    EXPECT_EQ(game().table().currentGame(), nullptr);
}

TEST_F(InvitationPushes, OneThatIsWithdrawnEndsNoOtherSearch) {
    house().overrule("jointable", [](practice::Player&, const practice::Element&) {});
    game().joining().joinPublicTable("public", "");
    invite(kOtherTable);
    invite(kOtherTable, "<destroy/>");
    EXPECT_TRUE(game().table().seat().isOnWay());
}

// If the player does not continue, they have no table when the countdown of the result ends.
TEST_F(InvitationPushes, OneThatIsWithdrawnTakesNoResultAway) {
    describe("public", "handle_answers");
    say("yarvel:iq:broadcast:results", "");
    game().joining().leaveTable(kTable);
    game().table().clearCurrentGame();
    invite(kOtherTable);
    invite(kOtherTable, "<destroy/>");
    world.run(2);
    EXPECT_NE(game().screen().runningPlay(), nullptr);
}

TEST_F(InvitationPushes, ThoseThatWaitedAreFetchedWithTheLobbyAndAfterACutLine) {
    const auto keepTwo = [this] {
        house().answerOnce("invitations", tag("invitation", tag("tableid", kTable) + tag("msg", "First")) +
                                              tag("invitation", tag("tableid", kOtherTable) + tag("msg", "Second")));
    };
    keepTwo();
    game().navigation().showGameSelection();
    world.settle();
    EXPECT_THAT(banners(), ElementsAre("First", "Second"));

    world.server().closeDoor();
    house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return banners().empty(); }));
    keepTwo();
    world.server().openDoor();
    EXPECT_TRUE(world.runUntil([this] { return banners().size() == 2; }));
}

TEST_F(InvitationPushes, ATournamentMayBeEnteredByALinkIntoTheGame) {
    inviteToTournament("cup", "quobiyarvel://play?tournament=start:cup");
    acceptLast();
    EXPECT_TRUE(screens().heard("lobby.showWebView(quobiyarvel://play?tournament=start:cup)"));
}

TEST_F(InvitationPushes, ATournamentsPageOpensOnlyFromTheWebAndInAGameOnlyAfterAWord) {
    inviteToTournament("cup", "javascript:steal()");
    acceptLast();
    inviteToTournament("cup", "https://quiz.test/cup");
    acceptLast();
    EXPECT_FALSE(screens().heard("lobby.showWebView(javascript:steal())"));
    EXPECT_TRUE(screens().heard("lobby.showWebView(https://quiz.test/cup)"));

    game().navigation().showGamePlayScene();
    world.settle();
    acceptLast();
    EXPECT_EQ(screens().textOf(DialogSlot::OneButton), "It begins");
    EXPECT_FALSE(screens().heard("play.showWebView(https://quiz.test/cup)"));
    screens().pressOk();
    EXPECT_TRUE(screens().heard("play.showWebView(https://quiz.test/cup)"));
}

using TournamentsAndCards = WrittenTable;

TEST_F(TournamentsAndCards, RegistrationsComeFromThePageOrFromAPayment) {
    game().tournaments().setTournamentRegistrations({});
    const auto registerFor = [this](const std::string& id, const std::string& registered) {
        house().answerOnce("notifyregistration",
                           tag("tour_id", id) + tag("reply", "ok") + tag("registration", registered));
        game().tournaments().notifyTournamentRegistration(id);
        world.settle();
    };
    registerFor("free", "true");
    registerFor("paid", "false");
    EXPECT_TRUE(screens().heard("lobby.notifyTournamentRegistration(free,ok)"));
    EXPECT_EQ(game().tournaments().getTournamentRegistrationInfoList(), "free:");
    EXPECT_FALSE(game().tournaments().getUserRegistartionStatus("paid"));

    const std::string payment = tag("tour_id", "paid") + tag("reply", "Thanks");
    say("yarvel:iq:paidregistration", payment);
    EXPECT_EQ(timedMessage(), "Thanks");
    world.run(4);
    say("yarvel:iq:paidregistration", payment + tag("redirection_url", "https://quiz.test/paid"));
    screens().pressOk();
    EXPECT_TRUE(screens().heard("lobby.showWebView(https://quiz.test/paid)"));
    EXPECT_EQ(game().tournaments().getTournamentRegistrationInfoList(), "free:paid:");
}

TEST_F(TournamentsAndCards, ClosingThePageLeavesOnlyATournamentsGame) {
    game().navigation().showGamePlayScene();
    for (const std::string type : {"public", "tournament"}) {
        describe(type);
        game().tournaments().webViewCloseButtonPressed();
        world.settle();
        EXPECT_EQ(game().table().currentGame() == nullptr, type == "tournament");
        EXPECT_EQ(asked("leavetable"), type == "tournament" ? 1u : 0u);
    }
}

TEST_F(TournamentsAndCards, APageGetsItsCardsAsOneText) {
    house().answerOnce("getimageurl_for_web", tag("vcard", "one") + tag("vcard", "two"));
    game().profiles().getVcardInfoForWeb({"1", "2"});
    world.settle();
    EXPECT_TRUE(screens().heard("lobby.notifyVcardInfoToWebView(one;two;)"));
}

TEST_F(TournamentsAndCards, ACardNamesItsOwnerAndNobodyElse) {
    describe("public");
    const auto anna =
        g_mainApp->GetFriendStore().AddFriend(std::make_shared<CFriend>("A", "anna", "anna@quiz.test", ""));
    world.session().SignalVcardInfo(std::make_shared<VCardInfoStrt>(
        VCardInfoStrt{.avatar_path = "/anna.png", .nickname = "Anna", .fb_id = "anna", .domain = "quiz.test"}));
    EXPECT_EQ(anna->GetFriendName(), "Anna");
    EXPECT_NE(game().me().getMyName(), "Anna");
    EXPECT_TRUE(screens().heard("lobby.updateParallaxPageView(anna@quiz.test, /anna.png, )"));
    EXPECT_TRUE(screens().heard("lobby.updateAvatarForID(anna@quiz.test)"));

    settings().setText(keys::kGuestLogin, keys::kGuest);
    world.session().SignalVcardInfo(std::make_shared<VCardInfoStrt>(
        VCardInfoStrt{.nickname = "Owl", .fb_id = g_mainApp->GetClientSettings().user}));
    EXPECT_EQ(game().me().getMyName(), "Owl");
    EXPECT_EQ(settings().getText(keys::kGuestNickName), "Owl");
}

TEST_F(TablePushes, NoEarlierRiseIsCelebratedAfterALaterOne) {
    const auto rise = [this](const char* level) { say("yarvel:iq:updatemoney", tag("level", level)); };
    rise("5");
    describe("public", "ask_question");
    rise("6");
    screens().playShowsResult = true;
    rise("7");
    world.run(4);
    screens().playShowsResult = false;
    const auto isOpen = [this] { return game().dialogs().findDialog(DialogSlot::TimedMessage) != nullptr; };
    EXPECT_FALSE(isOpen());
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    EXPECT_FALSE(world.runUntil(isOpen, 5));
}

}  // namespace
