#pragma once

#include "engine/core/callback.h"
#include "engine/scene/node.h"

// An item of a menu that can be tapped: create<MenuItem>(Sprite::fromFrame("play.png"), [this] { play(); }). Each new
// normal picture sets the size of the item. The lower left corner of every picture is placed on that of the item. The
// item can have other children, which it does not move.
namespace engine {

class MenuItem : public Node {
public:
    // A function that takes the tapped item as a parameter, or no parameter.
    using Handler = engine::Callback<MenuItem&>;

    explicit MenuItem(Ref<Node> normalPicture = nullptr, Handler onActivated = {});
    MenuItem(Ref<Node> normalPicture, Ref<Node> pressedPicture, Handler onActivated);
    MenuItem(Ref<Node> normalPicture, Ref<Node> pressedPicture, Ref<Node> disabledPicture, Handler onActivated);

    // Without a pressed or disabled picture the item shows the normal one.
    void setNormalPicture(Ref<Node> picture);
    void setPressedPicture(Ref<Node> picture);
    void setDisabledPicture(Ref<Node> picture);
    const Ref<Node>& normalPicture() const { return normalPicture_; }

    // Calls the handler if the item is enabled.
    void activate();
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }
    void setPressed(bool pressed);
    bool isPressed() const { return isPressed_; }

    // Also colours the current pictures, but not other children or pictures that are set later.
    void setColor(Color color) override;

private:
    void replacePicture(Ref<Node>& current, Ref<Node> picture);
    void updatePicture();

    Ref<Node> normalPicture_;
    Ref<Node> pressedPicture_;
    Ref<Node> disabledPicture_;
    Handler onActivated_;
    bool enabled_ = true;
    bool isPressed_ = false;
};

}  // namespace engine
