/*
 * Moves the simulated player between accounts by sign-in, logout, rejected login or loss to
 * another device, often while something of the previous account is still on the screen. A change
 * first tells the checker which account to expect, then acts on the server, the phone or the game,
 * and then lets time pass in wait(), which runs the checks. The login handler and the plug-in
 * answers of the phone stay in force after a method returns, so signIn() sets them anew.
 */
#include "app/device/account_changes.h"

#include <algorithm>
#include <atomic>
#include <memory>

#include "app/stress_run.h"
#include "controller/base/own_player.h"
#include "controller/flow/sign_in.h"
#include "java/plugin_manager.h"
#include "platform/deployment_config.h"
#include "platform/text/md5.h"
#include "practice/server.h"
#include "session/main_app.h"

using practice::ServerEvent;

namespace {

constexpr char kGoogle[] = "GooglePlayGameLoginManager";
constexpr char kStore[] = "engine.plugin.IAPGooglePlay";
constexpr char kSignedIn[] = "0";
constexpr char kNoResultYet[] = "3";

// Joins the MD5 hash of the name and the domain configured for this kind of account. For a guest,
// the device ID is the name, so the same phone leads to the same guest again.
std::string accountOf(const char* kind, const std::string& player) {
    return quobi::md5(player) + "@" + quobi::deploymentConfig().text("domains", kind);
}

std::string button(const std::string& caption, const std::string& link) {
    return "<button2><buttontext>" + caption + "</buttontext><actionlink>" + link + "</actionlink></button2>";
}

}  // namespace

bool AccountChanges::isGooglePlayer() const { return world_.game().me().isLoggedInViaGoogle(); }

void AccountChanges::wait(float seconds) {
    // Time is counted in whole looks, so a wait is rounded up to the next multiple of
    // kLookInterval, and a wait of 0 does nothing. While the checker holds an error, the loop does
    // not run.
    for (float waited = 0; waited < seconds && checker_.hasNoError(); waited += SimulatedPlayer::kLookInterval) {
        phone_.waitUntilIdle();
        player_.playOneStep();
        checker_.runChecks();
    }
}

// Waits while the player reads the question. Sometimes the player also opens the inbox before the answer.
void AccountChanges::delayAnswer() {
    wait(random_.pickOne<float>({0, 1, 3, 6}));
    if (random_.trueWithProbability(0.5)) return;
    wait(4);
    // The player has gone on playing during the wait and may have left the lobby. The back key
    // below is meant for the inbox, not for a table.
    if (!player_.isIdleInLobby()) return;
    phone_.callNative("Helper.deepIntegratedMessageRecieved", {"?open_window=alert"});
    wait(5);
    world_.pressBack();
}

void AccountChanges::expectGuestAccount() {
    checker_.allowLeave();
    checker_.expectAccount(accountOf("guest", g_mainApp->GetDeviceId()));
}

// --- Items that belong to one account

void AccountChanges::openAccountRelatedItem() {
    const std::string player = world_.gameServer().playerInfo().id;
    // Choices 6 to 8 open nothing, so some changes happen without such an item.
    const auto choice = random_.between(0, 8);
    stress_run::logAction("open account item " + std::to_string(choice));
    switch (choice) {
        case 0:
            checker_.allowAccountDeletion();
            world_.gameServer().triggerEvent(ServerEvent::AccountDeletion);
            break;
        case 1:
            world_.gameServer().push("rbz:iq:accountdeletion",
                                     "<message>Shall we delete this account for good?</message><time>600</time>" +
                                         button("Delete", "quobiyarvel://play?delete_account_request=1") +
                                         button("Keep", "quobiyarvel://play?delete_account_request_cancel=1"));
            break;
        case 2:
            checker_.allowLeave();
            player_.isAtGameSelection() ? player_.tap("loginbtn.png") : world_.pressBack();
            break;
        case 3:
            pushAdminMessage("internalweb", "<url>" + world_.gameServer().url("/tournaments?who=" + player) + "</url>");
            break;
        case 4:
            pushAdminMessage("buy_chips", "<message>Coins for " + player + "?</message>");
            break;
        case 5:
            pushAdminMessage("alert",
                             "<alert><alertid>1</alertid><category>TEXT_ALERT</category><head>For you</head><message>" +
                                 player + "</message></alert>");
            break;
        default:
            return;
    }
    wait(random_.pickOne<float>({0.5, 2}));
}

void AccountChanges::pushAdminMessage(const std::string& type, const std::string& fields) {
    world_.gameServer().push("quobi:game:adminmessage", "<type>" + type + "</type>" + fields);
}

// --- Changes

