/*
 * Feeds prepared server replies and pushes to the relearning panels and checks what they show and
 * where closing them leads. One panel, the meter, shows statistics that the client requests; the
 * other, the summary popup, is opened by a push and counts down. Closing the popup during a game
 * gives up the table and leads to the meter, and closing the meter leads back to the lobby. The
 * tests share one fixture over empty scenes, under two names, and join a real relearning table
 * only where the seat matters.
 */
#include <gmock/gmock.h>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "engine/engine.h"
#include "protocol/store/store.h"
#include "results/relearning/knowledge_bar.h"
#include "screens/screen_world.h"
#include "session/jabber.h"
#include "world/simulate_push.h"

using namespace engine;
using testing::Contains;
using testing::IsSupersetOf;

namespace {

// A point in the corner of the screen, beside the panels. A tap here closes them, while a tap on
// their own texts does not.
constexpr Vec2 kOutside{3, 3};

class RelearningTest : public testing::Test {
protected:
    RelearningTest() { world.start(); }

    // Prepares the reply before asking for the data, because it is used for the next relearning
    // request. The flags go to the client and not into the reply, so one reply can be shown with
    // or without changes.
    void showMeter(const std::string& reply, bool showChanges = false, bool celebrate = false) {
        world.gameServer().answerOnce("relearning", reply);
        world.game().store().askForRelearningData(showChanges, celebrate);
        world.processUntilIdle();
    }

    // Opens the popup with fixed counts and the given countdown. The final half second counts
    // towards the countdown: after pushSummary(2) and one more second, 1.5 seconds have passed and
    // 1 is shown.
    void pushSummary(std::int64_t seconds, const std::string& skus = "") {
        world.gameServer().push("yarvel:iq:relearninggameplaypopupinfo",
                                "<attempted>30</attempted><correctlyanswered>21</correctlyanswered>"
                                "<moretocome>148</moretocome><time>" +
                                    std::to_string(seconds) + "</time><enable>" + skus + "</enable>");
        world.processUntilIdle();
        world.run(0.5f);
    }

    // Announces a complete product list, as the store connection would. An empty vector announces
    // an empty store.
    void setProducts(std::vector<ProductInfoStruct> products) {
        world.session().purchases().SignalProductList(
            std::make_shared<ProductAndOfferInfoStruct>(ProductAndOfferInfoStruct{.products = std::move(products)}));
    }

    // The game object exists only after the server's answer, so the helper waits for it before it
    // switches to the play scene.
    void startRelearningGame() {
        world.game().seatManager().joinPublicTable("relearning", "");
        ASSERT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }));
        world.game().navigation().showGamePlayScene();
        world.processUntilIdle();
    }

    bool isMeterOpen() { return world.game().panels().isPanelOpen(PanelKind::Relearning); }
    bool isPopupOpen() { return world.game().panels().isPanelOpen(PanelKind::RelearningPopup); }
    // The text must be on the screen, because the result of find is dereferenced unchecked.
    static float xOf(const char* text) { return TestStage::centerOf(*on_screen::find(text)).x; }

    ScreenWorld world{{.hasEmptyLobby = true, .hasEmptyPlayScene = true}};
};

using KnowledgeMeterPanel = RelearningTest;
using RelearningSummary = RelearningTest;

std::string makeCategories(std::initializer_list<const char*> data) {
    std::string fields;
    // The copy into a std::string is needed: a plain pointer could not be joined to the literal
    // with a plus sign.
    for (const std::string fraction : data) {
        fields += "<category_map_data><category>A</category><category_data>" + fraction +
                  "</category_data></category_map_data>";
    }
    return fields;
}

