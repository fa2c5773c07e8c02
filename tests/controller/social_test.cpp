#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/controller_test.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/store.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/joining.h"
#include "controller/social/chat.h"
#include "controller/social/friends.h"
#include "controller/social/head_to_head.h"
#include "controller/social/leaderboards.h"
#include "controller/social/nearby_parties.h"
#include "controller/social/sharing.h"
#include "platform/text/md5.h"
#include "practice/server.h"
#include "sdk/share_via_handler.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

using practice::Surprise;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class Social : public ControllerTest {
protected:
    Social() : ControllerTest({.house = {.shape = {.emoticons = false}}}) {}

    void start() {
        world.start();
        EXPECT_TRUE(world.runUntil([this] { return !game().leaderboards().leaderBoardInfo().leaders.empty(); }));
        EXPECT_FALSE(screens().heard("banners.show(Pixel is online)")) << "nobody has just come";
        screens().forget();
    }
    void startWithFriends() {
        world.logInWithFacebook();
        start();
    }
    std::string neighbour() {
        EXPECT_TRUE(world.runUntil([this] { return game().table().currentGame()->getPlayers().size() > 1; }));
        return game().table().currentGame()->getPlayers().back()->playerId;
    }
    void say(const std::string& from, const std::string& text, MessageReceivedType type = MessageReceivedType::Chat) {
        world.session().SignalMessageReceived(buzz::Jid(from), text, type, false);
    }
    void hearOfFriends(const std::vector<FriendInfo>& friends) { world.session().SignalFriendsList(friends, true); }
    std::vector<std::string> chatTexts() {
        std::vector<std::string> texts;
        for (const GameMessageStruct& each : screens().chat) texts.push_back(each.content);
        return texts;
    }
};

TEST_F(Social, FriendsWhoComeAndGoAreAnnouncedAndListed) {
    startWithFriends();
    ASSERT_THAT(game().friends().onlinePlayers(), SizeIs(3)) << "the three friends, without the own player";
    EXPECT_FALSE(game().dialogs().areInvitesLoading());
    const auto tell = [this](const char* status) {
        hearOfFriends({{.name = "Anna Maria Magdalena", .jabber_id = "anna@quiz.test", .status = status}});
    };
    tell("offline");
    tell("offline");
    EXPECT_THAT(screens().calls, IsEmpty());
    tell("online");
    tell("online");
    EXPECT_EQ(screens().count("banners.show(Anna Maria Mag.. is online)"), 2);
    EXPECT_THAT(game().friends().onlinePlayers(), SizeIs(4));
    tell("away");
    EXPECT_TRUE(screens().heard("banners.show(Anna Maria Mag.. is away)"));
    EXPECT_THAT(game().friends().onlinePlayers(), SizeIs(3));
}

TEST_F(Social, AStrangerWithoutAnIdIsNotTheOwnPlayer) {
    start();
    hearOfFriends({{.name = "Nobody", .fb_id = "fb_", .jabber_id = "one@quiz.test"}, {.name = "No id"}});
    EXPECT_EQ(game().me().myBareJid(), house().person().id);
}

TEST_F(Social, AGooglePlayerFindsOnlyTheOwnEntry) {
    beGooglePlayer();
    start();
    ASSERT_TRUE(game().me().isLoggedInViaGoogle());
    hearOfFriends({{.name = "Me", .fb_id = quobi::md5("4711"), .jabber_id = house().person().id},
                   {.name = "Anna", .fb_id = "anna", .jabber_id = "anna@quiz.test"}});
    EXPECT_EQ(game().me().getMyName(), "Me");
}

TEST_F(Social, AGuestPublishesTheChosenNameOnSeeingTheOwnEntry) {
    start();
    settings().setText(keys::kGuestNickName, "Quizzy");
    house().send(Surprise::FriendComesOrGoes);
    world.settle();
    EXPECT_EQ(house().person().name, "Quizzy");
}

TEST_F(Social, TheLeaderboardIsForFacebookPlayers) {
    start();
    game().leaderboards().getLeaderBoard(true);
    world.settle();
    EXPECT_EQ(message() + timedMessage(), "Login via Facebook to get the Leaderboard.");
}

