/*
 * Answers questions about the running scene by walking its drawing order backwards, so that the
 * frontmost match comes first. The searches share findNodes() and differ in the predicate:
 * isInView() for what a player could see, or every drawn node when looking for lists and classes.
 * Further helpers count scene objects and build views on an offscreen window that differ in when
 * they draw. Returned node pointers are not owned and hold only while the scene keeps the nodes.
 */
#include "screens/on_screen.h"

#include <SDL2/SDL_hints.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/drawing/drawing_order.h"
#include "engine/engine.h"

using namespace engine;

namespace on_screen {
namespace {

// Only the center decides, so a node may stick out of the screen. On a screen 640 wide, a picture
// 100 wide counts with its left edge at 580 (center 630), but not at 600 (center 650).
bool isInView(const DrawItem& drawn) {
    const Size size = drawn.node->contentSize();
    const Rect bounds = drawn.toWorld.transformedBounds(Rect({}, size));
    // A node without an area must be rejected here, because its center could still lie on the
    // screen.
    if (drawn.tint.a == 0 || bounds.width <= 0 || bounds.height <= 0) return false;
    // With nested lists, the center has to be inside each clipping ancestor. The node's own
    // clipping does not matter.
    for (const Node* above = drawn.node->parent(); above; above = above->parent()) {
        if (above->clipsTouches() && !above->containsPoint(bounds.center())) return false;
    }
    return Rect({}, visibleSize()).contains(bounds.center());
}

// Returns the matching nodes of the running scene, the frontmost first.
std::vector<Node*> findNodes(bool (*matches)(const DrawItem&)) {
    std::vector<Node*> nodes;
    if (const Scene* scene = director().runningScene()) {
        const DrawingOrder order(*scene);
        for (auto drawn = order.items().rbegin(); drawn != order.items().rend(); ++drawn) {
            // The drawing order hands out const nodes, but callers need mutable ones, for example
            // to scroll a list.
            if (matches(*drawn)) nodes.push_back(const_cast<Node*>(drawn->node));
        }
    }
    return nodes;
}

std::vector<Node*> findDrawnNodes() {
    return findNodes([](const DrawItem&) { return true; });
}

std::string textOf(Node* node) {
    if (const auto* label = as<Label>(node)) return label->string();
    if (const auto* label = as<BitmapLabel>(node)) return label->string();
    return "";
}

std::string pictureOf(Node* node) {
    if (const auto* progress = as<ProgressNode>(node)) node = progress->sprite().get();
    const auto* sprite = as<Sprite>(node);
    return sprite ? std::string(sprite->pictureName()) : "";
}

std::vector<std::string> collectVisibleNames(std::string (*nameOf)(Node*)) {
    std::vector<std::string> names;
    for (Node* node : findNodes(isInView)) {
        // Nodes of other kinds yield an empty name and are dropped. A name shown twice is listed
        // twice.
        if (std::string name = nameOf(node); !name.empty()) names.push_back(std::move(name));
    }
    return names;
}

// Moves the list from one end to the other and searches again after each step. With a minimum
// offset of (0, -50), the length is 50 and y takes the values -50, -30, -10 and 10. The extra step
// in the loop's bound makes the last try reach the far end when the length is no multiple of 20.
Node* scrollUntilFound(ScrollArea& list, std::string_view target) {
    constexpr float kStep = 20;
    const Vec2 before = list.offset();
    const float length = std::max(-list.minOffset().x, -list.minOffset().y);
    for (float distance = 0; distance < length + kStep; distance += kStep) {
        list.setOffset({-distance, list.minOffset().y + distance});
        if (Node* found = find(target)) return found;
    }
    // Puts the list back, so that a failed search leaves no trace when the next list is tried.
    list.setOffset(before);
    return nullptr;
}

// Walks the direct children instead of the drawing order, which is how hidden nodes get counted.
void addCounts(const Node& node, ObjectCounts& sum) {
    ++sum.nodes;
    sum.listeners += static_cast<int>(node.listeners().size());
    for (const auto& child : node.directChildren()) addCounts(*child, sum);
}

std::unique_ptr<Window> openOffScreen(Size pixels) {
    // SDL reads this hint when its video subsystem starts, so it has to be set before the window
    // is opened.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    return openWindow("test", pixels);
}

// Opens its window at the first screenshot and keeps it for later ones, so a run that saves no
// picture never opens one. If opening fails, the screenshot fails and the next call tries again.
class OnDemandView : public HeadlessView {
public:
    using HeadlessView::HeadlessView;

