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
#include "controller/play/joining.h"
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

using practice::Surprise;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

namespace {

class Economy : public ControllerTest {
protected:
    void SetUp() override {
        world.start();
        screens().forget();
    }

    void pushBalances(const std::string& fields) {
        house().push("yarvel:iq:updatemoney", fields);
        world.settle();
    }
    void surprise(Surprise what) {
        house().send(what);
        world.settle();
    }
    void offerProducts(std::vector<ProductInfoStruct> products) {
        world.session().purchases().SignalProductList(
            std::make_shared<ProductAndOfferInfoStruct>(ProductAndOfferInfoStruct{products}));
    }
    std::string lockOf(const std::string& id) {
        for (const auto& achievement : screens().achievements->achievements) {
            if (achievement.id == id) return achievement.lock;
        }
        return "missing";
    }
};

TEST_F(Economy, TheServersBalancesAreKeptHoweverLarge) {
    house().setEnergy(7);  // The game will ask the server for the energy after the push.
    pushBalances(
        "<money>5000000000</money><level>1</level><energy>7</energy><xp>40</xp><trophy>3</trophy>"
        "<has_unlimited_energy>true</has_unlimited_energy><message>A gift for you</message>");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5'000'000'000);
    EXPECT_EQ(game().wallet().getMyEnergy() + " " + game().wallet().getMyXP() + " " + game().wallet().getMyTrophies(),
              "7 40 3");
    EXPECT_TRUE(game().wallet().hasUnlimitedEnergy());
    EXPECT_TRUE(screens().heard("lobby.updateChips()"));
    EXPECT_EQ(screens().textOf(DialogSlot::OneButton), "A gift for you");
    screens().pressOk();

    pushBalances("<money>-4</money><level>abc</level><xp>x</xp><trophy>many</trophy>");
    EXPECT_EQ(game().wallet().getMoney() + game().wallet().getMyLevel() + game().wallet().getMyXP() +
                  game().wallet().getMyEnergy(),
              "0007")
        << "what is left out stays";
    EXPECT_EQ(game().wallet().getMyTrophies(), "many");
    EXPECT_FALSE(game().wallet().hasUnlimitedEnergy());
    EXPECT_EQ(screens().textOf(DialogSlot::OneButton), "");
}

TEST_F(Economy, OnlyARiseFromAKnownLevelIsCelebrated) {
    for (const char* level : {"0", "6", "6", "5"}) pushBalances("<level>" + std::string(level) + "</level>");
    EXPECT_EQ(timedMessage(), "");
    pushBalances("<level>6</level>");
    EXPECT_EQ(timedMessage(), "Congratulations, you have levelled up to Level 6");
}

TEST_F(Economy, ARiseIsCelebratedOverTheResultButOverNoQuestion) {
    pushBalances("<level>5</level>");
    world.run(4);
    play();
    screens().playShowsResult = true;
    pushBalances("<level>6</level>");
    EXPECT_EQ(timedMessage(), "Congratulations, you have levelled up to Level 6");
    world.run(4);

    screens().playShowsResult = false;
    pushBalances("<level>7</level>");
    EXPECT_EQ(timedMessage(), "");
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.runUntil([this] { return !timedMessage().empty(); }));
    EXPECT_EQ(timedMessage(), "Congratulations, you have levelled up to Level 7");
}

TEST_F(Economy, ARiseThatComesDuringTheWordsAboutTheLastOneIsCelebratedAfterThem) {
    for (const char* level : {"5", "6"}) pushBalances("<level>" + std::string(level) + "</level>");
    EXPECT_EQ(timedMessage(), "Congratulations, you have levelled up to Level 5");
    world.run(4);
    EXPECT_EQ(timedMessage(), "Congratulations, you have levelled up to Level 6");
}

