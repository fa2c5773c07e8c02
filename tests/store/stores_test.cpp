/*
 * Tests the panels of the coin, energy and power-up stores and of the special offer, by the rows,
 * texts and sounds they produce. The tests supply the products, and simulated pushes or the
 * practice server supply snacks, power-ups, pictures and refill times. Checks that hold for
 * several panels run once for each StoreCase, while the others use the shared fixture, partly
 * under a name for one store. A world must be running before products are set, and a panel needs
 * its opening animation to end before it is checked.
 */
#include "controller/base/downloads.h"
#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/entry/config_loader.h"
#include "engine/engine.h"
#include "platform/settings_keys.h"
#include "protocol/store/inventory.h"
#include "protocol/store/store.h"
#include "session/main_app.h"
#include "store/store_test.h"
#include "widgets/panels/product_row.h"
#include "world/simulate_push.h"

using namespace engine;
using testing::Contains;
using testing::IsSupersetOf;
using testing::SizeIs;

namespace {

// Must lie outside the box of each panel, because a tap here is expected to close it.
constexpr Vec2 kBesideTheBox{10, 480};

// Describes a panel for the shared tests: how to open it, which ids its products need and which
// text proves that it is open.
struct StoreCase {
    const char* name;
    const char* idPrefix;
    const char* title;
    // A plain function pointer, so the lambdas below cannot capture anything and get the world as
    // an argument.
    void (*open)(GameWorld&);
};
const StoreCase kCoins{"coins", "chips", "GET SOME COINS",
                       [](GameWorld& world) { world.game().store().getIAPListForChips(); }};
const StoreCase kEnergy{"energy", "energy", "GET SOME ENERGY",
                        [](GameWorld& world) { world.game().store().getIAPListForEnergy(); }};
const StoreCase kPowerUps{"power_ups", "power", "Power-Ups",
                          [](GameWorld& world) { world.game().store().getIAPListForPowerUps(); }};
// The offer has no method that opens it and arrives as a push instead. It names 1000 products, and
// those missing from the current product list are skipped, so the same offer works for tests with
// few products.
const StoreCase kOffer{"offer", "power", "You are running out of power ups", [](GameWorld&) {
                           PaywallInfoStruct offer;
                           for (int n = 1; n <= 1000; ++n) offer.sku_list.push_back("power." + std::to_string(n));
                           simulatePush(offer);
                       }};

// GoogleTest finds this function through the type's namespace and prints the name of a failing
// case instead of its bytes.
void PrintTo(const StoreCase& kind, std::ostream* out) { *out << kind.name; }

// Searches the screen at each call, so it finds the list of the current panel after another one
// was opened. A panel with a list must be on the screen.
ListView& productList() { return *on_screen::findNode<ListView>(); }

class StorePanels : public StoreTest {
protected:
    void open(const StoreCase& kind) {
        kind.open(world);
        waitForAnimation();
    }
    // The products are set before the panel opens, so the panel is built with them.
    void startAndOpen(const StoreCase& kind, Products products) {
        world.start();
        setProducts(std::move(products));
        open(kind);
    }
    // Sets the snacks before the login. The list that the server sends after the login then changes only their amounts.
    void startWithSnacks(const std::vector<EnergyStruct>& snacks, int products) {
        world.step(0);  // launches the game
        setSnacks(snacks);
        startAndOpen(kEnergy, makeProducts("energy", products));
    }
    void setSnacks(const std::vector<EnergyStruct>& snacks) { simulatePush(EnergyInventoryStruct{snacks}); }
    void setPictures(const std::vector<ProductIdUrlStruct>& pictures) { simulatePush(ProductIdUrlInfo{pictures}); }
    // The answer must be registered before the request is sent. `refillTime` is a time in Unix
    // seconds, or the remaining seconds if it is small.
    void setNextRefill(const std::string& energy, std::int64_t refillTime) {
        world.gameServer().answerOnce("energyrefill", "<energy>" + energy + "</energy><utc_next_etime>" +
                                                          std::to_string(refillTime) + "</utc_next_etime>");
        game().inventory().askForNextEnergy();
        world.processUntilIdle();
    }
    // Fails if no picture is known yet, so the world must have started. After setPictures() it
    // returns the first URL that was set there.
    std::string serverPictureUrl() { return game().store().getProductIdURlVector().at(0).url; }
};

using CoinStore = StorePanels;
using EnergyStore = StorePanels;
using PowerUpStore = StorePanels;

// Runs each of its tests for all four panels. A test that needs special rows belongs in a class
// with its own list of panels, such as ProductRows.
class EachStorePanel : public StorePanels, public testing::WithParamInterface<StoreCase> {
protected:
    const StoreCase& kind = GetParam();
    // The brackets are needed: they create a std::string first, since two character pointers
    // cannot be added.
    void savePicture(const std::string& what) { world.savePicture(kind.name + ("-" + what)); }
};
INSTANTIATE_TEST_SUITE_P(, EachStorePanel, testing::Values(kCoins, kEnergy, kPowerUps, kOffer));

TEST_P(EachStorePanel, OpensWithoutProductsAndClosesByBackKeyOrTap) {
    // The single product is not listed, which keeps it out of the three stores.
    startAndOpen(kind, {{.productId = "power.1", .price = "$1", .isListed = false}});
    EXPECT_TRUE(world.shows(kind.title));
    EXPECT_FALSE(world.shows("yq_ui_shop_ui_offer_btn.png"));
    savePicture("empty");

    // Releasing a key other than the back key must leave the panel open.
    world.stage().releaseKey(kBackKey + 1);
    waitForAnimation();
    EXPECT_TRUE(world.shows(kind.title));
    world.pressBack();
    waitForAnimation();
    EXPECT_FALSE(world.shows(kind.title));
    // The power-up store closes without this sound. Comparing the pointers is enough, because the
    // parameter is a copy of kPowerUps and shares its title.
    EXPECT_EQ(world.playCount("Tap-Close"), kind.title == kPowerUps.title ? 0 : 1);

    open(kind);
    EXPECT_TRUE(world.shows(kind.title));
    world.tapAt(kBesideTheBox);
    waitForAnimation();
    EXPECT_FALSE(world.shows(kind.title));
}

TEST_P(EachStorePanel, CreatesOnlyTheVisibleRowsOfALongProductList) {
    startAndOpen(kind, makeProducts(kind.idPrefix, 1000));
    const int nodesAtTop = world.countObjects().nodes;
    // A node for each of the 1000 products would far exceed this limit, so rows must exist only
    // near the visible part.
    EXPECT_LT(nodesAtTop, 200);

    ListView& list = productList();
    const Vec2 finger = TestStage::centerOf(list);
    world.stage().drag(finger, finger + Vec2{0, 400});
    // The list begins at its smallest offset, which is negative, and ends at 0. The drag must move
    // it by exactly the length of the finger's path.
    EXPECT_FLOAT_EQ(list.offset().y - list.minOffset().y, 400);
    EXPECT_FALSE(world.shows("Processing Your Request")) << "a drag must not buy a product";
    while (list.offset().y < 0) list.setOffset(list.offset() + Vec2{0, 170});
    // The loop above reaches the end in steps of 170, so rows are created and dropped all along
    // the way. The last two products must then be visible.
    EXPECT_THAT(world.texts(), IsSupersetOf({"$999", "$1000"}));
    // Rows that stay behind after scrolling would add up over 1000 products. The small margin
    // allows for a different number of rows at the end.
    EXPECT_LT(world.countObjects().nodes, nodesAtTop + 20);
    savePicture("thousand");
}

TEST_P(EachStorePanel, LongProductTitlesDoNotCoverThePrice) {
    Products products = makeProducts(kind.idPrefix, 5);
    // The best buy can move to the banner, which leaves four products as rows. Their titles cover
    // long text, several scripts, and a title without an amount or a colon.
    products[0].isBestBuy = true;
    products[0].title = "1000000000 of the very best: and then a good many more than that (Yarvel Quiz)";
    products[1].title = "२५००० सिक्के: बड़ा पैक";
    products[2].title = "1000000000 Goldmünzen im Sonderangebot: Riesensparpaket mit allem Drum und Dran";
    products[3].title = "500 金币: 超值礼包";
    products[4].title = "Untitled";
    for (ProductInfoStruct& product : products) product.price = "Rp 1.499.000,00";
    startAndOpen(kind, products);
    savePicture("long");

    int linesSeen = 0;
    for (const Node* button : on_screen::findPictures("yq_ui_shop_ui_holder_btn.png")) {
        for (const auto& neighbour : button->parent()->children()) {
            const auto* line = as<Label>(neighbour);
            // The banner has the same button, but its label may be placed differently. Only labels
            // inside a ProductRow are compared.
            if (!line || !as<ProductRow>(button->parent()->parent())) continue;
            // The text must end to the left of the price button. Both bounds are in the
            // coordinates of their common parent.
            EXPECT_LE(line->bounds().right(), button->bounds().x) << line->string();
            ++linesSeen;
        }
    }
    // Without this count the test would pass even if the search found no label at all. Four rows
    // give at least four labels.
    EXPECT_GE(linesSeen, 4);
}

TEST_P(EachStorePanel, SellsDisplayedProductsAfterTheProductListHasChanged) {
    startAndOpen(kind, makeProducts(kind.idPrefix, 30));
    // The panel keeps the products it was built with, so an emptied list must not turn a visible
    // price into a dead button.
    setProducts({});
    world.tap("$30");
    EXPECT_TRUE(world.shows("Processing Your Request"));
}

// Covers the panels whose rows can get a picture from the server. Coin rows are left out, as they
// show a heap chosen by the amount.
class ProductRows : public EachStorePanel {
protected:
    // Returns whether the row with this price shows a picture from the game's assets.
    static bool isAssetPictureShown(const std::string& price) {
        // Relies on the structure of a row: the price lies two levels below the board, and the
        // picture is the board's last child. A change of that order breaks this check.
        const Node& board = *on_screen::find(price)->parent()->parent();
        const Node* picture = board.children().back().get();
        // Some rows show the picture on a background plate.
        if (!picture->children().empty()) picture = picture->children().front().get();
        // A downloaded picture has no asset name, so an empty name means that the server's picture
        // is shown.
        return !as<const Sprite>(picture)->pictureName().empty();
    }
};
INSTANTIATE_TEST_SUITE_P(, ProductRows, testing::Values(kEnergy, kPowerUps, kOffer));

TEST_P(ProductRows, NeverShowThePictureOfAnotherProduct) {
    world.start();
    const std::string first = kind.idPrefix + std::string(".1");
    // The first product has two entries, and the second leads to no picture. The picture of the
    // first entry must appear in the end all the same.
    setPictures({{first, serverPictureUrl()}, {first, world.gameServer().url("/nothing")}});
    setProducts(makeProducts(kind.idPrefix, 50));
    const auto expectOnlyShippedPictures = [&] {
        for (int index = 0; index < 50; ++index) {
            // Rows outside the visible part may not exist. Those that exist but are not shown pass
            // the check below as well.
            if (!productList().row(index)) continue;
            // Indexes begin with 0, but the products and their prices begin with 1.
            const std::string price = "$" + std::to_string(index + 1);
            EXPECT_TRUE(!world.shows(price) || isAssetPictureShown(price)) << price;
        }
    };

    // The first row is reused for another product while its picture is still loading.
    kind.open(world);
    // Scrolls to the end without waiting, so the download for product 1 finishes when its row
    // shows another product or is gone.
    productList().setOffset({});
    waitForAnimation();
    roles::Downloads later;
    bool hasCome = false;
    // Loads the same picture again as a signal. When this later download has arrived, the one
    // started by the row should have arrived too, so a wrong picture would be visible by now.
    later.downloadImage(
        serverPictureUrl(), [&](const auto&) { hasCome = true; }, "", 0);
    ASSERT_TRUE(world.waitUntil([&] { return hasCome; }));
    expectOnlyShippedPictures();

    // This time the picture is shown before the row is reused. The second scroll then checks that
    // the row drops it for the next product.
    productList().reload();
    ASSERT_TRUE(world.waitUntil([&] { return !isAssetPictureShown("$1"); }));
    productList().setOffset({});
    expectOnlyShippedPictures();
}

TEST_F(StorePanels, TapOnTheBackgroundClosesAStoreButNotASpecialOffer) {
    startAndOpen(kOffer, makeProducts("power", 2));
    // This text is part of the offer's background. The same tap on a store's title closes the
    // store, as the second half shows.
    world.tap("Buy power ups from the discounted offers below");
    waitForAnimation();
    EXPECT_TRUE(world.shows(kOffer.title));

    open(kCoins);
    // Set by hand, so that the last check can see the closing store clear it.
    settings().setBool(keys::kCoinStoreClicked, true);
    world.tap(kCoins.title);
    waitForAnimation();
    EXPECT_FALSE(world.shows(kCoins.title));
    EXPECT_FALSE(settings().getBool(keys::kCoinStoreClicked));
}

TEST_F(StorePanels, NewSpecialOfferReplacesTheOpenOne) {
    world.start();
    setProducts(makeProducts("power", 2));
    // Each offer names one of the two products, so the price of the other product would reveal
    // that the old offer is still visible.
    for (const auto& [sku, price, otherPrice] : {std::tuple("power.1", "$1", "$2"), {"power.2", "$2", "$1"}}) {
        simulatePush(PaywallInfoStruct{.sku_list = {sku}});
        waitForAnimation();
        EXPECT_TRUE(world.shows(price));
        EXPECT_FALSE(world.shows(otherPrice));
    }
    // One press must be enough. An old offer left beneath the new one would still show the title.
    world.pressBack();
    waitForAnimation();
    EXPECT_FALSE(world.shows(kOffer.title));
}

TEST_F(CoinStore, AlignsCoinAmountsAndShowsLargerHeapsForLargerPacks) {
    world.start();
    Products packs = makeProducts("chips", 4);
    int pack = 0;
    // The amounts are deliberately unsorted, so the heaps cannot follow from the position in the
    // list. The largest pack becomes the banner and is not compared with the rows.
    for (const char* amount : {"25000", "500", "2000", "10000"}) packs[pack++].title = std::string(amount) + " Coins";
    packs.front().isBestBuy = true;
    setProducts(packs);
    open(kCoins);
    world.savePicture("coins");
    const auto endOf = [](const char* amount) {
        const Node& label = *on_screen::findText(amount);
        // The right end of the label in world coordinates, since labels of different rows have
        // different parents.
        return label.toWorld(label.at(1, 0)).x;
    };
    EXPECT_NEAR(endOf("500"), endOf("10000"), 0.5f);
    EXPECT_NEAR(endOf("2000"), endOf("10000"), 0.5f);
    // The four packs are spread over five heap sizes, from 1 for the smallest to 5 for the
    // largest, so heap 4 is not used.
    for (const char* heap : {"coinstack1.png", "coinstack2.png", "coinstack3.png", "coinstack5.png"}) {
        EXPECT_TRUE(world.shows(heap)) << heap;
    }
}

TEST_F(CoinStore, ShowsNoFreeCoinsButtonWithoutAnOfferWall) {
    world.start();
    setProducts(makeProducts("chips", 1));
    // The argument states whether an offer wall is available, and the button must depend on it.
    game().store().showCoinPurchaseLayer(false);
    waitForAnimation();
    EXPECT_FALSE(world.shows("shop_t_btn.png"));
}

TEST_F(EnergyStore, BannerShowsThePictureOfItsOwnProduct) {
    world.start();
    // The entry of another product comes first and leads to no picture. A banner that took the
    // first entry would keep the carrot, which is the picture shown until the download arrives.
    setPictures({{"chips.1", world.gameServer().url("/nothing")}, {"energy.1", serverPictureUrl()}});
    Products products = makeProducts("energy", 2);
    products[0].isBestBuy = true;
    setProducts(products);
    open(kEnergy);
    // The featured product must not be repeated as a row.
    EXPECT_THAT(world.texts(), Contains("Pack 1").Times(1));
    EXPECT_TRUE(world.waitUntil([&] { return !world.shows("yq_ui_shop_ui_carrot.png"); }));
}

// The device's store may be unavailable, as in this test.
TEST_F(EnergyStore, OwnedSnacksCanBeUsedWhileNoPricesAreAvailable) {
    world.start();
    open(kCoins);
    world.savePicture("coins-unpriced");
    open(kEnergy);
    world.savePicture("energy-unpriced");
    setSnacks({{.name = "broccoli", .amount = "1"}});
    world.tap("Use");  // the frontmost button, which belongs to the last tile
    EXPECT_THAT(world.gameServer().receivedStanzas("claimenergy"), SizeIs(1));
    // A row without a price must explain itself instead of starting an order that the phone cannot
    // fulfil.
    world.tap(*on_screen::findNode<ProductRow>());
    EXPECT_TRUE(world.shows("No Products Found"));
    EXPECT_FALSE(world.shows("Processing Your Request"));
}

// The product list is sent again whenever the device's store rejects a request for prices.
TEST_F(CoinStore, KeepsItsScrollPositionWhenTheProductListArrivesAgain) {
    Products products = makeProducts("chips", 30);
    for (ProductInfoStruct& product : products) product.price.clear();
    startAndOpen(kCoins, products);
    // Scrolls to the end. A list that was rebuilt from scratch would return to its top, where the
    // offset is negative.
    productList().setOffset({});
    setProducts(products);
    EXPECT_FLOAT_EQ(productList().offset().y, 0);
}

TEST_F(EnergyStore, LastSnackCanBeUsedOnlyOnce) {
    startWithSnacks({{.name = "Almond", .amount = "1"}}, 1);
    EXPECT_TRUE(world.shows("yq_energy_almond.png"));
    // The server ignores the claim, so no new amount arrives and the panel must count down by
    // itself.
    world.gameServer().interceptOnce("claimenergy", [](auto&, auto&) {});

    world.tap("Use");
    world.tap("Use");
    // The amount falls to 0 at the first tap, and the second tap must not send another claim.
    EXPECT_THAT(world.texts(), Contains("0"));
    ASSERT_THAT(world.gameServer().receivedStanzas("claimenergy"), SizeIs(1));
    EXPECT_EQ(world.gameServer().receivedStanzas("claimenergy").back()["query"]["energyid"].text, "Almond");
}

TEST_F(EnergyStore, QuickTapsUseOneSnackEachAndBuyNothing) {
    startWithSnacks({{.name = "Almond", .amount = "5"}}, 8);
    world.gameServer().interceptOnce("claimenergy", [](auto&, auto&) {});
    // The position is read once. Each push may rebuild the tiles, and the next tap must still hit
    // the button at the same place.
    const Vec2 use = TestStage::centerOf(*on_screen::find("Use"));
    for (const char* left : {"4", "3", "2"}) {
        world.tapAt(use);
        // Reports the amount that the tap should have left, from 5 down to 2.
        setSnacks({{.name = "Almond", .amount = left}});
        world.run(0.1f);
    }
    EXPECT_THAT(world.gameServer().receivedStanzas("claimenergy"), SizeIs(3));
    EXPECT_THAT(world.texts(), IsSupersetOf({kEnergy.title, "2"}));
    // A tap that missed the button and reached a product row would have started an order.
    EXPECT_FALSE(world.shows("Processing Your Request"));
    world.savePicture("energy-used");
}

TEST_F(EnergyStore, SnackCanBeUsedAgainAfterTheServerRejectedItsUse) {
    startWithSnacks({{.name = "Almond", .amount = "1"}}, 1);
    for (int tries = 0; tries < 2; ++tries) {
        // The refusal must return the snack. Otherwise the amount would remain 0 and the second
        // round could send no claim.
        world.gameServer().refuseOnce("claimenergy", "Not now");
        world.tap("Use");
        waitForAnimation();
    }
    EXPECT_THAT(world.gameServer().receivedStanzas("claimenergy"), SizeIs(2));
}

TEST_F(StorePanels, InventoryPushDoesNotReopenAClosingStore) {
    startAndOpen(kEnergy, makeProducts("energy", 1));
    world.pressBack();
    // Arrives while the closing animation is still running. Updating the panel at this moment must
    // not show it again.
    setSnacks({{.name = "almond", .amount = "7"}});
    waitForAnimation();
    EXPECT_FALSE(world.shows(kEnergy.title));

    open(kPowerUps);
    world.pressBack();
    simulatePush(PowerUpInventoryStruct{{{.name = "50-50", .amount = "7"}}});
    waitForAnimation();
    EXPECT_FALSE(world.shows(kPowerUps.title));

    open(kEnergy);
    // The push that came during the closing was kept, although the panel did not reopen for it.
    EXPECT_TRUE(world.shows("7"));
}

TEST_F(EnergyStore, AllSnacksCanBeReachedByScrolling) {
    startAndOpen(kEnergy, makeProducts("energy", 1));
    setSnacks({{.name = "broccoli", .amount = "3"}});
    waitForAnimation();
    const Vec2 spinach = TestStage::centerOf(*on_screen::find("yq_energy_spinach.png"));
    // Drags the tiles 300 to the left to uncover those beyond the right edge, among them the
    // broccoli.
    world.stage().drag(spinach, spinach - Vec2{300, 0});
    EXPECT_THAT(world.texts(), Contains("3"));
    world.tap("Use");
    EXPECT_EQ(world.gameServer().receivedStanzas("claimenergy").at(0)["query"]["energyid"].text, "broccoli");
}

TEST_F(EnergyStore, TapUsesNoSnackWhenAnInventoryPushRemovesTheUseButton) {
    startWithSnacks({{.name = "Almond", .amount = "5"}}, 1);
    // The finger is lifted before the push in the first round and after it in the second. In
    // neither case may the tap use a snack.
    for (const bool isLiftedFirst : {true, false}) {
        const Vec2 button = TestStage::centerOf(*on_screen::find("Use"));
        world.stage().touch(button);
        if (isLiftedFirst) world.stage().endTouch(button);
        setSnacks({});
        if (!isLiftedFirst) world.stage().endTouch(button);
        waitForAnimation();
    }
    EXPECT_THAT(world.gameServer().receivedStanzas("claimenergy"), SizeIs(0));
    EXPECT_TRUE(world.shows(kEnergy.title));
}

TEST_F(EnergyStore, CountsDownToTheNextEnergyAndSavesTheRemainingTimeWhenClosed) {
    startAndOpen(kEnergy, makeProducts("energy", 1));
    const auto refillIn = [&](int seconds) {
        // The server states the time of the next energy and not the time left, so the seconds are
        // added to the current time.
        const auto due = static_cast<std::int64_t>(unixTime()) + seconds;
        setNextRefill("4", due);
    };
    refillIn(92);
    EXPECT_THAT(world.texts(), IsSupersetOf({"FREE ENERGY IN", "1 Min 32 Sec"}));
    ASSERT_TRUE(world.waitFor("1 Min 30 Sec", 3));

    // Sets the time again right before closing, so the saved value is exactly 90 and does not
    // depend on how long the steps above took.
    refillIn(90);
    settings().setBool(keys::kEnergyStoreClicked, true);
    world.pressBack();
    EXPECT_EQ(settings().getText(keys::kEnergyRechargeTime), "90");
    EXPECT_FALSE(settings().getBool(keys::kEnergyStoreClicked));
    waitForAnimation();

    // Set while the store is closed. The store must read the time when it opens and reach zero
    // soon after.
    refillIn(2);
    open(kEnergy);
    ASSERT_TRUE(world.waitFor("Your Energy Is Coming Soon", 4));
    EXPECT_FALSE(world.shows("FREE ENERGY IN"));
    world.savePicture("energy-soon");
    // The energy now equals the capacity, so the full message replaces the countdown and 0 is
    // saved on closing.
    setNextRefill("10", 0);
    EXPECT_TRUE(world.shows("YOUR ENERGY IS FULL !!"));
    world.pressBack();
    EXPECT_EQ(settings().getText(keys::kEnergyRechargeTime), "0");
    waitForAnimation();
    // This player is not logged in via Facebook, so closing suggests nothing.
    EXPECT_EQ(game().store().getFreeEnergyPopupSource(), "");
}

TEST_F(EnergyStore, ShowsTheEnergyCountdownOnlyWhileEnergyIsNotFull) {
    startAndOpen(kEnergy, makeProducts("energy", 1));
    // Goes back to 9 after 10, to check that the countdown returns after the full message.
    for (const auto& [energy, expectedText] :
         {std::pair(9, "FREE ENERGY IN"), {10, "YOUR ENERGY IS FULL !!"}, {9, "FREE ENERGY IN"}}) {
        world.gameServer().setEnergy(energy);
        // Slightly longer than one second, the interval at which the countdown text changes.
        world.run(1.1f);
        EXPECT_TRUE(world.shows(expectedText)) << energy;
    }
}

TEST_F(EnergyStore, EnergyCountdownIsCorrectWhenThePhonesClockIsAhead) {
    startAndOpen(kEnergy, makeProducts("energy", 1));
    // The server is 300 seconds behind the phone. Measured with the phone's clock, a refill at
    // server time + 92 would already be 208 seconds past.
    const auto serverTime = static_cast<std::int64_t>(unixTime()) - 300;
    world.gameServer().answerOnce("getgameservertime", "<server_time>" + std::to_string(serverTime) + "</server_time>");
    game().configLoader().syncServerTime();
    world.processUntilIdle();
    setNextRefill("4", serverTime + 92);
    EXPECT_TRUE(world.shows("1 Min 32 Sec"));
    // Far too small for a current Unix time, so it is taken as a duration: 75 = 60 + 15.
    setNextRefill("4", 75);  // The server can also send the remaining seconds.
    EXPECT_TRUE(world.shows("1 Min 15 Sec"));
}

TEST_F(EnergyStore, SuggestsAskingFacebookFriendsForEnergyAfterClosing) {
    startAndOpen(kEnergy, makeProducts("energy", 1));
    settings().setText(keys::kLogin, keys::kFacebook);
    ASSERT_TRUE(game().me().isLoggedInViaFacebook());
    world.pressBack();
    world.run(0.2f);
    // The suggestion waits for the closing animation, so shortly after the back key it is not
    // there yet.
    EXPECT_EQ(game().store().getFreeEnergyPopupSource(), "");
    waitForAnimation();
    EXPECT_EQ(game().store().getFreeEnergyPopupSource(), "Energy purchase Layer");
}

TEST_F(PowerUpStore, ShowsZeroForInvalidPowerUpAmounts) {
    world.step(0);  // launches the game
    // The first name is in capitals and must still find the poll picture. The other two names are
    // unknown and get a common picture, and their amounts are not numbers and count as 0.
    simulatePush(PowerUpInventoryStruct{{{"PUBLIC POLL", "123456"}, {"freeze", "abc"}, {"Fifty", ""}}});
    startAndOpen(kPowerUps, makeProducts("power", 1));
    EXPECT_THAT(on_screen::findPictures("yq_power_poll.png"), SizeIs(1));
    EXPECT_THAT(on_screen::findPictures("yq_power_chance.png"), SizeIs(2));
    EXPECT_THAT(world.texts(), Contains("0").Times(2));
    EXPECT_TRUE(world.shows("A little help goes a long way"));
    world.savePicture("power_ups-counts");

    // A tap on the amount must leave it unchanged and in one place.
    world.tap("123456");
    waitForAnimation();
    EXPECT_THAT(world.texts(), Contains("123456").Times(1));
}

TEST_F(StorePanels, ShowInventoryChangesThatArrivedWhileTheyWereClosed) {
    startAndOpen(kPowerUps, makeProducts("power", 1));
    open(kEnergy);
    // The power-up store is covered by the energy store at this point, so it must take the new
    // amount when it opens again.
    world.gameServer().setPowerUps("50-50", 41);
    open(kPowerUps);
    EXPECT_THAT(world.texts(), Contains("41"));

    // The same check the other way round, with a snack that arrives while the energy store is
    // closed.
    setSnacks({{.name = "carrot", .amount = "42"}});
    open(kEnergy);
    EXPECT_THAT(world.texts(), Contains("42"));
}

}  // namespace
