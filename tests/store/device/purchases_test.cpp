/*
 * Tests purchases from the tap to the credited amount, between a simulated phone and the practice
 * server. A normal purchase calls payForProduct on the phone, sends a payment stanza with the
 * receipt to the server, and calls consumeProduct once the server has credited it. Many tests
 * break this path at one point, by a refused or unanswered receipt, a cancelled order, a full disk
 * or a lost connection. They then check that the product is credited once and can be sold again.
 */
#include <gmock/gmock.h>

#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/flow/sign_in.h"
#include "device/java_device.h"
#include "practice/server.h"
#include "screens/screen_world.h"
#include "support/full_disk.h"

using practice::ServerEvent;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// The player has 5000 coins, 4 energy and three of each power-up.
class Purchases : public testing::Test {
protected:
    explicit Purchases(bool plainLobby = true)
        : world({.serverOptions = {.initial_energy = 4}, .hasEmptyLobby = plainLobby}) {
        world.start();
        // The phone's products must have arrived before a test opens a store.
        processUntilIdle();
        EXPECT_TRUE(game().store().hasProducts());
        // Discards the calls made during the start, so that the tests count only their own.
        phone.takeCalls();
    }

    GameController& game() { return world.game(); }

    // Waits several times, because a reply of the phone may cause a request to the server, and the server's reply may
    // cause another call to the phone.
    void processUntilIdle() {
        // Each round lets the phone finish before the world, because a reply of the phone can
        // start a request to the server. Four rounds are a fixed limit. A longer chain of replies
        // would need more.
        for (int round = 0; round < 4; ++round) {
            phone.waitUntilIdle();
            world.processUntilIdle();
        }
    }
    void waitForAnimation() { world.run(0.5f); }
    void tapAndSettle(std::string_view target) {
        world.tap(target);
        processUntilIdle();
    }
    // Orders a product, and waits until the notice about the purchase has disappeared.
    void buy(std::string_view target) {
        // Tests that look for a notice use tapAndSettle() instead, because the notice is gone when
        // this method returns.
        tapAndSettle(target);
        world.run(3.2f);
    }
    // Takes all calls from the phone and drops those with another prefix. A later check cannot
    // find the dropped calls, so a test that needs two kinds of calls cannot ask for them one
    // after the other.
    std::vector<std::string> takeCallsWithPrefix(const std::string& prefix) {
        processUntilIdle();
        std::vector<std::string> calls = phone.takeCalls();
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(prefix); });
        return calls;
    }
    // Saves a picture of the screen. With `fixedPicture`, first waits until the server's picture has replaced it.
    void savePicture(const std::string& name, std::string_view fixedPicture = "none.png") {
        EXPECT_TRUE(world.waitUntil([&] { return !world.shows(fixedPicture); }))
            << "the server's pictures were not loaded";
        world.savePicture(name);
    }

    // The phone is declared before the world, so it is ready when the world is constructed and is
    // destroyed after it.
    JavaDevice phone;
    ScreenWorld world;
};

TEST_F(Purchases, CoinsCanBeBoughtFromTheStoresListAndBanner) {
    game().store().getIAPListForChips();
    waitForAnimation();
    savePicture("coins");

    buy("2,000");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 7000);
    EXPECT_FALSE(world.shows("Processing Your Request"));
    // The trailing space belongs to the banner, whose text keeps the space after the amount. The
    // rows show the amount without it.
    buy("25,000 ");
    // 5000 + 2000 + 25000. The server must have reached the same sum as the wallet.
    EXPECT_EQ(game().wallet().getMoneyInInt(), 32000);
    EXPECT_EQ(world.gameServer().playerInfo().coins, 32000);
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.consumeProduct"), SizeIs(2));
    EXPECT_TRUE(world.shows("GET SOME COINS"));
}

TEST_F(Purchases, EnergyCanBeBoughtDirectlyOrAsSnacks) {
    game().store().getIAPListForEnergy();
    waitForAnimation();
    savePicture("energy", "yq_ui_shop_ui_carrot.png");
    buy("Full Tank");
    // The player began with 4, so the full tank brought 10.
    EXPECT_EQ(game().wallet().getMyEnergy(), "14");

    buy("Broccoli");
    world.tap("Use");  // the frontmost button, which belongs to the last tile
    // The used broccoli adds 5 to the 14.
    EXPECT_EQ(game().wallet().getMyEnergy(), "19");
}

TEST_F(Purchases, StoreShowsTheNewAmountsOfBoughtPowerUps) {
    game().store().getIAPListForPowerUps();
    waitForAnimation();
    savePicture("power-ups", "yq_power_offer.png");

    buy("Public Poll");
    // The poll rises from 3 to 8. The pack then adds 10 to each kind, which gives 18 for the poll
    // and 13 for the other two.
    EXPECT_THAT(world.texts(), Contains("8").Times(1));
    buy("Mega Pack");
    EXPECT_THAT(world.texts(), Contains("13").Times(2));
    EXPECT_THAT(world.texts(), Contains("18").Times(1));
    EXPECT_EQ(world.gameServer().playerInfo().power_ups.at("public poll"), 18);
}

