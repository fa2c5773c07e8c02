#pragma once

#include "controller/screens/panel.h"
#include "store/parts/store_box.h"
#include "widgets/panels/slide_panel.h"

// The coin store. It sells packs of coins, and has a button that opens the offer wall.
class CoinsPurchaseLayer : public SlidePanelOf<StorePanel> {
public:
    static engine::Ref<CoinsPurchaseLayer> createCoinPurchase() { return engine::create<CoinsPurchaseLayer>(); }

    CoinsPurchaseLayer();

    void setTapJoyStatus(bool offerWall) override { storeBox_->setOfferWallButtonVisible(offerWall); }
    void setProductList(SharedProducts products) override;

private:
    void onShow(bool isReopened) override;
    void onHide() override;
    StoreBox::Style makeStoreBoxStyle() const;
    engine::Ref<engine::Sprite> makeCoinHeapPicture(const ProductInfoStruct& pack) const;

    engine::Ref<StoreBox> storeBox_;
};
