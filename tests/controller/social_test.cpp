/*
 * Runs the game against a practice server under the control of the test and checks what the player
 * would see of friends, leaderboards, challenges, chat, sharing and nearby parties. A test usually
 * logs in through start(), causes an event with a session signal or a prepared server reply, lets
 * the world run until the game has settled, and then compares recorded screen calls, server
 * requests or controller state. Session signals reach the game without the network, while prepared
 * replies pass through a real request. Screen records add up during a test, so counts are relative
 * to the last clearRecords(). The nearby parties at the end need no fixture, as they exercise a
 * plain list.
 */
#include <chrono>
#include <filesystem>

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
#include "controller/play/seat_manager.h"
#include "controller/social/chat.h"
#include "controller/social/friends.h"
#include "controller/social/head_to_head.h"
#include "controller/social/leaderboards.h"
#include "controller/social/nearby_parties.h"
#include "controller/social/sharing.h"
#include "platform/files/writable_files.h"
#include "platform/text/md5.h"
#include "practice/server.h"
#include "sdk/share_via_handler.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"
#include "talk/base64.h"

using practice::ServerEvent;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Shared by all the aliases below. An alias merely gives a group of tests its own suite name, so a
// change to a helper here affects every one of these groups, and DelayedReply as well.
class SocialTest : public ControllerTest {
protected:
    // Robots at a table would otherwise send emoticons at times of their own, and the chat tests
    // compare complete lists of messages and exact numbers of button animations.
    SocialTest() : ControllerTest({.serverOptions = {.gameplay = {.robots_send_emoticons = false}}}) {}

    // Treats the first entry in the leaderboard's friend list as the sign that the login and its
    // first data have arrived. Friends who were online already must not be announced as if they
    // had just come online.
    void start() {
        world.start();
        EXPECT_TRUE(world.runUntil([this] { return !game().leaderboards().leaderBoardInfo().friends.empty(); }));
        EXPECT_FALSE(screens().wasCalled("banners.show(Pixel is online)"))
            << "these friends were online before the login";
        // Clearing comes last, so that calls made during the login do not count in the tests. The
        // banner check has to precede it, because it reads the same records.
        screens().clearRecords();
    }
    // The Facebook login has to be chosen before start(), which runs the login and waits for its
    // data.
    void startWithFriends() {
        world.logInWithFacebook();
        start();
    }
    // Needs a current table, since the condition reads its player list at once. It takes the last
    // entry for the other player, which presumes that the own player is not at the end of the
    // list.
    std::string waitForOtherPlayer() {
        EXPECT_TRUE(world.runUntil([this] { return game().table().currentGame()->getPlayers().size() > 1; }));
        return game().table().currentGame()->getPlayers().back()->playerId;
    }
    // Raises the session's signal directly, so no stanza passes through the server and callers can
    // check the outcome without letting the world run. The sender may be a player's address or a
    // table's address with the player after the slash.
    void receiveChatMessage(const std::string& from, const std::string& text,
                            MessageReceivedType type = MessageReceivedType::Chat) {
        world.session().SignalMessageReceived(buzz::Jid(from), text, type, false);
    }
    // ASSERT works only in functions without a return value, which is why the helpers that return
    // something use EXPECT. A failure here ends this helper, but not the test that called it.
    void joinTable(const std::string& type, const std::string& code = "") {
        game().seatManager().joinPublicTable(type, code);
        ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
    }
    // The seat is given up before the scene changes, as the table's id is read while the table is
    // still the current one.
    void leaveTable() {
        game().seatManager().leaveTable(game().table().currentTableId());
        game().navigation().goBackToGameSelection();
    }
    // Makes all files in the data folder ten years old before the game deletes old files.
    static void deleteOldFiles() {
        for (const auto& file : std::filesystem::directory_iterator(engine::writableFolder())) {
            // Shifts every file by the same amount instead of setting one fixed date, so the files
            // keep their order by age.
            std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) - std::chrono::years(10));
        }
        quobi::removeOldFiles({});
    }
    // Looks at the latest card request that the server received and decodes its picture, so tests
    // can compare the bytes of an image file. Text that is not valid Base64 yields an empty
    // string. At least one card request must have arrived before, because back() needs an element.
    std::string lastPublishedPhoto() {
        const practice::Element request = gameServer().receivedStanzas("quobi:game:vcards").back();
        return talk_base::Base64Decode(request["query"]["vcard"]["PHOTO"]["BINVAL"].text).value_or("");
    }
    // Lets a test choose exactly which fields an entry has. Fields left out keep their default
    // values, which is how the tests imitate incomplete entries from the server.
    void receiveFriendList(const std::vector<FriendInfo>& friends) { world.session().SignalFriendsList(friends, true); }
    std::vector<std::string> chatTexts() {
        std::vector<std::string> texts;
        for (const GameMessageStruct& each : screens().chatMessages) texts.push_back(each.content);
        return texts;
    }
};

