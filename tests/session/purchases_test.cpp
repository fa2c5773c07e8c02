#include "app_world.h"
#include "engine/device/files.h"
#include "paying.h"
#include "platform/files/sqlite_helper.h"
#include "support/full_disk.h"
#include "talk/base64.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kReceipt[] = "quobi:iq:payment";

class PurchasesTest : public testing::Test {
protected:
    static std::string purchase(const std::string& product, const std::string& buyer) {
        return R"({"productId":")" + product + R"(","developerPayload":")" + buyer + R"("})";
    }
    std::string me() const { return world.app->GetJabber().GetMyJid().Str(); }

    practice::Player& logInAs(const std::string& address) {
        world.logOut();
        world.server.onLogin([address](practice::Player& player) { player.acceptLogin(address); });
        return world.logIn();
    }
    void orderAs(const std::string& address, const std::string& product) {
        logInAs(address);
        world.app->GetJabber().purchases().PurchaseProduct(product);
    }
    // Returns the purchases whose receipts were sent to the server during this login.
    std::vector<std::string> receipts(practice::Player& player) {
        world.app->GetJabber().SendMessageW(buzz::Jid("ben@quiz.test"), "that was all");
        player.expect("message");
        std::vector<std::string> tokens;
        for (const practice::Element& request : player.heard(kReceipt)) {
            tokens.push_back(talk_base::Base64Decode(request["query"]["token"].text).value());
        }
        return tokens;
    }

    static std::string databaseFile() { return quobi::SqliteHelper::getInstance()->getWritablePath() + "PurchaseDb"; }
    // Counts the rows of the table that keeps all purchases permanently.
    static int recorded() {
        int rows = 0;
        quobi::SqliteDatabase(databaseFile()).query("select productId from Purchases", {}, [&](sqlite3_stmt*) {
            ++rows;
        });
        return rows;
    }

    // Rejects the next receipt, and waits until the client has received the reply.
    void refuse(practice::Player& player, const char* error) {
        const int before = rejected.count;
        player.refuse(player.expect(kReceipt), error);
        EXPECT_TRUE(world.until([&] { return rejected.count > before; })) << error;
    }

    struct Slots : sigslot::has_slots<> {
        void reject(const PaymentReceiptResult&) { ++count; }
        int count = 0;
    } rejected;
    AppWorld world;
};

TEST_F(PurchasesTest, ProductsHaveTheStoresPrices) {
    world.server.on("game:iq:productlist",
                    "<query xmlns='game:iq:productlist'><productid value='100'>coins</productid>"
                    "<productid value='5'>energy</productid></query>");
    world.logIn();
    const auto store = [&](int code, const std::vector<engine::TextMap>& products) {
        world.game.products.reset();
        return world.until([&] {
            quobi::IAPurchaser::GetInstance()->onRequestProductsResult(code, products);
            return world.game.products != nullptr;  // available after the server's reply
        });
    };
    ASSERT_TRUE(store(0, {{{"productId", "coins"}, {"price", "1 €"}}, {{"productId", "gold"}, {"price", "2 €"}}}));
    ASSERT_EQ(world.game.products->products.size(), 2u);
    EXPECT_EQ(world.game.products->products[0].price, "1 €");
    EXPECT_EQ(world.game.products->products[0].value, "100");
    EXPECT_EQ(world.game.products->products[1].price, "");

    pay(purchase("coins", me()));
    pay(purchase("gold", me()));
    pay("no JSON");
    EXPECT_EQ(std::ranges::count(world.game.heard, "OnPurchaseSuccess coins"), 1);
    EXPECT_THAT(world.game.heard, testing::Not(testing::Contains("OnPurchaseSuccess gold")));
    EXPECT_EQ(recorded(), 3);

    // A stored pointer to the product list stays valid after the login has ended.
    const auto kept = world.game.products;
    world.app->DoLogoutMainApp(false);
    ASSERT_TRUE(world.until([&] { return world.app->GetJabber().IsLoggedOut(); }));
    EXPECT_EQ(kept->products[0].productId, "coins");
}

TEST_F(PurchasesTest, ARefusedListOfProductsIsAskedForAgain) {
    constexpr char kProducts[] = "game:iq:productlist";
    world.server.on(kProducts, [](practice::Player&, const practice::Element&) {});
    practice::Player& player = world.logIn();
    player.refuse(player.expect(kProducts));
    EXPECT_TRUE(world.until([&] {
        world.stage.step(0.1f);
        return player.heard(kProducts).size() == 2;
    }));
}

