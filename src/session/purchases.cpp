#include "session/purchases.h"

#include <algorithm>
#include <utility>

#include "java/store_plugin.h"
#include "platform/device/device_helper.h"
#include "platform/log.h"
#include "platform/text/json_helper.h"
#include "session/request.h"
#include "session/store_requests.h"

using quobi::IAPurchaser;

namespace {

// Parses a purchase that the store has reported. Most stores return the buyer's JID that PurchaseProduct() has passed
// to them, but a store may return any text instead. Fields that are missing or invalid become "".
PendingReceipt ParsePurchase(std::string purchase_json, std::string signature) {
    const rapidjson::Document purchase = quobi::parseJson(purchase_json);
    return {.buyer = quobi::readTextMember(purchase, "developerPayload"),
            .product_id = quobi::readTextMember(purchase, "productId"),
            .purchase_json = std::move(purchase_json),
            .signature = std::move(signature)};
}

PaymentReceipt MakePaymentReceipt(const PendingReceipt& receipt, const std::string& platform) {
    quobi::DeviceHelper& device = *quobi::DeviceHelper::getInstance();
    return {.purchase_json = receipt.purchase_json,
            .signature = receipt.signature,
            .deviceid = device.getNormalizedDeviceId(),
            .deviceid_secondary = device.getAndroidId(),
            .platform = platform,
            .adv_id = device.getAdvertisingId(),
            .device_oem = device.getDeviceOEM(),
            .carrier = device.getOperator()};
}

bool IsKnownToServer(const PaymentReceiptResult& result) { return result.errorCode == "409"; }

}  // namespace

Purchases::Purchases(const buzz::XmppClientSettings& settings) : settings_(settings) {
    // This handler is never removed, because the store may report a purchase at any time.
    engine::setPayResultSaver([database = database_](int code, const std::string& json, const std::string& signature) {
        const PendingReceipt purchase = ParsePurchase(json, signature);
        const bool is_sold = code == 0;
        if (!is_sold) database->RestorePreviousBuyer();
        // After a failure, the store may add the receipt of a product that the player already owns, or any other JSON.
        if (is_sold ? !json.empty() : !purchase.product_id.empty()) database->SavePurchase(purchase);
    });
    IAPurchaser::GetInstance()->AddInAppListener(this);
}

Purchases::~Purchases() { IAPurchaser::Destruct(); }

void Purchases::OnLoggedIn(const buzz::Jid& player) {
    player_ = player;
    SendPendingReceipts();
    RequestProductList();
}

void Purchases::OnLoggedOut() {
    database_->RetryFailedWrites();
    player_.reset();
    products_.reset();
    product_list_request_ = nullptr;
    price_request_ = nullptr;
    receipt_requests_.clear();
}

void Purchases::RequestProductList() {
    product_list_request_ = RequestUntilAccepted<talk_common::GetProductListTask>(
        [platform = settings_.platform, version = settings_.app_version](auto& task, const buzz::Jid& game_server) {
            task.GetProductList(game_server, platform, version);
        },
        [this](bool ok, ProductAndOfferInfoStruct& products) {
            if (ok) {
                GetProductsDetails(std::move(products));
            } else {
                SignalProductListError(products.errorText);
            }
            return ok;
        });
}

// Emits the server's product list and requests the prices from the store. The store may return an error, return only
// some of the prices, or not reply at all. So the request is repeated with growing delays until all prices are known.
void Purchases::GetProductsDetails(ProductAndOfferInfoStruct products) {
    products_ = std::make_shared<ProductAndOfferInfoStruct>(std::move(products));
    std::vector<std::string> ids;
    for (const ProductInfoStruct& product : products_->products) ids.push_back(product.productId);
    const auto request_prices = main_thread_.bindToOwner([this, ids] {
        if (!price_request_) return;
        IAPurchaser::GetInstance()->RequestForProducts(ids);
        price_request_->OnReply(false);
    });
    price_request_ = engine::create<PersistentRequest>();
    price_request_->Start([request_prices] { engine::performOnMainThread(request_prices); }, nullptr,
                          PersistentRequest::RepeatMode::UntilAccepted);
    SignalProductList(products_);
}

void Purchases::OnGetProductsSuccess(std::vector<ProductInfoStruct> products) {
    if (!products_) return;
    products_->errorText.clear();
    for (const ProductInfoStruct& details : products) {
        for (ProductInfoStruct& product : products_->products) {
            if (product.productId != details.productId) continue;
            product.description = details.description;
            product.price = details.price;
            product.title = details.title;
        }
    }
    const auto has_price = [](const ProductInfoStruct& product) { return !product.price.empty(); };
    if (std::ranges::all_of(products_->products, has_price)) price_request_ = nullptr;
    SignalProductList(products_);
}

