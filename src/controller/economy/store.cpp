#include "controller/economy/store.h"

#include <algorithm>
#include <ctime>
#include <limits>
#include <utility>

#include "controller/economy/offer_wall_placements.h"
#include "controller/role_includes.h"
#include "engine/spare/named_events.h"
#include "platform/text/read_number.h"
#include "protocol/social/player_requests.h"
#include "sdk/analytics_handler.h"
#include "sdk/tapjoy_handler.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr char kNoProductsText[] = "No Products Found";
constexpr int kSecondsPerDay = 86400;
constexpr int kDaysPerMonth = 31;

bool hasPrice(const ProductInfoStruct& product) { return !product.price.empty(); }

const char* purchaseErrorText(const std::string& sku) {
    using Delivery = Purchases::DeliveryState;
    switch (CJabber::getInstance()->purchases().DeliveryStateOf(sku)) {
        case Delivery::InProgress:
            return "This is paid for and on its way";
        case Delivery::WaitingForOtherAccount:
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

Store::Store(const CommonRoles& commonRoles) : Role(commonRoles) {
    me_.SignalAccountChanged.connect([this] {
        productList_.reset();
        pendingOffer_.reset();
    });
}

// The server sends the products without prices after each login, and the device's store adds the prices later, possibly
// one by one. Until then, the products keep the prices of the previous list.
void Store::OnGetProductListSuccess(const ProductAndOfferInfoStruct& products) {
    const auto newList = std::make_shared<ProductAndOfferInfoStruct>(products);
    bool hasNewPrices = false;
    for (ProductInfoStruct& product : newList->products) {
        const ProductInfoStruct* previous = findPricedProduct(product.productId);
        if (!previous) {
            hasNewPrices |= hasPrice(product);
        } else if (!hasPrice(product)) {
            product.description = previous->description;
            product.price = previous->price;
            product.title = previous->title;
        }
    }
    productList_ = newList;
    openPendingOfferIfPriced();
    // Updates the open stores only if a product that had no price has got one, because an update resets their scroll
    // position. Any other change appears when the store is opened again.
    if (!hasNewPrices) return;
    for (const PanelKind kind : {PanelKind::CoinStore, PanelKind::EnergyStore, PanelKind::PowerUpStore}) {
        if (auto* store = panels_.findOpenPanel<StorePanel>(kind)) store->setProductList(productList_);
    }
}

const ProductInfoStruct* Store::findPricedProduct(const std::string& sku) const {
    if (!productList_) return nullptr;
    const auto found = std::ranges::find_if(productList_->products, [&](const ProductInfoStruct& product) {
        return product.productId == sku && hasPrice(product);
    });
    return found == productList_->products.end() ? nullptr : &*found;
}

bool Store::hasProducts() const { return me_.isLoggedIn() && productList_ && !productList_->products.empty(); }

void Store::getIAPListForChips() {
    if (checkProductsOrShowError()) showCoinPurchaseLayer(config_.configValues().tapjoyCoinEnabled);
}

void Store::getIAPListForEnergy() {
    if (checkProductsOrShowError()) showEnergyPurchaseLayer(config_.configValues().tapjoyEnergyEnabled);
}

void Store::getIAPListForPowerUps() {
    if (checkProductsOrShowError()) showPowerUpPurchaseLayer();
}

// Returns false and shows an error if there are no products. Otherwise the caller opens a store. A saved request to
// open the coin store is then deleted, because it would open a store again later.
bool Store::checkProductsOrShowError() {
    if (!hasProducts()) {
        dialogs_.showError(kNoProductsText, 2);
        return false;
    }
    engine::settings().setText(keys::kPendingCoinStore, "");
    return true;
}

void Store::showCoinPurchaseLayer(bool hasOfferWall) {
    if (hasProducts()) openStore(PanelKind::CoinStore, hasOfferWall);
}

void Store::showEnergyPurchaseLayer(bool hasOfferWall) { openStore(PanelKind::EnergyStore, hasOfferWall); }

void Store::showPowerUpPurchaseLayer() { openStore(PanelKind::PowerUpStore, false); }

void Store::openStore(PanelKind kind, bool hasOfferWall) {
    if (!productList_) return;
    const auto fill = [&](StorePanel& panel) { panel.setTapJoyStatus(hasOfferWall); };
    // A new power-up store opens over the other panels, which stay open.
    const bool opensOnTop = kind == PanelKind::PowerUpStore && !panels_.findPanel(kind);
    auto* store = opensOnTop ? panels_.addPanel<StorePanel>(kind, fill) : panels_.openPanel<StorePanel>(kind, fill);
    if (store) store->setProductList(productList_);
}

// The message does not close when the store replies, because it blocks the second tap of a double tap.
void Store::purchaseProductForSKU(const std::string& sku) {
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Processing Your Request", 3);
    latestPurchase_ = {sku, popUpQueue_.makeScreenUnchangedCheck()};
    CJabber::getInstance()->purchases().PurchaseProduct(sku);
}

void Store::purchaseProduct(const ProductInfoStruct& product) {
    if (hasPrice(product)) {
        purchaseProductForSKU(product.productId);
    } else {
        dialogs_.showError(kNoProductsText, 2);
    }
}

void Store::OnPurchaseSuccess(const ProductInfoStruct&) {
    engine::Settings& settings = engine::settings();
    const std::string now = std::to_string(CMainApp::GetUTCTimeIntervalSince1970());
    const bool isFirst = !settings.getBool(keys::kFirstPurchase);
    if (isFirst || findTimeDifferenceInDays(settings.getText(keys::kPurchaseWithinMonth), now) < kDaysPerMonth) {
        settings.setText(keys::kPurchaseWithinMonth, now);
    }
    settings.setBool(keys::kFirstPurchase, true);
}

void Store::OnPurchaseError(const std::string&) {
    const auto showError = [this, text = purchaseErrorText(latestPurchase_.sku)] { dialogs_.showError(text); };
    if (latestPurchase_.isScreenUnchanged()) {
        showError();
    } else {
        popUpQueue_.openWhenPlayerIsFree("cancelled purchase", showError);
    }
    panels_.closePanel(PanelKind::RelearningPopup);
}

int Store::findTimeDifferenceInDays(const std::string& first, const std::string& second) {
    const std::int64_t from = quobi::readInt64(first);
    const std::int64_t to = quobi::readInt64(second);
    if (!isCalendarTime(from) || !isCalendarTime(to)) return 0;
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<std::int64_t>((to - from) / kSecondsPerDay, Limits::min(), Limits::max()));
}

void Store::getChipsForFreePressed(int kind) {
    const bool forCoins = kind == kOfferWallForCoins;
    quobi::AnalyticsHandler::getInstance()->logEvent(forCoins ? "Buy Chips Dialog : Other-Offers Button Tapped"
                                                              : "Buy Energy Dialog : Other-Offers Button Tapped");
    quobi::TapjoyHandler::getInstance()->showOfferWithPlacementId(forCoins ? kCoinPlacement : kEnergyPlacement);
}

bool Store::closeAllPanelsIfSceneRuns() {
    if (!screen_.mainLayer()) return false;
    panels_.removeAllLayerPtrs();
    panels_.hideAnyOpenLayers();
    return true;
}

void Store::showPaywallPopUp(const PaywallInfoStruct& offer) {
    pendingOffer_ = offer;
    openPendingOfferIfPriced();
}

void Store::openPendingOfferIfPriced() {
    const auto isOffered = [this](const ProductInfoStruct& product) {
        return hasPrice(product) && std::ranges::count(pendingOffer_->sku_list, product.productId) > 0;
    };
    if (!pendingOffer_ || !productList_ || std::ranges::none_of(productList_->products, isOffered)) return;
    const PaywallInfoStruct offer = *std::exchange(pendingOffer_, {});
    panels_.removePanel(PanelKind::Paywall);  // A new offer replaces the open one.
    popUpQueue_.openWhenPlayerIsFree("special offer", [this, offer] {
        panels_.addPanel<PaywallPanel>(PanelKind::Paywall,
                                       [&](PaywallPanel& panel) { panel.setProductList(productList_, offer); });
    });
}

void Store::showRelearningPopUp(const RelearningGameplayPopupStruct& summary) {
    if (!closeAllPanelsIfSceneRuns()) return;
    panels_.addPanel<RelearningPopupPanel>(PanelKind::RelearningPopup,
                                           [&](RelearningPopupPanel& panel) { panel.setData(summary, productList_); });
}

void Store::showRelearningLayer(const RelearningStruct& data, bool showChanges, bool celebrate) {
    if (!closeAllPanelsIfSceneRuns()) return;
    panels_.addPanel<RelearningPanel>(PanelKind::Relearning,
                                      [&](RelearningPanel& panel) { panel.setData(data, showChanges, celebrate); });
}

// `showChanges` is true at the end of a relearning game. The panel then opens if the player is still at the same table
// when the reply arrives. If `showChanges` is false, the panel opens only if the screen is unchanged. If the server
// rejects the request, the panel shows an error.
void Store::askForRelearningData(bool showChanges, bool celebrate) {
    request<game_tasks::RelearningNotifierTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.RelearningNotifier(gameServer); },
        [this, showChanges, celebrate,
         shouldOpenPanel = showChanges ? table_.makeSameTableCheck() : popUpQueue_.makeScreenUnchangedCheck()](
            bool ok, const RelearningStruct& data) {
            if (!shouldOpenPanel()) return;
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