TEST_F(Economy, WhatTheServerSellsNoMoreIsNotOnSale) {
    stockTheStore();
    ASSERT_TRUE(game().store().hasProducts());
    house().answerOnce("productlist", "");
    world.server().closeDoor();
    house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    world.server().openDoor();
    world.run(5);
    ASSERT_TRUE(game().me().isLoggedIn());
    quobi::IAPurchaser::GetInstance()->SignalProductsList({});
    EXPECT_FALSE(game().store().hasProducts());
}

TEST_F(Economy, EnergyIsAskedForOnceWhenItIsDue) {
    stockTheStore();
    game().store().getIAPListForEnergy();
    house().answerOnce("energyrefill",
                       "<energy>4</energy><next_etime>3</next_etime><utc_next_etime>99</utc_next_etime>");
    game().inventory().askForNextEnergy();
    world.settle();
    EXPECT_EQ(game().wallet().getMyEnergy(), "4");
    EXPECT_TRUE(screens().heard("EnergyStore.setRemainingTime(99)"));

    const std::size_t before = asked("energyrefill");
    house().answerOnce("energyrefill", "<energy>5</energy><next_etime>0</next_etime>");
    world.run(2.5);
    EXPECT_EQ(asked("energyrefill"), before);
    world.run(8);
    EXPECT_EQ(asked("energyrefill"), before + 1);
    EXPECT_EQ(game().wallet().getMyEnergy(), "5");

    house().refuseOnce("energyrefill", "The server is busy");
    house().answerOnce("energyrefill", "<energy>6</energy><next_etime>0</next_etime>");
    game().inventory().askForNextEnergy();
    world.run(11);
    EXPECT_EQ(game().wallet().getMyEnergy(), "6");
}

TEST_F(Economy, LaterInventoriesChangeAmountsAlsoInAnOpenStore) {
    stockTheStore();
    const auto kinds = game().inventory().getEnergyInventory();
    ASSERT_GE(kinds.size(), 2u);
    tell(EnergyInventoryStruct{{{kinds[0].name, "3"}, {kinds[1].name, ""}, {"unheard of", "9"}}});
    EXPECT_EQ(game().inventory().getEnergyInventory().size(), kinds.size());
    EXPECT_EQ(game().inventory().getEnergyInventory()[0].amount, "3");
    EXPECT_EQ(game().inventory().getEnergyInventory()[1].amount, kinds[1].amount);
    EXPECT_FALSE(isOpen(PanelKind::EnergyStore));

    game().store().getIAPListForPowerUps();
    house().setPowerUps("50-50", 8);
    world.settle();
    EXPECT_THAT(game().inventory().getPowerUpInventory(), Contains(Field(&PowerUpStruct::amount, "8")));
    EXPECT_TRUE(screens().heard("PowerUpStore.showInventory()"));
}

TEST_F(Economy, WhatIsUsedIsToldToTheServer) {
    game().inventory().notifyPowerUpUsed("nowhere@tables", "50-50");
    game().inventory().useEnergy("carrot");
    game().me().getMineInfo()->setImageLink("https://pictures/me");
    game().inventory().acceptSendEnergy("accept", "anna", "2", "alert7");
    world.settle();
    EXPECT_EQ(asked("notifypowerupused"), 0u);
    EXPECT_EQ(house().heard("claimenergy").at(0)["query"]["energyid"].text, "carrot");
    const practice::Element gift = house().heard("acceptsendenergy").at(0)["query"];
    EXPECT_EQ(gift["id"].text + " " + gift["imageurl"].text + " " + gift["energyup"].text + " " + gift["alertid"].text,
              "anna https://pictures/me 2 alert7");

    sitDown();
    game().inventory().notifyPowerUpUsed(game().table().currentTableId(), "50-50");
    world.settle();
    EXPECT_EQ(house().heard("notifypowerupused").at(0).attribute("to"), house().person().table);
}

