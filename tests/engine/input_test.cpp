#include "engine/scene/input.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/device_clock.h"
#include "engine/scene/stage.h"
#include "engine/spare/named_events.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Inputs : testing::Test {
    Inputs() { stage.show(root); }

    Ref<Node> box(const Ref<Node>& parent, int z = 0) {
        auto node = create<Node>();
        node->setContentSize({100, 100});
        parent->addChild(node, z);
        return node;
    }
    // Adds a listener that records its events. It claims the touches that begin inside the node.
    Ref<TouchListener> listen(Node& node, std::string name, bool swallows = false) {
        auto listener = create<TouchListener>();
        listener->swallows = swallows;
        listener->began = [this, name](Touch& touch) {
            story.push_back(name);
            return touch.target().covers(touch.location());
        };
        listener->moved = [this, name](Touch&) { story.push_back(name + " moved"); };
        listener->ended = [this, name](Touch&) { story.push_back(name + " ended"); };
        listener->cancelled = [this, name](Touch&) { story.push_back(name + " cancelled"); };
        node.addListener(listener);
        return listener;
    }
    std::vector<std::string> take() { return std::exchange(story, {}); }

    std::vector<std::string> story;
    Stage stage;
    Ref<Layer> root = create<Layer>();
};

TEST_F(Inputs, ReachNobodyWhileTheNextSceneWaits) {
    listen(*root, "root");
    auto keys = create<KeyListener>();
    keys->released = [this](Key&) { story.push_back("key"); };
    root->addListener(keys);
    stage.touch({50, 50});
    showScene(create<Scene>(create<Layer>()));
    stage.lift({50, 50});
    stage.tap({50, 50});
    stage.releaseKey(kBackKey);
    EXPECT_THAT(take(), ElementsAre("root", "root cancelled"));
}

TEST_F(Inputs, ReachTheFrontNodeFirstUntilOneSwallows) {
    auto back = box(root);
    auto front = box(root);
    auto child = box(front);
    auto below = box(front, -1);
    listen(*root, "root");
    listen(*below, "below", true);
    listen(*child, "child");
    listen(*front, "front");
    listen(*back, "back");
    stage.touch({50, 50});
    EXPECT_THAT(take(), ElementsAre("child", "front", "below"));
    stage.move({500, 500});
    stage.lift({500, 500});
    EXPECT_THAT(take(),
                ElementsAre("child moved", "front moved", "below moved", "child ended", "front ended", "below ended"));
    back->setGlobalZ(1);
    stage.touch({300, 300});
    EXPECT_THAT(take(), ElementsAre("back", "child", "front", "below", "root"));
    stage.cancelTouch();
    EXPECT_THAT(take(), ElementsAre("root cancelled"));
}

TEST_F(Inputs, StopEvenWhenNobodyClaimed) {
    auto front = box(root);
    listen(*root, "root");
    auto stopper = create<TouchListener>();
    stopper->began = [](Touch& touch) {
        touch.stop();
        return false;
    };
    front->addListener(stopper);
    stage.tap({50, 50});
    EXPECT_THAT(take(), IsEmpty());
}

TEST_F(Inputs, PassHiddenNodesBy) {
    auto panel = box(root);
    auto button = box(panel);
    auto listener = listen(*button, "button");
    panel->setVisible(false);
    listener->worksWhileHidden = true;
    stage.tap({50, 50});
    EXPECT_THAT(take(), IsEmpty());
    panel->setVisible(true);
    button->setVisible(false);
    stage.touch({50, 50});
    // The touch was claimed before, so it continues.
    panel->setVisible(false);
    stage.lift({50, 50});
    EXPECT_THAT(take(), ElementsAre("button", "button ended"));
}

TEST_F(Inputs, KeepTheSecondTapOfTwoFromWhatLiesBehind) {
    TestClock clock;
    listen(*box(root), "back", true);
    const auto front = box(root);
    listen(*front, "front", true);
    stage.tap({10, 10});
    stage.tap({10, 10});
    EXPECT_THAT(take(), ElementsAre("front", "front ended", "front", "front ended"));

    front->setVisible(false);
    clock.advance(0.2);
    stage.tap({20, 5});
    EXPECT_THAT(take(), IsEmpty());
    stage.tap({90, 90});
    EXPECT_THAT(take(), ElementsAre("back", "back ended")) << "another finger's";

    front->setVisible(true);
    stage.tap({10, 10});
    front->removeFromParent();
    clock.advance(0.4);
    stage.tap({10, 10});
    EXPECT_THAT(take(), ElementsAre("front", "front ended", "back", "back ended"));
}

