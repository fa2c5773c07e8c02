#pragma once

#include "engine/core/handler.h"
#include "engine/scene/node.h"

// An item of a menu that can be tapped: create<MenuItem>(Sprite::fromFrame("play.png"), [this] { play(); }). Each new
// normal picture sets the size of the item. The lower left corner of every picture is placed on that of the item. The
// item can have other children, which it does not move.
namespace engine {

class MenuItem : public Node {
public:
    // A function that takes the tapped item as a parameter, or no parameter.
    using Handler = engine::Handler<MenuItem&>;

    explicit MenuItem(Ref<Node> normal = nullptr, Handler whenActivated = {});
    MenuItem(Ref<Node> normal, Ref<Node> pressed, Handler whenActivated);
    MenuItem(Ref<Node> normal, Ref<Node> pressed, Ref<Node> disabled, Handler whenActivated);

    // Without a pressed or disabled picture the item shows the normal one.
    void setNormalPicture(Ref<Node> picture);
    void setPressedPicture(Ref<Node> picture);
    void setDisabledPicture(Ref<Node> picture);
    const Ref<Node>& normalPicture() const { return normal_; }

    void setHandler(Handler whenActivated) { whenActivated_ = std::move(whenActivated); }
    // Calls the handler if the item is enabled.
    void activate();
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }
    void setPressed(bool pressed);
    bool isPressed() const { return isPressed_; }

    // Also colours the current pictures, but not other children or pictures that are set later.
    void setColor(Color color) override;

private:
    void exchangePicture(Ref<Node>& place, Ref<Node> picture);
    void showPicture();

    Ref<Node> normal_;
    Ref<Node> pressed_;
    Ref<Node> disabled_;
    Handler whenActivated_;
    bool enabled_ = true;
    bool isPressed_ = false;
};

}  // namespace engine
