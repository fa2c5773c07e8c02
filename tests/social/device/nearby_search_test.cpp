/*
 * Runs the search for nearby parties on a simulated phone, from the tap on the search button to
 * the end of the subscription. The fixture starts the game and publishes one party as a file. A
 * test then begins a search, through startSearch() or a direct Subscribe request, and joins the
 * party, loses it or closes the panel. The phone records the calls made to it, and the tests judge
 * a search by its subscribe and stopSubscribe calls. They therefore take and drop older calls
 * before the search that they want to judge.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/play/seat_manager.h"
#include "controller/social/nearby_parties.h"
#include "controller/social/nearby_party_discovery.h"
#include "device/java_device.h"
#include "screens/screen_world.h"

using testing::Contains;

namespace {

constexpr char kSearching[] = "Searching For Nearby Parties";

// A guest is in the lobby, and another device nearby has published the party "Quiz night".
class NearbyPartySearch : public testing::Test {
protected:
    NearbyPartySearch() {
        world.start();
        world.run(1);
        world.pressBack();  // closes the question for the guest's name
        std::filesystem::create_directories(publishedPartyFile.parent_path());
        std::ofstream(publishedPartyFile)
            << NearbyPartyInfoStruct{"pixel@bot.quiz.example", "Quiz night", "1111", "t"}.toMessage();
    }
    ~NearbyPartySearch() override {
        // All members still exist here, so the search can end and its last replies can be
        // processed before the world and the phone are destroyed.
        game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::StopConnection);
        processUntilIdle();
        std::filesystem::remove(publishedPartyFile);
    }

    GameController& game() { return world.game(); }

    // The phone goes first, so that the world can then process what the phone has reported. This
    // is one round only: if the game reacts with another call to the phone, a second round may be
    // needed.
    void processUntilIdle() {
        phone.waitUntilIdle();
        world.processUntilIdle();
    }
    void startSearch() {
        world.run(1);
        if (!world.shows("SEARCH ")) world.tap("yq_ui_main_playparty_text.png");
        world.run(1);
        // Drops the calls made so far, so that expectOneFinishedSearch() counts only the search
        // that begins with the next tap.
        phone.takeCalls();
        world.tap("SEARCH ");
        processUntilIdle();
        world.run(0.5f);
    }
    [[nodiscard]] bool searchFindsParty() {
        startSearch();
        return world.waitUntil([this] { return world.shows("Quiz night"); });
    }
    // Counts the calls since the last takeCalls(). A second subscription or a second stop fails
    // the test just as a missing one does.
    void expectOneFinishedSearch() {
        processUntilIdle();
        const std::vector<std::string> calls = phone.takeCalls();
        EXPECT_THAT(calls, Contains("NearbyManager.subscribe()").Times(1));
        EXPECT_THAT(calls, Contains("NearbyManager.stopSubscribe()").Times(1));
    }

    // Declared before the world, so the phone is created first and destroyed last.
    JavaDevice phone;
    ScreenWorld world;
    // The file is named after the ID of the process that publishes the party. This process must be running.
    const std::filesystem::path publishedPartyFile =
        std::filesystem::path(std::getenv("XDG_RUNTIME_DIR")) / "quiz-nearby" / std::to_string(getppid());
};

TEST_F(NearbyPartySearch, EndsWhenThePlayerJoinsAFoundParty) {
    ASSERT_TRUE(searchFindsParty());
    world.savePicture("nearby-heard");
    world.tap("Quiz night");
    ASSERT_TRUE(world.waitFor("chatbtn.png"));
    EXPECT_EQ(world.gameServer().playerInfo().party_code, "1111");
    // Nothing here closes the panel or stops the search by hand, so the one stop must come from
    // joining the party.
    expectOneFinishedSearch();
}

TEST_F(NearbyPartySearch, ContinuesWhenAFoundPartyDisappears) {
    ASSERT_TRUE(searchFindsParty());
    // Without its file the party is no longer published, but the search goes on, so the panel must
    // show the searching text again instead of an empty list.
    std::filesystem::remove(publishedPartyFile);
    EXPECT_TRUE(world.waitUntil([this] { return world.shows(kSearching); }));
    EXPECT_FALSE(world.shows("Quiz night"));
}

// A device reports each party only once during a search. If the search did not end with the panel, the next search
// would not find the party.
TEST_F(NearbyPartySearch, FindsTheSamePartyAgainAfterThePanelWasClosed) {
    const std::function<void()> ways[] = {
        [this] { world.pressBack(); },
        [this] { game().panels().removeAllLayerPtrs(); },
        [this] {
            // A lost connection must close the panel too. The next search needs a player who is
            // logged in, so this waits for the new login as well.
            world.gameServer().disconnect();
            ASSERT_TRUE(world.runUntil([this] { return !game().panels().isPanelOpen(PanelKind::Nearby); }));
            ASSERT_TRUE(world.runUntil([this] { return game().me().isLoggedIn(); }));
        },
    };
    for (const auto& closePanel : ways) {
        ASSERT_TRUE(searchFindsParty());
        closePanel();
        world.run(3);
        EXPECT_FALSE(world.shows("Quiz night"));
        expectOneFinishedSearch();
    }
    // The loop searches only before it closes the panel. The last way is therefore checked by this
    // additional search.
    EXPECT_TRUE(searchFindsParty());
}

TEST_F(NearbyPartySearch, EndsImmediatelyWhenThePlayerIsAlreadyAtATable) {
    world.game().seatManager().joinPublicTable("party", "");
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    phone.takeCalls();
    // Simulates a phone that starts the search late.
    game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Subscribe);
    // expectOneFinishedSearch() runs a second round. The first delivers the phone's reply to the
    // game, and the second gives the resulting stop time to reach the phone.
    processUntilIdle();
    expectOneFinishedSearch();
}

TEST_F(NearbyPartySearch, SecondSearchRequestDoesNotStopTheRunningSearch) {
    phone.takeCalls();
    // Nothing is processed between the two requests, so the second one comes before the first is
    // answered.
    for (int requests = 0; requests < 2; ++requests)
        game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Subscribe);
    processUntilIdle();
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Nearby));
    EXPECT_EQ(std::ranges::count(phone.takeCalls(), "NearbyManager.stopSubscribe()"), 0);
}

TEST_F(NearbyPartySearch, EndsImmediatelyWhenThePlayerHasClosedThePartyDialog) {
    const std::function<void()> ways[] = {[this] { game().dialogs().removePartyDialog(); },
                                          [this] { game().panels().showSettingsLayer(); }};
    for (const auto& goOn : ways) {
        game().party().joinPartyDialog();
        phone.takeCalls();
        game().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Subscribe);
        goOn();  // before the phone has replied
        processUntilIdle();
        EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Nearby));
        expectOneFinishedSearch();
    }
    // This depends on the order of `ways`: the settings panel is opened by the last entry, and the
    // late reply must not have replaced it.
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Settings));
}

TEST_F(NearbyPartySearch, CanBeRepeatedAfterThePlayerDeniedThePermission) {
    phone.setAnswer("NearbyManager.subscribe", "denied");
    startSearch();
    EXPECT_TRUE(world.shows("NEARBY PERMISSION DENIED"));
    EXPECT_FALSE(world.shows(kSearching));

    // Replaces the denial for the next search. startSearch() taps the party button only if "SEARCH
    // " is not on the screen, so it can start with or without the party dialog.
    phone.setAnswer("NearbyManager.subscribe", "");
    world.run(2);
    EXPECT_TRUE(searchFindsParty());
}

}  // namespace
