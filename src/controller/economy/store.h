#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/store/store.h"

enum class PanelKind;
struct RelearningGameplayPopupStruct;
struct RelearningStruct;

namespace roles {

// Stores the list of products. Opens the three stores, the paywall and the two relearning panels. Starts purchases and
// shows their errors. Only the server changes the balances.
class Store : private Role {
public:
    explicit Store(const CommonRoles& commonRoles);

    // Also returns true if no product has a price yet. Returns false without a login, because a purchase needs a buyer.
    bool hasProducts() const;
    const std::vector<ProductIdUrlStruct>& getProductIdURlVector() const { return productPictureUrls_; }

    // These open a store, or show an error if there are no products.
    void getIAPListForChips();
    void getIAPListForEnergy();
    void getIAPListForPowerUps();
    // These open a store. They do nothing without a product list. The coin store also requires hasProducts().
    void showCoinPurchaseLayer(bool hasOfferWall);
    void showEnergyPurchaseLayer(bool hasOfferWall);
    void showPowerUpPurchaseLayer();

    void purchaseProductForSKU(const std::string& sku);
    // Buys the product, or shows an error if it has no price.
    void purchaseProduct(const ProductInfoStruct& product);
    // Returns the whole days between two times, which are given in seconds since 1970.
    static int findTimeDifferenceInDays(const std::string& first, const std::string& second);

    // The values of `kind` for getChipsForFreePressed(), which opens the offer wall.
    static constexpr int kOfferWallForCoins = 1;
    static constexpr int kOfferWallForEnergy = 0;
    void getChipsForFreePressed(int kind);

    // Opens the panel when the reply arrives, unless the player has gone elsewhere.
    void askForRelearningData(bool showChanges, bool celebrate);

    // Save from where the player has opened a store or popup, for example "home screen".
    void setProductStoreSource(const std::string& source) { productStoreOpenedFrom_ = source; }
    void setCoinStoreSource(const std::string& source) { coinStoreOpenedFrom_ = source; }
    void setEnergyStoreSource(const std::string& source) { energyStoreOpenedFrom_ = source; }
    void setFreeEnergyPopupSource(const std::string& source) { freeEnergyPopupOpenedFrom_ = source; }
    void setLoginPopupSource(const std::string& source) { loginPopupOpenedFrom_ = source; }

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnGetProductListSuccess(const ProductAndOfferInfoStruct& products);
    void OnProductIdUrlListReceived(const ProductIdUrlInfo& pictures) { productPictureUrls_ = pictures.products; }
    void OnPurchaseSuccess(const ProductInfoStruct& product);
    void OnPurchaseError(const std::string& error);
    void showPaywallPopUp(const PaywallInfoStruct& offer);
    void showRelearningPopUp(const RelearningGameplayPopupStruct& summary);

    const ProductInfoStruct* findPricedProduct(const std::string& sku) const;  // null if its price is unknown
    bool checkProductsOrShowError();
    void openStore(PanelKind kind, bool hasOfferWall);
    void openPendingOfferIfPriced();  // does nothing until one of the offered products has a price
    void showRelearningLayer(const RelearningStruct& data, bool showChanges, bool celebrate);
    // Closes all panels before a relearning panel opens. Returns false if no scene is running.
    bool closeAllPanelsIfSceneRuns();

    struct StartedPurchase {
        std::string sku;
        // Returns whether the screen is the same as when the purchase began.
        std::function<bool()> isScreenUnchanged = [] { return false; };
    };

    std::shared_ptr<const ProductAndOfferInfoStruct> productList_;  // products of the current account, or null
    std::optional<PaywallInfoStruct> pendingOffer_;  // latest offer, until one of its products has a price
    StartedPurchase latestPurchase_;
    std::vector<ProductIdUrlStruct> productPictureUrls_;
    std::string productStoreOpenedFrom_;
    std::string coinStoreOpenedFrom_;
    std::string energyStoreOpenedFrom_;
    std::string freeEnergyPopupOpenedFrom_;
    std::string loginPopupOpenedFrom_;

public:  // The rest of this class is unused so far, but kept for later features.
    void OnGetProductListError(const std::string& error);
    // Return from where the player has last opened a store or popup. Only tests call these functions.
    const std::string& getProductStoreSource() const { return productStoreOpenedFrom_; }
    const std::string& getCoinStoreSource() const { return coinStoreOpenedFrom_; }
    const std::string& getEnergyStoreSource() const { return energyStoreOpenedFrom_; }
    const std::string& getFreeEnergyPopupSource() const { return freeEnergyPopupOpenedFrom_; }
    const std::string& getLoginPopupSource() const { return loginPopupOpenedFrom_; }
};

}  // namespace roles
