/*
 * Tests the daily bonus panel by what the screen shows. A bonus arrives either as a simulated push
 * with amounts chosen by the test or as an event of the practice server, and the tests then look
 * for its texts and pictures. The fixture runs over an empty lobby. The last test builds its own
 * world with the real lobby, because it checks what remains open there after the coin store has
 * closed.
 */
#include "controller/economy/admin_messages.h"
#include "controller/economy/store.h"
#include "controller/overlays/panels.h"
#include "engine/engine.h"
#include "platform/settings_keys.h"
#include "protocol/account/admin_messages.h"
#include "store/store_test.h"
#include "world/simulate_push.h"

using namespace engine;
using testing::SizeIs;

namespace {

class DailyBonus : public StoreTest {
protected:
    DailyBonus() { world.start(); }

    // Day n brings n times `coinsPerDay`, so (2, 3, 111) gives 111, 222 and 333. The 64-bit
    // parameter makes the product 64-bit too: 1000 days at 1'000'000'000 coins reach 10^12, which
    // an int cannot hold.
    void receiveBonus(int today, int days, std::int64_t coinsPerDay = 100) {
        YarvelAdminMessageInfo message{.today = today};
        for (int day = 1; day <= days; ++day) message.loyaltyBonus[day] = day * coinsPerDay;
        simulatePush(message);
    }
    bool isOpen() const { return world.shows("db_title.png"); }
};

TEST_F(DailyBonus, MarksPastDaysWithACheckmarkAndTodayWithARosette) {
    // With today = 4, days 1 to 3 have checkmarks and day 4 has the rosette. Day 0 lies before the
    // list and day 8 after its seven days, so neither gets a rosette.
    const struct { int today, checks, rosettes; } cases[] = {{0, 0, 0}, {1, 0, 1}, {4, 3, 1}, {7, 6, 1}, {8, 7, 0}};
    for (const auto& [today, checks, rosettes] : cases) {
        // The bonus of the previous case is still open here. The exact counts below would also
        // reveal marks left over from it.
        receiveBonus(today, 7);
        EXPECT_THAT(on_screen::findPictures("db_check.png"), SizeIs(checks)) << today;
        EXPECT_THAT(on_screen::findPictures("db_redshape.png"), SizeIs(rosettes)) << today;
        world.savePicture("bonus-" + std::to_string(today));
    }
}

TEST_F(DailyBonus, ClosesAfterATapAndOpensAgainForTheNextBonus) {
    world.gameServer().triggerEvent(practice::ServerEvent::DailyBonus);
    ASSERT_TRUE(world.waitFor(" DAY 7"));
    const std::string reminder = as<Label>(on_screen::find("Return in"))->string();
    world.tap(" DAY 3");
    EXPECT_FALSE(isOpen());

    // The reminder is precise to the minute, so the step must be longer than one minute to change
    // its text.
    world.step(61);
    receiveBonus(2, 3, 111);
    // This is day 3 of the new bonus, 3 * 111. The missing day 4 shows that the seven days of the
    // old bonus are gone.
    EXPECT_TRUE(world.shows("333"));
    EXPECT_FALSE(world.shows(" DAY 4"));
    EXPECT_TRUE(world.shows("Return in"));
    EXPECT_FALSE(world.shows(reminder));
    world.pressBack();
    EXPECT_FALSE(isOpen());
}

TEST_F(DailyBonus, LatestBonusReappearsAfterAnotherPanelHasReplacedIt) {
    setProducts(makeProducts("chips", 1));
    receiveBonus(1, 3);
    receiveBonus(2, 3, 111);
    game().store().getIAPListForChips();
    waitForAnimation();
    ASSERT_FALSE(isOpen());
    world.pressBack();
    ASSERT_TRUE(world.waitFor("db_title.png"));
    // The first bonus would show 300 for day 3.
    EXPECT_TRUE(world.shows("333"));
}

TEST_F(DailyBonus, ListOfAThousandDaysCanBeScrolled) {
    receiveBonus(999, 1000, 1'000'000'000);
    world.waitUntilTapsAreAccepted();
    const Vec2 day = TestStage::centerOf(*on_screen::find(" DAY 7"));
    world.stage().drag(day, day + Vec2{0, 400});
    EXPECT_TRUE(world.shows(" DAY 10"));

    // A zero offset is the end of the list, where day 1000 can be tapped.
    on_screen::findNode<ListView>()->setOffset({});
    world.savePicture("bonus-thousand");
    world.tap(" DAY 1000");
    EXPECT_FALSE(isOpen());
}

TEST_F(DailyBonus, BuyMoreCoinsButtonOpensTheCoinStore) {
    setProducts(makeProducts("chips", 1));
    // With false as the second argument the free coins button is missing, and the remaining button
    // must move to the middle of the screen.
    game().adminMessages().showDailyBonusLayer({.today = 1, .dailyBonuses = {{1, 100}}}, false);
    EXPECT_FALSE(world.shows("Get Free Coins!!"));
    EXPECT_FLOAT_EQ(TestStage::centerOf(*on_screen::find("Buy More Coins!!")).x, visibleSize().width / 2);

    world.tap("Buy More Coins!!");
    waitForAnimation();
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(world.shows("GET SOME COINS"));
    EXPECT_EQ(game().store().getCoinStoreSource(), "daily bonus");
}

TEST(DailyBonusInTheLobby, DoesNotReappearAfterTheCoinStoreHasClosed) {
    ScreenWorld world;
    // The guest has already been asked for a name.
    settings().setBool(keys::kFirstTimeGuestUser, true);
    world.start();
    // An empty product list keeps the store from opening at the first tap on the button.
    world.session().purchases().SignalProductList(std::make_shared<ProductAndOfferInfoStruct>());
    world.gameServer().triggerEvent(practice::ServerEvent::DailyBonus);
    ASSERT_TRUE(world.waitFor(" DAY 7"));
    world.tap("Buy More Coins!!");
    EXPECT_TRUE(world.shows(" DAY 7")) << "the bonus must stay open while the store has no products";
    world.run(3);

    const ProductAndOfferInfoStruct stock{.products = {{.productId = "chips.1", .price = "$1", .title = "1 Coin"}}};
    world.session().purchases().SignalProductList(std::make_shared<ProductAndOfferInfoStruct>(stock));
    world.tap("Buy More Coins!!");
    world.run(0.5f);
    ASSERT_TRUE(world.shows("GET SOME COINS"));
    world.pressBack();
    world.run(1);
    // Here the player left the bonus by its own button, so closing the store must not bring it
    // back, unlike after a store that merely replaced it.
    EXPECT_THAT(world.game().panels().getOpenLayers(), SizeIs(0));
}

}  // namespace
