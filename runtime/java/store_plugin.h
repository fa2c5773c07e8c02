#pragma once

#include <functional>

#include "java/plugin.h"

// The plug-in that sells products through the device's store, and its listener. Main thread only, except for
// setPayResultSaver and savePayResult.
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
    // Starts a purchase. Further calls are ignored until the result arrives, but for at most 30 seconds. The time
    // during which the store's own window covers the game does not count.
    void purchase(const std::string& product_id, const std::string& payload);
    bool isPurchaseRunning() const;  // Returns whether purchase() would ignore a call now.
    void consumePurchase(const std::string& purchase_json, const std::string& signature) const;

    void reportPayResult(int code, const std::string& message, const std::string& purchase_json,
                         const std::string& signature);
};

// Saves the result of a payment immediately, on the Java thread that reports it. The listener would be too late: it is
// called on the main thread, which is paused while the store's window is open. During that time, the system may end the
// program.
using PayResultSaver = std::function<void(int code, const std::string& purchase_json, const std::string& signature)>;
void setPayResultSaver(PayResultSaver saver);
void savePayResult(int code, const std::string& purchase_json, const std::string& signature);

}  // namespace engine
