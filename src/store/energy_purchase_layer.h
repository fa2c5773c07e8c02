#pragma once

#include "controller/screens/panel.h"
#include "store/parts/inventory_strip.h"
#include "store/parts/refill_countdown.h"
#include "store/parts/store_box.h"
#include "widgets/panels/slide_panel.h"

// The energy store: the time until the next free energy, the snacks that the player owns and may use, and what can be
// bought. A player of Facebook who leaves it is offered to ask friends.
class EnergyPurchaseLayer : public SlidePanelOf<EnergyStorePanel> {
public:
    static engine::Ref<EnergyPurchaseLayer> createPurchase() { return engine::create<EnergyPurchaseLayer>(); }
    // Null for a snack that has no picture of its own.
    static engine::Ref<engine::Frame> getSpriteForType(const std::string& name);

    EnergyPurchaseLayer();

    void setTapJoyStatus(bool offerWall) override { panel_->showFreeButton(offerWall); }
    void setProductList(SharedProducts products) override;
    void showInventory() override;
    void setRemainingTime(std::int64_t nextRefill) override { countdown_->setRemainingTime(nextRefill); }

private:
    void offerToAskFriends();

    void showing(bool again) override;
    void hiding() override;
    void hidden() override;

    engine::Ref<StoreBox> panel_;
    engine::Ref<RefillCountdown> countdown_;
    engine::Ref<InventoryStrip> inventoryStrip_;
};
