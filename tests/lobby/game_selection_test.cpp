/*
 * Drives the game selection of the lobby by tapping its texts and pictures, and compares what it
 * shows with the requests that reach a simulated server. A test prepares the server or the saved
 * settings, lets the game process or run for a while, and then checks. Tests on LobbyWorld begin
 * with the selection open, while those on ScreenWorld call start() themselves, which lets them
 * examine the first frame or the dialogs of a launch. Many tests watch the energy balance together
 * with the number of jointable requests, because a tap on Play lowers the shown energy first and
 * asks for a seat only after an animation.
 */
#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/entry/config_loader.h"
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

TEST(GameSelection, ShowsCoinsEnergyAndTheEnergyCostOfAGame) {
    LobbyWorld world({.initial_coins = 12500, .initial_energy = 7, .config = {{"public_energy", "3"}}});
    world.savePicture("selection");
    // The numbers come from the settings above: 12500 coins get a separator, 7 energy is shown
    // against the maximum of 10, and "3" is the configured cost of a public game. "FREE" belongs
    // to the party.
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"12,500", "7/10", "3", "FREE", "Get + 20 Energy"}));
    // Only a button with a cost has the energy picture. The party is free here; once it costs
    // energy, the count is two.
    EXPECT_EQ(world.countPictures("yq_ui_main_energy.png"), 1);
    EXPECT_FALSE(world.shows("leaderboard.png"));
    EXPECT_FALSE(world.shows(kBackButton));
    EXPECT_THAT(world.sounds.currentMusicFile(), HasSubstr("Questionnaire_Music"));

    // The new balances must appear without any action by the player.
    world.gameServer().setCoins(900);
    world.gameServer().setEnergy(2);
    world.processUntilIdle();
    EXPECT_THAT(world.texts(), testing::IsSupersetOf({"900", "2/10"}));
}

TEST(GameSelection, MusicHasTheSameVolumeAfterItWasSwitchedOffAndOn) {
    LobbyWorld world;
    const float volume = musicVolume();
    world.game().panels().showSettingsLayer();
    // The first tap opens the sound settings, the second switches the music off and the third
    // switches it on again.
    for (const char* row : {"SOUND SETTINGS", "MUSIC", "MUSIC"}) {
        world.run(0.5f);
        world.tap(row);
    }
    EXPECT_EQ(musicVolume(), volume);
}

TEST(GameSelection, OpensWithACloudAnimation) {
    ScreenWorld world;
    world.start();
    // Checks the first frame, because the clouds move at random speeds and may leave the screen soon after.
    EXPECT_GT(LobbyWorld::countClouds(), 0);
    world.run(0.15f);
    world.savePicture("selection-entering");
    // By now 1.15 seconds have passed, and every cloud must have left the screen.
    world.run(1);
    EXPECT_EQ(LobbyWorld::countClouds(), 0);
}

TEST(GameSelection, ShowsTheEnergyCostOfAParty) {
    LobbyWorld world({.config = {{"party_energy", "4"}}});
    EXPECT_EQ(world.countTexts("4"), 1);
    EXPECT_EQ(world.countTexts("FREE"), 0);
    EXPECT_EQ(world.countPictures("yq_ui_main_energy.png"), 2);
}

TEST(GameSelection, ShowsTheServersTextForUnlimitedEnergy) {
    LobbyWorld world({.initial_energy = 4});
    // The server's field holds either a text to show unchanged or true or false; with false the
    // sign gives way to the normal balance. The explicit pair at the front gives the list its
    // element type, so the others can be plain braces.
    for (const auto& [received, shown] :
         {std::pair("23h left", "23h left"), {"true", "Unlimited"}, {"false", "4/10"}}) {
        world.pushFromTable("updatemoney", makeElement("energy", "4") + makeElement("has_unlimited_energy", received));
        EXPECT_EQ(world.countTexts(shown), 1) << received;
    }
}

TEST(GameSelection, LoginOfferDoesNotCoverTheUnlimitedEnergySign) {
    LobbyWorld world;
    // Finds the upper left corner of the offer in world coordinates. It is called anew for each
    // check because the offer moves.
    const auto offerTop = [] {
        const Node& offer = *on_screen::findPictures("energy_popup_msg.png").at(0);
        return offer.toWorld(offer.at(0, 1)).y;
    };
    const float usual = offerTop();
    world.pushFromTable("updatemoney", makeElement("has_unlimited_energy", "true"));
    world.savePicture("unlimited");
    const Node& sign = *on_screen::findPictures("yq_unlimited_energy.png").at(0);
    // Heights grow upwards, so the offer's top edge may at most touch the sign's lower edge.
    EXPECT_LE(offerTop(), sign.toWorld({}).y);
    world.pushFromTable("updatemoney", makeElement("has_unlimited_energy", "false"));
    // Without the sign the offer must return exactly to its first position and not drift a little
    // with each change.
    EXPECT_EQ(offerTop(), usual);
}

