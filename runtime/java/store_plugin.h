#pragma once

#include <functional>

#include "java/plugin.h"

// The kind of plug-in that sells through the device's store, and whom it reports to. Main thread only, but for the last
// two functions.
namespace engine {

// In both results code 0 is success. What the store has sold and nobody has used up comes as a purchase when it starts,
// and beside the refusal to sell it again.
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
    // One purchase at a time: until its result is there, another one is ignored. A store that owes it for half a minute
    // of play, while no sheet of its own covers the game, will not bring it any more.
    void purchase(const std::string& product_id, const std::string& payload);
    void consume(const std::string& purchase_json, const std::string& signature) const;

    void reportPayResult(int code, const std::string& message, const std::string& purchase_json,
                         const std::string& signature);
};

// Who writes down what the player has paid for. It is called on the thread that brings the purchase, before the
// listener hears of it: behind the store's sheet the main thread rests, and the system may end the program there.
using PurchaseKeeper = std::function<void(const std::string& purchase_json, const std::string& signature)>;
void setPurchaseKeeper(PurchaseKeeper keeper);
void keepPurchase(const std::string& purchase_json, const std::string& signature);

}  // namespace engine
