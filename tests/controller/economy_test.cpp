/*
 * Checks how the player's balances, stores, inventory, achievements, rewards and messages from the
 * server change, and when the game may tell the player about them. Data arrives in two ways:
 * through the practice server, which takes effect after the world has processed it, or through
 * simulated pushes and signals, which take effect at once. The tests then compare the wallet, the
 * recorded screens and the requests that the server has received. Time is simulated in seconds, so
 * timed messages and refills need a run of the world. Several tests depend on one rule: notices
 * wait while a game, a web page or another panel is in the foreground.
 */
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/controller_test.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "controller/social/leaderboards.h"
#include "controller/spare/store_extras.h"
#include "engine/device/device_clock.h"
#include "engine/device/links.h"
#include "practice/server.h"
#include "protocol/account/achievements.h"
#include "protocol/account/admin_messages.h"
#include "protocol/game/relearning.h"
#include "protocol/store/inventory.h"
#include "sdk/admob_handler.h"
#include "sdk/ia_purchaser.h"
#include "session/friend.h"

using practice::ServerEvent;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

namespace {

class EconomyTest : public ControllerTest {
protected:
    // The game is already logged in when a test begins. A test that wants to influence the replies
    // during a login must therefore disconnect the player and let the game log in again.
    void SetUp() override {
        world.start();
        screens().clearRecords();
    }

    // Sends just the given fields, so a test can also check what the game does with a missing one.
    void pushBalances(const std::string& fields) {
        gameServer().push("yarvel:iq:updatemoney", fields);
        world.processUntilIdle();
    }
    void sendServerEvent(ServerEvent event) {
        gameServer().triggerEvent(event);
        world.processUntilIdle();
    }
    // Reports a product list directly to the game, as the purchase session does. The server is not
    // involved, so the effect can be checked without processing the world.
    void receiveProducts(std::vector<ProductInfoStruct> products) {
        world.session().purchases().SignalProductList(
            std::make_shared<ProductAndOfferInfoStruct>(ProductAndOfferInfoStruct{products}));
    }
    // Reads the list that the panel holds, not the one in the game, so it also works after the
    // game has dropped its own. The panel must have received a list before.
    std::string lockStateOf(const std::string& id) {
        for (const auto& achievement : screens().achievements->achievements) {
            if (achievement.id == id) return achievement.lock;
        }
        return "missing";
    }
};

using Wallet = EconomyTest;
using LevelUp = EconomyTest;
using Store = EconomyTest;
using Inventory = EconomyTest;
using SpecialOffer = EconomyTest;
using RelearningPanel = EconomyTest;
using Achievements = EconomyTest;
using AccountData = EconomyTest;
using RewardedVideo = EconomyTest;
using EnergyGift = EconomyTest;
using AdminMessages = EconomyTest;
using DailyBonus = EconomyTest;

TEST_F(Wallet, StoresLargeBalancesAndTreatsInvalidOnesAsZero) {
    gameServer().setEnergy(7);  // The game will ask the server for the energy after the push.
    pushBalances(
        "<money>5000000000</money><level>1</level><energy>7</energy><xp>40</xp><trophy>3</trophy>"
        "<has_unlimited_energy>true</has_unlimited_energy><message>A gift for you</message>");
    // The balance exceeds 2,147,483,647, the largest signed 32-bit number, so it would be damaged
    // by a conversion to int on its way.
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5'000'000'000);
    EXPECT_EQ(game().wallet().getMyEnergy() + " " + game().wallet().getMyXP() + " " + game().wallet().getMyTrophies(),
              "7 40 3");
    EXPECT_TRUE(game().wallet().hasUnlimitedEnergy());
    EXPECT_TRUE(screens().wasCalled("lobby.updateChips()"));
    EXPECT_EQ(screens().dialogText(DialogSlot::OneButton), "A gift for you");
    screens().pressOk();

    // The fields are treated differently. Negative or unreadable money, level and XP become 0, and
    // trophies keep their text. A missing energy field changes nothing, but a missing flag for
    // unlimited energy switches it off.
    pushBalances("<money>-4</money><level>abc</level><xp>x</xp><trophy>many</trophy>");
    // The values are texts, so the plus signs join them: "0", "0", "0" and the unchanged energy
    // "7" give "0007".
    EXPECT_EQ(game().wallet().getMoney() + game().wallet().getMyLevel() + game().wallet().getMyXP() +
                  game().wallet().getMyEnergy(),
              "0007")
        << "the energy was not pushed, so it does not change";
    EXPECT_EQ(game().wallet().getMyTrophies(), "many");
    EXPECT_FALSE(game().wallet().hasUnlimitedEnergy());
    EXPECT_EQ(screens().dialogText(DialogSlot::OneButton), "");
}

TEST_F(LevelUp, IsCelebratedOnlyIfThePreviousLevelIsKnown) {
    // Level 0 makes the previous level unknown, so the step to 6 is not celebrated. The repeated 6
    // is no rise, and 5 is a fall. After that the level is known, and the step from 5 to 6 below
    // counts.
    for (const char* level : {"0", "6", "6", "5"}) pushBalances("<level>" + std::string(level) + "</level>");
    EXPECT_EQ(timedMessageText(), "");
    pushBalances("<level>6</level>");
    EXPECT_EQ(timedMessageText(), "Congratulations, you have levelled up to Level 6");
}

TEST_F(LevelUp, MessageWaitsUntilTheQuizQuestionsAreOver) {
    pushBalances("<level>5</level>");
    // Lets the message about level 5 close, so that it cannot be mistaken for a later one.
    world.run(4);
    playUntilFirstQuestion();
    pushBalances("<level>6</level>");
    EXPECT_EQ(timedMessageText(), "");
    // The result screen covers no question, so the waiting message may appear although the player
    // is still at the table.
    screens().isResultShown = true;
    world.run(0.1);
    EXPECT_EQ(timedMessageText(), "Congratulations, you have levelled up to Level 6");
    world.run(4);

    screens().isResultShown = false;
    // With the result hidden again, the next message must wait until the player has left the table
    // and is back in the lobby.
    pushBalances("<level>7</level>");
    EXPECT_EQ(timedMessageText(), "");
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.runUntil([this] { return !timedMessageText().empty(); }));
    EXPECT_EQ(timedMessageText(), "Congratulations, you have levelled up to Level 7");
}