TEST_F(Social, TheLeaderboardFollowsTheFriendsAndClosesWhenItIsAskedForAgain) {
    startWithFriends();
    game().adminMessages().showAlertLayer();
    game().leaderboards().getLeaderBoard(true);
    world.settle();
    EXPECT_EQ(game().panels().findOpenPanel(PanelKind::LeaderBoard)->node().parent(), game().screen().mainLayer());
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Alerts));
    EXPECT_THAT(screens().leaderBoard.leaders, SizeIs(4));
    EXPECT_TRUE(screens().heard("LeaderBoard.updateGlobalLeaderboard()"));
    EXPECT_FALSE(game().leaderboards().getTopPlayersList().empty() ||
                 game().leaderboards().getPlayersAroundList().empty());

    house().send(Surprise::FriendComesOrGoes);
    world.settle();
    EXPECT_EQ(screens().count("LeaderBoard.reload()"), 1);
    const std::size_t before = asked("leaderboard");
    game().leaderboards().getLeaderBoard(true);
    world.settle();
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::LeaderBoard));
    EXPECT_EQ(asked("leaderboard"), before);
}

TEST_F(Social, ARefusedLeaderboardLeavesNoLoadingNotice) {
    start();
    house().refuseOnce("leaderboard", "Closed today");
    game().leaderboards().getLeaderBoard(true);
    EXPECT_EQ(message(), "Loading");
    world.settle();
    EXPECT_EQ(message() + timedMessage(), "Closed today");
    EXPECT_THAT(game().leaderboards().leaderBoardInfo().leaders, SizeIs(1));
}

TEST_F(Social, TheLeaderboardAddsFriendsButNotTheOwnPlayer) {
    start();
    CFriendStore& store = g_mainApp->GetFriendStore();
    store.ClearStore();
    house().answerOnce("leaderboard", "<leader><user>" + house().person().id +
                                          "</user></leader><leader><user>ben@quiz.test</user><name>Ben</name>"
                                          "<image>his picture</image></leader>");
    game().leaderboards().getLeaderBoard(false);
    world.settle();
    ASSERT_THAT(store.GetFriendList(), SizeIs(1));
    EXPECT_EQ(store.GetFriend("ben")->getImageLink(), "his picture");
    EXPECT_THAT(game().friends().onlinePlayers(), IsEmpty());
    EXPECT_TRUE(screens().heard("lobby.AnimateHTHButton(0)"));
}

TEST_F(Social, HeadToHeadShowsTheLatestAnswerAndARefreshDisturbsNothing) {
    startWithFriends();
    game().headToHead().sendHeadToHeadChallengeList(true);
    world.settle();
    EXPECT_FALSE(game().panels().findPanel(PanelKind::HeadToHead)) << "as after a change of scene";

    game().headToHead().sendHeadToHeadChallengeList(false);
    game().headToHead().sendHeadToHeadChallengeList(true);
    world.settle();
    ASSERT_THAT(screens().headToHeadRows, SizeIs(3));
    EXPECT_THAT(game().headToHead().getHTHbuttonAssetVector(), SizeIs(3));
    const HeadToHeadLayerInfoStruct row = screens().headToHeadRows.front();
    EXPECT_FALSE(row.name.empty() || row.pictureUrl.empty() || row.level.empty());

    game().dialogs().acknowledge("Still reading");
    const auto notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Still waiting");
    game().headToHead().sendHeadToHeadChallengeList(true);
    hearOfFriends({{.jabber_id = row.playerId, .status = "offline"}});
    world.settle();
    EXPECT_THAT(screens().headToHeadRows, SizeIs(2));
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::HeadToHead));
    EXPECT_EQ(screens().textOf(DialogSlot::OneButton) + ", " + message(), "Still reading, Still waiting");

    house().refuseOnce("playertableinfo", "secret reason");
    game().headToHead().sendHeadToHeadChallengeList(false);
    world.settle();
    EXPECT_EQ(timedMessage(), "ERROR RETRIEVING INFO...");
    EXPECT_TRUE(screens().heard("lobby.disableEnableHTHButton(1)"));
}

enum class GoesOn { ToATable, ToTheSettings };

class Latecomers : public Social, public testing::WithParamInterface<GoesOn> {};

