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

// Stores the list of products, and opens the panels that offer them: the three stores, the paywall and the two
// relearning panels. Starts purchases and shows their results. Only the server changes the balances.
class Store : private Role {
public:
    explicit Store(const Basics& basics);

    // Also returns true if no product has a price yet. Returns false without a login, because a purchase needs a buyer.
    bool hasProducts() const;
    const std::vector<ProductIdUrlStruct>& getProductIdURlVector() const { return productIdUrls_; }

    // These open a store, or show an error if there are no products.
    void getIAPListForChips();
    void getIAPListForEnergy();
    void getIAPListForPowerUps();
    // These open a store, or do nothing if there are no products.
    void showCoinPurchaseLayer(bool offerWall);
    void showEnergyPurchaseLayer(bool offerWall);
    void showPowerUpPurchaseLayer();

    void purchaseProductForSKU(const std::string& sku);
    // Buys the product, or shows an error if it has no price.
    void purchaseListed(const ProductInfoStruct& product);
    // Returns the whole days between two times, which are given in seconds since 1970.
    static int findTimeDifferenceInDays(const std::string& first, const std::string& second);

    // The values of `kind` for getChipsForFreePressed(), which opens the offer wall.
    static constexpr int kFreeCoins = 1;
    static constexpr int kFreeEnergy = 0;
    void getChipsForFreePressed(int which);

    void askForRelearningData(bool showChanges, bool celebrate);  // opens the panel when the reply arrives

    // Set and return the name of the screen or dialog from which the player has last opened a store or popup, for
    // example "home screen".
    void setProductStoreSource(const std::string& source) { productStoreSource_ = source; }
    void setCoinStoreSource(const std::string& source) { coinStoreSource_ = source; }
    void setEnergyStoreSource(const std::string& source) { energyStoreSource_ = source; }
    void setFreeEnergyPopupSource(const std::string& source) { freeEnergyPopupSource_ = source; }
    void setLoginPopupSource(const std::string& source) { loginPopupSource_ = source; }
    const std::string& getProductStoreSource() const { return productStoreSource_; }
    const std::string& getCoinStoreSource() const { return coinStoreSource_; }
    const std::string& getEnergyStoreSource() const { return energyStoreSource_; }
    const std::string& getFreeEnergyPopupSource() const { return freeEnergyPopupSource_; }
    const std::string& getLoginPopupSource() const { return loginPopupSource_; }

private:
    friend class SessionRelay;  // calls the private handlers of the session's events
    void OnGetProductListSuccess(const ProductAndOfferInfoStruct& products);
    void OnProductIdUrlListReceived(const ProductIdUrlInfo& pictures) { productIdUrls_ = pictures.products; }
    void OnPurchaseSuccess(const ProductInfoStruct& product);
    void OnPurchaseError(const std::string& error);
    void showPaywallPopUp(const PaywallInfoStruct& offer);
    void showRelearningPopUp(const RelearningGameplayPopupStruct& summary);

    bool mayOpenStore();
    void openStore(PanelKind kind, bool offerWall);
    void makeOffer();  // does nothing until one of the offered products has a price
    void showRelearningLayer(const RelearningStruct& data, bool showChanges, bool celebrate);
    // Closes all panels before a relearning panel opens. Returns false if no scene is running.
    bool clearStage();

    struct Order {
        std::string sku;
        // Returns whether the screen is the same as when the purchase began.
        std::function<bool()> isAwaited = [] { return false; };
    };

    std::shared_ptr<const ProductAndOfferInfoStruct> productList_;  // latest list of the account, or null
    std::optional<PaywallInfoStruct> offer_;                        // latest offer that has not been opened yet
    Order latestOrder_;
    std::vector<ProductIdUrlStruct> productIdUrls_;
    std::string productStoreSource_;
    std::string coinStoreSource_;
    std::string energyStoreSource_;
    std::string freeEnergyPopupSource_;
    std::string loginPopupSource_;

public:  // The rest of this class is unused so far, but kept for later features.
    void OnGetProductListError(const std::string& error);
};

}  // namespace roles
