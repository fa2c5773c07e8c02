/*
 * Fills a store box with coin packs and gives each pack a picture of a coin heap, chosen by
 * comparing it with the other products in the box. The box therefore needs its product list before
 * a picture is made, both for the rows and for the banner.
 */
#include "store/coins_purchase_layer.h"

#include "platform/settings_keys.h"
#include "store/parts/coin_row.h"
#include "widgets/kit.h"

using namespace engine;

CoinsPurchaseLayer::CoinsPurchaseLayer()
    : SlidePanelOf({}), storeBox_(create<StoreBox>(makeStoreBoxStyle(), contentSize())) {
    addChild(storeBox_);
    setBox(storeBox_, storeBox_->restingY());
    storeBox_->shrinkBannerWhenPressed();
    storeBox_->addOfferWallButton(makeSprite("coinstack.png"));
}

StoreBox::Style CoinsPurchaseLayer::makeStoreBoxStyle() const {
    // The constructor calls this function while storeBox_ is not yet set. The heap picture needs
    // storeBox_, so it is made inside this callback, when a row is filled. The cast relies on
    // .make below, which creates a CoinRow.
    const auto fill = [this](ProductRow& row, const ProductInfoStruct& pack, bool /*reused*/) {
        static_cast<CoinRow&>(row).show(makeCoinHeapPicture(pack), splitCoinPackTitle(pack.title));
    };
    return {.productKind = ProductKind::Coins,
            .title = "GET SOME COINS",
            .titleFontSize = 35,
            .headerHeightShare = 0.1f,
            .banner = {.background = makeNineSlice("yq_ui_shop_ui_offer.png"),
                       .picture = makeSprite("coinstack.png"),
                       .upperLineFontSize = 48,  // as large as the amounts in the list
                       .priceFontSize = 32},
            .rows = {.height = 100, .make = [](float width) { return create<CoinRow>(width); }, .fill = fill}};
}

Ref<Sprite> CoinsPurchaseLayer::makeCoinHeapPicture(const ProductInfoStruct& pack) const {
    constexpr int kHeaps = 5;
    // Heap number 3 gives "coinstack3.png".
    return makeSprite("coinstack" + std::to_string(coinHeapNumber(pack, storeBox_->products(), kHeaps)) + ".png");
}

void CoinsPurchaseLayer::setProductList(SharedProducts products) {
    // Comes first, because the featured product and its heap picture are both read from the box.
    storeBox_->setProductList(*products);
    if (const ProductInfoStruct* pack = storeBox_->featuredProduct()) {
        storeBox_->banner().setPicture(makeCoinHeapPicture(*pack));
        storeBox_->banner().show({.upperLine = featuredCoinsText(pack->title)}, pack->price);
    }
}

void CoinsPurchaseLayer::onShow(bool isReopened) {
    if (isReopened) storeBox_->reloadProductList();
}

void CoinsPurchaseLayer::onHide() { settings().setBool(keys::kCoinStoreClicked, false); }