TEST_F(Economy, AStoreOpensOnlyWithSomethingToSell) {
    game().store().OnGetProductListError("");
    game().store().getIAPListForChips();
    EXPECT_EQ(timedMessage(), "No Products Found");
    settings().setText(keys::kParkedCoinStore, "waits");
    offerProducts({});
    game().store().getIAPListForEnergy();
    EXPECT_FALSE(isOpen(PanelKind::CoinStore) || isOpen(PanelKind::EnergyStore));
    EXPECT_EQ(settings().getText(keys::kParkedCoinStore), "waits");

    stockTheStore();
    for (int times = 0; times < 2; ++times) {
        game().store().getIAPListForChips();
        EXPECT_TRUE(isOpen(PanelKind::CoinStore)) << "also when a page or a link asks for it";
    }
    EXPECT_TRUE(screens().heard("CoinStore.setTapJoyStatus(1)"));
    EXPECT_EQ(settings().getText(keys::kParkedCoinStore), "");
    game().store().getIAPListForEnergy();
    EXPECT_TRUE(roles::isEnergyPurchaseLayerVisible(game().panels()));
    EXPECT_FALSE(isOpen(PanelKind::CoinStore));
}

// The stores open without prices, because they also contain the items that the player owns.
TEST_F(Economy, TheStoresOpenWithoutPricesButSellNothingBefore) {
    game().store().getIAPListForPowerUps();
    EXPECT_TRUE(isOpen(PanelKind::PowerUpStore));
    game().store().getIAPListForEnergy();
    ASSERT_TRUE(isOpen(PanelKind::EnergyStore) && screens().products);
    const ProductInfoStruct snacks = screens().products->products.at(0);
    game().store().purchaseListed(snacks);
    EXPECT_EQ(message() + timedMessage(), "No Products Found");
    world.run(3);

    offerProducts({{.productId = snacks.productId, .price = "$2"}});
    EXPECT_EQ(screens().products->products.at(0).price, "$2") << "in the open store";
    game().store().purchaseListed(screens().products->products.at(0));
    EXPECT_EQ(timedMessage(), "Processing Your Request");
}

TEST_F(Economy, AnOfferWaitsForThePricesOfWhatItNames) {
    surprise(Surprise::Offer);
    offerProducts({{.productId = "coins", .price = "$1"}});
    world.run(1);
    EXPECT_FALSE(isOpen(PanelKind::Paywall)) << "an empty box";
    stockTheStore();
    EXPECT_TRUE(isOpen(PanelKind::Paywall));
}

// The energy in the server's push may differ from the energy in its reply. This must not cause another request.
TEST_F(Economy, GameAndServerDoNotAskEachOtherWithoutEnd) {
    house().overrule("energyrefill", [this](practice::Player& player, const practice::Element& request) {
        player.answer(request, "<query xmlns='yarvel:iq:energyrefill'><energy>5</energy></query>");
        house().push("yarvel:iq:updatemoney", "<energy>4</energy>");
    });
    const std::size_t before = asked("energyrefill");
    game().inventory().askForNextEnergy();
    world.run(0.5);
    EXPECT_EQ(asked("energyrefill"), before + 1);
}

TEST_F(Economy, PurchasesWithinAMonthMoveTheStoredTime) {
    const auto now = static_cast<std::int64_t>(engine::currentTime());
    const auto storedAfterPurchase = [&](std::int64_t stored) {
        settings().setText(keys::kPurchaseWithinMonth, std::to_string(stored));
        world.session().purchases().SignalPurchaseSuccess({});
        return std::stoll(settings().getText(keys::kPurchaseWithinMonth));
    };
    EXPECT_EQ(storedAfterPurchase(0), now) << "the first";
    EXPECT_TRUE(settings().getBool(keys::kFirstPurchase));
    EXPECT_EQ(storedAfterPurchase(now - 31 * 86400 + 1), now);
    EXPECT_EQ(storedAfterPurchase(now - 31 * 86400), now - 31 * 86400);
    EXPECT_EQ(game().store().findTimeDifferenceInDays("-9000000000000000000", "9000000000000000000"), 0);
}

