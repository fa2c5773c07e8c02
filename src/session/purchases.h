#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/threads/main_thread_link.h"
#include "protocol/store/store.h"
#include "sdk/ia_purchaser.h"
#include "session/insistence.h"
#include "session/purchase_store.h"
#include "talk/jid.h"
#include "talk/sigslot.h"
#include "xmpp/xmpp_client_settings.h"

// The products on offer, and the way of each purchase: from the store over the game's server back to the store. The
// part of CJabber that guards the player's money. Main thread only.
//
// It hears the store at all times, since a purchase may end while the connection is lost, and the program may end
// before the next login. Its receipt is kept on disk until the server has accepted or refused it.
class Purchases final : public quobi::InAppPurchaseListener {
public:
    using RunOnXmppThread = std::function<void(std::function<void()> job)>;

    Purchases(const buzz::XmppClientSettings& settings, RunOnXmppThread run);  // the settings outlive it
    ~Purchases();
    Purchases(const Purchases&) = delete;

    void OnLoggedIn(const buzz::Jid& player);
    void OnLoggedOut();

    void PurchaseProduct(const std::string& product_id);

    // The server's list, with the store's prices; when the store has none, with its error text.
    sigslot::signal<std::shared_ptr<const ProductAndOfferInfoStruct>> SignalProductList;
    sigslot::signal<const std::string& /*error*/> SignalProductListError;
    sigslot::signal<const ProductInfoStruct&> SignalPurchaseSuccess;  // only for what is on the list
    sigslot::signal<const std::string& /*error*/> SignalPurchaseError;
    sigslot::signal<const std::string& /*purchase data*/> SignalReceiptAccepted;
    sigslot::signal<const PaymentReceiptResult&> SignalReceiptRejected;

private:
    void OnGetProductsSuccess(std::vector<ProductInfoStruct> products) override;
    void OnGetProductsError(std::string error) override;
    void OnPurchaseSuccess(std::string purchase_json, std::string signature) override;
    void OnPurchaseError(std::string message) override { SignalPurchaseError(message); }
    void OnConsumeSuccess(std::string) override {}
    void OnConsumeError(std::string) override {}

    void AskForProducts();
    void GetProductsDetails(ProductAndOfferInfoStruct products);
    void TellOfPurchase(const std::string& product_id);
    void SendReceipt(const OpenReceipt& receipt);
    void OnReceiptAnswered(bool accepted, const PaymentReceiptResult& result);

    const buzz::XmppClientSettings& settings_;
    const RunOnXmppThread run_;
    std::optional<buzz::Jid> player_;                      // who is logged in
    std::shared_ptr<ProductAndOfferInfoStruct> products_;  // of this login
    engine::Ref<Insistence> product_request_;
    PurchaseStore store_;
    const quobi::MainThreadLink main_thread_;
};
