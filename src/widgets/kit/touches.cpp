#include "widgets/kit/touches.h"

#include <memory>

#include "engine/core/main_thread.h"
#include "engine/scene/director.h"
#include "widgets/kit/touch_log.h"

using namespace engine;

namespace {

// Remembers which item of a menu the finger is pressing, and activates the item when the finger is lifted.
class Press {
public:
    using ScalesOf = std::function<ButtonScales(const MenuItem&)>;

    Press(Menu& menu, ScalesOf scalesOf) : menu_(menu), scalesOf_(std::move(scalesOf)) {}

    bool begin(Touch& touch) {
        release();
        for (const auto& child : menu_.children()) {
            auto* item = as<MenuItem>(child);
            if (!item || !isUsable(*item) || !item->containsPoint(touch.location())) continue;
            item->setScale(scalesOf_(*item).pressed);
            item_ = item;
            touch.stop();
            return true;
        }
        return false;
    }

    void move(const Touch& touch) {
        if (!item_) return;
        // The tested area extends beyond the right and the upper edge of the item by 10 % of its size. So a finger near
        // these edges stays on the item when the item shrinks.
        const bool isHeld = Rect({}, item_->contentSize() * 1.1f).contains(item_->toNode(touch.location()));
        const ButtonScales scales = scalesOf_(*item_);
        item_->setScale(isHeld && isUsable(*item_) ? scales.dragged : scales.normal);
    }

    void end(const Touch& touch) {
        const Ref<MenuItem> item = release();
        if (!item || !isUsable(*item) || !item->containsPoint(touch.location())) return;
        // Ignores a second tap in the same frame. The first tap may open a dialog or change the scene, and this must
        // happen before the next tap is handled.
        if (!pendingActivation_.expired()) return;
        const auto tapped = std::make_shared<Ref<MenuItem>>(item);
        pendingActivation_ = tapped;
        performOnMainThread([tapped] {
            if ((*tapped)->isOnStage() && !director().hasPendingScene()) (*tapped)->activate();
        });
    }

    Ref<MenuItem> release() {
        if (item_) item_->setScale(scalesOf_(*item_).normal);
        return std::exchange(item_, nullptr);
    }

private:
    bool isUsable(const MenuItem& item) const {
        return menu_.isVisible() && menu_.isEnabled() && item.isVisible() && item.isEnabled();
    }

    Menu& menu_;
    ScalesOf scalesOf_;
    Ref<MenuItem> item_;
    std::weak_ptr<void> pendingActivation_;
};

}  // namespace

void acceptTouchesOnMenu(Menu& menu, ButtonScales scales) {
    acceptTouchesOnMenu(menu, [scales](const MenuItem&) { return scales; });
}

void acceptTouchesOnMenu(Menu& menu, std::function<ButtonScales(const MenuItem&)> scalesOf) {
    const auto press = std::make_shared<Press>(menu, std::move(scalesOf));
    auto touches = create<TouchListener>();
    touches->began = [press](Touch& touch) { return press->begin(touch); };
    touches->moved = [press](Touch& touch) { press->move(touch); };
    touches->ended = [press](Touch& touch) { press->end(touch); };
    touches->cancelled = [press](Touch&) { press->release(); };
    menu.removeListeners();
    menu.addListener(touches);
}

Ref<TouchListener> swallowTouches(Node& node) {
    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [](Touch& touch) {
        logTouchOn(touch.target(), touch);
        return true;
    };
    node.addListener(touches);
    return touches;
}

Ref<KeyListener> addBackKeyListener(Node& node, std::function<void()> onBackKey, KeyPropagation propagation) {
    auto listener = create<KeyListener>();
    listener->released = [onBackKey = std::move(onBackKey), propagation](KeyEvent& key) {
        if (propagation == KeyPropagation::Stop) key.stop();
        if (key.code() == kBackKey) onBackKey();
    };
    node.addListener(listener);
    return listener;
}

void swallowKeys(Node& node) {
    const auto doNothing = [] {};
    addBackKeyListener(node, doNothing, KeyPropagation::Stop);
}
