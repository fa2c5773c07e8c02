#pragma once

#include "controller/screens/panel.h"
#include "store/parts/inventory_strip.h"
#include "store/parts/store_box.h"
#include "widgets/panels/slide_panel.h"

// The power-up store: a word from the server, how many of each kind the player holds, and what can be bought. They are
// used at the table, not here.
class PowerUpPurchaseLayer : public SlidePanelOf<InventoryStorePanel> {
public:
    static engine::Ref<PowerUpPurchaseLayer> createPurchase() { return engine::create<PowerUpPurchaseLayer>(); }
    // The name of a file; empty for a kind that has no picture of its own.
    static std::string getSpriteForType(const std::string& name);

    PowerUpPurchaseLayer();

    void setTapJoyStatus(bool) override {}  // the offer wall has no power-ups
    void setProductList(SharedProducts products) override;
    void showInventory() override;

private:
    // Below this height of the header; gives the height that it leaves free.
    float addMessage(float top);

    void showing(bool again) override;

    engine::Ref<StoreBox> panel_;
    engine::Ref<InventoryStrip> inventoryStrip_;
    engine::Ref<engine::Node> closeButton_;

public:  // Spare: nothing calls these.
    // Asking again adds no second one.
    void showCloseButton();
};
