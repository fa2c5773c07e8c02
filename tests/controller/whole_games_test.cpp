// Tests whole games against the practice server.

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/tournaments.h"
#include "controller/social/leaderboards.h"
#include "controller_test.h"
#include "practice/server.h"
#include "table/yarvel_game.h"

namespace {

GameWorld::Options shortGames() {
    GameWorld::Options options;
    options.house.shape = {.skill = 0, .emoticons = false, .questions = 3, .kinds = {"text"}};
    return options;
}

class WholeGames : public ControllerTest {
protected:
    WholeGames() : ControllerTest(shortGames()) {}
    void SetUp() override { world.start(); }

    const YarvelGame& model() { return *game().table().currentGame(); }
    // An error is shown in a message, or in a banner if a question may be open.
    bool isToldOf(const std::string& error) {
        return timedMessage() == error || screens().heard("banners.show(" + error + ")");
    }
    [[nodiscard]] bool reach(TableState state) {
        return world.runUntil([=, this] { return game().table().currentGame() && model().getGameState() == state; });
    }
    void answerRightlyToTheEnd() {
        std::string answered;
        ASSERT_TRUE(world.runUntil([&] {
            const TableQuestion& open = model().question();
            if (model().getGameState() == TABLE_QUESTION && open.questionId != answered) {
                answered = open.questionId;
                game().questions().selectAnswer(open.correctAnswer, open.questionId);
            }
            return model().getGameState() == TABLE_GAME_RESULT;
        }));
    }
    void comeBackAfterACutLine() {
        const std::size_t rejoins = asked("joinactivetable");
        screens().forget();
        world.setNetwork(false);  // The game notices this at once, so no time passes at the table.
        world.setNetwork(true);
        ASSERT_TRUE(world.until([&] { return asked("joinactivetable") > rejoins; }));
        world.settle();
    }
};

TEST_F(WholeGames, FromTheJoinToTheCoinsWon) {
    const std::int64_t coinsBefore = house().person().coins;
    sitDown();
    EXPECT_TRUE(screens().heard("lobby.startGame(0)"));
    EXPECT_EQ(screens().events.front().eventCode, UiEvent::TableShown);

    ASSERT_TRUE(reach(TABLE_BIDDING));
    EXPECT_EQ(model().getPlayers().size(), 5u);
    EXPECT_TRUE(game().me().isMe(model().getPlayers().front()->playerId));
    EXPECT_EQ(game().table().getMaxNumberOfQuestionsInRound(), 3);
    const std::string category = model().bidding().biddingCategories.at(1).name;
    game().questions().sendBid({{category, "1000"}}, true);

    ASSERT_TRUE(reach(TABLE_FINAL_CATEGORIES));
    EXPECT_EQ(model().bidding().finalCategories.at(0).category, category);
    const std::int64_t stakes = 1000 + model().getTicketCost();
    EXPECT_EQ(game().wallet().getMoneyInInt(), coinsBefore - stakes);

    game().navigation().showGamePlayScene();
    ASSERT_TRUE(reach(TABLE_QUESTION));
    const practice::OpenQuestion first = *house().question();
    EXPECT_EQ(model().question().questionText, first.text);
    answerRightlyToTheEnd();
    const practice::Element answer = house().heard("yarvel:iq:answer").at(0)["query"];
    EXPECT_EQ(answer["answer"].text, first.right);
    EXPECT_EQ(answer["id"].text, first.id);

    const YarvelGameResult& result = *model().getGameResultStruct();
    EXPECT_EQ(result.yourPosition, 1);
    EXPECT_EQ(result.totalCorrect, 3);
    EXPECT_GT(result.amountWon, stakes);
    EXPECT_EQ(game().wallet().getMoneyInInt(), coinsBefore - stakes + result.amountWon);
    EXPECT_EQ(game().wallet().getMoneyInInt(), house().person().coins);
}

TEST_F(WholeGames, ATournamentsQuestionsComeAheadAndAreAskedInTime) {
    game().tournaments().sendStartTournament("open");
    ASSERT_TRUE(reach(TABLE_QUESTION));
    answerRightlyToTheEnd();
    EXPECT_EQ(model().getGameResultStruct()->totalCorrect, 3);
    const auto endsARound = [](const YarvelAnimations& event) {
        return event.eventCode == UiEvent::TournamentRoundResult;
    };
    EXPECT_EQ(std::count_if(screens().events.begin(), screens().events.end(), endsARound), 3);
}

TEST_F(WholeGames, ACutLineInEachStateLeadsBackToTheSameSeat) {
    house().shape({.robots = 0});  // Without robots, the table keeps waiting for players.
    sitDown();
    const std::string table = model().getTableId();
    comeBackAfterACutLine();
    EXPECT_EQ(model().getTableId(), table);
    EXPECT_EQ(model().getGameState(), TABLE_WAITING);

    house().shape(shortGames().house.shape);
    sitDown();
    ASSERT_TRUE(reach(TABLE_BIDDING));
    game().questions().sendBid({{model().bidding().biddingCategories.at(0).name, "150"}}, true);
    world.settle();
    comeBackAfterACutLine();
    EXPECT_EQ(model().getGameState(), TABLE_BIDDING);
    EXPECT_EQ(model().bidding().biddingCategories.at(0).previousBidAmount, "150");
    EXPECT_EQ(screens().events.back().eventCode, UiEvent::TableShown);
    EXPECT_NE(game().screen().runningLobby(), nullptr);

    ASSERT_TRUE(reach(TABLE_QUESTION));
    comeBackAfterACutLine();
    EXPECT_NE(game().screen().runningPlay(), nullptr);
    EXPECT_EQ(model().question().questionId, house().question()->id);
    EXPECT_TRUE(screens().heard("play.createElementsIfMissing()"));

    ASSERT_TRUE(reach(TABLE_ROUND_RESULT));
    comeBackAfterACutLine();
    EXPECT_TRUE(screens().heard("play.resetButtons()"));
    EXPECT_TRUE(screens().heard("play.reSyncGame()"));

    answerRightlyToTheEnd();
    comeBackAfterACutLine();
    ASSERT_NE(model().getGameResultStruct(), nullptr);
    EXPECT_EQ(game().wallet().getMoneyInInt(), house().person().coins);
    EXPECT_EQ(message(), "");
}

TEST_F(WholeGames, WhoLeavesInTheMiddleStillHearsTheResult) {
    play();
    game().joining().leaveTable("another@table.test");
    world.settle();
    EXPECT_EQ(asked("leavetable"), 0u);

    game().joining().leaveTable(model().getTableId());
    EXPECT_EQ(model().getGameState(), TABLE_DESTROYED);
    world.settle();
    EXPECT_EQ(house().person().table, "");
    EXPECT_EQ(screens().events.back().eventCode, UiEvent::GameResult);
}

TEST_F(WholeGames, ARefusedJoinSaysWhyAndForgetsTheLinkThatAskedForIt) {
    settings().setText(keys::kParkedPartyCode, "9");
    game().joining().joinPublicTable("party", "9");
    EXPECT_EQ(message(), "Joining party . . .");
    screens().forget();
    world.settle();
    EXPECT_EQ(message(), "");
    EXPECT_EQ(timedMessage(), "There is no party with this code.");
    EXPECT_TRUE(screens().heard("lobby.resetBackToGameSelection()"));
    EXPECT_EQ(settings().getText(keys::kParkedPartyCode), "");
}

TEST_F(WholeGames, WithoutEnergyThePlayerIsOfferedMore) {
    house().setEnergy(0);
    stockTheStore();
    for (const bool wanted : {false, true}) {
        game().joining().joinPublicTable("public", "");
        world.settle();
        EXPECT_EQ(question(), "You are running out of energy. Get more energy");
        screens().forget();
        screens().answer(wanted);
        EXPECT_EQ(game().panels().isPanelOpen(PanelKind::EnergyStore), wanted);
        EXPECT_EQ(screens().heard("lobby.resetBackToGameSelection()"), !wanted);
    }
}

TEST_F(WholeGames, AWayBackToASeatThatIsGoneEndsAtTheGameSelection) {
    for (const bool inPlay : {false, true}) {
        SCOPED_TRACE(inPlay);
        inPlay ? play() : sitDown();
        house().overrule("joinactivetable", [this](practice::Player& player, const practice::Element& request) {
            house().answerOnce("activetable", "");
            player.refuse(request);
        });
        comeBackAfterACutLine();
        EXPECT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }, 2));
        for (const bool isTold : {true, false}) {
            world.run(2.5f);
            EXPECT_EQ(timedMessage() == "Error Joining Active Game", isTold);
        }
        EXPECT_EQ(game().table().currentGame(), nullptr);
        EXPECT_FALSE(game().table().seat().isOnWay());
    }
}

