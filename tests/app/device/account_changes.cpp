#include "app/device/account_changes.h"

#include <algorithm>
#include <atomic>
#include <memory>

#include "app/trial.h"
#include "controller/base/own_player.h"
#include "controller/flow/sign_in.h"
#include "java/plugin_manager.h"
#include "platform/deployment.h"
#include "platform/text/md5.h"
#include "practice/server.h"
#include "session/main_app.h"

using practice::Surprise;

namespace {

constexpr char kGoogle[] = "GooglePlayGameLoginManager";
constexpr char kStore[] = "engine.plugin.IAPGooglePlay";
constexpr char kSignedIn[] = "0";
constexpr char kNoResultYet[] = "3";

std::string accountOf(const char* kind, const std::string& player) {
    return quobi::md5(player) + "@" + quobi::deployment().text("domains", kind);
}

std::string button(const std::string& caption, const std::string& link) {
    return "<button2><buttontext>" + caption + "</buttontext><actionlink>" + link + "</actionlink></button2>";
}

}  // namespace

bool AccountChanges::isAtGoogle() const { return world_.game().me().isLoggedInViaGoogle(); }

void AccountChanges::wait(float seconds) {
    for (float waited = 0; waited < seconds && referee_.isContent(); waited += Visitor::kGlance) {
        phone_.waitUntilIdle();
        visitor_.play();
        referee_.watch();
    }
}

// Waits while the player reads the question. Sometimes the player also opens the inbox before the answer.
void AccountChanges::hesitate() {
    wait(dice_.oneOf<float>({0, 1, 3, 6}));
    if (dice_.happens(0.5)) return;
    wait(4);
    if (!visitor_.isHome()) return;
    phone_.fire("Helper.deepIntegratedMessageRecieved", {"?open_window=alert"});
    wait(5);
    world_.pressBack();
}

void AccountChanges::becomeGuest() {
    referee_.playerLeaves();
    referee_.playerChoosesAccount(accountOf("guest", g_mainApp->GetDeviceId()));
}

// --- Items that belong to one account

void AccountChanges::leaveSomethingOpen() {
    const std::string player = world_.house().person().id;
    const auto choice = dice_.between(0, 8);
    trial::note("leave open " + std::to_string(choice));
    switch (choice) {
        case 0:
            referee_.playerAsksForDeletion();
            world_.house().send(Surprise::AccountDeletion);
            break;
        case 1:
            world_.house().push("rbz:iq:accountdeletion",
                                "<message>Shall we delete this account for good?</message><time>600</time>" +
                                    button("Delete", "quobiyarvel://play?delete_account_request=1") +
                                    button("Keep", "quobiyarvel://play?delete_account_request_cancel=1"));
            break;
        case 2:
            referee_.playerLeaves();
            visitor_.isAtGameSelection() ? visitor_.tap("loginbtn.png") : world_.pressBack();
            break;
        case 3:
            tell("internalweb", "<url>" + world_.house().address("/tournaments?who=" + player) + "</url>");
            break;
        case 4:
            tell("buy_chips", "<message>Coins for " + player + "?</message>");
            break;
        case 5:
            tell("alert", "<alert><alertid>1</alertid><category>TEXT_ALERT</category><head>For you</head><message>" +
                              player + "</message></alert>");
            break;
        default:
            return;
    }
    wait(dice_.oneOf<float>({0.5, 2}));
}

void AccountChanges::tell(const std::string& type, const std::string& fields) {
    world_.house().push("quobi:game:adminmessage", "<type>" + type + "</type>" + fields);
}

// --- Changes

void AccountChanges::loseAccount() {
    if (!isAtGoogle() && dice_.happens(0.6)) playAtGoogle();
    leaveSomethingOpen();
    becomeGuest();
    takeAccount();
    hesitate();
}

// Waits until the server has read all messages of the game. Otherwise the operating system would discard the server's
// last message when the server closes the connection.
void AccountChanges::takeAccount() {
    world_.settle();
    world_.house().send(Surprise::AccountTaken);
}

void AccountChanges::beRefused() {
    if (!isAtGoogle() && dice_.happens(0.6)) playAtGoogle();
    leaveSomethingOpen();
    const std::string player = world_.house().person().id;
    const auto refusals = std::make_shared<std::atomic<int>>(isAtGoogle() && dice_.happens(0.5) ? 1000 : 1);
    trial::note("so often: " + std::to_string(*refusals));
    world_.server().onLogin([player, refusals](practice::Player& line) {
        const bool isPlayer = player.starts_with(line.login().user + "@");
        isPlayer && (*refusals)-- > 0 ? line.refuseLogin() : line.acceptLogin();
    });
    becomeGuest();
    world_.house().cutLine();
    hesitate();
}

void AccountChanges::leaveGoogle() {
    if (!isAtGoogle()) playAtGoogle();
    leaveSomethingOpen();
    becomeGuest();
    world_.game().signIn().logoutFromGoogle();
    if (dice_.happens(0.3)) endProgram();
    hesitate();
}