TEST_F(LevelUp, SecondMessageAppearsAfterTheFirstCloses) {
    // Both messages are due at nearly the same time. The second must neither replace the first nor
    // get lost, so it waits until the first has closed.
    for (const char* level : {"5", "6"}) pushBalances("<level>" + std::string(level) + "</level>");
    EXPECT_EQ(timedMessageText(), "Congratulations, you have levelled up to Level 5");
    world.run(4);
    EXPECT_EQ(timedMessageText(), "Congratulations, you have levelled up to Level 6");
}

TEST_F(Store, RemovesProductsThatTheServerNoLongerSells) {
    addStoreProducts();
    ASSERT_TRUE(game().store().hasProducts());
    // Prepared now, but used at the next login, when the game asks for its products again.
    gameServer().answerOnce("productlist", "");
    // Connections are refused before the player is disconnected. Otherwise the game might log in
    // again before the test notices the logout.
    world.xmppServer().refuseConnections();
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    world.xmppServer().acceptConnections();
    world.run(5);
    ASSERT_TRUE(game().me().isLoggedIn());
    // The device's store reports an empty list as well. The products from before the disconnection
    // must not survive this.
    quobi::IAPurchaser::GetInstance()->SignalProductsList({});
    EXPECT_FALSE(game().store().hasProducts());
}

TEST_F(Inventory, EnergyKeepsGrowingWhileThePlayerWaitsInTheLobby) {
    gameServer().setEnergy(0);
    // Three units in 200 seconds fit a refill about once a minute: the third is due after 180
    // seconds, and a fourth would be due after 240.
    world.run(200);
    EXPECT_EQ(game().wallet().getMyEnergy(), "3");
}

TEST_F(Inventory, EnergyGrowsAgainWhenUnlimitedEnergyEnds) {
    gameServer().setEnergy(5);
    gameServer().setUnlimitedEnergy(true);
    // While energy is unlimited, the game needs no refills. The long run makes sure that the
    // growth has to be started again afterwards, not just continued.
    world.run(200);
    gameServer().setUnlimitedEnergy(false);
    // The end of unlimited energy must reach the game before the energy is set to 0, since the
    // growth resumes from there.
    world.processUntilIdle();
    gameServer().setEnergy(0);
    world.run(200);
    EXPECT_EQ(game().wallet().getMyEnergy(), "3");
}

TEST_F(Inventory, EnergyGrowsAgainEvenIfTheServerAnnouncesUnlimitedEnergyAfterTheRefillTime) {
    // This reply names no time for the next unit, so the game has no moment at which it would ask
    // again. The change of the unlimited state that follows must start the growth.
    gameServer().answerOnce("energyrefill", "<energy>5</energy>");
    game().inventory().askForNextEnergy();
    world.processUntilIdle();
    for (const bool isUnlimited : {true, false}) gameServer().setUnlimitedEnergy(isUnlimited);
    world.processUntilIdle();
    gameServer().setEnergy(0);
    world.run(200);
    EXPECT_EQ(game().wallet().getMyEnergy(), "3");
}

TEST_F(Inventory, AsksLessOftenWhenTheServerAddsNoEnergy) {
    const std::size_t before = requestCount("energyrefill");
    // Each reply brings the same energy and says that the next unit is due at once. A game that
    // followed this literally would ask again after every reply, so the number of prepared replies
    // is far above the limit checked below.
    for (int reply = 0; reply < 100; ++reply)
        gameServer().answerOnce("energyrefill", "<energy>3</energy><next_etime>0</next_etime>");
    game().inventory().askForNextEnergy();
    world.run(100);
    EXPECT_LT(requestCount("energyrefill"), before + 10);
}