// Before the first game or search, the player's energy is full, so there is no countdown.
TEST(GameSelection, FreeEnergyCountdownRunsAfterTheFirstGameOrSearchForPlayers) {
    for (const bool plays : {true, false}) {
        SCOPED_TRACE(plays ? "after a game" : "after a search");
        LobbyWorld world;
        // Both ways cost one energy, which turns 10/10 into the "9/10" tapped below. Each way gets
        // a new world, so the countdown cannot be left over from the other.
        plays ? world.goToBidding() : world.goToMatchMaking();
        world.run(plays ? 1 : 4);  // The other players join.
        // The seat is given up before the scene changes, so that the player returns to the
        // selection without a table.
        world.game().seatManager().leaveShownTableIfAny();
        world.game().navigation().goBackToGameSelection();
        world.processUntilIdle();
        world.run(1);
        world.tap("9/10");
        EXPECT_TRUE(world.waitFor("FREE ENERGY IN", 3));
    }
}

TEST(GameSelection, UnlimitedEnergyAllowsPlayingWithAnEnergyBalanceOfZero) {
    LobbyWorld world({.initial_energy = 0});
    world.gameServer().setUnlimitedEnergy(true);
    // The game has to learn of the unlimited energy before the tap, or it would decide by the
    // balance of zero.
    world.processUntilIdle();
    world.tap(kPlayButton);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 3));
}

TEST(DailyBonus, DoubleTapOnTheDialogDoesNotReachThePlayButtonBehind) {
    LobbyWorld world;
    // Taken before the dialog opens, so that both taps hit the place of the Play button while the
    // dialog lies over it.
    const Vec2 play = TestStage::centerOf(*on_screen::find(kPlayButton));
    world.gameServer().triggerEvent(practice::ServerEvent::DailyBonus);
    ASSERT_TRUE(world.waitFor("db_title.png"));
    world.run(0.5f);
    world.tapAt(play);
    ASSERT_FALSE(world.shows("db_title.png"));
    // The first tap has closed the dialog; the second follows after a tenth of a second, as in a
    // double tap.
    world.run(0.1f);
    world.tapAt(play);
    // A seat request would follow the tap only after the energy animation, so an immediate check
    // could miss it.
    world.run(5);
    EXPECT_TRUE(world.shows(kPlayButton));
    EXPECT_EQ(world.requestCount("jointable"), 0);
}

TEST(GuestName, DialogOpensAtEachStartUntilThePlayerAnswers) {
    ScreenWorld world;
    world.start();
    EXPECT_TRUE(world.shows("SET YOUR NAME"));
    world.restart();
    world.start();
    EXPECT_TRUE(world.shows("SET YOUR NAME")) << "the program ended before the player answered";
    // Closing the dialog with the back key counts as an answer, whereas ending the program does
    // not.
    world.pressBack();
    world.restart();
    world.start();
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
}

TEST(GuestName, TypedNameIsKeptWhenTheConnectionIsLost) {
    ScreenWorld world;
    world.start();
    world.tap(*on_screen::findNode<EditBox>());
    world.type("Anna");
    // The game has three seconds to deal with the lost connection. The dialog must stay open
    // meanwhile and keep the typed text, which is then sent to the server as the name.
    world.gameServer().disconnect();
    world.run(3);
    ASSERT_TRUE(world.shows("Anna"));
    world.tap("LET'S PLAY ");
    EXPECT_EQ(world.gameServer().playerInfo().name, "Anna");
    world.run(1);
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
}

TEST(GuestName, DialogWaitsUntilThePlayerHasLeftThePartyOpenedByALink) {
    ScreenWorld world;
    // Stands for a link opened before the launch. It has to be saved before start(), which leads
    // the player straight to that party.
    engine::settings().setText(keys::kPendingPartyCode, "1111");
    world.start();
    ASSERT_TRUE(world.waitFor("FINDING FRIENDS"));
    world.run(1);
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
    // The dialog was only postponed: it must open once the player has left the table and is back
    // at the selection.
    world.game().seatManager().leaveShownTableIfAny();
    world.game().navigation().goBackToGameSelection();
    EXPECT_TRUE(world.waitFor("SET YOUR NAME", 5));
}

TEST(GuestName, DialogOpensAfterLoggingOutFromGoogle) {
    ScreenWorld world;
    // With a saved login the launch does not ask for a name. Logging out turns the player into a
    // guest, who has to be asked.
    LobbyWorld::saveGoogleLogin();
    world.start();
    EXPECT_FALSE(world.shows("SET YOUR NAME"));
    world.game().signIn().logoutFromGoogle();
    EXPECT_TRUE(world.waitFor("SET YOUR NAME", 5));
}

