#include "controller/economy/store.h"

#include <algorithm>
#include <ctime>
#include <limits>
#include <utility>

#include "controller/economy/offer_wall_placements.h"
#include "controller/role_body.h"
#include "engine/spare/named_events.h"
#include "platform/text/read_number.h"
#include "protocol/social/player_requests.h"
#include "sdk/analytics_handler.h"
#include "sdk/tapjoy_handler.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr char kNothingToSell[] = "No Products Found";
constexpr int kSecondsPerDay = 86400;
constexpr int kDaysOfAMonth = 31;

bool hasPrice(const ProductInfoStruct& product) { return !product.price.empty(); }

const char* whyNotSold(const std::string& sku) {
    using Delivery = Purchases::Delivery;
    switch (CJabber::getInstance()->purchases().DeliveryOf(sku)) {
        case Delivery::OnItsWay:
            return "This is paid for and on its way";
        case Delivery::WaitsForAnotherAccount:
            return "Another account has bought this and gets it at its next login";
        case Delivery::None:
            break;
    }
    return "Purchase Cancelled";
}

bool isCalendarTime(std::time_t time) {
    std::tm parts;
    return gmtime_r(&time, &parts) != nullptr;
}

}  // namespace

Store::Store(const Basics& basics) : Role(basics) {
    me_.SignalAccountChanged.connect([this] {
        productList_.reset();
        offer_.reset();
    });
}

// The server sends the products without prices, and the device's store adds the prices later. So a list without prices
// does not replace a list with prices.
void Store::OnGetProductListSuccess(const ProductAndOfferInfoStruct& products) {
    const bool hadPrices = productList_ && std::ranges::any_of(productList_->products, hasPrice);
    const bool hasPrices = std::ranges::any_of(products.products, hasPrice);
    if (hadPrices && !hasPrices && !products.products.empty()) return;
    productList_ = std::make_shared<const ProductAndOfferInfoStruct>(products);
    makeOffer();
    // Updates the open stores only when the first prices arrive. A later update would reset their scroll position.
    if (hadPrices || !hasPrices) return;
    for (const PanelKind kind : {PanelKind::CoinStore, PanelKind::EnergyStore, PanelKind::PowerUpStore}) {
        if (auto* store = panels_.findOpenPanel<StorePanel>(kind)) store->setProductList(productList_);
    }
}

bool Store::hasProducts() const { return me_.isLoggedIn() && productList_ && !productList_->products.empty(); }

void Store::getIAPListForChips() {
    if (mayOpenStore()) showCoinPurchaseLayer(config_.configValues().tapjoyCoinEnabled);
}

void Store::getIAPListForEnergy() {
    if (mayOpenStore()) showEnergyPurchaseLayer(config_.configValues().tapjoyEnergyEnabled);
}

void Store::getIAPListForPowerUps() {
    if (mayOpenStore()) showPowerUpPurchaseLayer();
}

// Returns false and shows an error if there are no products. Otherwise the caller opens a store. A saved request to
// open the coin store is then deleted, because it would open a store again later.
bool Store::mayOpenStore() {
    if (!hasProducts()) {
        dialogs_.showError(kNothingToSell, 2);
        return false;
    }
    engine::settings().setText(keys::kParkedCoinStore, "");
    return true;
}

void Store::showCoinPurchaseLayer(bool offerWall) {
    if (hasProducts()) openStore(PanelKind::CoinStore, offerWall);
}

void Store::showEnergyPurchaseLayer(bool offerWall) { openStore(PanelKind::EnergyStore, offerWall); }

void Store::showPowerUpPurchaseLayer() { openStore(PanelKind::PowerUpStore, false); }

void Store::openStore(PanelKind kind, bool offerWall) {
    if (!productList_) return;
    const auto fill = [&](StorePanel& panel) { panel.setTapJoyStatus(offerWall); };
    // A new power-up store opens over the other panels, which stay open.
    const bool liesOver = kind == PanelKind::PowerUpStore && !panels_.findPanel(kind);
    auto* store = liesOver ? panels_.addPanel<StorePanel>(kind, fill) : panels_.openPanel<StorePanel>(kind, fill);
    if (store) store->setProductList(productList_);
}

// The message stays for 3 seconds even if the store replies at once. It blocks the second tap of a double tap. When an
// offer is bought, this message is the only confirmation.
void Store::purchaseProductForSKU(const std::string& sku) {
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Processing Your Request", 3);
    latestOrder_ = {sku, news_.attention()};
    CJabber::getInstance()->purchases().PurchaseProduct(sku);
}

