/*
 * Finds what a player would see in the running scene, counts the objects alive in it, and saves
 * pictures of it for tests. Searches for texts and pictures go through nodesThat, which walks the
 * drawing order backwards, with isInView as the filter that drops what is transparent, clipped or
 * off screen. They meet in find, which scrollTo calls again after each small move of a list. The
 * two view classes work without a visible window: one opens an off-screen window at the first
 * saved picture, the other draws just some of the frames.
 */
#include "screens/sight.h"

#include <SDL2/SDL_hints.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/drawing/drawing.h"
#include "engine/engine.h"

using namespace engine;

namespace sight {
namespace {

// The middle point of the bounds decides, so a node that is half cut off still passes while its
// middle is inside. The walk goes up through all parents because lists can be nested, and each one
// that limits touches must cover that point.
bool isInView(const Drawn& drawn) {
    const Size size = drawn.node->contentSize();
    const Rect bounds = drawn.toWorld.boundsOf(Rect({}, size));
    if (drawn.tint.a == 0 || bounds.width <= 0 || bounds.height <= 0) return false;
    for (const Node* above = drawn.node->parent(); above; above = above->parent()) {
        if (above->limitsTouches() && !above->covers(bounds.middle())) return false;
    }
    return Rect({}, visibleSize()).contains(bounds.middle());
}

// Returns the matching nodes of the running scene, the frontmost first.
std::vector<Node*> nodesThat(bool (*pass)(const Drawn&)) {
    std::vector<Node*> nodes;
    if (const Scene* scene = director().runningScene()) {
        const DrawingOrder order(*scene);
        // Nodes drawn later lie in front, so walking the order in reverse yields the front node
        // first.
        for (auto drawn = order.nodes().rbegin(); drawn != order.nodes().rend(); ++drawn) {
            if (pass(*drawn)) nodes.push_back(const_cast<Node*>(drawn->node));
        }
    }
    return nodes;
}

std::vector<Node*> shownNodes() {
    return nodesThat([](const Drawn&) { return true; });
}

std::string textOf(Node* node) {
    if (const auto* label = as<Label>(node)) return label->string();
    if (const auto* label = as<BitmapLabel>(node)) return label->string();
    return "";
}

std::string pictureOf(Node* node) {
    // A progress node shows its picture through a sprite of its own, so the name is read from that
    // sprite.
    if (const auto* progress = as<ProgressNode>(node)) node = progress->sprite().get();
    const auto* sprite = as<Sprite>(node);
    return sprite ? std::string(sprite->pictureName()) : "";
}

std::vector<std::string> namesInView(std::string (*nameOf)(Node*)) {
    std::vector<std::string> names;
    for (Node* node : nodesThat(isInView)) {
        if (std::string name = nameOf(node); !name.empty()) names.push_back(std::move(name));
    }
    return names;
}

Node* scrollThrough(ScrollArea& list, std::string_view what) {
    constexpr float kStep = 20;
    const Vec2 before = list.offset();
    const float length = std::max(-list.minOffset().x, -list.minOffset().y);
    // The extra step in the limit makes the last move reach the end. With a length of 50 the moves
    // are 0, 20, 40 and 60; without it the loop would stop at 40 and miss the last 10.
    for (float way = 0; way < length + kStep; way += kStep) {
        list.setOffset({-way, list.minOffset().y + way});
        if (Node* found = find(what)) return found;
    }
    list.setOffset(before);
    return nullptr;
}

void addUp(const Node& node, Counts& sum) {
    ++sum.nodes;
    sum.listeners += static_cast<int>(node.listeners().size());
    for (const auto& child : node.ownChildren()) addUp(*child, sum);
}

std::unique_ptr<Window> openOffScreen(Size pixels) {
    // SDL chooses the video driver when its video part starts, so the hint must be set before the
    // window is opened.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    return openWindow("test", pixels);
}

class ViewOnDemand : public NoView {
public:
    using NoView::NoView;

