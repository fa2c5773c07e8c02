/*
 * Tests the game selection page together with a practice server. The tests act through taps,
 * server messages or changes to the player's account, run the world for some seconds, and then
 * check what is shown and which requests the server has received. A `LobbyWorld` begins on the
 * finished page, while a `ScreenWorld` is started by the test, which leaves room for settings
 * before the launch. Many tests depend on the flight of the energy bolts after a tap on Play: the
 * energy shown drops at once, but the table is requested only when the bolts have landed, so an
 * event in between must not cause a wrong or additional request.
 */
#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/entry/configuring.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/social/leaderboards.h"
#include "engine/widgets/edit_box.h"
#include "lobby_world.h"
#include "platform/web/web_manager.h"
#include "session/jabber.h"
#include "session/session_pushes.h"
#include "support/page_link.h"
#include "support/web_server.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;
using testing::HasSubstr;

namespace {

TEST(Selection, ShowsWhatThePlayerHasAndWhatTheGamesCost) {
    LobbyWorld world({.coins = 12500, .energy = 7, .config = {{"public_energy", "3"}}});
    world.savePicture("selection");
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"12,500", "7/10", "3", "FREE", "Get + 20 Energy"}));
    EXPECT_EQ(world.countOf("yq_ui_main_energy.png"), 1);
    EXPECT_FALSE(world.shows("leaderboard.png"));
    EXPECT_FALSE(world.shows(kBackButton));
    EXPECT_THAT(world.sounds.music(), HasSubstr("Questionnaire_Music"));

    // Changes the account on the server while the page is open, so the new figures must arrive
    // without a reload.
    world.house().setCoins(900);
    world.house().setEnergy(2);
    world.settle();
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"900", "2/10"}));
}

TEST(Selection, ComesOutFromBehindTheClouds) {
    ScreenWorld world;
    world.start();
    // Checks the first frame, because the clouds move at random speeds and may leave the screen soon after.
    EXPECT_GT(LobbyWorld::cloudsInView(), 0);
    world.run(0.15f);
    world.savePicture("selection-entering");
    world.run(1);
    EXPECT_EQ(LobbyWorld::cloudsInView(), 0);
}

TEST(Selection, APartyThatCostsEnergySaysSo) {
    LobbyWorld world({.config = {{"party_energy", "4"}}});
    EXPECT_EQ(world.countOfText("4"), 1);
    EXPECT_EQ(world.countOfText("FREE"), 0);
    // One picture stands at the price of Play and one at the price of the party. The first test
    // finds only one, because its party is free.
    EXPECT_EQ(world.countOf("yq_ui_main_energy.png"), 2);
}

TEST(Selection, UnlimitedEnergyIsShownInTheServersWordsIfItHasAny) {
    LobbyWorld world({.energy = 4});
    // "true" is a mere flag and gets the game's own word, other words are shown as they are, and
    // "false" brings back the figure. It comes last, so the figure has to replace an earlier sign.
    for (const auto& [said, shown] : {std::pair("23h left", "23h left"), {"true", "Unlimited"}, {"false", "4/10"}}) {
        world.say("updatemoney", tag("energy", "4") + tag("has_unlimited_energy", said));
        EXPECT_EQ(world.countOfText(shown), 1) << said;
    }
}

TEST(Selection, WhatALoginBringsLeavesTheSignOfUnlimitedEnergyFree) {
    LobbyWorld world;
    // Finds the offer anew at each call and converts its upper edge to world coordinates, so that
    // it can be compared with the sign, which has another parent or position.
    const auto offerTop = [] {
        const Node& offer = *sight::findPictures("energy_popup_msg.png").at(0);
        return offer.toWorld(offer.at(0, 1)).y;
    };
    const float usual = offerTop();
    world.say("updatemoney", tag("has_unlimited_energy", "true"));
    world.savePicture("unlimited");
    const Node& sign = *sight::findPictures("yq_unlimited_energy.png").at(0);
    // The offer has to move down until its upper edge is no higher than the sign's origin.
    EXPECT_LE(offerTop(), sign.toWorld({}).y);
    world.say("updatemoney", tag("has_unlimited_energy", "false"));
    // Compared exactly, so an offer that does not return fully to its old place fails.
    EXPECT_EQ(offerTop(), usual);
}

