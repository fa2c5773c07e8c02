#pragma once

#include <functional>

#include "java/plugin.h"

// The kind of plug-in that sells through the device's store, and whom it reports to. Main thread only, but for the last
// two functions.
namespace engine {

// In both results code 0 is success. A purchase that has not been used up is reported again when the store starts, and
// when it refuses to sell the same product once more.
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
    // One purchase at a time: until its result is there, another one is ignored. After half a minute of play without a
    // result the next one may begin. The time in which the store's own sheet covers the game does not count.
    void purchase(const std::string& product_id, const std::string& payload);
    void consume(const std::string& purchase_json, const std::string& signature) const;

    void reportPayResult(int code, const std::string& message, const std::string& purchase_json,
                         const std::string& signature);
};

// Writes down what the player has paid for. It is called on the thread that brings the purchase, before the listener
// hears of it: behind the store's sheet the main thread rests, and the system may end the program there.
using PurchaseKeeper = std::function<void(const std::string& purchase_json, const std::string& signature)>;
void setPurchaseKeeper(PurchaseKeeper keeper);
void keepPurchase(const std::string& purchase_json, const std::string& signature);

}  // namespace engine
