/*
 * Checks the list of friends and their tables: which buttons a row offers, what a tap sends to the
 * server, and how the list behaves when it is refreshed, emptied or reopened. Most tests open the
 * panel by its button and then compare the rows on the screen with the requests that the server
 * received. The long list is given directly to the panel, and the rules for join requests are
 * tested without any screen.
 */
#include "controller/base/current_screen.h"
#include "controller/base/game_config.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "social/head_to_head_rules.h"
#include "social_test.h"

using testing::SizeIs;

namespace {

constexpr char kButton[] = "headtoheadbtn.png";
constexpr char kRequestTopic[] = "playertableinfo";

// Pixel waits at a party, Bolt plays at another party, and Sprocket is at no table.
class HeadToHeadList : public SocialTest {
protected:
    void openPanel() {
        ASSERT_TRUE(world.waitFor(kButton));
        world.tap(kButton);
        waitForAnimation();
        ASSERT_TRUE(isOpen(PanelKind::HeadToHead));
    }
    // The result is dereferenced without a check, so the panel must be open.
    HeadToHeadPanel& panel() { return *game().panels().findPanel<HeadToHeadPanel>(PanelKind::HeadToHead); }
};

TEST_F(HeadToHeadList, ShowsAJoinWatchOrInviteButtonForEachFriend) {
    openPanel();
    savePicture("hth-few");
    EXPECT_TRUE(findInRow("Pixel", "JOIN") && !findInRow("Pixel", "WATCH") && !findInRow("Pixel", "INVITE"));
    EXPECT_TRUE(findInRow("Pixel", std::to_string(game().config().getEnergyForParty())));
    EXPECT_TRUE(findInRow("Bolt", "JOIN") && findInRow("Bolt", "WATCH"));
    EXPECT_TRUE(findInRow("Sprocket", "INVITE") && !findInRow("Sprocket", "JOIN"));

    // A tap on the name of a friend at a party must not join. Only the button in the row does.
    world.tap("Pixel");
    EXPECT_THAT(gameServer().receivedStanzas("jointable"), SizeIs(0));
    world.tap(*findInRow("Pixel", "JOIN"));
    EXPECT_EQ(gameServer().playerInfo().party_code, "1111");
    EXPECT_TRUE(world.waitFor("chatbtn.png"));
    EXPECT_FALSE(isOpen(PanelKind::HeadToHead));
}

TEST_F(HeadToHeadList, WatchButtonOpensTheFriendsGameWithoutADialog) {
    openPanel();
    world.tap("WATCH");
    EXPECT_EQ(gameServer().playerInfo().party_code, "2222");
    ASSERT_TRUE(world.runUntil([this] { return game().screen().runningPlay() != nullptr; }));
    // A dialog could also appear shortly after the game has started, so the test gives it two more
    // seconds.
    world.run(2);
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Input));
}

TEST_F(HeadToHeadList, TapOnAFriendWhoIsNotPlayingSendsAPartyInvitation) {
    openPanel();
    // Sprocket is at no table, so here a tap on the name is enough and the INVITE button is not
    // needed.
    world.tap("Sprocket");
    world.run(1);
    ASSERT_THAT(gameServer().receivedStanzas("invitefriend"), SizeIs(1));
    EXPECT_EQ(gameServer().receivedStanzas("invitefriend")[0]["query"]["user"]["id"].text, "sprocket@bot.quiz.example");
}

TEST_F(HeadToHeadList, RefreshesEveryTenSecondsWhileOpen) {
    openPanel();
    game().dialogs().showOkMessage("Still reading");
    // Set after the panel was opened, so the answer is used by the first refresh and not by the
    // opening request. It names Bolt without a table, which turns WATCH into INVITE, and it leaves
    // out Pixel.
    gameServer().answerOnce(kRequestTopic, "<player><playerid>bolt@bot.quiz.example</playerid></player>");
    world.run(10);
    EXPECT_TRUE(findInRow("Bolt", "INVITE") && !world.shows("Pixel") && world.shows("Still reading"));

    game().panels().hideAnyOpenLayers();
    // Two more refreshes would fit into 21 seconds. The count stays at two, one request from
    // opening and one from the refresh, because a closed panel must not ask again.
    world.run(21);
    EXPECT_THAT(gameServer().receivedStanzas(kRequestTopic), SizeIs(2));
    openPanel();
    EXPECT_TRUE(findInRow("Bolt", "WATCH"));
}

TEST_F(HeadToHeadList, EmptyListCanBeClosedAndOpenedAgain) {
    gameServer().answerOnce(kRequestTopic, "");
    openPanel();
    savePicture("hth-empty");
    tapOutside();
    waitForAnimation();
    EXPECT_FALSE(isOpen(PanelKind::HeadToHead));
    openPanel();
}

TEST_F(HeadToHeadList, CanBeOpenedAgainAfterAllPanelsWereRemoved) {
    openPanel();
    game().panels().removeAllLayerPtrs();
    // Checked without waiting for an animation: this way of removing panels takes effect at once.
    ASSERT_FALSE(isOpen(PanelKind::HeadToHead));
    openPanel();
}

TEST_F(HeadToHeadList, LongListKeepsItsScrollPositionWhenRefreshed) {
    openPanel();
    std::vector<HeadToHeadLayerInfoStruct> rows;
    // Every fourth row has no table. The length of `worstString` goes through 0, 3, 6 and 9, and
    // substr() cuts the last one to the six letters that exist.
    for (int number = 0; number < 1000; ++number) {
        rows.push_back({.playerId = jidOf(number),
                        .tableId = number % 4 == 3 ? "" : "table",
                        .pictureUrl = number == 0 ? "" : portraitUrl(number),
                        .name = nameOf(number),
                        .worstString = std::string("YARVEL").substr(0, number % 4 * 3),
                        .tableType = "public",
                        .level = std::to_string(number)});
    }
    panel().setList(rows);
    savePicture("hth-many");
    // A weak pointer does not keep the row alive, so it becomes empty when the list releases rows
    // that were scrolled out of view.
    const engine::Weak<engine::ListRow> first = findRow("anna");
    ASSERT_TRUE(on_screen::scrollTo("Pal 30"));
    EXPECT_FALSE(first) << "a hidden row was not released";
    panel().setList(rows);
    EXPECT_TRUE(world.shows("Pal 30"));
}

TEST(HeadToHeadRules, JoinAPartyByCodeAndOtherTablesById) {
    const auto way = [](const char* type, const char* code) {
        return head_to_head::joinRequestFor({.tableId = "table", .tableType = type, .gameId = code});
    };
    // A public table is joined by its ID even if there is a code. A party uses its code "77" and
    // falls back to the ID without one. An unknown type is sent as a party, but with the table's
    // ID.
    EXPECT_EQ(way("public", "77"), (head_to_head::JoinTableRequest{"public", "table"}));
    EXPECT_EQ(way("party", "77"), (head_to_head::JoinTableRequest{"party", "77"}));
    EXPECT_EQ(way("party", ""), (head_to_head::JoinTableRequest{"party", "table"}));
    EXPECT_EQ(way("other", "77"), (head_to_head::JoinTableRequest{"party", "table"}));
}

}  // namespace