// Before the first game or search, the player's energy is full, so there is no countdown.
TEST(Selection, TheNextFreeEnergyIsCountedDownAfterTheFirstGameOrSearch) {
    // Covers both ways to spend the first energy: a game that has begun, and a search that is left
    // before it becomes one.
    for (const bool plays : {true, false}) {
        SCOPED_TRACE(plays);
        LobbyWorld world;
        plays ? world.goToBidding() : world.goToMatchMaking();
        world.run(plays ? 1 : 4);  // The other players join.
        world.game().joining().leave();
        world.game().navigation().goBackToGameSelection();
        world.settle();
        world.run(1);
        // The figure doubles as the button to the energy store. That it reads 9/10 also shows that
        // one energy has been spent.
        world.tap("9/10");
        EXPECT_TRUE(world.waitFor("FREE ENERGY IN", 3));
    }
}

TEST(Selection, WithUnlimitedEnergyPlayLeadsToATableWhateverTheFigure) {
    // With no energy at all, Play would normally lead to the store, so reaching the search proves
    // that the unlimited flag decides.
    LobbyWorld world({.energy = 0});
    world.house().setUnlimitedEnergy(true);
    world.settle();
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 3));
}

TEST(Selection, IsNotReachedByTheSecondOfTwoTapsOnTheDailyBonus) {
    LobbyWorld world;
    // The position is taken while the button is in view, because both taps go to this same point
    // after the bonus has covered the page.
    const Vec2 play = Stage::middleOf(*sight::find(kPlayButton));
    world.house().send(practice::Surprise::DailyBonus);
    ASSERT_TRUE(world.waitFor("db_title.png"));
    world.run(0.5f);
    world.tapAt(play);
    ASSERT_FALSE(world.shows("db_title.png"));
    world.run(0.1f);
    world.tapAt(play);
    // Longer than the bolts fly, so a join started by the second tap would have reached the server
    // before the count is checked.
    world.run(5);
    EXPECT_TRUE(world.shows(kPlayButton));
    EXPECT_EQ(world.asked("jointable"), 0);
}

TEST(Selection, AGuestIsAskedForANameUntilTheyHaveAnswered) {
    ScreenWorld world;
    world.start();
    EXPECT_TRUE(world.shows("SET YOUR NAME"));
    world.restart();
    world.start();
    EXPECT_TRUE(world.shows("SET YOUR NAME")) << "the program has ended before the answer";
    // The back key counts as an answer. The restart before it did not, which is why the question
    // came a second time.
    world.pressBack();
    world.restart();
    world.start();
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
}

TEST(Selection, ACutLineLeavesANewcomerTheNameThatTheyAreTyping) {
    ScreenWorld world;
    world.start();
    world.tap(*sight::findNode<EditBox>());
    world.type("Anna");
    world.house().cutLine();
    // Gives the game time to log in again after the cut. The text typed before must survive that
    // login and still be sent as the name.
    world.run(3);
    ASSERT_TRUE(world.shows("Anna"));
    world.tap("LET'S PLAY ");
    EXPECT_EQ(world.house().person().name, "Anna");
    world.run(1);
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
}

TEST(Selection, ANewcomerWhoFollowsAPartyLinkIsAskedForANameAfterTheParty) {
    ScreenWorld world;
    // Set before the start, because the launch itself reads the parked code and goes to the party
    // instead of asking for a name.
    engine::settings().setText(keys::kParkedPartyCode, "1111");
    world.start();
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    world.run(1);
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
    world.game().joining().leave();
    world.game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.waitFor("SET YOUR NAME", 5));
}

TEST(Selection, ANewcomerWhoBeginsWithGoogleIsAskedForANameAfterTheLogout) {
    ScreenWorld world;
    // Must come before the start, so that the first login is already a Google login and the
    // question first arises when the logout makes the player a guest.
    LobbyWorld::beGooglePlayer();
    world.start();
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
    world.game().signIn().logoutFromGoogle();
    EXPECT_TRUE(world.waitFor("SET YOUR NAME", 5));
}

