#pragma once

#include "controller/screens/panel.h"
#include "widgets/panels/product_list.h"
#include "widgets/panels/slide_panel.h"

// The server's offer to a player who is running out of power-ups. Each offer gets a new popup, which shows its own
// words whatever headings the offer brings.
class PaywallPopupLayer : public SlidePanelOf<PaywallPanel> {
public:
    static engine::Ref<PaywallPopupLayer> createPaywallPopup() { return engine::create<PaywallPopupLayer>(); }

    PaywallPopupLayer();

    void setProductList(SharedProducts products, const PaywallInfoStruct& offer) override;

private:
    void showing(bool again) override;

    engine::Ref<ProductList> productTable_;
};
