#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/threads/main_thread_dispatcher.h"
#include "protocol/store/store.h"
#include "sdk/ia_purchaser.h"
#include "session/persistent_request.h"
#include "session/purchase_database.h"
#include "talk/jid.h"
#include "talk/sigslot.h"
#include "xmpp/xmpp_client_settings.h"

// Manages the products on offer and all in-app purchases. A purchase goes from the device's store to the login server,
// and then back to the store to be consumed. Part of CJabber. Main thread only.
//
// The thread that receives a purchase from the store saves it immediately, because the program may end before the main
// thread handles it. The receipt is then sent in each login of an account that may send it, until the server accepts or
// finally rejects it. CanSendReceipt() determines these accounts.
//
// After the server has accepted a receipt, the purchase is consumed in the store. If this fails, the store reports the
// purchase again later. The game then sends the receipt again, the server accepts it again, and the purchase is
// consumed.
class Purchases final : public quobi::InAppPurchaseListener {
public:
    explicit Purchases(const buzz::XmppClientSettings& settings);  // The settings must outlive this object.
    ~Purchases();
    Purchases(const Purchases&) = delete;

    void OnLoggedIn(const buzz::Jid& player);
    void OnLoggedOut();

    void PurchaseProduct(const std::string& product_id);
    // Tells whether a product has been paid for, but not delivered yet. Returns None if no player is logged in, or if
    // the buyer is unknown.
    enum class DeliveryState { None, InProgress, WaitingForOtherAccount };
    DeliveryState DeliveryStateOf(const std::string& product_id) const;
    // Lets the current player also send the receipts of a guest's earlier purchases. Products that the guest orders
    // later are not included. `guest` is a user name.
    void TakeOverPurchasesOf(const std::string& guest);

    // Emitted with the server's product list, which has no prices at first. Emitted again when the store has sent the
    // prices or an error.
    sigslot::signal<std::shared_ptr<const ProductAndOfferInfoStruct>> SignalProductList;
    sigslot::signal<const std::string& /*error*/> SignalProductListError;
    sigslot::signal<const ProductInfoStruct&> SignalPurchaseSuccess;  // emitted only for products on the list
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

    void RequestProductList();
    void GetProductsDetails(ProductAndOfferInfoStruct products);
    void EmitPurchaseSuccess(const std::string& product_id);
    bool CanSendReceipt(const PendingReceipt& receipt) const;
    void SendPendingReceipts();
    engine::Ref<PersistentRequest> SendReceipt(const PendingReceipt& receipt);
    bool OnReceiptReply(const PendingReceipt& receipt, bool accepted, const PaymentReceiptResult& result);

    const buzz::XmppClientSettings& settings_;
    // Shared with the handler that saves new purchases.
    const std::shared_ptr<PurchaseDatabase> database_ = std::make_shared<PurchaseDatabase>();

    // The following members belong to the current login.
    std::optional<buzz::Jid> player_;
    std::shared_ptr<ProductAndOfferInfoStruct> products_;
    engine::Ref<PersistentRequest> product_list_request_;
    engine::Ref<PersistentRequest> price_request_;
    std::map<std::string, engine::Ref<PersistentRequest>> receipt_requests_;  // by the JSON text of the purchase

    const quobi::MainThreadDispatcher main_thread_;
};
