#include "engine/widgets/menu.h"

namespace engine {

Menu::Menu(std::vector<Ref<Node>> items) {
    setPassesOpacity(true);
    for (auto& item : items) addChild(std::move(item));
    auto touches = create<TouchListener>();
    touches->swallows = true;
    touches->began = [this](Touch& touch) { return touchBegan(touch); };
    touches->moved = [this](Touch& touch) { touchMoved(touch); };
    touches->ended = [this](Touch& touch) { touchEnded(touch); };
    touches->cancelled = [this](Touch& touch) { touchCancelled(touch); };
    addListener(touches);
}

void Menu::alignInRow(float gap) {
    float length = -gap;
    for (const auto& item : children()) length += item->bounds().width + gap;
    float x = -length / 2;
    for (const auto& item : children()) {
        item->setPosition({});
        const Rect bounds = item->bounds();
        item->setPosition({x - bounds.x, -bounds.middle().y});
        x += bounds.width + gap;
    }
}

void Menu::setEnabled(bool enabled) {
    enabled_ = enabled;
    if (!enabled) letGo();
}

MenuItem* Menu::itemAt(Vec2 worldPoint) const {
    for (auto child = children().rbegin(); child != children().rend(); ++child) {
        auto* item = as<MenuItem>(*child);
        if (item && item->isVisible() && item->isEnabled() && item->covers(worldPoint)) return item;
    }
    return nullptr;
}

bool Menu::touchBegan(Touch& touch) {
    if (!isVisible() || !enabled_) return false;
    touched_ = itemAt(touch.location());
    if (touched_) touched_->setPressed(true);
    return touched_ != nullptr;
}

void Menu::touchMoved(Touch& touch) {
    if (touched_) touched_->setPressed(touched_->covers(touch.location()));
}

void Menu::touchEnded(Touch& touch) {
    const Ref<MenuItem> item = std::exchange(touched_, nullptr);
    if (!item) return;
    item->setPressed(false);
    if (!enabled_ || !item->isVisible() || !item->parent() || !item->covers(touch.location())) return;
    // Claims the touch exclusively. Otherwise a list that contains the menu would also treat it as a tap on a row.
    touch.takeOver();
    item->activate();
}

void Menu::touchCancelled(Touch&) { letGo(); }

void Menu::leave() {
    // Releases the item here, because a node that leaves the stage does not receive the end of the touch.
    letGo();
    Layer::leave();
}

void Menu::letGo() {
    if (const Ref<MenuItem> item = std::exchange(touched_, nullptr)) item->setPressed(false);
}

}  // namespace engine
