/*
 * Steers the running game through the lobby, its dialogs, stores and panels as a player would, and
 * takes a picture at each stop. A test first builds the world, mostly through startAsGuest() or
 * startWithFriends(), then mixes taps and back presses with events that the practice server sends
 * on demand. A stop is found by a text or the name of a picture file, and a target that never
 * appears ends the test. An overlay opened in one step has to be closed before the next step needs
 * the lobby. Each picture also counts towards the coverage of panels and dialogs checked after the
 * suite.
 */
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/social/leaderboards.h"
#include "practice/server.h"
#include "session/jabber.h"
#include "session/session_pushes.h"
#include "tour/tour.h"

using practice::ServerEvent;

TEST_F(Tour, FirstLaunchAsksForANameAndOpensTheLobby) {
    // Does not call startAsGuest(), which would run past the opening screens. Only time passes
    // here: 1.2 seconds to the first picture and another 2.2 to the second.
    createWorld();
    world->run(1.2f);
    takePicture("start-maker");
    world->run(2.2f);
    takePicture("start-title");
    waitAndCapture("start-guest-name", "ENTER NEW NAME", 1.5f);
    // No name has been typed yet, so this tap must lead to the error message. The same button
    // works further down, once "Robin" is entered.
    tap("LET'S PLAY");
    waitAndCapture("start-name-missing", "Enter a valid user name");
    world->run(2);
    tap("ENTER NEW NAME");
    world->type("Robin");
    tap("LET'S PLAY");
    waitAndCapture("lobby", kPlayButton, 5);
    world->pressBack();
    // The delay is shorter than the usual 0.8 seconds because waitAndCapture() checks the target
    // again after it, and this hint must still be on the screen then.
    waitAndCapture("lobby-exit", "Press Back Button again to Exit", 0.4f);
}

TEST_F(Tour, HelpPagesAndTheRatingDialogOpenFromTheSettings) {
    startAsGuest();
    tap("setting.png");
    waitAndCapture("settings", "SOUND SETTINGS");
    tap("SOUND SETTINGS");
    tap("MUSIC");
    waitAndCapture("settings-sound", "offeye_btn.png");
    tap("SOUND SETTINGS");
    tap("HOW TO PLAY");
    waitAndCapturePage("page-help", "/help");
    goBack();
    tap("TERMS & CONDITIONS");
    waitAndCapturePage("page-terms", "/terms");
    goBack();
    tap("HELP & SUPPORT");
    waitAndCapturePage("page-support", "/support");
    goBack();
    tap("RATE US");
    waitAndCapture("settings-rating", "Rate Later");
}

TEST_F(Tour, GoogleLoginKeepsTheNameOfTheGuest) {
    startAsGuest();
    // No button opens this dialog for a guest.
    game().dialogs().showloginDialog(true, "Login To Challenge Your Friends");
    waitAndCapture("login-needed", "LOGIN");
    tap("cross_btn.png");
    tap("loginbtn.png");
    waitAndCapture("login", "Login With Google");
    tap("Login With Google");
    // A guest also counts as logged in, so isLoggedIn() alone could be true before the account has
    // replaced the guest. The second condition waits for the actual change.
    ASSERT_TRUE(world->runUntil([this] { return game().me().isLoggedIn() && !game().me().isLoggedInViaGuest(); }));
    gameServer().triggerEvent(ServerEvent::GuestMigrationOffer);
    waitAndCapture("login-inheritance", "Bring along the coins");
    tap("Yes");
    waitFor("ROBIN");  // The name of the guest was transferred to the account.
    waitAndCapture("login-done", "30/30", 4);
    tap("setting.png");
    world->run(0.6f);
    waitAndCapture("login-settings", "LOGOUT");
    tap("LOGOUT");
    // Logging out leads back to a guest login, not to a state without a player, and the name typed
    // at the start must show up again.
    ASSERT_TRUE(world->runUntil([this] { return game().me().isLoggedIn() && game().me().isLoggedInViaGuest(); }));
    waitFor("ROBIN");
}

TEST_F(Tour, StoresAndOffersOpenFromTheLobby) {
    // The initial energy determines the text of the energy display: 4 of 10 gives "4/10", which is
    // tapped below to open the energy store.
    startAsGuest({.initial_energy = 4});
    tap("yq_ui_main_coin.png");
    waitAndCapture("store-coins", "GET SOME COINS");
    phone.setAnswer("IAPGooglePlay.payForProduct", "");  // The device's store does not reply yet.
    tap("$0.49");
    waitAndCapture("store-buying", "Processing Your Request", 0.2f);
    world->run(4);
    goBack();
    tap("4/10");
    waitAndCapture("store-energy", "Full Tank");
    goBack();
    tap("POWER UPS");
    waitAndCapture("store-power-ups", "Mega Pack");
    goBack();
    gameServer().triggerEvent(ServerEvent::SpecialOffer);
    waitAndCapture("store-offer", "Giant Pack");
    goBack();
    gameServer().triggerEvent(ServerEvent::DailyBonus);
    waitAndCapture("store-daily-bonus", "db_title.png", 1.5f);
}