TEST(EnergyAnimation, BlocksOtherButtonsAndDelaysTheSeatRequest) {
    LobbyWorld world({.initial_energy = 1});
    world.tap(kPlayButton);
    // The energy is deducted on screen at once, from 1 to 0, although the server has not yet been
    // asked for a seat.
    EXPECT_TRUE(world.shows("0/10"));
    world.run(0.8f);
    world.savePicture("selection-energy");
    // While the animation runs, another button must do nothing, or the player could end up with
    // two requests for a seat.
    world.tap(kPartyButton);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Party));
    EXPECT_EQ(world.requestCount("jointable"), 0);

    // Only the end of the animation sends the request, and it sends exactly one.
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 2));
    EXPECT_EQ(world.requestCount("jointable"), 1);
}

TEST(GameSelection, TwoTapsOnPlayInOneFrameSendOnlyOneSeatRequest) {
    LobbyWorld world;
    const engine::Vec2 play = engine::TestStage::centerOf(*on_screen::find(kPlayButton));
    // Both taps go directly to the stage with nothing processed between them, so the second
    // arrives before the game has shown any reaction to the first.
    world.stage().tap(play);
    world.stage().tap(play);
    EXPECT_TRUE(world.waitFor("FINDING PLAYERS", 3));
    EXPECT_EQ(world.requestCount("jointable"), 1);
}

TEST(EnergyAnimation, JoinsNoPublicTableWhenThePlayerIsAlreadyAtAParty) {
    LobbyWorld world;
    world.tap(kPlayButton);
    world.goToParty();
    // Gives the interrupted Play action time to send its own request. The single one counted is
    // that of the party; a second would mean that the animation still took a public seat.
    world.run(2);
    EXPECT_EQ(world.requestCount("jointable"), 1);
    // The question about quitting the party proves that the player is still there.
    world.tap(kBackButton);
    EXPECT_TRUE(world.shows("Are you sure, you want to quit the party ?"));
}

TEST(EnergyAnimation, JoinsNoPublicTableWhileAPartyIsBeingJoined) {
    LobbyWorld world;
    world.tap(kPlayButton);
    // This handler sends no answer, so the request for the party stays open while the energy
    // animation would end. The count of one is this request.
    world.gameServer().interceptOnce("jointable", [](practice::ClientConnection&, const practice::Element&) {});
    world.game().seatManager().joinPublicTable("party", "1111");
    world.run(2);
    EXPECT_EQ(world.requestCount("jointable"), 1);
}

// The player waits for the relearning game at the game selection, where the Play button can still be tapped.
TEST(GameSelection, InterruptedEnergyAnimationCostsNoEnergy) {
    LobbyWorld world;
    // The relearning table is simulated by hand: the seat request gets an empty answer, and the
    // pushes below report the waiting table and later its first question.
    world.gameServer().answerOnce("jointable", "");
    world.game().seatManager().joinPublicTable("relearning", "");
    world.processUntilIdle();
    world.pushFromTable("tableinfo", makeElement("type", "relearning") + makeElement("tablestate", "wait_for_players"));
    world.run(4);
    world.tap(kPlayButton);
    // The balance drops from 10 to 9 on screen when the animation begins. The question then opens
    // the game before a seat is requested, so the one energy must be given back.
    EXPECT_TRUE(world.shows("9/10"));
    world.pushFromTable("question", makeElement("id", "q1") + makeElement("question", "Who won?"));
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }, 2));
    EXPECT_EQ(world.game().wallet().getMyEnergy(), "10");
    // The one request is that for the relearning game.
    EXPECT_EQ(world.requestCount("jointable"), 1);
}

TEST(EnergyAnimation, JoinsNoTableWhenTheAccountChangesDuringTheAnimation) {
    LobbyWorld world({}, LobbyWorld::saveGoogleLogin);
    world.tap(kPlayButton);
    world.run(0.5f);
    // Ends the session of the first account in the middle of the animation, after which the game
    // continues as a guest. The tap belonged to the old account and must not take a seat for the
    // new one.
    world.gameServer().triggerEvent(practice::ServerEvent::LoginElsewhere);
    ASSERT_TRUE(world.runUntil([&] { return world.game().me().isLoggedInViaGuest(); }, 1));
    world.run(5);
    // Without a login there could be no request at all, so this makes the count of zero
    // meaningful.
    ASSERT_TRUE(world.game().me().isLoggedIn());
    EXPECT_EQ(world.requestCount("jointable"), 0);
}

