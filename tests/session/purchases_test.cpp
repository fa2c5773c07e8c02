/*
 * Sends purchases from the device's store through the app's database to the practice server and
 * checks which account sends which receipt, and how often. A simulated payment is saved even if
 * nobody is logged in, and the next login of the right account sends its receipt. The server does
 * not reply to receipts by itself. So an open receipt is sent again in later logins until a test
 * answers it, and sentPurchases can be compared after each change of the account or restart of the
 * app.
 */
#include "app_world.h"
#include "engine/device/files.h"
#include "platform/files/sqlite_helper.h"
#include "simulate_payment.h"
#include "support/full_disk.h"
#include "talk/base64.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kReceiptNamespace[] = "quobi:iq:payment";

class PurchasesTest : public testing::Test {
protected:
    // The texts are inserted without escaping, so they must not contain quotation marks or
    // backslashes. The tests also compare the receipts with exactly this text.
    static std::string makePurchase(const std::string& product, const std::string& buyer) {
        return R"({"productId":")" + product + R"(","developerPayload":")" + buyer + R"("})";
    }
    std::string ownJid() const { return world.app->GetJabber().GetMyJid().Str(); }

    practice::ClientConnection& logInAs(const std::string& address) {
        world.logOut();
        // The handler copies the address, because it is called after this statement. It stays in
        // place, so later logins get the same address until it is replaced.
        world.server.setLoginHandler([address](practice::ClientConnection& player) { player.acceptLogin(address); });
        return world.logIn();
    }
    void logInAndOrder(const std::string& address, const std::string& product) {
        logInAs(address);
        world.app->GetJabber().purchases().PurchaseProduct(product);
    }
    // Returns the purchases whose receipts were sent to the server during this login.
    std::vector<std::string> sentPurchases(practice::ClientConnection& player) {
        // The message marks the end: stanzas arrive in the order in which they were sent, so the
        // earlier receipts are there when the message is.
        world.app->GetJabber().SendMessageW(buzz::Jid("ben@quiz.test"), "that was all");
        player.expectStanza("message");
        std::vector<std::string> tokens;
        // The list covers the whole login and not just the time since the last call. A second call
        // returns the earlier receipts again.
        for (const practice::Element& request : player.receivedStanzas(kReceiptNamespace)) {
            tokens.push_back(talk_base::Base64Decode(request["query"]["token"].text).value());
        }
        return tokens;
    }

    static std::string databaseFile() { return quobi::SqliteHelper::getInstance()->getWritablePath() + "PurchaseDb"; }
    // Counts the rows of the table that keeps all purchases permanently.
    static int countRecordedPurchases() {
        int rows = 0;
        quobi::SqliteDatabase(databaseFile()).query("select productId from Purchases", {}, [&](sqlite3_stmt*) {
            ++rows;
        });
        return rows;
    }

    // Rejects the next receipt, and waits until the client has received the reply.
    void rejectNextReceipt(practice::ClientConnection& player, const char* error) {
        // The test must have connected the counter to SignalReceiptRejected before, or the wait
        // below ends without success.
        const int before = rejectionCounter.count;
        player.refuse(player.expectStanza(kReceiptNamespace), error);
        EXPECT_TRUE(world.waitUntil([&] { return rejectionCounter.count > before; })) << error;
    }

    struct RejectionCounter : sigslot::has_slots<> {
        void onReceiptRejected(const PaymentReceiptResult&) { ++count; }
        // The counter is declared before the world, so it still exists while the world is
        // destroyed.
        int count = 0;
    } rejectionCounter;
    AppWorld world;
};

