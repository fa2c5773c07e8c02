#include "engine/widgets/menu.h"

namespace engine {

Menu::Menu(std::vector<Ref<Node>> items) {
    setOpacityAffectsChildren(true);
    for (auto& item : items) addChild(std::move(item));
    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [this](Touch& touch) { return onTouchBegan(touch); };
    touches->moved = [this](Touch& touch) { onTouchMoved(touch); };
    touches->ended = [this](Touch& touch) { onTouchEnded(touch); };
    touches->cancelled = [this](Touch& touch) { onTouchCancelled(touch); };
    addListener(touches);
}

void Menu::alignInRow(float gap) {
    float length = -gap;
    for (const auto& item : children()) length += item->bounds().width + gap;
    float x = -length / 2;
    for (const auto& item : children()) {
        item->setPosition({});
        const Rect bounds = item->bounds();
        item->setPosition({x - bounds.x, -bounds.center().y});
        x += bounds.width + gap;
    }
}

void Menu::setEnabled(bool enabled) {
    enabled_ = enabled;
    if (!enabled) releaseItem();
}

MenuItem* Menu::itemAt(Vec2 worldPoint) const {
    for (auto child = children().rbegin(); child != children().rend(); ++child) {
        auto* item = as<MenuItem>(*child);
        if (item && item->isVisible() && item->isEnabled() && item->containsPoint(worldPoint)) return item;
    }
    return nullptr;
}

bool Menu::onTouchBegan(Touch& touch) {
    if (!isVisible() || !enabled_) return false;
    touchedItem_ = itemAt(touch.location());
    if (touchedItem_) touchedItem_->setPressed(true);
    return touchedItem_ != nullptr;
}

void Menu::onTouchMoved(Touch& touch) {
    if (touchedItem_) touchedItem_->setPressed(touchedItem_->containsPoint(touch.location()));
}

void Menu::onTouchEnded(Touch& touch) {
    const Ref<MenuItem> item = std::exchange(touchedItem_, nullptr);
    if (!item) return;
    item->setPressed(false);
    if (!enabled_ || !item->isVisible() || !item->parent() || !item->containsPoint(touch.location())) return;
    // Claims the touch exclusively. Otherwise, if other code has passed the touch to the menu, a list behind the menu
    // could also treat it as a tap on a row.
    touch.claimExclusively();
    item->activate();
}

void Menu::onTouchCancelled(Touch&) { releaseItem(); }

void Menu::onLeaveStage() {
    // Releases the item here, because a node that leaves the stage does not receive the end of the touch.
    releaseItem();
    Layer::onLeaveStage();
}

void Menu::releaseItem() {
    if (const Ref<MenuItem> item = std::exchange(touchedItem_, nullptr)) item->setPressed(false);
}

}  // namespace engine
