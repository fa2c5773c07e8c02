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

// Parses a purchase that the store has reported. The store returns the buyer's JID that PurchaseProduct() passed to it.
// Fields that are missing or invalid become "".
OpenReceipt ReadPurchase(std::string purchase_json, std::string signature) {
    const rapidjson::Document purchase = quobi::readJson(purchase_json);
    return {.buyer = buzz::Jid(quobi::jsonText(purchase, "developerPayload")).BareJid().Str(),
            .product_id = quobi::jsonText(purchase, "productId"),
            .purchase_json = std::move(purchase_json),
            .signature = std::move(signature)};
}

PaymentReceipt DescribeForServer(const OpenReceipt& receipt, const std::string& platform) {
    quobi::DeviceHelper& device = *quobi::DeviceHelper::getInstance();
    return {.purchase_data = receipt.purchase_json,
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
    // This handler stays until the process ends, because the store may report a purchase at any time.
    engine::setPurchaseKeeper([book = book_](const std::string& purchase_json, const std::string& signature) {
        book->KeepPurchase(ReadPurchase(purchase_json, signature));
    });
    IAPurchaser::GetInstance()->AddInAppListener(this);
}

Purchases::~Purchases() { IAPurchaser::Destruct(); }

void Purchases::OnLoggedIn(const buzz::Jid& player) {
    player_ = player;
    SendReceipts();
    AskForProducts();
}

void Purchases::OnLoggedOut() {
    book_->WriteDown();
    player_.reset();
    products_.reset();
    asks_server_ = nullptr;
    asks_store_ = nullptr;
    sending_.clear();
}

void Purchases::AskForProducts() {
    asks_server_ = Insist<talk_common::GetProductListTask>(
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

// Requests the prices from the store. The store may return an error or not reply at all. So the request is repeated
// with growing delays until the prices have arrived.
void Purchases::GetProductsDetails(ProductAndOfferInfoStruct products) {
    products_ = std::make_shared<ProductAndOfferInfoStruct>(std::move(products));
    std::vector<std::string> ids;
    for (const ProductInfoStruct& product : products_->products) ids.push_back(product.productId);
    const auto ask = main_thread_.guard([this, ids] {
        if (!asks_store_) return;
        IAPurchaser::GetInstance()->RequestForProducts(ids);
        asks_store_->OnReply(false);
    });
    asks_store_ = engine::create<Insistence>();
    asks_store_->Begin([ask] { engine::performOnMainThread(ask); }, nullptr, Insistence::Repeats::Always);
    SignalProductList(products_);
}

void Purchases::OnGetProductsSuccess(std::vector<ProductInfoStruct> products) {
    if (!std::exchange(asks_store_, nullptr)) return;
    products_->errorText.clear();
    for (const ProductInfoStruct& details : products) {
        for (ProductInfoStruct& product : products_->products) {
            if (product.productId != details.productId) continue;
            product.description = details.description;
            product.price = details.price;
            product.title = details.title;
        }
    }
    SignalProductList(products_);
}

void Purchases::OnGetProductsError(std::string error) {
    if (!asks_store_) return;
    products_->errorText = std::move(error);
    SignalProductList(products_);
}

void Purchases::PurchaseProduct(const std::string& product_id) {
    if (player_) book_->KeepOrder(player_->node(), product_id);
    IAPurchaser::GetInstance()->PurchaseProduct(product_id, player_ ? player_->Str() : "");
}

void Purchases::OnPurchaseSuccess(std::string purchase_json, std::string signature) {
    TellOfPurchase(ReadPurchase(std::move(purchase_json), std::move(signature)).product_id);
    SendReceipts();
}

// The store refuses a purchase if an earlier purchase of the same product has not been consumed yet. A purchase is
// consumed when the server accepts its receipt. So this function immediately sends all waiting receipts again.
void Purchases::OnPurchaseError(std::string message) {
    sending_.clear();
    SendReceipts();
    SignalPurchaseError(message);
}

void Purchases::TellOfPurchase(const std::string& product_id) {
    const auto products = products_;  // Keeps the list alive if a slot ends the login, which resets `products_`.
    if (!products) return;
    const auto bought = std::ranges::find(products->products, product_id, &ProductInfoStruct::productId);
    if (bought != products->products.end()) SignalPurchaseSuccess(*bought);
}

void Purchases::TakeOverFrom(const std::string& guest) {
    if (!player_) return;
    book_->KeepHeir(guest, player_->BareJid().Str());
    SendReceipts();
}

// Returns whether the current player may send the receipt. Any player may send a receipt without a buyer. Otherwise
// only the buyer may send it, or the account that has taken over the purchases of a guest. The server delivers each
// purchase only once, even if both accounts send the receipt.
bool Purchases::MaySend(const OpenReceipt& receipt) const {
    const buzz::Jid payer(receipt.buyer);
    return receipt.buyer.empty() || payer.BareEquals(*player_) ||
           buzz::Jid(book_->HeirOf(payer.node(), receipt.product_id)).BareEquals(*player_);
}

Purchases::Delivery Purchases::DeliveryOf(const std::string& product_id) const {
    const std::vector<OpenReceipt> receipts = book_->OpenReceipts();
    const auto owed = std::ranges::find_if(receipts, [&](const OpenReceipt& receipt) {
        return receipt.product_id == product_id && !receipt.buyer.empty();
    });
    if (!player_ || owed == receipts.end()) return Delivery::None;
    return MaySend(*owed) ? Delivery::OnItsWay : Delivery::WaitsForAnotherAccount;
}

void Purchases::SendReceipts() {
    if (!player_) return;
    for (const OpenReceipt& receipt : book_->OpenReceipts()) {
        if (!MaySend(receipt)) continue;
        engine::Ref<Insistence>& sending = sending_[receipt.purchase_json];
        if (!sending || sending->IsOver()) sending = SendReceipt(receipt);
    }
}

engine::Ref<Insistence> Purchases::SendReceipt(const OpenReceipt& receipt) {
    return Insist<talk_common::PaymentRecieptTask>(
        [description = DescribeForServer(receipt, settings_.platform)](auto& task) {
            task.SendPaymentReceipt(buzz::JID_EMPTY, description);
        },
        [this, receipt](bool ok, const PaymentReceiptResult& result) {
            return OnReceiptAnswered(receipt, ok || IsKnownToServer(result), result);
        });
}

// Returns whether the server has accepted or finally rejected the receipt, so that it must not be sent again.
bool Purchases::OnReceiptAnswered(const OpenReceipt& receipt, bool accepted, const PaymentReceiptResult& result) {
    const bool is_judged = accepted || result.is_final;
    if (is_judged) {
        book_->RemoveReceipt(receipt.purchase_json, accepted);
    } else {
        book_->WriteDown();
    }
    if (accepted) {
        IAPurchaser::GetInstance()->ConsumeProduct(receipt.purchase_json, receipt.signature);
        SignalReceiptAccepted(receipt.purchase_json);
    } else {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "Jabber", "Payment Receipt Error");
        SignalReceiptRejected(result);
    }
    return is_judged;
}
