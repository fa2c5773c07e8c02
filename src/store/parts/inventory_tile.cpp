/*
 * Keeps a local count of one item and shows it on a badge and a button. The constructor builds the
 * nodes, writes the count and starts the picture download. With a handler, a tap on the button
 * runs it and then lowers the count; without one, the menu is disabled.
 */
#include "store/parts/inventory_tile.h"

#include <algorithm>

#include "platform/text/read_number.h"
#include "store/parts/store_picture.h"
#include "store/parts/store_touches.h"
#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kGap = 10;
constexpr ButtonScales kButtonScales{.normal = 0.6f, .pressed = 0.55f};
}  // namespace

InventoryTile::InventoryTile(const Style& style, const OwnedItem& ownedItem)
    : itemCount_(std::max<std::int64_t>(quobi::readInt64(ownedItem.amount), 0)), onUse_(ownedItem.onUse) {
    setContentSize(style.background->contentSize());
    putInCenter(*this, style.background);

    const auto circle = put(*this, style.circle, {width() / 2, height() - kGap - style.circle->height() / 2});
    const auto picture = putInCenter(*circle, create<StorePicture>(style.picture, style.crashLogMessage));
    countBadge_ = put(*circle, style.countBadge, circle->at(1, 0.25f));
    countBadge_->setVisible(onUse_ != nullptr);
    countLabel_ = putInCenter(*countBadge_, makeLabel("", fonts::kBold, 30));

    addUseButton({width() / 2, circle->bounds().y / 2});
    // Needs the button and its label, so it comes after addUseButton().
    updateCountLabels();
    // The callback may run before load() returns, so the badge must already exist and have its
    // first visibility by then.
    picture->load(ownedItem.pictureUrl, [this] { countBadge_->setVisible(true); });
}

void InventoryTile::addUseButton(Vec2 position) {
    useButton_ = makeButton("yq_ui_shop_ui_holder_btn.png", [this] { useButtonCallback(); });
    useButton_->setScale(kButtonScales.normal);
    useButton_->setPosition(position);
    useButtonLabel_ = putCaption(*useButton_, makeLabel("Use", fonts::kBold, 40));
    const auto menu = put(*this, create<Menu>(useButton_));
    // useButtonCallback() calls onUse_ without a check, and an empty std::function throws when
    // called, so there must be no taps without a handler.
    menu->setEnabled(onUse_ != nullptr);
    acceptTouchesOnStoreMenu(*menu, kButtonScales);
}

void InventoryTile::useButtonCallback() {
    onUse_();
    updateScrollView();
}

// Reduces the count without waiting for the server's reply. If the server rejects the use, the controller updates the
// store, which then shows the previous count again.
void InventoryTile::updateScrollView() {
    // The count does not fall below 0, because the button is disabled at 0: a tap at 1 leaves 0
    // and turns the button grey.
    --itemCount_;
    updateCountLabels();
}

void InventoryTile::updateCountLabels() {
    const std::string count = std::to_string(itemCount_);
    countLabel_->setString(count);
    shrinkToWidth(*countLabel_, 0.75f * countBadge_->width());
    if (!onUse_) {
        useButtonLabel_->setString(count);
        shrinkToWidth(*useButtonLabel_, 0.88f * useButton_->width());
    }
    useButton_->setEnabled(itemCount_ > 0);
    useButton_->setColor(itemCount_ > 0 ? colors::white : colors::grey);
}
