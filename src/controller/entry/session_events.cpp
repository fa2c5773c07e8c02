#include "controller/entry/session_events.h"

#include <cstdio>

#include "controller/economy/achievements.h"
#include "controller/economy/inventory.h"
#include "controller/entry/config_loader.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/play/invitations.h"
#include "controller/play/seat_manager.h"
#include "controller/role_includes.h"
#include "controller/social/leaderboards.h"
#include "engine/scene/director.h"
#include "platform/device/push_notification_helper.h"
#include "platform/text/md5.h"
#include "protocol/account/account_requests.h"
#include "sdk/tapjoy_handler.h"
#include "session/logout_reason.h"
#include "session/main_app.h"

using buzz::XmppEngine;
using engine::settings;

namespace roles {
namespace {

std::string toHexadecimal(int number) {
    char digits[9];
    std::snprintf(digits, sizeof digits, "%x", static_cast<unsigned>(number));
    return digits;
}

// Returns the message for the player, or "" for errors without a message of their own.
std::string logoutMessage(int error, int subcode) {
    switch (error) {
        case XmppEngine::ERROR_STREAM:
            return subcode == 0 ? "This user has signed in from some other location." : "";
        case XmppEngine::ERROR_VERSION:
            return "This version of Jabber running on the remote server is not supported.";
        case XmppEngine::ERROR_NOT_AUTHORIZED:
            return "User is not authorised (Check your user name and password)";
        case XmppEngine::ERROR_TLS_FAILED:
            return "TLS could not be negotiated. Error code (0x" + toHexadecimal(subcode) +
                   "). To continue select \"Ignore bad certificate\" in the advanced tab of the login settings dialog.";
        default:
            return "";
    }
}

// Returns whether the server has rejected the account, or the account has logged in elsewhere.
bool isAccountRejected(int error, int subcode) {
    return error == XmppEngine::ERROR_NOT_AUTHORIZED || error == XmppEngine::ERROR_MISSING_USERNAME ||
           (error == XmppEngine::ERROR_STREAM && subcode == 0);
}

// Returns whether the login has failed. A requested logout, a missing network, and a change between TLS and a plain
// connection do not count as failures.
bool hasLoginFailed(int error) {
    return !g_mainApp->GetJabber().IsLogoutRequested() && OwnPlayer::hasNetwork() && !MustChangeTlsMode(error);
}

}  // namespace

SessionEvents::SessionEvents(const CommonRoles& commonRoles, SignIn& signIn, Navigation& navigation,
                             ConfigLoader& configLoader, SeatManager& seatManager, Invitations& invitations,
                             Leaderboards& leaderboards, Inventory& inventory, Achievements& achievements)
    : Role(commonRoles),
      signIn_(signIn),
      navigation_(navigation),
      configLoader_(configLoader),
      seatManager_(seatManager),
      invitations_(invitations),
      leaderboards_(leaderboards),
      inventory_(inventory),
      achievements_(achievements) {
    // After a change of the account, the player starts at the game selection.
    me_.SignalAccountChanged.connect([this] {
        screen_.factory().closeWebView();
        if (auto* lobby = screen_.runningLobby()) lobby->showFBButton(me_.hasSocialLogin());
        screen_.refreshMineAvatar();
        navigation_.goBackToGameSelection();
    });
}

void SessionEvents::OnStateChange() {
    const auto state = g_mainApp->GetJabber().GetJabberState();
    if (state == XmppEngine::STATE_OPENING) showMessageDialog(POPUP_TYPE::Message, "Logging In");
    if (state == XmppEngine::STATE_OPEN) showMessageDialog(POPUP_TYPE::Message, "Logged In");
}

void SessionEvents::OnLoggingOut() {
    if (!engine::director().isPaused()) showMessageDialog(POPUP_TYPE::LoggedOut, "Logging Out");
}

void SessionEvents::OnCheckForMaintenance() {
    if (!me_.hasNetwork()) return;  // the logout event reports the missing network
    navigation_.showNetworkRetryDialog("We are in Maintenance Mode, Please try after some time.");
}

void SessionEvents::showMessageDialog(POPUP_TYPE type, const std::string& text) {
    loginNotice_ = dialogs_.showMessageDialog(type, text);
}

void SessionEvents::OnLoggedIn() {
    CJabber& session = g_mainApp->GetJabber();
    createOwnPlayerRecord();
    quobi::TapjoyHandler::getInstance()->setUserId(session.GetMyJid().node());

    loginNotice_ = nullptr;
    dialogs_.removeInputDialog(POPUP_TYPE::NetworkRetry);
    dialogs_.refreshEnergyInviteDialog();

    // Comes first, because the deadline of a running game's question refers to the server's time.
    configLoader_.syncServerTime();
    configLoader_.askForGameConfig();
    if (settings().getBool(keys::kPushNotification, true)) {
        quobi::PushNotificationHelper::getInstance()->EnablePushNotification();
    }
    session.SetPresence();
    seatManager_.askForActiveTable();
    // In other scenes, the game waits until the lobby opens, and then requests the invitations.
    if (screen_.runningLobby()) invitations_.askForGameRequests();
    leaderboards_.getLeaderBoard(false);
    inventory_.askForNextEnergy();

    saveLoginRewardFlag();
    // The player's next account can take over what this guest wins.
    if (me_.isLoggedInViaGuest()) settings().setBool(keys::kCanMigrateGuest, true);
    if (auto* play = screen_.runningPlay()) play->showOrHideOffLineLayer(false);
}

void SessionEvents::createOwnPlayerRecord() {
    const buzz::Jid jid = g_mainApp->GetJabber().GetMyJid();
    if (!jid.IsValid()) return;  // the login has already ended, and its logout event follows
    // The record exists if the list of friends has arrived before this event, or if the player logs in again.
    if (const auto known = me_.getMineInfo()) {
        // A JID without a resource is only the address of the login. The list of friends may have named another one.
        if (!jid.resource().empty() || !known->GetJid().IsValid()) known->SetJid(jid);
        return;
    }
    const std::string id = settings().getText(me_.isLoggedInViaFacebook() ? keys::kFacebookUserId : keys::kGuestLogin);
    me_.setPlayerRecord(std::make_shared<CFriend>("", id, jid.Str(), "offline"));
}

void SessionEvents::saveLoginRewardFlag() {
    if (!me_.hasSocialLogin()) return;
    settings().setBool(me_.isLoggedInViaFacebook() ? keys::kFacebookReward : keys::kGoogleReward, true);
}

void SessionEvents::OnLoggedOut(int error, int subcode, bool switchAccount) {
    cleanUpSession();
    if (MustChangeTlsMode(error)) g_mainApp->setUseTls(error == XmppEngine::ERROR_USE_TLS);
    if (signIn_.runActionAfterLogoutIfAny()) return;
    const auto giveUpAccount = [=, this] {
        cleanUpSession();  // also closes what the player has opened while the game was waiting for the token
        logInAfterLogout(error, subcode, switchAccount);
    };
    if (error == XmppEngine::ERROR_NOT_AUTHORIZED && signIn_.renewGoogleToken(giveUpAccount)) return;
    logInAfterLogout(error, subcode, switchAccount);
}

// Keeps the table's model, because the next login may return to the same game.
void SessionEvents::cleanUpSession() {
    if (engine::Scene* scene = engine::director().runningScene()) scene->unscheduleAll();
    if (auto* lobby = screen_.runningLobby()) lobby->removeTouchDisableLayer();
    if (auto* play = screen_.runningPlay()) play->showOrHideOffLineLayer(true);

    g_mainApp->GetJabber().Clear(false);
    me_.SignalLoggedOut();

    panels_.removeAllLayerPtrs();
    banners_.removeAllNotifications();
    dialogs_.removeSessionDialogs();
}

void SessionEvents::logInAfterLogout(int error, int subcode, bool switchAccount) {
    // A new account is replaced with the guest account after its first failed login. An account that has logged in
    // before is replaced if the server rejects it, if it has logged in elsewhere, or if the logout was requested to
    // switch the account.
    const bool hasNewAccountFailed = g_mainApp->account().IsAwaitingFirstLogin() && hasLoginFailed(error);
    const bool isChangingToGuest =
        hasNewAccountFailed || (!me_.isLoggedInViaGuest() && (switchAccount || isAccountRejected(error, subcode)));
    if (isChangingToGuest) g_mainApp->account().SelectGuestAccount();
    // The login closes all dialogs if the account changes. The guest does not have to wait after repeated failures,
    // because they belong to the other account.
    isChangingToGuest ? SignIn::logInWithoutDelay() : g_mainApp->DoLoginMainApp();
    std::string text = logoutMessage(error, subcode);
    if (text.empty() && hasNewAccountFailed) text = "Error Logging into Google";
    const auto showText = [this, text] { dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::LoggedOut, text, 3); };
    // The message would be closed by the change to the lobby, or by a failed login of the guest. So it waits until the
    // guest is logged in and the lobby is open.
    const bool shouldWaitForLobby = hasNewAccountFailed || (isChangingToGuest && !screen_.runningLobby());
    if (!text.empty() && shouldWaitForLobby) {
        popUpQueue_.openWhenPlayerIsFree("end of the login", showText);
    } else if (!text.empty()) {
        showText();
    }
    // After a change to the guest account, no retry dialog is needed, except on the splash screen, where the player can
    // see no other message.
    if (!isChangingToGuest || screen_.runningSplash()) navigation_.showNetworkRetryDialog();
}

