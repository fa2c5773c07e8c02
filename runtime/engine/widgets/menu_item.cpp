#include "engine/widgets/menu_item.h"

namespace engine {
namespace {

// The z of the pictures. It keeps them behind the other children of the item, such as labels, even if a picture is set
// later.
constexpr int kBehindOthers = -1;

}  // namespace

MenuItem::MenuItem(Ref<Node> normal, Handler whenActivated)
    : MenuItem(std::move(normal), nullptr, nullptr, std::move(whenActivated)) {}

MenuItem::MenuItem(Ref<Node> normal, Ref<Node> pressed, Handler whenActivated)
    : MenuItem(std::move(normal), std::move(pressed), nullptr, std::move(whenActivated)) {}

MenuItem::MenuItem(Ref<Node> normal, Ref<Node> pressed, Ref<Node> disabled, Handler whenActivated)
    : whenActivated_(std::move(whenActivated)) {
    setAnchor({0.5f, 0.5f});
    setPassesOpacity(true);
    setNormalPicture(std::move(normal));
    setPressedPicture(std::move(pressed));
    setDisabledPicture(std::move(disabled));
}

void MenuItem::setNormalPicture(Ref<Node> picture) {
    if (picture) setContentSize(picture->contentSize());
    exchangePicture(normal_, std::move(picture));
}

void MenuItem::setPressedPicture(Ref<Node> picture) { exchangePicture(pressed_, std::move(picture)); }

void MenuItem::setDisabledPicture(Ref<Node> picture) { exchangePicture(disabled_, std::move(picture)); }

void MenuItem::exchangePicture(Ref<Node>& place, Ref<Node> picture) {
    const Ref<Node> former = std::exchange(place, picture);
    if (former && former != normal_ && former != pressed_ && former != disabled_) removeChild(former);
    if (picture) {
        // Places the lower left corner of the picture on that of the item, regardless of the picture's anchor.
        picture->setAnchorCounts(false);
        picture->setPosition({});
        if (picture->parent() != this) addChild(picture, kBehindOthers);
    }
    showPicture();
}

void MenuItem::showPicture() {
    const Ref<Node>& special = !enabled_ ? disabled_ : isPressed_ ? pressed_ : normal_;
    const Ref<Node>& shown = special ? special : normal_;
    for (const auto& picture : {normal_, pressed_, disabled_}) {
        if (picture) picture->setVisible(picture == shown);
    }
}

void MenuItem::activate() {
    if (!enabled_ || !whenActivated_) return;
    // Keeps the item and its handler alive, because the handler may remove this item or set another handler.
    const Ref<MenuItem> kept = this;
    const Handler handler = whenActivated_;
    handler(*this);
}

void MenuItem::setEnabled(bool enabled) {
    enabled_ = enabled;
    showPicture();
}

void MenuItem::setPressed(bool pressed) {
    isPressed_ = pressed;
    showPicture();
}

void MenuItem::setColor(Color color) {
    Node::setColor(color);
    for (const auto& picture : {normal_, pressed_, disabled_}) {
        if (picture) picture->setColor(color);
    }
}

}  // namespace engine
