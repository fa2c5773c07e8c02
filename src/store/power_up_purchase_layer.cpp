#include "store/power_up_purchase_layer.h"

#include "controller/base/game_config.h"
#include "controller/economy/inventory.h"
#include "controller/game_controller.h"
#include "platform/text/lower_case.h"
#include "store/parts/inventory_tile.h"
#include "table/power_up_kinds.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

StoreBox::Look powerUpStoreLook() {
    const auto putPack = [](ProductRow& row) {
        row.setPicture(Sprite::fromFile("yq_power_offer.png"), 0.85f,
                       Sprite::fromFile("yq_ui_power_ui_item_holder.png"));
    };
    return {.goods = Goods::PowerUps,
            .title = "Power-Ups",
            .titleSize = 28,
            .headerShare = 0.4f,
            .banner = {.ground = makeNineSliceOfFile("yq_ui_power_ui_offer.png"),
                       .picture = Sprite::fromFile("yq_power_offer.png"),
                       .upperSize = 20,
                       .lowerSize = 22},
            .rows = ProductList::picturedRows("PowerUpPurchaseLayer", {.upperSize = 22, .lowerSize = 24}, putPack)};
}

Ref<Node> makeTile(const PowerUpStruct& kind) {
    const std::string ownPicture = PowerUpPurchaseLayer::getSpriteForType(kind.name);
    const InventoryTile::Look look{
        .ground = Sprite::fromFile("yq_ui_power_ui_enventory.png"),
        .circle = Sprite::fromFile("yq_ui_power_ui_circle_inventory.png"),
        .picture = Sprite::fromFile(ownPicture.empty() ? powerUpKind("").storePicture : ownPicture),
        .badge = Sprite::fromFile("yq_ui_power_ui_count_inventory.png"),
        .breadcrumb = "PowerUpPurchaseLayer::showInventory"};
    return create<InventoryTile>(look, InventoryTile::Item{kind.amount, kind.url});
}

}  // namespace

std::string PowerUpPurchaseLayer::getSpriteForType(const std::string& name) {
    const std::string kind = quobi::lowerCase(name);
    return isKnownPowerUp(kind) ? powerUpKind(kind).storePicture : "";
}

PowerUpPurchaseLayer::PowerUpPurchaseLayer()
    : SlidePanelOf({.soundsOnHide = false}), panel_(create<StoreBox>(powerUpStoreLook(), contentSize())) {
    addChild(panel_);
    setBox(panel_, panel_->restingY());

    Node& header = panel_->header();
    const float room = addMessage(panel_->raiseTitle());
    inventoryStrip_ = put(header, create<InventoryStrip>(header.width()), {header.width() / 2, room / 2});
}

float PowerUpPurchaseLayer::addMessage(float top) {
    const std::string& message = controller().config().configValues().powerUpStoreMessage;
    if (message.empty()) return top;
    Node& header = panel_->header();
    const auto bar = makeNineSlice("yq_ui_shop_timer_left.png", {0.95f * header.width(), 0});
    put(header, bar, {header.width() / 2, top - 16 - bar->height() / 2});
    const auto messageLabel = putInMiddle(*bar, makeLabel(message, fonts::kBold, 27));
    shrinkToWidth(*messageLabel, bar->width() - bar->height());
    return bar->bounds().y;
}

void PowerUpPurchaseLayer::setProductList(SharedProducts products) {
    panel_->setProductList(*products);
    describeFeatured(*panel_);
}

void PowerUpPurchaseLayer::showInventory() {
    std::vector<Ref<Node>> tiles;
    for (const PowerUpStruct& kind : controller().inventory().getPowerUpInventory()) tiles.push_back(makeTile(kind));
    inventoryStrip_->setTiles(tiles);
}

void PowerUpPurchaseLayer::showing(bool again) {
    showInventory();
    if (again) panel_->reloadList();
}

void PowerUpPurchaseLayer::showCloseButton() {
    if (closeButton_) return;
    Node& header = panel_->header();
    closeButton_ = putButton(header, makeButton("cross_btn.png", [this] { backButton(); }), header.at(1, 1));
}
