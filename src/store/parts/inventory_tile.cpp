#include "store/parts/inventory_tile.h"

#include <algorithm>

#include "platform/text/read_number.h"
#include "store/parts/store_picture.h"
#include "store/parts/store_touches.h"
#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kGap = 10;
constexpr PressScales kButtonScales{.resting = 0.6f, .pressed = 0.55f};
}  // namespace

InventoryTile::InventoryTile(const Look& look, const Item& item)
    : count_(std::max<std::int64_t>(quobi::readLongNumber(item.amount), 0)), use_(item.use) {
    setContentSize(look.ground->contentSize());
    putInMiddle(*this, look.ground);

    const auto circle = put(*this, look.circle, {width() / 2, height() - kGap - look.circle->height() / 2});
    const auto picture = putInMiddle(*circle, create<StorePicture>(look.picture, look.breadcrumb));
    badge_ = put(*circle, look.badge, circle->at(1, 0.25f));
    badge_->setVisible(use_ != nullptr);
    countLabel_ = putInMiddle(*badge_, makeLabel("", fonts::kBold, 30));

    addButton({width() / 2, circle->bounds().y / 2});
    showCount();
    picture->load(item.pictureAddress, [this] { badge_->setVisible(true); });
}

void InventoryTile::addButton(Vec2 position) {
    button_ = makeButton("yq_ui_shop_ui_holder_btn.png", [this] { useButtonCallback(); });
    button_->setScale(kButtonScales.resting);
    button_->setPosition(position);
    caption_ = putOnFace(*button_, makeLabel("Use", fonts::kBold, 40));
    const auto menu = put(*this, create<Menu>(button_));
    menu->setEnabled(use_ != nullptr);
    acceptTouchesOnStoreMenu(*menu, kButtonScales);
}

void InventoryTile::useButtonCallback() {
    use_();
    updateScrollView();
}

// Reduces the count immediately. The next inventory list from the server corrects the count if necessary.
void InventoryTile::updateScrollView() {
    --count_;
    showCount();
}

void InventoryTile::showCount() {
    const std::string count = std::to_string(count_);
    countLabel_->setString(count);
    shrinkToWidth(*countLabel_, 0.75f * badge_->width());
    if (!use_) {
        caption_->setString(count);
        shrinkToWidth(*caption_, 0.88f * button_->width());
    }
    button_->setEnabled(count_ > 0);
    button_->setColor(count_ > 0 ? colors::white : colors::grey);
}
