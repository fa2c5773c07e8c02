#include "controller/base/downloads.h"
#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/entry/configuring.h"
#include "engine/engine.h"
#include "platform/settings_keys.h"
#include "protocol/store/inventory.h"
#include "protocol/store/store.h"
#include "session/main_app.h"
#include "store/store_test.h"
#include "widgets/panels/product_row.h"
#include "world/tell.h"

using namespace engine;
using testing::Contains;
using testing::IsSupersetOf;
using testing::SizeIs;

namespace {

constexpr Vec2 kBesideTheBox{10, 480};

struct Kind {
    const char* name;
    const char* goods;
    const char* title;
    void (*open)(GameWorld&);
};
const Kind kCoins{"coins", "chips", "GET SOME COINS",
                  [](GameWorld& world) { world.game().store().getIAPListForChips(); }};
const Kind kEnergy{"energy", "energy", "GET SOME ENERGY",
                   [](GameWorld& world) { world.game().store().getIAPListForEnergy(); }};
const Kind kPowerUps{"power_ups", "power", "Power-Ups",
                     [](GameWorld& world) { world.game().store().getIAPListForPowerUps(); }};
const Kind kOffer{"offer", "power", "You are running out of power ups", [](GameWorld&) {
                      PaywallInfoStruct offer;
                      for (int n = 1; n <= 1000; ++n) offer.sku_list.push_back("power." + std::to_string(n));
                      tell(offer);
                  }};

void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.name; }

ListView& productList() { return *sight::findNode<ListView>(); }

class Stores : public StoreTest {
protected:
    void open(const Kind& kind) {
        kind.open(world);
        letItMove();
    }
    void startIn(const Kind& kind, Products products) {
        world.start();
        stock(std::move(products));
        open(kind);
    }
    // Sets the snacks before the login. The list that the server sends after the login then changes only their amounts.
    void startWith(const std::vector<EnergyStruct>& snacks, int products) {
        world.step(0);  // launches the game
        setSnacks(snacks);
        startIn(kEnergy, numbered("energy", products));
    }
    void setSnacks(const std::vector<EnergyStruct>& snacks) { tell(EnergyInventoryStruct{snacks}); }
    void setPictures(const std::vector<ProductIdUrlStruct>& pictures) { tell(ProductIdUrlInfo{pictures}); }
    void tellOfRefill(const std::string& energy, std::int64_t due) {
        world.house().answerOnce("energyrefill", "<energy>" + energy + "</energy><utc_next_etime>" +
                                                     std::to_string(due) + "</utc_next_etime>");
        game().inventory().askForNextEnergy();
        world.settle();
    }
    std::string servedPicture() { return game().store().getProductIdURlVector().at(0).url; }
};

class EachStore : public Stores, public testing::WithParamInterface<Kind> {
protected:
    const Kind& kind = GetParam();
    void savePicture(const std::string& what) { world.savePicture(kind.name + ("-" + what)); }
};
INSTANTIATE_TEST_SUITE_P(, EachStore, testing::Values(kCoins, kEnergy, kPowerUps, kOffer));

TEST_P(EachStore, OpensWithNothingOnItsShelfAndClosesByKeyOrTouch) {
    startIn(kind, {{.productId = "power.1", .price = "$1", .isListed = false}});
    EXPECT_TRUE(world.shows(kind.title));
    EXPECT_FALSE(world.shows("yq_ui_shop_ui_offer_btn.png"));
    savePicture("empty");

    world.stage().releaseKey(kBackKey + 1);
    letItMove();
    EXPECT_TRUE(world.shows(kind.title));
    world.pressBack();
    letItMove();
    EXPECT_FALSE(world.shows(kind.title));
    EXPECT_EQ(world.timesPlayed("Tap-Close"), kind.title == kPowerUps.title ? 0 : 1);

    open(kind);
    EXPECT_TRUE(world.shows(kind.title));
    world.tapAt(kBesideTheBox);
    letItMove();
    EXPECT_FALSE(world.shows(kind.title));
}