void AccountChanges::endProgram() {
    trial::note("the program ends");
    world_.restart();
    referee_.phoneIsAway();
    world_.step();
}

void AccountChanges::chooseGoogle() {
    const bool wasAnn = world_.house().person().id == accountOf("google", "ann");
    leaveSomethingOpen();
    if (isAtGoogle()) {
        becomeGuest();
        dice_.happens(0.5) ? takeAccount() : world_.game().signIn().logoutFromGoogle();
        wait(dice_.oneOf<float>({0.5, 5}));
    }
    signIn(wasAnn ? "ben" : "ann", dice_.happens(0.5));
    if (dice_.happens(0.3)) world_.house().cutLine();
    hesitate();
}

// Signs in with a Google account, so that the next change leads to another account. A guest would log in as the same
// guest again.
void AccountChanges::playAtGoogle() {
    signIn("ann", false);
    if (!referee_.isContent() || !visitor_.goHome()) return;
    referee_.playerAsksForSeat();
    (void)visitor_.sitDown(dice_.happens(0.5) ? Visitor::Mode::Public : Visitor::Mode::Party);
    wait(static_cast<float>(dice_.between(0, 40)));
}

// Signs in with a Google account. A slow sign-in takes some seconds, in which the phone may change its network.
void AccountChanges::signIn(const std::string& player, bool isSlow) {
    trial::note("sign in as " + player + (isSlow ? ", slowly" : ""));
    world_.server().onLogin([](practice::Player& line) { line.acceptLogin(); });
    phone_.setAnswer(std::string(kGoogle) + ".getUserId", player);
    phone_.setAnswer(std::string(kGoogle) + ".getOAuthId", "token of " + player);
    phone_.setAnswer(std::string(kGoogle) + ".login", isSlow ? kNoResultYet : kSignedIn);
    referee_.playerLeaves();
    referee_.playerChoosesAccount(accountOf("google", player));
    world_.game().signIn().doGoogleLogin();
    if (isSlow) {
        wait(0.5);
        if (dice_.happens(0.4)) world_.setNetwork(true);
        wait(dice_.oneOf<float>({0.5, 2, 3.5}));
        phone_.setAnswer(std::string(kGoogle) + ".login", kSignedIn);
        if (auto* google = engine::loadPlugin(kGoogle)) google->call("login");
    }
    wait(dice_.oneOf<float>({1, 3, 8}));
}

void AccountChanges::beOfferedWinnings() {
    if (isAtGoogle()) leaveGoogle();
    signIn("cleo", false);
    if (!referee_.isContent() || !visitor_.waitUntil([this] { return visitor_.isHome(); }, 10)) return;
    const auto trouble = dice_.between(0, 4);
    trial::note("be offered the guest's winnings, with trouble " + std::to_string(trouble));
    if (trouble == 1) world_.house().refuseOnce("migrate", "The server is busy. Please try again.");
    world_.house().send(Surprise::Inheritance);
    wait(0.5);
    if (trouble == 2) world_.house().cutLine();
    if (trouble == 3) tell("buy_chips", "<message>Fancy a few more coins?</message>");
    if (trouble == 4) loseAccount();
}

// Completes a purchase that the player has begun as a guest. The payment is confirmed only after the player has signed
// in with a Google account, and perhaps after they have accepted the transfer of the guest's winnings.
void AccountChanges::payAsGuest() {
    if (isAtGoogle()) leaveGoogle();
    const std::string guest = world_.house().person().id;
    signIn("cleo", false);
    if (!referee_.isContent() || !visitor_.waitUntil([this] { return visitor_.isHome(); }, 10)) return;

    const bool isPaidBefore = dice_.happens(0.5);
    const bool isServerBusy = dice_.happens(0.3);
    trial::note(std::string("paid ") + (isPaidBefore ? "before" : "after") + " the yes" +
                (isServerBusy ? ", for which the server is too busy" : ""));
    if (isServerBusy) world_.house().setMood({.rudeness = 1, .most = 1000, .kinds = {practice::Rudeness::JustRefuse}});
    if (isPaidBefore) bringPurchaseOf(guest);
    if (isPaidBefore && dice_.happens(0.3)) endProgram();
    world_.house().send(Surprise::Inheritance);
    if (!visitor_.waitUntil([this] { return world_.shows("as a guest"); }, 10)) return world_.house().setMood({});
    visitor_.tap("Yes");
    wait(dice_.oneOf<float>({0, 1, 3}));
    if (isServerBusy) leaveGoogle();
    world_.house().setMood({});
    if (!isPaidBefore) bringPurchaseOf(guest);
}

void AccountChanges::bringPurchaseOf(const std::string& buyer) {
    trial::note("the store has the money of " + buyer);
    referee_.playerPays(buyer);
    const std::string token = std::to_string(dice_.between(0, 1'000'000'000));
    phone_.fire("IAPWrapper.nativeOnPayResult", {kStore, "0", "",
                                                 R"({"productId":"com.quobi.chips.500","purchaseToken":")" + token +
                                                     R"(","developerPayload":")" + buyer + R"("})",
                                                 "desktop"});
}