TEST_F(PurchasesTest, ProductsHaveThePricesOfTheDevicesStore) {
    world.server.on("game:iq:productlist",
                    "<query xmlns='game:iq:productlist'><productid value='100'>coins</productid>"
                    "<productid value='5'>energy</productid></query>");
    world.logIn();
    const auto store = [&](int code, const std::vector<engine::TextMap>& products) {
        // The old list is dropped first, so a pointer that is not null means a new list. The
        // store's result is repeated in each poll, because no list is available before the server
        // has replied.
        world.recorder.products.reset();
        return world.waitUntil([&] {
            quobi::IAPurchaser::GetInstance()->onRequestProductsResult(code, products);
            return world.recorder.products != nullptr;  // available after the server's reply
        });
    };
    ASSERT_TRUE(store(0, {{{"productId", "coins"}, {"price", "1 €"}}, {{"productId", "gold"}, {"price", "2 €"}}}));
    // The server's list decides what is offered: "gold" has a price in the store but is left out,
    // and "energy" stays in the list without a price.
    ASSERT_EQ(world.recorder.products->products.size(), 2u);
    EXPECT_EQ(world.recorder.products->products[0].price, "1 €");
    EXPECT_EQ(world.recorder.products->products[0].value, "100");
    EXPECT_EQ(world.recorder.products->products[1].price, "");
    // A new result changes the prices of the products that it contains. "coins" keeps its price
    // after an empty result and after one that names only "energy".
    ASSERT_TRUE(store(0, {}));
    ASSERT_TRUE(store(0, {{{"productId", "energy"}, {"price", "3 €"}}}));
    EXPECT_EQ(world.recorder.products->products[0].price, "1 €");
    EXPECT_EQ(world.recorder.products->products[1].price, "3 €");

    simulatePayment(makePurchase("coins", ownJid()));
    simulatePayment(makePurchase("gold", ownJid()));
    simulatePayment("no JSON");
    // The game is told about the purchase of an offered product. The other two are not reported to
    // it, but all three are recorded, even the text that is not JSON.
    EXPECT_EQ(std::ranges::count(world.recorder.events, "OnPurchaseSuccess coins"), 1);
    EXPECT_THAT(world.recorder.events, testing::Not(testing::Contains("OnPurchaseSuccess gold")));
    EXPECT_EQ(countRecordedPurchases(), 3);

    // A stored pointer to the product list stays valid after the login has ended.
    const auto kept = world.recorder.products;
    world.app->DoLogoutMainApp(false);
    ASSERT_TRUE(world.waitUntil([&] { return world.app->GetJabber().IsLoggedOut(); }));
    EXPECT_EQ(kept->products[0].productId, "coins");
}

TEST_F(PurchasesTest, RejectedRequestForTheProductListIsRepeated) {
    constexpr char kProducts[] = "game:iq:productlist";
    world.server.on(kProducts, [](practice::ClientConnection&, const practice::Element&) {});
    practice::ClientConnection& player = world.logIn();
    player.refuse(player.expectStanza(kProducts));
    EXPECT_TRUE(world.waitUntil([&] {
        // Each poll also moves the time by a tenth of a second, so that a delay before the
        // repeated request can pass.
        world.stage.step(0.1f);
        return player.receivedStanzas(kProducts).size() == 2;
    }));
}

TEST_F(PurchasesTest, ReceiptIsSentAfterEachLoginUntilTheServerReplies) {
    practice::ClientConnection* player = &world.logIn();
    const std::string coins = makePurchase("coins", ownJid());
    simulatePayment(coins);
    // Makes sure that the receipt was sent before the connection is lost. Without a reply it stays
    // open.
    player->expectStanza(kReceiptNamespace);
    world.loseConnection(*player);

    // This purchase is completed while no player is logged in.
    const std::string energy = makePurchase("energy", "");
    simulatePayment(energy);
    world.logOut();
    player = &world.logIn();
    EXPECT_THAT(sentPurchases(*player), ElementsAre(coins, energy));

    // After the restart, the open receipts can come only from the database.
    world.restartApp();
    world.recorder.events.clear();
    player = &world.logIn();
    EXPECT_THAT(sentPurchases(*player), ElementsAre(coins, energy));

    struct Slots : sigslot::has_slots<> {
        void accept(const std::string& purchase_json) { accepted.push_back(purchase_json); }
        void reject(const PaymentReceiptResult& result) { rejected.push_back(result.errorCode); }
        std::vector<std::string> accepted, rejected;
    } slots;
    world.app->GetJabber().purchases().SignalReceiptAccepted.connect(&slots, &Slots::accept);
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&slots, &Slots::reject);
    // The receipts are taken in the order in which they were sent, so "coins" gets code 409 and
    // "energy" gets 406. A receipt that the server already has counts as accepted.
    player->refuse(player->expectStanza(kReceiptNamespace),
                   "<error code='409'/>");  // The server already has this receipt.
    player->refuse(player->expectStanza(kReceiptNamespace), "<error code='406'>Forged</error>");
    ASSERT_TRUE(world.waitUntil([&] { return slots.accepted.size() + slots.rejected.size() == 2; }));
    EXPECT_THAT(slots.accepted, ElementsAre(coins));
    EXPECT_THAT(slots.rejected, ElementsAre("406"));

    world.logOut();
    // Both replies settle their receipts, so nothing is sent again. The permanent table still has
    // both purchases.
    EXPECT_THAT(sentPurchases(world.logIn()), IsEmpty());
    EXPECT_EQ(countRecordedPurchases(), 2);
}

