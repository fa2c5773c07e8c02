#pragma once

#include "engine/core/handler.h"
#include "engine/scene/node.h"

// One thing to tap in a menu: create<MenuItem>(Sprite::fromFrame("play.png"), [this] { play(); }).
// It takes the size of each normal picture it is given. Pictures lie with their lower left corner on the
// item's; other children are the caller's.
namespace engine {

class MenuItem : public Node {
public:
    // Gets the item as sender, if it wants it.
    using Handler = engine::Handler<MenuItem&>;

    explicit MenuItem(Ref<Node> normal = nullptr, Handler whenActivated = {});
    MenuItem(Ref<Node> normal, Ref<Node> pressed, Handler whenActivated);
    MenuItem(Ref<Node> normal, Ref<Node> pressed, Ref<Node> disabled, Handler whenActivated);

    // Where one is missing, the normal picture shows.
    void setNormalPicture(Ref<Node> picture);
    void setPressedPicture(Ref<Node> picture);
    void setDisabledPicture(Ref<Node> picture);
    const Ref<Node>& normalPicture() const { return normal_; }

    void setHandler(Handler whenActivated) { whenActivated_ = std::move(whenActivated); }
    // Calls the handler when the item is enabled.
    void activate();
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }
    void setPressed(bool pressed);
    bool isPressed() const { return isPressed_; }

    // Also for the pictures it has now, not for labels or for pictures given later.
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
