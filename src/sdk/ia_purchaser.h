#pragma once

#include "java/store_plugin.h"
#include "protocol/store/store.h"
#include "sdk/bridge.h"

namespace quobi {

// Called on the main thread, in a later frame than the request.
class InAppPurchaseListener {
public:
    virtual void OnGetProductsSuccess(std::vector<ProductInfoStruct> products) = 0;
    virtual void OnGetProductsError(std::string error) = 0;
    virtual void OnPurchaseSuccess(std::string purchaseJson, std::string signature) = 0;
    virtual void OnPurchaseError(std::string message) = 0;
    virtual void OnConsumeSuccess(std::string text) = 0;
    virtual void OnConsumeError(std::string text) = 0;

protected:
    ~InAppPurchaseListener() = default;
};

// The game's only way to the device's store. Before the plug-in is loaded, requests do nothing.
class IAPurchaser final : public engine::StoreListener,
                          private SingleBridge<IAPurchaser>,
                          private ListenerList<InAppPurchaseListener> {
public:
    static IAPurchaser* GetInstance() { return getInstance(); }
    static void Destruct() { destruct(); }

    // The key verifies purchases; without one nothing is sold. Only the first call that finds the plug-in counts.
    void Load(const std::string& key);
    void loadHelper(const engine::TextMap& developerInfo);

    void RequestForProducts(const std::vector<std::string>& productIds);
    // One at a time: while the store is busy with a purchase, another one is ignored.
    void PurchaseProduct(const std::string& productId, const std::string& payload);
    void ConsumeProduct(const std::string& purchaseJson, const std::string& signature);

    void AddInAppListener(InAppPurchaseListener* listener) { addListener(listener); }

    void onPayResult(int code, const std::string& message, const std::string& purchaseJson,
                     const std::string& signature) override;
    void onRequestProductsResult(int code, const std::vector<engine::TextMap>& products) override;

    void SignalProductsList(const std::vector<ProductInfoStruct>& products) const;
    void SignalProductsListError(const std::string& error) const;
    void SignalProductPurchased(const std::string& purchaseJson, const std::string& signature) const;
    void SignalProductPurchaseError(const std::string& message) const;

private:
    BridgePlugin<engine::StorePlugin> store_{"IAPGooglePlay"};

public:  // Spare: nothing calls these.
    void SignalProductConsumed(const std::string& text) const;
    void SignalProductConsumeError(const std::string& text) const;
    void RemoveInAppListener(InAppPurchaseListener* listener) { removeListener(listener); }
};

}  // namespace quobi
