#pragma once

#include "controller/screens/panel.h"
#include "widgets/panels/product_list.h"
#include "widgets/panels/slide_panel.h"

// Shows the server's offer for a player who has few power-ups left. Each offer gets a new popup. The headings are
// fixed: the popup ignores the headings in the offer.
class PaywallPopupLayer : public SlidePanelOf<PaywallPanel> {
public:
    static engine::Ref<PaywallPopupLayer> createPaywallPopup() { return engine::create<PaywallPopupLayer>(); }

    PaywallPopupLayer();

    void setProductList(SharedProducts products, const PaywallInfoStruct& offer) override;

private:
    void onShow(bool isReopened) override;

    engine::Ref<ProductList> productList_;
};