TEST_F(Purchases, SpecialOfferSellsAProductThatNoStoreLists) {
    game().store().getIAPListForPowerUps();
    waitForAnimation();
    // The product exists on the phone, but the store must not list it. It can be bought through
    // the offer alone.
    EXPECT_FALSE(on_screen::scrollTo("Giant Pack"));

    world.pressBack();
    world.gameServer().triggerEvent(ServerEvent::SpecialOffer);
    waitForAnimation();
    savePicture("offer", "yq_rl_unlimited-icon.png");
    const engine::Vec2 row = engine::TestStage::centerOf(*on_screen::find("Giant Pack"));
    // Taps the same point three times. The later taps meet an order that has already been made and
    // must not order again, so the phone receives one payForProduct call.
    for (int click = 0; click < 3; ++click) {
        world.tapAt(row);
        processUntilIdle();
        waitForAnimation();
    }
    savePicture("offer-bought");
    EXPECT_TRUE(world.shows("Processing Your Request")) << "only this notice confirms the purchase";
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.payForProduct"), SizeIs(1));
    // 3 + 20 from one pack. A second order would have raised it further.
    EXPECT_EQ(game().inventory().getPowerUpInventory().at(0).amount, "23");
}

TEST_F(Purchases, RejectedOrCancelledPurchaseAddsNoCoinsAndKeepsTheStoreOpen) {
    game().store().getIAPListForChips();
    waitForAnimation();

    // Replaces the server's handling of the next payment stanza with a refusal. Without a credit
    // the game must not consume the purchase, as consuming it would give up the paid product.
    world.gameServer().interceptOnce("payment",
                                     [](practice::ClientConnection& player, const practice::Element& receipt) {
                                         player.refuse(receipt, "<error code='400'>Forged.</error>");
                                     });
    buy("2,000");
    EXPECT_THAT(world.gameServer().receivedStanzas("payment"), SizeIs(1));
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.consumeProduct"), IsEmpty());

    // Now the phone itself cancels the order, so no receipt exists and the number of payment
    // stanzas stays at 1.
    phone.setAnswer("IAPGooglePlay.payForProduct", "1 cancelled");
    tapAndSettle("2,000");
    EXPECT_TRUE(world.shows("Purchase Cancelled"));
    EXPECT_FALSE(world.shows("Processing Your Request"));
    EXPECT_THAT(world.gameServer().receivedStanzas("payment"), SizeIs(1));
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5000);
    EXPECT_TRUE(world.shows("GET SOME COINS"));
}

TEST_F(Purchases, ProductCanBeBoughtAgainAfterConsumingItsPurchaseFailed) {
    game().store().getIAPListForChips();
    waitForAnimation();
    // The server credits this purchase, but the phone still holds it as unconsumed, which blocks a
    // new order of the same product.
    phone.setAnswer("IAPGooglePlay.consumeProduct", "missed");
    buy("2,000");
    phone.setAnswer("IAPGooglePlay.consumeProduct", "");
    // This try meets the unconsumed purchase and fails. The next one succeeds, so the sum is 5000
    // + 2 * 2000 = 9000.
    tapAndSettle("2,000");
    EXPECT_TRUE(world.shows("Purchase Cancelled"));
    // Lets the notice disappear before the next tap.
    world.run(4);
    buy("2,000");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 9000);
}

TEST_F(Purchases, PurchaseThatCouldNotBeSavedIsCreditedAtTheNextStart) {
    game().store().getIAPListForChips();
    waitForAnimation();
    {
        // Saving fails as long as this object lives. The inner block ends that before the restart,
        // so that the next start can save again.
        const FullDisk full(0);
        buy("2,000");
    }
    // The phone has taken the order, but the coins must wait until the purchase can be saved.
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5000);
    world.restart();
    world.start();
    processUntilIdle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), 7000);
    game().store().getIAPListForChips();
    waitForAnimation();
    // A second purchase works only if the recovered one was consumed after its credit.
    buy("2,000");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 9000);
}

TEST_F(Purchases, TapOnAPaidButUndeliveredProductSendsItsReceiptAgain) {
    game().store().getIAPListForChips();
    waitForAnimation();
    // The server does not answer any receipts.
    world.gameServer().interceptOnce("payment", [](auto&, auto&) {});
    buy("2,000");
    // This tap sends the stored receipt again and makes no new order. The server swallowed the
    // first receipt and answers the second, so 2000 coins are added once.
    tapAndSettle("2,000");
    savePicture("on-its-way");
    EXPECT_TRUE(world.shows("This is paid for and on its way"));
    EXPECT_THAT(world.gameServer().receivedStanzas("payment"), SizeIs(2));
    EXPECT_EQ(game().wallet().getMoneyInInt(), 7000);
}