void SessionEvents::onMigrationInfoReceived(const UserMigrateStruct& offer) {
    if (me_.isLoggedInViaGuest() || me_.isGuestMigrationPending()) return;
    if (!settings().getBool(keys::kCanMigrateGuest)) return;
    popUpQueue_.openWhenPlayerIsFree("guest's winnings", [this, text = offer.message] {
        dialogs_.askForConfirmation(POPUP_TYPE::Message, text, "Yes", "No", [this](bool yes) { migrateUser(yes); });
    });
}

// Requests the data that may have changed when a guest's winnings were moved to this account.
void SessionEvents::requestAccountData() {
    configLoader_.askForGameConfig();  // includes the tournament registrations
    inventory_.askForNextEnergy();
    achievements_.reloadAchievements();
}

void SessionEvents::migrateUser(bool migrate) {
    const std::string guestId = quobi::md5(g_mainApp->GetDeviceId());
    // After "No", the game does not ask again. After "Yes", it can ask again in a later login, until the server has
    // accepted or finally rejected the request.
    settings().setBool(keys::kCanMigrateGuest, migrate);
    me_.setGuestMigrationRequest(RequestWithRetryLimit<game_tasks::UserMigrateNotifierTask>(
        [=](auto& task, const buzz::Jid& gameServer) { task.UserMigrateNotifier(gameServer, guestId, migrate); },
        [this, migrate](bool ok, const auto& reply) {
            if (ok || reply.is_final_rejection) settings().setBool(keys::kCanMigrateGuest, false);
            if (migrate) requestAccountData();
        }));
    // Takes over the guest's purchases immediately, without waiting until the server confirms the migration. The server
    // confirms it only once. If that confirmation were lost with the connection, the purchases would never be taken
    // over.
    if (migrate) g_mainApp->GetJabber().purchases().TakeOverPurchasesOf(guestId);
}

}  // namespace roles
