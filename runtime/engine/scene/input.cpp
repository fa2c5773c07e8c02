#include "engine/scene/input.h"

#include <algorithm>
#include <cmath>

#include "engine/device/device_clock.h"
#include "engine/drawing/drawing.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

// A second tap counts as part of a double tap within this time and distance.
constexpr double kSecondsBetweenTaps = 0.3;
constexpr float kPointsBetweenTaps = 80;

bool isShown(const Listener& listener) {
    const Node* node = listener.worksWhileHidden ? listener.node()->parent() : listener.node();
    return !node || node->isShown();
}

// Returns the panel, dialog or similar node that contains `node`. It is a child of the main layer or of the scene.
const Node* partOfScreen(const Node& node) {
    const Node* part = &node;
    while (part->parent() && part->parent() != mainLayer() && part->parent()->parent()) part = part->parent();
    return part;
}

bool isWithinLimits(const Node& node, Vec2 worldPoint) {
    for (const Node* above = node.parent(); above; above = above->parent()) {
        if (above->limitsTouches() && !above->covers(worldPoint)) return false;
    }
    return true;
}

}  // namespace

template <typename Kind>
bool Input::Hearer<Kind>::isStillThere() const {
    return listener->node() == node && node->isOnStage() && node->stays_ == stay;
}

template <typename Kind>
std::vector<Input::Hearer<Kind>> Input::hearers() {
    std::vector<Hearer<Kind>> found;
    const Scene* scene = director().runningScene();
    if (!scene) return found;
    const DrawingOrder order(*scene, DrawingOrder::Hidden::Kept);
    for (auto drawn = order.nodes().rbegin(); drawn != order.nodes().rend(); ++drawn) {
        for (const auto& listener : drawn->node->listeners()) {
            if (auto* kind = as<Kind>(listener)) found.push_back({kind, drawn->node, drawn->node->stays_});
        }
    }
    return found;
}

bool Input::isSecondTapOnWhatHasGone(Vec2 point) const {
    const Vec2 way = point - touch_.location_;
    if (std::abs(currentTime() - lastTouchEnded_) > kSecondsBetweenTaps) return false;
    if (lastTouched_.empty() || std::hypot(way.x, way.y) > kPointsBetweenTaps) return false;
    return std::ranges::none_of(lastTouched_,
                                [](const auto& part) { return part && part->isOnStage() && part->isShown(); });
}

void Input::touchBegan(Vec2 point) {
    if (touching_ || director().isSceneWaiting() || isSecondTapOnWhatHasGone(point)) return;
    if (textTaker_) textTaker_->touchBeganAt(point);
    touching_ = true;
    lastTouched_.clear();
    touch_ = Touch();
    touch_.location_ = touch_.previous_ = touch_.start_ = point;
    offerTouch();
}

void Input::offerTouch() {
    for (const Claimer& hearer : hearers<TouchListener>()) {
        if (!hearer.isStillThere() || !isShown(*hearer.listener) || !hearer.listener->began) continue;
        if (!isWithinLimits(*hearer.node, touch_.location_)) continue;
        const Ref<Node> kept = hearer.listener->node();
        touch_.target_ = kept.get();
        // Computed before the call, because the listener may remove the node.
        const Weak<const Node> part = partOfScreen(*kept);
        const bool claimed = hearer.listener->began(touch_);
        if (claimed) lastTouched_.push_back(part);
        if (!touching_) return;  // the listener has cancelled the touch
        if (claimed) claimers_.push_back(hearer);
        if (std::exchange(touch_.takenOver_, false)) return cancelOthers(hearer);
        if (touch_.stopped_ || (claimed && hearer.listener->swallows)) return;
    }
}

bool Input::tell(const Claimer& claimer, TouchFunction function) {
    if (!claimer.isStillThere()) return false;
    const Ref<Node> kept = claimer.listener->node();
    touch_.target_ = kept.get();
    if (const auto& handler = (*claimer.listener).*function) handler(touch_);
    return true;
}

void Input::touchMoved(Vec2 point) {
    if (!touching_) return;
    touch_.previous_ = std::exchange(touch_.location_, point);
    const auto present = claimers_;
    for (const Claimer& claimer : present) {
        tell(claimer, &TouchListener::moved);
        if (!touching_) return;
        if (std::exchange(touch_.takenOver_, false)) return cancelOthers(claimer);
    }
}

void Input::touchEnded(Vec2 point) {
    if (!touching_) return;
    touch_.previous_ = std::exchange(touch_.location_, point);
    finishTouch(director().isSceneWaiting() ? &TouchListener::cancelled : &TouchListener::ended);
}

void Input::touchCancelled() {
    if (touching_) finishTouch(&TouchListener::cancelled);
}

void Input::finishTouch(TouchFunction function) {
    touching_ = false;
    lastTouchEnded_ = currentTime();
    for (const Claimer& claimer : std::exchange(claimers_, {})) {
        tell(claimer, function);
        if (std::exchange(touch_.takenOver_, false)) function = &TouchListener::cancelled;
    }
}

void Input::cancelOthers(const Claimer& winner) {
    for (const Claimer& claimer : std::exchange(claimers_, {winner})) {
        if (claimer.listener != winner.listener) tell(claimer, &TouchListener::cancelled);
    }
}

void Input::wheelTurned(Vec2 point, float points) {
    if (touching_) return;
    for (const auto& hearer : hearers<WheelListener>()) {
        if (!hearer.isStillThere() || !isShown(*hearer.listener) || !isWithinLimits(*hearer.node, point)) continue;
        const Ref<Node> kept = hearer.listener->node();
        if (hearer.listener->turned && hearer.listener->turned(point, points)) return;
    }
}

void Input::keyReleased(int code) {
    if (director().isSceneWaiting() || (textTaker_ && code != kBackKey)) return;
    Key key(code);
    for (const auto& hearer : hearers<KeyListener>()) {
        if (!hearer.isStillThere() || !isShown(*hearer.listener) || !hearer.listener->released) continue;
        const Ref<Node> kept = hearer.listener->node();
        key.target_ = kept.get();
        hearer.listener->released(key);
        if (key.isStopped()) return;
    }
}

void Input::typed(std::string_view text) {
    if (textTaker_) textTaker_->typed(text);
}

void Input::pressed(EditKey key) {
    if (textTaker_) textTaker_->pressed(key);
}

}  // namespace engine