void AccountChanges::loseAccountToOtherDevice() {
    if (!isGooglePlayer() && random_.trueWithProbability(0.6)) playWithGoogleAccount();
    openAccountRelatedItem();
    // Opening the item already runs checks, so the guest is expected only afterwards. Set earlier,
    // the expectation would clash with the account that is still logged in.
    expectGuestAccount();
    endLoginByOtherDevice();
    delayAnswer();
}

// Waits until the server has read all messages of the game. Otherwise the operating system would discard the server's
// last message when the server closes the connection.
void AccountChanges::endLoginByOtherDevice() {
    world_.processUntilIdle();
    world_.gameServer().triggerEvent(ServerEvent::LoginElsewhere);
}

void AccountChanges::rejectLogin() {
    if (!isGooglePlayer() && random_.trueWithProbability(0.6)) playWithGoogleAccount();
    openAccountRelatedItem();
    const std::string player = world_.gameServer().playerInfo().id;
    // A count of 1 rejects one login, and 1000 rejects practically all further ones. A guest
    // always gets 1. The counter is shared because the handler stays installed after this function
    // returns.
    const auto refusals =
        std::make_shared<std::atomic<int>>(isGooglePlayer() && random_.trueWithProbability(0.5) ? 1000 : 1);
    stress_run::logAction("number of rejected logins: " + std::to_string(*refusals));
    // After a single rejection, a Google player keeps the account, because the game logs in with a new token.
    if (!isGooglePlayer() || *refusals > 1) expectGuestAccount();
    world_.xmppServer().setLoginHandler([this, player, refusals](practice::ClientConnection& line) {
        // Only the previous player uses up the counter. With 1, the first attempt finds 1 and is
        // refused, and the second finds 0 and is let in. The guest who replaces a Google player
        // has another ID, so they are let in even if 999 rejections are left.
        const bool isPlayer = player.starts_with(line.login().user + "@");
        isPlayer && (*refusals)-- > 0 ? line.refuseLogin() : world_.gameServer().handleLogin(line);
    });
    // The handler must be in place before the cut, because the game may log in again at once.
    world_.gameServer().disconnect();
    delayAnswer();
}

void AccountChanges::logOutFromGoogle() {
    if (!isGooglePlayer()) playWithGoogleAccount();
    openAccountRelatedItem();
    expectGuestAccount();
    world_.game().signIn().logoutFromGoogle();
    if (random_.trueWithProbability(0.3)) restartProgram();
    delayAnswer();
}

void AccountChanges::restartProgram() {
    stress_run::logAction("restart the program");
    world_.restart();
    checker_.onPhoneInterrupted();
    world_.step();
}

void AccountChanges::switchToGoogleAccount() {
    // Read before the changes below alter the server's record. Ann is followed by ben, and
    // everyone else by ann, so the sign-in leads to a different account.
    const bool wasAnn = world_.gameServer().playerInfo().id == accountOf("google", "ann");
    openAccountRelatedItem();
    if (isGooglePlayer()) {
        expectGuestAccount();
        random_.trueWithProbability(0.5) ? endLoginByOtherDevice() : world_.game().signIn().logoutFromGoogle();
        // After 0.5 seconds, the sign-in can overlap with the loss of the old account. After 5
        // seconds, the game has had more time to become the guest.
        wait(random_.pickOne<float>({0.5, 5}));
    }
    signIn(wasAnn ? "ben" : "ann", random_.trueWithProbability(0.5));
    if (random_.trueWithProbability(0.3)) world_.gameServer().disconnect();
    delayAnswer();
}

// Signs in with a Google account, so that the next change leads to another account. A guest would log in as the same
// guest again.
void AccountChanges::playWithGoogleAccount() {
    signIn("ann", false);
    if (!checker_.hasNoError() || !player_.returnToLobby()) return;
    // Seat requests are checked at once, so the permission comes before the attempt. The attempt
    // may fail, as the callers only need the account.
    checker_.allowSeatRequest();
    (void)player_.joinTable(random_.trueWithProbability(0.5) ? SimulatedPlayer::Mode::Public
                                                             : SimulatedPlayer::Mode::Party);
    wait(static_cast<float>(random_.between(0, 40)));
}