TEST_P(EachStore, BuildsOnlyTheRowsInViewOfAThousand) {
    startIn(kind, numbered(kind.goods, 1000));
    const int nodesAtTop = world.counts().nodes;
    EXPECT_LT(nodesAtTop, 200);

    ListView& list = productList();
    const Vec2 finger = Stage::middleOf(list);
    world.stage().drag(finger, finger + Vec2{0, 400});
    EXPECT_FLOAT_EQ(list.offset().y - list.minOffset().y, 400);
    EXPECT_FALSE(world.shows("Processing Your Request")) << "a drag buys nothing";
    while (list.offset().y < 0) list.setOffset(list.offset() + Vec2{0, 170});
    EXPECT_THAT(world.texts(), IsSupersetOf({"$999", "$1000"}));
    EXPECT_LT(world.counts().nodes, nodesAtTop + 20);
    savePicture("thousand");
}

TEST_P(EachStore, KeepsLongAndForeignTextsOffThePrice) {
    Products products = numbered(kind.goods, 5);
    products[0].isBestBuy = true;
    products[0].title = "1000000000 of the very best: and then a good many more than that (Yarvel Quiz)";
    products[1].title = "२५००० सिक्के: बड़ा पैक";
    products[2].title = "1000000000 Goldmünzen im Sonderangebot: Riesensparpaket mit allem Drum und Dran";
    products[3].title = "500 金币: 超值礼包";
    products[4].title = "Untitled";
    for (ProductInfoStruct& product : products) product.price = "Rp 1.499.000,00";
    startIn(kind, products);
    savePicture("long");

    int linesSeen = 0;
    for (const Node* button : sight::findPictures("yq_ui_shop_ui_holder_btn.png")) {
        for (const auto& neighbour : button->parent()->children()) {
            const auto* line = as<Label>(neighbour);
            if (!line || !as<ProductRow>(button->parent()->parent())) continue;
            EXPECT_LE(line->bounds().right(), button->bounds().x) << line->string();
            ++linesSeen;
        }
    }
    EXPECT_GE(linesSeen, 4);
}

TEST_P(EachStore, SellsItsOwnCopiesWhenANewProductListHasCome) {
    startIn(kind, numbered(kind.goods, 30));
    stock({});
    world.tap("$30");
    EXPECT_TRUE(world.shows("Processing Your Request"));
}

class PicturedRows : public EachStore {
protected:
    // Returns whether the row with this price shows a picture from the game's assets.
    static bool showsShippedPicture(const std::string& price) {
        const Node& board = *sight::find(price)->parent()->parent();
        const Node* picture = board.children().back().get();
        // Some rows show the picture on a background plate.
        if (!picture->children().empty()) picture = picture->children().front().get();
        return !as<const Sprite>(picture)->pictureName().empty();
    }
};
INSTANTIATE_TEST_SUITE_P(, PicturedRows, testing::Values(kEnergy, kPowerUps, kOffer));

TEST_P(PicturedRows, NeverShowThePictureOfAnotherProduct) {
    world.start();
    const std::string first = kind.goods + std::string(".1");
    setPictures({{first, servedPicture()}, {first, world.house().address("/nothing")}});
    stock(numbered(kind.goods, 50));
    const auto expectOnlyShippedPictures = [&] {
        for (int index = 0; index < 50; ++index) {
            if (!productList().row(index)) continue;
            const std::string price = "$" + std::to_string(index + 1);
            EXPECT_TRUE(!world.shows(price) || showsShippedPicture(price)) << price;
        }
    };

    // The first row is reused for another product while its picture is still loading.
    kind.open(world);
    productList().setOffset({});
    letItMove();
    roles::Downloads later;
    bool hasCome = false;
    later.downloadImage(
        servedPicture(), [&](const auto&) { hasCome = true; }, "", 0);
    ASSERT_TRUE(world.until([&] { return hasCome; }));
    expectOnlyShippedPictures();

    productList().reload();
    ASSERT_TRUE(world.until([&] { return !showsShippedPicture("$1"); }));
    productList().setOffset({});
    expectOnlyShippedPictures();
}