using Friends = SocialTest;
using Leaderboards = SocialTest;
using HeadToHead = SocialTest;
using Chat = SocialTest;
using Sharing = SocialTest;

TEST_F(Friends, PresenceChangesUpdateTheFriendListAndShowABanner) {
    startWithFriends();
    ASSERT_THAT(game().friends().onlinePlayers(), SizeIs(3)) << "the three friends, without the own player";
    EXPECT_FALSE(game().dialogs().isFriendListLoading());
    // Each push carries Anna alone. The number of online players still goes from three to four and
    // not down to one, so a pushed list is merged into the known friends instead of replacing
    // them.
    const auto pushStatus = [this](const char* status) {
        receiveFriendList({{.name = "Anna Maria Magdalena", .jabber_id = "anna@quiz.test", .status = status}});
    };
    // Anna is unknown until now. A new friend who is offline is no news for the player, and
    // neither is the repeated status.
    pushStatus("offline");
    pushStatus("offline");
    EXPECT_THAT(screens().calls, IsEmpty());
    pushStatus("online");
    pushStatus("online");
    // Two pushes give two banner calls, so a repeated "online" is not filtered as the repeated
    // "offline" was. The name is cut after 14 characters: "Anna Maria Mag" and two dots.
    EXPECT_EQ(screens().callCount("banners.show(Anna Maria Mag.. is online)"), 2);
    EXPECT_THAT(game().friends().onlinePlayers(), SizeIs(4));
    // A friend who is away gets a banner but no longer counts as an online player, so the list
    // shrinks from four to three.
    pushStatus("away");
    EXPECT_TRUE(screens().wasCalled("banners.show(Anna Maria Mag.. is away)"));
    EXPECT_THAT(game().friends().onlinePlayers(), SizeIs(3));
    // Without a name in the entry, the banner has to use the name that is known from the earlier
    // pushes.
    receiveFriendList({{.jabber_id = "anna@quiz.test", .status = "offline"}});
    EXPECT_TRUE(screens().wasCalled("banners.show(Anna Maria Mag.. is offline)")) << "the name is optional";
}

TEST_F(Friends, FriendWithoutAnIdIsNotMistakenForTheLocalPlayer) {
    start();
    // One entry has nothing after the prefix of its id, the other has neither id nor address. If
    // one of them were taken for the own entry, its address would replace the own one and the
    // check below would fail.
    receiveFriendList({{.name = "Nobody", .fb_id = "fb_", .jabber_id = "one@quiz.test"}, {.name = "No id"}});
    EXPECT_EQ(game().me().myBareJid(), gameServer().playerInfo().id);
}

TEST_F(Friends, OwnNameComesFromTheFriendListAfterAGoogleLogin) {
    saveGoogleLogin();
    start();
    ASSERT_TRUE(game().me().isLoggedInViaGoogle());
    // The own entry is found by its id, here the MD5 of "4711". The second entry makes sure that
    // the name comes from the matching friend and not simply from the last one in the list.
    receiveFriendList({{.name = "Me", .fb_id = quobi::md5("4711"), .jabber_id = gameServer().playerInfo().id},
                       {.name = "Anna", .fb_id = "anna", .jabber_id = "anna@quiz.test"}});
    EXPECT_EQ(game().me().getMyName(), "Me");
}