TEST_F(Inventory, AsksTheServerOnceWhenTheNextEnergyUnitIsDue) {
    addStoreProducts();
    // The time of the next unit is shown in the energy store, so that panel must be open before
    // the reply arrives.
    game().store().getIAPListForEnergy();
    // The first time is a delay of 3 seconds and controls the next request. The second is a point
    // in time, which the store receives unchanged.
    gameServer().answerOnce("energyrefill",
                            "<energy>4</energy><next_etime>3</next_etime><utc_next_etime>1900000000</utc_next_etime>");
    game().inventory().askForNextEnergy();
    world.processUntilIdle();
    EXPECT_EQ(game().wallet().getMyEnergy(), "4");
    EXPECT_TRUE(screens().wasCalled("EnergyStore.setRemainingTime(1900000000)"));

    const std::size_t before = requestCount("energyrefill");
    gameServer().answerOnce("energyrefill", "<energy>10</energy><next_etime>0</next_etime>");
    // After 2.5 seconds, the unit is not due yet, so no request may have been sent. Eight seconds
    // later, exactly one has been sent, although its reply again gives 0 as the next time.
    world.run(2.5);
    EXPECT_EQ(requestCount("energyrefill"), before);
    world.run(8);
    EXPECT_EQ(requestCount("energyrefill"), before + 1);
    EXPECT_EQ(game().wallet().getMyEnergy(), "10");

    // The refused request must be repeated without the player's help. The second prepared reply
    // then brings the energy to 11.
    gameServer().refuseOnce("energyrefill", "The server is busy");
    gameServer().answerOnce("energyrefill", "<energy>11</energy><next_etime>0</next_etime>");
    game().inventory().askForNextEnergy();
    world.run(11);
    EXPECT_EQ(game().wallet().getMyEnergy(), "11");
}

TEST_F(Inventory, AmountsPushedByTheServerAppearInAnOpenStore) {
    addStoreProducts();
    // A copy, so that it still holds the old amounts when the inventory changes.
    const auto kinds = game().inventory().getEnergyInventory();
    ASSERT_GE(kinds.size(), 2u);
    // A push changes the amounts of kinds that the game already knows. The first gets 3, the
    // second comes without an amount and keeps its old one, and the unknown kind is not added.
    simulatePush(EnergyInventoryStruct{{{kinds[0].name, "3"}, {kinds[1].name, ""}, {"unheard of", "9"}}});
    EXPECT_EQ(game().inventory().getEnergyInventory().size(), kinds.size());
    EXPECT_EQ(game().inventory().getEnergyInventory()[0].amount, "3");
    EXPECT_EQ(game().inventory().getEnergyInventory()[1].amount, kinds[1].amount);
    // A push updates the amounts quietly. It must not open a store that the player has not asked
    // for.
    EXPECT_FALSE(isPanelOpen(PanelKind::EnergyStore));

    game().store().getIAPListForPowerUps();
    gameServer().setPowerUps("50-50", 8);
    world.processUntilIdle();
    EXPECT_THAT(game().inventory().getPowerUpInventory(), Contains(Field(&PowerUpStruct::amount, "8")));
    EXPECT_TRUE(screens().wasCalled("PowerUpStore.showInventory()"));
}

TEST_F(Inventory, ReportsUsedPowerUpsAndEnergyToTheServer) {
    // The player is at no such table, so this must not send a request. The count of 0 below proves
    // it.
    game().inventory().notifyPowerUpUsed("nowhere@tables", "50-50");
    game().inventory().useEnergy("carrot");
    // The picture is sent along with the accepted gift, so it must be known before the call.
    game().me().getMineInfo()->setImageLink("https://pictures/me");
    game().inventory().acceptSendEnergy("accept", "anna", "2", "alert7");
    world.processUntilIdle();
    EXPECT_EQ(requestCount("notifypowerupused"), 0u);
    EXPECT_EQ(gameServer().receivedStanzas("claimenergy").at(0)["query"]["energyid"].text, "carrot");
    const practice::Element gift = gameServer().receivedStanzas("acceptsendenergy").at(0)["query"];
    EXPECT_EQ(gift["id"].text + " " + gift["imageurl"].text + " " + gift["energyup"].text + " " + gift["alertid"].text,
              "anna https://pictures/me 2 alert7");

    joinPublicTable();
    // The report is addressed to the table itself, so the receiver must equal the table at which
    // the server sees the player.
    game().inventory().notifyPowerUpUsed(game().table().currentTableId(), "50-50");
    world.processUntilIdle();
    EXPECT_EQ(gameServer().receivedStanzas("notifypowerupused").at(0).attribute("to"), gameServer().playerInfo().table);
}

TEST_F(Store, OpensOnlyWhenThereAreProducts) {
    game().store().OnGetProductListError("");
    game().store().getIAPListForChips();
    EXPECT_EQ(timedMessageText(), "No Products Found");
    // A remembered wish to open the coin store. It must outlast a failed attempt and is cleared
    // when the store really opens, which is checked further below.
    settings().setText(keys::kPendingCoinStore, "waits");
    receiveProducts({});
    game().store().getIAPListForEnergy();
    EXPECT_FALSE(isPanelOpen(PanelKind::CoinStore) || isPanelOpen(PanelKind::EnergyStore));
    EXPECT_EQ(settings().getText(keys::kPendingCoinStore), "waits");

    addStoreProducts();
    for (int times = 0; times < 2; ++times) {
        game().store().getIAPListForChips();
        EXPECT_TRUE(isPanelOpen(PanelKind::CoinStore)) << "a second request, for example by a link, does not close it";
    }
    EXPECT_TRUE(screens().wasCalled("CoinStore.setTapJoyStatus(1)"));
    EXPECT_EQ(settings().getText(keys::kPendingCoinStore), "");
    // The two stores replace each other, so opening this one must close the coin store.
    game().store().getIAPListForEnergy();
    EXPECT_TRUE(roles::isEnergyPurchaseLayerVisible(game().panels()));
    EXPECT_FALSE(isPanelOpen(PanelKind::CoinStore));
}