TEST_F(Stores, ATapInsideTheBoxClosesAStoreButNotTheOffer) {
    startIn(kOffer, numbered("power", 2));
    world.tap("Buy power ups from the discounted offers below");
    letItMove();
    EXPECT_TRUE(world.shows(kOffer.title));

    open(kCoins);
    settings().setBool(keys::kCoinStoreClicked, true);
    world.tap(kCoins.title);
    letItMove();
    EXPECT_FALSE(world.shows(kCoins.title));
    EXPECT_FALSE(settings().getBool(keys::kCoinStoreClicked));
}

TEST_F(Stores, TheCoinStoreShowsItsAmountsInOneColumnBesideGrowingHeaps) {
    world.start();
    Products packs = numbered("chips", 4);
    int pack = 0;
    for (const char* amount : {"25000", "500", "2000", "10000"}) packs[pack++].title = std::string(amount) + " Coins";
    packs.front().isBestBuy = true;
    stock(packs);
    open(kCoins);
    world.savePicture("coins");
    const auto endOf = [](const char* amount) {
        const Node& label = *sight::findText(amount);
        return label.toWorld(label.at(1, 0)).x;
    };
    EXPECT_NEAR(endOf("500"), endOf("10000"), 0.5f);
    EXPECT_NEAR(endOf("2000"), endOf("10000"), 0.5f);
    for (const char* heap : {"coinstack1.png", "coinstack2.png", "coinstack3.png", "coinstack5.png"}) {
        EXPECT_TRUE(world.shows(heap)) << heap;
    }
}

TEST_F(Stores, WithoutTheOfferWallThereIsNoFreeButton) {
    world.start();
    stock(numbered("chips", 1));
    game().store().showCoinPurchaseLayer(false);
    letItMove();
    EXPECT_FALSE(world.shows("shop_t_btn.png"));
}

TEST_F(Stores, TheEnergyBannerShowsThePictureOfItsOwnProduct) {
    world.start();
    setPictures({{"chips.1", world.house().address("/nothing")}, {"energy.1", servedPicture()}});
    Products products = numbered("energy", 2);
    products[0].isBestBuy = true;
    stock(products);
    open(kEnergy);
    EXPECT_THAT(world.texts(), Contains("Pack 1").Times(1));
    EXPECT_TRUE(world.until([&] { return !world.shows("yq_ui_shop_ui_carrot.png"); }));
}

// The device's store may be unavailable, as in this test.
TEST_F(Stores, WithoutPricesThePlayerStillEatsTheirOwnSnacksButBuysNothing) {
    world.start();
    open(kCoins);
    world.savePicture("coins-unpriced");
    open(kEnergy);
    world.savePicture("energy-unpriced");
    setSnacks({{.name = "broccoli", .amount = "1"}});
    world.tap("Use");  // the frontmost button, which belongs to the last tile
    EXPECT_THAT(world.house().heard("claimenergy"), SizeIs(1));
    world.tap(*sight::findNode<ProductRow>());
    EXPECT_TRUE(world.shows("No Products Found"));
    EXPECT_FALSE(world.shows("Processing Your Request"));
}

// The product list is sent again whenever the device's store rejects a request for prices.
TEST_F(Stores, AStoreStaysWhereItIsScrolledToWhileNoPricesCome) {
    Products products = numbered("chips", 30);
    for (ProductInfoStruct& product : products) product.price.clear();
    startIn(kCoins, products);
    productList().setOffset({});
    stock(products);
    EXPECT_FLOAT_EQ(productList().offset().y, 0);
}