void Store::purchaseListed(const ProductInfoStruct& product) {
    if (hasPrice(product)) {
        purchaseProductForSKU(product.productId);
    } else {
        dialogs_.showError(kNothingToSell, 2);
    }
}

void Store::OnPurchaseSuccess(const ProductInfoStruct&) {
    engine::Settings& settings = engine::settings();
    const std::string now = std::to_string(CMainApp::GetUTCTimeIntervalSince1970());
    const bool isFirst = !settings.getBool(keys::kFirstPurchase);
    if (isFirst || findTimeDifferenceInDays(settings.getText(keys::kPurchaseWithinMonth), now) < kDaysOfAMonth) {
        settings.setText(keys::kPurchaseWithinMonth, now);
    }
    settings.setBool(keys::kFirstPurchase, true);
}

void Store::OnPurchaseError(const std::string&) {
    const auto tell = [this, text = whyNotSold(latestOrder_.sku)] { dialogs_.showError(text); };
    if (latestOrder_.isAwaited()) {
        tell();
    } else {
        news_.tell("cancelled purchase", tell);
    }
    panels_.closePanel(PanelKind::RelearningPopup);
}

int Store::findTimeDifferenceInDays(const std::string& first, const std::string& second) {
    const std::int64_t from = quobi::readLongNumber(first);
    const std::int64_t to = quobi::readLongNumber(second);
    if (!isCalendarTime(from) || !isCalendarTime(to)) return 0;
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<std::int64_t>((to - from) / kSecondsPerDay, Limits::min(), Limits::max()));
}

void Store::getChipsForFreePressed(int which) {
    const bool forCoins = which == kFreeCoins;
    quobi::AnalyticsHandler::getInstance()->logEvent(forCoins ? "Buy Chips Dialog : Other-Offers Button Tapped"
                                                              : "Buy Energy Dialog : Other-Offers Button Tapped");
    quobi::TapjoyHandler::getInstance()->showOfferWithPlacementId(forCoins ? kCoinPlacement : kEnergyPlacement);
}

bool Store::clearStage() {
    if (!screen_.mainLayer()) return false;
    panels_.removeAllLayerPtrs();
    panels_.hideAnyOpenLayers();
    return true;
}

void Store::showPaywallPopUp(const PaywallInfoStruct& offer) {
    offer_ = offer;
    makeOffer();
}

void Store::makeOffer() {
    const auto isOffered = [this](const ProductInfoStruct& product) {
        return hasPrice(product) && std::ranges::count(offer_->sku_list, product.productId) > 0;
    };
    if (!offer_ || !productList_ || std::ranges::none_of(productList_->products, isOffered)) return;
    const PaywallInfoStruct offer = *std::exchange(offer_, {});
    news_.tell("offer " + offer.header_message1 + offer.header_message2, [this, offer] {
        panels_.addPanel<PaywallPanel>(PanelKind::Paywall,
                                       [&](PaywallPanel& panel) { panel.setProductList(productList_, offer); });
    });
}

void Store::showRelearningPopUp(const RelearningGameplayPopupStruct& summary) {
    if (!clearStage()) return;
    panels_.addPanel<RelearningPopupPanel>(PanelKind::RelearningPopup,
                                           [&](RelearningPopupPanel& panel) { panel.setData(summary, productList_); });
}

void Store::showRelearningLayer(const RelearningStruct& data, bool showChanges, bool celebrate) {
    if (!clearStage()) return;
    panels_.addPanel<RelearningPanel>(PanelKind::Relearning,
                                      [&](RelearningPanel& panel) { panel.setData(data, showChanges, celebrate); });
}

// `showChanges` is true at the end of a relearning game. The panel then opens if the player is still at the same table
// when the reply arrives. If `showChanges` is false, the panel opens only if the screen is unchanged. If the server
// sends no data, the panel shows an error.
void Store::askForRelearningData(bool showChanges, bool celebrate) {
    request<game_tasks::RelearningNotifierTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.RelearningNotifier(gameServer); },
        [this, showChanges, celebrate, isAwaited = showChanges ? table_.presence() : news_.attention()](
            bool ok, const RelearningStruct& data) {
            if (!isAwaited()) return;
            if (ok) return showRelearningLayer(data, showChanges, celebrate);
            showRelearningLayer(
                {.popup_text = data.error.empty() ? "Please try again later" : data.error, .popup_visible = true},
                false, false);
        });
}

void Store::OnGetProductListError(const std::string& error) {
    engine::stopListeningFor("ShowPurchase");
    dialogs_.showError(error);
    productList_.reset();
}

}  // namespace roles
