/*
 * Drives slide panels, tab pairs, activity indicators and the tutorial overlay with taps, the back
 * key and simulated time. The fixture first adds a layer that counts each tap and back key that
 * reaches it. Widgets added later lie in front of it, so a count of zero shows that they have
 * consumed the input. `RecordingPanel` adds a log of the show and hide callbacks, from which a
 * test reads their order.
 */
#include "widget_test.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/tab_pair.h"
#include "widgets/spare/activity_indicator.h"
#include "widgets/spare/tutorial_overlay.h"

using namespace engine;
using testing::ElementsAre;
using Motion = SlidePanel::Motion;
using Closing = SlidePanel::CloseTrigger;

namespace {

// The box of the test panels is 400 wide and centred here, so it covers x 120 to 520. The other
// point, at x 20, lies beside it.
constexpr Vec2 kInBox{320, 400};
constexpr Vec2 kOutside{20, 400};

// A panel with one plain box that logs its callbacks in `events`. With a moving animation the box
// starts at the upper edge, at `height()`, and `setBox` names the height at which it comes to
// rest. Without animation it starts there.
class RecordingPanel : public SlidePanel {
public:
    explicit RecordingPanel(Options manner) : SlidePanel(manner) {
        const float firstY = manner.motion == Motion::None ? kInBox.y : height();
        box = put(*this, makeColorRectangle(colors::white, {400, 400}), {kInBox.x, firstY});
        setBox(box, kInBox.y);
    }

    Ref<Node> box;
    std::vector<std::string> events;
    bool removesItselfOnHide = false;

private:
    void onShow(bool again) override { events.push_back(again ? "again" : "first"); }
    void onHide() override {
        events.push_back("hiding");
        // The event is logged first, because the removal can destroy the panel together with
        // `events`.
        if (removesItselfOnHide) removeFromParent();
    }
    void onHidden() override { events.push_back("hidden"); }
};

class Panels : public WidgetTest {
protected:
    void SetUp() override {
        // The base class starts the world, which must happen before anything is added to it.
        WidgetTest::SetUp();
        const auto behind = world.add(create<Layer>());
        swallowTouches(*behind)->ended = [this](Touch&) { ++inputCountBehind; };
        addBackKeyListener(*behind, [this] { ++inputCountBehind; });
    }

