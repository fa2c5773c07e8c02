#pragma once

#include <memory>
#include <string>
#include <vector>

#include "protocol/store.h"
#include "sdk/ia_purchaser.h"
#include "talk/sigslot.h"

class CJabber;

// The products on offer, and the way of each purchase: from the store over the game's server back to the store. The
// part of CJabber that guards the player's money. Main thread only.
class Purchases final : public quobi::InAppPurchaseListener {
public:
    explicit Purchases(CJabber& session) : session_(session) {}  // which owns it
    ~Purchases() { OnLoggedOut(); }
    Purchases(const Purchases&) = delete;

    void OnLoggedIn();
    void OnLoggedOut();

    void PurchaseProduct(const std::string& product_id);

    sigslot::signal<std::shared_ptr<const ProductAndOfferInfoStruct>> SignalProductList;
    sigslot::signal<const std::string& /*error*/> SignalProductListError;
    sigslot::signal<const ProductInfoStruct&> SignalPurchaseSuccess;
    sigslot::signal<const std::string& /*error*/> SignalPurchaseError;
    sigslot::signal<const std::string& /*purchase data*/> SignalReceiptAccepted;
    sigslot::signal<const PaymentReceiptResult&> SignalReceiptRejected;

private:
    void OnGetProductsSuccess(std::vector<ProductInfoStruct> products) override;
    void OnGetProductsError(std::string error) override;
    void OnPurchaseSuccess(std::string purchase_json, std::string signature) override;
    void OnPurchaseError(std::string message) override;
    void OnConsumeSuccess(std::string) override {}
    void OnConsumeError(std::string) override {}

    CJabber& session_;
};