TEST(Selection, PlayPaysItsEnergyAndNothingCanBeTappedUntilTheLastBoltHasLanded) {
    LobbyWorld world({.energy = 1});
    world.tap(kPlayButton);
    // The figure drops from 1 to 0 right after the tap, while the server has not been asked for a
    // table yet.
    EXPECT_TRUE(world.shows("0/10"));
    world.run(0.8f);
    world.savePicture("selection-energy");
    // The bolts still fly at 0.8 seconds, so this tap must be swallowed. Otherwise the party
    // dialog would open over a game that is about to be joined.
    world.tap(kPartyButton);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Party));
    EXPECT_EQ(world.asked("jointable"), 0);

    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 2));
    EXPECT_EQ(world.asked("jointable"), 1);
}

TEST(Selection, TwoTapsOnPlayInOneSlowFramePayOnce) {
    LobbyWorld world;
    const engine::Vec2 play = engine::Stage::middleOf(*sight::find(kPlayButton));
    // Both taps go straight to the stage with no run of the world between them, so the second one
    // arrives before the page has had a frame to react.
    world.stage().tap(play);
    world.stage().tap(play);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 3));
    EXPECT_EQ(world.asked("jointable"), 1);
}

TEST(Selection, BoltsThatLandAfterAnotherGameWasChosenJoinNothingAndFreeTheScreen) {
    LobbyWorld world;
    world.tap(kPlayButton);
    world.goToParty();
    world.run(2);
    // This one request is the party's own. A second one would come from the bolts, which land
    // during the 2 seconds before.
    EXPECT_EQ(world.asked("jointable"), 1);
    // Shows that taps are accepted again, although the flight did not end in a game of its own.
    world.tap(kBackButton);
    EXPECT_TRUE(world.shows("Are you sure, you want to quit the party ?"));
}

TEST(Selection, BoltsThatLandOnTheWayToALinksPartyLeadNowhereElse) {
    LobbyWorld world;
    world.tap(kPlayButton);
    // The handler does not reply, so the party's request is still open when the bolts land. The
    // bolts must not add a second request to it.
    world.house().overrule("jointable", [](practice::Player&, const practice::Element&) {});
    world.game().joining().joinPublicTable("party", "1111");
    world.run(2);
    EXPECT_EQ(world.asked("jointable"), 1);
}

// The player waits for the relearning game at the game selection, where the Play button can still be tapped.
TEST(Selection, BoltsThatARelearningGameTakesOffTheScreenCostNothing) {
    LobbyWorld world;
    world.house().answerOnce("jointable", "");
    world.game().joining().joinPublicTable("relearning", "");
    world.settle();
    world.say("tableinfo", tag("type", "relearning") + tag("tablestate", "wait_for_players"));
    world.run(4);
    world.tap(kPlayButton);
    // The price is already taken off the figure here. The question that follows opens the game
    // scene while the bolts are in the air, and the wallet must then be back at 10.
    EXPECT_TRUE(world.shows("9/10"));
    world.say("question", tag("id", "q1") + tag("question", "Who won?"));
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }, 2));
    EXPECT_EQ(world.game().wallet().getMyEnergy(), "10");
    // The single request is the one for the relearning game, so Play has asked for nothing.
    EXPECT_EQ(world.asked("jointable"), 1);
}

TEST(Selection, BoltsOfAnAccountThatIsTakenElsewhereLeadTheNextPlayerNowhere) {
    LobbyWorld world({}, LobbyWorld::beGooglePlayer);
    world.tap(kPlayButton);
    world.run(0.5f);
    world.house().send(practice::Surprise::AccountTaken);
    // The loss of the account turns the Google player into a guest while the bolts fly. The flight
    // began for the old account, so it must not seat the new one.
    ASSERT_TRUE(world.runUntil([&] { return world.game().me().isLoggedInViaGuest(); }, 1));
    world.run(5);
    ASSERT_TRUE(world.game().me().isLoggedIn());
    EXPECT_EQ(world.asked("jointable"), 0);
}