void Purchases::OnGetProductsError(std::string error) {
    if (!price_request_) return;
    products_->errorText = std::move(error);
    SignalProductList(products_);
}

void Purchases::PurchaseProduct(const std::string& product_id) {
    const buzz::Jid buyer = player_.value_or(buzz::Jid());
    IAPurchaser& store = *IAPurchaser::GetInstance();
    // The store ignores this order while another purchase is running, which may belong to another account.
    if (!store.IsPurchaseRunning()) database_->SaveOrder(buyer, product_id);
    store.PurchaseProduct(product_id, buyer.Str());
}

void Purchases::OnPurchaseSuccess(std::string purchase_json, std::string signature) {
    EmitPurchaseSuccess(ParsePurchase(std::move(purchase_json), std::move(signature)).product_id);
    SendPendingReceipts();
}

// The store refuses a purchase if an earlier purchase of the same product has not been consumed yet. A purchase is
// consumed when the server accepts its receipt. So this function immediately sends the waiting receipts again.
void Purchases::OnPurchaseError(std::string message) {
    receipt_requests_.clear();
    SendPendingReceipts();
    SignalPurchaseError(message);
}

void Purchases::EmitPurchaseSuccess(const std::string& product_id) {
    const auto products = products_;  // Keeps the list alive if a slot ends the login, which resets `products_`.
    if (!products) return;
    const auto bought = std::ranges::find(products->products, product_id, &ProductInfoStruct::productId);
    if (bought != products->products.end()) SignalPurchaseSuccess(*bought);
}

void Purchases::TakeOverPurchasesOf(const std::string& guest) {
    if (!player_) return;
    database_->SaveNewPurchaseOwner(guest, player_->BareJid().Str());
    SendPendingReceipts();
}

// Returns whether the current player may send the receipt. Any player may send a receipt without a buyer. Otherwise
// only the buyer may send it, or the account that has taken over the purchases of a guest. The server delivers each
// purchase only once, even if both accounts send the receipt.
bool Purchases::CanSendReceipt(const PendingReceipt& receipt) const {
    const buzz::Jid buyer(receipt.buyer);
    return receipt.buyer.empty() || buyer.BareEquals(*player_) ||
           buzz::Jid(database_->FindNewPurchaseOwner(buyer.node(), receipt.product_id)).BareEquals(*player_);
}

Purchases::DeliveryState Purchases::DeliveryStateOf(const std::string& product_id) const {
    const std::vector<PendingReceipt> receipts = database_->PendingReceipts();
    const auto pending = std::ranges::find_if(receipts, [&](const PendingReceipt& receipt) {
        return receipt.product_id == product_id && !receipt.buyer.empty();
    });
    if (!player_ || pending == receipts.end()) return DeliveryState::None;
    return CanSendReceipt(*pending) ? DeliveryState::InProgress : DeliveryState::WaitingForOtherAccount;
}

void Purchases::SendPendingReceipts() {
    if (!player_) return;
    for (const PendingReceipt& receipt : database_->PendingReceipts()) {
        if (!CanSendReceipt(receipt)) continue;
        engine::Ref<PersistentRequest>& request = receipt_requests_[receipt.purchase_json];
        if (!request || request->IsFinished()) request = SendReceipt(receipt);
    }
}

engine::Ref<PersistentRequest> Purchases::SendReceipt(const PendingReceipt& receipt) {
    return RequestUntilAccepted<talk_common::PaymentRecieptTask>(
        [description = MakePaymentReceipt(receipt, settings_.platform)](auto& task) {
            task.SendPaymentReceipt(buzz::JID_EMPTY, description);
        },
        [this, receipt](bool ok, const PaymentReceiptResult& result) {
            return OnReceiptReply(receipt, ok || IsKnownToServer(result), result);
        });
}

// Handles the server's reply to a receipt, and consumes the purchase if the receipt was accepted. Returns whether the
// reply is final, so that the receipt is not sent again.
bool Purchases::OnReceiptReply(const PendingReceipt& receipt, bool accepted, const PaymentReceiptResult& result) {
    const bool is_final = accepted || result.is_final_rejection;
    if (is_final) {
        database_->RemoveReceipt(receipt.purchase_json, accepted);
    } else {
        database_->RetryFailedWrites();
    }
    if (accepted) {
        IAPurchaser::GetInstance()->ConsumeProduct(receipt.purchase_json, receipt.signature);
        SignalReceiptAccepted(receipt.purchase_json);
    } else {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "Jabber", "Payment Receipt Error");
        SignalReceiptRejected(result);
    }
    return is_final;
}