// The game runs no frames while the payment dialog of the device's store is open.
TEST_F(Economy, TheNoticeOfAPurchaseIsOverWhenThePlayerComesBackFromPaying) {
    game().store().purchaseProductForSKU("coins");
    engine::director().toBackground();
    world.run(4);
    EXPECT_EQ(timedMessage(), "Processing Your Request");
    engine::director().toForeground();
    world.run(0.1);
    EXPECT_EQ(timedMessage(), "");
}

TEST_F(Economy, ACancelledPurchaseEndsNothingButASummary) {
    game().store().purchaseProductForSKU("coins");
    world.run(5);  // By now, the notice about the purchase has disappeared.
    world.session().purchases().SignalPurchaseError("the card was refused");
    EXPECT_EQ(timedMessage(), "Purchase Cancelled");

    game().joining().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
    game().navigation().showGamePlayScene();
    world.settle();
    world.session().purchases().SignalPurchaseError("");
    world.settle();
    EXPECT_EQ(asked("relearning"), 0u);
    tell(RelearningGameplayPopupStruct{});
    world.session().purchases().SignalPurchaseError("");
    EXPECT_FALSE(isOpen(PanelKind::RelearningPopup));
}

TEST_F(Economy, WhoHasGoneOnHearsOfACancelledPurchaseAfterTheGame) {
    stockTheStore();
    game().store().getIAPListForChips();
    game().store().purchaseProductForSKU("com.quobi.power.offer.small");
    play();
    world.session().purchases().SignalPurchaseError("");
    EXPECT_EQ(timedMessage(), "") << "it would cover the question";
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.runUntil([this] { return timedMessage() == "Purchase Cancelled"; }, 10));
}

TEST_F(Economy, ACancelledPurchaseIsNotToldUnderAPage) {
    game().store().purchaseProductForSKU("com.quobi.ticket.gold");
    world.run(4);
    screens().pageAddress = "https://quiz.test/tournaments";
    world.session().purchases().SignalPurchaseError("");
    EXPECT_EQ(timedMessage(), "") << "it would be gone before anybody can see it";
    screens().pageAddress.clear();
    EXPECT_TRUE(world.runUntil([this] { return timedMessage() == "Purchase Cancelled"; }, 1));
}

TEST_F(Economy, AfterARelearningGameThePanelThatLeadsHomeComesOverAnyOther) {
    game().joining().joinPublicTable("relearning", "");
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame() != nullptr; }));
    game().navigation().showGamePlayScene();
    world.settle();
    game().store().askForRelearningData(true, true);
    game().panels().showSettingsLayer();
    world.settle();
    EXPECT_TRUE(isOpen(PanelKind::Relearning));
}

TEST_F(Economy, AnOfferWaitsForOthersAndIsMadeOnce) {
    stockTheStore();
    game().panels().showSettingsLayer();
    surprise(Surprise::Offer);
    surprise(Surprise::Offer);
    EXPECT_TRUE(isOpen(PanelKind::Settings));
    EXPECT_FALSE(isOpen(PanelKind::Paywall));
    for (const PanelKind kind : {PanelKind::Settings, PanelKind::Paywall}) {
        close(kind);
        world.settle();
        EXPECT_EQ(screens().count("Paywall.setProductList()"), 1);
    }
}

// After a login, it takes some time until the device's store reports its prices. Until then, the previous prices are
// valid.
TEST_F(Economy, ACutLineEmptiesNoStore) {
    const auto loseLine = [this] {
        world.server().closeDoor();
        house().cutLine();
        ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
        screens().products = nullptr;
    };
    stockTheStore();
    loseLine();
    EXPECT_FALSE(game().store().hasProducts()) << "a purchase would name no buyer";
    game().deepLinks().onDataFromDeepIntegrationReceived({{"open_product_store", "1"}});
    world.server().openDoor();
    world.run(5);
    EXPECT_TRUE(isOpen(PanelKind::CoinStore) && screens().products);
    game().panels().hideAnyOpenLayers();
    quobi::IAPurchaser::GetInstance()->SignalProductsListError("busy");
    EXPECT_TRUE(game().store().hasProducts()) << "at the prices of before";

    surprise(Surprise::Offer);
    loseLine();
    world.server().openDoor();
    world.run(5);
    EXPECT_TRUE(isOpen(PanelKind::Paywall) && screens().products) << "what the offer names";
}

