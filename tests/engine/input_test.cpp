/*
 * Drives a TestStage with simulated touches, taps and keys and checks which listeners hear them
 * and in which order. Listeners append a name to the fixture's shared event list, and takeEvents()
 * reads and empties it, so an expectation covers what happened since the previous reading. Nodes
 * are 100 x 100 boxes that overlap at the same origin unless a test moves them, which makes the
 * order of the nodes decide who hears a touch first. The last part tests named events, which are
 * sent by name instead of travelling through the nodes.
 */
#include "engine/scene/input.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/device_clock.h"
#include "engine/scene/test_stage.h"
#include "engine/spare/named_events.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct InputTest : testing::Test {
    InputTest() { stage.show(root); }

    // Both the order of adding and `z` matter: a later sibling lies in front of an earlier one,
    // and a negative `z` puts the box behind its parent.
    Ref<Node> addBox(const Ref<Node>& parent, int z = 0) {
        auto node = create<Node>();
        node->setContentSize({100, 100});
        parent->addChild(node, z);
        return node;
    }
    // Adds a listener that records its events. It claims the touches that begin inside the node.
    Ref<TouchListener> addTouchListener(Node& node, std::string name, bool swallows = false) {
        auto listener = create<TouchListener>();
        listener->swallowsTouches = swallows;
        // The name is recorded before the position is checked. A bare name in the events therefore
        // means that the listener was asked, and a later "moved" or "ended" shows that it also
        // claimed the touch.
        listener->began = [this, name](Touch& touch) {
            events.push_back(name);
            return touch.target().containsPoint(touch.location());
        };
        listener->moved = [this, name](Touch&) { events.push_back(name + " moved"); };
        listener->ended = [this, name](Touch&) { events.push_back(name + " ended"); };
        listener->cancelled = [this, name](Touch&) { events.push_back(name + " cancelled"); };
        node.addListener(listener);
        return listener;
    }
    std::vector<std::string> takeEvents() { return std::exchange(events, {}); }

    std::vector<std::string> events;
    TestStage stage;
    Ref<Layer> root = create<Layer>();
};

TEST_F(InputTest, TouchesAndKeysAreIgnoredWhileASceneChangeIsPending) {
    addTouchListener(*root, "root");
    auto keys = create<KeyListener>();
    keys->released = [this](KeyEvent&) { events.push_back("key"); };
    root->addListener(keys);
    stage.touch({50, 50});
    // The root has claimed the touch by now, so it must learn that the touch is over. It hears
    // "cancelled", and the end, the tap and the key that follow leave no trace.
    showScene(create<Scene>(create<Layer>()));
    stage.endTouch({50, 50});
    stage.tap({50, 50});
    stage.releaseKey(kBackKey);
    EXPECT_THAT(takeEvents(), ElementsAre("root", "root cancelled"));
}

TEST_F(InputTest, TouchesReachFrontNodesFirstUntilAListenerSwallowsThem) {
    auto back = addBox(root);
    auto front = addBox(root);
    auto child = addBox(front);
    // From front to back, the nodes are now child, front, below, back and root. "below" claims and
    // swallows the touch, so back and root are not even asked.
    auto below = addBox(front, -1);
    addTouchListener(*root, "root");
    addTouchListener(*below, "below", true);
    addTouchListener(*child, "child");
    addTouchListener(*front, "front");
    addTouchListener(*back, "back");
    stage.touch({50, 50});
    EXPECT_THAT(takeEvents(), ElementsAre("child", "front", "below"));
    // The point is outside the boxes, but a claimed touch follows its listeners wherever it goes.
    stage.moveTouch({500, 500});
    stage.endTouch({500, 500});
    EXPECT_THAT(takeEvents(),
                ElementsAre("child moved", "front moved", "below moved", "child ended", "front ended", "below ended"));
    // The global z lifts this box over the whole tree, although `front` was added later. At (300,
    // 300) no box claims the touch. "below" swallows nothing that it has not claimed, so the root
    // is reached and is the one listener that hears the cancellation.
    back->setGlobalZ(1);
    stage.touch({300, 300});
    EXPECT_THAT(takeEvents(), ElementsAre("back", "child", "front", "below", "root"));
    stage.cancelTouch();
    EXPECT_THAT(takeEvents(), ElementsAre("root cancelled"));
}

TEST_F(InputTest, TouchListenerCanStopATouchWithoutClaimingIt) {
    auto front = addBox(root);
    addTouchListener(*root, "root");
    auto stopper = create<TouchListener>();
    stopper->began = [](Touch& touch) {
        // Returning false alone would pass the touch on to the root. After stop(), the root hears
        // neither the beginning nor the end.
        touch.stop();
        return false;
    };
    front->addListener(stopper);
    stage.tap({50, 50});
    EXPECT_THAT(takeEvents(), IsEmpty());
}

