#include "controller/flow/sign_in.h"

#include "controller/role_body.h"
#include "engine/device/protected_store.h"
#include "platform/deployment.h"
#include "sdk/google_play_games_handler.h"
#include "session/main_app.h"
#include "talk/url_encode.h"

using engine::protectedStore;
using engine::settings;

namespace roles {
namespace {

constexpr char kTag[] = "YARVEL QUIZ";

quobi::Log& theLog() { return *quobi::Log::getInstance(); }

void forgetCredentials() {
    g_mainApp->GetClientSettings().user.clear();
    protectedStore().set(keys::kUser, "");
    protectedStore().set(keys::kPassword, "");
}

void forgetFacebookAccount() {
    if (settings().getText(keys::kFacebookUserId).empty()) return;
    for (const char* key : {keys::kFacebookUserId, keys::kFacebookAccountId, keys::kFacebookExpiration,
                            keys::kFacebookRefresh, keys::kFacebookLoginType}) {
        settings().setText(key, "");
    }
    protectedStore().set(keys::kFacebookToken, "");
}

std::string googleInfoAddress(const std::string& token) {
    return "https://" + quobi::deployment().text("hosts", "google_accounts") +
           "/oauth2/v3/userinfo?access_token=" + talk_base::UrlEncodeString(token);
}

}  // namespace

SignIn::SignIn(const Basics& basics) : Role(basics) {
    me_.SignalLoggedOut.connect([this] { loginInProgress_ = false; });
}

void SignIn::doGuestLogin() {
    loginSwitchRequested_ = false;
    settings().setText(keys::kLogin, keys::kGuest);
    settings().setText(keys::kGuestLogin, keys::kGuest);
    me_.setGoogleInfo("");
    forgetCredentials();
    g_mainApp->DoLoginMainApp();
}

void SignIn::loginViaGoogle() {
    theLog().writeLog(quobi::Log::Debug, kTag, "trying login via google ");
    GooglePlayGamesHandler::getInstance()->login(
        mainThread_.guard([this](bool connected) { onGoogleSignIn(connected); }));
}

void SignIn::onGoogleSignIn(bool connected) {
    theLog().writeLog(quobi::Log::Error, kTag, "isConnected %d", connected);
    theLog().writeLog(quobi::Log::Debug, kTag, connected ? "login google success " : "login google fail ");
    if (!connected) {
        banners_.showNotificationMessage("Failed logging into Google", 2, false);
        dialogs_.showError("Error Logging into Google");
        return socialLoginDone(false);
    }
    const GooglePlayGamesHandler& google = *GooglePlayGamesHandler::getInstance();
    const std::string token = google.getOAuthId();
    settings().setText(keys::kLogin, keys::kGoogle);
    settings().setText(keys::kGoogleUserId, google.getUserId());
    protectedStore().set(keys::kGoogleToken, token);
    me_.setGoogleInfo(googleInfoAddress(token));
    theLog().writeLog(quobi::Log::Debug, kTag, "Returned UserId: %s", google.getUserId().c_str());
    socialLoginDone(google.isLoggedIn());
}

void SignIn::socialLoginDone(bool success) {
    theLog().writeLog(quobi::Log::Debug, kTag, "socialLoginDone %d", success);
    dialogs_.removeMessageDialog();
    if (me_.isLoggedIn() || loginInProgress_) {
        // The network may have come back during the sign-in, and let a guest in. The next login is the chosen one.
        const bool isOther = settings().getText(keys::kLogin) == keys::kGoogle && !me_.isLoggedInViaGoogle();
        if (success && isOther) g_mainApp->DoLogoutMainApp(false);
        return;
    }
    if (success) {
        g_mainApp->DoLoginMainApp();
    } else {
        doGuestLogin();
    }
}

void SignIn::logoutFromGoogle() {
    panels_.hideAnyOpenLayers();
    if (!me_.isLoggedInViaGoogle()) return;
    for (const char* key : {keys::kLogin, keys::kGuestLogin, keys::kGoogleUserId}) settings().setText(key, "");
    protectedStore().set(keys::kGoogleToken, "");
    me_.setGoogleInfo("");
    forgetCredentials();
    GooglePlayGamesHandler::getInstance()->logout();
    logout();
}

void SignIn::logout() {
    forgetFacebookAccount();
    g_mainApp->GetFriendStore().ClearStore();
    g_mainApp->DoLogoutMainApp(true);
}

void SignIn::switchToGoogle() {
    loginSwitchRequested_ = true;
    if (g_mainApp->GetJabber().IsLoggedOut()) return continueAfterSwitch();  // no end of a login will call it
    g_mainApp->DoLogoutMainApp(true);
}

void SignIn::continueAfterSwitch() {
    dialogs_.closeDialog(DialogSlot::EditGuestName);  // the next player may be no guest
    if (!std::exchange(loginSwitchRequested_, false)) return doGuestLogin();
    settings().setText(keys::kLogin, keys::kGoogle);
    settings().setText(keys::kGuestLogin, "");
    loginViaGoogle();
}

}  // namespace roles
