/*
 * Turns the short steps of the tests into input, waiting and pictures. tap() and waitAndCapture()
 * build on waitFor(), and each wait ends in require(), which throws when the goal was not reached.
 * takePicture() notes the open panels and dialogs in two sets that outlive the single tests, and
 * TearDownTestSuite() compares them with all kinds. createWorld() has to come first, since the
 * other steps use the world it creates.
 */
#include "tour/tour.h"

#include <gmock/gmock.h>

#include <set>
#include <stdexcept>

#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "engine/web/web_view.h"
#include "platform/web/web_manager.h"
#include "support/page_link.h"

namespace {

// GoogleTest builds a new Tour object for each test, so what was captured is kept outside the
// fixture.
std::set<int> capturedPanels;
std::set<int> capturedDialogs;

// Relies on both enums counting up from zero without gaps. An overlay that opens but is closed
// before a picture is not recorded.
void recordOpenOverlays(GameController& game) {
    for (int kind = 0; kind < kPanelKindCount; ++kind) {
        if (game.panels().isPanelOpen(static_cast<PanelKind>(kind))) capturedPanels.insert(kind);
    }
    for (int slot = 0; slot < kDialogSlotCount; ++slot) {
        if (game.dialogs().findDialog(static_cast<DialogSlot>(slot))) capturedDialogs.insert(slot);
    }
}

bool haveDownloadsEnded() { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }

}  // namespace

void Tour::TearDownTestSuite() {
    const testing::TestSuite& suite = *testing::UnitTest::GetInstance()->current_test_suite();
    // A filtered, sharded or partly disabled run cannot show everything, so the coverage is
    // checked only if all tests of the suite were due to run.
    if (suite.test_to_run_count() < suite.total_test_count()) return;
    for (int kind = 0; kind < kPanelKindCount; ++kind) {
        EXPECT_TRUE(capturedPanels.contains(kind)) << "no test of the tour shows PanelKind " << kind;
    }
    for (int slot = 0; slot < kDialogSlotCount; ++slot) {
        EXPECT_TRUE(capturedDialogs.contains(slot)) << "no test of the tour shows DialogSlot " << slot;
    }
}

void Tour::createWorld(const practice::GameOptions& serverOptions) {
    // Replaces any earlier world. The phone is declared before the world in the fixture, so it
    // exists first and is destroyed last.
    world.emplace(ScreenWorld::Options{.serverOptions = serverOptions});
}

void Tour::startAsGuest(const practice::GameOptions& serverOptions) {
    createWorld(serverOptions);
    world->start();
    tap("ENTER NEW NAME");
    world->type("Robin");
    tap("LET'S PLAY");
    world->run(3);
}

void Tour::startWithFriends() {
    // Set before the world exists, so that calls during the launch already get this answer.
    phone.setAnswer("Helper.isNetworkAvailable", "false");
    createWorld();
    world->logInWithFacebook();
    world->start();
    world->run(3);
    require(game().me().isLoggedInViaFacebook(), "the Facebook login");
}

void Tour::waitFor(std::string_view target) {
    processUntilIdle();
    // The slower wait runs only if scrolling did not find the target.
    require(on_screen::scrollTo(target) || world->waitFor(target), target);
}

void Tour::tap(std::string_view target) {
    waitFor(target);
    world->run(0.6f);  // The target may still be sliding in.
    world->tap(target);
    processUntilIdle();
}

void Tour::waitAndCapture(const std::string& name, std::string_view target, float seconds) {
    waitFor(target);
    world->run(seconds);
    // The target may have vanished during the delay, and the picture would then show something
    // else.
    require(world->shows(target), target);
    takePicture(name);
}

void Tour::waitForPage(std::string_view path) {
    const auto hasArrived = [path] {
        const auto* page = on_screen::findNode<engine::WebView>();
        return page && page->url().find(path) != std::string::npos;
    };
    require(world->runUntil(on_screen::findNode<engine::WebView>) && world->waitUntil(hasArrived), path);
}

void Tour::waitAndCapturePage(const std::string& name, std::string_view path) {
    waitForPage(path);
    world->run(2.2f);                                             // The loading spinner stays for two seconds.
    on_screen::findNode<engine::WebView>()->evaluateAndWait("");  // returns when the whole page is drawn
    takePicture(name);
}

void Tour::tapLink(std::string_view text) {
    // The game ignores a second tap at the same place if the first one has just closed something there.
    world->run(0.6f);
    std::optional<engine::Vec2> place;
    const auto isThere = [&] {
        processUntilIdle();  // The page may wait for a reply of the server.
        auto* page = on_screen::findNode<engine::WebView>();
        // Looked up anew in each attempt, because the page may still be changing. It is
        // dereferenced only after require() has confirmed a result.
        place = page ? findLink(*page, std::string(text)) : std::nullopt;
        return place.has_value();
    };
    require(world->waitUntil(isThere), text);
    world->tapAt(*place);
    processUntilIdle();
}

void Tour::goBack() {
    world->pressBack();
    world->run(0.6f);
}

void Tour::takePicture(const std::string& name) {
    require(world->waitUntil(haveDownloadsEnded), "the end of the downloads");
    recordOpenOverlays(game());
    world->savePicture(name);
}

void Tour::processUntilIdle() {
    for (int round = 0; round < 3; ++round) {
        phone.waitUntilIdle();
        world->processUntilIdle();
    }
}

void Tour::require(bool isReached, std::string_view expectation) const {
    if (isReached) return;
    // Calls savePicture() directly: takePicture() itself uses require() and could fail again.
    world->savePicture(std::string("lost-in-") + testing::UnitTest::GetInstance()->current_test_info()->name());
    // An ASSERT would leave only this function, whereas the exception also leaves the calling
    // helpers and ends the test.
    throw std::runtime_error("the tour could not reach: " + std::string(expectation) +
                             "; texts on the screen: " + testing::PrintToString(world->texts()));
}