TEST(Selection, WhoLosesTheirAccountDuringAGameReadsWhy) {
    LobbyWorld world({}, LobbyWorld::beGooglePlayer);
    world.goToBidding();
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    world.run(3);
    world.house().send(practice::Surprise::AccountTaken);
    ASSERT_TRUE(world.waitFor(kPlayButton));
    ASSERT_TRUE(world.waitFor("This user has signed in from some other location."));
    // The message has to outlast the change from the game to the lobby, so it is checked again
    // some time after it first appeared.
    world.run(2.5f);
    EXPECT_TRUE(world.shows("This user has signed in from some other location."));
}

TEST(Selection, AGuestWhoIsLoggedInElsewhereReadsItDuringTheGame) {
    LobbyWorld world;
    world.goToBidding();
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    world.run(3);
    world.house().send(practice::Surprise::AccountTaken);
    ASSERT_TRUE(world.waitFor("This user has signed in from some other location.", 2));
    // Unlike the Google player in the test before, a guest stays in the running game and reads the
    // message there.
    EXPECT_NE(world.game().screen().runningPlay(), nullptr);
}

TEST(Selection, TheBackKeyDoesNothingWhileBoltsFly) {
    LobbyWorld world({.energy = 2});
    world.tap(kPlayButton);
    world.run(0.3f);
    world.pressBack();
    EXPECT_FALSE(world.shows("Press Back Button again to Exit"));
    // The energy went from 2 to 1 and stays there, so the back key has neither cancelled the
    // payment nor offered to leave the program.
    EXPECT_TRUE(world.shows("1/10"));
}

TEST(Selection, ARefusedGameCostsNoEnergy) {
    LobbyWorld world({.energy = 1});
    world.house().refuseOnce("jointable", "The server is busy.");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.waitFor("The server is busy."));
    // The refusal gives back the energy that the tap had taken off.
    EXPECT_EQ(world.game().wallet().getMyEnergy(), "1");
    world.run(4);
    // The refusal applied to one request only, so a new attempt succeeds. It needs the one energy
    // that was returned.
    world.goToMatchMaking();
}

TEST(Selection, TooLittleEnergyLeadsToItsStore) {
    LobbyWorld world({.energy = 2, .config = {{"public_energy", "3"}}});
    world.tap(kPlayButton);
    world.run(2);
    // The source tells how the store was opened: a tap on the energy figure gives "home screen"
    // instead. At a price of 3, an energy of 2 is one short.
    EXPECT_EQ(world.game().store().getEnergyStoreSource(), "low energy popup");
    EXPECT_EQ(world.asked("jointable"), 0);
    EXPECT_TRUE(world.shows("2/10"));
}

TEST(Selection, EachButtonLeadsWhereItSays) {
    const auto hasDialog = [](DialogSlot slot) {
        return [slot](LobbyWorld& world) { return world.game().dialogs().findDialog(slot) != nullptr; };
    };
    const auto asks = [](const char* topic) { return [topic](LobbyWorld& world) { return world.asked(topic) > 0; }; };
    const auto opensPage = [](LobbyWorld&) { return WebViewLayer::current() != nullptr; };
    // Pairs a button, given by its caption or picture, with the sign that its action has happened.
    // "5,000" and "10/10" are the coins and the energy that a world starts with.
    const std::pair<const char*, std::function<bool(LobbyWorld&)>> cases[] = {
        {"5,000", [](LobbyWorld& world) { return world.game().store().getCoinStoreSource() == "home screen"; }},
        {"10/10", [](LobbyWorld& world) { return world.game().store().getEnergyStoreSource() == "home screen"; }},
        {"setting.png", [](LobbyWorld& world) { return world.game().panels().isPanelOpen(PanelKind::Settings); }},
        {"Get + ", hasDialog(DialogSlot::Login)},
        {"loginbtn.png", hasDialog(DialogSlot::Login)},
        {kPartyButton, hasDialog(DialogSlot::Party)},
        {"player_gl.png", hasDialog(DialogSlot::Info)},
        {"achievement.png", asks("achievement")},
        {"yq_rl_icon.png", asks("relearning")},
        {"yq_tournament_frame.png", opensPage},
    };
    for (const auto& [button, hasHappened] : cases) {
        SCOPED_TRACE(button);
        // A new world for each button keeps a dialog or page opened by one case from covering the
        // next button.
        LobbyWorld world;
        // Makes sure that the sign is absent before the tap, since a condition that already holds
        // would prove nothing.
        ASSERT_FALSE(hasHappened(world));
        world.tap(button);
        EXPECT_TRUE(hasHappened(world));
    }
}

