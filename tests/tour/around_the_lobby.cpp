/*
 * Tours the screens outside a game: first launch, settings, login, stores, lists, notices and
 * friends. Apart from the first launch, the tests begin with an arrive call and then alternate
 * taps on a label or image name with calls to see, which name a picture and the content expected
 * in it. Messages from the server are triggered through house().send. Each step starts from the
 * screen that the one before it left, so the order of steps matters and a dialog has to be closed
 * before something behind it is tapped.
 */
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/social/leaderboards.h"
#include "practice/server.h"
#include "session/jabber.h"
#include "session/session_pushes.h"
#include "tour/tour.h"

using practice::Surprise;

TEST_F(Tour, FirstLaunch) {
    install();
    // These pictures name no content to wait for. They are due 1.2 and 3.4 seconds after the
    // installation, so a change to the timing of the launch moves what they show.
    world->run(1.2f);
    takePicture("start-maker");
    world->run(2.2f);
    takePicture("start-title");
    see("start-guest-name", "ENTER NEW NAME", 1.5f);
    // The first tap comes without a name and must lead to the message. The same button opens the
    // lobby once Robin is typed.
    tap("LET'S PLAY");
    see("start-name-missing", "Enter a valid user name");
    world->run(2);
    tap("ENTER NEW NAME");
    world->type("Robin");
    tap("LET'S PLAY");
    see("lobby", kPlayButton, 5);
    world->pressBack();
    see("lobby-exit", "Press Back Button again to Exit", 0.4f);
}

TEST_F(Tour, Settings) {
    arriveAsGuest();
    tap("setting.png");
    see("settings", "SOUND SETTINGS");
    tap("SOUND SETTINGS");
    tap("MUSIC");
    // The image of the switched-off state shows that the tap on MUSIC had an effect.
    see("settings-sound", "offeye_btn.png");
    tap("SOUND SETTINGS");
    tap("HOW TO PLAY");
    seePage("page-help", "/help");
    goBack();
    tap("TERMS & CONDITIONS");
    seePage("page-terms", "/terms");
    goBack();
    tap("HELP & SUPPORT");
    seePage("page-support", "/support");
    goBack();
    tap("RATE US");
    see("settings-rating", "Rate Later");
}

TEST_F(Tour, GoogleLogin) {
    arriveAsGuest();
    // No button opens this dialog for a guest.
    game().dialogs().showloginDialog(true, "Login To Challenge Your Friends");
    see("login-needed", "LOGIN");
    tap("cross_btn.png");
    tap("loginbtn.png");
    see("login", "Login With Google");
    tap("Login With Google");
    // A guest counts as logged in too, so isLoggedIn alone would be true before the account has
    // taken over.
    ASSERT_TRUE(world->runUntil([this] { return game().me().isLoggedIn() && !game().me().isLoggedInViaGuest(); }));
    house().send(Surprise::Inheritance);
    see("login-inheritance", "Bring along the coins");
    tap("Yes");
    reach("ROBIN");  // The name of the guest was transferred to the account.
    see("login-done", "10/30", 4);
    tap("setting.png");
    world->run(0.6f);
    see("login-settings", "LOGOUT");
    tap("LOGOUT");
    // Logging out does not leave the player without a login: the game has to return to a guest,
    // who still has the name.
    ASSERT_TRUE(world->runUntil([this] { return game().me().isLoggedIn() && game().me().isLoggedInViaGuest(); }));
    reach("ROBIN");
}

TEST_F(Tour, Stores) {
    // Energy 4 produces the label 4/10, which is tapped further down to open the energy store.
    arriveAsGuest({.energy = 4});
    tap("yq_ui_main_coin.png");
    see("store-coins", "GET SOME COINS");
    phone.setAnswer("IAPGooglePlay.payForProduct", "");  // The device's store does not reply yet.
    tap("$0.49");
    see("store-buying", "Processing Your Request", 0.2f);
    world->run(4);
    goBack();
    tap("4/10");
    see("store-energy", "Full Tank");
    goBack();
    tap("POWER UPS");
    see("store-power-ups", "Mega Pack");
    goBack();
    house().send(Surprise::Offer);
    see("store-offer", "Giant Pack");
    goBack();
    house().send(Surprise::DailyBonus);
    see("store-daily-bonus", "db_title.png", 1.5f);
}

