#include "store/coins_purchase_layer.h"

#include "platform/settings_keys.h"
#include "store/parts/coin_row.h"
#include "widgets/kit.h"

using namespace engine;

CoinsPurchaseLayer::CoinsPurchaseLayer() : SlidePanelOf({}), panel_(create<StoreBox>(makeLook(), contentSize())) {
    addChild(panel_);
    setBox(panel_, panel_->restingY());
    panel_->letBannerGiveWay();
    panel_->addFreeButton(makeSprite("coinstack.png"));
}

StoreBox::Look CoinsPurchaseLayer::makeLook() const {
    const auto fill = [this](ProductRow& row, const ProductInfoStruct& pack, bool /*reused*/) {
        static_cast<CoinRow&>(row).show(makeHeap(pack), coinPackTexts(pack.title));
    };
    return {.goods = Goods::Coins,
            .title = "GET SOME COINS",
            .titleSize = 35,
            .headerShare = 0.1f,
            .banner = {.ground = makeNineSlice("yq_ui_shop_ui_offer.png"),
                       .picture = makeSprite("coinstack.png"),
                       .upperSize = 48,  // as large as the amounts in the list
                       .priceSize = 32},
            .rows = {.height = 100, .make = [](float width) { return create<CoinRow>(width); }, .fill = fill}};
}

Ref<Sprite> CoinsPurchaseLayer::makeHeap(const ProductInfoStruct& pack) const {
    constexpr int kHeaps = 5;
    return makeSprite("coinstack" + std::to_string(heapOf(pack, panel_->shelf(), kHeaps)) + ".png");
}

void CoinsPurchaseLayer::setProductList(SharedProducts products) {
    panel_->setProductList(*products);
    if (const ProductInfoStruct* pack = panel_->featured()) {
        panel_->banner().setPicture(makeHeap(*pack));
        panel_->banner().show({.upper = featuredCoinsText(pack->title)}, pack->price);
    }
}

void CoinsPurchaseLayer::showing(bool again) {
    if (again) panel_->reloadList();
}

void CoinsPurchaseLayer::hiding() { settings().setBool(keys::kCoinStoreClicked, false); }
