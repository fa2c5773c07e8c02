#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/threads/main_thread_link.h"
#include "protocol/store/store.h"
#include "sdk/ia_purchaser.h"
#include "session/insistence.h"
#include "session/purchase_book.h"
#include "talk/jid.h"
#include "talk/sigslot.h"
#include "xmpp/xmpp_client_settings.h"

// The products on offer, and the way of each purchase: from the device's store over the game's server back to the
// store. The part of CJabber that guards the player's money. Main thread only.
//
// A purchase is written down by the thread that brings it, since the program may end before this one hears of it. From
// then on its receipt is sent, in each login of the player who has paid or of the one who has taken over from that
// guest, until the server has accepted or refused it. What is accepted is used up in the store, which never tells
// whether it has. But it brings again whatever nobody has used up, and the server accepts that as known.
class Purchases final : public quobi::InAppPurchaseListener {
public:
    explicit Purchases(const buzz::XmppClientSettings& settings);  // which outlive it
    ~Purchases();
    Purchases(const Purchases&) = delete;

    void OnLoggedIn(const buzz::Jid& player);
    void OnLoggedOut();

    void PurchaseProduct(const std::string& product_id);
    // Of what is paid for, until the server has judged its receipt. The store sells it to nobody meanwhile.
    enum class Delivery { None, OnItsWay, WaitsForAnotherAccount };
    Delivery DeliveryOf(const std::string& product_id) const;
    // What the guest of that user name has is this player's as well, but not what the guest buys after it.
    void TakeOverFrom(const std::string& guest);

    // The server's list, first without prices and then with the store's; when that has none, with its error text.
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
    void OnPurchaseError(std::string message) override;
    void OnConsumeSuccess(std::string) override {}
    void OnConsumeError(std::string) override {}

    void AskForProducts();
    void GetProductsDetails(ProductAndOfferInfoStruct products);
    void TellOfPurchase(const std::string& product_id);
    bool MaySend(const OpenReceipt& receipt) const;
    void SendReceipts();
    engine::Ref<Insistence> SendReceipt(const OpenReceipt& receipt);
    bool OnReceiptAnswered(const OpenReceipt& receipt, bool accepted, const PaymentReceiptResult& result);

    const buzz::XmppClientSettings& settings_;
    const std::shared_ptr<PurchaseBook> book_ = std::make_shared<PurchaseBook>();  // the keeper has it too

    // Of this login.
    std::optional<buzz::Jid> player_;
    std::shared_ptr<ProductAndOfferInfoStruct> products_;
    engine::Ref<Insistence> asks_server_;                     // for the products
    engine::Ref<Insistence> asks_store_;                      // for their prices
    std::map<std::string, engine::Ref<Insistence>> sending_;  // the receipts, by their purchases

    const quobi::MainThreadLink main_thread_;
};
