#pragma once

#include "java/plugin.h"

// The kind of plug-in that sells through the device's store, and whom it reports to. Main thread only.
namespace engine {

// In both results code 0 is success.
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
    // One purchase at a time in the whole process: until its result is there, another one is ignored.
    void purchase(const std::string& product_id, const std::string& payload);
    void consume(const std::string& purchase_json, const std::string& signature) const;

    void reportPayResult(int code, const std::string& message, const std::string& purchase_json,
                         const std::string& signature) const;
};

}  // namespace engine