TEST(Selection, WithoutALineTheButtonsOfTheServerOnlyOfferToRetry) {
    LobbyWorld world;
    world.server().closeDoor();
    world.setNetwork(false);
    world.run(1);
    for (const char* button : {kPlayButton, kPartyButton, "5,000", "POWER UPS", "achievement.png", "alert.png",
                               "player_gl.png", "yq_rl_icon.png", "yq_tournament_frame.png"}) {
        SCOPED_TRACE(button);
        // Closes the dialog of the previous button. If it stayed open, the check below would pass
        // without any reaction to the new tap.
        world.game().dialogs().removePopupDialogsIfAny();
        world.tap(button);
        EXPECT_TRUE(world.shows("Check your internet connection"));
    }
    // Play was among the tapped buttons, so a full figure shows that a tap without a connection
    // takes no energy.
    EXPECT_TRUE(world.shows("10/10"));
    EXPECT_FALSE(WebViewLayer::current());
}

TEST(Selection, TheOwnPortraitMakesWayForTheProfileAndComesBack) {
    LobbyWorld world;
    // The references hold on to the two nodes, so their visibility can be asked while the profile
    // covers them.
    const Ref<Node> portrait = sight::find("player_gl.png");
    const Ref<Node> trophy = sight::find("yq_mainscreen_trophy.png");
    world.tap(*portrait);
    // A refresh of the avatar while the profile is open must not bring the portrait back early.
    world.game().screen().refreshMineAvatar();
    EXPECT_FALSE(portrait->isShown() || trophy->isShown());
    world.game().dialogs().removeInfoDialog();
    EXPECT_TRUE(portrait->isShown() && trophy->isShown());
}

TEST(Selection, NewAlertsMarkTheBellUntilItIsTapped) {
    LobbyWorld world;
    EXPECT_FALSE(world.shows("chatalert.png"));
    world.house().send(practice::Surprise::Alerts);
    world.settle();
    EXPECT_TRUE(world.shows("chatalert.png"));
    world.tap("alert.png");
    EXPECT_FALSE(world.shows("chatalert.png"));
}

TEST(Selection, OnlyAnAlertThatTheOpenInboxHasShownCountsAsSeen) {
    LobbyWorld world;
    // Sends an alert with a fixed id, so that the same alert can be delivered again after the
    // restart.
    const auto hearOf = [&](const char* id) {
        world.house().push("quobi:game:adminmessage", tag("type", "alert") + tag("alert", tag("alertid", id)));
        world.run(1);
    };
    world.tap("alert.png");
    world.run(1);
    // The inbox is open at this moment, which is what makes the alert count as seen when the
    // player goes back.
    hearOf("read at once");
    world.pressBack();
    world.run(1);
    EXPECT_FALSE(world.shows("chatalert.png"));

    hearOf("not opened");
    EXPECT_TRUE(world.shows("chatalert.png"));
    // The ids of seen alerts must survive the restart: the first alert stays silent when it comes
    // again, while the second, which arrived with the inbox closed, marks the bell once more.
    world.restart();
    world.start();
    hearOf("read at once");
    EXPECT_FALSE(world.shows("chatalert.png"));
    hearOf("not opened");
    EXPECT_TRUE(world.shows("chatalert.png"));
}

TEST(Selection, AlertsThatComeDuringAGameMarkTheBellOnTheWayBack) {
    // Without robots nobody joins, so the search goes on until the player leaves it.
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.house().send(practice::Surprise::Alerts);
    world.settle();
    world.tap(kBackButton);
    world.run(1);
    EXPECT_TRUE(world.shows("chatalert.png"));
}