TEST(LoginOnAnotherDevice, EndsAGoogleUsersGameAndShowsAMessageInTheLobby) {
    LobbyWorld world({}, LobbyWorld::saveGoogleLogin);
    world.goToBidding();
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    world.run(3);
    world.gameServer().triggerEvent(practice::ServerEvent::LoginElsewhere);
    // A player with an account loses the game and returns to the lobby. A guest, as the next test
    // shows, gets the same message but keeps playing.
    ASSERT_TRUE(world.waitFor(kPlayButton));
    ASSERT_TRUE(world.waitFor("This user has signed in from some other location."));
    // The message has to stay readable for a while and must not vanish with the change to the
    // lobby.
    world.run(2.5f);
    EXPECT_TRUE(world.shows("This user has signed in from some other location."));
}

TEST(LoginOnAnotherDevice, ShowsAGuestAMessageWithoutEndingTheGame) {
    LobbyWorld world;
    world.goToBidding();
    ASSERT_TRUE(world.runUntil([&] { return world.game().screen().runningPlay() != nullptr; }));
    world.run(3);
    // The event is the same as for the Google user above; only the kind of login differs.
    world.gameServer().triggerEvent(practice::ServerEvent::LoginElsewhere);
    ASSERT_TRUE(world.waitFor("This user has signed in from some other location.", 2));
    EXPECT_NE(world.game().screen().runningPlay(), nullptr);
}

TEST(EnergyAnimation, IgnoresTheBackKey) {
    LobbyWorld world({.initial_energy = 2});
    world.tap(kPlayButton);
    world.run(0.3f);
    world.pressBack();
    // The key neither offers to end the program nor cancels the animation: the balance stays at 1
    // after dropping from 2.
    EXPECT_FALSE(world.shows("Press Back Button again to Exit"));
    EXPECT_TRUE(world.shows("1/10"));
}

TEST(GameSelection, RejectedSeatRequestCostsNoEnergy) {
    LobbyWorld world({.initial_energy = 1});
    world.gameServer().refuseOnce("jointable", "The server is busy.");
    world.tap(kPlayButton);
    ASSERT_TRUE(world.waitFor("The server is busy."));
    // The player had one energy, and the tap took it on screen. The refusal must return it,
    // because no seat was given.
    EXPECT_EQ(world.game().wallet().getMyEnergy(), "1");
    world.run(4);
    // Shows that the returned energy can really be spent and that the failed attempt does not
    // block the next one.
    world.goToMatchMaking();
}

TEST(GameSelection, PlayButtonOpensTheEnergyStoreWhenEnergyIsLow) {
    // The balance of 2 is below the cost of 3, so the tap must lead to the store without a
    // deduction and without a request.
    LobbyWorld world({.initial_energy = 2, .config = {{"public_energy", "3"}}});
    world.tap(kPlayButton);
    world.run(2);
    EXPECT_EQ(world.game().store().getEnergyStoreSource(), "low energy popup");
    EXPECT_EQ(world.requestCount("jointable"), 0);
    EXPECT_TRUE(world.shows("2/10"));
}

TEST(GameSelection, EachButtonOpensItsScreen) {
    // These helpers build the checks for the table below. Each check gets the world as an
    // argument, because every case runs in a new one.
    const auto hasDialog = [](DialogSlot slot) {
        return [slot](LobbyWorld& world) { return world.game().dialogs().findDialog(slot) != nullptr; };
    };
    const auto asks = [](const char* topic) {
        return [topic](LobbyWorld& world) { return world.requestCount(topic) > 0; };
    };
    const auto opensPage = [](LobbyWorld&) { return WebViewLayer::current() != nullptr; };
    // Pairs what is tapped with the effect it must have. "5,000" and "10/10" are the balances of a
    // world with default settings, so the entries depend on these defaults.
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
        LobbyWorld world;
        // The effect must not exist before the tap; otherwise the check after it would prove
        // nothing.
        ASSERT_FALSE(hasHappened(world));
        world.tap(button);
        EXPECT_TRUE(hasHappened(world));
    }
}

TEST(GameSelection, ButtonsThatNeedTheServerShowAnErrorWhenOffline) {
    LobbyWorld world;
    // Refused first, so that the game cannot log in again after the network is switched off.
    world.xmppServer().refuseConnections();
    world.setNetwork(false);
    world.run(1);
    for (const char* button : {kPlayButton, kPartyButton, "5,000", "POWER UPS", "achievement.png", "alert.png",
                               "player_gl.png", "yq_rl_icon.png", "yq_tournament_frame.png"}) {
        SCOPED_TRACE(button);
        // Removes the message of the previous button, so that each button has to show its own.
        world.game().dialogs().removePopupDialogsIfAny();
        world.tap(button);
        EXPECT_TRUE(world.shows("Check your internet connection"));
    }
    // Play was among the tapped buttons, so this shows that a tap without a connection costs no
    // energy.
    EXPECT_TRUE(world.shows("10/10"));
    EXPECT_FALSE(WebViewLayer::current());
}