// Signs in with a Google account. A slow sign-in takes some seconds, in which the phone may change its network.
void AccountChanges::signIn(const std::string& player, bool isSlow) {
    stress_run::logAction("sign in as " + player + (isSlow ? ", slowly" : ""));
    // Replaces a handler that rejectLogin() may have left behind. With most of its 1000 rejections
    // unused, it would still refuse the same player here.
    world_.xmppServer().setLoginHandler(
        [this](practice::ClientConnection& line) { world_.gameServer().handleLogin(line); });
    phone_.setAnswer(std::string(kGoogle) + ".getUserId", player);
    phone_.setAnswer(std::string(kGoogle) + ".login", isSlow ? kNoResultYet : kSignedIn);
    checker_.allowLeave();
    checker_.expectAccount(accountOf("google", player));
    world_.game().signIn().doGoogleLogin();
    // The first login call finds no result. After 1 to 4 seconds in total, the answer is
    // exchanged, and a second call goes straight to the plug-in. The expected account stays the
    // same if the network changes in between.
    if (isSlow) {
        wait(0.5);
        if (random_.trueWithProbability(0.4)) world_.setNetwork(true);
        wait(random_.pickOne<float>({0.5, 2, 3.5}));
        phone_.setAnswer(std::string(kGoogle) + ".login", kSignedIn);
        if (auto* google = engine::loadPlugin(kGoogle)) google->call("login");
    }
    wait(random_.pickOne<float>({1, 3, 8}));
}

void AccountChanges::offerMigration() {
    if (isGooglePlayer()) logOutFromGoogle();
    signIn("cleo", false);
    if (!checker_.hasNoError() || !player_.waitUntil([this] { return player_.isIdleInLobby(); }, 10)) return;
    // With 0, nothing disturbs the offer. The refusal for 1 is set before the offer, so that it is
    // ready for the game's request. The other incidents follow half a second after the offer, when
    // its question may already be open.
    const auto trouble = random_.between(0, 4);
    stress_run::logAction("offer the guest's winnings, with incident " + std::to_string(trouble));
    if (trouble == 1) world_.gameServer().refuseOnce("migrate", "The server is busy. Please try again.");
    world_.gameServer().triggerEvent(ServerEvent::GuestMigrationOffer);
    wait(0.5);
    if (trouble == 2) world_.gameServer().disconnect();
    if (trouble == 3) pushAdminMessage("buy_chips", "<message>Fancy a few more coins?</message>");
    if (trouble == 4) loseAccountToOtherDevice();
}

// Completes a purchase that the player has begun as a guest. The payment is confirmed only after the player has signed
// in with a Google account, and perhaps after they have accepted the transfer of the guest's winnings.
void AccountChanges::completeGuestPurchase() {
    if (isGooglePlayer()) logOutFromGoogle();
    // Remembered now, because the server reports cleo after the sign-in, while the purchase still
    // belongs to the guest.
    const std::string guest = world_.gameServer().playerInfo().id;
    signIn("cleo", false);
    if (!checker_.hasNoError() || !player_.waitUntil([this] { return player_.isIdleInLobby(); }, 10)) return;

    const bool isPaidBefore = random_.trueWithProbability(0.5);
    const bool isServerBusy = random_.trueWithProbability(0.3);
    stress_run::logAction(std::string("the purchase is paid ") + (isPaidBefore ? "before" : "after") +
                          " the account accepts the guest's winnings" +
                          (isServerBusy ? ", and the server rejects all requests" : ""));
    // The rejections last until the fault mode is reset, so each way out of this function below
    // has to do that.
    if (isServerBusy)
        world_.gameServer().setFaultMode(
            {.probability = 1, .max_count = 1000, .faults = {practice::Fault::RefuseWithoutEffect}});
    if (isPaidBefore) completePurchaseOf(guest);
    if (isPaidBefore && random_.trueWithProbability(0.3)) restartProgram();
    world_.gameServer().triggerEvent(ServerEvent::GuestMigrationOffer);
    if (!player_.waitUntil([this] { return world_.shows("as a guest"); }, 10))
        return world_.gameServer().setFaultMode({});
    player_.tap("Yes");
    wait(random_.pickOne<float>({0, 1, 3}));
    // The player leaves the Google account while requests are still rejected, so the transfer they
    // have just accepted may be unfinished.
    if (isServerBusy) logOutFromGoogle();
    world_.gameServer().setFaultMode({});
    if (!isPaidBefore) completePurchaseOf(guest);
}

void AccountChanges::completePurchaseOf(const std::string& buyer) {
    stress_run::logAction("the store confirms the payment of " + buyer);
    checker_.expectPurchaseCredit(buyer);
    // The product is the same each time, so the random token tells two purchases apart. The
    // payload names the buyer, because another account may be logged in by now.
    const std::string token = std::to_string(random_.between(0, 1'000'000'000));
    phone_.callNative("IAPWrapper.nativeOnPayResult", {kStore, "0", "",
                                                       R"({"productId":"com.quobi.chips.500","purchaseToken":")" +
                                                           token + R"(","developerPayload":")" + buyer + R"("})",
                                                       "desktop"});
}
