/*
 * Checks what happens in one step of the director, and in which order. Tellers, posted functions,
 * timers and actions append short texts to one shared story, which the tests compare with the
 * expected sequence. Most tests advance the director by hand through the stage, with chosen times,
 * and one uses the real run loop and clock. A new scene is only requested by showScene, and takes
 * over in a later step.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/main_thread.h"
#include "engine/scene/application.h"
#include "engine/scene/stage.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Story = std::vector<std::string>;

// Records its life in a story that it holds by reference, so the story must outlive it: even the
// destructor writes to it.
class Teller : public Layer {
public:
    Teller(Story& story, std::string name) : story_(story), name_(std::move(name)) {}
    void enter() override {
        Layer::enter();
        story_.push_back(name_ + " enters");
        if (whenEntering) whenEntering();
    }
    void leave() override {
        // mainLayer() is asked before Layer::leave(), to show whether the scene still counts as
        // running while its layers leave.
        story_.push_back(name_ + " leaves" + (mainLayer() == this ? " while running" : ""));
        Layer::leave();
    }
    void update(float) override { story_.push_back("update"); }
    ~Teller() override { story_.push_back(name_ + " dies"); }

    std::function<void()> whenEntering;

private:
    Story& story_;
    std::string name_;
};

struct FrameStep : testing::Test {
    auto tell(std::string what) {
        return [this, what] { story.push_back(what); };
    }
    Ref<Teller> teller(std::string name) { return create<Teller>(story, std::move(name)); }

    // Must stay above the stage. Members are destroyed in reverse order, so tellers that die with
    // the stage can still write to the story.
    Story story;
    Stage stage;
};

TEST_F(FrameStep, ChangesTheSceneThenRunsPostedFunctionsTimersAndActions) {
    auto old = teller("old");
    old->run(call(tell("action")));
    old->schedule("timer", 0, tell("timer"));
    old->scheduleUpdate();
    performOnMainThread([&] {
        story.push_back("posted");
        // A function posted by a posted function waits for the next step. Its text is therefore
        // missing after the first step and comes last after the second.
        performOnMainThread(tell("posted later"));
    });
    showScene(create<Scene>(old));
    EXPECT_EQ(director().runningScene(), nullptr);
    // Gives up the test's own reference, so that the layer can die as soon as its scene is
    // replaced.
    old = nullptr;
    stage.step();
    // The layer was added in this step. Its actions begin in this step with 0 s, and its timers begin in the next step.
    EXPECT_THAT(story, ElementsAre("old enters", "posted", "action"));
    story.clear();

    showScene(create<Scene>(teller("dropped")));
    // Replaces the waiting scene before any step. The dropped layer dies at once and has neither
    // entered nor left.
    showScene(create<Scene>(teller("new")));
    EXPECT_THAT(story, ElementsAre("dropped dies"));
    story.clear();
    stage.step();
    EXPECT_THAT(story, ElementsAre("old leaves while running", "old dies", "new enters", "posted later"));
}

TEST_F(FrameStep, WaitsCompletelyWhilePaused) {
    auto layer = teller("layer");
    stage.show(layer);
    float seconds = 0;
    layer->schedule("timer", 0, [&](float dt) { seconds += dt; });
    director().pause();
    // The second pause checks that pauses are not counted: a single resume() below ends them.
    director().pause();
    story.clear();
    performOnMainThread(tell("posted"));
    showScene(create<Scene>(teller("next")));
    stage.step(1);
    EXPECT_THAT(story, IsEmpty());
    EXPECT_EQ(seconds, 0);
    director().resume();
    stage.step(0.5f);
    // The old scene leaves before posted functions run. No "layer dies" follows, because the test
    // still holds the layer.
    EXPECT_THAT(story, ElementsAre("layer leaves while running", "next enters", "posted"));
}

TEST_F(FrameStep, EndsWithTheSceneLeavingAndWaitingFunctionsDropped) {
    stage.show(teller("layer"));
    story.clear();
    // The function owns a teller, whose death shows when the function itself is destroyed. That
    // must happen before the scene leaves.
    performOnMainThread([&, held = teller("held")] {
        performOnMainThread(tell("never"));
        director().end();
    });
    EXPECT_TRUE(director().runningScene());
    EXPECT_FALSE(director().step(0));
    EXPECT_FALSE(director().step(0));
    EXPECT_THAT(story, ElementsAre("held dies", "layer leaves while running", "layer dies"));
}

TEST_F(FrameStep, LaunchesTheApplicationFirstAndEndsWhenItRefuses) {
    struct Game : Application {
        // Posted before the director's first step, this function must still wait until the
        // application has launched and its scene has entered.
        explicit Game(FrameStep& test) : test(test) { performOnMainThread(test.tell("posted while loading")); }
        bool launched() override {
            test.story.push_back("launched");
            showScene(create<Scene>(test.teller("splash")));
            return willing;
        }
        void toBackground() override { test.story.push_back("background"); }
        FrameStep& test;
        bool willing = true;
    };
    Game game(*this);
    stage.step();
    EXPECT_THAT(story, ElementsAre("launched", "splash enters", "posted while loading"));
    director().toBackground();
    EXPECT_EQ(story.back(), "background");

    story.clear();
    resetDirector();
    // Removes what the splash layer wrote while the director was reset, so that only the second
    // launch is compared.
    story.clear();
    game.willing = false;
    EXPECT_FALSE(director().step(0));
    EXPECT_THAT(story, ElementsAre("launched", "splash dies"));
}

TEST_F(FrameStep, OfTheRunLoopTakesMeasuredTimeButNeverTooMuch) {
    struct Game : Application {
        bool launched() override {
            auto layer = create<Layer>();
            layer->schedule("step", 0, [this](float dt) {
                steps.push_back(dt);
                // The step after this sleep would measure at least 0.25 s, but must report the
                // limit of 0.1 s.
                if (steps.size() == 1) std::this_thread::sleep_for(std::chrono::milliseconds(250));
                if (steps.size() == 2) {
                    director().pause();
                    // Resuming restarts the measurement, so the third step gets exactly 0 s.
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
    game.run();
    ASSERT_EQ(game.steps.size(), 4u);
    EXPECT_GT(game.steps[0], 0);
    EXPECT_EQ(game.steps[1], 0.1f);
    EXPECT_EQ(game.steps[2], 0);
    EXPECT_EQ(director().runningScene(), nullptr);
}

TEST_F(FrameStep, SizesFollowTheFrameAndTheDesign) {
    struct Case {
        Size frame;
        Director::Fixed fixed;
        Size visible;
    };
    // The fixed side keeps its design length and the other follows the frame's shape. In the third
    // case the height stays 960 and the width becomes 960 * 1536 / 2048 = 720.
    for (const Case& c : {Case{{1080, 1620}, Director::Fixed::Height, {640, 960}},
                          Case{{1080, 2160}, Director::Fixed::Width, {640, 1280}},
                          Case{{1536, 2048}, Director::Fixed::Height, {720, 960}}}) {
        director().setView(std::make_unique<NoView>(c.frame));
        director().setDesignResolution({640, 960}, c.fixed);
        EXPECT_EQ(visibleSize(), c.visible);
        // Frame points count y downwards from the top, design points upwards from the bottom.
        // Frame y = 0 thus maps to the full visible height.
        const Vec2 topRight = director().pointAt({c.frame.width, 0});
        EXPECT_FLOAT_EQ(topRight.x, c.visible.width);
        EXPECT_FLOAT_EQ(topRight.y, c.visible.height);
        // Uses an absolute tolerance, because EXPECT_FLOAT_EQ allows almost no rounding error
        // around 0.
        EXPECT_NEAR(director().pointAt({0, c.frame.height}).y, 0, 1e-3);
    }
}

}  // namespace
}  // namespace engine
