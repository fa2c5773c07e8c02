#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/overlays/dialogs.h"
#include "engine/device/device_clock.h"
#include "lobby/bidding/category_bids.h"
#include "lobby_world.h"
#include "table/yarvel_animations.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr char kRow[] = "categories.png";

// Returns the picture in the row with this index. Rows are counted from the top.
Node& inRow(int index, const char* picture) {
    std::vector<Node*> found = sight::findPictures(picture);
    std::ranges::sort(found, std::greater(), [](Node* node) { return Stage::middleOf(*node).y; });
    return *found.at(index);
}

// Returns the bids that the server has received, each as "CATEGORY AMOUNT", in the order of the requests.
std::vector<std::string> bidsHeard(LobbyWorld& world) {
    std::vector<std::string> bids;
    for (const auto& request : world.house().heard("bid")) {
        for (const auto& bid : request["query"].children) {
            if (bid.name == "bid") bids.push_back(bid["category"].text + " " + bid["amount"].text);
        }
    }
    return bids;
}

// A player with 5,000 coins waits at a table. The test itself sends the categories on which the player can bid.
class WrittenOffer : public testing::Test {
protected:
    void SetUp() override { world.goToMatchMaking(); }

    static std::string category(const std::string& name, const std::string& previousBid = "") {
        return tag("category", tag("name", name) + tag("previous_bid_amt", previousBid));
    }
    void offer(const std::string& categories, int listLength, int seconds = 10) {
        world.say("broadcast:bidcategory", tag("listlength", std::to_string(listLength)) + tag("bidvalue", "100") +
                                               tag("timeout", std::to_string(1000 * seconds)) + categories);
    }
    void offerFive() { offer(category("A1") + category("B2") + category("C3") + category("D4") + category("E5"), 5); }
    void comeBackToBidding(const std::string& fields, int seconds = 10) {
        world.say("tableinfo",
                  tag("type", "public") + tag("tablestate", "broadcast_bid") + tag("money", "5000") + fields +
                      tag("categorys", tag("listlength", "1") + tag("bidvalue", "100") +
                                           tag("timeout", std::to_string(1000 * seconds)) + category("A1")));
        world.run(0.5f);
    }
    void choose(std::initializer_list<const char*> names) {
        std::string fields = tag("totalvalue", "2300");
        for (const char* name : names) fields += tag("category", tag("name", name) + tag("amount", "700"));
        world.say("broadcast:finalcategory", fields);
    }

    LobbyWorld world{LobbyWorld::withoutRobots()};
};

TEST(Bidding, BidsAreMadeAndUndoneAndTheCoinsShownAreTheServersAfterwards) {
    LobbyWorld world;
    world.goToBidding();
    const auto offered = world.game().table().currentGame()->bidding().biddingCategories;
    for (const int row : {0, 0, 0, 2, 4}) world.tap(inRow(row, kRow));
    world.tap(inRow(0, "undo.png"));
    world.tap(inRow(2, "undo.png"));
    world.run(0.5f);
    world.tap(inRow(0, "undo_disabled.png"));
    world.savePicture("bidding");
    EXPECT_TRUE(world.shows("4,850"));
    EXPECT_THAT(bidsHeard(world), IsEmpty());

    ASSERT_TRUE(world.waitFor("SELECTED CATEGORIES"));
    EXPECT_THAT(bidsHeard(world), ElementsAre(offered[0].name + " 100", offered[2].name + " 50"));
    EXPECT_LT(world.house().person().coins, 4850);
    EXPECT_EQ(world.coinsShown(), world.house().person().coins);

    world.run(5.5f);
    world.savePicture("bidding-chosen");
    EXPECT_EQ(world.countOf(kRow), 3);
    EXPECT_EQ(world.countOf("checkmark.png"), 3);
}

TEST(Bidding, TheOwnPortraitAmongTheOthersOpensTheOwnProfile) {
    LobbyWorld world;
    world.goToBidding();
    world.tapAt({visibleSize().width / 2, 115});
    ASSERT_TRUE(world.game().dialogs().findDialog(DialogSlot::Info));
    EXPECT_EQ(world.house().heard("playerinfo").back()["query"]["player"].text, world.game().me().myBareJid());
}

TEST_F(WrittenOffer, TheTicketIsKeptBackFromWhatCanBeBid) {
    const std::string me = tag("playerid", world.game().me().myBareJid()) + tag("ticketcost", "4900");
    world.say("broadcast:gameinfo", tag("players", tag("player", me)));
    offerFive();
    world.tap("A1");
    world.tap("A1");
    EXPECT_EQ(world.coinsShown(), 4900);
    EXPECT_TRUE(world.shows("You are running out of coins. Get more coins"));
    world.tap("Yes");
    EXPECT_EQ(world.game().store().getCoinStoreSource(), "low chips Popup");
}

TEST_F(WrittenOffer, TheTicketIsKeptBackAlsoAfterARestart) {
    comeBackToBidding(tag("ticketcost", "4900"));
    world.tap("A1");
    world.tap("A1");
    EXPECT_EQ(world.coinsShown(), 4900);
    EXPECT_TRUE(world.shows("You are running out of coins. Get more coins"));
}