TEST_F(Inputs, RespectWhatChangesWhileTheyAreOnTheirWay) {
    TestClock clock;
    auto back = box(root);
    auto front = box(root);
    auto gone = listen(*back, "gone");
    auto changer = create<TouchListener>();
    const Weak<Node> frontWeak = front;
    changer->began = [&, self = front.get()](Touch&) {
        gone->remove();
        gone->remove();
        listen(*back, "new");
        self->removeFromParent();
        EXPECT_TRUE(frontWeak);
        return true;
    };
    changer->ended = [](Touch&) { FAIL() << "its node has left the stage"; };
    front->addListener(changer);
    front = nullptr;
    stage.tap({50, 50});
    EXPECT_THAT(take(), IsEmpty());
    changer = nullptr;
    EXPECT_FALSE(frontWeak);
    clock.advance(1);
    stage.tap({50, 50});
    EXPECT_THAT(take(), ElementsAre("new", "new ended"));
}

TEST_F(Inputs, CanBeTakenOverByADrag) {
    auto list = box(root);
    auto button = box(list);
    listen(*button, "button");
    listen(*list, "list")->moved = [this](Touch& touch) {
        story.push_back("list moved");
        if (touch.location().x - touch.start().x > 10) touch.takeOver();
    };
    stage.touch({50, 50});
    stage.move({55, 50});
    take();
    stage.move({65, 50});
    stage.lift({65, 50});
    EXPECT_THAT(take(), ElementsAre("button moved", "list moved", "button cancelled", "list ended"));
}

TEST_F(Inputs, StayOutOfClippedRows) {
    auto list = box(root);
    list->setLimitsTouches(true);
    auto row = box(list);
    row->setPosition({0, 60});
    listen(*row, "row");
    listen(*list, "list");
    stage.tap({50, 120});
    EXPECT_THAT(take(), ElementsAre("list"));
    stage.tap({50, 80});
    EXPECT_THAT(take(), ElementsAre("row", "list", "row ended", "list ended"));
}

TEST_F(Inputs, OfKeysGoToAllUntilOneStops) {
    auto panel = box(root);
    bool stops = false;
    for (const auto& [node, name] : {std::pair{Ref<Node>(root), "root"}, {panel, "panel"}}) {
        auto listener = create<KeyListener>();
        listener->released = [&, name = std::string(name)](Key& key) {
            story.push_back(name);
            EXPECT_EQ(key.code(), kBackKey);
            if (stops) key.stop();
        };
        node->addListener(listener);
    }
    stage.releaseKey(kBackKey);
    EXPECT_THAT(take(), ElementsAre("panel", "root"));
    stops = true;
    stage.releaseKey(kBackKey);
    EXPECT_THAT(take(), ElementsAre("panel"));
    root->removeListenersOfTree();
    stage.releaseKey(kBackKey);
    EXPECT_THAT(take(), IsEmpty());
}

TEST_F(Inputs, TypedIntoABoxReachNoListenerButTheBackKeyDoes) {
    struct Box : Node, TextTaker {
        void typed(std::string_view text) override { taken += text; }
        void pressed(EditKey) override { taken += "!"; }
        void touchBeganAt(Vec2) override { director().input().setTextTaker(nullptr); }
        std::string taken;
    };
    auto listener = create<KeyListener>();
    listener->released = [&](Key& key) { story.push_back(std::to_string(key.code())); };
    root->addListener(listener);
    listen(*root, "root");
    auto box = create<Box>();
    director().input().setTextTaker(box.get());
    stage.type("hello");
    stage.pressReturn();
    stage.releaseKey('h');
    stage.releaseKey(kBackKey);
    stage.tap({1, 1});
    stage.type("unheard");
    EXPECT_EQ(box->taken, "hello!");
    EXPECT_THAT(take(), ElementsAre("6", "root", "root ended"));
    director().input().setTextTaker(box.get());
    box = nullptr;
    EXPECT_FALSE(director().input().textTaker());
}

TEST_F(Inputs, ByNameRunInOrderAndMayEndThemselves) {
    auto tell = [this](std::string what) { return [this, what](Object*) { story.push_back(what); }; };
    listenFor("ShowGamePlay", [&](Object* sent) {
        EXPECT_EQ(as<Layer>(sent), root.get());
        story.push_back("first");
        listenFor("ShowGamePlay", tell("added"));
    });
    auto second = listenFor("ShowGamePlay", [&, kept = std::string("captures live until it returns")](Object*) {
        stopListeningFor("ShowGamePlay");
        story.push_back(kept);
    });
    listenFor("ShowGamePlay", tell("third"));
    listenFor("ShowController", tell("other"));
    second = nullptr;
    send("ShowGamePlay", root.get());
    EXPECT_THAT(take(), ElementsAre("first", "captures live until it returns"));
    send("ShowGamePlay");
    send("ShowController");
    EXPECT_THAT(take(), ElementsAre("other"));
    stopListeningFor("ShowController");
}

}  // namespace
}  // namespace engine