    int inputCountBehind = 0;
};

using Tabs = Panels;
using ActivityIndicators = Panels;
using Tutorial = Panels;

TEST_F(Panels, OpenCloseAndReopenWithEveryAnimation) {
    for (const Motion motion : {Motion::Drop, Motion::Slide, Motion::None}) {
        const auto panel = world.add(create<RecordingPanel>(SlidePanel::Options{.motion = motion}));
        world.run(0.6f);
        EXPECT_EQ(TestStage::centerOf(*panel->box), kInBox);
        // Counted while the panel is open, to compare after reopening: closing and opening again
        // must not leave additional objects.
        const on_screen::ObjectCounts open = world.countObjects();

        world.pressBack();
        // The back key has already started the closing. This second request must not log another
        // "hiding".
        panel->animateToShow(false);
        world.run(0.3f);
        EXPECT_FALSE(panel->isVisible());

        panel->animateToShow(true);
        world.run(0.6f);
        EXPECT_EQ(TestStage::centerOf(*panel->box), kInBox);
        EXPECT_THAT(panel->events, ElementsAre("first", "hiding", "hidden", "again"));
        EXPECT_EQ(world.countObjects(), open);
        panel->removeFromParent();
    }
    EXPECT_EQ(inputCountBehind, 0);
    // Each of the three rounds opens the panel twice and asks twice for it to close, yet each
    // sound is played once per round.
    EXPECT_EQ(world.playCount("Tap-Close"), 3);
    EXPECT_EQ(world.playCount("Tap-Open"), 3);
}

TEST_F(Panels, StayOpenWhenShownAgainWhileClosing) {
    for (const Motion motion : {Motion::Drop, Motion::Slide}) {
        const auto panel = world.add(create<RecordingPanel>(SlidePanel::Options{.motion = motion}));
        world.run(0.6f);
        panel->animateToShow(false);
        // One step lets the closing begin without finishing. The 0.6 seconds after reopening are
        // longer than a closing takes, so a leftover closing animation would have hidden the panel
        // by the time of the check.
        world.step();
        panel->animateToShow(true);
        world.run(0.6f);
        EXPECT_TRUE(panel->isVisible());
        EXPECT_EQ(TestStage::centerOf(*panel->box), kInBox);
    }
}

TEST_F(Panels, TouchThatClosesAPanelDoesNotReachTheScreenBehindIt) {
    // Nothing in the box handles touches, so with `UnhandledTouch` even a tap on the box closes
    // the panel. With `TouchOutside` only the point beside the box does.
    for (const auto& [closing, point, stays] : {std::tuple(Closing::UnhandledTouch, kInBox, false),
                                                {Closing::UnhandledTouch, kOutside, false},
                                                {Closing::TouchOutside, kInBox, true},
                                                {Closing::TouchOutside, kOutside, false}}) {
        const auto panel = world.add(create<RecordingPanel>(SlidePanel::Options{.closeTrigger = closing}));
        world.run(0.6f);
        world.tapAt(point);
        EXPECT_EQ(panel->isOpen(), stays);
        panel->removeFromParent();
    }
    EXPECT_EQ(inputCountBehind, 0);
}

TEST_F(Panels, IgnoreTapsWhileOpeningOrClosing) {
    for (const Motion motion : {Motion::Drop, Motion::Slide}) {
        const auto panel = create<RecordingPanel>(SlidePanel::Options{.motion = motion});
        int taps = 0;
        // Attached before the panel joins the scene, so that the box could already react during
        // the opening.
        swallowTouches(*panel->box)->ended = [&taps](Touch&) { ++taps; };
        world.add(panel);
        // No time has passed since the panel was added, so the tap arrives in the middle of the
        // opening.
        world.tapAt(kInBox);
        EXPECT_EQ(taps, 0);
        world.stage().releaseKey(kBackKey);
        EXPECT_TRUE(panel->isOpen()) << "a key must not close a panel that is still opening";
        world.run(0.6f);
        world.tapAt(kInBox);
        EXPECT_EQ(taps, 1);
        panel->animateToShow(false);
        world.tapAt(kInBox);
        EXPECT_EQ(taps, 1);
        panel->removeFromParent();
    }
}

TEST_F(Panels, CanRemoveThemselvesWhileHiding) {
    // A weak reference, because a strong one would keep the panel alive and hide whether its
    // removal destroys it.
    const Weak<RecordingPanel> panel = world.add(create<RecordingPanel>(SlidePanel::Options{.motion = Motion::None}));
    panel->removesItselfOnHide = true;
    world.pressBack();
    EXPECT_FALSE(panel);
    world.pressBack();
    // The first back key was used by the panel. With the panel gone, the second reaches the layer
    // behind.
    EXPECT_EQ(inputCountBehind, 1);
}

TEST_F(Tabs, ReportATapOnlyWhenTheSelectedTabChanges) {
    std::vector<TabPair::Tab> selectedTabs;
    put(screen(), create<TabPair>("ONE", "TWO", Size{560, 0}, [&](TabPair::Tab tab) { selectedTabs.push_back(tab); }),
        {40, 800});
    // The left tab is selected at the start, so the first tap on "ONE" reports nothing, and
    // neither does the second on "TWO".
    for (const char* caption : {"ONE", "TWO", "TWO", "ONE"}) world.tap(caption);
    EXPECT_THAT(selectedTabs, ElementsAre(TabPair::Tab::Right, TabPair::Tab::Left));
    EXPECT_EQ(inputCountBehind, 0);
}

TEST_F(ActivityIndicators, CanStartAgainAfterStopping) {
    const auto indicator = create<ActivityIndicator>();
    indicator->acceptTouchesOnPopUp();
    for (int round = 0; round < 2; ++round) {
        indicator->setParent(screen());
        indicator->startAnimating();
        // Starting twice must not add a second rotation. In 0.9 seconds the icon turns about 90
        // degrees, compared modulo 360.
        indicator->startAnimating();
        const float before = on_screen::find("loadingicon.png")->rotation();
        world.run(0.9f);
        EXPECT_NEAR(std::fmod(on_screen::find("loadingicon.png")->rotation() - before, 360), 90, 7);
        world.tapAt(kInBox);
        indicator->stopAnimating();
        EXPECT_FALSE(world.shows("loadingicon.png"));
    }
    EXPECT_EQ(inputCountBehind, 0);

    Spinner spinner;
    // Shown twice but hidden once: the calls are not counted, so a single hide is enough.
    for (int round = 0; round < 2; ++round) spinner.showSpinner(screen());
    EXPECT_TRUE(world.shows("loadingicon.png"));
    spinner.hideSpinner();
    EXPECT_FALSE(world.shows("loadingicon.png"));
}

TEST_F(Tutorial, ShowsOnlyDownloadedPagesAndDownloadsTheOtherPages) {
    const std::vector<std::string> pages{web.url("/1.png"), web.url("/2.png")};
    const auto showTutorial = [&] {
        world.run(0.5f);
        const auto tutorial = TutorialOverlay::createTutorialLayer();
        tutorial->setTutHelper(pages);
        tutorial->setBtnImgs("tut_gotit.png", "tut_skipall.png");
        return world.add(tutorial);
    };

    // A tap beside the buttons leaves the tutorial open, and a single press then ends this first
    // showing. Once the image bytes of the second page have arrived, the same button has to be
    // pressed twice.
    auto tutorial = showTutorial();
    world.tapAt(kInBox);
    world.tap("tut_gotit.png");
    EXPECT_FALSE(tutorial->isOnStage());
    EXPECT_FALSE(tutorial->awaitingButton());

    ASSERT_TRUE(world.waitUntil([&] { return !TutorialPage(pages[1]).imageBytes.empty(); }));
    tutorial = showTutorial();
    world.savePicture("tutorial");
    world.tap("tut_gotit.png");
    EXPECT_TRUE(tutorial->isOnStage());
    world.tap("tut_gotit.png");
    EXPECT_FALSE(tutorial->isOnStage());

    tutorial = showTutorial();
    world.tap("tut_skipall.png");
    EXPECT_FALSE(tutorial->isOnStage());

    tutorial = showTutorial();
    // Closing from code leaves `awaitingButton` set, whereas the button clears it.
    tutorial->closeTutorial();
    EXPECT_TRUE(tutorial->awaitingButton());
    EXPECT_EQ(inputCountBehind, 0);
}

}  // namespace