TEST(GameSelection, HidesTheOwnPortraitWhileTheProfileIsOpen) {
    LobbyWorld world;
    // The references keep hold of these two nodes, so that the same ones can be checked while the
    // profile hides them and after it closes.
    const Ref<Node> portrait = on_screen::find("player_gl.png");
    const Ref<Node> trophy = on_screen::find("yq_mainscreen_trophy.png");
    world.tap(*portrait);
    // Updating the portrait while it is hidden must not make it visible again.
    world.game().screen().refreshMineAvatar();
    // Both have to be hidden; one that is still visible makes the condition fail.
    EXPECT_FALSE(portrait->isVisibleInTree() || trophy->isVisibleInTree());
    world.game().dialogs().removeInfoDialog();
    EXPECT_TRUE(portrait->isVisibleInTree() && trophy->isVisibleInTree());
}

TEST(AlertButton, IsMarkedForNewAlertsUntilTapped) {
    LobbyWorld world;
    EXPECT_FALSE(world.shows("chatalert.png"));
    world.gameServer().triggerEvent(practice::ServerEvent::Alerts);
    world.processUntilIdle();
    EXPECT_TRUE(world.shows("chatalert.png"));
    world.tap("alert.png");
    EXPECT_FALSE(world.shows("chatalert.png"));
}

TEST(AlertButton, IsMarkedOnlyForAlertsThatTheInboxHasNotShown) {
    LobbyWorld world;
    // Sends an alert with the given id. The ids matter because the game recognises by them which
    // alerts the inbox has already shown.
    const auto receiveAlert = [&](const char* id) {
        world.gameServer().push("quobi:game:adminmessage",
                                makeElement("type", "alert") + makeElement("alert", makeElement("alertid", id)));
        world.run(1);
    };
    world.tap("alert.png");
    world.run(1);
    // The inbox is open, so this alert counts as shown on arrival and leaves no mark after
    // closing.
    receiveAlert("read at once");
    world.pressBack();
    world.run(1);
    EXPECT_FALSE(world.shows("chatalert.png"));

    receiveAlert("not opened");
    EXPECT_TRUE(world.shows("chatalert.png"));
    // What the inbox has shown must be remembered beyond the end of the program. The same two ids
    // arrive again: the first stays unmarked, the second is marked, since the inbox was never
    // opened for it.
    world.restart();
    world.start();
    receiveAlert("read at once");
    EXPECT_FALSE(world.shows("chatalert.png"));
    receiveAlert("not opened");
    EXPECT_TRUE(world.shows("chatalert.png"));
}

TEST(AlertButton, IsMarkedForAlertsReceivedWhileThePlayerWasAtATable) {
    // With no robots to fill the table, the search goes on and the player is still at the table
    // when the alerts arrive.
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.gameServer().triggerEvent(practice::ServerEvent::Alerts);
    world.processUntilIdle();
    world.tap(kBackButton);
    world.run(1);
    EXPECT_TRUE(world.shows("chatalert.png"));
}

// The mark and the content of the inbox must agree: once reconnecting has emptied the list, a mark
// would lead the player to nothing.
TEST(AlertButton, LosesItsMarkWhenReconnectingClearsTheAlerts) {
    LobbyWorld world;
    world.gameServer().triggerEvent(practice::ServerEvent::Alerts);
    world.processUntilIdle();
    world.gameServer().disconnect();
    world.run(5);
    EXPECT_FALSE(world.shows("chatalert.png"));
    world.tap("alert.png");
    world.run(1);
    EXPECT_TRUE(world.shows("Sorry no alerts!"));
}

// The data of the next account arrives only with its login, and the server may be unreachable until then.
TEST(GameSelection, ShowsNoDataOfThePreviousAccountAfterLoggingOut) {
    LobbyWorld world({.initial_coins = 12500, .initial_energy = 7}, LobbyWorld::saveGoogleLogin);
    // The lobby shows names in capitals, so the expected text is converted too.
    const std::string name = toUpperCase(world.game().me().getMyName());
    ASSERT_THAT(world.texts(), testing::IsSupersetOf({name, std::string("12,500")}));

    // Refused before logging out, so that no data of the next account can replace the old and hide
    // a leftover.
    world.xmppServer().refuseConnections();
    world.game().signIn().logoutFromGoogle();
    ASSERT_TRUE(world.waitFor("loginbtn.png"));
    world.savePicture("selection-account-left");
    // Looks for "7/" only, so any text with the old energy balance is found whatever maximum
    // follows it.
    EXPECT_THAT(world.texts(), testing::Not(testing::Contains(testing::AnyOf(name, "12,500", HasSubstr("7/")))));
}