// The stores open without prices, because they also contain the items that the player owns.
TEST_F(Store, SellsNothingUntilThePricesAreKnown) {
    game().store().getIAPListForPowerUps();
    EXPECT_TRUE(isPanelOpen(PanelKind::PowerUpStore));
    game().store().getIAPListForEnergy();
    ASSERT_TRUE(isPanelOpen(PanelKind::EnergyStore) && screens().products);
    // A copy, because the list on the screen is replaced when the prices arrive.
    const ProductInfoStruct snacks = screens().products->products.at(0);
    // The product has no price yet, so the purchase must end with a message instead of reaching
    // the device's store.
    game().store().purchaseProduct(snacks);
    EXPECT_EQ(messageText() + timedMessageText(), "No Products Found");
    world.run(3);

    // The same product now has a price. The open panel must show it without being opened again,
    // and the purchase may begin.
    receiveProducts({{.productId = snacks.productId, .price = "$2"}});
    EXPECT_EQ(screens().products->products.at(0).price, "$2") << "the open store gets the new price";
    game().store().purchaseProduct(screens().products->products.at(0));
    EXPECT_EQ(timedMessageText(), "Processing Your Request");
}

TEST_F(Store, KeepsKnownPricesUntilTheDevicesStoreReportsNewOnes) {
    const ProductInfoStruct coins{.productId = "coins"}, energy{.productId = "energy"};
    const auto withPrice = [](ProductInfoStruct product, const char* price) {
        product.price = price;
        return product;
    };
    const auto shownPrices = [this] {
        std::vector<std::string> prices;
        for (const ProductInfoStruct& product : screens().products->products) prices.push_back(product.price);
        return prices;
    };
    receiveProducts({coins, energy});
    game().store().getIAPListForEnergy();
    // One price is still missing. The known one is shown already instead of waiting for the other.
    receiveProducts({withPrice(coins, "$1"), energy});
    EXPECT_THAT(shownPrices(), ElementsAre("$1", ""));
    receiveProducts({withPrice(coins, "$1"), withPrice(energy, "$2")});
    EXPECT_THAT(shownPrices(), ElementsAre("$1", "$2")) << "the open store gets the missing price";

    receiveProducts({coins, energy});  // after the next login
    // The coins get their new price of $3. The energy comes without a price, so it keeps the $2
    // from before the login.
    receiveProducts({withPrice(coins, "$3"), energy});
    game().store().getIAPListForChips();
    EXPECT_THAT(shownPrices(), ElementsAre("$3", "$2"));
}

TEST_F(SpecialOffer, OpensOnlyWhenThePricesOfItsProductsAreKnown) {
    sendServerEvent(ServerEvent::SpecialOffer);
    // A price has arrived, but for a product that does not belong to the offer. The offer must go
    // on waiting, and it opens as soon as its own products have prices.
    receiveProducts({{.productId = "coins", .price = "$1"}});
    world.run(1);
    EXPECT_FALSE(isPanelOpen(PanelKind::Paywall)) << "the prices of its products are unknown";
    addStoreProducts();
    EXPECT_TRUE(isPanelOpen(PanelKind::Paywall));
}

// The energy in the server's push may differ from the energy in its reply. This must not cause another request.
TEST_F(Inventory, EnergyPushedByTheServerDoesNotCauseEndlessRequests) {
    // The handler replaces the server's reply to one request, so it must send one itself. It then
    // pushes 4 after having answered 5, which makes the game see two different amounts in a row.
    gameServer().interceptOnce(
        "energyrefill", [this](practice::ClientConnection& player, const practice::Element& request) {
            player.answer(request, "<query xmlns='yarvel:iq:energyrefill'><energy>5</energy></query>");
            gameServer().push("yarvel:iq:updatemoney", "<energy>4</energy>");
        });
    const std::size_t before = requestCount("energyrefill");
    game().inventory().askForNextEnergy();
    world.run(0.5);
    EXPECT_EQ(requestCount("energyrefill"), before + 1);
}

TEST_F(Store, ReplacesAStoredPurchaseTimeThatIsLessThanAMonthOld) {
    const auto now = static_cast<std::int64_t>(engine::unixTime());
    // Stores a time, reports a successful purchase and returns the time that is stored afterwards.
    const auto storedAfterPurchase = [&](std::int64_t stored) {
        settings().setText(keys::kPurchaseWithinMonth, std::to_string(stored));
        world.session().purchases().SignalPurchaseSuccess({});
        return std::stoll(settings().getText(keys::kPurchaseWithinMonth));
    };
    EXPECT_EQ(storedAfterPurchase(0), now) << "the first purchase";
    EXPECT_TRUE(settings().getBool(keys::kFirstPurchase));
    // The limit is 31 days of 86,400 seconds, which is 2,678,400 seconds. A time that is one
    // second younger is replaced with the present one, whereas a time of exactly that age stays.
    EXPECT_EQ(storedAfterPurchase(now - 31 * 86400 + 1), now);
    EXPECT_EQ(storedAfterPurchase(now - 31 * 86400), now - 31 * 86400);
    // The difference would be 18,000,000,000,000,000,000, about twice the largest signed 64-bit
    // number. The result must be 0 instead of an overflow.
    EXPECT_EQ(game().store().findTimeDifferenceInDays("-9000000000000000000", "9000000000000000000"), 0);
}

