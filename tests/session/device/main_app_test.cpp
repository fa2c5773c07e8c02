/*
 * Follows store purchases through the whole application, with the simulated phone as the store and
 * the practice server as the game's server. A paid order is first saved in the purchase database,
 * then sent to the server, and consumed in the store only after the server has replied. The tests
 * also cover which account a purchase belongs to, and how missing prices are requested again. Each
 * creates its phone before the world, which reads the device ID on construction.
 */
#include "session/app_world.h"

#include "device/java_device.h"
#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "talk/base64.h"

namespace {

using testing::Contains;
using testing::HasSubstr;

constexpr char kProducts[] =
    "<query xmlns='game:iq:productlist'><productid value='100'>coins</productid>"
    "<productid value='5'>energy</productid></query>";

TEST(MainApp, ConsumesAStorePurchaseAfterTheServerHasConfirmedIt) {
    // Discards the existing helper, so that the ID is read from the phone created below.
    quobi::DeviceHelper::destruct();
    JavaDevice device;
    device.setAnswer("Helper.getAndroidId", "fedcba9876543210");
    AppWorld world;
    // Replaces the world's empty product list. It must be set before the login, which requests the
    // list.
    world.server.on("game:iq:productlist", kProducts);
    practice::ClientConnection& player = world.logIn();
    EXPECT_EQ(player.login().user, quobi::md5("fedcba9876543210"));
    EXPECT_EQ(player.login().password, "fedcba9876543210");
    // The list comes from the server without store prices, which are filled in later, so waiting
    // for the products alone would be too early.
    ASSERT_TRUE(world.waitUntil(
        [&] { return world.recorder.products && !world.recorder.products->products.at(0).price.empty(); }));
    EXPECT_EQ(world.recorder.products->products.at(0).price, "1.00");

    world.app->GetJabber().purchases().PurchaseProduct("coins");
    // No frame runs here, so the receipt must have been saved by the store's own callback.
    device.waitUntilIdle();
    ASSERT_EQ(PurchaseDatabase().PendingReceipts().size(), 1u) << "the purchase is saved without the main thread";
    EXPECT_EQ(PurchaseDatabase().PendingReceipts()[0].buyer, world.app->GetJabber().GetMyJid().BareJid().Str());
    practice::Element request = player.expectStanza("quobi:iq:payment");
    EXPECT_TRUE(world.hasEvent("OnPurchaseSuccess coins"));
    EXPECT_EQ(request["query"]["deviceid_secondary"].text, "fedcba9876543210");
    const std::string token = request["query"]["token"].text;
    const std::string purchase = talk_base::Base64Decode(token).value();
    EXPECT_THAT(purchase, HasSubstr(world.app->GetJabber().GetMyJid().Str()));

    // The store may fail to consume the purchase without reporting an error.
    device.setAnswer("IAPGooglePlay.consumeProduct", "missed");
    // Each poll takes the recorded calls away, so a call is matched once only. The expected
    // receipt is the one that was sent to the server.
    const auto isSentPurchaseConsumed = [&] {
        return world.waitUntil([&] {
            return testing::Value(
                device.takeCalls(),
                Contains("IAPGooglePlay.consumeProduct({originaljson=" + purchase + ", signature=desktop})"));
        });
    };
    // Drops earlier calls, so that only a consumption after the server's answer can match.
    device.takeCalls();
    // The token and signature differ from those sent. The application must consume its own
    // receipt, not the one in the reply.
    player.answer(request, "<query xmlns='quobi:iq:payment'><token>e30=</token><signature>other</signature></query>");
    EXPECT_TRUE(isSentPurchaseConsumed());
    EXPECT_TRUE(PurchaseDatabase().PendingReceipts().empty());
    world.logOut();
    world.restartApp();
    practice::ClientConnection& again = world.logIn();
    // The store missed the consumption, so the same purchase is sent again after a restart, even
    // though no receipt was pending any more.
    request = again.expectStanza("quobi:iq:payment");
    EXPECT_EQ(request["query"]["token"].text, token);
    // A refusal with code 409 also leads to consumption.
    again.refuse(request, "<error code='409'/>");
    EXPECT_TRUE(isSentPurchaseConsumed());
}

// The device's store does not return the buyer. An unanswered order blocks further orders for 30 seconds.
TEST(MainApp, AssignsAPurchaseToTheAccountWhoseOrderTheStoreHasAccepted) {
    const std::string guest = "guest@guest.quiz.test", anna = "anna@google.quiz.test";
    JavaDevice device;
    // The store gives no reply, so an order stays open until the test reports a payment itself.
    device.setAnswer("IAPGooglePlay.payForProduct", "");
    AppWorld world;
    const auto logInAndOrder = [&](const std::string& player) {
        world.logOut();
        world.server.setLoginHandler(
            [player](practice::ClientConnection& client) { client.acceptLogin(player + "/phone"); });
        world.logIn();
        world.app->GetJabber().purchases().PurchaseProduct("coins");
    };
    // After 5 seconds the guest's order still blocks the one from anna, so the payment belongs to
    // the guest. After 35 seconds the block of 30 has expired, and anna's order is the accepted
    // one.
    for (const auto& [seconds, buyer] : {std::pair(5, guest), std::pair(35, anna)}) {
        logInAndOrder(guest);
        world.stage.step(static_cast<float>(seconds));
        logInAndOrder(anna);
        device.callNative("IAPWrapper.nativeOnPayResult",
                          {"engine.plugin.IAPGooglePlay", "0", "",
                           R"({"productId":"coins","purchaseToken":")" + std::to_string(seconds) + "\"}", "desktop"});
        EXPECT_EQ(PurchaseDatabase().PendingReceipts().back().buyer, buyer)
            << "with " << seconds << " s between the orders";
    }
}

TEST(MainApp, RequestsPricesAgainUntilTheStoreHasReportedAllOfThem) {
    for (const char* answer : {"1", "", "0 none", "0 coins"}) {  // an error, no reply, no product, and one product
        JavaDevice device;
        device.setAnswer("IAPGooglePlay.getProductsInfo", answer);
        AppWorld world;
        world.server.on("game:iq:productlist", kProducts);
        world.logIn();
        ASSERT_TRUE(world.waitUntil(
            [&] { return testing::Value(device.takeCalls(), Contains(HasSubstr("getProductsInfo"))); }));
        // Lets the poor answer arrive before it is replaced by a good one, as otherwise no second
        // request would be needed.
        device.waitUntilIdle();
        device.setAnswer("IAPGooglePlay.getProductsInfo", "0");
        EXPECT_TRUE(world.waitUntil([&] {
            // Adds a tenth of a second to each poll, which brings the next price request closer.
            world.stage.step(0.1f);
            // Checks the second product, because the answer "0 coins" already gives the first one
            // its price.
            return world.recorder.products && world.recorder.products->products.at(1).price == "1.00";
        })) << answer;
    }
}

}  // namespace
