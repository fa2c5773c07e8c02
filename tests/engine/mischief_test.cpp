/*
 * Drives a stage with seeded random numbers and checks at the end that the node tree is still in
 * order. Each step performs one random deed, sends two random inputs and lets 0.02 seconds pass.
 * Callbacks of screens, actions, timers and listeners lead back to maybe, which can perform
 * another deed while the engine is still busy with the first. The random choices share one
 * generator, so the order of calls decides what a seed does.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/engine.h"
#include "engine/scene/stage.h"

// Screens may change the node tree inside any callback. This test does so at random. Run it with the sanitizers, which
// report invalid memory accesses.
namespace engine {
namespace {

class Mischief {
public:
    explicit Mischief(unsigned seed) : random_(seed) {
        // Fills nodes_ before a screen is shown, because entering the stage can already call
        // maybe, and doOne needs a list that is not empty.
        for (int i = 0; i < 12; ++i) nodes_.push_back(make());
        stage_.show(make());
    }
    // The members are destroyed after this body, nodes_ first and stage_ next. Callbacks during
    // that time find ends_ set and return before they touch the list.
    ~Mischief() { ends_ = true; }

    void run(int steps) {
        for (int i = 0; i < steps; ++i) {
            doOne();
            one(inputs_)();
            one(inputs_)();
            stage_.step(0.02f);
        }
    }

    // Changes the tree in about half of the calls. Limits the depth, because each change can cause further callbacks.
    void maybe() {
        // Depths 0, 1 and 2 pass, so at most three of these changes nest inside the deed that run
        // starts. A call turned away by ends_ or depth_ uses up no random number.
        if (ends_ || depth_ > 2 || below(2) == 0) return;
        ++depth_;
        doOne();
        --depth_;
    }

    void expectOrder() const {
        for (const auto& node : nodes_) {
            const Node* parent = node->parent();
            // A node without a parent may be on stage only as the running scene. With a parent, it
            // must share the parent's state.
            const bool hangsOnStage = parent ? parent->isOnStage() : node == director().runningScene();
            EXPECT_EQ(node->isOnStage(), hangsOnStage);
            EXPECT_EQ(parent ? std::ranges::count(parent->ownChildren(), node) : 1, 1);
        }
    }

private:
    struct Screen : Layer, ListSource, ListDelegate, EditBoxDelegate {
        explicit Screen(Mischief& mischief) : mischief(mischief) {}
        void enter() override {
            // Changes the tree before and after the base class handles the entry, so this node may
            // already have been moved or removed when Layer::enter runs.
            mischief.maybe();
            Layer::enter();
            mischief.maybe();
        }
        void leave() override {
            Layer::leave();
            mischief.maybe();
        }
        void update(float) override { mischief.maybe(); }
        int rowCount(ListView&) override {
            mischief.maybe();
            // Keeps the number given to the list, 0 to 11, so that rowSize can check each index
            // against the latest answer.
            return count = mischief.below(12);
        }
        Size rowSize(ListView&, int index) override {
            EXPECT_LT(index, count);
            return {200, static_cast<float>(20 + mischief.below(40))};
        }
        Ref<ListRow> makeRow(ListView& list, int) override {
            mischief.maybe();
            const Ref<ListRow> used = list.freeRow();
            // Reuses a free row in two of three cases. Otherwise row builds a new one or, once in
            // nine calls, returns null.
            return used && mischief.below(3) > 0 ? used : mischief.row();
        }
        void rowTouched(ListView&, ListRow&) override { mischief.maybe(); }
        void textChanged(EditBox&, const std::string&) override { mischief.maybe(); }
        void editingEnded(EditBox&) override { mischief.maybe(); }

        Mischief& mischief;
        int count = 0;
    };

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random_); }
    template <typename List>
    std::ranges::range_reference_t<List> one(List& list) {
        return list[below(static_cast<int>(list.size()))];
    }
    void doOne() {
        // Copies both Refs, because a deed can assign other nodes to these entries while it runs.
        // Both draws may hit the same node, so a node can be asked to become its own child.
        const Ref<Node> node = one(nodes_);
        const Ref<Node> other = one(nodes_);
        one(deeds_)(*node, other);
    }
    Vec2 spot() { return {static_cast<float>(below(300)), static_cast<float>(below(400))}; }
    std::function<void()> more() {
        return [this] { maybe(); };
    }

    Ref<Node> make() {
        auto screen = create<Screen>(*this);
        screen->setPosition(spot() * 0.3f);
        if (below(2) == 0) return screen;
        auto list = create<ListView>(screen.get(), Size{200, 300});
        list->setDelegate(screen.get());
        auto box = create<EditBox>(Size{200, 60}, nullptr);
        box->setDelegate(screen.get());
        box->setPosition({300, 30});
        for (const Ref<Node>& widget : {Ref<Node>(list), Ref<Node>(box)}) {
            screen->addChild(widget);
            // Puts the widget in place of a random entry, so that later deeds can pick lists and
            // edit boxes directly. During the very first call nodes_ is still empty.
            if (!nodes_.empty()) one(nodes_) = widget;
        }
        return screen;
    }
    Ref<ListRow> row() {
        if (below(9) == 0) return nullptr;
        auto item = create<MenuItem>(nullptr, more());
        item->setContentSize({100, 40});
        item->setPosition({50, 20});
        auto check = create<CheckBox>(CheckBoxPictures{}, [this](CheckBox&, bool) { maybe(); });
        check->setContentSize({100, 40});
        check->setPosition({150, 20});
        auto row = create<ListRow>();
        row->addChild(create<Menu>(item));
        row->addChild(check);
        return row;
    }
    void listen(Node& node) {
        auto touches = create<TouchListener>();
        touches->swallows = below(4) == 0;
        touches->began = [this](Touch&) {
            maybe();
            return below(2) == 0;
        };
        touches->moved = [this](Touch& touch) {
            maybe();
            if (below(9) == 0) touch.takeOver();
        };
        touches->ended = touches->cancelled = [this](Touch&) { maybe(); };
        node.addListener(touches);
        auto keys = create<KeyListener>();
        keys->released = [this](Key&) { maybe(); };
        node.addListener(keys);
    }
    void change(ListView& list) {
        if (below(3) == 0) return list.reload();
        list.updateRow(below(5));
        list.scrollTo({0, static_cast<float>(-below(400))});
    }

    using Deed = std::function<void(Node&, const Ref<Node>&)>;
    // Each entry is equally likely, so listing addChild twice doubles its share. The z values run
    // from -2 to 2 and often coincide, and with only three timer names a new timer often meets an
    // old one of the same name.
    const std::vector<Deed> deeds_{
        [this](Node& node, auto& other) { node.addChild(other, below(5) - 2); },
        [this](Node& node, auto& other) { node.addChild(other, below(5) - 2); },
        [this](Node&, auto& other) {
            if (Node* layer = mainLayer()) layer->addChild(other, below(5) - 2);
        },
        [this](Node& node, auto&) { node.removeFromParent(below(2) ? Node::CleanUp::Yes : Node::CleanUp::No); },
        [this](Node& node, auto&) { node.setZ(below(5) - 2); },
        [this](Node& node, auto&) { node.setVisible(below(4) > 0); },
        [this](Node& node, auto&) {
            node.run(sequence(wait(0.03f), call(more()), moveBy(0.05f, {1, 1})));
        },
        [this](Node& node, auto&) { node.run(together(blink(0.1f, 2), forever(call(more())))); },
        [](Node& node, auto&) { node.stopActions(); },
        [this](Node& node, auto&) { node.schedule(std::to_string(below(3)), 0.03f, more()); },
        [this](Node& node, auto&) { node.scheduleOnce(std::to_string(below(3)), 0, more()); },
        [](Node& node, auto&) { node.scheduleUpdate(); },
        [](Node& node, auto&) { node.unscheduleAll(); },
        [this](Node& node, auto&) { listen(node); },
        [](Node& node, auto&) { node.removeListenersOfTree(); },
        [this](Node&, auto&) { performOnMainThread(more()); },
        [this](Node&, auto&) {
            const Ref<Node> made = make();
            one(nodes_) = made;
        },
        [this](Node&, auto&) {
            if (below(20) == 0) showScene(create<Scene>(make()));
        },
        [this](Node& node, auto&) {
            if (auto* list = as<ListView>(&node)) change(*list);
            if (auto* box = as<EditBox>(&node)) box->edit();
        },
    };
    const std::vector<std::function<void()>> inputs_{
        [this] { stage_.touch(spot()); }, [this] { stage_.move(spot()); },         [this] { stage_.lift(spot()); },
        [this] { stage_.tap(spot()); },   [this] { stage_.type("quiz"); },         [this] { stage_.pressReturn(); },
        [this] { stage_.cancelTouch(); }, [this] { stage_.releaseKey(kBackKey); },
    };

    std::mt19937 random_;
    int depth_ = 0;
    bool ends_ = false;
    Stage stage_;
    std::vector<Ref<Node>> nodes_;
};

TEST(Mischief, InsideAnyCallLeavesTheTreeInOrder) {
    // Stops after the first seed that fails, and the trace names that seed.
    for (unsigned seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Mischief mischief(seed);
        mischief.run(200);
        mischief.expectOrder();
    }
}

}  // namespace
}  // namespace engine