TEST_F(WholeGames, AnAdminNamesAPartyPutsItOffAndStartsIt) {
    game().party().createAPartyTable();
    EXPECT_EQ(message(), "Creating Party");
    world.settle();
    EXPECT_EQ(message(), "");
    ASSERT_TRUE(model().isPartyAdmin());
    const std::string table = model().getTableId();

    game().party().startTheParty(table);
    world.settle();
    EXPECT_EQ(timedMessage(), "A party needs two players.");
    EXPECT_FALSE(screens().heard("lobby.unschedulePartyTimer()"));

    game().party().setPartyName(table, "Quiz night");
    const double start = model().getBeginGameWaitTime();
    game().party().extendStartPartyBy(table, 60);
    world.settle();
    EXPECT_EQ(model().getPartyName(), "Quiz night");
    EXPECT_TRUE(screens().heard("lobby.updatePartyName(Quiz night)"));
    EXPECT_EQ(model().getBeginGameWaitTime(), start + 60);
    EXPECT_TRUE(screens().heard("lobby.updatePartyStartTime(120)"));
    EXPECT_EQ(message(), "");

    ASSERT_TRUE(world.runUntil([this] { return model().getPlayers().size() == 2; }));
    EXPECT_THAT(screens().banners.back().text, testing::EndsWith(" has joined"));
    game().party().startTheParty(table);
    world.settle();
    EXPECT_TRUE(screens().heard("lobby.unschedulePartyTimer()"));
    EXPECT_EQ(model().getGameState(), TABLE_GAME_INFO);
}

