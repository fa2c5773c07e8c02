#pragma once

#include "java/store_plugin.h"
#include "protocol/store/store.h"
#include "sdk/bridge.h"

namespace quobi {

// Receives the results of the app store on the main thread.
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

// Sends the game's requests to the device's app store. Requests are ignored until the plug-in has been loaded.
class IAPurchaser final : public engine::StoreListener,
                          private SdkSingleton<IAPurchaser>,
                          private ListenerList<InAppPurchaseListener> {
public:
    static IAPurchaser* GetInstance() { return getInstance(); }
    static void Destruct() { destruct(); }

    // Loads the plug-in. The key is needed to verify purchases. Without a key, the plug-in is not loaded and nothing
    // can be bought. Has no effect if the plug-in is already loaded.
    void Load(const std::string& key);
    void loadHelper(const engine::TextMap& developerInfo);

    void RequestForProducts(const std::vector<std::string>& productIds);
    // Starts a purchase. Does nothing while another purchase is running, see engine::StorePlugin::purchase().
    void PurchaseProduct(const std::string& productId, const std::string& payload);
    bool IsPurchaseRunning() const { return storePlugin_ && storePlugin_->isPurchaseRunning(); }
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
    PluginHandle<engine::StorePlugin> storePlugin_{"IAPGooglePlay"};

public:  // The rest of this class is unused so far, but kept for later features.
    void SignalProductConsumed(const std::string& text) const;
    void SignalProductConsumeError(const std::string& text) const;
    void RemoveInAppListener(InAppPurchaseListener* listener) { removeListener(listener); }
};

}  // namespace quobi