// The signs of the changes are part of the text. Seven categories are sent, one more than the test
// below expects to see.
const std::string kStatistics =
    "<total_seen>4821</total_seen><total_wrong>1377</total_wrong><total_correct>3444</total_correct>"
    "<total_wrong_change>-6</total_wrong_change><total_correct_change>+6</total_correct_change>"
    "<description>Take your time over ten questions. Those you have missed come first.</description>"
    "<button_text>START LEARNING</button_text>" +
    makeCategories({"2500/10000", "12/40", "999/1000", "310/455", "0/3", "87/120", "7/7"});

TEST(KnowledgeMeterBar, AbbreviatesThousandsInFractions) {
    // Thousands are cut off, not rounded: 1500/2300 becomes 1k/2k, and 999 stays as it is. A text
    // without exactly one slash is returned unchanged, so 5000 is not shortened.
    const std::pair<const char*, const char*> cases[] = {{"1500/2300", "1k/2k"},   {"999/1000", "999/1k"},
                                                         {"/1200", "/1k"},         {"5000", "5000"},
                                                         {"a/b/2000", "a/b/2000"}, {"", ""}};
    for (const auto& [data, shown] : cases) EXPECT_EQ(parseLabelData(data), shown);
}

TEST_F(KnowledgeMeterPanel, ShowsRelearningStatisticsAndStartsARelearningGame) {
    // Celebrating is requested without showing changes, and the particles must then stay away.
    showMeter(kStatistics, false, true);
    EXPECT_THAT(world.texts(), IsSupersetOf({"2k/10k", "87/120", "4821", "1377", "3444", "All Time Questions"}));
    EXPECT_FALSE(world.shows("7/7"));
    EXPECT_FALSE(world.shows("+6"));
    EXPECT_FALSE(on_screen::findNode<ParticleEffect>());
    world.savePicture("meter");

    world.tap("START LEARNING");
    EXPECT_FALSE(isMeterOpen());
    // The type is known right after the tap, but the game itself exists only when the server has
    // answered, so the next line waits.
    EXPECT_EQ(world.game().table().getGameType(), "relearning");
    EXPECT_TRUE(world.runUntil([this] { return world.game().table().currentGame() != nullptr; }, 10));
}

TEST_F(KnowledgeMeterPanel, BrieflyShowsHowTheStatisticsChangedAfterAGame) {
    showMeter(kStatistics, true, true);
    // Catches the changes while they are shown; after 6 more seconds they must be gone.
    world.run(0.8f);
    EXPECT_TRUE(on_screen::findNode<ParticleEffect>());
    // Each change has to appear near its own total, within 80 units horizontally, so that the two
    // cannot be mixed up.
    EXPECT_NEAR(xOf("-6"), xOf("1377"), 80);
    EXPECT_NEAR(xOf("+6"), xOf("3444"), 80);
    world.savePicture("meter-changes");
    world.run(6);
    EXPECT_FALSE(world.shows("+6"));
}

TEST_F(KnowledgeMeterPanel, ShowsPlaceholdersForMissingStatistics) {
    showMeter("<total_wrong>5</total_wrong><total_correct>9</total_correct>" + makeCategories({"abc", "", "1/2"}));
    // The count must match exactly, so a surplus placeholder fails the test as well as a missing
    // one.
    EXPECT_THAT(world.texts(), Contains("NA").Times(4));
    // Twice in the third box, once in the description, and once on the button.
    EXPECT_THAT(world.texts(), Contains("No_Data").Times(4));
    EXPECT_LT(xOf("Incorrect Answers"), 0.3f * visibleSize().width);
    world.savePicture("meter-sparse");
}

TEST_F(KnowledgeMeterPanel, StartButtonIsBlockedWhileTheServersNoticeIsShown) {
    showMeter(kStatistics + "<popup_visible>1</popup_visible><popup_text>Play a few more games first, so that we " +
              "know what you would like to learn again.</popup_text>");
    world.savePicture("meter-notice");
    world.tap("START LEARNING");
    EXPECT_TRUE(isMeterOpen());
    world.tap("GO BACK");
    EXPECT_FALSE(isMeterOpen());
    // Neither the blocked tap nor closing the notice may ask the server for a table.
    EXPECT_TRUE(world.gameServer().receivedStanzas("jointable").empty());
}