TEST(Selection, TheMarkGoesWithTheAlertsOfALogin) {
    LobbyWorld world;
    world.house().send(practice::Surprise::Alerts);
    world.settle();
    // The cut forces a new login. The alerts belonged to the old one, so both the mark and the
    // contents of the inbox must be gone.
    world.house().cutLine();
    world.run(5);
    EXPECT_FALSE(world.shows("chatalert.png"));
    world.tap("alert.png");
    world.run(1);
    EXPECT_TRUE(world.shows("Sorry no alerts!"));
}

// The data of the next account arrives only with its login, and the server may be unreachable until then.
TEST(Selection, ShowsNothingOfAnAccountThatThePlayerHasLeft) {
    LobbyWorld world({.coins = 12500, .energy = 7}, LobbyWorld::beGooglePlayer);
    const std::string name = inCapitals(world.game().me().getMyName());
    ASSERT_THAT(world.texts(), testing::IsSupersetOf({name, std::string("12,500")}));

    // Closed before the logout, so that no new login can overwrite the old figures. The page has
    // to clear them by itself.
    world.server().closeDoor();
    world.game().signIn().logoutFromGoogle();
    ASSERT_TRUE(world.waitFor("loginbtn.png"));
    world.savePicture("selection-account-left");
    // The energy is matched by its beginning, "7/", so that the old figure is found whatever
    // maximum follows it.
    EXPECT_THAT(world.texts(), testing::Not(testing::Contains(testing::AnyOf(name, "12,500", HasSubstr("7/")))));
}

TEST(Selection, TheServerSwitchesItsOwnButtonsOffOrLeavesThemWithoutAPage) {
    {
        // The inner block ends this world before the next one is built with another configuration.
        LobbyWorld world({.config = {{"enable_tournament", "false"}, {"show_relearning_button", "false"}}});
        EXPECT_FALSE(world.shows("yq_tournament_frame.png"));
        EXPECT_FALSE(world.shows("yq_rl_icon.png"));
    }
    LobbyWorld world({.config = {{"tournament_url", ""}}});
    world.tap("yq_tournament_frame.png");
    EXPECT_TRUE(world.shows("NO TOURNAMENT AT THE MOMENT"));
}

TEST(Selection, AShakingTournamentButtonDoesNotClimbWhenItIsUpdatedInMidAir) {
    LobbyWorld world({.config = {{"shake_tournament", "true"}}});
    const auto height = [] { return Stage::middleOf(*sight::find("yq_tournament_frame.png")).y; };
    const float resting = height();
    for (int update = 0; update < 3; ++update) {
        world.lobby().updateTournamentButton();
        world.run(0.2f);
        // The height is measured from the resting place, not from the last update. If an update
        // took the current height as its new base, the second check would find the button about 60
        // above `resting` instead of 30.
        EXPECT_NEAR(height(), resting + 30, 6);
    }
}

TEST(Selection, APosterThatIsNoPictureIsNotDownloadedOverAndOver) {
    LobbyWorld world;
    const WebServer web([](auto& connection) { connection.answer("no picture"); });
    world.house().answerOnce(
        "getgameconfig", tag("enable_tournament", "true") +
                             tag("tournaments_button_image_list", tag("tournaments_button_url", web.url("/poster"))));
    world.game().configuring().askForGameConfig();
    const auto lookForAWhile = [&] {
        for (int posters = 0; posters < 3; ++posters) {
            world.run(4);
            // A turn is over only when no download is pending. Otherwise a late request could be
            // counted in the wrong round.
            ASSERT_TRUE(world.until([] { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }));
            world.settle();
        }
    };
    lookForAWhile();
    const std::size_t before = web.targets().size();
    // Without at least one visit, the equal counts below would also hold for a game that has not
    // asked for the poster at all.
    EXPECT_GT(before, 0u);
    lookForAWhile();
    // Three more turns bring no new visit: a reply that arrives but is no picture is remembered as
    // useless. The next test shows that a failed request is treated differently.
    EXPECT_EQ(web.targets().size(), before);
}