    bool save(const Node& scene, const std::string& path) override {
        // Later saves reuse the window. If it could not be opened, window_ stays null, this save
        // returns false, and the next one tries again.
        if (!window_) window_ = openOffScreen(frameSize());
        return window_ && window_->save(scene, path);
    }

private:
    std::unique_ptr<Window> window_;
};

class SparingWindow : public NoView {
public:
    SparingWindow(Size pixels, unsigned every) : NoView(pixels), window_(openOffScreen(pixels)), every_(every) {}

    void prepare(const Texture& texture) override { window_->prepare(texture); }
    void draw(const Node& scene) override {
        // The count starts at 0, so the first frame is drawn; with every_ at 3, frames 0, 3 and 6
        // are. every_ must not be 0, because a remainder by zero is undefined.
        if (frames_++ % every_ == 0) window_->draw(scene);
    }
    bool save(const Node& scene, const std::string& path) override { return window_->save(scene, path); }

private:
    const std::unique_ptr<Window> window_;
    const unsigned every_;
    unsigned frames_ = 0;
};

}  // namespace

std::vector<std::string> texts() { return namesInView(textOf); }

std::vector<std::string> pictures() { return namesInView(pictureOf); }

Node* findText(std::string_view text) {
    Node* holdingIt = nullptr;
    for (Node* node : nodesThat(isInView)) {
        const std::string own = textOf(node);
        if (own == text) return node;
        // Remembers the front label that contains the text but keeps looking, since an exact match
        // further back wins: for "Play", a label "Play" beats a "Play again" in front of it.
        if (!holdingIt && own.find(text) != std::string::npos) holdingIt = node;
    }
    return holdingIt;
}

std::vector<Node*> findPictures(std::string_view name) {
    std::vector<Node*> nodes = nodesThat(isInView);
    std::erase_if(nodes, [name](Node* node) { return pictureOf(node) != name; });
    return nodes;
}

Node* find(std::string_view what) {
    if (!what.ends_with(".png")) return findText(what);
    const std::vector<Node*> found = findPictures(what);
    return found.empty() ? nullptr : found.front();
}

Node* scrollTo(std::string_view what) {
    if (Node* found = find(what)) return found;
    std::vector<Ref<ScrollArea>> lists;
    for (Node* node : shownNodes()) {
        if (auto* list = as<ScrollArea>(node)) lists.emplace_back(list);
    }
    for (const auto& list : lists) {
        if (Node* found = scrollThrough(*list, what)) return found;
    }
    return nullptr;
}

Node* findNode(bool (*isWanted)(Node&)) {
    for (Node* node : shownNodes()) {
        if (isWanted(*node)) return node;
    }
    return nullptr;
}

std::ostream& operator<<(std::ostream& out, const Counts& counts) {
    return out << counts.nodes << " nodes, " << counts.listeners << " listeners, " << counts.timers << " timers, "
               << counts.actions << " actions";
}

Counts counts() {
    // Timers and actions are counted even without a running scene; nodes and listeners then stay
    // 0.
    Counts sum{.timers = scheduler().count(), .actions = director().actions().count()};
    if (const Scene* scene = director().runningScene()) addUp(*scene, sum);
    return sum;
}

Size chosenScreen() {
    const char* chosen = std::getenv("QUIZ_SCREEN");
    return chosen && std::string_view(chosen) == "tall" ? kTallScreen : kUsualScreen;
}

std::unique_ptr<View> makeView(Size pixels) { return std::make_unique<ViewOnDemand>(pixels); }

std::unique_ptr<View> makeSparingWindow(Size pixels, unsigned drawsEvery) {
    return std::make_unique<SparingWindow>(pixels, drawsEvery);
}

void savePicture(const std::string& name) {
    const char* folder = std::getenv("QUIZ_PICTURES");
    if (!folder || !*folder) return;
    std::filesystem::create_directories(folder);
    // The ending follows the size of the view in use, not QUIZ_SCREEN, so a test that picks its
    // own size gets the matching name.
    const char* ending = director().view()->frameSize() == kTallScreen ? "-tall.png" : ".png";
    EXPECT_TRUE(saveFrame(std::filesystem::absolute(folder) / (name + ending))) << "no picture of " << name;
}

}  // namespace sight