TEST_F(PurchasesTest, AReceiptIsSentUntilTheServerHasAnswered) {
    practice::Player* player = &world.logIn();
    const std::string coins = purchase("coins", me());
    pay(coins);
    player->expect(kReceipt);
    world.loseConnection(*player);

    // This purchase is completed while no player is logged in.
    const std::string energy = purchase("energy", "");
    pay(energy);
    world.logOut();
    player = &world.logIn();
    EXPECT_THAT(receipts(*player), ElementsAre(coins, energy));

    world.start();
    world.game.heard.clear();
    player = &world.logIn();
    EXPECT_THAT(receipts(*player), ElementsAre(coins, energy));

    struct Slots : sigslot::has_slots<> {
        void accept(const std::string& purchase_json) { accepted.push_back(purchase_json); }
        void reject(const PaymentReceiptResult& result) { rejected.push_back(result.errorCode); }
        std::vector<std::string> accepted, rejected;
    } slots;
    world.app->GetJabber().purchases().SignalReceiptAccepted.connect(&slots, &Slots::accept);
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&slots, &Slots::reject);
    player->refuse(player->expect(kReceipt),
                   "<error code='409'/>");  // The server already has this receipt.
    player->refuse(player->expect(kReceipt), "<error code='406'>Forged</error>");
    ASSERT_TRUE(world.until([&] { return slots.accepted.size() + slots.rejected.size() == 2; }));
    EXPECT_THAT(slots.accepted, ElementsAre(coins));
    EXPECT_THAT(slots.rejected, ElementsAre("406"));

    world.logOut();
    EXPECT_THAT(receipts(world.logIn()), IsEmpty());
    EXPECT_EQ(recorded(), 2);
}

TEST_F(PurchasesTest, WhateverTheServersYesSaysThePurchaseThatWasSentIsUsedUp) {
    practice::Player& player = world.logIn();
    struct Slots : sigslot::has_slots<> {
        void accept(const std::string& purchase_json) { accepted.push_back(purchase_json); }
        std::vector<std::string> accepted;
    } slots;
    world.app->GetJabber().purchases().SignalReceiptAccepted.connect(&slots, &Slots::accept);
    for (const char* said : {"", "<query xmlns='quobi:iq:payment'><token/></query>",
                             "<query xmlns='quobi:iq:payment'><token>e30=</token></query>"}) {
        slots.accepted.clear();
        pay(purchase("coins", me()));
        player.answer(player.expect(kReceipt), said);
        ASSERT_TRUE(world.until([&] { return !slots.accepted.empty(); }));
        EXPECT_THAT(slots.accepted, ElementsAre(purchase("coins", me()))) << said;
    }
}

TEST_F(PurchasesTest, AServerInTroubleDoesNotCostThePlayerThePurchase) {
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&rejected, &Slots::reject);
    practice::Player& player = world.logIn();
    pay(purchase("coins", me()));
    for (const char* error :
         {"<error code='503'/>", "<error type='wait'/>", "<error type='cancel'/>", "<other/>",
          "<error code='400' type='wait'/>", "<error code='408'/>", "<error code='401' type='auth'/>",
          "<error code='403'/>", "<error code='-1'/>", "<error code='4090'/>"}) {
        refuse(player, error);
        // The receipt is sent again during the same login, with increasing delays.
        world.stage.step(1000);
    }
    refuse(player, "<error code='406' type='cancel'/>");
    world.logOut();
    EXPECT_THAT(receipts(world.logIn()), IsEmpty());
}

TEST_F(PurchasesTest, AReceiptThatIsNeverAnsweredIsSentAgainAndEndsNoLogin) {
    practice::Player& player = world.logIn();
    const std::string coins = purchase("coins", me());
    pay(coins);
    for (int seconds = 0; seconds < 35; seconds += 5) {
        ASSERT_THAT(receipts(player), ElementsAre(coins)) << seconds;
        world.clock.Advance(5000);
    }
    EXPECT_TRUE(world.until([&] {
        world.stage.step(1);
        return player.heard(kReceipt).size() == 2;
    }));
}

TEST_F(PurchasesTest, AReceiptWaitsForTheAccountThatHasPaid) {
    const std::string hers = purchase("coins", "anna@google.quiz.test/phone");
    pay(hers);
    EXPECT_THAT(receipts(logInAs("ben@google.quiz.test/phone")), IsEmpty());
    EXPECT_THAT(receipts(logInAs("Anna@google.quiz.test/tablet")), ElementsAre(hers));
}

TEST_F(PurchasesTest, AReceiptThatIsRefusedForGoodStaysWithTheAccountThatHasPaid) {
    const std::string annas = "anna@google.quiz.test/phone", hers = purchase("coins", annas);
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&rejected, &Slots::reject);
    practice::Player& anna = logInAs(annas);
    pay(hers);
    refuse(anna, "<error code='400'/>");
    world.logOut();
    world.start();
    pay(hers);  // The store reports a purchase again until it is consumed.
    EXPECT_THAT(receipts(logInAs("guest@guest.quiz.test/phone")), IsEmpty());
    EXPECT_THAT(receipts(logInAs(annas)), ElementsAre(hers));
}

