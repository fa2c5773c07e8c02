#include "engine/scene/input.h"

#include "engine/drawing/drawing.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

bool isShown(const Listener& listener) {
    const Node* node = listener.worksWhileHidden ? listener.node()->parent() : listener.node();
    return !node || node->isShown();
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

void Input::touchBegan(Vec2 point) {
    if (touching_) return;
    if (textTaker_) textTaker_->touchBeganAt(point);
    touching_ = true;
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
        const bool claimed = hearer.listener->began(touch_);
        if (!touching_) return;  // cancelled meanwhile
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
    finishTouch(&TouchListener::ended);
}

void Input::touchCancelled() {
    if (touching_) finishTouch(&TouchListener::cancelled);
}

void Input::finishTouch(TouchFunction function) {
    touching_ = false;
    for (const Claimer& claimer : std::exchange(claimers_, {})) tell(claimer, function);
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
    if (textTaker_ && code != kBackKey) return;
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
