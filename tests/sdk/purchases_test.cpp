/*
 * Tests the in-app purchase wrapper from loading the plug-in to consuming a receipt. Calls go from
 * the store object to the simulated billing plug-in, and the results come back to the registered
 * listeners, which record them under their own names. Load must succeed before anything can be
 * bought, and the phone must be processed before a listener hears of a result.
 */
#include "sdk/ia_purchaser.h"
#include "sdk_test.h"

using quobi::IAPurchaser;
using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

class PurchasesTest : public SdkTest {
protected:
    // Puts its name before each event, so that one shared event list shows which listener was
    // called and in which order.
    struct PurchaseListener : quobi::InAppPurchaseListener {
        PurchaseListener(PurchasesTest& test, std::string name) : test(test), name(std::move(name)) {}
        void OnGetProductsSuccess(std::vector<ProductInfoStruct> list) override {
            products = std::move(list);
            recordEvent("products");
        }
        void OnGetProductsError(std::string error) override { recordEvent("no products" + error); }
        void OnPurchaseSuccess(std::string json, std::string signature) override {
            receipt = {std::move(json), std::move(signature)};
            recordEvent("bought");
            // Happens while the store is still notifying its listeners, so the store's loop has to
            // cope with a list that shrinks under it.
            if (removesItself) test.store.RemoveInAppListener(this);
        }
        void OnPurchaseError(std::string message) override { recordEvent("not bought: " + message); }
        void OnConsumeSuccess(std::string) override {}
        void OnConsumeError(std::string) override {}
        void recordEvent(const std::string& event) const { test.recordEvent(name + " " + event); }

        PurchasesTest& test;
        const std::string name;
        bool removesItself = false;
        std::vector<ProductInfoStruct> products;
        std::pair<std::string, std::string> receipt;
    };

    IAPurchaser store;
    PurchaseListener anna{*this, "anna"}, ben{*this, "ben"};
};

TEST_F(PurchasesTest, BuysAndConsumesAProduct) {
    store.Load("public key");
    // Has no effect once the plug-in is configured: the expected calls contain the first key only.
    store.Load("other key");
    EXPECT_THAT(takeCalls(), ElementsAre("IAPGooglePlay.setDebugMode(false)",
                                         "IAPGooglePlay.configDeveloperInfo({AppKey=public key})"));
    store.AddInAppListener(&anna);
    // Adding a listener twice must not notify it twice, and the null listener is ignored. The
    // single "anna products" below shows both.
    store.AddInAppListener(&anna);
    store.AddInAppListener(nullptr);

    store.RequestForProducts({"coins", "energy"});
    EXPECT_THAT(takeEvents(), ElementsAre("anna products"));
    ASSERT_EQ(anna.products.size(), 2u);
    const ProductInfoStruct& energy = anna.products[1];
    EXPECT_EQ(energy.productId + " " + energy.title + " " + energy.price, "energy energy 1.00");
    EXPECT_FALSE(energy.isSubscription);
    EXPECT_TRUE(energy.isListed);

    const FullLogRecorder log;
    store.PurchaseProduct("coins", "anna@quiz.test");
    EXPECT_THAT(takeEvents(), ElementsAre("anna bought"));
    const auto [json, signature] = anna.receipt;
    EXPECT_THAT(json, AllOf(HasSubstr("coins"), HasSubstr("anna@quiz.test")));
    // Drops the calls made so far, so that the next check sees nothing but the consumption.
    takeCalls();
    store.ConsumeProduct(json, signature);
    EXPECT_THAT(takeCalls(),
                ElementsAre("IAPGooglePlay.consumeProduct({originaljson=" + json + ", signature=desktop})"));
    EXPECT_FALSE(log.contains("purchaseToken")) << "the log contains a receipt";
}