TEST_F(InputTest, HiddenNodesReceiveNoNewTouches) {
    auto panel = addBox(root);
    auto button = addBox(panel);
    addTouchListener(*button, "button");
    // The button must be unreachable both when its parent is hidden and when it is hidden itself.
    for (Node* hidden : {panel.get(), button.get()}) {
        hidden->setVisible(false);
        stage.tap({50, 50});
        EXPECT_THAT(takeEvents(), IsEmpty());
        hidden->setVisible(true);
    }
    stage.touch({50, 50});
    // The touch was claimed before, so it continues.
    panel->setVisible(false);
    stage.endTouch({50, 50});
    EXPECT_THAT(takeEvents(), ElementsAre("button", "button ended"));
}

TEST_F(InputTest, SecondTapOfADoubleTapDoesNotReachTheNodeBehindAClosedPanel) {
    TestClock clock;
    addTouchListener(*addBox(root), "back", true);
    const auto front = addBox(root);
    addTouchListener(*front, "front", true);
    stage.tap({10, 10});
    stage.tap({10, 10});
    EXPECT_THAT(takeEvents(), ElementsAre("front", "front ended", "front", "front ended"));

    // Stands for a panel that closes on the first tap. The tap at (20, 5) follows 0.2 seconds
    // later and about 11 points from (10, 10), so it counts as the second half of a double tap and
    // is dropped instead of reaching "back".
    front->setVisible(false);
    clock.advance(0.2);
    stage.tap({20, 5});
    EXPECT_THAT(takeEvents(), IsEmpty());
    stage.tap({90, 90});
    EXPECT_THAT(takeEvents(), ElementsAre("back", "back ended")) << "a tap at another position is no double tap";

    front->setVisible(true);
    stage.tap({10, 10});
    front->removeFromParent();
    // This tap is at the same position as the one before, but 0.4 seconds later. That is too late
    // for a double tap, so "back" receives it.
    clock.advance(0.4);
    stage.tap({10, 10});
    EXPECT_THAT(takeEvents(), ElementsAre("front", "front ended", "back", "back ended"));
}

TEST_F(InputTest, ListenersAndNodesCanBeRemovedDuringATouchEvent) {
    TestClock clock;
    auto back = addBox(root);
    auto front = addBox(root);
    auto gone = addTouchListener(*back, "gone");
    auto changer = create<TouchListener>();
    const Weak<Node> frontWeak = front;
    // Captures a plain pointer because a Ref would form a cycle: the node owns the listener, and
    // the listener would own the node.
    changer->began = [&, self = front.get()](Touch&) {
        gone->remove();
        // Removing a listener twice must do no harm.
        gone->remove();
        // A listener that is added during an event must wait for the next touch, although its node
        // lies behind this one and would be asked later.
        addTouchListener(*back, "new");
        self->removeFromParent();
        // The test gave up its own reference before the tap and the parent has just released the
        // node, so the event dispatch must keep it alive until this function returns.
        EXPECT_TRUE(frontWeak);
        return true;
    };
    changer->ended = [](Touch&) { FAIL() << "the node of this listener has been removed"; };
    front->addListener(changer);
    front = nullptr;
    stage.tap({50, 50});
    EXPECT_THAT(takeEvents(), IsEmpty());
    changer = nullptr;
    EXPECT_FALSE(frontWeak);
    // Without this pause, the next tap at the same position would be taken for a double tap.
    clock.advance(1);
    stage.tap({50, 50});
    EXPECT_THAT(takeEvents(), ElementsAre("new", "new ended"));
}

TEST_F(InputTest, ListenerThatClaimsATouchExclusivelyCancelsItForOtherListeners) {
    auto list = addBox(root);
    auto button = addBox(list);
    addTouchListener(*button, "button");
    addTouchListener(*list, "list")->moved = [this](Touch& touch) {
        events.push_back("list moved");
        // The first move covers 5 points and claims nothing. The second reaches 65 - 50 = 15
        // points. The button lies in front and still hears that move before it is cancelled.
        if (touch.location().x - touch.start().x > 10) touch.claimExclusively();
    };
    stage.touch({50, 50});
    stage.moveTouch({55, 50});
    takeEvents();
    stage.moveTouch({65, 50});
    stage.endTouch({65, 50});
    EXPECT_THAT(takeEvents(), ElementsAre("button moved", "list moved", "button cancelled", "list ended"));
}

