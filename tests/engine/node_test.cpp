/*
 * Tests how nodes keep their children, enter and leave the stage, pause, transform and get drawn.
 * The fixture shows an empty root layer, and the tests hang nodes below it and advance time by
 * calling step. Several tests change the tree from inside the enter and leave callbacks, where the
 * outer addChild or removeFromParent has not returned yet. They check that the change made in the
 * callback wins and that a node never ends up with two parents.
 */
#include "engine/scene/node.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/drawing/drawing_order.h"
#include "engine/scene/test_stage.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Calls the base class first, then counts, then runs the hook. The hook therefore acts on a node
// whose own entering or leaving has been handled, while the call that caused it is still running.
struct CountingNode : Node {
    void onEnterStage() override {
        Node::onEnterStage();
        ++enterCount;
        if (onEntered) onEntered();
    }
    void onLeaveStage() override {
        Node::onLeaveStage();
        ++leaveCount;
        if (onLeft) onLeft();
    }
    int enterCount = 0;
    int leaveCount = 0;
    std::function<void()> onEntered;
    std::function<void()> onLeft;
};

struct NodeTest : testing::Test {
    NodeTest() { stage.show(root); }
    static std::vector<int> tagsOfChildren(const Node& node) {
        std::vector<int> tags;
        for (const auto& child : node.children()) tags.push_back(child->tag());
        return tags;
    }

    // Declared before root, so the stage exists when the layer is created and is destroyed after
    // root lets go of it.
    TestStage stage;
    Ref<Layer> root = create<Layer>();
};

TEST_F(NodeTest, SortsItsChildrenByZAndThenByInsertion) {
    for (const auto& [z, tag] : {std::pair{0, 1}, {5, 2}, {-1, 3}, {0, 4}}) root->addChild(create<Node>(), z, tag);
    EXPECT_THAT(tagsOfChildren(*root), ElementsAre(3, 1, 4, 2));
    root->child(2)->setZ(0);
    // The z of this child is 0 already, yet setting it again moves the child behind its equals, as
    // if it were newly inserted. The order goes from 3, 1, 4, 2 to 3, 4, 2, 1.
    root->child(1)->setZ(0);
    EXPECT_THAT(tagsOfChildren(*root), ElementsAre(3, 4, 2, 1));
    EXPECT_EQ(root->child(Node::kNoTag), nullptr);
    EXPECT_EQ(root->child<Layer>(1), nullptr);
    // The camera stays the first child of the scene, and a node behind the main layer does not become the main layer.
    const auto behind = create<Node>();
    director().runningScene()->addChild(behind, -1000);
    EXPECT_EQ(director().runningScene()->children()[1], behind);
    EXPECT_EQ(mainLayer(), root.get());
}

TEST_F(NodeTest, ChildrenEnterAndLeaveTheStageOnceWithTheirParent) {
    auto parent = create<CountingNode>();
    auto early = create<CountingNode>();
    auto late = create<CountingNode>();
    parent->addChild(early);
    // The late child is added while its parent is entering. It must enter at once, but not a
    // second time when the parent goes on to its children.
    parent->onEntered = [&] { parent->addChild(late); };
    root->addChild(parent);
    EXPECT_EQ(early->enterCount, 1);
    EXPECT_EQ(late->enterCount, 1);
    // A repeated call on a node that is on stage must not make the children enter again.
    parent->onEnterStage();
    EXPECT_EQ(early->enterCount, 1);

    parent->onLeft = [&] { parent->removeAllChildren(); };
    root->removeChild(parent);
    EXPECT_EQ(early->leaveCount, 1);
    EXPECT_FALSE(late->isOnStage());
    EXPECT_EQ(late->parent(), nullptr);
}

TEST_F(NodeTest, CanBeRemovedOrMovedWhileEnteringOrLeavingTheStage) {
    auto removed = create<CountingNode>();
    removed->onEntered = [&] { removed->removeFromParent(); };
    root->addChild(removed, 0, 7);
    EXPECT_EQ(removed->parent(), nullptr);
    EXPECT_EQ(removed->tag(), 7);
    EXPECT_FALSE(removed->isOnStage());

    auto moving = create<CountingNode>();
    auto elsewhere = create<Node>();
    root->addChild(moving);
    root->addChild(elsewhere);
    int calls = 0;
    // A plain removal would stop this timer. Because the node gets a new parent while it is
    // leaving, the timer must survive and fire in the next step.
    moving->schedule("timer", 0, [&] { ++calls; });
    moving->onLeft = [&] {
        moving->onLeft = nullptr;
        elsewhere->addChild(moving);
    };
    moving->removeFromParent();
    EXPECT_EQ(moving->parent(), elsewhere.get());
    EXPECT_EQ(elsewhere->children().size(), 1u);
    stage.step();
    EXPECT_EQ(calls, 1);
}

