/*
 * Checks the leaderboard's tab of friends, where players can be selected and invited, and its
 * global tab, which only shows rankings. Most tests set an answer for the server as XML, open the
 * panel or request the ranking, and then look at the rows. An answer serves a single request, so
 * it must be set before that request is sent. The last tests follow the pictures, which arrive
 * later than the rows.
 */
#include "controller/base/own_player.h"
#include "controller/content/player_pictures.h"
#include "controller/social/leaderboards.h"
#include "social_test.h"

using testing::SizeIs;

namespace {

constexpr char kHint[] = "SELECT AND CHALLENGE YOUR FRIENDS";

class Leaderboard : public SocialTest {
protected:
    void openPanel() {
        game().leaderboards().getLeaderBoard(true);
        waitForAnimation();
        ASSERT_TRUE(isOpen(PanelKind::LeaderBoard));
    }
    // Makes the XML of a leaderboard with `count` players. The player at `ownIndex` is the test's own player, and has
    // the name "Myself".
    std::string makeLeaderboard(const std::string& element, int count, int ownIndex) {
        std::string xml;
        for (int number = 0; number < count; ++number) {
            // Adds one XML element. The text is inserted as it is, so names and links must not
            // contain characters that have a meaning in XML.
            const auto field = [&xml](const std::string& name, const std::string& text) {
                xml += "<" + name + ">" + text + "</" + name + ">";
            };
            xml += "<" + element + ">";
            field("user", number == ownIndex ? game().me().myBareJid() : jidOf(number));
            field("name", number == ownIndex ? "Myself" : nameOf(number));
            field("rank", std::to_string(120000 + number));
            field("level", "12");
            // The first player gets a negative number, which also avoids a division by zero. The
            // others fall quickly: 1234567 for player 1, 1234 for player 10, and 0 from player 108
            // on.
            field("trophy", number == 0 ? "-3" : std::to_string(1234567 / (number * number * number)));
            field("image", portraitUrl(number));
            xml += "</" + element + ">";
        }
        return xml;
    }
    // The answer holds both lists, ten top players and `count` players around the own rank. An
    // `ownIndex` of -1 matches no row, so the own player is missing from the top list.
    void receiveRanking(int count, int ownIndex) {
        gameServer().answerOnce("globalleaderboard", makeLeaderboard("gleader_top", 10, -1) +
                                                         makeLeaderboard("gleader_around", count, ownIndex));
        game().leaderboards().getYarvelGlobalLeaderBoard();
        waitForAnimation();
    }
    static const engine::ListView& list() { return *on_screen::findNode<engine::ListView>(); }
    // Returns the upper edge of a row in the coordinates of the list, where y grows upwards. The
    // 100 is the height of a row, so a row at the very top gives the height of the list.
    static float topOfRow(std::string_view text) { return list().toNode(findRow(text)->toWorld({0, 100})).y; }
};

TEST_F(Leaderboard, SelectedFriendsAreInvitedToANewParty) {
    openPanel();
    savePicture("board-few");
    EXPECT_THAT(on_screen::findPictures("challenge_box.png"), SizeIs(3)) << "the player has no check box";
    // A tap on the player's own row must select nobody, and the second tap on Bolt takes back the
    // first. The hint must therefore still be there.
    world.tap(*findRow(gameServer().playerInfo().name));
    world.tap("Bolt");
    world.tap("Bolt");
    EXPECT_TRUE(world.shows(kHint) && !world.shows("Create Party"));

    world.tap("Sprocket");
    savePicture("board-ticked");
    EXPECT_TRUE(findInRow("Sprocket", "checkbox.png") && !world.shows(kHint));
    world.tap("Create Party");
    world.run(1);
    ASSERT_THAT(gameServer().receivedStanzas("invitefriend"), SizeIs(1));
    EXPECT_EQ(gameServer().receivedStanzas("invitefriend")[0]["query"]["user"]["id"].text, "sprocket@bot.quiz.example");
    EXPECT_TRUE(world.waitFor("chatbtn.png"));
}

TEST_F(Leaderboard, FriendsStaySelectedUntilTheTabChangesOrThePanelCloses) {
    openPanel();
    world.tap("Bolt");
    // New presence data updates the rows while Bolt is selected. His status may change, but his
    // check mark must stay.
    gameServer().triggerEvent(practice::ServerEvent::FriendPresenceChange);
    world.processUntilIdle();
    EXPECT_TRUE(findInRow("Sprocket", "offline_patch.png") && findInRow("Bolt", "online_patch.png"));
    EXPECT_TRUE(findInRow("Bolt", "checkbox.png"));
    world.run(4);

    world.tap("GLOBAL");
    world.tap("FRIENDS");
    EXPECT_TRUE(world.shows(kHint) && !world.shows("checkbox.png"));

    world.tap("Bolt");
    // Bolt is selected again first, so that closing the panel has a selection to clear.
    world.pressBack();
    waitForAnimation();
    openPanel();
    EXPECT_TRUE(world.shows(kHint) && !world.shows("checkbox.png") && !world.shows("Create Party"));
}

TEST_F(Leaderboard, GlobalTabShowsThePlayersOwnRankOrTheTopPlayers) {
    // Both the controller and the panel send this request.
    for (int times = 0; times < 2; ++times) gameServer().refuseOnce("globalleaderboard", "Later");
    openPanel();
    world.tap("GLOBAL");
    savePicture("board-loading");
    // While both requests are refused, the player's own row is already shown next to the loading
    // text.
    EXPECT_TRUE(world.shows("LOADING...") && findRow(gameServer().playerInfo().name));

    receiveRanking(5, 2);
    savePicture("board-ranking");
    // The rank comes from the XML: 120000 plus the index 2.
    EXPECT_TRUE(findInRow("Myself", "120002") && !world.shows("LOADING..."));
    world.tap("Myself");
    // Neither the own row nor another player's row can be selected in the global tab.
    world.tap("李小龍");
    EXPECT_FALSE(world.shows("challenge_box.png") || world.shows("Create Party"));

    world.tap("TOP PLAYERS");
    savePicture("board-top");
    EXPECT_TRUE(findInRow("anna", "1") && findInRow("anna", "0") && world.shows("Maximiliane vo.."));
    // The button names the list that is not shown. A new ranking brings back the list around the
    // own rank, and the button then says "TOP PLAYERS" again.
    EXPECT_TRUE(world.shows("MY RANKING"));
    receiveRanking(5, 2);
    EXPECT_TRUE(world.shows("Myself") && world.shows("TOP PLAYERS"));
}

TEST_F(Leaderboard, GlobalRankingScrollsToThePlayersOwnRank) {
    openPanel();
    world.tap("GLOBAL");
    const float view = list().height();
    // With 1000 players, a row in the middle is scrolled to a fixed height of 250. Near the ends
    // the list cannot scroll that far: player 0 is at the top, player 1 one row lower, and player
    // 999 has only its own 100 below its upper edge. Three players need no scrolling, so index 2
    // is 200 below the top.
    const struct {
        int count, own;
        float top;
    } cases[] = {{1000, 500, 250}, {1000, 0, view}, {1000, 1, view - 100}, {1000, 999, 100}, {3, 2, view - 200}};
    for (const auto& [count, own, top] : cases) {
        receiveRanking(count, own);
        ASSERT_TRUE(world.shows("Myself")) << own;
        EXPECT_NEAR(topOfRow("Myself"), top, 0.5f) << own;
    }
}

TEST_F(Leaderboard, RowNeverShowsThePictureOfAnotherPlayer) {
    gameServer().answerOnce("leaderboard",
                            makeLeaderboard("leader", 1000, 3) + "<leader><name>Faceless</name></leader>");
    openPanel();
    savePicture("board-many");
    auto& rows = *on_screen::findNode<engine::ListView>();
    // Jumps to the middle and then to the end while pictures are still being downloaded. A late
    // picture could then reach a row that now shows another player. Faceless has no picture of his
    // own, so any picture in his row would be wrong.
    rows.setOffset(rows.minOffset() * 0.5f);
    rows.setOffset(rows.maxOffset());
    // Downloads end in the order in which they began. When the last row has its picture, all other downloads have
    // ended.
    ASSERT_TRUE(world.waitUntil([] { return !findInRow("Pal 999", "defaultplayericon.png"); }));
    EXPECT_TRUE(findInRow("Faceless", "defaultplayericon.png"));
}

TEST_F(Leaderboard, NewPictureOfAPlayerRemainsAfterChangingTheTab) {
    gameServer().answerOnce("leaderboard", "<leader><user>" + jidOf(1) + "</user><name>Newcomer</name></leader>");
    openPanel();
    ASSERT_TRUE(findInRow("Newcomer", "defaultplayericon.png"));
    game().playerPictures().updatePictureInViews(jidOf(1), portraitUrl(1));
    EXPECT_TRUE(world.waitUntil([] { return !findInRow("Newcomer", "defaultplayericon.png"); }));
    world.tap("GLOBAL");
    world.tap("FRIENDS");
    // The answer of the server had no picture, so rows that are built again must get the new one
    // from somewhere other than that answer.
    EXPECT_TRUE(world.waitUntil([] { return !findInRow("Newcomer", "defaultplayericon.png"); }));
}

}  // namespace
