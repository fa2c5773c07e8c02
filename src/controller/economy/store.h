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

// What can be bought, and the panels that offer it: the three stores, the paywall and the two of relearning. It starts
// purchases and tells how they ended, but changes no balance: that comes from the server.
class Store : private Role {
public:
    explicit Store(const Basics& basics);

    // With prices or without. None without a login: a purchase would name no buyer.
    bool hasProducts() const;
    const std::vector<ProductIdUrlStruct>& getProductIdURlVector() const { return productIdUrls_; }

    // Open a store, or say so when there is nothing to sell.
    void getIAPListForChips();
    void getIAPListForEnergy();
    void getIAPListForPowerUps();
    // The same, but without a word when there is nothing to sell.
    void showCoinPurchaseLayer(bool offerWall);
    void showEnergyPurchaseLayer(bool offerWall);
    void showPowerUpPurchaseLayer();

    void purchaseProductForSKU(const std::string& sku);
    // From a list that shows it. Without a price it is not sold.
    void purchaseListed(const ProductInfoStruct& product);
    // Whole days from the first to the second, both in seconds since 1970.
    static int findTimeDifferenceInDays(const std::string& first, const std::string& second);

    // The offer wall: for coins, or, with any other number, for energy.
    static constexpr int kFreeCoins = 1;
    static constexpr int kFreeEnergy = 0;
    void getChipsForFreePressed(int which);

    void askForRelearningData(bool showChanges, bool celebrate);  // and shows them

    // Where the player was when something was opened last, such as "home screen".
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
    friend class SessionRelay;  // the session's news
    void OnGetProductListSuccess(const ProductAndOfferInfoStruct& products);
    void OnProductIdUrlListReceived(const ProductIdUrlInfo& pictures) { productIdUrls_ = pictures.products; }
    void OnPurchaseSuccess(const ProductInfoStruct& product);
    void OnPurchaseError(const std::string& error);
    void showPaywallPopUp(const PaywallInfoStruct& offer);
    void showRelearningPopUp(const RelearningGameplayPopupStruct& summary);

    bool mayOpenStore();
    void openStore(PanelKind kind, bool offerWall);
    void makeOffer();  // once something that it names has a price
    void showRelearningLayer(const RelearningStruct& data, bool showChanges, bool celebrate);
    // The paywall and the panels of relearning take the place of all others.
    bool clearStage();

    struct Order {
        std::string sku;
        std::function<bool()> isAwaited = [] { return false; };  // by a player who has not gone on
    };

    std::shared_ptr<const ProductAndOfferInfoStruct> productList_;  // the account's latest, or null
    std::optional<PaywallInfoStruct> offer_;                        // the latest that is not made yet
    Order latestOrder_;
    std::vector<ProductIdUrlStruct> productIdUrls_;
    std::string productStoreSource_;
    std::string coinStoreSource_;
    std::string energyStoreSource_;
    std::string freeEnergyPopupSource_;
    std::string loginPopupSource_;

public:  // Spare: nothing calls these.
    void OnGetProductListError(const std::string& error);
};

}  // namespace roles