TEST(Selection, APosterThatHasFailedIsAskedForAtItsNextTurn) {
    LobbyWorld world;
    std::atomic<int> visits = 0;
    const WebServer web([&visits](auto& connection) {
        // Only the first visit fails. The counter is atomic because the server's handler need not
        // run on the test's thread.
        ++visits == 1 ? connection.answer("", "503 Later") : connection.answer(readFile("yq_notournament.png"));
    });
    world.house().answerOnce(
        "getgameconfig", tag("enable_tournament", "true") +
                             tag("tournaments_button_image_list", tag("tournaments_button_url", web.url("/poster"))));
    world.game().configuring().askForGameConfig();
    for (int turns = 0; turns < 3; ++turns) {
        world.run(4);
        ASSERT_TRUE(world.until([] { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }));
    }
    // Three turns make two visits: the first fails, the second loads the picture, and the third
    // uses what is already loaded.
    EXPECT_EQ(visits, 2);
}

TEST(Selection, ThePowerUpStoreOpensWithoutATapSound) {
    LobbyWorld world;
    world.tap("POWER UPS");
    EXPECT_TRUE(world.game().panels().findOpenPanel<InventoryStorePanel>(PanelKind::PowerUpStore));
    EXPECT_EQ(world.timesPlayed("ButtonTap"), 0);
}

TEST(Selection, FriendsWhoAreOnlineBringTheChallengeButtonWhichAsksAGuestToLogIn) {
    LobbyWorld world;
    // The reply is prepared before the leaderboard is requested, because it serves just the next
    // request for it.
    const auto tellLeaders = [&world](const std::string& leaders) {
        world.house().answerOnce("leaderboard", leaders);
        world.game().leaderboards().getLeaderBoard(false);
        world.settle();
    };
    world.run(5);
    EXPECT_FALSE(world.shows("headtoheadbtn.png"));

    // The friend's id is the same as the leader's below. The button depends on both lists: who is
    // a friend online, and who is on the board.
    world.session().SignalFriendsList({{.name = "Ben", .jabber_id = "ben@quiz.test", .status = "online"}}, true);
    tellLeaders("<leader><user>ben@quiz.test</user></leader>");
    ASSERT_TRUE(world.waitFor("ONLINE", 5));
    world.run(1);
    world.tap("headtoheadbtn.png");
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Login));

    tellLeaders("");
    EXPECT_FALSE(world.shows("headtoheadbtn.png"));
}

TEST(Selection, TheSponsorHearsOfTheFirstSightAndOfAReturnOnlyWhileItsButtonIsThere) {
    for (const bool hasButton : {false, true}) {
        const WebServer sponsor([](WebServer::Connection& connection) { connection.answer("thanks"); });
        LobbyWorld world({.config = {{"brand_impressions_url", sponsor.url("/seen?")},
                                     {"show_tournament_promo_button", hasButton ? "true" : "false"}}});
        // Waits for a lower bound only, so the exact number is checked separately at the end. That
        // check catches a visit too many, and any visit at all when there is no button.
        const auto heard = [&](std::size_t times) {
            return world.until([&] { return sponsor.targets().size() >= times; });
        };
        ASSERT_TRUE(heard(hasButton ? 1 : 0));
        // Leaving the page and coming back is the return that must be reported as the second
        // visit.
        world.goToMatchMaking();
        world.tap(kBackButton);
        ASSERT_TRUE(heard(hasButton ? 2 : 0));
        EXPECT_EQ(sponsor.targets().size(), hasButton ? 2u : 0u);
        EXPECT_THAT(sponsor.targets(), testing::Each(HasSubstr("/seen?userid=" + world.game().me().myBareJid())));
    }
}