TEST_F(WholeGames, FriendsAreInvitedOnceTheirPartyIsThereAndToNoLaterTable) {
    sitDown();
    game().party().sendPartyChallenge({"anna@quiz.test", "ben@quiz.test"});
    EXPECT_EQ(message(), "Sending Requests");
    world.settle();
    EXPECT_EQ(asked("leavetable"), 1u);
    EXPECT_EQ(model().getTableType(), "party");
    ASSERT_EQ(asked("invitefriend"), 1u);
    const practice::Element invitation = house().heard("invitefriend").back();
    EXPECT_EQ(invitation.attribute("to"), model().getTableId());
    EXPECT_EQ(invitation["query"].children.size(), 2u);
    EXPECT_EQ(message(), "");

    sitDown();
    EXPECT_EQ(asked("invitefriend"), 1u);
}

TEST_F(WholeGames, RefusedInvitationsDoNotBlockThePartyRoom) {
    house().refuseOnce("invitefriend", "Too many");
    game().party().sendPartyChallenge({"anna@quiz.test"});
    world.settle();
    EXPECT_EQ(timedMessage(), "Too many");
    world.run(4);
    EXPECT_EQ(timedMessage() + message(), "");
}

TEST_F(WholeGames, WhoComesLateToAPartyWatchesOrPlays) {
    game().joining().joinPublicTable("party", "2222");  // The game of this party has already begun.
    world.settle();
    for (const bool plays : {false, true}) {
        game().party().showLateJoinDialog("YA");
        EXPECT_EQ(screens().buttons(), "Start with YA|Watch till next round");
        screens().answer(plays);
        world.settle();
        EXPECT_EQ(model().getMyStatus(), plays ? STATUS_PLAYING : STATUS_WATCHING);
        EXPECT_EQ(screens().heard("play.activatePlayer(" + game().me().myBareJid() + ")"), plays);
        EXPECT_EQ(message(), "");
    }

    game().joining().leaveTable(model().getTableId());
    game().navigation().goBackToGameSelection();
    game().joining().joinPublicTable("party", "2222");
    world.settle();
    game().party().showLateJoinDialog("YA");
    // This happens if the player has chosen to play before the table was joined.
    game().party().activatePlayer(model().getTableId(), true);
    world.settle();
    EXPECT_EQ(question(), "");
}

TEST_F(WholeGames, WhoIsRefusedToJoinAFriendsGameDoesNotPlay) {
    house().refuseOnce("activatepartyjoin", "Too late");
    game().joining().joinPublicTable("party", "2222");
    game().joining().setJoinPlayerStateHTH(true);
    world.settle();
    EXPECT_TRUE(isToldOf("Too late"));
    EXPECT_EQ(model().getMyStatus(), STATUS_NOT_PLAYING);
}

TEST_F(WholeGames, WatchingAFriendIsChosenForOneTableOnly) {
    game().joining().joinPublicTable("party", "2222");
    game().joining().setWatchingPlayerStateHTH(true);
    world.settle();
    ASSERT_EQ(asked("activatepartyjoin"), 1u);
    EXPECT_EQ(house().heard("activatepartyjoin").back()["query"]["activate"].text, "false");
    sitDown();
    EXPECT_EQ(asked("activatepartyjoin"), 1u);
}