TEST_F(Economy, AchievementsAreFetchedOnceAndSharedWithThePanel) {
    house().refuseOnce("achievement", "Not now");
    game().achievements().getAllAchievements(true);
    EXPECT_EQ(message(), "Getting Achievements List");
    world.settle();
    EXPECT_EQ(message() + timedMessage(), "Not now");

    game().achievements().getAllAchievements(true);
    EXPECT_FALSE(game().achievements().getAchievementStruct()) << "which asks a second time";
    world.settle();
    ASSERT_TRUE(isOpen(PanelKind::Achievements));
    EXPECT_EQ(screens().achievements, game().achievements().getAchievementStruct());

    tell(AchievementsInfoStruct{.id = "regular"});
    EXPECT_EQ(lockOf("regular") + " " + lockOf("first_win"), "unlocked locked");
    EXPECT_TRUE(screens().heard("lobby.showAchievementUnlocked(regular)"));
    const auto list = game().achievements().getAchievementStruct();
    const auto regular = std::ranges::find(list->achievements, "regular", &AchievementsInfoStruct::id);
    game().achievements().claimAchievement({list, &*regular});
    EXPECT_EQ(lockOf("regular"), "claimed");
    game().achievements().getAllAchievements(true);
    world.settle();
    EXPECT_FALSE(isOpen(PanelKind::Achievements));
    EXPECT_EQ(asked("achievement"), 3u);
    EXPECT_EQ(house().heard("claimachievement").at(0)["query"]["achievementid"].text, "regular");
}

TEST_F(Economy, AClaimThatIsPaidBeforeItIsGrantedIsNotLeftOnTheScreenTwice) {
    practice::Player* player = nullptr;
    practice::Element claim;
    house().overrule("claimachievement", [&](practice::Player& who, const practice::Element& request) {
        player = &who;
        claim = request;
    });
    pushBalances("<money>1000</money>");
    game().achievements().claimAchievement(
        std::make_shared<AchievementsInfoStruct>(AchievementsInfoStruct{.money = "50", .id = "regular"}));
    pushBalances("<money>1050</money>");
    ASSERT_TRUE(player);
    screens().forget();
    player->answer(claim);
    world.settle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), 1050);
    EXPECT_TRUE(screens().heard("lobby.updateChips()")) << "which has shown 1100";
}

TEST_F(Economy, WhoHasGoneOnHearsOfARefusedClaimAfterTheGame) {
    practice::Player* player = nullptr;
    practice::Element claim;
    house().overrule("claimachievement", [&](practice::Player& who, const practice::Element& request) {
        player = &who;
        claim = request;
    });
    game().achievements().claimAchievement(
        std::make_shared<AchievementsInfoStruct>(AchievementsInfoStruct{.money = "50", .id = "regular"}));
    sitDown();
    ASSERT_TRUE(player);
    player->refuse(claim, "<error xmlns='yarvel:iq:claimachievement'>Not now</error>");
    world.settle();
    EXPECT_EQ(timedMessage(), "") << "it would cover the categories";
    game().joining().leave();
    game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.runUntil([this] { return timedMessage() == "Not now"; }, 10));
}

TEST_F(Economy, ALogoutForgetsWhatBelongedToTheAccount) {
    stockTheStore();
    game().achievements().getAllAchievements(true);
    surprise(Surprise::Alerts);
    const std::string energy = game().wallet().getMyEnergy();
    game().wallet().advanceEnergy(advance_cause::kJoin, -1);
    game().me().SignalLoggedOut();
    EXPECT_EQ(game().wallet().getMyEnergy(), energy) << "the search for a game has ended";
    EXPECT_EQ(game().wallet().getMyLevel(), "0");
    EXPECT_THAT(game().inventory().getEnergyInventory(), IsEmpty());
    EXPECT_THAT(game().inventory().getPowerUpInventory(), IsEmpty());
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
    EXPECT_THAT(game().leaderboards().leaderBoardInfo().leaders, IsEmpty());
    EXPECT_FALSE(game().achievements().getAchievementStruct());
    EXPECT_EQ(lockOf("regular"), "locked") << "the panel's list lives on";

    game().me().SignalAccountChanged();
    EXPECT_FALSE(game().store().hasProducts()) << "others may be offered to the next player";
}