// If both arrive in one packet, the game handles the list before the end of the login.
TEST_F(Friends, OwnNameIsKeptIfTheFriendListArrivesTogetherWithTheLoginReply) {
    saveGoogleLogin();
    world.xmppServer().setLoginHandler([](practice::ClientConnection& client) {
        const std::string user = client.login().user;
        client.openStream();
        // The login reply and the friend list leave in a single send, which produces the order of
        // handling described above. The friend entry has no address, so the own address has to
        // come from the jid in the login reply.
        client.send("<success xmlns='urn:ietf:params:xml:ns:xmpp-sasl'><jid>" + user +
                    "@google.quiz.example/phone</jid></success><iq type='set'><query xmlns='quobi:game:contacts'>"
                    "<friend><name>Me</name><fb_id>" +
                    user + "</fb_id></friend></query></iq>");
    });
    world.stage().step();
    std::string nameAfterLogin;
    // Declared after nameAfterLogin and thus destroyed before it, so the connection to the signal
    // ends before the captured string is gone.
    sigslot::has_slots<> slots;
    // Reads the name at the moment of the login signal. Reading it after the wait would also
    // accept a name that was set too late.
    world.session().SignalLoggedIn.connect(&slots, [&] { nameAfterLogin = game().me().getMyName(); });
    ASSERT_TRUE(world.waitUntil([&] { return !nameAfterLogin.empty(); }));
    EXPECT_EQ(nameAfterLogin, "Me");
    EXPECT_TRUE(game().me().isMe(world.session().GetMyJid().Str()));
}

TEST_F(Friends, OwnAddressIsThatOfTheLoginUntilTheServerSendsAnother) {
    world.xmppServer().setLoginHandler([](practice::ClientConnection& client) {
        client.openStream();
        // This login reply carries no address, so the game has to build one from the user and host
        // of the account.
        client.send("<success xmlns='urn:ietf:params:xml:ns:xmpp-sasl'/>");
    });
    ASSERT_TRUE(world.waitUntil([this] { return game().me().getMineInfo() != nullptr; }));
    const buzz::XmppClientSettings& account = g_mainApp->GetClientSettings();
    EXPECT_EQ(game().me().myJid(), account.user + "@" + account.host);

    // The list names another address for the same user. Raising the login signal afterwards checks
    // that a new login keeps this address and does not go back to user and host.
    receiveFriendList({{.fb_id = account.user, .jabber_id = "me@players.test"}});
    world.session().SignalLoggedIn();  // The player logs in again.
    EXPECT_EQ(game().me().myJid(), "me@players.test");
}

TEST_F(Friends, OwnEntryWithMissingFieldsKeepsTheKnownNameAndAddress) {
    for (const bool isGuest : {true, false}) {
        SCOPED_TRACE(isGuest);
        if (!isGuest) saveGoogleLogin();
        start();
        // The id that marks the own entry depends on the login: a guest is found by the account's
        // user name, a Google player by the MD5 of "4711".
        const std::string id = isGuest ? g_mainApp->GetClientSettings().user : quobi::md5("4711");
        receiveFriendList({{.name = "Me", .fb_id = id, .jabber_id = gameServer().playerInfo().id}});
        // The second list repeats the id but leaves out name and address. These empty fields must
        // not overwrite what the first list has set.
        receiveFriendList({{.fb_id = id}});
        EXPECT_EQ(game().me().myBareJid(), gameServer().playerInfo().id);
        EXPECT_EQ(game().me().getMyName(), "Me");
        // The next pass saves a different login, and this takes effect only in a game that starts
        // anew.
        world.restart();
    }
}

TEST_F(Friends, GuestSendsTheirChosenNameToTheServerWhenTheFriendListArrives) {
    start();
    // The name is saved after the login is complete, so the game has not sent it yet. The presence
    // change then makes the server send a friend list, which is the occasion for publishing the
    // name.
    settings().setText(keys::kGuestNickName, "Quizzy");
    gameServer().triggerEvent(ServerEvent::FriendPresenceChange);
    world.processUntilIdle();
    EXPECT_EQ(gameServer().playerInfo().name, "Quizzy");
}