TEST(GameSelection, ServerCanDisableTheTournamentAndRelearningButtons) {
    {
        LobbyWorld world({.config = {{"enable_tournament", "false"}, {"show_relearning_button", "false"}}});
        EXPECT_FALSE(world.shows("yq_tournament_frame.png"));
        EXPECT_FALSE(world.shows("yq_rl_icon.png"));
    }
    LobbyWorld world({.config = {{"tournament_url", ""}}});
    world.tap("yq_tournament_frame.png");
    EXPECT_TRUE(world.shows("NO TOURNAMENT AT THE MOMENT"));
}

TEST(TournamentButton, StaysInPlaceWhenUpdatedDuringItsShakeAnimation) {
    LobbyWorld world({.config = {{"shake_tournament", "true"}}});
    const auto height = [] { return TestStage::centerOf(*on_screen::find("yq_tournament_frame.png")).y; };
    const float resting = height();
    for (int update = 0; update < 3; ++update) {
        world.lobby().updateTournamentButton();
        world.run(0.2f);
        // The shake moves the button around a point 30 above its first height, and the tolerance
        // of 6 allows for the movement. If an update took the current height as the starting
        // point, the second round would be near +60 and fail.
        EXPECT_NEAR(height(), resting + 30, 6);
    }
}

TEST(TournamentButton, DoesNotDownloadAnInvalidPictureAgain) {
    LobbyWorld world;
    // Answers each download successfully, but with text that is no picture.
    const WebServer web([](auto& connection) { connection.respond("no picture"); });
    world.gameServer().answerOnce(
        "getgameconfig",
        makeElement("enable_tournament", "true") +
            makeElement("tournaments_button_image_list", makeElement("tournaments_button_url", web.url("/poster"))));
    world.game().configLoader().askForGameConfig();
    // Lets the button change its picture several times. The downloads of each turn have to finish
    // before the next begins, or the number of requests would depend on the speed of the network.
    const auto showSeveralPictures = [&] {
        for (int turn = 0; turn < 3; ++turn) {
            world.run(4);
            ASSERT_TRUE(
                world.waitUntil([] { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }));
            world.processUntilIdle();
        }
    };
    showSeveralPictures();
    const std::size_t before = web.requestedTargets().size();
    // At least one download must have been tried, or an unchanged count would mean nothing.
    EXPECT_GT(before, 0u);
    showSeveralPictures();
    EXPECT_EQ(web.requestedTargets().size(), before);
}

TEST(TournamentButton, RepeatsAFailedPictureDownload) {
    LobbyWorld world;
    std::atomic<int> visits = 0;
    const WebServer web([&visits](auto& connection) {
        // The first visit fails and later ones deliver a picture. Unlike invalid content, a failed
        // request may succeed when repeated.
        ++visits == 1 ? connection.respond("", "503 Later") : connection.respond(readFile("yq_notournament.png"));
    });
    world.gameServer().answerOnce(
        "getgameconfig",
        makeElement("enable_tournament", "true") +
            makeElement("tournaments_button_image_list", makeElement("tournaments_button_url", web.url("/poster"))));
    world.game().configLoader().askForGameConfig();
    for (int turns = 0; turns < 3; ++turns) {
        world.run(4);
        ASSERT_TRUE(world.waitUntil([] { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); }));
    }
    // One failure and one success. A third visit would mean that the loaded picture was not
    // reused.
    EXPECT_EQ(visits, 2);
}

TEST(TournamentButton, ShowsTheOtherPicturesWhileOneDoesNotLoad) {
    LobbyWorld world;
    // Accepts the request but sends nothing, so the first picture stays unfinished for as long as
    // the client waits.
    const WebServer silent([](auto& connection) { connection.waitUntilClientCloses(); });
    const WebServer web([](auto& connection) { connection.respond(readFile("yq_notournament.png")); });
    world.gameServer().answerOnce("getgameconfig",
                                  makeElement("enable_tournament", "true") +
                                      makeElement("tournaments_button_image_list",
                                                  makeElement("tournaments_button_url", silent.url("/first")) +
                                                      makeElement("tournaments_button_url", web.url("/second"))));
    world.game().configLoader().askForGameConfig();
    // The silent download must have begun; otherwise the second picture might simply have been
    // requested first.
    ASSERT_TRUE(world.waitUntil([&silent] { return !silent.requestedTargets().empty(); }));
    // Recognises the downloaded picture by its size and its missing name. The comparison picture
    // is loaded once, although the check runs for many nodes.
    const auto isDownload = [](Node& node) {  // downloaded pictures have no name
        static const Image poster = Image::load("yq_notournament.png").value();
        const auto* sprite = as<Sprite>(&node);
        return sprite && sprite->texture() && sprite->pictureName().empty() &&
               sprite->texture()->size() == Size(poster.width(), poster.height());
    };
    EXPECT_TRUE(world.runUntil([&] { return on_screen::findNode(isDownload) != nullptr; }, 20));
}

