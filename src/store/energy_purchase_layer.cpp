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

constexpr std::pair<const char*, const char*> kSnackFrames[] = {{"CARROT", "yq_energy_carrot.png"},
                                                                {"ALMOND", "yq_energy_almond.png"},
                                                                {"SPINACH", "yq_energy_spinach.png"},
                                                                {"BROCCOLI", "yq_energy_brokai.png"}};

StoreBox::Look energyStoreLook() {
    const auto putCarrot = [](ProductRow& row) { row.setPicture(makeSprite("yq_energy_carrot.png"), 0.9f); };
    return {.goods = Goods::Energy,
            .title = "GET SOME ENERGY",
            .titleSize = 25,
            .headerShare = 0.4f,
            .banner = {.ground = makeNineSlice("yq_ui_shop_ui_offer.png"),
                       .picture = makeSprite("yq_ui_shop_ui_carrot.png")},
            .rows = ProductList::picturedRows("EnergyPurchaseLayer", {}, putCarrot)};
}

Ref<Node> makeTile(const EnergyStruct& snack) {
    const auto picture = makeSprite("yq_ui_shop_ui_carrot.png");
    if (const auto own = EnergyPurchaseLayer::getSpriteForType(snack.name)) picture->setFrame(own);
    const InventoryTile::Look look{.ground = makeSprite("yq_ui_shop_ui_enventory.png"),
                                   .circle = makeSprite("yq_ui_shop_ui_circle_inventory.png"),
                                   .picture = picture,
                                   .badge = makeSprite("yq_ui_shop_ui_count_inventory.png"),
                                   .breadcrumb = "EnergyPurchaseLayer::showInventory"};
    const auto use = [name = snack.name] { controller().inventory().useEnergy(name); };
    const auto tile = create<InventoryTile>(look, InventoryTile::Item{snack.amount, snack.url, use});
    tile->setScale(0.9f);
    return tile;
}

}  // namespace

Ref<Frame> EnergyPurchaseLayer::getSpriteForType(const std::string& name) {
    for (const auto& [snack, frameName] : kSnackFrames) {
        if (inCapitals(name) == snack) return frame(frameName);
    }
    return nullptr;
}

EnergyPurchaseLayer::EnergyPurchaseLayer()
    : SlidePanelOf({}), panel_(create<StoreBox>(energyStoreLook(), contentSize())) {
    addChild(panel_);
    setBox(panel_, panel_->restingY());

    Node& header = panel_->header();
    countdown_ = create<RefillCountdown>(width(), controller().inventory().nextEnergyRefill());
    put(header, countdown_, {header.width() / 2, panel_->raiseTitle() - 20 - countdown_->height() / 2});
    inventoryStrip_ = create<InventoryStrip>(header.width());
    put(header, inventoryStrip_, {header.width() / 2, countdown_->bounds().y / 2});

    panel_->addFreeButton(makeSprite("yq_ui_top_energy.png"));
}

void EnergyPurchaseLayer::setProductList(SharedProducts products) {
    panel_->setProductList(*products);
    describeFeatured(*panel_);
}

void EnergyPurchaseLayer::showInventory() {
    std::vector<Ref<Node>> tiles;
    for (const EnergyStruct& snack : controller().inventory().getEnergyInventory()) tiles.push_back(makeTile(snack));
    inventoryStrip_->setTiles(tiles);
}

// Updates the snacks, because the controller updates only an open store, and snacks may have been added while this
// store was hidden.
void EnergyPurchaseLayer::showing(bool again) {
    showInventory();
    if (!again) return;
    unschedule(&EnergyPurchaseLayer::offerToAskFriends);
    panel_->reloadList();
    countdown_->updateTimer();
}

void EnergyPurchaseLayer::hiding() {
    countdown_->stopTimer();
    settings().setText(keys::kEnergyRechargeTime, std::to_string(countdown_->secondsLeft()));
    settings().setBool(keys::kEnergyStoreClicked, false);
}

void EnergyPurchaseLayer::hidden() { scheduleOnce(&EnergyPurchaseLayer::offerToAskFriends, kPauseBeforeAsking); }

void EnergyPurchaseLayer::offerToAskFriends() {
    if (!controller().me().isLoggedInViaFacebook()) return;
    controller().store().setFreeEnergyPopupSource("Energy purchase Layer");
    controller().dialogs().showGetEnergyByInviteLayer();
}