TEST_F(Purchases, ExplainsWhyAProductPaidByAnotherAccountIsNotSold) {
    game().store().getIAPListForChips();
    waitForAnimation();
    // The server does not answer any receipts.
    world.gameServer().interceptOnce("payment", [](auto&, auto&) {});
    buy("2,000");
    // The unanswered purchase still belongs to the guest when the account changes.
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.runUntil([&] { return game().me().isLoggedInViaGoogle(); }));
    processUntilIdle();

    game().store().getIAPListForChips();
    waitForAnimation();
    tapAndSettle("2,000");
    savePicture("waits-for-another");
    EXPECT_TRUE(world.shows("Another account has bought this"));
    world.run(4);
    // This answer can come only from the phone. Seeing the notice proves that the other product
    // was really ordered and is not blocked by the waiting one.
    phone.setAnswer("IAPGooglePlay.payForProduct", "1 cancelled");
    tapAndSettle("10,000");
    EXPECT_TRUE(world.shows("Purchase Cancelled"));
}

TEST_F(Purchases, AnotherAccountCanBuyAProductAfterConsumingItsPurchaseFailed) {
    game().store().getIAPListForChips();
    waitForAnimation();
    phone.setAnswer("IAPGooglePlay.consumeProduct", "missed");
    buy("2,000");
    // Consuming works again before the account changes, so only the purchase of the first account
    // is left unconsumed.
    phone.setAnswer("IAPGooglePlay.consumeProduct", "");
    game().signIn().doGoogleLogin();
    ASSERT_TRUE(world.runUntil([&] { return game().me().isLoggedInViaGoogle(); }));
    processUntilIdle();

    game().store().getIAPListForChips();
    waitForAnimation();
    buy("2,000");  // The store rejects this purchase.
    buy("2,000");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 7000);
}

TEST_F(Purchases, PurchaseDuringALostConnectionIsCreditedOnceAfterTheNextLogin) {
    game().store().getIAPListForChips();
    waitForAnimation();

    // New connections are refused first. Otherwise the game could log in again at once, and the
    // state between the two logins could not be checked.
    world.xmppServer().refuseConnections();
    world.gameServer().interceptOnce(
        "payment", [](practice::ClientConnection& player, const practice::Element&) { player.disconnect(); });
    buy("2,000");
    ASSERT_TRUE(world.runUntil([&] { return !game().me().isLoggedIn(); }));
    EXPECT_FALSE(world.shows("GET SOME COINS"));
    EXPECT_EQ(world.gameServer().playerInfo().coins, 5000);
    // This also empties the list of calls, so the count after the login below covers the new calls
    // only.
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.consumeProduct"), IsEmpty());

    world.xmppServer().acceptConnections();
    ASSERT_TRUE(world.runUntil([&] { return game().wallet().getMoneyInInt() == 7000; }));
    EXPECT_THAT(takeCallsWithPrefix("IAPGooglePlay.consumeProduct"), SizeIs(1));

    // Another start must not send the settled receipt for a second credit.
    world.restart();
    world.start();
    processUntilIdle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), 7000);
}

class PurchasesInTheLobby : public Purchases {
protected:
    // Uses the real lobby, which shows the coin balance. The base constructor has already started
    // the world, so a short run is enough for the question to appear.
    PurchasesInTheLobby() : Purchases(false) {
        world.run(1);
        world.pressBack();  // closes the question for the guest's name
    }
};

TEST_F(PurchasesInTheLobby, UpdateTheDisplayedCoinBalance) {
    world.tap("yq_ui_main_coin.png");
    waitForAnimation();
    savePicture("coins-in-lobby");
    buy("$0.49");
    world.pressBack();
    waitForAnimation();
    EXPECT_FALSE(world.shows("GET SOME COINS"));
    // 5000 + 500, as the lobby writes it with a comma.
    EXPECT_THAT(world.texts(), Contains("5,500"));
}

TEST_F(Purchases, FreeCoinsAndFreeEnergyButtonsOpenTheirOwnOfferWalls) {
    game().store().getIAPListForChips();
    waitForAnimation();
    world.tap("FREE");
    EXPECT_THAT(takeCallsWithPrefix("AddTapjoy.show"), ElementsAre(HasSubstr("Test_Android_Placement")));

    game().store().getIAPListForEnergy();
    waitForAnimation();
    world.tap("FREE");
    // The first call was taken from the phone above, so exactly one new call is expected here.
    EXPECT_THAT(takeCallsWithPrefix("AddTapjoy.show"), ElementsAre(HasSubstr("Energy_Android_Placement")));

    world.pressBack();
    world.gameServer().triggerEvent(ServerEvent::DailyBonus);
    waitForAnimation();
    world.tap("Get Free Coins!!");
    // The bonus opens the same offer wall as the coin store and stays open behind it.
    EXPECT_THAT(takeCallsWithPrefix("AddTapjoy.show"), ElementsAre(HasSubstr("Test_Android_Placement")));
    EXPECT_TRUE(world.shows("db_title.png"));
}

}  // namespace
