#pragma once

#include "engine/scene/layer.h"
#include "engine/widgets/menu_item.h"

// Holds items that can be tapped: addChild(create<Menu>(play, quit)). Its origin is its lower left corner.
// Its own touch listener claims and swallows a touch on an item; removeListeners() takes it away, and the
// four touch functions can then be called by others.
namespace engine {

class Menu : public Layer {
public:
    template <typename... Items>
    explicit Menu(const Ref<Items>&... items) : Menu(std::vector<Ref<Node>>{items...}) {}
    explicit Menu(std::vector<Ref<Node>> items);

    // Disabling also lets go of the item under the finger, which would else be tapped if it is enabled again in time.
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }

    // Side by side, centred on the menu's origin.
    void alignInRow(float gap);

    bool touchBegan(Touch& touch);
    void touchMoved(Touch& touch);
    void touchEnded(Touch& touch);
    void touchCancelled(Touch& touch);

    void leave() override;

private:
    MenuItem* itemAt(Vec2 worldPoint) const;
    void letGo();
    bool enabled_ = true;
    Ref<MenuItem> touched_;
};

}  // namespace engine
