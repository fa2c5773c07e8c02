/*
 * Combines three parts in one panel: a countdown to the next refill and a strip of owned snacks,
 * both in the header of the store box, and the products below. Showing the panel rebuilds the
 * snacks from the inventory, and reopening also refreshes products and countdown. Hiding it stops
 * the countdown and saves the remaining time, and once it is hidden, a delayed call offers to ask
 * friends.
 */
#include "store/energy_purchase_layer.h"

#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "platform/settings_keys.h"
#include "store/parts/inventory_tile.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kPauseBeforeAsking = 0.16f;

// The names must be in capitals, because getSpriteForType converts the name it looks for to upper
// case before comparing.
constexpr std::pair<const char*, const char*> kSnackFrames[] = {{"CARROT", "yq_energy_carrot.png"},
                                                                {"ALMOND", "yq_energy_almond.png"},
                                                                {"SPINACH", "yq_energy_spinach.png"},
                                                                {"BROCCOLI", "yq_energy_brokai.png"}};

StoreBox::Style energyStoreStyle() {
    const auto putCarrot = [](ProductRow& row) { row.setPicture(makeSprite("yq_energy_carrot.png"), 0.9f); };
    return {.productKind = ProductKind::Energy,
            .title = "GET SOME ENERGY",
            .titleFontSize = 25,
            .headerHeightShare = 0.4f,
            .banner = {.background = makeNineSlice("yq_ui_shop_ui_offer.png"),
                       .picture = makeSprite("yq_ui_shop_ui_carrot.png")},
            .rows = ProductList::makePictureRowFactory("EnergyPurchaseLayer", {}, putCarrot)};
}

Ref<Node> makeTile(const EnergyStruct& snack) {
    // The picture for snacks without a frame of their own. "Almond" matches "ALMOND" and gets
    // yq_energy_almond.png, while an unknown name keeps this carrot.
    const auto picture = makeSprite("yq_ui_shop_ui_carrot.png");
    if (const auto own = EnergyPurchaseLayer::getSpriteForType(snack.name)) picture->setFrame(own);
    const InventoryTile::Style look{.background = makeSprite("yq_ui_shop_ui_enventory.png"),
                                    .circle = makeSprite("yq_ui_shop_ui_circle_inventory.png"),
                                    .picture = picture,
                                    .countBadge = makeSprite("yq_ui_shop_ui_count_inventory.png"),
                                    .crashLogMessage = "EnergyPurchaseLayer::showInventory"};
    // Copies the name, because the tile can be tapped long after the loop in showInventory has
    // ended and its reference to the snack is gone.
    const auto use = [name = snack.name] { controller().inventory().useEnergy(name); };
    const auto tile = create<InventoryTile>(look, InventoryTile::OwnedItem{snack.amount, snack.url, use});
    tile->setScale(0.9f);
    return tile;
}

}  // namespace

Ref<SheetFrame> EnergyPurchaseLayer::getSpriteForType(const std::string& name) {
    for (const auto& [snack, frameName] : kSnackFrames) {
        if (toUpperCase(name) == snack) return findSheetFrame(frameName);
    }
    return nullptr;
}

EnergyPurchaseLayer::EnergyPurchaseLayer()
    : SlidePanelOf({}), storeBox_(create<StoreBox>(energyStoreStyle(), contentSize())) {
    addChild(storeBox_);
    setBox(storeBox_, storeBox_->restingY());

    Node& header = storeBox_->header();
    refillCountdown_ = create<RefillCountdown>(width(), controller().inventory().nextEnergyRefill());
    // The countdown hangs 20 below the title. If layOutTitleAtTop returns 200 and the countdown is
    // 40 high, its center is at 200 - 20 - 20 = 160.
    put(header, refillCountdown_,
        {header.width() / 2, storeBox_->layOutTitleAtTop() - 20 - refillCountdown_->height() / 2});
    inventoryStrip_ = create<InventoryStrip>(header.width());
    // Reads the bounds of the countdown, so the countdown must have been placed before.
    put(header, inventoryStrip_, {header.width() / 2, refillCountdown_->bounds().y / 2});

    storeBox_->addOfferWallButton(makeSprite("yq_ui_top_energy.png"));
}

void EnergyPurchaseLayer::setProductList(SharedProducts products) {
    // Comes before the banner is filled, because the featured product is taken from the box.
    storeBox_->setProductList(*products);
    showFeaturedProduct(*storeBox_);
}

void EnergyPurchaseLayer::showInventory() {
    std::vector<Ref<Node>> tiles;
    // Makes all tiles anew, so a changed amount shows up after the next call.
    for (const EnergyStruct& snack : controller().inventory().getEnergyInventory()) tiles.push_back(makeTile(snack));
    inventoryStrip_->setTiles(tiles);
}

// Updates the snacks, because the controller updates only an open store, and snacks may have been added while this
// store was hidden.
void EnergyPurchaseLayer::onShow(bool isReopened) {
    showInventory();
    if (!isReopened) return;
    // If the player reopens the store during the pause after closing it, the pending offer would
    // otherwise open its dialog over the store.
    unschedule(&EnergyPurchaseLayer::offerToAskFriendsForEnergy);
    storeBox_->reloadProductList();
    refillCountdown_->updateTimer();
}

void EnergyPurchaseLayer::onHide() {
    refillCountdown_->stopTimer();
    // Saved as a text of the seconds that are left, not as a point in time.
    settings().setText(keys::kEnergyRechargeTime, std::to_string(refillCountdown_->secondsUntilRefill()));
    settings().setBool(keys::kEnergyStoreClicked, false);
}

void EnergyPurchaseLayer::onHidden() {
    // Waits until the panel is gone, then a moment longer, before the dialog may appear.
    scheduleOnce(&EnergyPurchaseLayer::offerToAskFriendsForEnergy, kPauseBeforeAsking);
}

void EnergyPurchaseLayer::offerToAskFriendsForEnergy() {
    if (!controller().me().isLoggedInViaFacebook()) return;
    // Set before the dialog opens, so the source is already known while the dialog is shown.
    controller().store().setFreeEnergyPopupSource("Energy purchase Layer");
    controller().dialogs().showGetEnergyByInviteLayer();
}