TEST_F(Stores, ASnackIsCountedDownAtOnceAndClaimedOnlyWhileThereIsOne) {
    startWith({{.name = "Almond", .amount = "1"}}, 1);
    EXPECT_TRUE(world.shows("yq_energy_almond.png"));
    world.house().overrule("claimenergy", [](auto&, auto&) {});

    world.tap("Use");
    world.tap("Use");
    EXPECT_THAT(world.texts(), Contains("0"));
    ASSERT_THAT(world.house().heard("claimenergy"), SizeIs(1));
    EXPECT_EQ(world.house().heard("claimenergy").back()["query"]["energyid"].text, "Almond");
}

TEST_F(Stores, QuickTapsUseOneSnackEachAndBuyNothing) {
    startWith({{.name = "Almond", .amount = "5"}}, 8);
    world.house().overrule("claimenergy", [](auto&, auto&) {});
    const Vec2 use = Stage::middleOf(*sight::find("Use"));
    for (const char* left : {"4", "3", "2"}) {
        world.tapAt(use);
        setSnacks({{.name = "Almond", .amount = left}});
        world.run(0.1f);
    }
    EXPECT_THAT(world.house().heard("claimenergy"), SizeIs(3));
    EXPECT_THAT(world.texts(), IsSupersetOf({kEnergy.title, "2"}));
    EXPECT_FALSE(world.shows("Processing Your Request"));
    world.savePicture("energy-used");
}

TEST_F(Stores, ASnackThatTheServerDoesNotTakeCanBeUsedAgain) {
    startWith({{.name = "Almond", .amount = "1"}}, 1);
    for (int tries = 0; tries < 2; ++tries) {
        world.house().refuseOnce("claimenergy", "Not now");
        world.tap("Use");
        letItMove();
    }
    EXPECT_THAT(world.house().heard("claimenergy"), SizeIs(2));
}

TEST_F(Stores, NewsOfTheInventoryDoesNotOpenAStoreThatIsClosing) {
    startIn(kEnergy, numbered("energy", 1));
    world.pressBack();
    setSnacks({{.name = "almond", .amount = "7"}});
    letItMove();
    EXPECT_FALSE(world.shows(kEnergy.title));

    open(kPowerUps);
    world.pressBack();
    tell(PowerUpInventoryStruct{{{.name = "50-50", .amount = "7"}}});
    letItMove();
    EXPECT_FALSE(world.shows(kPowerUps.title));

    open(kEnergy);
    EXPECT_TRUE(world.shows("7"));
}

TEST_F(Stores, TheLastOfFourSnacksCanBeReachedAndUsed) {
    startIn(kEnergy, numbered("energy", 1));
    setSnacks({{.name = "broccoli", .amount = "3"}});
    letItMove();
    const Vec2 spinach = Stage::middleOf(*sight::find("yq_energy_spinach.png"));
    world.stage().drag(spinach, spinach - Vec2{300, 0});
    EXPECT_THAT(world.texts(), Contains("3"));
    world.tap("Use");
    EXPECT_EQ(world.house().heard("claimenergy").at(0)["query"]["energyid"].text, "broccoli");
}

TEST_F(Stores, AButtonThatAPushTakesFromUnderTheFingerDoesNothing) {
    startWith({{.name = "Almond", .amount = "5"}}, 1);
    for (const bool isLiftedFirst : {true, false}) {
        const Vec2 button = Stage::middleOf(*sight::find("Use"));
        world.stage().touch(button);
        if (isLiftedFirst) world.stage().lift(button);
        setSnacks({});
        if (!isLiftedFirst) world.stage().lift(button);
        letItMove();
    }
    EXPECT_THAT(world.house().heard("claimenergy"), SizeIs(0));
    EXPECT_TRUE(world.shows(kEnergy.title));
}

