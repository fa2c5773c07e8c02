#pragma once

#include <functional>

#include "java/plugin.h"

// The plug-in that sells products through the device's store, and its listener. Main thread only, except for
// setPurchaseSaver and savePurchase.
namespace engine {

// Receives the results of the store. Code 0 means success. A purchase that has not been consumed is reported again when
// the store starts, and when the store refuses to sell the same product again.
class StoreListener {
public:
    virtual void onPayResult(int code, const std::string& message, const std::string& purchase_json,
                             const std::string& signature) = 0;
    virtual void onRequestProductsResult(int code, const std::vector<TextMap>& products) = 0;

protected:
    ~StoreListener() = default;
};

class StorePlugin : public PluginWithListener<StoreListener> {
public:
    static constexpr char kTag[] = "StorePlugin";
    using PluginWithListener::PluginWithListener;

    void requestProducts(const TextList& product_ids) const { call("getProductsInfo", product_ids); }
    // Starts a purchase. Another call is ignored until the result has arrived, or until the game has run for 30 seconds
    // without one. The game does not run while the store's own window covers it.
    void purchase(const std::string& product_id, const std::string& payload);
    void consume(const std::string& purchase_json, const std::string& signature) const;

    void reportPayResult(int code, const std::string& message, const std::string& purchase_json,
                         const std::string& signature);
};

// A function that saves a purchase of the player. It is called on the thread that reports the purchase, before the
// listener is notified on the main thread. The main thread is paused while the store's window is open, and the system
// may end the program during that time.
using PurchaseKeeper = std::function<void(const std::string& purchase_json, const std::string& signature)>;
void setPurchaseKeeper(PurchaseKeeper keeper);
void keepPurchase(const std::string& purchase_json, const std::string& signature);

}  // namespace engine
