/*
 * Runs the app's real screens inside a GameWorld, so that tests can operate them by the texts and
 * pictures they show. The options are translated for the base class before it is constructed.
 * Input then follows one path: wait until no touch blocker is active, send the tap or key, and
 * process until idle. The destructor fails the test if files were missing.
 */
#include "screens/screen_world.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "app/screens.h"
#include "engine/device/missing_files.h"
#include "shell/notification_manager.h"
#include "widgets/kit/touch_blocker.h"
#include "widgets/scenery/scenery.h"
#include "world/fake_screens.h"

namespace {

// The sky gets order -1 to lie behind content with order 0 or higher.
ScreenFactory::SceneMaker withEmptyScene(ScreenFactory::SceneMaker makeFakeScene) {
    return [makeFakeScene] {
        const auto scene = makeFakeScene();
        scene->mainLayer()->addChild(makeSky(), -1);
        return scene;
    };
}

GameWorld::Options withRealScreens(const ScreenWorld::Options& options) {
    // The lambda outlives this call, so it copies the options and shares ownership of the fake
    // screens.
    const auto screens = [options, fakeScreens = std::make_shared<FakeScreens>()] {
        // Drops the manager left by earlier screens before new ones are made.
        NotificationManager::destruct();
        ScreenFactory made = makeScreenFactory();
        const ScreenFactory fakes = fakeScreens->makeScreenFactory();
        if (options.hasEmptyLobby) made.makeLobbyScene = withEmptyScene(fakes.makeLobbyScene);
        if (options.hasEmptyPlayScene) made.makePlayScene = withEmptyScene(fakes.makePlayScene);
        return made;
    };
    const auto onDemand = [size = options.screenSize] { return on_screen::makeOnDemandView(size); };
    return {.makeScreens = screens,
            .makeView = options.makeView ? options.makeView : onDemand,
            .serverOptions = options.serverOptions,
            .lockstep = options.lockstep};
}

}  // namespace

// The record of missing files is shared by all worlds, so it is emptied here to keep earlier
// entries out of the destructor's check.
ScreenWorld::ScreenWorld(const Options& options) : GameWorld(withRealScreens(options)) { engine::clearMissingFiles(); }

ScreenWorld::~ScreenWorld() {
    EXPECT_EQ(missingFiles(), std::vector<std::string>()) << "pictures, fonts or sounds are missing";
}

bool ScreenWorld::waitFor(std::string_view target, float maxSeconds) {
    return runUntil([&] { return shows(target); }, maxSeconds);
}

// Waits for at most one second and ignores the outcome, so the input is sent even if the blocker
// stays active.
void ScreenWorld::waitUntilTapsAreAccepted() {
    const auto areTapsAccepted = [] {
        const TouchBlocker* blocker = on_screen::findNode<TouchBlocker>();
        return !blocker || !blocker->isBlocking();
    };
    (void)runUntil(areTapsAccepted, 1);
}

void ScreenWorld::tap(std::string_view target) {
    waitUntilTapsAreAccepted();
    // Searching comes after the wait, since the screen may change in the meantime and leave a node
    // found earlier outdated.
    const engine::Node* node = on_screen::scrollTo(target);
    ASSERT_TRUE(node) << "\"" << target << "\" is not on the screen, which shows "
                      << testing::PrintToString(target.ends_with(".png") ? on_screen::pictures() : texts());
    tapAt(engine::TestStage::centerOf(*node));
}

void ScreenWorld::tap(const engine::Node& node) {
    // Keeps the node alive while the wait runs the world, which might remove it from the scene.
    const engine::Ref<const engine::Node> kept = &node;
    waitUntilTapsAreAccepted();
    tapAt(engine::TestStage::centerOf(node));
}

void ScreenWorld::tapAt(engine::Vec2 point) {
    stage().tap(point);
    processUntilIdle();
}

void ScreenWorld::pressBack() {
    waitUntilTapsAreAccepted();
    stage().releaseKey(engine::kBackKey);
    processUntilIdle();
}

std::vector<std::string> ScreenWorld::missingFiles() const { return engine::missingFiles(); }

// Matches part of the file name, so "click" counts both "click.ogg" and "double-click.ogg".
int ScreenWorld::playCount(std::string_view sound) const {
    const auto isWanted = [sound](const engine::PlayedSound& play) {
        return play.file.find(sound) != std::string::npos;
    };
    const std::vector<engine::PlayedSound> plays = sounds.playedSounds();
    return static_cast<int>(std::count_if(plays.begin(), plays.end(), isWanted));
}