// The server may have failed to transfer the guest's balance to the new account. So the guest account sends the
// receipts, too.
TEST_F(PurchasesTest, AGuestsReceiptIsSentByTheGuestAndByWhoeverHasTakenOverLast) {
    const std::string early = purchase("coins", "guest@guest.quiz.test/phone");
    const std::string late = purchase("energy", "guest@guest.quiz.test/phone");
    for (const char* product : {"coins", "energy"}) orderAs("guest@guest.quiz.test/phone", product);
    pay(early);
    {
        const FullDisk full(0);
        practice::Player& anna = logInAs("anna@google.quiz.test/phone");
        EXPECT_THAT(receipts(anna), IsEmpty());
        world.app->GetJabber().purchases().TakeOverFrom("guest");
        EXPECT_THAT(receipts(anna), ElementsAre(early));
        pay(late);
        EXPECT_THAT(receipts(anna), ElementsAre(early, late));
    }
    world.logOut();
    world.start();
    for (const char* who : {"anna@google.quiz.test/tablet", "guest@guest.quiz.test/phone"}) {
        EXPECT_THAT(receipts(logInAs(who)), ElementsAre(early, late)) << who;
    }

    logInAs("ben@google.quiz.test/phone");
    world.app->GetJabber().purchases().TakeOverFrom("guest");
    EXPECT_THAT(receipts(logInAs("anna@google.quiz.test/phone")), IsEmpty());
    EXPECT_THAT(receipts(logInAs("ben@google.quiz.test/phone")), ElementsAre(early, late));
}

TEST_F(PurchasesTest, WhatAGuestOrdersAfterTheMoveIsTheirsHoweverLateItIsPaid) {
    const std::string guest = "guest@guest.quiz.test/phone", anna = "anna@google.quiz.test/phone";
    const std::string before = purchase("coins", guest), after = purchase("energy", guest);
    orderAs(guest, "coins");
    logInAs(anna);
    world.app->GetJabber().purchases().TakeOverFrom("guest");
    orderAs(guest, "energy");
    world.logOut();
    world.start();
    practice::Player& heir = logInAs(anna);
    pay(before);
    pay(after);
    EXPECT_THAT(receipts(heir), ElementsAre(before));
    EXPECT_THAT(receipts(logInAs(guest)), ElementsAre(before, after));

    logInAs(anna);
    world.app->GetJabber().purchases().TakeOverFrom("guest");
    EXPECT_THAT(receipts(logInAs(anna)), ElementsAre(before, after)) << "all has moved again";
}

TEST_F(PurchasesTest, ADamagedFileCostsNoPurchaseThatItStillTells) {
    const std::string coins = purchase("coins", ""), energy = purchase("energy", "");
    const auto after = [&](const std::string& damaged) {
        EXPECT_TRUE(engine::writeFile(databaseFile(), damaged));
        pay(energy);
        const std::vector<std::string> sent = receipts(world.logIn());
        world.logOut();
        return sent;
    };
    pay(coins);
    const std::string whole = engine::readFile(databaseFile());
    EXPECT_THAT(after("no database"), ElementsAre(energy));
    // Clears the database page of the table that keeps all purchases permanently.
    const std::size_t page = whole.rfind("coins") / 4096 * 4096;
    EXPECT_THAT(after(std::string(whole).replace(page, 4096, 4096, '\0')), ElementsAre(coins, energy));
}

TEST_F(PurchasesTest, APurchaseThatFindsNoRoomIsSentAllTheSameAndWrittenLater) {
    const std::string coins = purchase("coins", "");
    {
        const FullDisk full(0);
        pay(coins);
        EXPECT_THAT(receipts(world.logIn()), ElementsAre(coins));
    }
    world.logOut();
    world.start();
    EXPECT_THAT(receipts(world.logIn()), ElementsAre(coins));
    EXPECT_EQ(recorded(), 1);
}

TEST_F(PurchasesTest, TheStoreMayBringThemAtAnyMoment) {
    constexpr std::size_t kCount = 20;
    std::atomic<bool> done = false;
    std::thread store([&] {
        for (std::size_t number = 0; number < kCount; ++number) {
            engine::keepPurchase(purchase("coins" + std::to_string(number), ""), "signed");
        }
        done = true;
    });
    while (!done) {
        world.logIn();
        world.logOut();
    }
    store.join();
    EXPECT_EQ(receipts(world.logIn()).size(), kCount);
}

}  // namespace