TEST_F(Tour, PlayerReceivesFreeCoinsAndEnergyFromOfferWalls) {
    // The start value makes the reward visible in the lobby: 25,000 coins plus 100 free ones must
    // read "25,100".
    startAsGuest({.initial_coins = 25'000});
    tap("share.png");
    waitAndCapture("lobby-shared", "Copied!");
    world->run(5);
    tap("yq_ui_main_coin.png");
    waitFor("GET SOME COINS");
    tap("shop_t_btn.png");
    waitAndCapture("store-free-coins", "100 free coins");
    goBack();
    waitAndCapture("lobby-many-coins", "25,100", 5);
    tap("10/10");
    waitFor("Full Tank");
    tap("shop_t_btn.png");
    waitAndCapture("store-free-energy", "1 free energy");
    goBack();
    // Free energy may exceed the capacity: a full 10 plus 1 is shown as "11/10", not cut to
    // "10/10".
    waitFor("11/10");
    world->run(5);
    gameServer().triggerEvent(ServerEvent::DailyBonus);
    tap("Get Free Coins!!");
    waitAndCapture("store-daily-bonus-free", "100 free coins");
}

TEST_F(Tour, ProfileAchievementsAndAlertsOpenFromTheLobby) {
    startAsGuest();
    gameServer().triggerEvent(ServerEvent::Achievement);
    waitAndCapture("lobby-achievement", "ACHIEVEMENT UNLOCKED");
    world->run(3);
    tap("player_gl.png");
    waitAndCapture("profile", "YOUR SCORE");
    goBack();
    tap("achievement.png");
    waitAndCapture("achievements", "ACHIEVEMENTS");
    goBack();
    tap("alert.png");
    // An empty list offers no text to wait for, so a fixed time replaces waitAndCapture().
    world->run(0.8f);
    takePicture("alerts-empty");
    goBack();
    gameServer().triggerEvent(ServerEvent::Alerts);
    tap("alert.png");
    waitAndCapture("alerts", "A gift!");
    // waitFor() tries to scroll to its target, so an entry further down the list needs no swipe
    // here.
    waitAndCapture("alerts-further", "A heap of coins.");
}

TEST_F(Tour, InvitationsBannersAndMessagesOfTheServerAppearInTheLobby) {
    startAsGuest();
    gameServer().triggerEvent(ServerEvent::Invitation);
    waitAndCapture("notice-invitation", "acceptbtn.png");
    tap("declinebtn.png");
    gameServer().triggerEvent(ServerEvent::Banner);
    waitAndCapture("notice-banner", "Fresh questions have arrived!");
    // Nothing is tapped to dismiss the banner, the tournament notice or the message. The pauses of
    // 6, 11 and 5 seconds separate each from the next event.
    world->run(6);
    gameServer().triggerEvent(ServerEvent::TournamentInvitation);
    waitAndCapture("notice-tournament", "is about to begin!");
    world->run(11);
    gameServer().triggerEvent(ServerEvent::Popup);
    waitAndCapture("notice-message", "The owl says hello.");
    world->run(5);
    gameServer().triggerEvent(ServerEvent::BuyCoins);
    waitAndCapture("notice-buy-coins", "Fancy a few more coins?");
    tap("Buy Later");
    gameServer().triggerEvent(ServerEvent::AccountDeletion);
    waitAndCapture("notice-deletion", "Your account will be deleted");
    tap("Keep it");
    waitAndCapture("notice-account-stays", "Your account stays");
    tap("OK");
    // The button that opens this dialog is currently not available.
    game().dialogs().showPromotionDialog(gameServer().url("/art/promotion.png"), "");
    // There is no text to wait for in this dialog. takePicture() waits for the downloads, so the
    // promotion picture has been fetched by then.
    world->run(0.8f);
    takePicture("notice-promotion");
}

TEST_F(Tour, LobbyShowsAMessageWhenTheNetworkIsLost) {
    startAsGuest();
    // Refusing connections before the network goes away keeps a reconnect from restoring the
    // session while the test waits for the message.
    world->xmppServer().refuseConnections();
    world->setNetwork(false);
    waitAndCapture("lobby-offline", "Check your internet connection");
}

TEST_F(Tour, FacebookPlayerCanOpenAllPanelsAboutFriends) {
    startWithFriends();
    waitAndCapture("friends-lobby", "headtoheadbtn.png");
    tap("headtoheadbtn.png");
    waitAndCapture("friends-head-to-head", "Pixel");
    goBack();
    // The button of the leaderboard is currently not available, but a link can open it.
    game().leaderboards().getLeaderBoard(true);
    waitAndCapture("friends-leaderboard", "GLOBAL");
    tap("GLOBAL");
    waitAndCapture("friends-leaderboard-global", "GLOBAL");
    goBack();
    // Feeds two friends straight into the session's signal, so the panels below have friends to
    // list without a reply of the server.
    world->session().SignalFriendsList({{.name = "Ada", .fb_id = "1"}, {.name = "Bartholomew", .fb_id = "2"}}, true);
    // Only the start of the energy display is given, so this step does not depend on the capacity.
    tap("10/");
    waitFor("Full Tank");
    // Leaving the energy store brings up the dialog that asks friends for energy. No tap opens it,
    // so this step must follow a visit to the store, and a second goBack() closes the dialog.
    goBack();
    waitAndCapture("friends-ask-for-energy", "Ask Friends");
    goBack();
    game().panels().showInviteLayer();  // No available button opens this panel.
    waitAndCapture("friends-invite", "PIXEL");
}