TEST_P(Latecomers, OpenNothingWhereThePlayerHasGoneOn) {
    startWithFriends();
    struct Asked {
        const char* topic;
        std::function<void()> ask;
        PanelKind panel;
    };
    const Asked lists[] = {
        {"playertableinfo", [this] { game().headToHead().sendHeadToHeadChallengeList(false); }, PanelKind::HeadToHead},
        {"yarvel:iq:leaderboard", [this] { game().leaderboards().getLeaderBoard(true); }, PanelKind::LeaderBoard},
        {"yarvel:iq:achievement", [this] { game().achievements().getAllAchievements(true); }, PanelKind::Achievements},
        {"yarvel:iq:relearning", [this] { game().store().askForRelearningData(false, false); }, PanelKind::Relearning},
    };
    for (const auto& [topic, ask, panel] : lists) {
        for (const bool refuses : {true, false}) {
            SCOPED_TRACE(topic);
            practice::Element request;
            practice::Player* line = nullptr;
            house().overrule(topic, [&](practice::Player& from, const practice::Element& asked) {
                request = asked;
                line = &from;
            });
            ask();
            world.settle();
            ASSERT_TRUE(line);
            GetParam() == GoesOn::ToATable ? sitDown() : game().panels().showSettingsLayer();
            refuses ? line->refuse(request, "<query><error>Busy</error></query>") : line->answer(request, "");
            world.settle();
            EXPECT_FALSE(isOpen(panel));
            EXPECT_EQ(isOpen(PanelKind::Settings), GetParam() == GoesOn::ToTheSettings);
            EXPECT_EQ(message() + timedMessage(), "");
            game().joining().leave();
            game().navigation().goBackToGameSelection();
            game().panels().removeAllLayerPtrs();
            world.run(4);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Social, Latecomers, testing::Values(GoesOn::ToATable, GoesOn::ToTheSettings),
                         [](const auto& info) { return info.param == GoesOn::ToATable ? "AtATable" : "InAPanel"; });

TEST_F(Social, ALoginInAGameIsNotToldOfARefusedLeaderboard) {
    start();
    play();
    house().refuseOnce("leaderboard", "Busy");
    house().cutLine();
    ASSERT_TRUE(world.until([this] { return !game().me().isLoggedIn(); }));
    ASSERT_TRUE(world.runUntil([this] { return game().leaderboards().leaderBoardInfo().error == "Busy"; }));
    EXPECT_EQ(timedMessage(), "");
}

TEST_F(Social, OnlyThoseAtTheTableAreHeard) {
    start();
    say("anna@quiz.test", "without a table");
    sitDown();
    const std::string player = neighbour();
    const std::string node = buzz::Jid(player).node();
    const std::string table = game().table().currentTableId();
    game().chat().showChatLayer();

    say(table + "/" + player, "by address");
    say(table + "/" + node, "by node");
    say(player + "/phone", "directly");
    say(table, "nameless");
    say(table + "/" + node.substr(1), "part of a name");
    say("stranger@quiz.test/" + player, "in another's name");
    say(table + "/" + player, "error:404", MessageReceivedType::Error);
    EXPECT_THAT(chatTexts(), ElementsAre("by address", "by node", "directly"));
    EXPECT_THAT(screens().chat, Each(Field(&GameMessageStruct::sender, player)));
    EXPECT_FALSE(screens().heard("lobby.animateChatButton()"));
}

TEST_F(Social, ChatWaitsBehindAMarkUntilThePanelOpens) {
    start();
    sitDown();
    const std::string player = neighbour();
    for (int number = 1; number <= 150; ++number) say(player, std::to_string(number));
    EXPECT_EQ(screens().count("lobby.animateChatButton()"), 1);
    game().chat().showChatLayer();
    game().chat().turnChatExcalmationOff();
    ASSERT_THAT(screens().chat, SizeIs(100));
    EXPECT_EQ(screens().chat.front().content, "51");
    EXPECT_EQ(screens().chat.front().msgType, GameMessageStruct::kUnread);

    game().chat().showChatLayer();
    say(player, "meanwhile");
    EXPECT_EQ(screens().count("lobby.animateChatButton()"), 2);
    game().chat().showChatLayer();
    EXPECT_THAT(screens().chat, SizeIs(101));

    game().chat().sendGameMessage(game().me().myBareJid(), "Hello", game().table().currentTableId());
    world.settle();
    EXPECT_EQ(house().heard("message").at(0)["body"].text, "Hello");
    EXPECT_EQ(house().heard("message").at(0).attribute("to"), house().person().table);
}

TEST_F(Social, ChatThatWasNeverReadDoesNotKeepTheNextTableFromItsMark) {
    start();
    int marks = 0;
    for (const auto& [type, code] : {std::pair("public", ""), std::pair("party", "1111")}) {
        game().joining().joinPublicTable(type, code);
        ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
        say(neighbour(), "Hello");
        EXPECT_EQ(screens().count("lobby.animateChatButton()"), ++marks);
        game().joining().leaveTable(game().table().currentTableId());
        game().navigation().goBackToGameSelection();
    }
}

TEST_F(Social, WhatOneAccountHasNotReadAtAPartyIsNotForTheNext) {
    beGooglePlayer();
    start();
    const auto joinParty = [this] {
        game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
        return game().table().currentTableId();
    };
    const std::string party = joinParty();
    say(neighbour(), "For Google's player");
    world.session().SignalLoggedOut(buzz::XmppEngine::ERROR_STREAM, 0, false);
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    world.settle();
    ASSERT_EQ(joinParty(), party);
    game().chat().showChatLayer();
    EXPECT_THAT(chatTexts(), IsEmpty());
}

TEST_F(Social, InAGameMessagesAreEmoticonsAndPowerUps) {
    start();
    play();
    const std::string player = neighbour();
    screens().forget();
    say(player, "3");
    say(player, "used//50//50");
    screens().playShowsResult = true;
    say(player, "4");
    EXPECT_THAT(screens().calls, ElementsAre("play.addEmoticonChatToPageView(" + player + ", 3)",
                                             "play.addPowerUpUsedToPageView(" + player + ", 50//50)"));
}

TEST_F(Social, AFailedShareIsTriedOnceMoreAndThenGivenUp) {
    start();
    const ShareViaHandler& sheet = *ShareViaHandler::getInstance();
    for (const int closed : {1, 2}) {
        game().sharing().callShareVia("source_party", "message=1234");
        sheet.signalOnShareError(ErrorCode::ShareFailed, "");
        EXPECT_EQ(screens().count("lobby.onShareClosed()"), closed - 1);
        sheet.signalOnShareError(ErrorCode::ShareFailed, "");
        EXPECT_EQ(screens().count("lobby.onShareClosed()"), closed);
    }
    sheet.signalOnShareError(ErrorCode::NoWhatsApp, "");
    EXPECT_EQ(timedMessage(), "Whatsapp is not installed.");
    sheet.signalOnShareCancel();
    sheet.signalOnShareError(ErrorCode::Other, "");
    EXPECT_EQ(screens().count("lobby.onShareClosed()"), 5);
}

TEST(NearbyParties, EachPartyIsKeptInItsNewestVersion) {
    const auto party = [](const char* name, const char* table, const char* time) {
        return NearbyPartyInfoStruct{"admin", name, "code", table, time, "yarvelquiz", "me"}.text();
    };
    EXPECT_EQ(party("this|that", "t", "1000"), "admin|this that|code|t|1000|yarvelquiz|me|");
    const struct {
        std::string text;
        bool taken;
        const char* names;
    } steps[] = {
        {party("A", "t", "1000"), true, "A"},
        {party("A", "t", "1000"), false, "A"},
        {party("B", "other", "900"), true, "AB"},
        {party("C", "t", "999"), false, "AB"},
        {party("D", "t", "1001"), true, "BD"},
        {party("E", "t", "1001"), true, "BDE"},
        {party("F", "t", "soon"), false, "BDE"},
        {"admin|G|code|t|2000|another game|me|", false, "BDE"},
        {"admin|H|code|t|2000|yarvelquiz|", false, "BDE"},
        {"", false, "BDE"},
    };
    NearbyParties heard;
    for (const auto& step : steps) {
        EXPECT_EQ(heard.hear(step.text), step.taken) << step.text;
        std::string names;
        for (const std::string& text : heard.texts()) names += extNrbyPartyInfo(text)->partyName;
        EXPECT_EQ(names, step.names) << step.text;
    }
    heard.lose(party("D", "t", "1001"));
    EXPECT_THAT(heard.texts(), SizeIs(2));
}

}  // namespace
