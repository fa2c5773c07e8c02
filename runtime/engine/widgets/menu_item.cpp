#include "engine/widgets/menu_item.h"

namespace engine {
namespace {

// The z of the pictures. It keeps them behind the other children of the item, such as labels, even if a picture is set
// later.
constexpr int kBehindOthers = -1;

}  // namespace

MenuItem::MenuItem(Ref<Node> normalPicture, Handler onActivated)
    : MenuItem(std::move(normalPicture), nullptr, nullptr, std::move(onActivated)) {}

MenuItem::MenuItem(Ref<Node> normalPicture, Ref<Node> pressedPicture, Handler onActivated)
    : MenuItem(std::move(normalPicture), std::move(pressedPicture), nullptr, std::move(onActivated)) {}

MenuItem::MenuItem(Ref<Node> normalPicture, Ref<Node> pressedPicture, Ref<Node> disabledPicture, Handler onActivated)
    : onActivated_(std::move(onActivated)) {
    setAnchor({0.5f, 0.5f});
    setOpacityAffectsChildren(true);
    setNormalPicture(std::move(normalPicture));
    setPressedPicture(std::move(pressedPicture));
    setDisabledPicture(std::move(disabledPicture));
}

void MenuItem::setNormalPicture(Ref<Node> picture) {
    if (picture) setContentSize(picture->contentSize());
    replacePicture(normalPicture_, std::move(picture));
}

void MenuItem::setPressedPicture(Ref<Node> picture) { replacePicture(pressedPicture_, std::move(picture)); }

void MenuItem::setDisabledPicture(Ref<Node> picture) { replacePicture(disabledPicture_, std::move(picture)); }

void MenuItem::replacePicture(Ref<Node>& current, Ref<Node> picture) {
    const Ref<Node> former = std::exchange(current, picture);
    if (former && former != normalPicture_ && former != pressedPicture_ && former != disabledPicture_)
        removeChild(former);
    if (picture) {
        // Places the lower left corner of the picture on that of the item, regardless of the picture's anchor.
        picture->setAnchorAffectsPosition(false);
        picture->setPosition({});
        if (picture->parent() != this) addChild(picture, kBehindOthers);
    }
    updatePicture();
}

void MenuItem::updatePicture() {
    const Ref<Node>& special = !enabled_ ? disabledPicture_ : isPressed_ ? pressedPicture_ : normalPicture_;
    const Ref<Node>& shown = special ? special : normalPicture_;
    for (const auto& picture : {normalPicture_, pressedPicture_, disabledPicture_}) {
        if (picture) picture->setVisible(picture == shown);
    }
}

void MenuItem::activate() {
    if (!enabled_ || !onActivated_) return;
    // Keeps the item and its handler alive, because the handler may remove this item or set another handler.
    const Ref<MenuItem> kept = this;
    const Handler handler = onActivated_;
    handler(*this);
}

void MenuItem::setEnabled(bool enabled) {
    enabled_ = enabled;
    updatePicture();
}

void MenuItem::setPressed(bool pressed) {
    isPressed_ = pressed;
    updatePicture();
}

void MenuItem::setColor(Color color) {
    Node::setColor(color);
    for (const auto& picture : {normalPicture_, pressedPicture_, disabledPicture_}) {
        if (picture) picture->setColor(color);
    }
}

}  // namespace engine