// The game runs no frames while the payment dialog of the device's store is open.
TEST_F(Store, ClosesThePurchaseNoticeWhenThePlayerReturnsFromPaying) {
    game().store().purchaseProductForSKU("coins");
    engine::director().enterBackground();
    // Four seconds are enough to close the notice in a running game. Here no frames run, so it
    // must still be visible.
    world.run(4);
    EXPECT_EQ(timedMessageText(), "Processing Your Request");
    engine::director().enterForeground();
    // A fraction of a second suffices, because the time spent in the background counts towards the
    // display time of the notice.
    world.run(0.1);
    EXPECT_EQ(timedMessageText(), "");
}

TEST_F(Store, CancelledPurchaseShowsAMessageAndClosesTheRelearningPopUp) {
    game().store().purchaseProductForSKU("coins");
    world.run(5);  // By now, the notice about the purchase has disappeared.
    world.session().purchases().SignalPurchaseError("the card was refused");
    EXPECT_EQ(timedMessageText(), "Purchase Cancelled");

    // The second half needs a relearning table, because the pop-up belongs to that kind of game.
    game().seatManager().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    // The pop-up is not open yet. A cancelled purchase must not ask the server for relearning data
    // in this state.
    world.session().purchases().SignalPurchaseError("");
    world.processUntilIdle();
    EXPECT_EQ(requestCount("relearning"), 0u);
    // Opens the pop-up. The next cancelled purchase must close it, so that it does not stay above
    // the game.
    simulatePush(RelearningGameplayPopupStruct{});
    world.session().purchases().SignalPurchaseError("");
    EXPECT_FALSE(isPanelOpen(PanelKind::RelearningPopup));
}

TEST_F(Store, ReportsACancelledPurchaseOnlyAfterTheRunningGame) {
    addStoreProducts();
    game().store().getIAPListForChips();
    game().store().purchaseProductForSKU("com.quobi.power.offer.small");
    // The purchase was started in the lobby, but its failure arrives during a question. The
    // message is kept and must appear after the return to the lobby.
    playUntilFirstQuestion();
    world.session().purchases().SignalPurchaseError("");
    EXPECT_EQ(timedMessageText(), "") << "the message would cover the question";
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.runUntil([this] { return timedMessageText() == "Purchase Cancelled"; }, 10));
}

TEST_F(Store, ReportsACancelledPurchaseOnlyAfterAnOpenWebPageCloses) {
    game().store().purchaseProductForSKU("com.quobi.ticket.gold");
    // The notice about the running purchase must be gone before the check for an empty message.
    world.run(4);
    // A page address means that a web page is open, and clearing it below closes the page. The
    // waiting message must then follow within a second.
    screens().pageUrl = "https://quiz.test/tournaments";
    world.session().purchases().SignalPurchaseError("");
    EXPECT_EQ(timedMessageText(), "") << "the web page covers the message";
    screens().pageUrl.clear();
    EXPECT_TRUE(world.runUntil([this] { return timedMessageText() == "Purchase Cancelled"; }, 1));
}

TEST_F(RelearningPanel, ReplacesOtherPanelsAfterARelearningGame) {
    game().seatManager().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    game().store().askForRelearningData(true, true);
    // The settings are opened while the relearning data is still on its way. Its panel must
    // nevertheless appear when the reply arrives.
    game().panels().showSettingsLayer();
    world.processUntilIdle();
    EXPECT_TRUE(isPanelOpen(PanelKind::Relearning));
}

TEST_F(SpecialOffer, OpensOnceAfterOtherPanelsClose) {
    addStoreProducts();
    game().panels().showSettingsLayer();
    sendServerEvent(ServerEvent::SpecialOffer);
    // The repeated offer must not be queued behind the first one.
    sendServerEvent(ServerEvent::SpecialOffer);
    EXPECT_TRUE(isPanelOpen(PanelKind::Settings));
    EXPECT_FALSE(isPanelOpen(PanelKind::Paywall));
    // Closing the settings opens the offer, so the count becomes 1. Closing the offer must leave
    // it at 1, because a second opening would come from the repeated offer.
    for (const PanelKind kind : {PanelKind::Settings, PanelKind::Paywall}) {
        closePanel(kind);
        world.processUntilIdle();
        EXPECT_EQ(screens().callCount("Paywall.setProductList()"), 1);
    }
}

// After a login, it takes some time until the device's store reports its prices. Until then, the previous prices are
// valid.
TEST_F(Store, KeepsItsPricesAfterALostConnection) {
    // Keeps the server closed after the disconnection, so that the game stays offline until the
    // test accepts connections again.
    const auto loseConnection = [this] {
        world.xmppServer().refuseConnections();
        gameServer().disconnect();
        ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
        // Forgets what the screen has received, so that the later checks prove that the products
        // were shown anew.
        screens().products = nullptr;
    };
    addStoreProducts();
    loseConnection();
    EXPECT_FALSE(game().store().hasProducts()) << "a purchase needs a login";
    // The link arrives while the game is offline. It must be remembered and must open the store
    // after the next login.
    game().deepLinks().onDataFromDeepIntegrationReceived({{"open_product_store", "1"}});
    world.xmppServer().acceptConnections();
    world.run(5);
    EXPECT_TRUE(isPanelOpen(PanelKind::CoinStore) && screens().products);
    game().panels().hideAnyOpenLayers();
    // A failed price query is no statement about the products, unlike an empty list, so the old
    // prices must stay.
    quobi::IAPurchaser::GetInstance()->SignalProductsListError("busy");
    EXPECT_TRUE(game().store().hasProducts()) << "the previous prices remain valid";

    sendServerEvent(ServerEvent::SpecialOffer);
    // The connection is lost after the offer has been announced. After the login, the offer must
    // be open and must have its products again.
    loseConnection();
    world.xmppServer().acceptConnections();
    world.run(5);
    EXPECT_TRUE(isPanelOpen(PanelKind::Paywall) && screens().products) << "the offer needs its products";
}

