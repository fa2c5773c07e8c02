#include "controller/flow/sign_in.h"

#include "controller/role_body.h"
#include "sdk/google_play_games_handler.h"
#include "session/main_app.h"

namespace roles {
namespace {

constexpr char kTag[] = "YARVEL QUIZ";

quobi::Log& theLog() { return *quobi::Log::getInstance(); }

}  // namespace

void SignIn::leaveFor(std::function<void()> next) {
    next_ = std::move(next);
    me_.SignalLeaving();
    if (g_mainApp->GetJabber().IsLoggedOut()) {
        followChoice();  // without a login, no logout event would run the action
    } else {
        g_mainApp->DoLogoutMainApp(true);
    }
}

bool SignIn::followChoice() {
    const auto next = std::exchange(next_, nullptr);
    if (next) next();
    return next != nullptr;
}

void SignIn::doGuestLogin() {
    g_mainApp->account().ChooseGuest();
    g_mainApp->DoLoginMainApp();
}

void SignIn::doGoogleLogin() {
    leaveFor([this] { loginViaGoogle(); });
}

void SignIn::loginViaGoogle() {
    theLog().writeLog(quobi::Log::Debug, kTag, "trying login via google ");
    GooglePlayGamesHandler::getInstance()->login(
        mainThread_.guard([this](bool connected) { onGoogleSignIn(connected); }));
}

// Ignores the result if the player is already at a table. This can happen if the network was lost and has returned
// during the sign-in: the previous account is then logged in again, and its game must not be interrupted.
void SignIn::onGoogleSignIn(bool connected) {
    if (me_.isLoggedIn() && table_.currentGame() && !seat().isOnWay()) return;
    theLog().writeLog(quobi::Log::Error, kTag, "isConnected %d", connected);
    theLog().writeLog(quobi::Log::Debug, kTag, connected ? "login google success " : "login google fail ");
    const GooglePlayGamesHandler& google = *GooglePlayGamesHandler::getInstance();
    if (!connected || !google.isLoggedIn()) return fail("Error Logging into Google");
    theLog().writeLog(quobi::Log::Debug, kTag, "Returned UserId: %s", google.getUserId().c_str());
    if (!g_mainApp->account().ChooseGoogle(google.getUserId(), google.getOAuthId())) {
        return fail("There is no room left on this device to keep your Google account");
    }
    leaveFor([this] { socialLoginDone(true); });
}

void SignIn::fail(const std::string& reason) {
    banners_.showNotificationMessage("Failed logging into Google", 2, false);
    dialogs_.showError(reason);
    socialLoginDone(false);
}

void SignIn::socialLoginDone(bool success) {
    theLog().writeLog(quobi::Log::Debug, kTag, "socialLoginDone %d", success);
    g_mainApp->DoLoginMainApp();
}

void SignIn::logoutFromGoogle() {
    panels_.hideAnyOpenLayers();
    if (!me_.isLoggedInViaGoogle()) return;
    GooglePlayGamesHandler::getInstance()->logout();
    logout();
}

void SignIn::logout() {
    g_mainApp->account().ForgetFacebook();
    g_mainApp->account().ChooseGuest();
    leaveFor([] { g_mainApp->DoLoginMainApp(); });
}

}  // namespace roles