TEST_F(NodeTest, StageCallbacksCannotGiveANodeTwoParentsOrCreateACycle) {
    struct SelfRemovingNode : Node {
        void onEnterStage() override {
            // Leaves the parent before the base class runs, so the base class handles the entry of
            // a node that has no parent any more.
            removeFromParent();
            Node::onEnterStage();
        }
    };
    auto removed = create<SelfRemovingNode>();
    root->addChild(removed);
    EXPECT_FALSE(removed->isOnStage());

    auto moved = create<CountingNode>();
    root->addChild(moved);
    moved->onLeft = [&] {
        moved->onLeft = nullptr;
        root->addChild(moved);
    };
    moved->removeFromParent();
    EXPECT_EQ(moved->parent(), root.get());
    EXPECT_TRUE(moved->isOnStage());

    auto parent = create<Node>();
    root->addChild(parent);
    // Adding moved to parent first takes it off root, which runs this hook and puts parent below
    // moved. The outer addChild must then give up.
    moved->onLeft = [&] { moved->addChild(parent); };
    parent->addChild(moved);
    EXPECT_EQ(parent->parent(), moved.get());
    EXPECT_EQ(moved->parent(), nullptr) << "otherwise the nodes would be parents of each other";
}

TEST_F(NodeTest, PausesActionsAndTimersWhenRemovedWithoutCleanUp) {
    auto panel = create<Node>();
    auto button = create<Node>();
    panel->addChild(button);
    root->addChild(panel);
    int timers = 0;
    button->schedule("timer", 1, [&] { ++timers; });
    // Moves 10 units per second. After half a second x is 5, the 10 seconds off stage add nothing,
    // and another half second gives 10 and completes the timer's first second.
    button->run(moveTo(2, {20, 0}));
    stage.step(0.5f);

    // A node that is removed without clean-up pauses its actions and timers. They continue under its next parent.
    auto other = create<Node>();
    root->addChild(other);
    panel->removeFromParent(Node::CleanUp::No);
    stage.step(10);
    EXPECT_EQ(button->x(), 5);
    other->addChild(panel);
    stage.step(0.5f);
    EXPECT_EQ(button->x(), 10);
    EXPECT_EQ(timers, 1);

    panel->removeFromParent();
    other->addChild(panel);
    stage.step(5);
    EXPECT_EQ(button->x(), 10);
    EXPECT_EQ(timers, 1);
}

TEST_F(NodeTest, RotatesAndScalesAroundItsAnchor) {
    auto box = create<Node>();
    box->setContentSize({100, 50});
    box->setAnchor({0.5f, 0.5f});
    box->setPosition({200, 100});
    root->addChild(box);
    EXPECT_EQ(box->bounds(), Rect(150, 75, 100, 50));
    box->setRotation(90);
    // A positive angle turns clockwise. The corner lies at (-50, -25) from the anchor, which
    // becomes (-25, 50) and gives (175, 150).
    const Vec2 turned = box->toWorld(Vec2{0, 0});
    EXPECT_NEAR(turned.x, 175, 1e-3);
    EXPECT_NEAR(turned.y, 150, 1e-3);
    const Vec2 back = box->toNode(turned);
    EXPECT_NEAR(back.x, 0, 1e-3);
    EXPECT_NEAR(back.y, 0, 1e-3);

    // The position of a layer is that of its bottom left corner, but the layer is rotated and scaled around its center.
    auto layer = create<Layer>();
    layer->setContentSize({100, 50});
    layer->setPosition({10, 10});
    EXPECT_EQ(layer->bounds(), Rect(10, 10, 100, 50));
    layer->setScale(2);
    // The center stays at (60, 35) while the size doubles, so the corner moves to (-40, -15). Once
    // the anchor affects the position, the center itself lies at (10, 10).
    EXPECT_EQ(layer->bounds(), Rect(-40, -15, 200, 100));
    layer->setAnchorAffectsPosition(true);
    EXPECT_EQ(layer->bounds(), Rect(-90, -40, 200, 100));

    // A scale of 0 cannot be inverted, so no point can be mapped back into the box.
    root->setScale(0);
    EXPECT_FALSE(box->containsPoint({200, 100}));
}

TEST_F(NodeTest, IsDrawnInZOrderWithTheOpacityOfItsParent) {
    auto menu = create<Node>();
    menu->setOpacityAffectsChildren(true);
    menu->setOpacity(128);
    auto icon = create<Node>();
    auto badge = create<Node>();
    auto below = create<Node>();
    auto lifted = create<Node>();
    lifted->setGlobalZ(1);
    auto hidden = create<Node>();
    hidden->setVisible(false);
    hidden->addChild(create<Node>());
    root->addChild(lifted);
    root->addChild(menu);
    root->addChild(hidden);
    menu->addChild(icon);
    menu->addChild(below, -1);
    icon->addChild(badge);

    const DrawingOrder order(*root);
    std::vector<const Node*> nodes;
    for (const DrawItem& drawn : order.items()) nodes.push_back(drawn.node);
    // A child with negative z comes before its parent, and global z puts the lifted node last
    // although it was added first. The hidden node is missing together with its child.
    EXPECT_THAT(nodes, ElementsAre(root.get(), below.get(), menu.get(), icon.get(), badge.get(), lifted.get()));
    EXPECT_EQ(order.items()[3].tint.a, 128);
    // The icon does not pass its opacity on, so the badge stays opaque.
    EXPECT_EQ(order.items()[4].tint.a, 255);
}

}  // namespace
}  // namespace engine