TEST_F(Achievements, PanelShowsUnlockedAndClaimedAchievements) {
    gameServer().refuseOnce("achievement", "Not now");
    game().achievements().getAllAchievements(true);
    EXPECT_EQ(messageText(), "Getting Achievements List");
    world.processUntilIdle();
    EXPECT_EQ(messageText() + timedMessageText(), "Not now");

    // The refusal must not block further attempts, so the same call has to work now.
    game().achievements().getAllAchievements(true);
    EXPECT_FALSE(game().achievements().getAchievementStruct()) << "this call requests the list a second time";
    world.processUntilIdle();
    ASSERT_TRUE(isPanelOpen(PanelKind::Achievements));
    // Compares the pointers. The panel and the game share one list, so a later change in the game
    // is visible in the panel without another transfer.
    EXPECT_EQ(screens().achievements, game().achievements().getAchievementStruct());

    simulatePush(AchievementsInfoStruct{.id = "regular"});
    EXPECT_EQ(lockStateOf("regular") + " " + lockStateOf("first_win"), "unlocked locked");
    EXPECT_TRUE(screens().wasCalled("lobby.showAchievementUnlocked(regular)"));
    const auto list = game().achievements().getAchievementStruct();
    const auto regular = std::ranges::find(list->achievements, "regular", &AchievementsInfoStruct::id);
    // This pointer refers to the entry inside the list and keeps the whole list alive. The claim
    // therefore changes the entry that the panel shows, not a copy. It counts as claimed at once,
    // before the server has replied.
    game().achievements().claimAchievement({list, &*regular});
    EXPECT_EQ(lockStateOf("regular"), "claimed");
    // With the panel open, the same call closes it and sends no request. The three requests
    // counted below are the refused one, the one for the panel and the one caused by
    // getAchievementStruct.
    game().achievements().getAllAchievements(true);
    world.processUntilIdle();
    EXPECT_FALSE(isPanelOpen(PanelKind::Achievements));
    EXPECT_EQ(requestCount("achievement"), 3u);
    EXPECT_EQ(gameServer().receivedStanzas("claimachievement").at(0)["query"]["achievementid"].text, "regular");
}

TEST_F(Achievements, ClaimedRewardIsNotAddedTwiceToTheBalance) {
    practice::ClientConnection* player = nullptr;
    practice::Element claim;
    // Holds the claim back unanswered, so that the test can decide what arrives first: the new
    // balance or the reply.
    gameServer().interceptOnce("claimachievement",
                               [&](practice::ClientConnection& who, const practice::Element& request) {
                                   player = &who;
                                   claim = request;
                               });
    pushBalances("<money>1000</money>");
    game().achievements().claimAchievement(
        std::make_shared<AchievementsInfoStruct>(AchievementsInfoStruct{.money = "50", .id = "regular"}));
    // The game has added the claimed 50 to the 1000 in advance. This pushed balance already
    // contains the reward, so the display shows 1050 + 50 = 1100 until the reply ends the advance.
    // After the reply, 1050 must remain.
    pushBalances("<money>1050</money>");
    ASSERT_TRUE(player);
    screens().clearRecords();
    player->answer(claim);
    world.processUntilIdle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), 1050);
    EXPECT_TRUE(screens().wasCalled("lobby.updateChips()")) << "the lobby has shown 1100 coins until now";
}

TEST_F(Achievements, RejectedRewardClaimIsReportedAfterTheRunningGame) {
    practice::ClientConnection* player = nullptr;
    practice::Element claim;
    gameServer().interceptOnce("claimachievement",
                               [&](practice::ClientConnection& who, const practice::Element& request) {
                                   player = &who;
                                   claim = request;
                               });
    game().achievements().claimAchievement(
        std::make_shared<AchievementsInfoStruct>(AchievementsInfoStruct{.money = "50", .id = "regular"}));
    // The player sits down before the claim is refused, so the refusal arrives at a moment when no
    // message may appear.
    joinPublicTable();
    ASSERT_TRUE(player);
    player->refuse(claim, "<error xmlns='yarvel:iq:claimachievement'>Not now</error>");
    world.processUntilIdle();
    EXPECT_EQ(timedMessageText(), "") << "the message would cover the categories";
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.runUntil([this] { return timedMessageText() == "Not now"; }, 10));
}