TEST_F(InputTest, ClippedPartsOfANodeReceiveNoTouches) {
    auto list = addBox(root);
    list->setClipsTouches(true);
    auto row = addBox(list);
    // The row covers the heights 60 to 160, but its list ends at 100. At 120 the row is hit but
    // clipped, so it is not even asked. The list is asked but does not contain the point, hence no
    // "list ended".
    row->setPosition({0, 60});
    addTouchListener(*row, "row");
    addTouchListener(*list, "list");
    stage.tap({50, 120});
    EXPECT_THAT(takeEvents(), ElementsAre("list"));
    stage.tap({50, 80});
    EXPECT_THAT(takeEvents(), ElementsAre("row", "list", "row ended", "list ended"));
}

TEST_F(InputTest, KeyEventReachesAllListenersUntilOneListenerStopsIt) {
    auto panel = addBox(root);
    bool stops = false;
    for (const auto& [node, name] : {std::pair{Ref<Node>(root), "root"}, {panel, "panel"}}) {
        auto listener = create<KeyListener>();
        // `stops` is captured by reference so that the test can change it between two keys. The
        // name is copied because the listener outlives the loop.
        listener->released = [&, name = std::string(name)](KeyEvent& key) {
            events.push_back(name);
            EXPECT_EQ(key.code(), kBackKey);
            if (stops) key.stop();
        };
        node->addListener(listener);
    }
    stage.releaseKey(kBackKey);
    EXPECT_THAT(takeEvents(), ElementsAre("panel", "root"));
    stops = true;
    stage.releaseKey(kBackKey);
    EXPECT_THAT(takeEvents(), ElementsAre("panel"));
}

TEST_F(InputTest, KeyListenersReceiveOnlyTheBackKeyDuringTextInput) {
    struct Box : Node, TextInputTarget {
        void onTextTyped(std::string_view text) override { taken += text; }
        void onEditKeyPressed(EditKey) override { taken += "!"; }
        // The target hears of the touch although it is not on the stage. It ends the text input
        // here, and the touch still goes on to the root.
        void onTouchBegan(Vec2) override { director().input().setTextInputTarget(nullptr); }
        std::string taken;
    };
    auto listener = create<KeyListener>();
    listener->released = [&](KeyEvent& key) { events.push_back(std::to_string(key.code())); };
    root->addListener(listener);
    addTouchListener(*root, "root");
    auto box = create<Box>();
    director().input().setTextInputTarget(box.get());
    stage.type("hello");
    stage.pressReturn();
    // During text input the letter key is withheld from key listeners, so the sole code recorded
    // is that of the back key.
    stage.releaseKey('h');
    stage.releaseKey(kBackKey);
    stage.tap({1, 1});
    stage.type("unheard");
    EXPECT_EQ(box->taken, "hello!");
    EXPECT_THAT(takeEvents(), ElementsAre("6", "root", "root ended"));
    director().input().setTextInputTarget(box.get());
    // The input must not own its target. When the target is destroyed, the pointer to it becomes
    // null.
    box = nullptr;
    EXPECT_FALSE(director().input().textInputTarget());
}

struct NamedEvents : InputTest {};

TEST_F(NamedEvents, CallListenersInOrderAndSkipListenersThatWereRemovedMeanwhile) {
    auto record = [this](std::string what) { return [this, what](Object*) { events.push_back(what); }; };
    listenFor("ShowGamePlay", [&](Object* sent) {
        EXPECT_EQ(as<Layer>(sent), root.get());
        events.push_back("first");
        listenFor("ShowGamePlay", record("added"));
    });
    // This listener removes every listener of its name while it is running, itself included. Its
    // captured text must survive until the last line, "third" must be skipped, and "added" goes
    // too, so the second sending reaches nobody.
    auto second = listenFor("ShowGamePlay", [&, kept = std::string("captures live until it returns")](Object*) {
        stopListeningFor("ShowGamePlay");
        events.push_back(kept);
    });
    listenFor("ShowGamePlay", record("third"));
    listenFor("ShowController", record("other"));
    // Giving up the returned reference does not end the listening.
    second = nullptr;
    send("ShowGamePlay", root.get());
    EXPECT_THAT(takeEvents(), ElementsAre("first", "captures live until it returns"));
    send("ShowGamePlay");
    send("ShowController");
    EXPECT_THAT(takeEvents(), ElementsAre("other"));
    // The listener captures this fixture, so it must not outlive the test.
    stopListeningFor("ShowController");
}

}  // namespace
}  // namespace engine