TEST(Selection, ThePageThatWaitedForThisLaunchOpensOnceAndAnotherReplacesIt) {
    LobbyWorld world;
    settings().setText(keys::kNextLaunchPage, world.house().address("/help"));
    settings().setBool(keys::kNextLaunchPageShown, false);
    // The world has already passed its launch, so the scene is built again to make it read the two
    // settings.
    showScene(ParallaxScene::createScene());
    world.settle();
    // The reference keeps the first page alive after its replacement, so that it can still be
    // asked whether it is on the stage.
    const Ref<WebViewLayer> first = WebViewLayer::current();
    ASSERT_TRUE(first);
    // The address is removed once the page has opened, so a later launch does not open it again.
    EXPECT_EQ(settings().getText(keys::kNextLaunchPage), "");

    LobbyWorld::lobby().showWebView(world.house().address("/terms"));
    EXPECT_FALSE(first->isOnStage());
    EXPECT_TRUE(WebViewLayer::current());
}

TEST(Selection, TheTournamentPageLeadsFromTheRegistrationToTheEntry) {
    LobbyWorld world;
    // Searches the current page at each call, because the links change with the registration. The
    // result is empty while there is no web view or no such link.
    const auto linkTo = [](const char* caption) {
        auto* page = sight::findNode<WebView>();
        return page ? findLink(*page, caption) : std::nullopt;
    };
    world.tap("yq_tournament_frame.png");
    ASSERT_TRUE(world.until([&] { return linkTo("Register").has_value(); }));
    world.tapAt(*linkTo("Register"));
    EXPECT_TRUE(world.until([&] {
        world.settle();  // Processes the server's reply.
        return linkTo("Enter The Open") && !linkTo("Register");
    }));
    const auto isReady = [] {
        return sight::findNode<WebView>()->ask("return document.body.innerText").find("All is ready!") !=
               std::string::npos;
    };
    // The entry link can be there before the page has finished its work, so its text is awaited
    // before the tap.
    EXPECT_TRUE(world.until(isReady));
    world.savePicture("selection-registered");

    world.tapAt(*linkTo("Enter The Open"));
    // Entering the tournament closes the web view, which hands the screen back to the game.
    EXPECT_TRUE(world.until([] { return !WebViewLayer::current(); }));
}

TEST(Selection, AnAchievementComesDownAndGoesAgain) {
    LobbyWorld world;
    world.house().send(practice::Surprise::Achievement);
    world.run(1);
    world.savePicture("selection-achievement");
    EXPECT_TRUE(world.shows("ACHIEVEMENT UNLOCKED"));
    world.run(2.5f);
    EXPECT_FALSE(world.shows("ACHIEVEMENT UNLOCKED"));
}

TEST(Selection, AchievementsComeDownOneAfterTheOther) {
    LobbyWorld world;
    for (int count = 0; count < 2; ++count) world.house().send(practice::Surprise::Achievement);
    // The checks fall at 1 and 4.5 seconds. One achievement is gone after 3.5 seconds, as the test
    // before shows, so the second check sees the other one. A count of 1 rules out that both hang
    // there together.
    for (const float seconds : {1.0f, 3.5f}) {
        world.run(seconds);
        EXPECT_EQ(world.countOfText("ACHIEVEMENT UNLOCKED"), 1);
    }
    world.run(4);
    EXPECT_FALSE(world.shows("ACHIEVEMENT UNLOCKED"));
}

// The game selection is created a second time when the player waits there for a tournament.
TEST(Selection, ARebuiltPageReplacesTheOldOneWholly) {
    LobbyWorld world(LobbyWorld::withoutRobots());
    // Makes one round trip before the counts are taken, so that they describe a page the player
    // has returned to, like the rebuilt one below.
    world.goToMatchMaking();
    world.tap(kBackButton);
    world.run(5);
    const sight::Counts before = world.counts();

    world.lobby().scrollToMenu(MenuType::Bidding);
    world.lobby().scrollToMenu(MenuType::GameSelection);
    world.run(5);
    // An old page that was not removed completely would still have its listeners, even if none of
    // its pictures could be seen.
    EXPECT_EQ(world.counts().listeners, before.listeners);
    EXPECT_EQ(world.countOf(kPlayButton), 1);
    EXPECT_EQ(world.countOf("yq_mainscreen_trophy.png"), 1);
    EXPECT_FALSE(world.shows(kBackButton));
}

}  // namespace