TEST_F(KnowledgeMeterPanel, ReturnsToTheLobbyWhenClosedAfterAGame) {
    showMeter(kStatistics);
    // A tap inside the panel must not close it, in contrast to the tap outside that follows.
    world.tap("4821");
    EXPECT_TRUE(isMeterOpen());
    world.tapAt(kOutside);
    EXPECT_FALSE(isMeterOpen());

    startRelearningGame();
    // The same panel now lies over a game, so closing it must also end that game and change the
    // scene.
    showMeter(kStatistics, true);
    world.pressBack();
    EXPECT_TRUE(world.runUntil([] { return controller().screen().runningLobby() != nullptr; }, 3));
    EXPECT_FALSE(world.game().table().currentGame());
}

TEST_F(RelearningSummary, ClosesWhenItsCountdownEnds) {
    // With the half second in pushSummary, the checks come at 0.5, 1.5 and 2.5 seconds, well
    // between the ticks. At the last one the popup has closed without opening the meter.
    pushSummary(2);
    EXPECT_THAT(world.texts(), IsSupersetOf({"30", "21", "148", "     00    00    02     "}));
    world.run(1);
    EXPECT_TRUE(world.shows("00    00    01"));
    world.run(1);
    EXPECT_FALSE(isPopupOpen());
    EXPECT_FALSE(isMeterOpen());
}