TEST(LobbyButtons, PicturesAreDownloadedOnlyOnceEvenIfTheLobbyCloses) {
    LobbyWorld world;
    // The server's handler takes this lock on its own thread, so the test decides when the answers
    // are sent.
    std::mutex downloadBlocker;
    const WebServer web([&downloadBlocker](auto& connection) {
        const std::lock_guard lock(downloadBlocker);
        connection.respond(readFile("yq_notournament.png"));
    });
    // Locked before the configuration is requested, so no download can finish early. It is
    // declared after the server and is therefore released before the server is destroyed, even if
    // an assertion ends the test.
    std::unique_lock slow(downloadBlocker);
    world.gameServer().answerOnce(
        "getgameconfig",
        makeElement("enable_tournament", "true") +
            makeElement("tournaments_button_image_list", makeElement("tournaments_button_url", web.url("/poster"))) +
            makeElement("show_tournament_promo_button", "true") +
            makeElement("tournament_promo_button_image_url", web.url("/promotion")));
    world.game().configLoader().askForGameConfig();
    ASSERT_TRUE(world.waitUntil([&web] { return !web.requestedTargets().empty(); }));
    // Closes the lobby while its downloads are still waiting for an answer.
    world.game().navigation().showGamePlayScene();
    world.run(1);
    slow.unlock();

    const auto hasNoDownloads = [] { return quobi::WebManager::getInstance()->getAllRequestedUrls().empty(); };
    ASSERT_TRUE(world.waitUntil(hasNoDownloads));
    world.game().navigation().showGameSelection();
    ASSERT_TRUE(world.waitFor(kPlayButton));
    ASSERT_TRUE(world.waitUntil(hasNoDownloads));
    // Each picture was requested once. The downloads that finished without a lobby must be reused
    // when it opens again, not repeated.
    EXPECT_THAT(web.requestedTargets(), testing::UnorderedElementsAre("/poster", "/promotion"));
}

TEST(GameSelection, PowerUpStoreOpensWithoutATapSound) {
    LobbyWorld world;
    world.tap("POWER UPS");
    // Checked first, so that the silence below cannot come from a tap that missed.
    EXPECT_TRUE(world.game().panels().findOpenPanel<InventoryStorePanel>(PanelKind::PowerUpStore));
    EXPECT_EQ(world.playCount("ButtonTap"), 0);
}

TEST(HeadToHeadButton, AppearsWhenFriendsAreOnlineAndAsksGuestsToLogIn) {
    LobbyWorld world;
    // Prepares the answer before asking, because the request made here has to receive it.
    const auto sendLeaders = [&world](const std::string& leaders) {
        world.gameServer().answerOnce("leaderboard", leaders);
        world.game().leaderboards().getLeaderBoard(false);
        world.processUntilIdle();
    };
    world.run(5);
    EXPECT_FALSE(world.shows("headtoheadbtn.png"));

    // The friend is reported as online under the same id that the leaderboard answer names.
    world.session().SignalFriendsList({{.name = "Ben", .jabber_id = "ben@quiz.test", .status = "online"}}, true);
    sendLeaders("<leader><user>ben@quiz.test</user></leader>");
    ASSERT_TRUE(world.waitFor("ONLINE", 5));
    world.run(1);
    world.tap("headtoheadbtn.png");
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Login));

    // An answer without leaders must remove the button again, although nobody has reported Ben as
    // offline.
    sendLeaders("");
    EXPECT_FALSE(world.shows("headtoheadbtn.png"));
}

TEST(PromoButton, ReportsImpressionsToTheSponsorOnlyWhenShown) {
    for (const bool hasButton : {false, true}) {
        const WebServer sponsor([](WebServer::Connection& connection) { connection.respond("thanks"); });
        LobbyWorld world({.config = {{"brand_impressions_url", sponsor.url("/seen?")},
                                     {"show_tournament_promo_button", hasButton ? "true" : "false"}}});
        // Waits for at least this many reports; for zero it succeeds at once. The exact number is
        // therefore checked separately at the end.
        const auto isReported = [&](std::size_t times) {
            return world.waitUntil([&] { return sponsor.requestedTargets().size() >= times; });
        };
        ASSERT_TRUE(isReported(hasButton ? 1 : 0));
        world.goToMatchMaking();
        world.tap(kBackButton);
        // With the button there is one report for opening the lobby and one for returning to it,
        // two in all.
        ASSERT_TRUE(isReported(hasButton ? 2 : 0));
        EXPECT_EQ(sponsor.requestedTargets().size(), hasButton ? 2u : 0u);
        // Each report carries the player's own id after the configured address. Without a button
        // the list is empty and the check passes.
        EXPECT_THAT(sponsor.requestedTargets(),
                    testing::Each(HasSubstr("/seen?userid=" + world.game().me().myBareJid())));
    }
}

