/*
 * Changes a node tree at random from outside and from inside engine callbacks, then checks that
 * parents, children and stage state still agree. A step of run makes one change, sends two inputs
 * and advances the stage, which lets timers and actions fire. The callbacks created here end in
 * maybeChangeTree, so changes can nest within each other. A seed fixes the sequence of random
 * choices, and an additional draw anywhere alters everything that follows it.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/engine.h"
#include "engine/scene/test_stage.h"

// Screens may change the node tree inside any callback. This test does so at random. Run it with the sanitizers, which
// report invalid memory accesses.
namespace engine {
namespace {

class RandomTreeChanger {
public:
    explicit RandomTreeChanger(unsigned seed) : random_(seed) {
        for (int i = 0; i < 12; ++i) nodes_.push_back(makeScreen());
        // Shown last, because entering the stage can trigger changes, and these pick from nodes_.
        stage_.show(makeScreen());
    }
    // Set before the members are destroyed, because nodes that leave the stage at that point still
    // call maybeChangeTree, which must not use nodes_ any more.
    ~RandomTreeChanger() { isEnding_ = true; }

    void run(int steps) {
        for (int i = 0; i < steps; ++i) {
            changeTree();
            randomElement(inputs_)();
            randomElement(inputs_)();
            stage_.step(0.02f);
        }
    }

    // Changes the tree in about half of the calls. Limits the depth, because each change can cause further callbacks.
    void maybeChangeTree() {
        // The change made directly by run is not counted, so up to four changes can be in progress
        // at once: that one and three from callbacks.
        if (isEnding_ || depth_ > 2 || randomBelow(2) == 0) return;
        ++depth_;
        changeTree();
        --depth_;
    }

    void expectConsistentTree() const {
        for (const auto& node : nodes_) {
            const Node* parent = node->parent();
            // Only the running scene may be on stage without a parent. All other nodes on stage
            // must hang below a parent that is on stage too.
            const bool hangsOnStage = parent ? parent->isOnStage() : node == director().runningScene();
            EXPECT_EQ(node->isOnStage(), hangsOnStage);
            // Finds a node that its parent lists twice or not at all. Without a parent there is
            // nothing to count, so the value 1 lets the check pass.
            EXPECT_EQ(parent ? std::ranges::count(parent->directChildren(), node) : 1, 1);
        }
    }

private:
    struct Screen : Layer, ListSource, ListDelegate, EditBoxDelegate {
        explicit Screen(RandomTreeChanger& changer) : changer(changer) {}
        void onEnterStage() override {
            changer.maybeChangeTree();
            Layer::onEnterStage();
            changer.maybeChangeTree();
        }
        void onLeaveStage() override {
            // The base class goes first here, so the change happens after the layer has handled
            // its leaving. It may even put the screen back into the tree.
            Layer::onLeaveStage();
            changer.maybeChangeTree();
        }
        void update(float) override { changer.maybeChangeTree(); }
        int rowCount(ListView&) override {
            changer.maybeChangeTree();
            return count = changer.randomBelow(12);
        }
        Size rowSize(ListView&, int index) override {
            // The list may only ask for rows within the count it was last given. The count can
            // differ at each call, so a list that relies on an older one fails here.
            EXPECT_LT(index, count);
            return {200, static_cast<float>(20 + changer.randomBelow(40))};
        }
        Ref<ListRow> makeRow(ListView& list, int) override {
            // The tree changes before a reusable row is requested, so the list may already have
            // been reloaded or removed when takeReusableRow is called.
            changer.maybeChangeTree();
            const Ref<ListRow> used = list.takeReusableRow();
            return used && changer.randomBelow(3) > 0 ? used : changer.makeListRow();
        }
        void onRowTapped(ListView&, ListRow&) override { changer.maybeChangeTree(); }
        void onTextChanged(EditBox&, const std::string&) override { changer.maybeChangeTree(); }
        void onEditingEnded(EditBox&) override { changer.maybeChangeTree(); }

        RandomTreeChanger& changer;
        int count = 0;
    };

    // Both ends are included, so a limit of 5 gives 0 to 4. The limit must be at least 1, and
    // randomElement therefore needs a list that is not empty.
    int randomBelow(int limit) { return std::uniform_int_distribution(0, limit - 1)(random_); }
    // Returns a reference to the element, not a copy, so that an assignment to the result replaces
    // the entry in nodes_.
    template <typename List>
    std::ranges::range_reference_t<List> randomElement(List& list) {
        return list[randomBelow(static_cast<int>(list.size()))];
    }
    void changeTree() {
        // These are copies on purpose of the Refs in nodes_: a nested change can overwrite the
        // entries, and the change below must keep working with the nodes it was given.
        const Ref<Node> node = randomElement(nodes_);
        const Ref<Node> other = randomElement(nodes_);
        randomElement(treeChanges_)(*node, other);
    }
    Vec2 randomPoint() { return {static_cast<float>(randomBelow(300)), static_cast<float>(randomBelow(400))}; }
    std::function<void()> makeCallback() {
        return [this] { maybeChangeTree(); };
    }

    Ref<Node> makeScreen() {
        auto screen = create<Screen>(*this);
        screen->setPosition(randomPoint() * 0.3f);
        // Half of the screens stay plain layers. The others get a list and an edit box that report
        // back to the screen.
        if (randomBelow(2) == 0) return screen;
        auto list = create<ListView>(screen.get(), Size{200, 300});
        list->setDelegate(screen.get());
        auto box = create<EditBox>(Size{200, 60}, nullptr);
        box->setDelegate(screen.get());
        box->setPosition({300, 30});
        for (const Ref<Node>& widget : {Ref<Node>(list), Ref<Node>(box)}) {
            screen->addChild(widget);
            // Lists and edit boxes enter nodes_ only here, by replacing a random entry, so its
            // size stays the same. The check covers the first screen, which is made before there
            // are entries.
            if (!nodes_.empty()) randomElement(nodes_) = widget;
        }
        return screen;
    }
    Ref<ListRow> makeListRow() {
        if (randomBelow(9) == 0) return nullptr;
        auto item = create<MenuItem>(nullptr, makeCallback());
        item->setContentSize({100, 40});
        item->setPosition({50, 20});
        auto check = create<CheckBox>(CheckBoxPictures{}, [this](CheckBox&, bool) { maybeChangeTree(); });
        check->setContentSize({100, 40});
        check->setPosition({150, 20});
        auto row = create<ListRow>();
        row->addChild(create<Menu>(item));
        row->addChild(check);
        return row;
    }
    void addListeners(Node& node) {
        auto touches = create<TouchListener>();
        touches->swallowsTouches = randomBelow(4) == 0;
        touches->began = [this](Touch&) {
            maybeChangeTree();
            // Both answers are drawn at random, after a change that may already have removed the
            // node that is listening.
            return randomBelow(2) == 0;
        };
        touches->moved = [this](Touch& touch) {
            maybeChangeTree();
            if (randomBelow(9) == 0) touch.claimExclusively();
        };
        touches->ended = touches->cancelled = [this](Touch&) { maybeChangeTree(); };
        node.addListener(touches);
        auto keys = create<KeyListener>();
        keys->released = [this](KeyEvent&) { maybeChangeTree(); };
        node.addListener(keys);
    }
    void changeList(ListView& list) {
        // A third of the calls end with the reload. The others may name a row that does not exist,
        // because the index goes up to 4 while rowCount can return 0.
        if (randomBelow(3) == 0) return list.reload();
        list.updateRow(randomBelow(5));
        list.scrollTo({0, static_cast<float>(-randomBelow(400))});
    }

    using TreeChange = std::function<void(Node&, const Ref<Node>&)>;
    // Each change is equally likely, and adding a child to a random node appears twice to double
    // its chance. The chosen nodes may be identical or ancestors of each other, so addChild also
    // gets requests that would form a cycle.
    const std::vector<TreeChange> treeChanges_{
        [this](Node& node, auto& other) { node.addChild(other, randomBelow(5) - 2); },
        [this](Node& node, auto& other) { node.addChild(other, randomBelow(5) - 2); },
        [this](Node&, auto& other) {
            if (Node* layer = mainLayer()) layer->addChild(other, randomBelow(5) - 2);
        },
        [this](Node& node, auto&) { node.removeFromParent(randomBelow(2) ? Node::CleanUp::Yes : Node::CleanUp::No); },
        [this](Node& node, auto&) { node.setZ(randomBelow(5) - 2); },
        [this](Node& node, auto&) { node.setVisible(randomBelow(4) > 0); },
        [this](Node& node, auto&) {
            node.run(sequence(wait(0.03f), call(makeCallback()), moveBy(0.05f, {1, 1})));
        },
        [this](Node& node, auto&) { node.run(parallel(blink(0.1f, 2), repeatForever(call(makeCallback())))); },
        [](Node& node, auto&) { node.stopActions(); },
        [this](Node& node, auto&) { node.schedule(std::to_string(randomBelow(3)), 0.03f, makeCallback()); },
        [this](Node& node, auto&) { node.scheduleOnce(std::to_string(randomBelow(3)), 0, makeCallback()); },
        [](Node& node, auto&) { node.scheduleUpdate(); },
        [](Node& node, auto&) { node.unscheduleAll(); },
        [this](Node& node, auto&) { addListeners(node); },
        [](Node& node, auto&) { node.removeListeners(); },
        [this](Node&, auto&) { performOnMainThread(makeCallback()); },
        [this](Node&, auto&) {
            const Ref<Node> made = makeScreen();
            randomElement(nodes_) = made;
        },
        [this](Node&, auto&) {
            // One of the 19 changes replaces the scene, and then only in one of 20 calls, so this
            // happens about once in 380 changes.
            if (randomBelow(20) == 0) showScene(create<Scene>(makeScreen()));
        },
        [this](Node& node, auto&) {
            if (auto* list = as<ListView>(&node)) changeList(*list);
            if (auto* box = as<EditBox>(&node)) box->startEditing();
        },
    };
    const std::vector<std::function<void()>> inputs_{
        [this] { stage_.touch(randomPoint()); },
        [this] { stage_.moveTouch(randomPoint()); },
        [this] { stage_.endTouch(randomPoint()); },
        [this] { stage_.tap(randomPoint()); },
        [this] { stage_.type("quiz"); },
        [this] { stage_.pressReturn(); },
        [this] { stage_.cancelTouch(); },
        [this] { stage_.releaseKey(kBackKey); },
    };

    std::mt19937 random_;
    int depth_ = 0;
    bool isEnding_ = false;
    // Declared after the random numbers and the flag but before nodes_. Callbacks from the stage
    // can therefore still read the flag while the stage is being destroyed.
    TestStage stage_;
    std::vector<Ref<Node>> nodes_;
};

TEST(NodeTree, StaysConsistentWhenCallbacksChangeItAtRandom) {
    // Each seed runs 200 steps of 0.02 seconds, which is 4 seconds of stage time. The loop ends at
    // the first failing seed, so the trace shows which one to run again.
    for (unsigned seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        RandomTreeChanger changer(seed);
        changer.run(200);
        changer.expectConsistentTree();
    }
}

}  // namespace
}  // namespace engine