TEST_F(PurchasesTest, AcceptedPurchaseIsConsumedEvenIfTheServersReplyIsIncomplete) {
    practice::ClientConnection& player = world.logIn();
    struct Slots : sigslot::has_slots<> {
        void accept(const std::string& purchase_json) { accepted.push_back(purchase_json); }
        std::vector<std::string> accepted;
    } slots;
    world.app->GetJabber().purchases().SignalReceiptAccepted.connect(&slots, &Slots::accept);
    for (const char* reply : {"", "<query xmlns='quobi:iq:payment'><token/></query>",
                              "<query xmlns='quobi:iq:payment'><token>e30=</token></query>"}) {
        // Without this, the wait below would end at once with the result of the previous round.
        slots.accepted.clear();
        simulatePayment(makePurchase("coins", ownJid()));
        player.answer(player.expectStanza(kReceiptNamespace), reply);
        ASSERT_TRUE(world.waitUntil([&] { return !slots.accepted.empty(); }));
        // The purchase must come from the client's own data, because the first reply is empty and
        // the second has an empty token.
        EXPECT_THAT(slots.accepted, ElementsAre(makePurchase("coins", ownJid()))) << reply;
    }
}

TEST_F(PurchasesTest, ReceiptIsSentAgainAfterATemporaryServerError) {
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&rejectionCounter,
                                                                     &RejectionCounter::onReceiptRejected);
    practice::ClientConnection& player = world.logIn();
    simulatePayment(makePurchase("coins", ownJid()));
    // None of these replies is final. A type "cancel" without a code is not enough, code 400 with
    // type "wait" is temporary, and 4090 must not be taken for 409. Each round depends on the one
    // before: its receipt is there only if the last reply has left the purchase open.
    for (const char* error :
         {"<error code='503'/>", "<error type='wait'/>", "<error type='cancel'/>", "<other/>",
          "<error code='400' type='wait'/>", "<error code='408'/>", "<error code='401' type='auth'/>",
          "<error code='403'/>", "<error code='-1'/>", "<error code='4090'/>"}) {
        rejectNextReceipt(player, error);
        // The receipt is sent again during the same login, with increasing delays.
        world.stage.step(1000);
    }
    rejectNextReceipt(player, "<error code='406' type='cancel'/>");
    world.logOut();
    EXPECT_THAT(sentPurchases(world.logIn()), IsEmpty());
}

TEST_F(PurchasesTest, ReceiptIsSentAgainWithoutANewLoginUntilALateReplyArrives) {
    practice::ClientConnection& player = world.logIn();
    const std::string coins = makePurchase("coins", ownJid());
    simulatePayment(coins);
    // The checks at 0, 5 and so on up to 30 seconds find a single receipt. So a request that is
    // still waiting for its reply is not sent twice.
    for (int seconds = 0; seconds < 35; seconds += 5) {
        ASSERT_THAT(sentPurchases(player), ElementsAre(coins)) << seconds;
        world.clock.Advance(5000);
    }
    EXPECT_TRUE(world.waitUntil([&] {
        world.stage.step(1);
        return player.receivedStanzas(kReceiptNamespace).size() == 2;
    }));
    // No receipt was taken before, so this is the first of the two. Its reply comes after the
    // client has sent the second one, and it still settles the purchase.
    player.refuse(player.expectStanza(kReceiptNamespace), "<error code='409'/>");  // The server knows this receipt.
    const Purchases& purchases = world.app->GetJabber().purchases();
    EXPECT_TRUE(world.waitUntil([&] { return purchases.DeliveryStateOf("coins") == Purchases::DeliveryState::None; }));
}