TEST_F(Economy, AWatchedVideoIsPaidByTheServer) {
    quobi::AdmobHandler& network = *quobi::AdmobHandler::getInstance();
    network.signalAdsReceived("");
    EXPECT_TRUE(screens().heard("lobby.enableRewardedVideoButton()"));
    const std::int64_t before = game().wallet().getMoneyInInt();
    network.signalAdRewarded("25");
    world.settle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), before + 25);

    house().refuseOnce("rewardForVideo", "no");
    network.signalAdRewarded("25");
    world.settle();
    EXPECT_EQ(timedMessage(), "ERROR ");
}

TEST_F(Economy, AVideoThatEndsWhileTheLineIsCutIsPaidAfterTheNextLogin) {
    const std::int64_t before = game().wallet().getMoneyInInt();
    world.server().closeDoor();
    house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    for (const char* reward : {"25", "30"}) quobi::AdmobHandler::getInstance()->signalAdRewarded(reward);
    world.server().openDoor();
    EXPECT_TRUE(world.runUntil([&] { return game().wallet().getMoneyInInt() == before + 55; }));
    house().cutLine();
    ASSERT_TRUE(world.runUntil([this] { return !game().me().isLoggedIn(); }));
    ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
    world.run(5);
    EXPECT_EQ(asked("rewardForVideo"), 2u);
}

TEST_F(Economy, AGiftIsAcceptedOnceTheServerHasTheTime) {
    surprise(Surprise::Alerts);
    const auto& alerts = game().adminMessages().alertList();
    const auto gift = std::ranges::find(alerts, "ACCEPT_DECLINE", &AlertStruct::category);
    ASSERT_NE(gift, alerts.end());
    const std::string before = game().wallet().getMyEnergy();
    house().setMood({.rudeness = 1, .most = 3, .kinds = {practice::Rudeness::JustRefuse}});
    game().inventory().acceptSendEnergy(gift->buttontext, gift->senderID, gift->energyup, gift->alertid);
    EXPECT_TRUE(world.runUntil([&] { return game().wallet().getMyEnergy() != before; }, 10));
}

// The server sends all open gifts again at each login, even if the player has just answered them.
TEST_F(Economy, AGiftIsNotOfferedAgainWhileItsAnswerIsOnTheWay) {
    const auto offered = [this](const char* id) {
        tell(YarvelAdminMessageInfo{.type = "alert", .alerts = {{.category = "ACCEPT_DECLINE", .alertid = id}}});
        return std::ranges::count(game().adminMessages().alertList(), id, &AlertStruct::alertid) > 0;
    };
    house().refuseOnce("acceptsendenergy", "The server is busy");
    game().inventory().acceptSendEnergy("Accept", "anna@quiz.test", "5", "gift-1");
    EXPECT_FALSE(offered("gift-1"));
    EXPECT_TRUE(offered("gift-2"));
}

