#include "engine/scene/node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/device/device_log.h"
#include "engine/drawing/canvas.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

bool isBelow(const Node* node, const Node& ancestor) {
    while (node && node != &ancestor) node = node->parent();
    return node != nullptr;
}

// Inserts the node after its siblings with the same z, so that it is drawn over them.
void insertByZ(std::vector<Ref<Node>>& siblings, const Ref<Node>& node) {
    siblings.insert(std::ranges::upper_bound(siblings, node->z(), {}, &Node::z), node);
}

}  // namespace

std::uint64_t newDrawingRevision() {
    static std::uint64_t last = 0;
    return ++last;
}

Node::~Node() {
    stopActions();
    unscheduleAll();
    removeListeners();
    for (const auto& child : children_) child->parent_ = nullptr;
}

void Node::addChild(Ref<Node> child, int z) {
    if (!child || isBelow(&childContainer(), *child)) {
        writeDeviceLog(LogPriority::Error, "engine", child ? "a node cannot hang below itself" : "no child to add");
        return;
    }
    child->removeFromParent(CleanUp::No);
    // While leaving its old parent, the child may have been added to another node, or this node may have been added
    // below the child.
    if (child->parent_ || isBelow(&childContainer(), *child)) return;
    child->z_ = z;
    childContainer().insert(child);
}

void Node::addChild(Ref<Node> child, int z, int tag) {
    if (child) child->setTag(tag);
    addChild(std::move(child), z);
}

void Node::addDirectChild(Ref<Node> child, int z) {
    child->z_ = z;
    insert(child);
}

void Node::insert(const Ref<Node>& child) {
    insertByZ(children_, child);
    child->parent_ = this;
    if (onStage_) child->onEnterStage();
}

void Node::removeChild(const Ref<Node>& child, CleanUp cleanUp) {
    if (child && child->parent_ == &childContainer()) childContainer().detachChild(child, cleanUp);
}

void Node::removeChild(int tag, CleanUp cleanUp) { removeChild(findChild(tag), cleanUp); }

void Node::removeAllChildren(CleanUp cleanUp) {
    const auto present = children();
    for (const auto& child : present) removeChild(child, cleanUp);
}

void Node::removeFromParent(CleanUp cleanUp) {
    if (parent_) parent_->detachChild(this, cleanUp);
}

void Node::detachChild(const Ref<Node> child, CleanUp cleanUp) {
    if (child->onStage_) child->onLeaveStage();
    // onLeaveStage() may already have removed the child, or added it to another parent or to this node again.
    if (child->onStage_ || (child->parent_ && child->parent_ != this)) return;
    if (cleanUp == CleanUp::Yes) child->cleanUp();
    if (child->parent_ != this) return;
    child->parent_ = nullptr;
    std::erase(children_, child);
}

void Node::cleanUp() {
    stopActions();
    unscheduleAll();
    removeListeners();
    const auto present = children_;
    for (const auto& child : present) child->cleanUp();
}

Node* Node::findChild(int tag) const {
    if (tag == kNoTag) return nullptr;
    const auto& all = children();
    const auto found = std::find_if(all.begin(), all.end(), [&](const auto& child) { return child->tag_ == tag; });
    return found == all.end() ? nullptr : found->get();
}

void Node::setZ(int z) {
    z_ = z;
    if (!parent_) return;
    const Ref<Node> kept = this;
    std::erase(parent_->children_, kept);
    insertByZ(parent_->children_, kept);
}

Transform Node::toParent() const {
    Transform transform{scale_.x, 0, 0, scale_.y, 0, 0};
    if (rotation_ != 0) {
        const float angle = rotation_ * std::numbers::pi_v<float> / 180;
        const float cosine = std::cos(angle);
        const float sine = std::sin(angle);
        transform = {cosine * scale_.x, -sine * scale_.x, sine * scale_.y, cosine * scale_.y, 0, 0};
    }
    const Vec2 pivot = anchor_ * Vec2{width(), height()};
    const Vec2 origin = position_ + (anchorAffectsPosition_ ? Vec2{} : pivot) - transform(pivot);
    transform.tx = origin.x;
    transform.ty = origin.y;
    return transform;
}

Transform Node::toWorld() const {
    Transform transform = toParent();
    for (const Node* node = parent_; node; node = node->parent_) transform = node->toParent() * transform;
    return transform;
}

bool Node::containsPoint(Vec2 worldPoint) const { return Rect({}, contentSize()).contains(toNode(worldPoint)); }

Rect Node::bounds() const { return toParent().transformedBounds(Rect({}, contentSize())); }

bool Node::isVisibleInTree() const {
    const Node* node = this;
    while (node && node->visible_) node = node->parent_;
    return !node;
}

void Node::setOpacity(int opacity) { opacity_ = static_cast<std::uint8_t>(std::clamp(opacity, 0, 255)); }

void Node::onEnterStage() {
    // An override of onEnterStage() may have removed this node before calling this base function. The node must not
    // enter the stage then.
    const bool isAttachedToStage = parent_ ? parent_->onStage_ : director().runningScene() == this;
    if (onStage_ || !isAttachedToStage) return;
    onStage_ = true;
    ++stageEntryCount_;
    stageEntryStep_ = director().stepNumber();
    const auto present = children_;
    for (const auto& child : present) {
        if (onStage_ && child->parent_ == this) child->onEnterStage();
    }
}

void Node::onLeaveStage() {
    if (!onStage_) return;
    onStage_ = false;
    const auto present = children_;
    for (const auto& child : present) {
        if (!onStage_ && child->onStage_ && child->parent_ == this) child->onLeaveStage();
    }
}

bool Node::shouldAdvance(unsigned startedInStep) const {
    const unsigned now = director().stepNumber();
    return onStage_ && stageEntryStep_ != now && startedInStep != now;
}

ActionHandle Node::run(Action action) { return director().actionPlayer().run(*this, std::move(action)); }

void Node::stopActions() { director().actionPlayer().stopActionsOf(*this); }

void Node::schedule(TimerId id, float interval, TimerFunction function) {
    scheduler().schedule(*this, std::move(id), interval, std::move(function));
}

void Node::scheduleOnce(TimerId id, float delay, TimerFunction function) {
    scheduler().scheduleOnce(*this, std::move(id), delay, std::move(function));
}

void Node::addListener(const Ref<Listener>& listener) {
    const Ref<Listener> kept = listener;
    kept->remove();
    kept->node_ = this;
    listeners_.push_back(kept);
}

void Node::removeListeners() {
    // Empties `listeners_` before the listeners are destroyed. Their functions may own other nodes, and the destructors
    // of those nodes may change `listeners_`.
    const auto removed = std::exchange(listeners_, {});
    for (const auto& listener : removed) listener->node_ = nullptr;
}

std::optional<ClipShape> Node::clipShape() const { return {}; }

void Listener::remove() {
    const Ref<Listener> kept = this;
    if (Node* node = std::exchange(node_, nullptr)) std::erase(node->listeners_, kept);
}

}  // namespace engine
