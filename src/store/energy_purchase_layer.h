#pragma once

#include "controller/screens/panel.h"
#include "store/parts/inventory_strip.h"
#include "store/parts/refill_countdown.h"
#include "store/parts/store_box.h"
#include "widgets/panels/slide_panel.h"

// The energy store. It shows the time until the next free energy, the snacks that the player owns and can use, and the
// products. After the store has closed, a dialog offers players with a Facebook login to ask friends for energy.
class EnergyPurchaseLayer : public SlidePanelOf<EnergyStorePanel> {
public:
    static engine::Ref<EnergyPurchaseLayer> createPurchase() { return engine::create<EnergyPurchaseLayer>(); }
    // Returns the picture of the energy snack with this name, for example "carrot". Returns null if the game has no
    // picture for it.
    static engine::Ref<engine::SheetFrame> getSpriteForType(const std::string& name);

    EnergyPurchaseLayer();

    void setTapJoyStatus(bool offerWall) override { storeBox_->setOfferWallButtonVisible(offerWall); }
    void setProductList(SharedProducts products) override;
    void showInventory() override;
    void setRemainingTime(std::int64_t nextRefill) override { refillCountdown_->setRemainingTime(nextRefill); }

private:
    void offerToAskFriendsForEnergy();

    void onShow(bool isReopened) override;
    void onHide() override;
    void onHidden() override;

    engine::Ref<StoreBox> storeBox_;
    engine::Ref<RefillCountdown> refillCountdown_;
    engine::Ref<InventoryStrip> inventoryStrip_;
};
