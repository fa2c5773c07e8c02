#pragma once

#include "engine/scene/layer.h"
#include "engine/widgets/menu_item.h"

// Contains items that can be tapped: addChild(create<Menu>(play, quit)). Its origin is its lower left corner. Its touch
// listener claims the touches on enabled items, so that nodes behind the menu do not receive them. After
// removeListeners(), other code can pass touches to the menu by calling onTouchBegan(), onTouchMoved(), onTouchEnded()
// and onTouchCancelled().
namespace engine {

class Menu : public Layer {
public:
    template <typename... Items>
    explicit Menu(const Ref<Items>&... items) : Menu(std::vector<Ref<Node>>{items...}) {}
    explicit Menu(std::vector<Ref<Node>> items);

    // Disabling also releases the item under the finger. Otherwise it could still be tapped if the menu is enabled
    // again before the touch ends.
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }

    // Places the items side by side, centered on the menu's origin.
    void alignInRow(float gap);

    bool onTouchBegan(Touch& touch);
    void onTouchMoved(Touch& touch);
    void onTouchEnded(Touch& touch);
    void onTouchCancelled(Touch& touch);

    void onLeaveStage() override;

private:
    MenuItem* itemAt(Vec2 worldPoint) const;
    void releaseItem();
    bool enabled_ = true;
    Ref<MenuItem> touchedItem_;
};

}  // namespace engine
