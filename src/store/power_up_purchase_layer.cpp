/*
 * Sets up the shared store box for power-ups and adds to its header an optional message and a
 * strip with the player's items. The header is laid out from the top: the title moves up, the
 * message goes below it, and the strip is centered in what is left. Each opening rebuilds the
 * tiles from the controller's inventory, while the products arrive through setProductList().
 */
#include "store/power_up_purchase_layer.h"

#include "controller/base/game_config.h"
#include "controller/economy/inventory.h"
#include "controller/game_controller.h"
#include "platform/text/lower_case.h"
#include "store/parts/inventory_tile.h"
#include "table/power_up_kinds.h"
#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"

using namespace engine;

namespace {

StoreBox::Style powerUpStoreStyle() {
    const auto putPack = [](ProductRow& row) {
        row.setPicture(Sprite::fromFile("yq_power_offer.png"), 0.85f,
                       Sprite::fromFile("yq_ui_power_ui_item_holder.png"));
    };
    return {.productKind = ProductKind::PowerUps,
            .title = "Power-Ups",
            .titleFontSize = 28,
            .headerHeightShare = 0.4f,
            .banner = {.background = makeNineSliceFromFile("yq_ui_power_ui_offer.png"),
                       .picture = Sprite::fromFile("yq_power_offer.png"),
                       .upperLineFontSize = 20,
                       .lowerLineFontSize = 22},
            .rows = ProductList::makePictureRowFactory("PowerUpPurchaseLayer",
                                                       {.upperLineFontSize = 22, .lowerLineFontSize = 24}, putPack)};
}

Ref<Node> makeTile(const PowerUpStruct& kind) {
    const std::string ownPicture = PowerUpPurchaseLayer::getSpriteForType(kind.name);
    // If getSpriteForType() finds no picture for the name, the tile takes a default from
    // powerUpKind().
    const InventoryTile::Style look{
        .background = Sprite::fromFile("yq_ui_power_ui_enventory.png"),
        .circle = Sprite::fromFile("yq_ui_power_ui_circle_inventory.png"),
        .picture = Sprite::fromFile(ownPicture.empty() ? powerUpKind("").storePicture : ownPicture),
        .countBadge = Sprite::fromFile("yq_ui_power_ui_count_inventory.png"),
        .crashLogMessage = "PowerUpPurchaseLayer::showInventory"};
    // OwnedItem gets no onUse, so the button shows the count and takes no taps, and the badge
    // waits for the downloaded picture.
    return create<InventoryTile>(look, InventoryTile::OwnedItem{kind.amount, kind.url});
}

}  // namespace

std::string PowerUpPurchaseLayer::getSpriteForType(const std::string& name) {
    // Lower case makes the lookup independent of capital letters in the name.
    const std::string kind = quobi::toLowerCase(name);
    return isKnownPowerUp(kind) ? powerUpKind(kind).storePicture : "";
}

PowerUpPurchaseLayer::PowerUpPurchaseLayer()
    : SlidePanelOf({.playsHideSound = false}), storeBox_(create<StoreBox>(powerUpStoreStyle(), contentSize())) {
    addChild(storeBox_);
    setBox(storeBox_, storeBox_->restingY());

    Node& header = storeBox_->header();
    // If there is no message and the title's lower edge is at 200, the strip's center is at 100.
    const float room = addMessageAndGetFreeHeight(storeBox_->layOutTitleAtTop());
    inventoryStrip_ = put(header, create<InventoryStrip>(header.width()), {header.width() / 2, room / 2});
}

float PowerUpPurchaseLayer::addMessageAndGetFreeHeight(float top) {
    const std::string& message = controller().config().configValues().powerUpStoreMessage;
    if (message.empty()) return top;
    Node& header = storeBox_->header();
    const auto bar = makeNineSlice("yq_ui_shop_timer_left.png", {0.95f * header.width(), 0});
    // With top at 200 and a bar 40 high, the bar's center is at 200 - 16 - 20 = 164, and its lower
    // edge, which is returned, is at 144.
    put(header, bar, {header.width() / 2, top - 16 - bar->height() / 2});
    const auto messageLabel = putInCenter(*bar, makeParagraph("", fonts::kBold, 27, colors::white, 0));
    // The text stays half the bar's height away from each end: a bar of 500 by 40 leaves 460 by
    // 36.
    setFittedText(*messageLabel, message, 27, {bar->width() - bar->height(), 0.9f * bar->height()});
    return bar->bounds().y;
}

void PowerUpPurchaseLayer::setProductList(SharedProducts products) {
    storeBox_->setProductList(*products);
    showFeaturedProduct(*storeBox_);
}

void PowerUpPurchaseLayer::showInventory() {
    std::vector<Ref<Node>> tiles;
    for (const PowerUpStruct& kind : controller().inventory().getPowerUpInventory()) tiles.push_back(makeTile(kind));
    inventoryStrip_->setTiles(tiles);
}

void PowerUpPurchaseLayer::onShow(bool isReopened) {
    showInventory();
    if (isReopened) storeBox_->reloadProductList();
}

void PowerUpPurchaseLayer::showCloseButton() {
    // A second call must not add another button.
    if (closeButton_) return;
    Node& header = storeBox_->header();
    closeButton_ = putButton(header, makeButton("cross_btn.png", [this] { backButton(); }), header.at(1, 1));
}