TEST_F(PurchasesTest, ReceiptIsSentOnlyByTheAccountThatHasPaid) {
    const std::string hers = makePurchase("coins", "anna@google.quiz.test/phone");
    simulatePayment(hers);
    EXPECT_THAT(sentPurchases(logInAs("ben@google.quiz.test/phone")), IsEmpty());
    // The part after the slash and the case of the letters do not matter when an account is
    // compared with the buyer.
    EXPECT_THAT(sentPurchases(logInAs("Anna@google.quiz.test/tablet")), ElementsAre(hers));

    // The server may assign an address in another domain than that of the login.
    const std::string carols = "carol@players.quiz.test/phone", other = makePurchase("energy", carols);
    logInAndOrder(carols, "energy");
    simulatePayment(other);
    EXPECT_THAT(sentPurchases(logInAs("ben@google.quiz.test/phone")), IsEmpty());
    EXPECT_THAT(sentPurchases(logInAs(carols)), ElementsAre(other));
}

TEST_F(PurchasesTest, AccountThatOrderedAProductIsTheBuyerIfTheStoreReturnsAnotherText) {
    const std::string annas = "anna@google.quiz.test/phone", bens = "ben@google.quiz.test/phone";
    std::vector<std::string> purchases;
    logInAs(annas);
    // None of these texts is an address in the game: they are empty, an identifier, an address in
    // a foreign domain and a domain without a user. So the buyer has to be found through the
    // order.
    for (const char* text : {"", "3f2b8c1e-7c5d-4a67-9d0e-5b1f0c9a2e11", "anna@mail.example", "quiz.test"}) {
        // The number grows with each round, so the products are "coins0" to "coins3" and each
        // purchase belongs to one order.
        const std::string product = "coins" + std::to_string(purchases.size());
        world.app->GetJabber().purchases().PurchaseProduct(product);
        purchases.push_back(makePurchase(product, text));
    }
    practice::ClientConnection& ben = logInAs(bens);
    // Ben is logged in when the payments are reported, but this does not make him the buyer.
    for (const std::string& purchase : purchases) simulatePayment(purchase);
    // Some stores report a purchase again, without an error, if another account orders the same product.
    world.app->GetJabber().purchases().PurchaseProduct("coins0");
    simulatePayment(purchases[0]);
    EXPECT_THAT(sentPurchases(ben), IsEmpty());
    // The second report of "coins0" must not add a fifth receipt, and Ben's later order must not
    // take the purchase away from Anna. The sequence of the receipts does not matter here.
    EXPECT_THAT(sentPurchases(logInAs(annas)), testing::UnorderedElementsAreArray(purchases));
}

