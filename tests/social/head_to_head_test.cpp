#include "controller/base/current_screen.h"
#include "controller/base/game_config.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "social/head_to_head_rules.h"
#include "social_test.h"

using testing::SizeIs;

namespace {

constexpr char kButton[] = "headtoheadbtn.png";
constexpr char kTopic[] = "playertableinfo";

// Pixel waits at a party, Bolt plays at another party, and Sprocket is at no table.
class HeadToHead : public SocialTest {
protected:
    void open() {
        ASSERT_TRUE(world.waitFor(kButton));
        world.tap(kButton);
        letItSlide();
        ASSERT_TRUE(isOpen(PanelKind::HeadToHead));
    }
    HeadToHeadPanel& panel() { return *game().panels().findPanel<HeadToHeadPanel>(PanelKind::HeadToHead); }
};

TEST_F(HeadToHead, OffersWhatFitsEachFriendAndOnlyButtonsJoin) {
    open();
    savePicture("hth-few");
    EXPECT_TRUE(inRow("Pixel", "JOIN") && !inRow("Pixel", "WATCH") && !inRow("Pixel", "INVITE"));
    EXPECT_TRUE(inRow("Pixel", std::to_string(game().config().getEnergyForParty())));
    EXPECT_TRUE(inRow("Bolt", "JOIN") && inRow("Bolt", "WATCH"));
    EXPECT_TRUE(inRow("Sprocket", "INVITE") && !inRow("Sprocket", "JOIN"));

    world.tap("Pixel");
    EXPECT_THAT(house().heard("jointable"), SizeIs(0));
    world.tap(*inRow("Pixel", "JOIN"));
    EXPECT_EQ(house().person().party_code, "1111");
    EXPECT_TRUE(world.waitFor("chatbtn.png"));
    EXPECT_FALSE(isOpen(PanelKind::HeadToHead));
}

TEST_F(HeadToHead, WatchingAsksNoQuestion) {
    open();
    world.tap("WATCH");
    EXPECT_EQ(house().person().party_code, "2222");
    ASSERT_TRUE(world.runUntil([this] { return game().screen().runningPlay() != nullptr; }));
    world.run(2);
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Input));
}

TEST_F(HeadToHead, ATapOnAFriendWithoutATableInvitesToANewParty) {
    open();
    world.tap("Sprocket");
    world.run(1);
    ASSERT_THAT(house().heard("invitefriend"), SizeIs(1));
    EXPECT_EQ(house().heard("invitefriend")[0]["query"]["user"]["id"].text, "sprocket@bot.quiz.example");
}

TEST_F(HeadToHead, RefreshesEveryTenSecondsWhileOpenAndDisturbsNothing) {
    open();
    game().dialogs().acknowledge("Still reading");
    house().answerOnce(kTopic, "<player><playerid>bolt@bot.quiz.example</playerid></player>");
    world.run(10);
    EXPECT_TRUE(inRow("Bolt", "INVITE") && !world.shows("Pixel") && world.shows("Still reading"));

    game().panels().hideAnyOpenLayers();
    world.run(21);
    EXPECT_THAT(house().heard(kTopic), SizeIs(2));
    open();
    EXPECT_TRUE(inRow("Bolt", "WATCH"));
}

TEST_F(HeadToHead, ClosingAnEmptyListGivesTheLobbysButtonBack) {
    house().answerOnce(kTopic, "");
    open();
    savePicture("hth-empty");
    tapOutside();
    letItSlide();
    EXPECT_FALSE(isOpen(PanelKind::HeadToHead));
    open();
}

TEST_F(HeadToHead, AListThatIsTakenAwayGivesTheLobbysButtonBackToo) {
    open();
    game().panels().removeAllLayerPtrs();
    ASSERT_FALSE(isOpen(PanelKind::HeadToHead));
    open();
}

TEST_F(HeadToHead, ALongListKeepsItsPlaceAndLeavesNothingBehind) {
    open();
    std::vector<HeadToHeadLayerInfoStruct> rows;
    for (int number = 0; number < 1000; ++number) {
        rows.push_back({.playerId = jidOf(number),
                        .tableId = number % 4 == 3 ? "" : "table",
                        .pictureUrl = number == 0 ? "" : portrait(number),
                        .name = nameOf(number),
                        .worstString = std::string("YARVEL").substr(0, number % 4 * 3),
                        .tableType = "public",
                        .level = std::to_string(number)});
    }
    panel().setList(rows);
    savePicture("hth-many");
    const engine::Weak<engine::ListRow> first = rowWith("anna");
    ASSERT_TRUE(sight::scrollTo("Pal 30"));
    EXPECT_FALSE(first) << "a row without a picture stays alive";
    panel().setList(rows);
    EXPECT_TRUE(world.shows("Pal 30"));
}

TEST(HeadToHeadRules, APartyIsJoinedByItsCodeAndAnyOtherTableByItsId) {
    const auto way = [](const char* type, const char* code) {
        return head_to_head::wayTo({.tableId = "table", .tableType = type, .gameId = code});
    };
    EXPECT_EQ(way("public", "77"), (head_to_head::Way{"public", "table"}));
    EXPECT_EQ(way("party", "77"), (head_to_head::Way{"party", "77"}));
    EXPECT_EQ(way("party", ""), (head_to_head::Way{"party", "table"}));
    EXPECT_EQ(way("other", "77"), (head_to_head::Way{"party", "table"}));
}

}  // namespace
