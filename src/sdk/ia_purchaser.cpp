/*
 * Passes product requests, purchases and consumptions to the store plug-in, and spreads its
 * answers to the listeners. Load must succeed first: without the plug-in, a call just writes its
 * log line, and no listener hears of it. Answers come back through onPayResult and
 * onRequestProductsResult, where code 0 means success and other codes lead to an error signal.
 */
#include "sdk/ia_purchaser.h"

namespace quobi {
namespace {

constexpr char kTag[] = "InAppPurchase";

// Converts the store's data about a product to a record. Missing values are read as "".
ProductInfoStruct readProduct(const engine::TextMap& details) {
    const auto text = [&](const char* name) {
        const auto found = details.find(name);
        return found == details.end() ? std::string() : found->second;
    };
    // Every type other than "inapp" counts as a subscription. This includes a missing type,
    // because it is read as "".
    return {.productId = text("productId"),
            .description = text("description"),
            .price = text("price"),
            .title = text("title"),
            .isSubscription = text("type") != "inapp"};
}

}  // namespace

// An empty key leaves the store unloaded. A later call with a key can still load it.
void IAPurchaser::Load(const std::string& key) {
    if (!key.empty()) loadHelper({{"AppKey", key}});
}

void IAPurchaser::loadHelper(const engine::TextMap& developerInfo) {
    // After a successful load, further calls return here, and their key does not reach the
    // plug-in. After a failed load, the next call tries again.
    if (storePlugin_) return;
    if (!storePlugin_.load(kTag, this)) {
        Log::getInstance()->writeLog(Log::Error, kTag, "InAppPurchase: Problem in loading %s PlugIn", "IAPGooglePlay");
        return;
    }
    // The plug-in exists from here on, so it can be used directly. Both settings are made once,
    // before loadHelper returns and other methods can send requests.
    storePlugin_->setDebugMode(false);
    storePlugin_->setDeveloperInfo(developerInfo);
}

void IAPurchaser::RequestForProducts(const std::vector<std::string>& productIds) {
    Log::getInstance()->writeLog(Log::Error, "", "Requesting For %zu Products", productIds.size());
    if (storePlugin_) storePlugin_->requestProducts(productIds);
}

void IAPurchaser::PurchaseProduct(const std::string& productId, const std::string& payload) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "Purchasing product");
    if (storePlugin_) storePlugin_->purchase(productId, payload);
}

void IAPurchaser::ConsumeProduct(const std::string& purchaseJson, const std::string& signature) {
    Log::getInstance()->writeLog(Log::Debug, kTag, "Consuming Product");
    if (storePlugin_) storePlugin_->consumePurchase(purchaseJson, signature);
}

// `message` is used only for a failure, `purchaseJson` and `signature` only for a success.
void IAPurchaser::onPayResult(int code, const std::string& message, const std::string& purchaseJson,
                              const std::string& signature) {
    Log::getInstance()->writeLog(Log::Error, kTag, "onPayResult code is %d", code);
    if (code == 0) {
        SignalProductPurchased(purchaseJson, signature);
    } else {
        SignalProductPurchaseError(message);
    }
}

void IAPurchaser::onRequestProductsResult(int code, const std::vector<engine::TextMap>& products) {
    // The code of the store is not passed on: listeners get an empty error text.
    if (code != 0) return SignalProductsListError("");
    std::vector<ProductInfoStruct> list;
    for (const auto& details : products) list.push_back(readProduct(details));
    SignalProductsList(list);
}

// With code 0, an empty list is still a success, so listeners must expect a list without products.
void IAPurchaser::SignalProductsList(const std::vector<ProductInfoStruct>& products) const {
    notifyListeners(&InAppPurchaseListener::OnGetProductsSuccess, products);
}

void IAPurchaser::SignalProductsListError(const std::string& error) const {
    notifyListeners(&InAppPurchaseListener::OnGetProductsError, error);
}

// Both texts go out as the store delivered them. ConsumeProduct takes the same two values, so a
// listener that wants to consume the product needs to keep both.
void IAPurchaser::SignalProductPurchased(const std::string& purchaseJson, const std::string& signature) const {
    notifyListeners(&InAppPurchaseListener::OnPurchaseSuccess, purchaseJson, signature);
}

void IAPurchaser::SignalProductPurchaseError(const std::string& message) const {
    notifyListeners(&InAppPurchaseListener::OnPurchaseError, message);
}

// onPayResult does not call this, so a successful purchase must not be taken for a consumed one.
void IAPurchaser::SignalProductConsumed(const std::string& text) const {
    notifyListeners(&InAppPurchaseListener::OnConsumeSuccess, text);
}

void IAPurchaser::SignalProductConsumeError(const std::string& text) const {
    notifyListeners(&InAppPurchaseListener::OnConsumeError, text);
}

}  // namespace quobi