TEST_F(PurchasesTest, ReceiptOfAnUnknownBuyerIsSentByAnyAccount) {
    const std::string annas = "anna@google.quiz.test/phone", bens = "ben@google.quiz.test/phone";
    const auto makePurchaseOfUnknownBuyer = [](const std::string& product) {
        return makePurchase(product, "3f2b8c1e-7c5d-4a67-9d0e-5b1f0c9a2e11");
    };
    // Ben's orders are complete, or were replaced by an order without a login.
    practice::ClientConnection& ben = logInAs(bens);
    for (const char* product : {"coins", "energy"}) world.app->GetJabber().purchases().PurchaseProduct(product);
    simulatePayment(makePurchase("coins", bens));
    ben.answer(ben.expectStanza(kReceiptNamespace), "");
    // The client must have stored the reply before the logout. Otherwise the receipt for "coins"
    // would still be open and would be mixed up with the purchases below.
    ASSERT_TRUE(world.waitUntil([] { return PurchaseDatabase().PendingReceipts().empty(); }));
    world.logOut();
    // This order has no account and replaces Ben's order of the same product, so he is no longer
    // taken for its buyer.
    world.app->GetJabber().purchases().PurchaseProduct("energy");

    const std::vector<std::string> purchases = {makePurchaseOfUnknownBuyer("coins"),
                                                makePurchaseOfUnknownBuyer("energy"),
                                                makePurchaseOfUnknownBuyer("a gift")};
    for (const std::string& purchase : purchases) simulatePayment(purchase);
    // Anna has ordered nothing, but no buyer is known for these purchases. Sending them from her
    // account is better than never sending them.
    EXPECT_THAT(sentPurchases(logInAs(annas)), testing::ElementsAreArray(purchases));

    // Earlier versions of the game have saved the store's text as the buyer. The store reports the purchases again.
    for (const char* text : {"3f2b8c1e-7c5d-4a67-9d0e-5b1f0c9a2e11", "anna@mail.example"}) {
        // Replaces the buyer in all open receipts by a text that is not an account of the game. A
        // receipt with such a buyer would fit no login, so the repeated report has to correct it.
        ASSERT_TRUE(quobi::SqliteDatabase(databaseFile()).execute("update OpenReceipts set buyer = ?", {text}));
        for (const std::string& purchase : purchases) simulatePayment(purchase);
        EXPECT_THAT(sentPurchases(logInAs(annas)), testing::ElementsAreArray(purchases)) << text;
    }
}

TEST_F(PurchasesTest, RejectedReceiptIsNotSentByAnotherAccount) {
    const std::string annas = "anna@google.quiz.test/phone", hers = makePurchase("coins", annas);
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&rejectionCounter,
                                                                     &RejectionCounter::onReceiptRejected);
    practice::ClientConnection& anna = logInAs(annas);
    simulatePayment(hers);
    rejectNextReceipt(anna, "<error code='400'/>");
    world.logOut();
    world.restartApp();
    simulatePayment(hers);  // The store reports a purchase again until it is consumed.
    EXPECT_THAT(sentPurchases(logInAs("guest@guest.quiz.test/phone")), IsEmpty());
    // The buyer is still known after the rejection and the restart. So the repeated report gives
    // Anna another try, while the guest sends nothing.
    EXPECT_THAT(sentPurchases(logInAs(annas)), ElementsAre(hers));
}

TEST_F(PurchasesTest, RejectedPurchaseKeepsItsBuyerIfAnotherAccountOrdersTheSameProduct) {
    const std::string annas = "anna@google.quiz.test/phone", bens = "ben@google.quiz.test/phone";
    // The store's text does not name Anna, so her order is the only link between her and this
    // purchase.
    const std::string hers = makePurchase("coins", "3f2b8c1e-7c5d-4a67-9d0e-5b1f0c9a2e11");
    world.app->GetJabber().purchases().SignalReceiptRejected.connect(&rejectionCounter,
                                                                     &RejectionCounter::onReceiptRejected);
    logInAndOrder(annas, "coins");
    simulatePayment(hers);
    rejectNextReceipt(logInAs(annas), "<error code='400'/>");
    logInAndOrder(bens, "coins");
    simulatePayment(hers);  // The store reports a purchase again until it is consumed.
    // Ben has the newest order of this product, but the purchase was already assigned to Anna. A
    // new order must not change the buyer of an earlier purchase.
    EXPECT_THAT(sentPurchases(logInAs(bens)), IsEmpty());
    EXPECT_THAT(sentPurchases(logInAs(annas)), ElementsAre(hers));
}