TEST_F(Friends, GuestKeepsTheirNameAndPictureWhenTheyInstallTheGameAgain) {
    start();
    EXPECT_THAT(gameServer().playerInfo().name, testing::StartsWith("Yquiz_"));
    game().me().setVcard("Anna", "avtar_9.png");
    world.processUntilIdle();

    // The condition accepts every entry, so all settings are gone, as after a new installation.
    // The name can then come only from the card that the server has kept.
    settings().removeIf([](std::string_view, std::string_view) { return true; });
    world.restart();
    start();
    EXPECT_EQ(gameServer().playerInfo().name, "Anna");
    EXPECT_EQ(game().me().getMyName(), "Anna");

    // The picture must survive the removal of old files as well, because the third login publishes
    // it once more.
    deleteOldFiles();
    world.restart();
    start();
    EXPECT_EQ(gameServer().playerInfo().name, "Anna");
    // Comparing inside EXPECT_TRUE keeps the binary content of the picture out of the message if
    // the check fails.
    EXPECT_TRUE(lastPublishedPhoto() == engine::readFile("avtar_9.png"));
}

// Earlier versions saved the path of the .jpg file, and may have deleted this file already.
TEST_F(Friends, GuestKeepsTheirPictureAfterAnUpdateOfTheGame) {
    // The saved path ends in .jpg in both passes. With ".png" the named file does not exist and
    // the game has to find the picture with the other ending; with ".jpg" the path is right. The
    // content names the type, so the last check shows which file was published.
    for (const std::string existingType : {".png", ".jpg"}) {
        const std::string picture = engine::writableFolder() + "me";
        ASSERT_TRUE(engine::writeFile(picture + existingType, "a " + existingType));
        settings().setText(keys::kGuestNickName, "Anna");
        settings().setText(keys::kGuestAvatar, picture + ".jpg");
        world.restart();
        start();
        // The first start has seen the old path by now. Cleaning up and starting again checks that
        // the picture is still found and was not deleted as an old file.
        deleteOldFiles();
        world.restart();
        start();
        EXPECT_EQ(lastPublishedPhoto(), "a " + existingType);
    }
}

TEST_F(Friends, MadeUpGuestNameIsPublishedOnlyInTheFirstLogin) {
    for (int login = 0; login < 3; ++login) {
        start();
        // The count continues across restarts. Staying at two in the second and third pass means
        // that these logins neither read nor publish the card.
        EXPECT_EQ(requestCount("quobi:game:vcards"), 2u) << "the first login reads the card and publishes the name";
        world.restart();
    }
}

TEST_F(Friends, GuestNameThatContainsTheDeviceIdIsReplacedAfterInstallingTheGameAgain) {
    start();
    // Leaves out the first five characters of the device id. The remainder is what must not appear
    // in a name.
    const std::string secret = g_mainApp->GetDeviceId().substr(5);
    game().me().setVcard("Yquiz_" + secret, "");  // earlier versions of the game made up such names
    world.processUntilIdle();

    // With the settings gone, the game sees the old name again on the server's card. It must make
    // up another name instead of adopting this one.
    settings().removeIf([](std::string_view, std::string_view) { return true; });
    world.restart();
    start();
    EXPECT_THAT(gameServer().playerInfo().name, testing::Not(testing::HasSubstr(secret)));
}

TEST_F(Leaderboards, RequireAFacebookLogin) {
    start();
    game().leaderboards().getLeaderBoard(true);
    world.processUntilIdle();
    // Joining both kinds of message makes the check independent of which one is used, and it would
    // also fail if a second text appeared.
    EXPECT_EQ(messageText() + timedMessageText(), "Login via Facebook to get the Leaderboard.");
}