TEST_F(AccountData, IsClearedAfterALogout) {
    addStoreProducts();
    game().achievements().getAllAchievements(true);
    sendServerEvent(ServerEvent::Alerts);
    const std::string energy = game().wallet().getMyEnergy();
    // The search for a game reserves one unit of energy in advance. A logout must release it, so
    // the energy returns to the value stored above.
    game().wallet().addPendingEnergy(change_cause::kJoin, -1);
    game().me().SignalLoggedOut();
    EXPECT_EQ(game().wallet().getMyEnergy(), energy) << "the logout cancels the search, which costs energy";
    EXPECT_EQ(game().wallet().getMyLevel(), "0");
    EXPECT_THAT(game().inventory().getEnergyInventory(), IsEmpty());
    EXPECT_THAT(game().inventory().getPowerUpInventory(), IsEmpty());
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
    EXPECT_THAT(game().leaderboards().leaderBoardInfo().friends, IsEmpty());
    EXPECT_FALSE(game().achievements().getAchievementStruct());
    // The game has dropped its list, but the panel shares its ownership, so the entries remain
    // valid while the panel is open.
    EXPECT_EQ(lockStateOf("regular"), "locked") << "the panel still uses the list";

    game().me().SignalAccountChanged();
    EXPECT_FALSE(game().store().hasProducts()) << "the next account may get other products";
}

TEST_F(RewardedVideo, AddsItsRewardToTheBalance) {
    quobi::AdmobHandler& network = *quobi::AdmobHandler::getInstance();
    network.signalAdsReceived("");
    EXPECT_TRUE(screens().wasCalled("lobby.enableRewardedVideoButton()"));
    const std::int64_t before = game().wallet().getMoneyInInt();
    network.signalAdRewarded("25");
    world.processUntilIdle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), before + 25);

    // The player gets a general error text here, not the server's reason.
    gameServer().refuseOnce("rewardForVideo", "no");
    network.signalAdRewarded("25");
    world.processUntilIdle();
    EXPECT_EQ(timedMessageText(), "ERROR ");
}

TEST_F(RewardedVideo, PaysItsRewardAfterTheNextLoginWhenWatchedOffline) {
    const std::int64_t before = game().wallet().getMoneyInInt();
    world.xmppServer().refuseConnections();
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    // Both rewards are earned offline. They must be kept separately and paid after the login: 25 +
    // 30 = 55.
    for (const char* reward : {"25", "30"}) quobi::AdmobHandler::getInstance()->signalAdRewarded(reward);
    world.xmppServer().acceptConnections();
    EXPECT_TRUE(world.runUntil([&] { return game().wallet().getMoneyInInt() == before + 55; }));
    // A second login must not pay them again, so the number of requests stays at two.
    gameServer().disconnect();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    world.run(5);
    EXPECT_EQ(requestCount("rewardForVideo"), 2u);
}

TEST_F(EnergyGift, AcceptingIsRepeatedUntilTheServerIsNoLongerBusy) {
    sendServerEvent(ServerEvent::Alerts);
    const auto& alerts = game().adminMessages().alertList();
    const auto gift = std::ranges::find(alerts, "ACCEPT_DECLINE", &AlertStruct::category);
    ASSERT_NE(gift, alerts.end());
    const std::string before = game().wallet().getMyEnergy();
    // The first three requests are refused without any effect, and the next one succeeds. It is
    // set after the gift has arrived, so the faults do not affect its delivery.
    gameServer().setFaultMode({.probability = 1, .max_count = 3, .faults = {practice::Fault::RefuseWithoutEffect}});
    // Called just once. The repetitions must come from the game itself, and ten seconds must be
    // enough for them.
    game().inventory().acceptSendEnergy(gift->buttontext, gift->senderID, gift->energyup, gift->alertid);
    EXPECT_TRUE(world.runUntil([&] { return game().wallet().getMyEnergy() != before; }, 10));
}

// The server sends all open gifts again at each login, even if the player has just answered them.
TEST_F(EnergyGift, IsNotOfferedAgainAfterThePlayerHasAcceptedIt) {
    // Lets the server announce a gift, as it does at a login, and tells whether the game has put
    // it into the list.
    const auto offered = [this](const char* id) {
        simulatePush(
            YarvelAdminMessageInfo{.type = "alert", .alerts = {{.category = "ACCEPT_DECLINE", .alertid = id}}});
        return std::ranges::count(game().adminMessages().alertList(), id, &AlertStruct::alertid) > 0;
    };
    // The server refuses the first attempt, so it may still regard the gift as open. The player
    // has already answered it, however, and must not see it again. The other gift proves that new
    // ones still appear.
    gameServer().refuseOnce("acceptsendenergy", "The server is busy");
    game().inventory().acceptSendEnergy("Accept", "anna@quiz.test", "5", "gift-1");
    EXPECT_FALSE(offered("gift-1"));
    EXPECT_TRUE(offered("gift-2"));
}

