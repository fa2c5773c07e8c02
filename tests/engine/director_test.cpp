/*
 * Checks what the director does in a frame step and in which order: launch, scene change, posted
 * functions, actions and timers. Layers, callbacks and applications write to one event list, and
 * the tests compare it with the expected order. A requested scene waits until the next step, which
 * is why tests often clear the list between a request and the step they examine. Other tests cover
 * pausing, ending, measured time and the size of the visible area.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/main_thread.h"
#include "engine/scene/application.h"
#include "engine/scene/test_stage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using EventList = std::vector<std::string>;

// Writes down when it enters, leaves and dies. It keeps a reference to the list, so the list must
// outlive the layer.
class RecordingLayer : public Layer {
public:
    RecordingLayer(EventList& events, std::string name) : events_(events), name_(std::move(name)) {}
    void onEnterStage() override {
        // The base class goes first here and last in onLeaveStage, so in both cases the event is
        // recorded while the layer is on the stage.
        Layer::onEnterStage();
        events_.push_back(name_ + " enters");
        if (onEntered) onEntered();
    }
    void onLeaveStage() override {
        events_.push_back(name_ + " leaves" + (mainLayer() == this ? " while running" : ""));
        Layer::onLeaveStage();
    }
    void update(float) override { events_.push_back("update"); }
    ~RecordingLayer() override { events_.push_back(name_ + " dies"); }

    std::function<void()> onEntered;

private:
    EventList& events_;
    std::string name_;
};

struct DirectorTest : testing::Test {
    auto makeRecorder(std::string event) {
        return [this, event] { events.push_back(event); };
    }
    Ref<RecordingLayer> makeLayer(std::string name) { return create<RecordingLayer>(events, std::move(name)); }

    // Declared before the stage and thus destroyed after it, because layers that die with the
    // stage still write to this list.
    EventList events;
    TestStage stage;
};

TEST_F(DirectorTest, ChangesTheSceneBeforeItRunsPostedFunctionsAndActions) {
    auto old = makeLayer("old");
    old->run(call(makeRecorder("action")));
    old->schedule("timer", 0, makeRecorder("timer"));
    old->scheduleUpdate();
    performOnMainThread([&] {
        events.push_back("posted");
        performOnMainThread(makeRecorder("posted later"));
    });
    showScene(create<Scene>(old));
    // showScene only stores the request, and the next step carries it out.
    EXPECT_EQ(director().runningScene(), nullptr);
    // The scene is now the only owner, so the event of its death shows when the director lets go
    // of it.
    old = nullptr;
    stage.step();
    // The layer was added in this step. Its actions begin in this step with 0 s, and its timers begin in the next step.
    EXPECT_THAT(events, ElementsAre("old enters", "posted", "action"));
    events.clear();

    showScene(create<Scene>(makeLayer("dropped")));
    // This replaces a scene that is still waiting. The dropped layer dies at once, without ever
    // entering or leaving.
    showScene(create<Scene>(makeLayer("new")));
    EXPECT_THAT(events, ElementsAre("dropped dies"));
    events.clear();
    stage.step();
    // The old layer is still the main layer while it leaves, and it is dead before the new one
    // enters. The function posted from within a posted function had to wait for this step.
    EXPECT_THAT(events, ElementsAre("old leaves while running", "old dies", "new enters", "posted later"));
}

TEST_F(DirectorTest, RunsNoTimersPostedFunctionsOrSceneChangesWhilePaused) {
    auto layer = makeLayer("layer");
    stage.show(layer);
    float seconds = 0;
    layer->schedule("timer", 0, [&](float dt) { seconds += dt; });
    director().pause();
    // Pauses are not counted: the single resume below ends both.
    director().pause();
    events.clear();
    performOnMainThread(makeRecorder("posted"));
    showScene(create<Scene>(makeLayer("next")));
    stage.step(1);
    EXPECT_THAT(events, IsEmpty());
    EXPECT_EQ(seconds, 0);
    director().resume();
    stage.step(0.5f);
    // The requests made during the pause are kept and carried out in the usual order. The test
    // still holds the layer, so no death is recorded.
    EXPECT_THAT(events, ElementsAre("layer leaves while running", "next enters", "posted"));
}

TEST_F(DirectorTest, RemovesTheSceneAndPostedFunctionsWhenTheProgramEnds) {
    stage.show(makeLayer("layer"));
    events.clear();
    // The function owns a layer, whose death shows when the function is destroyed. A function
    // posted while the program ends is dropped without a call.
    performOnMainThread([&, held = makeLayer("held")] {
        performOnMainThread(makeRecorder("never"));
        director().end();
    });
    EXPECT_TRUE(director().runningScene());
    EXPECT_FALSE(director().step(0));
    // Further steps after the end are harmless and keep returning false.
    EXPECT_FALSE(director().step(0));
    EXPECT_THAT(events, ElementsAre("held dies", "layer leaves while running", "layer dies"));
}

TEST_F(DirectorTest, LaunchesTheApplicationBeforeTheFirstSceneAndEndsIfTheLaunchFails) {
    struct Game : Application {
        explicit Game(DirectorTest& test) : test(test) {
            // Posted before the launch, this function still has to wait until the first scene has
            // entered.
            performOnMainThread(test.makeRecorder("posted while loading"));
        }
        bool onLaunch() override {
            test.events.push_back("launched");
            showScene(create<Scene>(test.makeLayer("splash")));
            return willing;
        }
        void onEnterBackground() override { test.events.push_back("background"); }
        DirectorTest& test;
        bool willing = true;
    };
    Game game(*this);
    stage.step();
    EXPECT_THAT(events, ElementsAre("launched", "splash enters", "posted while loading"));
    director().enterBackground();
    EXPECT_EQ(events.back(), "background");

    events.clear();
    // The reset lets the same game object be launched a second time. It also removes the splash
    // scene, whose events are cleared afterwards.
    resetDirector();
    events.clear();
    game.willing = false;
    EXPECT_FALSE(director().step(0));
    // The launch fails after a scene was requested, so that scene is dropped before it enters.
    EXPECT_THAT(events, ElementsAre("launched", "splash dies"));
}

TEST_F(DirectorTest, DoesNotLaunchAnApplicationThatWasClosedBeforeItsFirstStep) {
    struct Game : Application {
        bool onLaunch() override { return isLaunched = true; }
        bool isLaunched = false;
    };
    Game game;
    director().closeApplication();
    EXPECT_FALSE(director().step(0));
    EXPECT_FALSE(game.isLaunched);
}

TEST_F(DirectorTest, LimitsTheMeasuredFrameTimeToATenthOfASecond) {
    struct Game : Application {
        bool onLaunch() override {
            auto layer = create<Layer>();
            layer->schedule("step", 0, [this](float dt) {
                steps.push_back(dt);
                // The pause of 250 ms falls into the time of the second step, which must report
                // 0.1 s instead.
                if (steps.size() == 1) std::this_thread::sleep_for(std::chrono::milliseconds(250));
                if (steps.size() == 2) {
                    // Resuming restarts the measurement, so the third step reports exactly 0 s.
                    director().pause();
                    director().resume();
                }
                if (steps.size() == 4) director().end();
            });
            showScene(create<Scene>(layer));
            return true;
        }
        std::vector<float> steps;
    };
    Game game;
    // Unlike stage.step, this loop measures real time. It returns after the fourth step has called
    // end.
    game.run();
    ASSERT_EQ(game.steps.size(), 4u);
    EXPECT_GT(game.steps[0], 0);
    EXPECT_EQ(game.steps[1], 0.1f);
    EXPECT_EQ(game.steps[2], 0);
    EXPECT_EQ(director().runningScene(), nullptr);
}

TEST_F(DirectorTest, AdaptsTheVisibleSizeToTheWindowAndTheDesign) {
    struct Case {
        Size frame;
        Director::FixedSide fixed;
        Size visible;
    };
    // The fixed side keeps its design length and the other follows the shape of the window: 1080 *
    // 960 / 1620 = 640, 2160 * 640 / 1080 = 1280 and 1536 * 960 / 2048 = 720.
    for (const Case& c : {Case{{1080, 1620}, Director::FixedSide::Height, {640, 960}},
                          Case{{1080, 2160}, Director::FixedSide::Width, {640, 1280}},
                          Case{{1536, 2048}, Director::FixedSide::Height, {720, 960}}}) {
        director().setView(std::make_unique<HeadlessView>(c.frame));
        director().setDesignResolution({640, 960}, c.fixed);
        EXPECT_EQ(visibleSize(), c.visible);
        // Pixels count from the top and points from the bottom, so pixel row 0 is the upper edge
        // of the visible area.
        const Vec2 topRight = director().pixelToPoint({c.frame.width, 0});
        EXPECT_FLOAT_EQ(topRight.x, c.visible.width);
        EXPECT_FLOAT_EQ(topRight.y, c.visible.height);
        EXPECT_NEAR(director().pixelToPoint({0, c.frame.height}).y, 0, 1e-3);
    }
}

}  // namespace
}  // namespace engine
