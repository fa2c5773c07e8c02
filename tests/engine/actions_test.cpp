/*
 * Runs actions on nodes in frame steps of chosen lengths and checks positions, events and
 * lifetimes afterwards. The fixture puts one node on the running layer, and the actions made by
 * recordAction append to a shared list that shows what ran and in which order. Starting an action
 * changes nothing yet: its effects appear when the stage steps.
 */
#include "engine/actions/actions.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/test_stage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Actions : testing::Test {
    Actions() {
        stage.show(create<Layer>());
        mainLayer()->addChild(node);
    }
    auto recordAction(std::string event) {
        return call([this, event] { events.push_back(event); });
    }

    TestStage stage;
    Ref<Node> node = create<Node>();
    std::vector<std::string> events;
};

TEST_F(Actions, SequencePassesTheRemainingTimeToItsNextAction) {
    node->run(
        sequence(moveTo(0.5f, {10, 0}), recordAction("there"), wait(0.25f), moveBy(1, {10, 0}), recordAction("end")));
    // The action has been started, but it first acts in a frame step.
    EXPECT_EQ(node->x(), 0);
    stage.step(1);
    EXPECT_THAT(events, ElementsAre("there"));
    // The step of 1 s is used up by 0.5 s of moving and 0.25 s of waiting. The other 0.25 s go to
    // the second move: 10 + 0.25 * 10 = 12.5.
    EXPECT_FLOAT_EQ(node->x(), 12.5f);
    stage.step(0.75f);
    EXPECT_THAT(events, ElementsAre("there", "end"));
    EXPECT_EQ(node->x(), 20);
}

TEST_F(Actions, StartWithZeroElapsedTimeWhenAddedDuringAFrameStep) {
    // The inner move is added in the middle of a step of 0.5 s. If it received that time, the node
    // would already be at 5 after the first step.
    node->run(call([&] { node->run(moveBy(1, {10, 0})); }));
    auto late = create<Node>();
    node->scheduleOnce("late", 0, [&] {
        late->setPosition({-100, 0});
        late->run(sequence(call([&] { late->setPosition({0, 0}); }), moveBy(1, {10, 0})));
        mainLayer()->addChild(late);
    });
    stage.step(0.5f);
    EXPECT_EQ(node->x(), 0);
    // The action sets the position before the first frame is drawn.
    EXPECT_EQ(late->x(), 0);
    stage.step(0.5f);
    EXPECT_EQ(node->x(), 5);
    EXPECT_EQ(late->x(), 5);
}

TEST_F(Actions, StopActionsDoesNotCancelActionsThatAreStartedAfterwards) {
    const ActionHandle run = node->run(sequence(recordAction("first"), call([&] {
                                                    // This stops the sequence that is just running and
                                                    // also the second action, which has not begun yet.
                                                    // The action started on the next line must survive,
                                                    // although it is added within the same call.
                                                    node->stopActions();
                                                    node->run(recordAction("started after the stop"));
                                                }),
                                                recordAction("never")));
    node->run(recordAction("never either"));
    EXPECT_TRUE(run.isRunning());
    stage.step();
    EXPECT_FALSE(run.isRunning());
    stage.step();
    EXPECT_THAT(events, ElementsAre("first", "started after the stop"));
}

