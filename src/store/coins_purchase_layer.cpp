#include "store/coins_purchase_layer.h"

#include "platform/settings_keys.h"
#include "store/parts/coin_row.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

StoreBox::Look coinStoreLook() {
    const auto fill = [](ProductRow& row, const ProductInfoStruct& pack, bool /*reused*/) {
        static_cast<CoinRow&>(row).setTexts(coinPackTexts(pack.title));
    };
    return {.goods = Goods::Coins,
            .title = "GET SOME COINS",
            .titleSize = 35,
            .headerShare = 0.1f,
            .banner = {.ground = makeNineSlice("yq_ui_shop_ui_offer.png"),
                       .picture = makeSprite("coinstack.png"),
                       .upperSize = 48,  // no smaller than the packs that it outbids
                       .priceSize = 32},
            .rows = {.height = 100, .make = [](float width) { return create<CoinRow>(width); }, .fill = fill}};
}

}  // namespace

CoinsPurchaseLayer::CoinsPurchaseLayer() : SlidePanelOf({}), panel_(create<StoreBox>(coinStoreLook(), contentSize())) {
    addChild(panel_);
    setBox(panel_, panel_->restingY());
    panel_->letBannerGiveWay();
    panel_->addFreeButton(makeSprite("coinstack.png"));
}

void CoinsPurchaseLayer::setProductList(SharedProducts products) {
    panel_->setProductList(*products);
    if (const ProductInfoStruct* pack = panel_->featured()) {
        panel_->banner().show({.upper = featuredCoinsText(pack->title)}, pack->price);
    }
}

void CoinsPurchaseLayer::showing(bool again) {
    if (again) panel_->reloadList();
}

void CoinsPurchaseLayer::hiding() { settings().setBool(keys::kCoinStoreClicked, false); }