TEST_F(WrittenOffer, CoinsThatComeDuringTheBiddingLeaveTheBidsPaid) {
    offerFive();
    world.tap("A1");
    world.say("updatemoney", tag("money", "7000"));
    EXPECT_EQ(world.coinsShown(), 6900);
    world.tap("undo.png");
    EXPECT_EQ(world.coinsShown(), 7000);
}

TEST_F(WrittenOffer, ATableThatClosesDuringTheBiddingGivesTheBidsBack) {
    offerFive();
    world.tap("A1");
    world.say("tableupdate", tag("kill", "This table has closed."));
    EXPECT_EQ(world.coinsShown(), 5000);
}

TEST_F(WrittenOffer, WhoLeavesDuringTheBiddingKeepsTheirCoins) {
    offerFive();
    world.tap("A1");
    world.tap(kBackButton);
    world.tap("Yes");
    ASSERT_TRUE(world.waitFor(kPlayButton));
    EXPECT_EQ(world.coinsShown(), 5000);
}

TEST_F(WrittenOffer, BidsGoOutOnceAlsoWhenTheLastSecondIsSkipped) {
    offerFive();
    world.tap("B2");
    world.run(7.5f);
    EXPECT_EQ(world.asked("bid"), 0);
    world.step(2.3f);
    world.settle();
    EXPECT_THAT(bidsHeard(world), ElementsAre("B2 100"));

    offerFive();
    world.run(13);
    EXPECT_EQ(world.asked("bid"), 2) << "one more for the new offer, though it is empty";
}

TEST_F(WrittenOffer, StaysOpenWhateverThePhonesClockIsSetTo) {
    offerFive();
    const TestClock corrected(currentTime() + 600);
    world.run(2);
    world.tap("A1");
    EXPECT_EQ(world.coinsShown(), 4900);
}

TEST_F(WrittenOffer, OnceTheBidsHaveGoneATapCostsNothing) {
    offerFive();
    world.tap("B2");
    ASSERT_TRUE(world.runUntil([&] { return world.asked("bid") == 1; }));
    world.tap("C3");
    world.tap("undo.png");
    EXPECT_EQ(world.coinsShown(), 4900);
}

TEST_F(WrittenOffer, AnOfferThatIsOverTakesNoBidsAndSendsNone) {
    offer(category("A1"), 1, -3);
    world.tap("A1");
    world.run(3);
    EXPECT_EQ(world.coinsShown(), 5000);
    EXPECT_EQ(world.asked("bid"), 0);
}

TEST_F(WrittenOffer, TheListIsAsLongAsWhatWasSentAndNamesWhatHasNoName) {
    offer(category("a1") + category(""), 9);
    EXPECT_EQ(world.countOf(kRow), 2);
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"A1", "CATEGORY 2"}));
    offer(category("a1") + category("b2"), 1);
    EXPECT_EQ(world.countOf(kRow), 1);
}

TEST_F(WrittenOffer, ALongNameIsWholeOnTwoLinesAndClearOfTheBid) {
    offer(category("Geography, Travel and Places Around the World"), 1);
    const auto* name = as<Label>(sight::findText("GEOGRAPHY"));
    ASSERT_TRUE(name);
    EXPECT_EQ(name->lineCount(), 2);
    EXPECT_LT(name->bounds().right(), sight::findPictures("bidamnt9patch.png").front()->bounds().x);
}

TEST_F(WrittenOffer, ARepeatedOfferReplacesTheOldOneAndEachBidIsPaidOnce) {
    const std::string categories = category("A1", "100") + category("B2", "200") + category("C3");
    offer(categories, 3);
    EXPECT_EQ(world.coinsShown(), 4700);
    world.tap("C3");
    offer(categories, 3);
    EXPECT_EQ(world.countOf(kRow), 3);
    EXPECT_EQ(world.coinsShown(), 4700);
    world.run(11);
    EXPECT_THAT(bidsHeard(world), ElementsAre("A1 100", "B2 200"));
}

TEST_F(WrittenOffer, AResynchronisationKeepsTheBidsWithoutChargingThemAgain) {
    offerFive();
    world.tap("D4");
    world.lobby().reSyncGame();
    world.run(11);
    EXPECT_EQ(world.coinsShown(), 4900);
    EXPECT_THAT(bidsHeard(world), ElementsAre("D4 100"));
}

TEST_F(WrittenOffer, ACutLineLeavesTheBidsButTheNextBiddingBeginsWithoutAny) {
    offerFive();
    world.tap("A1");
    comeBackToBidding("");
    EXPECT_EQ(world.coinsShown(), 4900);
    world.run(11);
    EXPECT_THAT(bidsHeard(world), ElementsAre("A1 100"));
    comeBackToBidding("");
    EXPECT_EQ(world.coinsShown(), 5000);
}