TEST_F(PurchasesTest, AccountWhoseOrderHasFailedIsNotTheBuyer) {
    const std::string annas = "anna@google.quiz.test/phone", bens = "ben@google.quiz.test/phone";
    const std::string hers = makePurchase("coins", ""), gift = makePurchase("energy", "");
    // The order is saved on the device, because it has to be found after the restart below.
    logInAndOrder(annas, "coins");
    world.logOut();
    world.restartApp();  // The program has ended before the store could report the purchase.
    logInAndOrder(bens, "coins");
    // The failed payment still contains the purchase that was made earlier. Ben's order has
    // failed, so the purchase belongs to Anna's older order.
    simulatePayment(hers, 7);  // The store refuses the order, because the product has already been sold.
    logInAndOrder(bens, "energy");
    // The store returns no purchase here, so just Ben's order is dropped. If it stayed, the gift
    // below would be assigned to him.
    simulatePayment("", 1);  // Ben cancels the payment.
    EXPECT_THAT(sentPurchases(logInAs(bens)), IsEmpty());
    // The gift has no known buyer, so Ben would send it if he were still logged in.
    world.logOut();
    simulatePayment(gift);
    EXPECT_THAT(sentPurchases(logInAs(annas)), ElementsAre(hers, gift));
}

TEST_F(PurchasesTest, FailedPaymentContainsAReceiptOnlyIfItNamesAProduct) {
    // After an error, a text counts as a purchase only if its productId is a text that is not
    // empty. The number 5 does not meet this condition.
    for (const char* json : {"", "{}", "[]", "cancelled", R"({"productId":""})", R"({"productId":5})"}) {
        simulatePayment(json, 1);
        EXPECT_THAT(PurchaseDatabase().PendingReceipts(), IsEmpty()) << json;
    }
    const std::string coins = makePurchase("coins", "");
    simulatePayment(coins, 7);
    // There is no error here, so the player has paid. Even a purchase without a product is then
    // kept and sent.
    simulatePayment("{}");
    EXPECT_THAT(sentPurchases(world.logIn()), ElementsAre(coins, "{}"));
}

// The server may have failed to transfer the guest's balance to the new account. So the guest account sends the
// receipts, too.
TEST_F(PurchasesTest, GuestsReceiptIsAlsoSentByTheAccountThatReplacesTheGuest) {
    const std::string early = makePurchase("coins", "guest@guest.quiz.test/phone");
    const std::string late = makePurchase("energy", "guest@guest.quiz.test/phone");
    // Both products are ordered before the takeover. This is why the account that replaces the
    // guest also gets the purchase that is paid later.
    for (const char* product : {"coins", "energy"}) logInAndOrder("guest@guest.quiz.test/phone", product);
    simulatePayment(early);
    {
        // Nothing can be saved inside this block, so the takeover and the second purchase have to
        // work from memory.
        const FullDisk full(0);
        practice::ClientConnection& anna = logInAs("anna@google.quiz.test/phone");
        EXPECT_THAT(sentPurchases(anna), IsEmpty());
        world.app->GetJabber().purchases().TakeOverPurchasesOf("guest");
        // The takeover sends the open receipt at once, without a new login.
        EXPECT_THAT(sentPurchases(anna), ElementsAre(early));
        simulatePayment(late);
        EXPECT_THAT(sentPurchases(anna), ElementsAre(early, late));
    }
    // The disk has space again before the logout and the restart. What was kept in memory must
    // have been saved by the time the new app reads the database.
    world.logOut();
    world.restartApp();
    for (const char* who : {"anna@google.quiz.test/tablet", "guest@guest.quiz.test/phone"}) {
        EXPECT_THAT(sentPurchases(logInAs(who)), ElementsAre(early, late)) << who;
    }

    logInAs("ben@google.quiz.test/phone");
    world.app->GetJabber().purchases().TakeOverPurchasesOf("guest");
    // One account at a time replaces the guest. When Ben takes over the purchases, Anna no longer
    // sends them.
    EXPECT_THAT(sentPurchases(logInAs("anna@google.quiz.test/phone")), IsEmpty());
    EXPECT_THAT(sentPurchases(logInAs("ben@google.quiz.test/phone")), ElementsAre(early, late));
}

