/*
 * Plays the bidding on categories against a practice server, and compares the coins on the screen,
 * the bids that the server receives and the rows of the page. A tap deducts coins at once, but the
 * bids go out together in one request shortly before the deadline, so the tests let time pass with
 * run or step before they look at the server. The first three tests let the world lead them to a
 * bidding. Those with the Bidding fixture send the table's messages themselves and so control the
 * categories, the deadline and the selection. The last test uses CategoryBids without a page.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/overlays/dialogs.h"
#include "engine/device/device_clock.h"
#include "lobby/bidding/bidding_page.h"
#include "lobby/bidding/category_bids.h"
#include "lobby/lobby_kit.h"
#include "lobby_world.h"
#include "table/yarvel_animations.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr char kCategoryRowPicture[] = "categories.png";

// Returns the picture in the row with this index. Rows are counted from the top.
Node& pictureInRow(int index, const char* pictureName) {
    // World y grows upwards, so the greatest y comes first. The index counts just the rows that
    // show this picture, and at() throws if there are too few.
    std::vector<Node*> found = on_screen::findPictures(pictureName);
    std::ranges::sort(found, std::greater(), [](Node* node) { return TestStage::centerOf(*node).y; });
    return *found.at(index);
}

// Returns the bids that the server has received, each as "CATEGORY AMOUNT", in the order of the requests.
std::vector<std::string> receivedBids(LobbyWorld& world) {
    std::vector<std::string> bids;
    for (const auto& request : world.gameServer().receivedStanzas("bid")) {
        for (const auto& bid : request["query"].children) {
            if (bid.name == "bid") bids.push_back(bid["category"].text + " " + bid["amount"].text);
        }
    }
    return bids;
}

// A player with 5,000 coins waits at a table. The test itself sends the categories on which the player can bid.
class Bidding : public testing::Test {
protected:
    void SetUp() override { world.goToMatchMaking(); }

    static std::string makeCategory(const std::string& name, const std::string& previousBid = "") {
        return makeElement("category", makeElement("name", name) + makeElement("previous_bid_amt", previousBid));
    }
    // The timeout is sent in milliseconds, so 10 becomes 10000, and negative seconds give a
    // deadline that has passed. The list length is sent as given and may differ from the number of
    // categories.
    void offerCategories(const std::string& categories, int listLength, int seconds = 10) {
        world.pushFromTable("broadcast:bidcategory",
                            makeElement("listlength", std::to_string(listLength)) + makeElement("bidvalue", "100") +
                                makeElement("timeout", std::to_string(1000 * seconds)) + categories);
    }
    void offerFiveCategories() {
        offerCategories(
            makeCategory("A1") + makeCategory("B2") + makeCategory("C3") + makeCategory("D4") + makeCategory("E5"), 5);
    }
    // Imitates the table state that a returning player receives. It offers A1 alone, with a
    // balance of 5,000 and no previous bid, so a bid that is still deducted afterwards was kept by
    // the game. Half a second has passed when this returns.
    void rejoinBidding(const std::string& fields, int seconds = 10) {
        world.pushFromTable(
            "tableinfo", makeElement("type", "public") + makeElement("tablestate", "broadcast_bid") +
                             makeElement("money", "5000") + fields +
                             makeElement("categorys", makeElement("listlength", "1") + makeElement("bidvalue", "100") +
                                                          makeElement("timeout", std::to_string(1000 * seconds)) +
                                                          makeCategory("A1")));
        world.run(0.5f);
    }
    // Makes the server's time reply take this long. The game requests the time when the table announces a game.
    void announceGameWithSlowConnection(double replySeconds) {
        // A probability of 1 and equal limits make the delay exact.
        world.gameServer().setFaultMode({.probability = 1,
                                         .faults = {practice::Fault::DelayRequest},
                                         .topic = "game:iq:getgameservertime",
                                         .min_request_delay_seconds = replySeconds,
                                         .max_request_delay_seconds = replySeconds});
        world.pushFromTable("broadcast:gameinfo", "");
        // The extra 0.2 seconds let the delayed reply arrive before the test goes on.
        world.run(static_cast<float>(replySeconds) + 0.2f);
    }
    void sendFinalCategories(std::initializer_list<const char*> names) {
        std::string fields = makeElement("totalvalue", "2300");
        for (const char* name : names)
            fields += makeElement("category", makeElement("name", name) + makeElement("amount", "700"));
        world.pushFromTable("broadcast:finalcategory", fields);
    }

    LobbyWorld world{LobbyWorld::withoutRobots()};
};

TEST(BiddingPage, SendsBidsAndThenShowsTheServersCoinBalance) {
    LobbyWorld world;
    world.goToBidding();
    const auto offered = world.game().table().currentGame()->bidding().biddingCategories;
    // Each tap bids 50 coins: 150 on row 0, 50 on row 2 and 50 on row 4. Undo pictures are counted
    // among the rows with a bid, so index 2 below is row 4. What remains is 100 + 50, and 5,000 -
    // 150 = 4,850.
    for (const int row : {0, 0, 0, 2, 4}) world.tap(pictureInRow(row, kCategoryRowPicture));
    world.tap(pictureInRow(0, "undo.png"));
    world.tap(pictureInRow(2, "undo.png"));
    world.run(0.5f);
    // The first disabled undo button belongs to row 1, which has no bid, so this tap must change
    // nothing.
    world.tap(pictureInRow(0, "undo_disabled.png"));
    world.savePicture("bidding");
    EXPECT_TRUE(world.shows("4,850"));
    EXPECT_THAT(receivedBids(world), IsEmpty());

    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    EXPECT_THAT(receivedBids(world), ElementsAre(offered[0].name + " 100", offered[2].name + " 50"));
    // The server's balance is below the locally computed 4,850 by now, so the next check tells the
    // two apart.
    EXPECT_LT(world.gameServer().playerInfo().coins, 4850);
    EXPECT_EQ(world.shownCoins(), world.gameServer().playerInfo().coins);

    world.run(5.5f);
    world.savePicture("bidding-chosen");
    EXPECT_EQ(world.countPictures(kCategoryRowPicture), 3);
    EXPECT_EQ(world.countPictures("checkmark.png"), 3);
}

TEST(BiddingPage, KeepsTheBidsWhenThePlayerCancelsTheRetryDialogAndLogsInAgain) {
    LobbyWorld world;
    world.goToBidding();
    const std::string category = world.game().table().currentGame()->bidding().biddingCategories.front().name;
    world.tap(pictureInRow(0, kCategoryRowPicture));
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    ASSERT_TRUE(world.waitFor("Check your internet connection"));
    world.tap("Cancel");
    EXPECT_TRUE(world.shows(kPlayButton));
    // The bid of 50 was not sent yet, so the full balance returns. After the next login the same
    // bidding goes on, and the bid is deducted again.
    EXPECT_EQ(world.shownCoins(), 5000);

    world.xmppServer().acceptConnections();
    world.setNetwork(true);
    ASSERT_TRUE(world.waitFor("BID NOW"));
    EXPECT_EQ(world.shownCoins(), 4950);
    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    EXPECT_THAT(receivedBids(world), ElementsAre(category + " 50"));
}

TEST(BiddingPage, TapOnTheOwnPortraitOpensTheOwnProfile) {
    LobbyWorld world;
    world.goToBidding();
    world.tapAt({visibleSize().width / 2, 115});
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Info));
    EXPECT_EQ(world.gameServer().receivedStanzas("playerinfo").back()["query"]["player"].text,
              world.game().me().myBareJid());
}

TEST_F(Bidding, CoinsReservedForTheTicketCannotBeSpentOnBids) {
    // Of 5,000 coins the ticket holds back 4,900. The first tap uses the remaining 100; the second
    // is refused and opens the question about more coins. The shown balance includes bids but not
    // the ticket, so it stays at 4,900.
    const std::string me = makeElement("playerid", world.game().me().myBareJid()) + makeElement("ticketcost", "4900");
    world.pushFromTable("broadcast:gameinfo", makeElement("players", makeElement("player", me)));
    offerFiveCategories();
    world.tap("A1");
    world.tap("A1");
    EXPECT_EQ(world.shownCoins(), 4900);
    EXPECT_TRUE(world.shows("You are running out of coins. Get more coins"));
    world.tap("Yes");
    EXPECT_EQ(world.game().store().getCoinStoreSource(), "low chips Popup");
}

TEST_F(Bidding, CoinsReservedForTheTicketCannotBeSpentOnBidsAfterRejoining) {
    rejoinBidding(makeElement("ticketcost", "4900"));
    world.tap("A1");
    world.tap("A1");
    EXPECT_EQ(world.shownCoins(), 4900);
    EXPECT_TRUE(world.shows("You are running out of coins. Get more coins"));
}

TEST_F(Bidding, BidsStayDeductedWhenTheServerSendsANewBalance) {
    offerFiveCategories();
    world.tap("A1");
    world.pushFromTable("updatemoney", makeElement("money", "7000"));
    // The new balance does not include the unsent bid: 7,000 - 100 = 6,900.
    EXPECT_EQ(world.shownCoins(), 6900);
    world.tap("undo.png");
    EXPECT_EQ(world.shownCoins(), 7000);
}

TEST_F(Bidding, RefundsTheBidsWhenTheTableCloses) {
    offerFiveCategories();
    world.tap("A1");
    world.pushFromTable("tableupdate", makeElement("kill", "This table has closed."));
    EXPECT_EQ(world.shownCoins(), 5000);
}

TEST_F(Bidding, RefundsTheBidsWhenThePlayerLeavesTheTable) {
    offerFiveCategories();
    world.tap("A1");
    world.tap(kBackButton);
    world.tap("Yes");
    ASSERT_TRUE(world.waitFor(kPlayButton));
    EXPECT_EQ(world.shownCoins(), 5000);
}

TEST_F(Bidding, SendsTheBidsExactlyOnceWhenALongFrameSkipsTheLastSecond) {
    offerFiveCategories();
    world.tap("B2");
    world.run(7.5f);
    EXPECT_EQ(world.requestCount("bid"), 0);
    // One single frame leads from 7.5 to 9.8 of the 10 seconds, so no frame falls on the start of
    // the last second.
    world.step(2.3f);
    world.processUntilIdle();
    EXPECT_THAT(receivedBids(world), ElementsAre("B2 100"));

    offerFiveCategories();
    world.run(13);
    EXPECT_EQ(world.requestCount("bid"), 2) << "the second category list is answered even without bids";
}

TEST_F(Bidding, SendsTheBidsEarlierOverASlowConnection) {
    announceGameWithSlowConnection(3);
    offerFiveCategories();
    world.tap("A1");
    // After 7 of 10 seconds the bids are out already, because the time reply took 3 seconds.
    // Without that delay, nothing is sent even after 7.5 seconds, as the test above shows.
    world.run(7);
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100"));

    // The player returns to the table after the countdown, but before the end of the bidding.
    world.run(1.5f);
    // The new table state leaves one second and lists no previous bid, so the kept bid is sent a
    // second time.
    rejoinBidding("", 1);
    EXPECT_EQ(world.shownCoins(), 4900);
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100", "A1 100"));
}

// The countdown has already ended when the player returns, because the connection is slow.
TEST_F(Bidding, SendsEarlierBidsEvenIfThePageTakesLongToOpen) {
    announceGameWithSlowConnection(6);
    lobby::BiddingPage page(world.lobby());
    // 3 seconds remain, fewer than the 6 that the time reply took. The previous bid of 100 must go
    // out although the page is shown one second after the start.
    page.startBidding({{{.name = "A1", .previousBidAmount = "100"}}, 1}, lobby::monotonicSeconds() + 3);
    world.step(1);
    page.showBidding();
    world.processUntilIdle();
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100"));
}

TEST_F(Bidding, StaysOpenWhenThePhoneCorrectsItsClock) {
    offerFiveCategories();
    // The clock jumps 10 minutes ahead, far beyond the 10 seconds of bidding. The bidding stays
    // open just if its deadline does not depend on the time of day.
    const TestClock corrected(unixTime() + 600);
    world.run(2);
    world.tap("A1");
    EXPECT_EQ(world.shownCoins(), 4900);
}

TEST_F(Bidding, TapsOnCategoriesCostNothingAfterTheBidsWereSent) {
    offerFiveCategories();
    world.tap("B2");
    ASSERT_TRUE(world.runUntil([&] { return world.requestCount("bid") == 1; }));
    world.tap("C3");
    world.tap("undo.png");
    EXPECT_EQ(world.shownCoins(), 4900);
}

TEST_F(Bidding, AcceptsNoBidsAfterTheDeadline) {
    offerCategories(makeCategory("A1"), 1, -3);
    world.tap("A1");
    world.run(3);
    EXPECT_EQ(world.shownCoins(), 5000);
    EXPECT_EQ(world.requestCount("bid"), 0);
}

TEST_F(Bidding, ListsOnlyReceivedCategoriesWhenTheListLengthIsWrong) {
    // The smaller count limits the rows: 9 announced and 2 received give 2, while 1 announced and
    // 2 received give 1. Names appear in capitals, and an empty name is replaced by its position
    // in the list.
    offerCategories(makeCategory("a1") + makeCategory(""), 9);
    EXPECT_EQ(world.countPictures(kCategoryRowPicture), 2);
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"A1", "CATEGORY 2"}));
    offerCategories(makeCategory("a1") + makeCategory("b2"), 1);
    EXPECT_EQ(world.countPictures(kCategoryRowPicture), 1);
}

TEST_F(Bidding, LongCategoryNameDoesNotCoverTheBidAmount) {
    offerCategories(makeCategory("Geography, Travel and Places Around the World"), 1);
    const auto* name = as<Label>(on_screen::findText("GEOGRAPHY"));
    ASSERT_TRUE(name);
    EXPECT_EQ(name->lineCount(), 2);
    EXPECT_LT(name->bounds().right(), on_screen::findPictures("bidamnt9patch.png").front()->bounds().x);
}

TEST_F(Bidding, CategoryListSentTwiceDeductsEachBidOnlyOnce) {
    const std::string categories = makeCategory("A1", "100") + makeCategory("B2", "200") + makeCategory("C3");
    offerCategories(categories, 3);
    // The previous bids are deducted at once: 5,000 - 100 - 200 = 4,700. The repeated list starts
    // again from the server's amounts, so the unsent tap on C3 is dropped and the 300 are not
    // taken twice.
    EXPECT_EQ(world.shownCoins(), 4700);
    world.tap("C3");
    offerCategories(categories, 3);
    EXPECT_EQ(world.countPictures(kCategoryRowPicture), 3);
    EXPECT_EQ(world.shownCoins(), 4700);
    world.run(11);
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100", "B2 200"));
}

TEST_F(Bidding, ResynchronizingTheLobbyDoesNotDeductTheBidsAgain) {
    offerFiveCategories();
    world.tap("D4");
    world.lobby().reSyncGame();
    world.run(11);
    EXPECT_EQ(world.shownCoins(), 4900);
    EXPECT_THAT(receivedBids(world), ElementsAre("D4 100"));
}

TEST_F(Bidding, KeepsTheBidsWhenThePlayerRejoinsTheTable) {
    offerFiveCategories();
    world.tap("A1");
    rejoinBidding("");
    EXPECT_EQ(world.shownCoins(), 4900);
    world.run(11);
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100"));
    // The deadline has passed and the bid was sent, so it is no longer kept: the server's 5,000
    // appear without a deduction.
    rejoinBidding("");
    EXPECT_EQ(world.shownCoins(), 5000);
}

TEST_F(Bidding, SendsTheBidsWhenThePlayerRejoinsInTheLastSecond) {
    offerFiveCategories();
    world.tap("A1");
    rejoinBidding("", 1);
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100"));
}

TEST_F(Bidding, SendsTheBidsWhenTheAppResumesJustBeforeTheDeadline) {
    offerFiveCategories();
    world.tap("A1");
    world.run(1.1f);  // The countdown has just reached a whole second.
    director().pause();
    // Time in the background counts as well: 1.1 + 8.5 + 0.2 = 9.8 seconds, so the bids must go
    // out just before the 10 seconds end.
    world.step(8.5f);
    director().resume();
    world.step(0);
    world.run(0.2f);
    EXPECT_THAT(receivedBids(world), ElementsAre("A1 100"));
}

TEST_F(Bidding, CountdownRingMatchesTheSecondsAfterAPauseOfTheApp) {
    offerFiveCategories();
    director().pause();
    world.step(6);
    director().resume();
    world.run(0.2f);
    const auto* ring = as<ProgressNode>(on_screen::find("yq_ui_bidding_Bgtimer.png")->children().front());
    // The ring shows the elapsed share: 6.2 of 10 seconds are 62 percent.
    EXPECT_GT(ring->percentage(), 60);
    world.savePicture("bidding-after-pause");
}

TEST_F(Bidding, CountdownStartsWhenTheCategoriesArriveEvenIfTheAppIsInTheBackground) {
    const auto offerInBackground = [this](float secondsInBackground) {
        director().pause();
        offerFiveCategories();
        world.step(secondsInBackground);
        director().resume();
        world.run(0.5f);
    };
    // 6.5 of 10 seconds are over when the tap comes, and 9.5 after the run below, so the bid still
    // counts.
    offerInBackground(6);
    world.tap("B2");
    world.run(3);
    EXPECT_THAT(receivedBids(world), ElementsAre("B2 100"));

    offerInBackground(12);
    world.tap("B2");
    world.run(11);
    EXPECT_EQ(world.requestCount("bid"), 1) << "the bidding was over before the player returned";
}

TEST_F(Bidding, ClosesAWebPageThatThePlayerOpenedWhileWaiting) {
    openWebView(world.gameServer().url("/help"));
    world.processUntilIdle();
    ASSERT_TRUE(WebViewLayer::current());
    offerFiveCategories();
    EXPECT_FALSE(WebViewLayer::current());
}

TEST_F(Bidding, ShowsOnlyTheSelectedCategoriesAndThePotAfterTheBidding) {
    offerFiveCategories();
    sendFinalCategories({"E5", "B2", "C3"});
    world.tap("B2");
    // The selection ends the bidding before its 10 seconds are over, so the tap costs nothing and
    // no bid request follows.
    EXPECT_EQ(world.shownCoins(), 5000);
    world.run(5);
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"B2", "C3", "E5", "2,300", "SELECTED CATEGORIES"}));
    EXPECT_EQ(world.countPictures(kCategoryRowPicture), 3);
    EXPECT_EQ(world.countPictures("checkmark.png"), 3);
    EXPECT_GT(TestStage::centerOf(*on_screen::find("2,300")).y, 250)
        << "the pot must not cover the road or the balance";
    EXPECT_EQ(world.requestCount("bid"), 0);

    offerFiveCategories();
    EXPECT_EQ(world.countPictures("checkmark.png"), 0);
    EXPECT_FALSE(world.shows("2,300"));
}

TEST_F(Bidding, PotOfCoinsDoesNotCoverTheBalanceOrTheCategories) {
    // Returns the world height at this share of the picture, 0 for its lower edge and 1 for its
    // upper edge.
    const auto heightOf = [](const char* picture, float share) {
        const Node& node = *on_screen::find(picture);
        return node.toWorld(node.at(0.5f, share)).y;
    };
    std::string sixCategories;
    for (const char* name : {"A1", "B2", "C3", "D4", "E5", "F6"}) sixCategories += makeCategory(name);

    for (const bool areAllSelected : {false, true}) {
        SCOPED_TRACE(areAllSelected ? "all categories are selected" : "three categories are selected");
        offerCategories(sixCategories, 6);
        areAllSelected ? sendFinalCategories({"A1", "B2", "C3", "D4", "E5", "F6"})
                       : sendFinalCategories({"A1", "C3", "F6"});
        // Looks every 0.1 seconds for 3 seconds, so that positions during the animation are
        // checked too.
        for (int tenth = 0; tenth < 30; ++tenth) {
            world.run(0.1f);
            if (!world.shows("bootcollection.png")) continue;
            constexpr float kOvershoot = 5;  // in points, during the animation in which the pot appears
            ASSERT_GT(heightOf("bootcollection.png", 0) + kOvershoot, heightOf("yq_ui_bidding_amount.png", 1));
            // With three selected categories, the pot must end more than 30 points below the
            // middle of row F6. With six, this limit does not apply.
            if (!areAllSelected) {
                ASSERT_LT(heightOf("bootcollection.png", 1), TestStage::centerOf(*on_screen::find("F6")).y - 30);
            }
        }
        // Without this check, the loop would also pass if no pot appeared.
        EXPECT_TRUE(world.shows("2,300"));
    }
}

TEST_F(Bidding, IgnoresSelectedCategoriesThatWereNotOffered) {
    offerFiveCategories();
    // Two of the three names were not offered. Just A1 keeps its row, and no row gets a checkmark.
    sendFinalCategories({"A1", "X8", "Y9"});
    world.run(6);
    EXPECT_EQ(world.countPictures(kCategoryRowPicture), 1);
    EXPECT_EQ(world.countPictures("checkmark.png"), 0);
}

TEST_F(Bidding, NewLobbySceneAcceptsNoBidsAfterTheCategoriesWereSelected) {
    offerFiveCategories();
    sendFinalCategories({"A1", "C3", "E5"});
    const std::function<void()> resynchronizations[] = {
        [&] { world.lobby().reSyncGame(); },
        [&] {
            world.game().screen().updateUIOnNetworkEvent({UiEvent::TableShown, {}});
        },
    };
    for (const auto& resynchronize : resynchronizations) {
        // Each round starts with a new scene, so what it shows must come from the state that the
        // game keeps outside the scene.
        showScene(ParallaxScene::createScene());
        world.processUntilIdle();
        resynchronize();
        world.run(1);
        EXPECT_EQ(world.countPictures(kCategoryRowPicture), 3);
        EXPECT_TRUE(world.shows("SELECTED CATEGORIES"));
        EXPECT_EQ(world.game().screen().getGlobalState(), YarvelGlobalState::BiddingAfterResync);
        world.tap("C3");
        EXPECT_EQ(world.shownCoins(), 5000);
    }
}

TEST(CategoryBids, RejectsInvalidBidsAndNeverHasANegativeTotal) {
    lobby::CategoryBids bids({{"Art", "", "50"}, {"Sport", "", "-70"}}, 2);
    // The negative previous bid counts as 0, so the total is 50 and not -20.
    EXPECT_EQ(bids.totalBid(), 50);
    for (const int invalidIndex : {-1, 2}) {
        EXPECT_FALSE(bids.bidOnCategoryAt(invalidIndex, 100));
        EXPECT_FALSE(bids.subtractBid(invalidIndex, 100));
    }
    EXPECT_FALSE(bids.bidOnCategoryAt(0, 0));
    // Taking 100 from a bid of 50 works and stops at 0. The second attempt finds no bid to reduce
    // and fails, and a category without a bid is left out of the list.
    EXPECT_TRUE(bids.subtractBid(0, 100));
    EXPECT_FALSE(bids.subtractBid(0, 100));
    EXPECT_THAT(bids.getBidToCategoryVector(), IsEmpty());
}

}  // namespace
