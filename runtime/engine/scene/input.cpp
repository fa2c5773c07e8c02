#include "engine/scene/input.h"

#include <algorithm>
#include <cmath>

#include "engine/device/device_clock.h"
#include "engine/drawing/drawing_order.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

// A second tap counts as part of a double tap within this time and distance.
constexpr double kSecondsBetweenTaps = 0.3;
constexpr float kPointsBetweenTaps = 80;

// Returns the panel, dialog or similar node that contains `node`. It is a child of the main layer or of the scene.
const Node* panelOf(const Node& node) {
    const Node* panel = &node;
    while (panel->parent() && panel->parent() != mainLayer() && panel->parent()->parent()) panel = panel->parent();
    return panel;
}

bool isTouchAllowed(const Node& node, Vec2 worldPoint) {
    for (const Node* above = node.parent(); above; above = above->parent()) {
        if (above->clipsTouches() && !above->containsPoint(worldPoint)) return false;
    }
    return true;
}

}  // namespace

template <typename Kind>
bool Input::AttachedListener<Kind>::isStillAttached() const {
    return listener->node() == node && node->isOnStage() && node->stageEntryCount_ == stageEntryCount;
}

template <typename Kind>
std::vector<Input::AttachedListener<Kind>> Input::findListeners() {
    std::vector<AttachedListener<Kind>> found;
    const Scene* scene = director().runningScene();
    if (!scene) return found;
    const DrawingOrder order(*scene);
    for (auto item = order.items().rbegin(); item != order.items().rend(); ++item) {
        for (const auto& listener : item->node->listeners()) {
            if (auto* kind = as<Kind>(listener)) found.push_back({kind, item->node, item->node->stageEntryCount_});
        }
    }
    return found;
}

bool Input::isSecondTapOnRemovedNode(Vec2 point) const {
    const Vec2 distance = point - touch_.location_;
    if (std::abs(unixTime() - lastTouchEndUnixTime_) > kSecondsBetweenTaps) return false;
    if (lastTouchedPanels_.empty() || std::hypot(distance.x, distance.y) > kPointsBetweenTaps) return false;
    return std::ranges::none_of(lastTouchedPanels_,
                                [](const auto& part) { return part && part->isOnStage() && part->isVisibleInTree(); });
}

void Input::onTouchBegan(Vec2 point) {
    if (isTouching_ || director().hasPendingScene() || isSecondTapOnRemovedNode(point)) return;
    if (textInputTarget_) textInputTarget_->onTouchBegan(point);
    isTouching_ = true;
    lastTouchedPanels_.clear();
    touch_ = Touch();
    touch_.location_ = touch_.previousLocation_ = touch_.startLocation_ = point;
    offerTouchToListeners();
}

void Input::offerTouchToListeners() {
    for (const Claimer& attached : findListeners<TouchListener>()) {
        if (!attached.isStillAttached() || !attached.node->isVisibleInTree() || !attached.listener->began) continue;
        if (!isTouchAllowed(*attached.node, touch_.location_)) continue;
        const Ref<Node> kept = attached.listener->node();
        touch_.target_ = kept.get();
        // Computed before the call, because the listener may remove the node.
        const Weak<const Node> panel = panelOf(*kept);
        const bool claimed = attached.listener->began(touch_);
        if (claimed) lastTouchedPanels_.push_back(panel);
        if (!isTouching_) return;  // the listener has cancelled the touch
        if (claimed) claimers_.push_back(attached);
        if (std::exchange(touch_.isClaimedExclusively_, false)) return cancelOtherClaimers(attached);
        if (touch_.stopped_ || (claimed && attached.listener->swallowsTouches)) return;
    }
}

bool Input::notify(const Claimer& claimer, TouchFunction function) {
    if (!claimer.isStillAttached()) return false;
    const Ref<Node> kept = claimer.listener->node();
    touch_.target_ = kept.get();
    if (const auto& handler = (*claimer.listener).*function) handler(touch_);
    return true;
}

void Input::onTouchMoved(Vec2 point) {
    if (!isTouching_) return;
    touch_.previousLocation_ = std::exchange(touch_.location_, point);
    const auto present = claimers_;
    for (const Claimer& claimer : present) {
        notify(claimer, &TouchListener::moved);
        if (!isTouching_) return;
        if (std::exchange(touch_.isClaimedExclusively_, false)) return cancelOtherClaimers(claimer);
    }
}

void Input::onTouchEnded(Vec2 point) {
    if (!isTouching_) return;
    touch_.previousLocation_ = std::exchange(touch_.location_, point);
    finishTouch(director().hasPendingScene() ? &TouchListener::cancelled : &TouchListener::ended);
}

void Input::cancelTouch() {
    if (isTouching_) finishTouch(&TouchListener::cancelled);
}

void Input::finishTouch(TouchFunction finalHandler) {
    isTouching_ = false;
    lastTouchEndUnixTime_ = unixTime();
    for (const Claimer& claimer : std::exchange(claimers_, {})) {
        notify(claimer, finalHandler);
        if (std::exchange(touch_.isClaimedExclusively_, false)) finalHandler = &TouchListener::cancelled;
    }
}

void Input::cancelOtherClaimers(const Claimer& winner) {
    for (const Claimer& claimer : std::exchange(claimers_, {winner})) {
        if (claimer.listener != winner.listener) notify(claimer, &TouchListener::cancelled);
    }
}

void Input::onWheelTurned(Vec2 worldPoint, float scrollDistance) {
    if (isTouching_) return;
    for (const auto& attached : findListeners<WheelListener>()) {
        if (!attached.isStillAttached() || !attached.node->isVisibleInTree() ||
            !isTouchAllowed(*attached.node, worldPoint))
            continue;
        const Ref<Node> kept = attached.listener->node();
        if (attached.listener->turned && attached.listener->turned(worldPoint, scrollDistance)) return;
    }
}

void Input::onKeyReleased(int keyCode) {
    if (director().hasPendingScene() || (textInputTarget_ && keyCode != kBackKey)) return;
    KeyEvent key(keyCode);
    for (const auto& attached : findListeners<KeyListener>()) {
        if (!attached.isStillAttached() || !attached.node->isVisibleInTree() || !attached.listener->released) continue;
        const Ref<Node> kept = attached.listener->node();
        key.target_ = kept.get();
        attached.listener->released(key);
        if (key.isStopped()) return;
    }
}

void Input::onTextTyped(std::string_view text) {
    if (textInputTarget_) textInputTarget_->onTextTyped(text);
}

void Input::onEditKeyPressed(EditKey key) {
    if (textInputTarget_) textInputTarget_->onEditKeyPressed(key);
}

}  // namespace engine
