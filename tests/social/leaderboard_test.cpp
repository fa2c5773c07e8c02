#include "controller/base/own_player.h"
#include "controller/content/pictures.h"
#include "controller/social/leaderboards.h"
#include "social_test.h"

using testing::SizeIs;

namespace {

constexpr char kHint[] = "SELECT AND CHALLENGE YOUR FRIENDS";

class Leaderboard : public SocialTest {
protected:
    void open() {
        game().leaderboards().getLeaderBoard(true);
        letItSlide();
        ASSERT_TRUE(isOpen(PanelKind::LeaderBoard));
    }
    // Makes the XML of a leaderboard with `count` players. The player at `ownIndex` is the test's own player,
    // and has the name "Myself".
    std::string leaders(const std::string& element, int count, int own) {
        std::string xml;
        for (int number = 0; number < count; ++number) {
            const auto field = [&xml](const std::string& name, const std::string& text) {
                xml += "<" + name + ">" + text + "</" + name + ">";
            };
            xml += "<" + element + ">";
            field("user", number == own ? game().me().myBareJid() : jidOf(number));
            field("name", number == own ? "Myself" : nameOf(number));
            field("rank", std::to_string(120000 + number));
            field("level", "12");
            field("trophy", number == 0 ? "-3" : std::to_string(1234567 / (number * number * number)));
            field("image", portrait(number));
            xml += "</" + element + ">";
        }
        return xml;
    }
    void tellRanking(int count, int own) {
        house().answerOnce("globalleaderboard", leaders("gleader_top", 10, -1) + leaders("gleader_around", count, own));
        game().leaderboards().getYarvelGlobalLeaderBoard();
        letItSlide();
    }
    static const engine::ListView& list() { return *sight::findNode<engine::ListView>(); }
    static float topOfRow(std::string_view text) { return list().toNode(rowWith(text)->toWorld({0, 100})).y; }
};

TEST_F(Leaderboard, TickedFriendsAreCalledToANewParty) {
    open();
    savePicture("board-few");
    EXPECT_THAT(sight::findPictures("challenge_box.png"), SizeIs(3)) << "none for the player";
    world.tap(*rowWith(house().person().name));
    world.tap("Bolt");
    world.tap("Bolt");
    EXPECT_TRUE(world.shows(kHint) && !world.shows("Create Party"));

    world.tap("Sprocket");
    savePicture("board-ticked");
    EXPECT_TRUE(inRow("Sprocket", "checkbox.png") && !world.shows(kHint));
    world.tap("Create Party");
    world.run(1);
    ASSERT_THAT(house().heard("invitefriend"), SizeIs(1));
    EXPECT_EQ(house().heard("invitefriend")[0]["query"]["user"]["id"].text, "sprocket@bot.quiz.example");
    EXPECT_TRUE(world.waitFor("chatbtn.png"));
}

TEST_F(Leaderboard, TicksOutlastAFriendsLeavingButNotAnotherTabOrShowing) {
    open();
    world.tap("Bolt");
    house().send(practice::Surprise::FriendComesOrGoes);
    world.settle();
    EXPECT_TRUE(inRow("Sprocket", "offline_patch.png") && inRow("Bolt", "online_patch.png"));
    EXPECT_TRUE(inRow("Bolt", "checkbox.png"));
    world.run(4);

    world.tap("GLOBAL");
    world.tap("FRIENDS");
    EXPECT_TRUE(world.shows(kHint) && !world.shows("checkbox.png"));

    world.tap("Bolt");
    world.pressBack();
    letItSlide();
    open();
    EXPECT_TRUE(world.shows(kHint) && !world.shows("checkbox.png") && !world.shows("Create Party"));
}

TEST_F(Leaderboard, TheWorldIsLoadingThenShownAroundThePlayerOrFromTheTop) {
    // Both the controller and the panel send this request.
    for (int times = 0; times < 2; ++times) house().refuseOnce("globalleaderboard", "Later");
    open();
    world.tap("GLOBAL");
    savePicture("board-loading");
    EXPECT_TRUE(world.shows("LOADING...") && rowWith(house().person().name));

    tellRanking(5, 2);
    savePicture("board-ranking");
    EXPECT_TRUE(inRow("Myself", "120002") && !world.shows("LOADING..."));
    world.tap("Myself");
    world.tap("李小龍");
    EXPECT_FALSE(world.shows("challenge_box.png") || world.shows("Create Party"));

    world.tap("TOP PLAYERS");
    savePicture("board-top");
    EXPECT_TRUE(inRow("anna", "1") && inRow("anna", "0") && world.shows("Maximiliane vo.."));
    EXPECT_TRUE(world.shows("MY RANKING"));
    tellRanking(5, 2);
    EXPECT_TRUE(world.shows("Myself") && world.shows("TOP PLAYERS"));
}

TEST_F(Leaderboard, TheRankingScrollsToThePlayerAndLeavesNoEmptyBand) {
    open();
    world.tap("GLOBAL");
    const float view = list().height();
    const struct {
        int count, own;
        float top;
    } cases[] = {{1000, 500, 250}, {1000, 0, view}, {1000, 1, view - 100}, {1000, 999, 100}, {3, 2, view - 200}};
    for (const auto& [count, own, top] : cases) {
        tellRanking(count, own);
        ASSERT_TRUE(world.shows("Myself")) << own;
        EXPECT_NEAR(topOfRow("Myself"), top, 0.5f) << own;
    }
}

TEST_F(Leaderboard, ARowNeverShowsThePictureOfOneThatHasScrolledAway) {
    house().answerOnce("leaderboard", leaders("leader", 1000, 3) + "<leader><name>Faceless</name></leader>");
    open();
    savePicture("board-many");
    auto& rows = *sight::findNode<engine::ListView>();
    rows.setOffset(rows.minOffset() * 0.5f);
    rows.setOffset(rows.maxOffset());
    // Downloads end in the order in which they began. When the last row has its picture, all other downloads have
    // ended.
    ASSERT_TRUE(world.until([] { return !inRow("Pal 999", "defaultplayericon.png"); }));
    EXPECT_TRUE(inRow("Faceless", "defaultplayericon.png"));
}

TEST_F(Leaderboard, ANewPictureStaysWithItsPlayer) {
    house().answerOnce("leaderboard", "<leader><user>" + jidOf(1) + "</user><name>Newcomer</name></leader>");
    open();
    ASSERT_TRUE(inRow("Newcomer", "defaultplayericon.png"));
    game().pictures().spreadPicture(jidOf(1), portrait(1));
    EXPECT_TRUE(world.until([] { return !inRow("Newcomer", "defaultplayericon.png"); }));
    world.tap("GLOBAL");
    world.tap("FRIENDS");
    EXPECT_TRUE(world.until([] { return !inRow("Newcomer", "defaultplayericon.png"); }));
}

}  // namespace
