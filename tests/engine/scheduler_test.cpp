/*
 * Checks when timers fire, what elapsed time they receive and how they end. The tests schedule
 * callbacks on a Clock node that is shown on the stage, advance time with stage.step() and read
 * the recorded calls. The last test uses the scheduler directly, for an owner that is not a node.
 */
#include "engine/scene/scheduler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/test_stage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::FloatEq;
using testing::IsEmpty;

struct Clock : Layer {
    void tick(float seconds) { calls.push_back(seconds); }
    void tock() { ++tocks; }
    std::vector<float> calls;
    int tocks = 0;
};

struct SchedulerTest : testing::Test {
    SchedulerTest() { stage.show(clock); }
    TestStage stage;
    Ref<Clock> clock = create<Clock>();
};

TEST_F(SchedulerTest, SkipsMissedTimerCallsAfterALongFrame) {
    clock->schedule(&Clock::tick, 1);
    clock->schedule(&Clock::tock, 0);
    stage.step(0.75f);
    // The steps add up to 1.25 s, so the timer of 1 s fires once and receives the whole 1.25 s
    // since its start.
    stage.step(0.5f);
    EXPECT_THAT(clock->calls, ElementsAre(FloatEq(1.25f)));
    stage.step(0.75f);  // The remaining 0.25 s count for the next interval.
    EXPECT_THAT(clock->calls, ElementsAre(FloatEq(1.25f), FloatEq(0.75f)));
    // 3.5 s cover three intervals but cause one call, and the half second left over completes the
    // next interval with the step below.
    stage.step(3.5f);  // Missed calls are skipped.
    EXPECT_EQ(clock->calls.size(), 3u);
    stage.step(0.5f);
    EXPECT_EQ(clock->calls.size(), 4u);
    // An interval of 0 means one call in each step, and there were five steps.
    EXPECT_EQ(clock->tocks, 5);
}

TEST_F(SchedulerTest, RoundingOfFrameTimesDoesNotDelayTimers) {
    clock->schedule(&Clock::tick, 1);
    // 1/30 has no exact float value, so thirty of them need not add up to exactly 1. The timer
    // still has to fire in the thirtieth step.
    for (int i = 0; i < 29; ++i) stage.step(1.0f / 30);
    EXPECT_THAT(clock->calls, IsEmpty());
    stage.step(1.0f / 30);
    EXPECT_EQ(clock->calls.size(), 1u);
    stage.run(9);
    EXPECT_EQ(clock->calls.size(), 10u);
}

TEST_F(SchedulerTest, RestartsATimerThatIsScheduledAgain) {
    clock->schedule("close", 3, [&](float seconds) { clock->tick(seconds); });
    stage.step(2);
    // The same key replaces the function, the interval and the time already counted. The old timer
    // would fire after one more second; the minus sign shows which function ran.
    clock->schedule("close", 2, [&](float seconds) { clock->tick(-seconds); });
    stage.step(1);
    EXPECT_THAT(clock->calls, IsEmpty());
    stage.step(1);
    EXPECT_THAT(clock->calls, ElementsAre(-2));
    EXPECT_TRUE(clock->isScheduled("close"));
    clock->unschedule("close");
    // Removing a timer that is already gone must do no harm.
    clock->unschedule("close");
    EXPECT_FALSE(clock->isScheduled("close"));
}

TEST_F(SchedulerTest, OneShotTimerCanScheduleItselfAgain) {
    int shots = 0;
    std::function<void()> shoot = [&] {
        // A one-shot timer is removed before its function runs, which leaves the key free for the
        // new call.
        EXPECT_FALSE(clock->isScheduled("shot"));
        if (++shots < 3) clock->scheduleOnce("shot", 0, shoot);
    };
    clock->scheduleOnce("shot", 0, shoot);
    stage.step();
    EXPECT_EQ(shots, 1);  // A timer is not called in the step in which it was scheduled.
    for (int i = 0; i < 5; ++i) stage.step();
    EXPECT_EQ(shots, 3);
}

TEST_F(SchedulerTest, TimerCallbackCanDestroyItsOwner) {
    auto panel = create<Clock>();
    clock->addChild(panel);
    const Weak<Clock> weak = panel;
    // A plain pointer, because a Ref captured by the panel's own timer would keep the panel alive.
    auto* fields = panel.get();
    // The timer's function, its captures and the owner of the timer stay alive until the function returns.
    panel->schedule("close", 0, [fields, text = std::string("still here after the panel went")] {
        fields->removeFromParent();
        EXPECT_FALSE(fields->isScheduled("close"));
        fields->tocks = static_cast<int>(text.size());
    });
    // This timer and the update are due in the same step in which the first timer removes the
    // panel, so the scheduler has to cope with a vanished owner in the middle of its round.
    panel->schedule(&Clock::tock, 0);
    panel->scheduleUpdate();
    panel = nullptr;
    stage.step();
    EXPECT_FALSE(weak);
}

TEST_F(SchedulerTest, TimersOutsideTheSceneContinueAfterASceneChange) {
    struct Controller : Object {
        int calls = 0;
        void refill() { ++calls; }
    };
    auto controller = create<Controller>();
    scheduler().schedule(*controller, &Controller::refill, 1, {*controller, &Controller::refill});
    stage.step(1);
    stage.show(create<Layer>());
    stage.step(1);
    EXPECT_EQ(controller->calls, 2);
    controller = nullptr;
    // The controller is gone, so this step must not call into it.
    stage.step(1);
}

}  // namespace
}  // namespace engine