TEST(NextLaunchWebPage, OpensOnlyOnceAndClosesWhenAnotherWebPageOpens) {
    LobbyWorld world;
    settings().setText(keys::kNextLaunchPage, world.gameServer().url("/help"));
    settings().setBool(keys::kNextLaunchPageShown, false);
    // The lobby that is already open was created before these settings, so a new scene is needed
    // to read them.
    showScene(ParallaxScene::createScene());
    world.processUntilIdle();
    // The reference keeps the page object alive after it closes, so it can still be asked whether
    // it is on the stage.
    const Ref<WebViewLayer> first = WebViewLayer::current();
    ASSERT_TRUE(first);
    // The saved address is deleted as soon as the page opens, so the next launch does not open it
    // again.
    EXPECT_EQ(settings().getText(keys::kNextLaunchPage), "");

    LobbyWorld::lobby().showWebView(world.gameServer().url("/terms"));
    EXPECT_FALSE(first->isOnStage());
    EXPECT_TRUE(WebViewLayer::current());
}

TEST(TournamentPage, LetsThePlayerRegisterForAndEnterATournament) {
    LobbyWorld world;
    // Gives no position while the page or the link does not exist yet, so it can be called
    // repeatedly until the page is ready.
    const auto linkTo = [](const char* caption) {
        auto* page = on_screen::findNode<WebView>();
        return page ? findLink(*page, caption) : std::nullopt;
    };
    world.tap("yq_tournament_frame.png");
    ASSERT_TRUE(world.waitUntil([&] { return linkTo("Register").has_value(); }));
    world.tapAt(*linkTo("Register"));
    EXPECT_TRUE(world.waitUntil([&] {
        // The page changes only when the game handles the reply, so this belongs inside the
        // repeated condition. Both links are checked because the new one has to replace the old.
        world.processUntilIdle();  // Processes the server's reply.
        return linkTo("Enter The Open") && !linkTo("Register");
    }));
    const auto isReady = [] {
        return on_screen::findNode<WebView>()
                   ->evaluateAndWait("return document.body.innerText")
                   .find("All is ready!") != std::string::npos;
    };
    EXPECT_TRUE(world.waitUntil(isReady));
    world.savePicture("selection-registered");

    world.tapAt(*linkTo("Enter The Open"));
    // Entering the tournament must close the page and give the screen back to the game.
    EXPECT_TRUE(world.waitUntil([] { return !WebViewLayer::current(); }));
}

TEST(AchievementBanner, ClosesAutomaticallyAfterAFewSeconds) {
    LobbyWorld world;
    world.gameServer().triggerEvent(practice::ServerEvent::Achievement);
    world.run(1);
    world.savePicture("selection-achievement");
    EXPECT_TRUE(world.shows("ACHIEVEMENT UNLOCKED"));
    // The banner has now had 3.5 seconds in all.
    world.run(2.5f);
    EXPECT_FALSE(world.shows("ACHIEVEMENT UNLOCKED"));
}

TEST(AchievementBanner, ShowsSeveralAchievementsOneAfterAnother) {
    LobbyWorld world;
    for (int count = 0; count < 2; ++count) world.gameServer().triggerEvent(practice::ServerEvent::Achievement);
    // The checks are at 1 and 4.5 seconds. A single banner is gone after 3.5 seconds, so the one
    // seen at 4.5 is the second, and a count of one means that they do not overlap.
    for (const float seconds : {1.0f, 3.5f}) {
        world.run(seconds);
        EXPECT_EQ(world.countTexts("ACHIEVEMENT UNLOCKED"), 1);
    }
    world.run(4);
    EXPECT_FALSE(world.shows("ACHIEVEMENT UNLOCKED"));
}

// The game selection is created a second time when the player waits there for a tournament.
TEST(GameSelection, RebuildingCreatesNoDuplicateButtonsOrListeners) {
    // Without robots the search cannot turn into a game before the player goes back.
    LobbyWorld world(LobbyWorld::withoutRobots());
    world.goToMatchMaking();
    world.tap(kBackButton);
    // Lets the animations of the return end, so that the counts before and after are taken in the
    // same state of rest.
    world.run(5);
    const on_screen::ObjectCounts before = world.countObjects();

    // Moving to another menu and back builds the selection again without a new scene, so anything
    // the first build left behind would remain and be counted twice.
    world.lobby().scrollToMenu(MenuType::Bidding);
    world.lobby().scrollToMenu(MenuType::GameSelection);
    world.run(5);
    // A listener that was not removed would react a second time to each event without being
    // visible on the screen, so the number itself is compared.
    EXPECT_EQ(world.countObjects().listeners, before.listeners);
    EXPECT_EQ(world.countPictures(kPlayButton), 1);
    EXPECT_EQ(world.countPictures("yq_mainscreen_trophy.png"), 1);
    EXPECT_FALSE(world.shows(kBackButton));
}

}  // namespace
