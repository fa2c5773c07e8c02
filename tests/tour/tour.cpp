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

std::set<int> panelsSeen;
std::set<int> dialogsSeen;

void noteWhatIsOpen(GameController& game) {
    for (int kind = 0; kind < kPanelKinds; ++kind) {
        if (game.panels().isPanelOpen(static_cast<PanelKind>(kind))) panelsSeen.insert(kind);
    }
    for (int slot = 0; slot < kDialogSlots; ++slot) {
        if (game.dialogs().findDialog(static_cast<DialogSlot>(slot))) dialogsSeen.insert(slot);
    }
}

bool haveDownloadsEnded() { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }

}  // namespace

void Tour::TearDownTestSuite() {
    const testing::TestSuite& walks = *testing::UnitTest::GetInstance()->current_test_suite();
    if (walks.test_to_run_count() < walks.total_test_count()) return;
    for (int kind = 0; kind < kPanelKinds; ++kind) {
        EXPECT_TRUE(panelsSeen.contains(kind)) << "no walk shows PanelKind " << kind;
    }
    for (int slot = 0; slot < kDialogSlots; ++slot) {
        EXPECT_TRUE(dialogsSeen.contains(slot)) << "no walk shows DialogSlot " << slot;
    }
}

void Tour::install(const practice::GameOptions& house) { world.emplace(ScreenWorld::Options{.house = house}); }

void Tour::arriveAsGuest(const practice::GameOptions& house) {
    install(house);
    world->start();
    tap("ENTER NEW NAME");
    world->type("Robin");
    tap("LET'S PLAY");
    world->run(3);
}

void Tour::arriveWithFriends() {
    phone.setAnswer("Helper.isNetworkAvailable", "false");
    install();
    world->logInWithFacebook();
    world->start();
    world->run(3);
    require(game().me().isLoggedInViaFacebook(), "the Facebook login");
}

void Tour::reach(std::string_view what) {
    settle();
    require(sight::scrollTo(what) || world->waitFor(what), what);
}

void Tour::tap(std::string_view what) {
    reach(what);
    world->run(0.6f);  // The target may still be sliding in.
    world->tap(what);
    settle();
}

void Tour::see(const std::string& name, std::string_view what, float seconds) {
    reach(what);
    world->run(seconds);
    require(world->shows(what), what);
    takePicture(name);
}

void Tour::reachPage(std::string_view path) {
    const auto hasArrived = [path] {
        const auto* page = sight::findNode<engine::WebView>();
        return page && page->address().find(path) != std::string::npos;
    };
    require(world->runUntil(sight::findNode<engine::WebView>) && world->until(hasArrived), path);
}

void Tour::seePage(const std::string& name, std::string_view path) {
    reachPage(path);
    world->run(2.2f);                             // The loading spinner stays for two seconds.
    sight::findNode<engine::WebView>()->ask("");  // returns when the whole page is drawn
    takePicture(name);
}

void Tour::tapLink(std::string_view text) {
    // The game ignores a second tap at the same place if the first one has just closed something there.
    world->run(0.6f);
    std::optional<engine::Vec2> place;
    const auto isThere = [&] {
        settle();  // The page may wait for a reply of the server.
        auto* page = sight::findNode<engine::WebView>();
        place = page ? findLink(*page, std::string(text)) : std::nullopt;
        return place.has_value();
    };
    require(world->until(isThere), text);
    world->tapAt(*place);
    settle();
}

void Tour::goBack() {
    world->pressBack();
    world->run(0.6f);
}

void Tour::takePicture(const std::string& name) {
    require(world->until(haveDownloadsEnded), "the end of the downloads");
    noteWhatIsOpen(game());
    world->savePicture(name);
}

void Tour::settle() {
    for (int round = 0; round < 3; ++round) {
        phone.waitUntilIdle();
        world->settle();
    }
}

void Tour::require(bool reached, std::string_view what) const {
    if (reached) return;
    world->savePicture(std::string("lost-in-") + testing::UnitTest::GetInstance()->current_test_info()->name());
    throw std::runtime_error("not reached: " + std::string(what) + "; the screen says " +
                             testing::PrintToString(world->texts()));
}