TEST_F(PurchasesTest, ReportsFailedPurchasesAndProductRequests) {
    store.Load("key");
    store.AddInAppListener(&anna);
    // An answer is a result code, optionally followed by a message. "2 cancelled" gives the error
    // text "cancelled", and the plain "1" below gives an empty one.
    phone_.setAnswer("IAPGooglePlay.payForProduct", "2 cancelled");
    phone_.setAnswer("IAPGooglePlay.getProductsInfo", "1");
    store.PurchaseProduct("coins", "");
    // The first purchase is still pending, so this one is dropped without an event. The same call
    // further down, with nothing pending, reports "Product info error".
    store.PurchaseProduct("", "");
    store.RequestForProducts({"coins"});
    EXPECT_THAT(takeEvents(), ElementsAre("anna not bought: cancelled", "anna no products"));
    store.PurchaseProduct("", "");
    EXPECT_THAT(takeEvents(), ElementsAre("anna not bought: Product info error"));
}

TEST_F(PurchasesTest, TreatsEveryProductTypeExceptInAppAsASubscription) {
    store.AddInAppListener(&anna);
    // The first product has no type at all and still counts as a subscription.
    store.onRequestProductsResult(0, {{{"productId", "a"}}, {{"type", "subs"}}, {{"type", "inapp"}}});
    ASSERT_EQ(anna.products.size(), 3u);
    EXPECT_TRUE(anna.products[0].isSubscription);
    EXPECT_TRUE(anna.products[1].isSubscription);
    EXPECT_FALSE(anna.products[2].isSubscription);
}

TEST_F(PurchasesTest, SavesTheResultOfAPaymentWithoutWaitingForTheMainThread) {
    std::vector<std::string> kept;
    engine::setPayResultSaver([&](int code, const std::string& json, const std::string& signature) {
        kept.push_back(std::to_string(code) + " " + json + " " + signature);
    });
    store.Load("key");
    phone_.setAnswer("IAPGooglePlay.payForProduct", "2 cancelled");
    store.PurchaseProduct("nothing", "");
    // Finishes the first purchase, since a pending one would block the next.
    phone_.processUntilIdle();
    phone_.setAnswer("IAPGooglePlay.payForProduct", "0");
    store.PurchaseProduct("coins", "");
    // Waits for the phone without running main-thread work, so the second entry of the list proves
    // that saving does not depend on it.
    phone_.waitUntilIdle();
    // The saver refers to the local list, so it must be removed before the list goes out of scope.
    engine::setPayResultSaver(nullptr);
    // The first entry is code 2 followed by an empty receipt and an empty signature, which leaves
    // just the two separators. The message "cancelled" is not passed to the saver.
    EXPECT_THAT(kept, ElementsAre("2  ", AllOf(StartsWith("0 "), HasSubstr("coins"), EndsWith(" desktop"))));
}

TEST_F(PurchasesTest, SellsNothingWithoutTheKeyThatVerifiesPurchases) {
    store.Load("");
    store.PurchaseProduct("coins", "");
    EXPECT_THAT(takeCalls(), IsEmpty());
}

TEST_F(PurchasesTest, PurchaseListenerCanRemoveItselfDuringItsCallback) {
    store.Load("key");
    store.AddInAppListener(&anna);
    store.AddInAppListener(&ben);
    anna.removesItself = true;
    for (const char* product : {"coins", "energy"}) {
        store.PurchaseProduct(product, "");
        phone_.processUntilIdle();
    }
    // The first purchase reaches both listeners, although anna leaves during her callback and ben
    // comes after her. The second reaches ben alone.
    EXPECT_THAT(takeEvents(), ElementsAre("anna bought", "ben bought", "ben bought"));
}

TEST_F(PurchasesTest, TriesToLoadAMissingPlugInAgainAtTheNextCall) {
    store.AddInAppListener(&anna);
    {
        const WithoutJava none;
        const FullLogRecorder log;
        store.Load("key");
        EXPECT_TRUE(log.contains("InAppPurchase: Problem in loading IAPGooglePlay PlugIn"));
        store.PurchaseProduct("coins", "");
        store.ConsumeProduct("{}", "");
    }
    EXPECT_THAT(takeEvents(), IsEmpty());
    // A repeated Load is ignored only after a successful one. The failed attempt above does not
    // count, so this call configures the plug-in.
    store.Load("key");
    store.PurchaseProduct("coins", "");
    EXPECT_THAT(takeEvents(), ElementsAre("anna bought"));
}

}  // namespace