TEST_F(WholeGames, WhatWasMeantForARefusedTableIsNotDoneAtTheNext) {
    house().refuseOnce("jointable", "No party today");
    game().party().sendPartyChallenge({"anna@quiz.test"});
    world.settle();
    game().joining().joinPublicTable("party", "no such code");
    game().joining().setWatchingPlayerStateHTH(true);
    world.settle();

    sitDown();
    EXPECT_EQ(asked("invitefriend"), 0u);
    EXPECT_EQ(asked("activatepartyjoin"), 0u);
    EXPECT_NE(model().getMyStatus(), STATUS_WATCHING);
}

TEST_F(WholeGames, AfterAnInvitationThatFailsInAGameTheLobbyWaitsForNoTable) {
    play();
    house().send(practice::Surprise::Invitation);
    world.settle();
    house().refuseOnce("invitereply", "Full");
    screens().banners.back().answer(true);
    world.settle();
    EXPECT_TRUE(isToldOf("Full"));
    game().joining().leaveTable(model().getTableId());
    game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.runUntil([this] { return game().screen().runningLobby() != nullptr; }));
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::GameSelection);
}

TEST_F(WholeGames, AnInvitationAcceptedAtAnotherTableLeadsToTheFriend) {
    play();
    const std::string first = model().getTableId();
    house().send(practice::Surprise::Invitation);
    world.settle();
    const Banner banner = screens().banners.back();
    banner.answer(false);
    world.settle();
    EXPECT_EQ(asked("invitereply"), 0u);

    banner.answer(true);
    ASSERT_TRUE(world.runUntil([&] { return game().table().isCurrentTable(banner.key); }, 10));
    EXPECT_NE(banner.key, first);
    EXPECT_NE(game().screen().runningLobby(), nullptr);
    EXPECT_EQ(game().screen().getCurrentMenuOfParallax(), MenuType::MatchMaking);
    EXPECT_FALSE(game().table().seat().isOnWay());
}

TEST_F(WholeGames, WithoutALineNoNoticeWaitsForAnAnswer) {
    play();
    world.server().closeDoor();
    world.setNetwork(false);
    world.run(1);
    const std::string table = model().getTableId();
    const std::function<void()> requests[] = {
        [&] { game().profiles().getPlayerInfo(table, game().me().myBareJid()); },
        [&] { game().party().extendStartPartyBy(table, 60); },
        [&] { game().party().activatePlayer(table, true); },
        [&] { game().leaderboards().getLeaderBoard(true); },
        [&] { game().achievements().getAllAchievements(true); },
    };
    for (const auto& request : requests) {
        request();
        world.settle();
        EXPECT_EQ(message(), "");
    }
}

TEST_F(WholeGames, AProfileIsFilledAtTheTableAndAwayFromIt) {
    game().profiles().showInfoDialog();
    game().profiles().getPlayerInfo("", "");
    EXPECT_EQ(message(), "Loading");
    world.settle();
    EXPECT_TRUE(screens().heard("profile.updateProfileInfo(" + game().me().myBareJid() + ")"));
    EXPECT_EQ(message(), "");

    sitDown();
    ASSERT_TRUE(reach(TABLE_GAME_INFO));
    const std::string robot = model().getPlayers().back()->playerId;
    game().profiles().showInfoDialog();
    game().profiles().getPlayerInfo(model().getTableId(), robot);
    world.settle();
    EXPECT_TRUE(screens().heard("profile.updateProfileInfo(" + robot + ")"));

    house().refuseOnce("playerinfo", "Unknown player");
    game().profiles().getPlayerInfo(model().getTableId(), robot);
    world.settle();
    EXPECT_EQ(game().dialogs().findDialog(DialogSlot::Info), nullptr);
    EXPECT_EQ(timedMessage(), "Unknown player");
}

TEST_F(WholeGames, AProfileThatComesLateKeepsNobodyWaitingAndFillsNoOthersCard) {
    sitDown();
    ASSERT_TRUE(reach(TABLE_GAME_INFO));
    const auto open = [this](const std::string& player) {
        game().profiles().showInfoDialog();
        game().profiles().getPlayerInfo(model().getTableId(), player);
        world.settle();
    };
    std::function<void()> answer;
    house().overrule("playerinfo", [&answer](practice::Player& line, const practice::Element& request) {
        answer = [&line, request] { line.answer(request, "<query xmlns='yarvel:iq:playerinfo'/>"); };
    });
    open(model().getPlayers().back()->playerId);
    game().dialogs().dismissDialog(DialogSlot::Info);
    world.step();
    EXPECT_EQ(message(), "");
    open(game().me().myBareJid());
    screens().forget();
    answer();
    world.settle();
    EXPECT_THAT(screens().calls, testing::IsEmpty());
}

}  // namespace