TEST_F(Economy, NewsThatWouldDisturbAGameWaitsForTheLobby) {
    tell(YarvelAdminMessageInfo{.type = "important", .message = "unheard in the lobby"});
    EXPECT_FALSE(screens().heard("banners.show(unheard in the lobby)"));
    play();
    tell(YarvelAdminMessageInfo{.type = "important", .message = "Read this"});
    tell(YarvelAdminMessageInfo{.type = "maintainence", .message = "Back soon"});
    tell(YarvelAdminMessageInfo{.type = "buy_chips", .message = "Low on coins?"});
    tell(YarvelAdminMessageInfo{.type = "rate_us", .url = "page"});
    for (const char* text : {"Read this", "Back soon"}) {
        EXPECT_TRUE(screens().heard("banners.show(" + std::string(text) + ")"));
    }
    EXPECT_EQ(message() + question(), "");

    game().joining().leave();
    game().navigation().goBackToGameSelection();
    ASSERT_TRUE(world.runUntil([this] { return !question().empty(); }));
    EXPECT_EQ(question() + " " + screens().buttons(), "Low on coins? Buy Now|Buy Later");
    stockTheStore();
    screens().answer(true);
    EXPECT_TRUE(isOpen(PanelKind::CoinStore));
    EXPECT_EQ(game().store().getCoinStoreSource(), "low chips popup");
    const std::string plea = "userTapOnRateButton(Love playing 'Yarvel Quiz' ? \n Please rate us., page)";
    world.settle();
    EXPECT_EQ(screens().count(plea), 0);
    game().panels().hideAnyOpenLayers();
    world.settle();
    EXPECT_EQ(screens().count(plea), 1);
}

TEST_F(Economy, AKnownAlertDoesNotHideThoseBehindIt) {
    settings().setBool("seen", true);
    tell(YarvelAdminMessageInfo{.type = "alert", .alerts = {{.alertid = "seen"}}});
    EXPECT_TRUE(game().adminMessages().allAlertsSeen());

    // The second ID equals the key of a setting that is true.
    tell(YarvelAdminMessageInfo{.type = "alert", .alerts = {{.alertid = "seen"}, {.alertid = keys::kFirstInstall}}});
    EXPECT_TRUE(screens().heard("lobby.showAlertExcalmation(1)"));
    screens().forget();
    game().adminMessages().showAlertLayer();  // A link opens the panel in the same way.
    EXPECT_TRUE(screens().heard("lobby.showAlertExcalmation(0)"));
    EXPECT_TRUE(game().adminMessages().allAlertsSeen());
    EXPECT_EQ(screens().alerts.size(), 2u);
    game().adminMessages().removeAlertFromList("seen");
    EXPECT_THAT(game().adminMessages().alertList(), ElementsAre(Field(&AlertStruct::alertid, keys::kFirstInstall)));
}

TEST_F(Economy, ANewBonusIsShownInThePanelOfTheOldOne) {
    surprise(Surprise::DailyBonus);
    ASSERT_TRUE(isOpen(PanelKind::DailyBonus));
    tell(YarvelAdminMessageInfo{.type = "rate_us", .today = 5, .loyaltyBonus = {{1, 10}}});
    EXPECT_TRUE(isOpen(PanelKind::DailyBonus));
    EXPECT_EQ(screens().bonus.today, 5);

    close(PanelKind::DailyBonus);
    tell(YarvelAdminMessageInfo{.type = "gameserver_connected", .loyaltyBonus = {{1, 10}}});
    EXPECT_FALSE(isOpen(PanelKind::DailyBonus));
    surprise(Surprise::DailyBonus);
    EXPECT_TRUE(isOpen(PanelKind::DailyBonus));
}

TEST_F(Economy, PagesOpenAfterTheirTextAndOnlyOverTheGameSelection) {
    const engine::LinkRecorder links;
    tell(YarvelAdminMessageInfo{.type = "externalweb", .url = "intent://elsewhere"});
    tell(YarvelAdminMessageInfo{.type = "externalweb", .url = "https://news.test/", .message = "Have a look"});
    EXPECT_THAT(links.opened(), IsEmpty());
    screens().pressOk();
    EXPECT_THAT(links.opened(), ElementsAre("https://news.test/"));

    game().screen().runningLobby()->scrollToMenu(MenuType::MatchMaking);
    tell(YarvelAdminMessageInfo{.type = "internalweb", .url = "https://news.test/inside"});
    game().screen().runningLobby()->scrollToMenu(MenuType::GameSelection);
    world.settle();
    EXPECT_EQ(screens().count("lobby.showWebView(https://news.test/inside)"), 1);
}

}  // namespace
