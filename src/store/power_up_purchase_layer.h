#pragma once

#include "controller/screens/panel.h"
#include "store/parts/inventory_strip.h"
#include "store/parts/store_box.h"
#include "widgets/panels/slide_panel.h"

// The power-up store. It shows a message from the server, how many power-ups of each kind the player owns, and the
// products. Power-ups can be used only during a game, not here.
class PowerUpPurchaseLayer : public SlidePanelOf<InventoryStorePanel> {
public:
    static engine::Ref<PowerUpPurchaseLayer> createPurchase() { return engine::create<PowerUpPurchaseLayer>(); }
    // Returns the name of the picture file for the power-up with this name. Returns an empty string if the game has no
    // picture for it.
    static std::string getSpriteForType(const std::string& name);

    PowerUpPurchaseLayer();

    void setTapJoyStatus(bool) override {}  // this store has no button for the offer wall
    void setProductList(SharedProducts products) override;
    void showInventory() override;

private:
    // Adds the server's message to the header, below the y position `top`. Returns the height of the free space below
    // the message.
    float addMessageAndGetFreeHeight(float top);

    void onShow(bool isReopened) override;

    engine::Ref<StoreBox> storeBox_;
    engine::Ref<InventoryStrip> inventoryStrip_;
    engine::Ref<engine::Node> closeButton_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Does nothing if the store already has a close button.
    void showCloseButton();
};