    bool saveScreenshot(const Node& scene, const std::string& path) override {
        if (!window_) window_ = openOffScreen(frameSize());
        return window_ && window_->saveScreenshot(scene, path);
    }

private:
    std::unique_ptr<Window> window_;
};

class FrameSkippingWindow : public HeadlessView {
public:
    FrameSkippingWindow(Size pixels, unsigned drawInterval)
        : HeadlessView(pixels), window_(openOffScreen(pixels)), drawInterval_(drawInterval) {}

    void preloadTexture(const Texture& texture) override { window_->preloadTexture(texture); }
    void draw(const Node& scene) override {
        // The first frame is always drawn: an interval of 3 draws frames 0, 3 and 6. The interval
        // is a divisor and must be at least 1.
        if (frames_++ % drawInterval_ == 0) window_->draw(scene);
    }
    bool saveScreenshot(const Node& scene, const std::string& path) override {
        return window_->saveScreenshot(scene, path);
    }

private:
    const std::unique_ptr<Window> window_;
    const unsigned drawInterval_;
    unsigned frames_ = 0;
};

}  // namespace

std::vector<std::string> texts() { return collectVisibleNames(textOf); }

std::vector<std::string> pictures() { return collectVisibleNames(pictureOf); }

// An exact match wins even from behind: with "Play again" in front of "Play", a search for "Play"
// returns the latter. The partial match is therefore only remembered until all nodes are checked.
Node* findText(std::string_view text) {
    Node* partialMatch = nullptr;
    for (Node* node : findNodes(isInView)) {
        const std::string own = textOf(node);
        if (own == text) return node;
        if (!partialMatch && own.find(text) != std::string::npos) partialMatch = node;
    }
    return partialMatch;
}

std::vector<Node*> findPictures(std::string_view name) {
    std::vector<Node*> nodes = findNodes(isInView);
    std::erase_if(nodes, [name](Node* node) { return pictureOf(node) != name; });
    return nodes;
}

Node* find(std::string_view target) {
    if (!target.ends_with(".png")) return findText(target);
    const std::vector<Node*> found = findPictures(target);
    return found.empty() ? nullptr : found.front();
}

Node* scrollTo(std::string_view target) {
    // Looks before scrolling, so no list moves if the target is already in view.
    if (Node* found = find(target)) return found;
    // The references keep the lists alive while scrolling may change the scene.
    std::vector<Ref<ScrollArea>> lists;
    for (Node* node : findDrawnNodes()) {
        if (auto* list = as<ScrollArea>(node)) lists.emplace_back(list);
    }
    for (const auto& list : lists) {
        if (Node* found = scrollUntilFound(*list, target)) return found;
    }
    return nullptr;
}

Node* findNode(bool (*isWanted)(Node&)) {
    for (Node* node : findDrawnNodes()) {
        if (isWanted(*node)) return node;
    }
    return nullptr;
}

std::ostream& operator<<(std::ostream& out, const ObjectCounts& counts) {
    return out << counts.nodes << " nodes, " << counts.listeners << " listeners, " << counts.timers << " timers, "
               << counts.actions << " actions";
}

ObjectCounts countObjects() {
    // Timers and actions come from the scheduler and the action player, so they are counted even
    // without a running scene.
    ObjectCounts sum{.timers = scheduler().count(), .actions = director().actionPlayer().count()};
    if (const Scene* scene = director().runningScene()) addCounts(*scene, sum);
    return sum;
}

Size screenSizeFromEnvironment() {
    const char* chosen = std::getenv("QUIZ_SCREEN");
    return chosen && std::string_view(chosen) == "tall" ? kTallScreenSize : kDefaultScreenSize;
}

std::unique_ptr<View> makeOnDemandView(Size pixels) { return std::make_unique<OnDemandView>(pixels); }

std::unique_ptr<View> makeFrameSkippingWindow(Size pixels, unsigned drawInterval) {
    return std::make_unique<FrameSkippingWindow>(pixels, drawInterval);
}

void savePicture(const std::string& name) {
    const char* folder = std::getenv("QUIZ_PICTURES");
    // An empty folder name counts as unset.
    if (!folder || !*folder) return;
    std::filesystem::create_directories(folder);
    const char* ending = director().view()->frameSize() == kTallScreenSize ? "-tall.png" : ".png";
    // A failed save marks the test as failed but lets it continue.
    EXPECT_TRUE(saveScreenshot(std::filesystem::absolute(folder) / (name + ending)))
        << "cannot save the picture " << name;
}

}  // namespace on_screen