TEST_F(Leaderboards, PanelUpdatesWithTheFriendListAndClosesOnASecondTap) {
    startWithFriends();
    // The alerts are opened first to check that the leaderboard takes their place.
    game().adminMessages().showAlertLayer();
    game().leaderboards().getLeaderBoard(true);
    world.processUntilIdle();
    EXPECT_EQ(game().panels().findOpenPanel(PanelKind::LeaderBoard)->node().parent(), game().screen().mainLayer());
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Alerts));
    // Four entries are the three friends and the own player.
    EXPECT_THAT(screens().leaderBoard.friends, SizeIs(4));
    EXPECT_TRUE(screens().wasCalled("LeaderBoard.updateGlobalLeaderboard()"));
    EXPECT_FALSE(game().leaderboards().getTopPlayersList().empty() ||
                 game().leaderboards().getPlayersAroundList().empty());

    gameServer().triggerEvent(ServerEvent::FriendPresenceChange);
    world.processUntilIdle();
    EXPECT_EQ(screens().callCount("LeaderBoard.reload()"), 1);
    // Counted before the second tap, to show that this tap closes the panel without asking the
    // server again.
    const std::size_t before = requestCount("leaderboard");
    game().leaderboards().getLeaderBoard(true);
    world.processUntilIdle();
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::LeaderBoard));
    EXPECT_EQ(requestCount("leaderboard"), before);
}

TEST_F(Leaderboards, RejectedRequestClosesTheLoadingNotice) {
    start();
    gameServer().refuseOnce("leaderboard", "Closed today");
    game().leaderboards().getLeaderBoard(true);
    // The refusal is prepared but not received yet, so the loading notice is still visible. After
    // the world has run, the server's reason must have replaced it.
    EXPECT_EQ(messageText(), "Loading");
    world.processUntilIdle();
    EXPECT_EQ(messageText() + timedMessageText(), "Closed today");
    EXPECT_THAT(game().leaderboards().leaderBoardInfo().friends, SizeIs(1));
}

TEST_F(Leaderboards, ReplyAddsAllPlayersExceptTheLocalOneToTheFriendList) {
    start();
    CFriendStore& store = g_mainApp->GetFriendStore();
    // Emptying the store first means that any friend found afterwards was added by the reply.
    store.ClearStore();
    // The first leader is the own player and must be skipped, so one friend remains. Ben is then
    // found by "ben", the part of his address before the @.
    gameServer().answerOnce("leaderboard", "<leader><user>" + gameServer().playerInfo().id +
                                               "</user></leader><leader><user>ben@quiz.test</user><name>Ben</name>"
                                               "<image>his picture</image></leader>");
    game().leaderboards().getLeaderBoard(false);
    world.processUntilIdle();
    ASSERT_THAT(store.GetFriendList(), SizeIs(1));
    EXPECT_EQ(store.GetFriend("ben")->getImageLink(), "his picture");
    // Being on the leaderboard does not make a player count as online.
    EXPECT_THAT(game().friends().onlinePlayers(), IsEmpty());
    EXPECT_TRUE(screens().wasCalled("lobby.AnimateHTHButton(0)"));
}

TEST_F(HeadToHead, RefreshUpdatesTheListOfOpponentsWithoutClosingDialogs) {
    startWithFriends();
    // The argument true asks for an update, which refreshes the rows of an open panel but opens
    // none.
    game().headToHead().sendHeadToHeadChallengeList(true);
    world.processUntilIdle();
    EXPECT_FALSE(game().panels().findPanel(PanelKind::HeadToHead)) << "an update does not open the panel";

    // An update directly after the request to open the panel must not cancel the opening,
    // whichever reply is handled last.
    game().headToHead().sendHeadToHeadChallengeList(false);
    game().headToHead().sendHeadToHeadChallengeList(true);
    world.processUntilIdle();
    ASSERT_THAT(screens().headToHeadRows, SizeIs(3));
    EXPECT_THAT(game().headToHead().getHTHbuttonAssetVector(), SizeIs(3));
    // A copy, because the update below replaces the rows while the player's id is still needed.
    const HeadToHeadLayerInfoStruct row = screens().headToHeadRows.front();
    EXPECT_FALSE(row.name.empty() || row.pictureUrl.empty() || row.level.empty());

    // Two dialogs of different kinds are open while the list updates, and both must remain. One
    // opponent goes offline meanwhile, so three rows become two.
    game().dialogs().showOkMessage("Still reading");
    const auto notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Still waiting");
    game().headToHead().sendHeadToHeadChallengeList(true);
    receiveFriendList({{.jabber_id = row.playerId, .status = "offline"}});
    world.processUntilIdle();
    EXPECT_THAT(screens().headToHeadRows, SizeIs(2));
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::HeadToHead));
    EXPECT_EQ(screens().dialogText(DialogSlot::OneButton) + ", " + messageText(), "Still reading, Still waiting");

    // The player gets a general text here instead of the server's reason, unlike with the
    // leaderboard. The button must also be enabled again after the failure.
    gameServer().refuseOnce("playertableinfo", "secret reason");
    game().headToHead().sendHeadToHeadChallengeList(false);
    world.processUntilIdle();
    EXPECT_EQ(timedMessageText(), "ERROR RETRIEVING INFO...");
    EXPECT_TRUE(screens().wasCalled("lobby.disableEnableHTHButton(1)"));
}