TEST_F(Stores, TheEnergyStoreCountsDownAndNotesWhatIsLeftWhenItCloses) {
    startIn(kEnergy, numbered("energy", 1));
    const auto refillIn = [&](int seconds) {
        const auto due = static_cast<std::int64_t>(currentTime()) + seconds;
        tellOfRefill("4", due);
    };
    refillIn(92);
    EXPECT_THAT(world.texts(), IsSupersetOf({"FREE ENERGY IN", "1 Min 32 Sec"}));
    ASSERT_TRUE(world.waitFor("1 Min 30 Sec", 3));

    refillIn(90);
    settings().setBool(keys::kEnergyStoreClicked, true);
    world.pressBack();
    EXPECT_EQ(settings().getText(keys::kEnergyRechargeTime), "90");
    EXPECT_FALSE(settings().getBool(keys::kEnergyStoreClicked));
    letItMove();

    refillIn(2);
    open(kEnergy);
    ASSERT_TRUE(world.waitFor("Your Energy Is Coming Soon", 4));
    EXPECT_FALSE(world.shows("FREE ENERGY IN"));
    world.savePicture("energy-soon");
    tellOfRefill("10", 0);
    EXPECT_TRUE(world.shows("YOUR ENERGY IS FULL !!"));
    world.pressBack();
    EXPECT_EQ(settings().getText(keys::kEnergyRechargeTime), "0");
    letItMove();
    EXPECT_EQ(game().store().getFreeEnergyPopupSource(), "");
}

TEST_F(Stores, TheEnergyStoreCountsDownWhileThereIsRoomForMore) {
    startIn(kEnergy, numbered("energy", 1));
    for (const auto& [energy, said] :
         {std::pair(9, "FREE ENERGY IN"), {10, "YOUR ENERGY IS FULL !!"}, {9, "FREE ENERGY IN"}}) {
        world.house().setEnergy(energy);
        world.run(1.1f);
        EXPECT_TRUE(world.shows(said)) << energy;
    }
}

TEST_F(Stores, TheEnergyStoreCountsDownRightlyOnAPhoneWhoseClockIsAhead) {
    startIn(kEnergy, numbered("energy", 1));
    const auto serverTime = static_cast<std::int64_t>(currentTime()) - 300;
    world.house().answerOnce("getgameservertime", "<server_time>" + std::to_string(serverTime) + "</server_time>");
    game().configuring().syncServerTime();
    world.settle();
    tellOfRefill("4", serverTime + 92);
    EXPECT_TRUE(world.shows("1 Min 32 Sec"));
}

TEST_F(Stores, APlayerOfFacebookWhoLeavesTheEnergyStoreMayAskFriends) {
    startIn(kEnergy, numbered("energy", 1));
    settings().setText(keys::kLogin, keys::kFacebook);
    ASSERT_TRUE(game().me().isLoggedInViaFacebook());
    world.pressBack();
    world.run(0.2f);
    EXPECT_EQ(game().store().getFreeEnergyPopupSource(), "");
    letItMove();
    EXPECT_EQ(game().store().getFreeEnergyPopupSource(), "Energy purchase Layer");
}

TEST_F(Stores, PowerUpTilesOnlyShowKindsAndCounts) {
    world.step(0);  // launches the game
    tell(PowerUpInventoryStruct{{{"PUBLIC POLL", "123456"}, {"freeze", "abc"}, {"Fifty", ""}}});
    startIn(kPowerUps, numbered("power", 1));
    EXPECT_THAT(sight::findPictures("yq_power_poll.png"), SizeIs(1));
    EXPECT_THAT(sight::findPictures("yq_power_chance.png"), SizeIs(2));
    EXPECT_THAT(world.texts(), Contains("0").Times(2));
    EXPECT_TRUE(world.shows("A little help goes a long way"));
    world.savePicture("power_ups-counts");

    world.tap("123456");
    letItMove();
    EXPECT_THAT(world.texts(), Contains("123456").Times(1));
}

TEST_F(Stores, WhatCameWhileAStoreWasHiddenShowsWhenItOpensAgain) {
    startIn(kPowerUps, numbered("power", 1));
    open(kEnergy);
    world.house().setPowerUps("50-50", 41);
    open(kPowerUps);
    EXPECT_THAT(world.texts(), Contains("41"));

    setSnacks({{.name = "carrot", .amount = "42"}});
    open(kEnergy);
    EXPECT_THAT(world.texts(), Contains("42"));
}

}  // namespace