TEST_F(Tour, OffersAndSharing) {
    arriveAsGuest({.coins = 25'000});
    tap("share.png");
    see("lobby-shared", "Copied!");
    world->run(5);
    tap("yq_ui_main_coin.png");
    reach("GET SOME COINS");
    tap("shop_t_btn.png");
    see("store-free-coins", "100 free coins");
    goBack();
    // The 25,000 coins from the start plus the 100 free ones.
    see("lobby-many-coins", "25,100", 5);
    tap("10/10");
    reach("Full Tank");
    tap("shop_t_btn.png");
    see("store-free-energy", "1 free energy");
    goBack();
    // A free energy is added even to a full tank, so 10/10 becomes 11/10.
    reach("11/10");
    world->run(5);
    house().send(Surprise::DailyBonus);
    tap("Get Free Coins!!");
    see("store-daily-bonus-free", "100 free coins");
}

TEST_F(Tour, ProfileAndLists) {
    arriveAsGuest();
    house().send(Surprise::Achievement);
    see("lobby-achievement", "ACHIEVEMENT UNLOCKED");
    world->run(3);
    tap("player_gl.png");
    see("profile", "YOUR SCORE");
    goBack();
    tap("achievement.png");
    see("achievements", "ACHIEVEMENTS");
    goBack();
    tap("alert.png");
    // An empty list offers no text to wait for, so the picture is taken after a fixed time.
    world->run(0.8f);
    takePicture("alerts-empty");
    goBack();
    house().send(Surprise::Alerts);
    tap("alert.png");
    see("alerts", "A gift!");
    see("alerts-further", "A heap of coins.");
}

TEST_F(Tour, WhatTheServerSends) {
    arriveAsGuest();
    house().send(Surprise::Invitation);
    see("notice-invitation", "acceptbtn.png");
    tap("declinebtn.png");
    house().send(Surprise::Banner);
    see("notice-banner", "Fresh questions have arrived!");
    // Nothing is tapped to close the banner. It gets six seconds to pass, as the tournament notice
    // below gets eleven and the message five, before the next surprise is sent.
    world->run(6);
    house().send(Surprise::TournamentInvitation);
    see("notice-tournament", "is about to begin!");
    world->run(11);
    house().send(Surprise::Popup);
    see("notice-message", "The owl says hello.");
    world->run(5);
    house().send(Surprise::BuyCoins);
    see("notice-buy-coins", "Fancy a few more coins?");
    tap("Buy Later");
    house().send(Surprise::AccountDeletion);
    see("notice-deletion", "Your account will be deleted");
    // Declining the deletion brings up a second dialog, which needs its own OK.
    tap("Keep it");
    see("notice-account-stays", "Your account stays");
    tap("OK");
    // The button that opens this dialog is currently not available.
    game().dialogs().showPromotionDialog(house().address("/art/promotion.png"), "");
    world->run(0.8f);
    takePicture("notice-promotion");
}

TEST_F(Tour, WithoutALine) {
    arriveAsGuest();
    world->server().closeDoor();
    // The line is cut at the server and on the device before the message is expected.
    world->setNetwork(false);
    see("lobby-offline", "Check your internet connection");
}

TEST_F(Tour, Friends) {
    arriveWithFriends();
    see("friends-lobby", "headtoheadbtn.png");
    tap("headtoheadbtn.png");
    see("friends-head-to-head", "Pixel");
    goBack();
    // The button of the leaderboard is currently not available, but a link can open it.
    game().leaderboards().getLeaderBoard(true);
    see("friends-leaderboard", "GLOBAL");
    tap("GLOBAL");
    see("friends-leaderboard-global", "GLOBAL");
    goBack();
    // Emits the signal of the session directly, so the game receives two friends without a message
    // from the server.
    world->session().SignalFriendsList({{.name = "Ada", .fb_id = "1"}, {.name = "Bartholomew", .fb_id = "2"}}, true);
    // Gives just the start of the label, so the tap does not depend on the size of the tank, which
    // is 10 in one tour and 30 in another.
    tap("10/");
    reach("Full Tank");
    goBack();
    // Leaving the energy store is what brings up this question.
    see("friends-ask-for-energy", "Ask Friends");
    goBack();
    game().panels().showInviteLayer();  // No available button opens this panel.
    see("friends-invite", "PIXEL");
}
