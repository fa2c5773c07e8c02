#include "session/purchases.h"

#include <algorithm>
#include <utility>

#include "platform/device/device_helper.h"
#include "platform/log.h"
#include "platform/text/json_helper.h"
#include "session/request.h"
#include "session/store_requests.h"

using quobi::IAPurchaser;

namespace {

// The store hands back what PurchaseProduct gave it. What cannot be read gives "".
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

// Only an error that lays the fault on the receipt itself. All others, and those that say nothing, leave open whether
// anybody has looked at it.
bool IsRefusedForGood(const PaymentReceiptResult& result) {
    const std::string& code = result.errorCode;
    const bool server_trouble = code.size() == 3 && code.front() == '5';
    const bool unheard = result.errorType == "wait" || code == "404" || code == "408" || code == "429";
    return !code.empty() && !server_trouble && !unheard;
}

}  // namespace

Purchases::Purchases(const buzz::XmppClientSettings& settings, RunOnXmppThread run)
    : settings_(settings), run_(std::move(run)) {
    IAPurchaser::GetInstance()->AddInAppListener(this);
}

Purchases::~Purchases() { IAPurchaser::Destruct(); }

void Purchases::OnLoggedIn(const buzz::Jid& player) {
    player_ = player;
    store_.initDataStore();
    for (const OpenReceipt& receipt : store_.OpenReceipts()) SendReceipt(receipt);
    AskForProducts();
}

void Purchases::OnLoggedOut() {
    player_.reset();
    products_.reset();
    product_request_ = nullptr;
}

void Purchases::AskForProducts() {
    product_request_ = Insist<talk_common::GetProductListTask>(
        [platform = settings_.platform, version = settings_.app_version](auto& task, const buzz::Jid& game_server) {
            task.GetProductList(game_server, platform, version);
        },
        [this](bool ok, ProductAndOfferInfoStruct& products) {
            ok ? GetProductsDetails(std::move(products)) : SignalProductListError(products.errorText);
            return ok;
        });
}

void Purchases::GetProductsDetails(ProductAndOfferInfoStruct products) {
    products_ = std::make_shared<ProductAndOfferInfoStruct>(std::move(products));
    std::vector<std::string> ids;
    for (const ProductInfoStruct& product : products_->products) ids.push_back(product.productId);
    IAPurchaser::GetInstance()->RequestForProducts(ids);
}

void Purchases::OnGetProductsSuccess(std::vector<ProductInfoStruct> products) {
    if (!products_) return;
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
    if (!products_) return;
    products_->errorText = std::move(error);
    SignalProductList(products_);
}

void Purchases::PurchaseProduct(const std::string& product_id) {
    IAPurchaser::GetInstance()->PurchaseProduct(product_id, player_ ? player_->Str() : "");
}

void Purchases::OnPurchaseSuccess(std::string purchase_json, std::string signature) {
    const OpenReceipt receipt = ReadPurchase(std::move(purchase_json), std::move(signature));
    store_.initDataStore();
    store_.KeepReceipt(receipt);  // before anything can go wrong
    TellOfPurchase(receipt.product_id);
    store_.insertPurchaseDataInDataStore(receipt.product_id, receipt.purchase_json);
    if (player_) SendReceipt(receipt);
}

void Purchases::TellOfPurchase(const std::string& product_id) {
    const auto products = products_;  // a slot may end the login
    if (!products) return;
    const auto bought = std::ranges::find(products->products, product_id, &ProductInfoStruct::productId);
    if (bought != products->products.end()) SignalPurchaseSuccess(*bought);
}

// A receipt of another account waits for that one to log in.
void Purchases::SendReceipt(const OpenReceipt& receipt) {
    if (!receipt.buyer.empty() && !buzz::Jid(receipt.buyer).BareEquals(*player_)) return;
    const auto on_answer = [this, purchase_json = receipt.purchase_json](bool accepted,
                                                                         std::unique_ptr<PaymentReceiptResult> result) {
        if (accepted || IsKnownToServer(*result) || IsRefusedForGood(*result)) store_.RemoveReceipt(purchase_json);
        OnReceiptAnswered(accepted, *result);
    };
    run_([description = DescribeForServer(receipt, settings_.platform), on_answer = main_thread_.guard(on_answer)] {
        auto* request = new talk_common::PaymentRecieptTask;
        request->callback = on_answer;
        request->SendPaymentReceipt(buzz::JID_EMPTY, description);
        request->Start();
    });
}

void Purchases::OnReceiptAnswered(bool accepted, const PaymentReceiptResult& result) {
    if (accepted || IsKnownToServer(result)) {
        IAPurchaser::GetInstance()->ConsumeProduct(result.purchaseData, result.signature);
        SignalReceiptAccepted(result.purchaseData);
    } else {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "Jabber", "Payment Receipt Error");
        SignalReceiptRejected(result);
    }
}