TEST_F(RelearningSummary, CountdownShowsDaysAsHoursAndStopsAtZero) {
    // Two ticks have passed at the check: 90063 becomes 90061 seconds, which is 25 hours, 1 minute
    // and 1 second. A countdown that starts at zero or below does not close the popup but stays at
    // zero.
    const std::pair<std::int64_t, const char*> cases[] = {
        {90'063, "25    01    01"}, {3'600'002, "1000    00    00"}, {0, "00    00    00"}, {-5, "00    00    00"}};
    for (const auto& [seconds, twoSecondsLater] : cases) {
        pushSummary(seconds);
        world.run(2);
        EXPECT_TRUE(world.shows(twoSecondsLater)) << seconds;
        world.savePicture("summary-" + std::to_string(seconds));
    }
}

TEST_F(RelearningSummary, PlayerLeavesTheTableWhenTheSummaryIsClosedDuringAGame) {
    startRelearningGame();
    pushSummary(600);
    world.tap("Come back again after...");
    EXPECT_TRUE(isPopupOpen());
    world.tapAt(kOutside);
    EXPECT_TRUE(isMeterOpen());
    // Closing the popup gives up the seat at once, before the meter is closed.
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
}

TEST_F(KnowledgeMeterPanel, OffersToReturnToTheLobbyWhenTheServerRefusesTheStatistics) {
    startRelearningGame();
    pushSummary(600);
    // Closing the popup requests the statistics, so the refusal has to be in place before the tap.
    world.gameServer().refuseOnce("relearning", "The owl has lost its notes.");
    world.tapAt(kOutside);
    EXPECT_TRUE(world.shows("The owl has lost its notes."));
    world.savePicture("relearning-refused");
    world.tap("GO BACK");
    EXPECT_TRUE(world.runUntil([] { return controller().screen().runningLobby() != nullptr; }, 3));
}

TEST_F(RelearningSummary, ClosesWhenThePlayerCancelsAPurchase) {
    startRelearningGame();
    // Without an open popup the signal must change nothing: the meter stays closed and the player
    // keeps the seat. The second signal below meets an open popup and has the same effect as
    // closing it by hand.
    world.session().purchases().SignalPurchaseError("");
    world.processUntilIdle();
    EXPECT_FALSE(isMeterOpen());
    EXPECT_NE(world.gameServer().playerInfo().table, "");

    pushSummary(600);
    world.session().purchases().SignalPurchaseError("");
    world.processUntilIdle();
    EXPECT_TRUE(isMeterOpen());
    EXPECT_FALSE(isPopupOpen());
    EXPECT_EQ(world.gameServer().playerInfo().table, "");
}

TEST_F(RelearningSummary, ListsItsProductsInTheOrderOfTheStore) {
    // The store lists day before week, but the push names week first. The row for day must still
    // be higher, which means a larger y. Coins is not in the push and unknown is not in the store,
    // so neither gets a row.
    setProducts({{.productId = "day", .price = "$0.99", .title = "Unlimited: 24 hours (Yarvel Quiz)"},
                 {.productId = "coins", .price = "$5", .title = "Coins: many"},
                 {.productId = "week", .price = "₹ 1,299.00", .title = "Unlimited learning: 7 days"}});
    pushSummary(3725, "<sku>week</sku><sku>day</sku><sku>unknown</sku>");
    // Emptying the store afterwards must not disturb the popup, whose rows can still be tapped.
    setProducts({});
    world.savePicture("summary");
    EXPECT_GT(TestStage::centerOf(*on_screen::find("24 HOURS")).y,
              TestStage::centerOf(*on_screen::find("Unlimited learning")).y);
    EXPECT_FALSE(on_screen::scrollTo("MANY"));

    world.tap("7 DAYS");
    EXPECT_EQ(world.playCount("ButtonTap"), 1);
    // The purchase may already have been cancelled by the time of the check, so either text is
    // accepted.
    EXPECT_TRUE(world.shows("Processing Your Request") || world.shows("Purchase Cancelled"));
}

TEST_F(RelearningSummary, ProductPictureStaysInItsRowWhenScrolling) {
    std::vector<ProductInfoStruct> products;
    std::string skus;
    for (const std::string id : {"a", "b", "c", "d", "e", "f", "g"}) {
        products.push_back({.productId = id, .price = "$1", .title = "Pack " + id + ": one"});
        skus += "<sku>" + id + "</sku>";
    }
    setProducts(products);
    // Borrows a picture address that the client already knows and assigns it to product a alone.
    const std::string picture = world.game().store().getProductIdURlVector().at(0).url;
    simulatePush(ProductIdUrlInfo{{{"a", picture}}});
    pushSummary(600, skus);

    const auto defaultIcons = [] { return on_screen::findPictures("yq_rl_unlimited-icon.png").size(); };
    const auto plates = [] { return on_screen::findPictures("yq_ui_power_ui_item_holder.png").size(); };
    // Loading takes time. When it is done, exactly one visible row shows something other than the
    // default icon.
    EXPECT_TRUE(world.waitUntil([&] { return defaultIcons() == plates() - 1; }));
    world.savePicture("summary-pictures");
    for (const char* later : {"Pack e", "Pack f", "Pack g"}) {
        ASSERT_TRUE(on_screen::scrollTo(later));
        // Row a has scrolled out of view, so every visible row must have the default icon again. A
        // picture carried along into another row would make the counts differ.
        EXPECT_EQ(defaultIcons(), plates());
    }
}

TEST_F(KnowledgeMeterPanel, SpecialOfferDoesNotOpenBeforeThePlayerReturnsToTheLobby) {
    setProducts({{.productId = "com.quobi.power.offer.small", .price = "$1"}});
    startRelearningGame();
    showMeter(kStatistics, true);
    world.gameServer().triggerEvent(practice::ServerEvent::SpecialOffer);
    // Gives the offer time to open wrongly over the meter before the checks.
    world.run(0.5f);
    EXPECT_TRUE(isMeterOpen());
    EXPECT_FALSE(world.shows("You are running out of power ups"));
    world.pressBack();
    EXPECT_TRUE(world.waitFor("You are running out of power ups", 5));
    EXPECT_TRUE(world.game().screen().runningLobby());
}

}  // namespace