TEST_F(AdminMessages, OpenNoDialogUntilTheRunningGameEnds) {
    // Outside a running game, an important message is not shown as a banner.
    simulatePush(YarvelAdminMessageInfo{.type = "important", .message = "unheard in the lobby"});
    EXPECT_FALSE(screens().wasCalled("banners.show(unheard in the lobby)"));
    playUntilFirstQuestion();
    // The first two kinds just inform the player and appear as banners during the game. The other
    // two need an answer, so they must wait until the table has been left.
    simulatePush(YarvelAdminMessageInfo{.type = "important", .message = "Read this"});
    simulatePush(YarvelAdminMessageInfo{.type = "maintainence", .message = "Back soon"});
    simulatePush(YarvelAdminMessageInfo{.type = "buy_chips", .message = "Low on coins?"});
    simulatePush(YarvelAdminMessageInfo{.type = "rate_us", .url = "page"});
    for (const char* text : {"Read this", "Back soon"}) {
        EXPECT_TRUE(screens().wasCalled("banners.show(" + std::string(text) + ")"));
    }
    EXPECT_EQ(messageText() + dialogQuestion(), "");

    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.runUntil([this] { return !dialogQuestion().empty(); }));
    EXPECT_EQ(dialogQuestion() + " " + screens().questionButtons(), "Low on coins? Buy Now|Buy Later");
    // The coin store opens only when there are products, so they must be present before the player
    // chooses to buy.
    addStoreProducts();
    screens().answerQuestion(true);
    EXPECT_TRUE(isPanelOpen(PanelKind::CoinStore));
    EXPECT_EQ(game().store().getCoinStoreSource(), "low chips popup");
    const std::string plea = "userTapOnRateButton(Love playing 'Yarvel Quiz' ? \n Please rate us., page)";
    world.processUntilIdle();
    // The request for a rating is still waiting, because the coin store is open. It must appear
    // once, after that panel has closed.
    EXPECT_EQ(screens().callCount(plea), 0);
    game().panels().hideAnyOpenLayers();
    world.processUntilIdle();
    EXPECT_EQ(screens().callCount(plea), 1);
}

TEST_F(AdminMessages, LobbyMarksANewAlertEvenIfAnotherWasAlreadySeen) {
    // Whether an alert has been seen is remembered in the settings, so this marks the alert with
    // that ID before it arrives.
    settings().setBool("seen", true);
    simulatePush(YarvelAdminMessageInfo{.type = "alert", .alerts = {{.alertid = "seen"}}});
    EXPECT_TRUE(game().adminMessages().allAlertsSeen());

    // The second ID equals the key of a setting that is true.
    simulatePush(YarvelAdminMessageInfo{.type = "alert",
                                        .alerts = {{.alertid = "seen"}, {.alertid = keys::kHasLaunchedBefore}}});
    EXPECT_TRUE(screens().wasCalled("lobby.showAlertExcalmation(1)"));
    screens().clearRecords();
    // Opening the panel marks its alerts as seen and removes the mark in the lobby, but both
    // alerts stay in the list.
    game().adminMessages().showAlertLayer();  // A link opens the panel in the same way.
    EXPECT_TRUE(screens().wasCalled("lobby.showAlertExcalmation(0)"));
    EXPECT_TRUE(game().adminMessages().allAlertsSeen());
    EXPECT_EQ(screens().alerts.size(), 2u);
    game().adminMessages().removeAlertFromList("seen");
    EXPECT_THAT(game().adminMessages().alertList(),
                ElementsAre(Field(&AlertStruct::alertid, keys::kHasLaunchedBefore)));
}

TEST_F(DailyBonus, NewBonusUpdatesTheOpenPanel) {
    sendServerEvent(ServerEvent::DailyBonus);
    ASSERT_TRUE(isPanelOpen(PanelKind::DailyBonus));
    // The message has another type, but its bonus must still reach the open panel, which then
    // shows day 5.
    simulatePush(YarvelAdminMessageInfo{.type = "rate_us", .today = 5, .loyaltyBonus = {{1, 10}}});
    EXPECT_TRUE(isPanelOpen(PanelKind::DailyBonus));
    EXPECT_EQ(screens().bonus.today, 5);

    closePanel(PanelKind::DailyBonus);
    // A message of this type also carries a bonus, but it must not open the panel again after the
    // player has closed it. A proper bonus event still does.
    simulatePush(YarvelAdminMessageInfo{.type = "gameserver_connected", .loyaltyBonus = {{1, 10}}});
    EXPECT_FALSE(isPanelOpen(PanelKind::DailyBonus));
    sendServerEvent(ServerEvent::DailyBonus);
    EXPECT_TRUE(isPanelOpen(PanelKind::DailyBonus));
}

TEST_F(AdminMessages, OpenTheirWebPageAfterThePlayerPressesOk) {
    // Must exist before the first message, so that it catches a link that is opened too early.
    const engine::LinkRecorder links;
    // This address is opened neither at once nor after the player has pressed OK. The recorder
    // finally contains just the web address of the second message.
    simulatePush(YarvelAdminMessageInfo{.type = "externalweb", .url = "intent://elsewhere"});
    simulatePush(YarvelAdminMessageInfo{.type = "externalweb", .url = "https://news.test/", .message = "Have a look"});
    EXPECT_THAT(links.openedLinks(), IsEmpty());
    screens().pressOk();
    EXPECT_THAT(links.openedLinks(), ElementsAre("https://news.test/"));

    // The page arrives while the lobby shows the menu for matchmaking. After the return to the
    // game selection, it must be shown exactly once: it must neither get lost nor open twice.
    game().screen().runningLobby()->scrollToMenu(MenuType::MatchMaking);
    simulatePush(YarvelAdminMessageInfo{.type = "internalweb", .url = "https://news.test/inside"});
    game().screen().runningLobby()->scrollToMenu(MenuType::GameSelection);
    world.processUntilIdle();
    EXPECT_EQ(screens().callCount("lobby.showWebView(https://news.test/inside)"), 1);
}

}  // namespace
