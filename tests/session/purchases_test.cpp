#include "app_world.h"

#include "talk/base64.h"

#include "engine/device/files.h"
#include "platform/files/sqlite_helper.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kReceipt[] = "quobi:iq:payment";

class PurchasesTest : public testing::Test {
protected:
    static std::string purchase(const std::string& product, const std::string& buyer) {
        return R"({"productId":")" + product + R"(","developerPayload":")" + buyer + R"("})";
    }
    // What the store reports, whether the session is there or not.
    static void pay(const std::string& purchase_json) {
        quobi::IAPurchaser::GetInstance()->onPayResult(0, "", purchase_json, "signed");
    }
    std::string me() const { return world.app->GetJabber().GetMyJid().Str(); }

    // The purchases whose receipts the server has been sent in this login.
    std::vector<std::string> receipts(practice::Player& player) {
        world.app->GetJabber().SendMessageW(buzz::Jid("ben@quiz.test"), "that was all");
        player.expect("message");
        std::vector<std::string> tokens;
        for (const practice::Element& request : player.heard(kReceipt)) {
            tokens.push_back(talk_base::Base64Decode(request["query"]["token"].text, talk_base::Base64Mode::Lax).bytes);
        }
        return tokens;
    }

    // In the table that is kept for ever.
    static int recorded() {
        int rows = 0;
        quobi::SqliteDatabase database(quobi::SqliteHelper::getInstance()->getWritablePath() + "PurchaseDb");
        database.query("select productId from Purchases", {}, [&](sqlite3_stmt*) { ++rows; });
        return rows;
    }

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
            return world.game.products != nullptr;  // once the server has answered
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

    // Whoever holds the list may read it when the login is over.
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

    const std::string energy = purchase("energy", "");  // while nobody is logged in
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
    player->refuse(player->expect(kReceipt), "<error code='409'/>");  // it knows that one already
    player->refuse(player->expect(kReceipt), "<error code='4090'>Forged</error>");
    ASSERT_TRUE(world.until([&] { return slots.accepted.size() + slots.rejected.size() == 2; }));
    EXPECT_THAT(slots.accepted, ElementsAre(coins));
    EXPECT_THAT(slots.rejected, ElementsAre("4090"));

    world.logOut();
    EXPECT_THAT(receipts(world.logIn()), IsEmpty());
    EXPECT_EQ(recorded(), 2);
}

TEST_F(PurchasesTest, AYesWithoutAWordUsesUpThePurchaseThatWasSent) {
    practice::Player& player = world.logIn();
    struct Slots : sigslot::has_slots<> {
        void accept(const std::string& purchase_json) { accepted.push_back(purchase_json); }
        std::vector<std::string> accepted;
    } slots;
    world.app->GetJabber().purchases().SignalReceiptAccepted.connect(&slots, &Slots::accept);
    pay(purchase("coins", me()));
    player.answer(player.expect(kReceipt));
    ASSERT_TRUE(world.until([&] { return !slots.accepted.empty(); }));
    EXPECT_THAT(slots.accepted, ElementsAre(purchase("coins", me())));
}

TEST_F(PurchasesTest, AServerInTroubleDoesNotCostThePlayerThePurchase) {
    practice::Player* player = &world.logIn();
    const std::string coins = purchase("coins", me());
    pay(coins);
    struct Slots : sigslot::has_slots<> {
        void reject(const PaymentReceiptResult&) { ++answers; }
        int answers = 0;
    } slots;
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&slots, &Slots::reject);
    const auto receiptsAfter = [&](const char* error) {
        slots.answers = 0;
        player->refuse(player->expect(kReceipt), error);
        EXPECT_TRUE(world.until([&] { return slots.answers == 1; }));
        world.logOut();
        player = &world.logIn();
        return receipts(*player);
    };
    for (const char* error : {"<error code='503'/>", "<error type='wait'/>", "<error type='cancel'/>", "<other/>",
                              "<error code='400' type='wait'/>", "<error code='408'/>"}) {
        ASSERT_THAT(receiptsAfter(error), ElementsAre(coins)) << error;
    }
    EXPECT_THAT(receiptsAfter("<error code='406' type='cancel'/>"), IsEmpty());
}

TEST_F(PurchasesTest, AReceiptThatIsNeverAnsweredEndsNoLogin) {
    practice::Player& player = world.logIn();
    const std::string coins = purchase("coins", me());
    pay(coins);
    for (int seconds = 0; seconds < 60; seconds += 5) {
        ASSERT_THAT(receipts(player), ElementsAre(coins)) << seconds;
        world.clock.Advance(5000);
    }
}

TEST_F(PurchasesTest, AReceiptWaitsForTheAccountThatHasPaid) {
    const std::string hers = purchase("coins", "anna@google.quiz.test/phone");
    pay(hers);
    EXPECT_THAT(receipts(world.logIn()), IsEmpty());

    world.logOut();
    world.server.onLogin([](practice::Player& player) { player.acceptLogin("Anna@google.quiz.test/tablet"); });
    EXPECT_THAT(receipts(world.logIn()), ElementsAre(hers));
}

TEST_F(PurchasesTest, ADamagedFileOfReceiptsCostsNoLaterPurchase) {
    const std::string file = quobi::SqliteHelper::getInstance()->getWritablePath() + "PurchaseDb";
    const std::string coins = purchase("coins", "");
    pay(coins);
    const std::string whole = engine::readFile(file);
    for (const std::string& damaged : {std::string("no database"), whole.substr(0, whole.size() / 2)}) {
        ASSERT_TRUE(engine::writeFile(file, damaged));
        pay(coins);
        EXPECT_THAT(receipts(world.logIn()), ElementsAre(coins)) << damaged.size() << " of " << whole.size();
        world.logOut();
    }
}

}  // namespace