TEST_F(WrittenOffer, BidsGoOutAtOnceWhenThePlayerIsBackInTheLastSecond) {
    offerFive();
    world.tap("A1");
    comeBackToBidding("", 1);
    EXPECT_THAT(bidsHeard(world), ElementsAre("A1 100"));
}

TEST_F(WrittenOffer, BidsGoOutAtOnceWhenThePhoneComesOutOfThePocketJustBeforeTheEnd) {
    offerFive();
    world.tap("A1");
    world.run(1.1f);  // The countdown has just reached a whole second.
    director().pause();
    world.step(8.5f);
    director().resume();
    world.step(0);
    world.run(0.2f);
    EXPECT_THAT(bidsHeard(world), ElementsAre("A1 100"));
}

TEST_F(WrittenOffer, TheOthersCollapseAndTheChosenPourTheirCoinsIntoThePot) {
    offerFive();
    choose({"E5", "B2", "C3"});
    world.tap("B2");
    EXPECT_EQ(world.coinsShown(), 5000);
    world.run(5);
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"B2", "C3", "E5", "2,300", "SELECTED CATEGORIES"}));
    EXPECT_EQ(world.countOf(kRow), 3);
    EXPECT_EQ(world.countOf("checkmark.png"), 3);
    EXPECT_GT(Stage::middleOf(*sight::find("2,300")).y, 250) << "clear of the road and of the own coins";
    EXPECT_EQ(world.asked("bid"), 0);

    offerFive();
    EXPECT_EQ(world.countOf("checkmark.png"), 0);
    EXPECT_FALSE(world.shows("2,300"));
}

TEST_F(WrittenOffer, ThePotNeverCoversTheOwnCoinsAndWaitsForTheRowsThatAreToGo) {
    const auto heightOf = [](const char* picture, float share) {
        const Node& node = *sight::find(picture);
        return node.toWorld(node.at(0.5f, share)).y;
    };
    std::string six;
    for (const char* name : {"A1", "B2", "C3", "D4", "E5", "F6"}) six += category(name);

    for (const bool allAreChosen : {false, true}) {
        SCOPED_TRACE(allAreChosen ? "all are chosen" : "three are chosen");
        offer(six, 6);
        allAreChosen ? choose({"A1", "B2", "C3", "D4", "E5", "F6"}) : choose({"A1", "C3", "F6"});
        for (int tenth = 0; tenth < 30; ++tenth) {
            world.run(0.1f);
            if (!world.shows("bootcollection.png")) continue;
            constexpr float kOvershoot = 5;  // in points, during the animation in which the pot appears
            ASSERT_GT(heightOf("bootcollection.png", 0) + kOvershoot, heightOf("yq_ui_bidding_amount.png", 1));
            if (!allAreChosen) {
                ASSERT_LT(heightOf("bootcollection.png", 1), Stage::middleOf(*sight::find("F6")).y - 30);
            }
        }
        EXPECT_TRUE(world.shows("2,300"));
    }
}

TEST_F(WrittenOffer, ChoicesThatWereNeverOnOfferMarkNothing) {
    offerFive();
    choose({"A1", "X8", "Y9"});
    world.run(6);
    EXPECT_EQ(world.countOf(kRow), 1);
    EXPECT_EQ(world.countOf("checkmark.png"), 0);
}

TEST_F(WrittenOffer, ALobbyThatComesAfterTheChoiceShowsItAndTakesNoBids) {
    offerFive();
    choose({"A1", "C3", "E5"});
    const std::function<void()> catchUps[] = {
        [&] { world.lobby().reSyncGame(); },
        [&] {
            world.game().screen().updateUIOnNetworkEvent({UiEvent::TableShown, {}});
        },
    };
    for (const auto& catchUp : catchUps) {
        showScene(ParallaxScene::createScene());
        world.settle();
        catchUp();
        world.run(1);
        EXPECT_EQ(world.countOf(kRow), 3);
        EXPECT_TRUE(world.shows("SELECTED CATEGORIES"));
        EXPECT_EQ(world.game().screen().getGlobalState(), YarvelGlobalState::BiddingAfterResync);
        world.tap("C3");
        EXPECT_EQ(world.coinsShown(), 5000);
    }
}

TEST(CategoryBids, AnUndoTakesAWholeUnitAndWhatNamesNothingChangesNothing) {
    lobby::CategoryBids bids({{"Art", "", "50"}, {"Sport", "", "-70"}}, 2);
    EXPECT_EQ(bids.totalBid(), 50);
    for (const int nowhere : {-1, 2}) {
        EXPECT_FALSE(bids.bidOnCategoryAt(nowhere, 100));
        EXPECT_FALSE(bids.substractBid(nowhere, 100));
    }
    EXPECT_FALSE(bids.bidOnCategoryAt(0, 0));
    EXPECT_TRUE(bids.substractBid(0, 100));
    EXPECT_FALSE(bids.substractBid(0, 100));
    EXPECT_THAT(bids.getBidToCategoryVector(), IsEmpty());
}

}  // namespace