TEST_F(PurchasesTest, GuestKeepsPurchasesOrderedAfterTheAccountMigration) {
    const std::string guest = "guest@guest.quiz.test/phone", anna = "anna@google.quiz.test/phone";
    // Both texts name the guest, so they do not show which purchase belongs to the other account.
    // The time of the order decides: "coins" was ordered before the takeover and "energy" after
    // it.
    const std::string before = makePurchase("coins", guest), after = makePurchase("energy", guest);
    logInAndOrder(guest, "coins");
    logInAs(anna);
    world.app->GetJabber().purchases().TakeOverPurchasesOf("guest");
    logInAndOrder(guest, "energy");
    world.logOut();
    world.restartApp();
    practice::ClientConnection& heir = logInAs(anna);
    simulatePayment(before);
    simulatePayment(after);
    // Both payments are reported while Anna is logged in, but she sends only the one that was
    // ordered before the takeover.
    EXPECT_THAT(sentPurchases(heir), ElementsAre(before));
    EXPECT_THAT(sentPurchases(logInAs(guest)), ElementsAre(before, after));

    logInAs(anna);
    world.app->GetJabber().purchases().TakeOverPurchasesOf("guest");
    EXPECT_THAT(sentPurchases(logInAs(anna)), ElementsAre(before, after))
        << "the second migration includes the new purchase";
}

TEST_F(PurchasesTest, ReadablePurchasesAreRecoveredFromADamagedDatabase) {
    const std::string coins = makePurchase("coins", ""), energy = makePurchase("energy", "");
    const auto after = [&](const std::string& damaged) {
        EXPECT_TRUE(engine::writeFile(databaseFile(), damaged));
        simulatePayment(energy);
        const std::vector<std::string> sent = sentPurchases(world.logIn());
        world.logOut();
        return sent;
    };
    simulatePayment(coins);
    // A copy of the intact file with the open receipt for "coins". The second case damages this
    // copy, so the result of the first case does not affect it.
    const std::string whole = engine::readFile(databaseFile());
    // Nothing can be read from this file. The new purchase must still be saved and sent.
    EXPECT_THAT(after("no database"), ElementsAre(energy));
    // Clears the database page of the table that keeps all purchases permanently.
    const std::size_t page = whole.rfind("coins") / 4096 * 4096;
    // Dividing and multiplying by 4096 rounds the position down to the start of its page: 9000
    // becomes 8192. The open receipts are in another page, so "coins" can still be read although
    // its permanent record is gone.
    EXPECT_THAT(after(std::string(whole).replace(page, 4096, 4096, '\0')), ElementsAre(coins, energy));
}

TEST_F(PurchasesTest, ReceiptIsSentEvenIfTheDiskIsFull) {
    const std::string coins = makePurchase("coins", "");
    {
        const FullDisk full(0);
        simulatePayment(coins);
        // The purchase could not be written, so this receipt comes from memory.
        EXPECT_THAT(sentPurchases(world.logIn()), ElementsAre(coins));
    }
    world.logOut();
    world.restartApp();
    // The disk has space again before the restart, so the purchase must have been saved after all.
    // It is recorded once, not once for each attempt.
    EXPECT_THAT(sentPurchases(world.logIn()), ElementsAre(coins));
    EXPECT_EQ(countRecordedPurchases(), 1);
}

TEST_F(PurchasesTest, PurchasesDuringALoginOrLogoutAreNotLost) {
    constexpr std::size_t kCount = 20;
    // Written by the store's thread and read by the loop below, so it has to be atomic.
    std::atomic<bool> done = false;
    std::thread store([&] {
        for (std::size_t number = 0; number < kCount; ++number) {
            // The products have different names, so each purchase has its own receipt and a lost
            // one would reduce the count.
            engine::savePayResult(0, makePurchase("coins" + std::to_string(number), ""), "signed");
        }
        done = true;
    });
    while (!done) {
        world.logIn();
        world.logOut();
    }
    store.join();
    // The server has not replied to the receipts of the earlier logins, so all 20 are sent again
    // in this one.
    EXPECT_EQ(sentPurchases(world.logIn()).size(), kCount);
}

}  // namespace