// What the player opens while a reply is still on its way. The test below runs once for each
// value.
enum class OpenScreen { Table, SettingsPanel };

class DelayedReply : public SocialTest, public testing::WithParamInterface<OpenScreen> {};

TEST_P(DelayedReply, OpensNoPanelAfterThePlayerHasOpenedSomethingElse) {
    startWithFriends();
    // A server topic, the call that sends its request, and the panel that a timely reply would
    // open.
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
            practice::ClientConnection* client = nullptr;
            // Keeps the request and its connection instead of answering, so the test can reply
            // after the player has moved on.
            gameServer().interceptOnce(topic, [&](practice::ClientConnection& from, const practice::Element& asked) {
                request = asked;
                client = &from;
            });
            ask();
            world.processUntilIdle();
            ASSERT_TRUE(client);
            GetParam() == OpenScreen::Table ? joinPublicTable() : game().panels().showSettingsLayer();
            // Both outcomes matter: a late refusal must not show its error, and a late answer must
            // not open its panel.
            refuses ? client->refuse(request, "<query><error>Busy</error></query>") : client->answer(request, "");
            world.processUntilIdle();
            EXPECT_FALSE(isPanelOpen(panel));
            EXPECT_EQ(isPanelOpen(PanelKind::Settings), GetParam() == OpenScreen::SettingsPanel);
            EXPECT_EQ(messageText() + timedMessageText(), "");
            // Returns to an empty lobby and lets the world run on, so that the next pass does not
            // start with this pass's table or panels.
            game().seatManager().leaveShownTableIfAny();
            game().navigation().goBackToGameSelection();
            game().panels().removeAllLayerPtrs();
            world.run(4);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(All, DelayedReply, testing::Values(OpenScreen::Table, OpenScreen::SettingsPanel),
                         [](const auto& info) { return info.param == OpenScreen::Table ? "AtATable" : "InAPanel"; });

TEST_F(Leaderboards, RejectedRequestShowsNoErrorDuringAGame) {
    start();
    playUntilFirstQuestion();
    // The refusal is prepared before the connection breaks, because the game asks for the
    // leaderboard again when it logs in. Waiting for the logout first makes sure that the new
    // login is the one observed.
    gameServer().refuseOnce("leaderboard", "Busy");
    gameServer().disconnect();
    ASSERT_TRUE(world.waitUntil([this] { return !game().me().isLoggedIn(); }));
    ASSERT_TRUE(world.runUntil([this] { return game().leaderboards().leaderBoardInfo().error == "Busy"; }));
    EXPECT_EQ(timedMessageText(), "");
}

TEST_F(Chat, AcceptsMessagesOnlyFromPlayersAtTheTable) {
    start();
    // There is no table yet, so this message must be dropped and must not appear after the player
    // joins one.
    receiveChatMessage("anna@quiz.test", "without a table");
    joinPublicTable();
    const std::string player = waitForOtherPlayer();
    const std::string node = buzz::Jid(player).node();
    const std::string table = game().table().currentTableId();
    game().chat().showChatLayer();

    // The first three senders are valid: the table with the player's full address, the table with
    // the name before the @, and the player directly from a device. The others lack a name, match
    // a name only in part, put a player's address behind a stranger's, or carry an error. Accepted
    // messages are all stored under the same player id, whatever form the sender had.
    receiveChatMessage(table + "/" + player, "by address");
    receiveChatMessage(table + "/" + node, "by node");
    receiveChatMessage(player + "/phone", "directly");
    receiveChatMessage(table, "nameless");
    receiveChatMessage(table + "/" + node.substr(1), "part of a name");
    receiveChatMessage("stranger@quiz.test/" + player, "in another's name");
    receiveChatMessage(table + "/" + player, "error:404", MessageReceivedType::Error);
    EXPECT_THAT(chatTexts(), ElementsAre("by address", "by node", "directly"));
    EXPECT_THAT(screens().chatMessages, Each(Field(&GameMessageStruct::sender, player)));
    EXPECT_FALSE(screens().wasCalled("lobby.animateChatButton()"));
}

TEST_F(Chat, StoresUnreadMessagesUntilTheChatPanelOpens) {
    start();
    joinPublicTable();
    const std::string player = waitForOtherPlayer();
    // At most 100 unread messages are kept. Of 1 to 150 the first 50 are dropped, so the oldest
    // left is 51. The button is animated for the first message and not again for the other 149.
    for (int number = 1; number <= 150; ++number) receiveChatMessage(player, std::to_string(number));
    EXPECT_EQ(screens().callCount("lobby.animateChatButton()"), 1);
    game().chat().showChatLayer();
    game().chat().turnChatExcalmationOff();
    ASSERT_THAT(screens().chatMessages, SizeIs(100));
    EXPECT_EQ(screens().chatMessages.front().content, "51");
    EXPECT_EQ(screens().chatMessages.front().msgType, GameMessageStruct::kUnread);

    // This second call closes the panel, so the next message is unread again and animates the
    // button. The third call opens the panel and adds this message to the 100 shown before.
    game().chat().showChatLayer();
    receiveChatMessage(player, "meanwhile");
    EXPECT_EQ(screens().callCount("lobby.animateChatButton()"), 2);
    game().chat().showChatLayer();
    EXPECT_THAT(screens().chatMessages, SizeIs(101));

    game().chat().sendGameMessage(game().me().myBareJid(), "Hello", game().table().currentTableId());
    world.processUntilIdle();
    EXPECT_EQ(gameServer().receivedStanzas("message").at(0)["body"].text, "Hello");
    // The message goes to the table, not to a single player.
    EXPECT_EQ(gameServer().receivedStanzas("message").at(0).attribute("to"), gameServer().playerInfo().table);
}

TEST_F(Chat, ButtonIsAnimatedForNewMessagesAtEveryTable) {
    start();
    int marks = 0;
    for (const auto& [type, code] : {std::pair("public", ""), std::pair("party", "1111")}) {
        joinTable(type, code);
        receiveChatMessage(waitForOtherPlayer(), "Hello");
        // The messages of the first table were never read. The mark they left must not suppress
        // the animation at the second table.
        EXPECT_EQ(screens().callCount("lobby.animateChatButton()"), ++marks);
        leaveTable();
    }
}

TEST_F(Chat, KeepsUnreadMessagesOfAPartyWhileThePlayerIsAtAnotherTable) {
    start();
    joinTable("party", "1111");
    receiveChatMessage(waitForOtherPlayer(), "Party");
    leaveTable();
    joinTable("public");
    receiveChatMessage(waitForOtherPlayer(), "Public game");
    leaveTable();
    // The same code leads back to the same party. Its unread message must still be there, and the
    // one from the public game must not be mixed in.
    joinTable("party", "1111");
    game().chat().showChatLayer();
    EXPECT_THAT(chatTexts(), ElementsAre("Party"));
}

TEST_F(Chat, DiscardsUnreadMessagesWhenTheAccountChanges) {
    saveGoogleLogin();
    start();
    const auto joinParty = [this] {
        game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
        EXPECT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
        return game().table().currentTableId();
    };
    const std::string party = joinParty();
    receiveChatMessage(waitForOtherPlayer(), "For Google's player");
    // The stream error ends the session of the Google player, and the game then logs in again.
    world.session().SignalLoggedOut(buzz::XmppEngine::ERROR_STREAM, 0, false);
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    world.processUntilIdle();
    // The table must be the same as before. Otherwise an empty chat would only prove that unread
    // messages are kept apart by table.
    ASSERT_EQ(joinParty(), party);
    game().chat().showChatLayer();
    EXPECT_THAT(chatTexts(), IsEmpty());
}

TEST_F(Chat, ShowsEmoticonsAndUsedPowerUpsDuringAGame) {
    start();
    playUntilFirstQuestion();
    const std::string player = waitForOtherPlayer();
    screens().clearRecords();
    receiveChatMessage(player, "3");
    // The text is split at the first "//" only, so the name of the power-up keeps its own slashes:
    // "50//50".
    receiveChatMessage(player, "used//50//50");
    // Once the result is shown, an emoticon has no place on the screen, so the "4" must leave no
    // call.
    screens().isResultShown = true;
    receiveChatMessage(player, "4");
    EXPECT_THAT(screens().calls, ElementsAre("play.addEmoticonChatToPageView(" + player + ", 3)",
                                             "play.addPowerUpUsedToPageView(" + player + ", 50//50)"));
}

TEST_F(Sharing, RetriesAFailedShareOnlyOnce) {
    start();
    const ShareViaHandler& sheet = *ShareViaHandler::getInstance();
    // Each new share gets one silent retry. In the first round the count stays at 0 after the
    // first error and is 1 after the second; in the second round it goes from 1 to 2.
    for (const int closed : {1, 2}) {
        game().sharing().callShareVia("source_party", "message=1234");
        sheet.signalOnShareError(ErrorCode::ShareFailed, "");
        EXPECT_EQ(screens().callCount("lobby.onShareClosed()"), closed - 1);
        sheet.signalOnShareError(ErrorCode::ShareFailed, "");
        EXPECT_EQ(screens().callCount("lobby.onShareClosed()"), closed);
    }
    // The remaining events are not retried. Each of the three closes the share at once, which
    // raises the count from 2 to 5.
    sheet.signalOnShareError(ErrorCode::NoWhatsApp, "");
    EXPECT_EQ(timedMessageText(), "Whatsapp is not installed.");
    sheet.signalOnShareCancel();
    sheet.signalOnShareError(ErrorCode::Other, "");
    EXPECT_EQ(screens().callCount("lobby.onShareClosed()"), 5);
}

TEST(NearbyParties, KeepOnlyTheNewestVersionOfEachParty) {
    const auto party = [](const char* name, const char* table, const char* time) {
        return NearbyPartyInfoStruct{"admin", name, "code", table, time, "yarvelquiz", "me"}.toMessage();
    };
    // The bar separates the fields, so a bar inside a name has to become a space. Otherwise the
    // fields after it would move by one.
    EXPECT_EQ(party("this|that", "t", "1000"), "admin|this that|code|t|1000|yarvelquiz|me|");
    // Each step gives a message, whether it is taken, and the names left afterwards. An entry is
    // replaced by a later time at the same table: D with 1001 removes A with 1000, while C with
    // 999 is too old. E has the same time as D but another name, so both stay. Refused are an
    // exact repetition, a time that is not a number, another game, a message that lacks a field,
    // and an empty text.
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
    NearbyParties parties;
    for (const auto& step : steps) {
        EXPECT_EQ(parties.addOrUpdateParty(step.text), step.taken) << step.text;
        std::string names;
        // Joining the names in list order checks the content and the order together.
        for (const std::string& text : parties.messages()) names += extNrbyPartyInfo(text)->partyName;
        EXPECT_EQ(names, step.names) << step.text;
    }
    // Removes D by its full message, which leaves B and E.
    parties.remove(party("D", "t", "1001"));
    EXPECT_THAT(parties.messages(), SizeIs(2));
}

}  // namespace