TEST_F(Actions, CanRemoveAndDestroyTheirOwnNode) {
    const Weak<Node> weak = node;
    auto held = create<Node>();
    const Weak<Node> heldWeak = held;
    // The callback gives up the fixture's reference and removes the node from its parent, yet goes
    // on using the node and its own captures. Both must therefore stay alive until the callback
    // returns, and the rest of the sequence and of the parallel action must not run.
    node->run(parallel(sequence(call([this, held] {
                                    const Weak<Node> self = node;
                                    node = nullptr;
                                    self->removeFromParent();
                                    EXPECT_FALSE(self->isOnStage());
                                    held->setTag(5);
                                }),
                                recordAction("never")),
                       recordAction("nor this")));
    // From here on only the callback holds this node, so heldWeak shows whether the callback
    // itself is destroyed after the step.
    held = nullptr;
    stage.step();
    EXPECT_FALSE(weak);
    EXPECT_FALSE(heldWeak);
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(Actions, PauseWhileTheirNodeIsNotOnTheStage) {
    // With CleanUp::No the node keeps its actions. The sequence halts right after the call, even
    // though the next action needs no time and could have run in the same step.
    node->run(sequence(call([&] { node->removeFromParent(Node::CleanUp::No); }), recordAction("back")));
    stage.step(1);
    stage.step(1);
    EXPECT_THAT(events, IsEmpty());
    mainLayer()->addChild(node);
    stage.step();
    EXPECT_THAT(events, ElementsAre("back"));
}

TEST_F(Actions, RepeatedActionStartsAtMostOneRepetitionPerFrameStep) {
    // The repeated action takes no time, so without the limit of one repetition per step the loop
    // would never end.
    const ActionHandle lone = node->run(repeatForever(recordAction("tick")));
    stage.step(1);
    stage.step(1);
    EXPECT_EQ(events.size(), 2u);
    // The handle is const, so a copy is stopped. Copies refer to the same running action.
    ActionHandle(lone).stop();
    stage.step(1);
    EXPECT_EQ(events.size(), 2u);

    node->run(sequence(repeat(3, moveBy(0.4f, {4, 0})), recordAction("done")));
    // The remaining 0.1 s count for the second repetition, which begins in the next step.
    stage.step(0.5f);
    EXPECT_FLOAT_EQ(node->x(), 4);
    stage.step(0.1f);
    // The second repetition has now had 0.1 + 0.1 of its 0.4 s, which is half of its 4 points: 4 +
    // 2 = 6. The next 0.2 s complete it, and the last 0.4 s are the third repetition.
    EXPECT_FLOAT_EQ(node->x(), 6);
    stage.step(0.2f);
    stage.step(0.4f);
    EXPECT_FLOAT_EQ(node->x(), 12);
    EXPECT_EQ(events.back(), "done");

    // A negative wait counts as 0 seconds. It does not shorten the other actions of the sequence.
    node->run(repeatForever(sequence(moveBy(0.5f, {10, 0}), wait(-3))));
    stage.step(0.5f);
    stage.step(0.5f);
    EXPECT_FLOAT_EQ(node->x(), 32);
}

TEST_F(Actions, SameActionRunsIndependentlyOnSeveralNodes) {
    auto other = create<Node>();
    mainLayer()->addChild(other);
    // An action is only a description. Each run keeps its own progress, so one object can be
    // started twice on a node and later on another one.
    const Action slide = moveBy(1, {10, 0});
    node->run(slide);
    node->run(slide);  // overlapping moves add up
    stage.step(0.5f);
    other->run(slide);
    stage.step(0.5f);
    EXPECT_FLOAT_EQ(node->x(), 20);
    EXPECT_FLOAT_EQ(other->x(), 5);
}

TEST_F(Actions, EndExactlyAtTheirTargetValues) {
    node->run(parallel(scaleTo(0.3f, 0.7f, -1.1f), fadeTo(0.3f, 160), rotateBy(0.3f, 370),
                       bezierTo(0.3f, {1, 1}, {2, 2}, {0.1f, 0.7f})));
    stage.run(0.3f);
    // The comparison is exact on purpose: the last step has to set the target itself, not a value
    // that interpolation has rounded.
    EXPECT_EQ(node->scaleX(), 0.7f);
    EXPECT_EQ(node->scaleY(), -1.1f);
    EXPECT_EQ(node->opacity(), 160);
    EXPECT_FLOAT_EQ(node->rotation(), 370);
    EXPECT_EQ(node->position(), (Vec2{0.1f, 0.7f}));
    // A duration of 0 must finish in one step, without dividing by it.
    node->run(fadeOut(0));
    stage.step();
    EXPECT_EQ(node->opacity(), 0);
}

TEST_F(Actions, EasingChangesTheProgressOfAnActionButNotItsDuration) {
    node->run(easeIn(moveTo(1, {100, 0}), 0.5f));
    auto other = create<Node>();
    mainLayer()->addChild(other);
    other->run(sequence(easeOut(moveTo(1, {100, 0}), 0.5f), recordAction("end")));
    stage.step(0.25f);
    // The rate is an exponent of the progress. Ease in gives 0.25 ^ 0.5 = 0.5, and ease out gives
    // 0.25 ^ (1 / 0.5) = 0.0625.
    EXPECT_NEAR(node->x(), 50, 0.1);
    EXPECT_NEAR(other->x(), 6.25, 0.1);
    EXPECT_THAT(events, IsEmpty());
    stage.step(0.75f);
    EXPECT_EQ(node->x(), 100);
    EXPECT_EQ(other->x(), 100);
    EXPECT_THAT(events, ElementsAre("end"));
}

TEST_F(Actions, BlinkingNodeIsVisibleAgainWhenItsActionStops) {
    node->run(blink(1, 2));
    std::vector<bool> seen;
    for (int i = 0; i < 4; ++i) {
        // Each of the two blinks lasts 0.5 s, hidden first and then visible. The short first step
        // puts the samples at 0.125, 0.375, 0.625 and 0.875 s, in the middle of these phases and
        // away from their borders.
        stage.step(i == 0 ? 0.125f : 0.25f);
        seen.push_back(node->isVisible());
    }
    EXPECT_THAT(seen, ElementsAre(false, true, false, true));
    // The earlier blink has 0.125 s left, so it ends within the next step. The node must stay
    // hidden then, because the new blink is in its hidden half.
    node->run(blink(1, 1));
    stage.step(0.25f);
    EXPECT_FALSE(node->isVisible());
    node->stopActions();
    EXPECT_TRUE(node->isVisible());
}

}  // namespace
}  // namespace engine
