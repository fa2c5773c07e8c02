#include "controller/flow/sign_in.h"

#include "controller/role_includes.h"
#include "sdk/google_play_games_handler.h"
#include "session/main_app.h"
#include "talk/clock.h"

namespace roles {
namespace {

constexpr char kTag[] = "YARVEL QUIZ";
constexpr float kMaxTokenWaitSeconds = 30;
constexpr float kNetworkCheckSeconds = 10;

quobi::Log& theLog() { return *quobi::Log::getInstance(); }

}  // namespace

void SignIn::logOutThen(std::function<void()> action) {
    actionAfterLogout_ = std::move(action);
    tokenRenewal_.reset();
    me_.SignalChangingAccount();
    if (g_mainApp->GetJabber().IsLoggedOut()) {
        runActionAfterLogoutIfAny();  // without a login, no logout event would run the action
    } else {
        g_mainApp->DoLogoutMainApp(true);
    }
}

bool SignIn::runActionAfterLogoutIfAny() {
    const auto action = std::exchange(actionAfterLogout_, nullptr);
    if (action) action();
    return action != nullptr;
}

void SignIn::doGoogleLogin() {
    logOutThen([this] { loginViaGoogle(); });
}

void SignIn::loginViaGoogle() {
    theLog().writeLog(quobi::Log::Debug, kTag, "trying login via google ");
    GooglePlayGamesHandler::getInstance()->login(
        mainThread_.bindToOwner([this](bool connected) { onGoogleSignIn(connected); }));
}

// Ignores the result if the player is already at a table. This can happen if the network was lost and has returned
// during the sign-in: the previous account is then logged in again, and its game must not be interrupted.
void SignIn::onGoogleSignIn(bool connected) {
    if (me_.isLoggedIn() && table_.currentGame() && !seatState().isJoiningOrReturningToTable()) return;
    const std::optional<GoogleAccount> account = readGoogleAccount(connected);
    if (!account) return reportFailedGoogleSignIn("Error Logging into Google");
    if (!g_mainApp->account().SelectGoogleAccount(account->userId, account->token)) {
        return reportFailedGoogleSignIn("There is no room left on this device to keep your Google account");
    }
    logOutThen([this] { socialLoginDone(true); });
}

// Without a user ID, the player would share an account with all others without one. The login needs the token.
std::optional<SignIn::GoogleAccount> SignIn::readGoogleAccount(bool connected) {
    theLog().writeLog(quobi::Log::Error, kTag, "isConnected %d", connected);
    const GooglePlayGamesHandler& google = *GooglePlayGamesHandler::getInstance();
    GoogleAccount account{.userId = google.getUserId(), .token = google.getOAuthId()};
    theLog().writeLog(quobi::Log::Debug, kTag, "Returned UserId: %s", account.userId.c_str());
    const char* problem = !connected || !google.isLoggedIn() ? "because no account is signed in"
                          : account.userId.empty()           ? "because Google has returned no user ID"
                          : account.token.empty()            ? "because Google has returned no token"
                                                             : nullptr;
    if (problem) {
        theLog().writeLog(quobi::Log::Error, kTag, "login google fail %s", problem);
        return std::nullopt;
    }
    theLog().writeLog(quobi::Log::Debug, kTag, "login google success ");
    return account;
}

void SignIn::reportFailedGoogleSignIn(const std::string& reason) {
    banners_.showNotificationMessage("Failed logging into Google", 2, false);
    dialogs_.showError(reason);
    socialLoginDone(false);
}

void SignIn::socialLoginDone(bool success) {
    theLog().writeLog(quobi::Log::Debug, kTag, "socialLoginDone %d", success);
    g_mainApp->DoLoginMainApp();
}

bool SignIn::renewGoogleToken(std::function<void()> onFailure) {
    const std::uint64_t now = talk_base::Time();
    if (!g_mainApp->account().MayGoogleTokenHaveExpired(now)) return false;
    GooglePlayGamesHandler& google = *GooglePlayGamesHandler::getInstance();
    if (!google.isAvailable()) return false;
    theLog().writeLog(quobi::Log::Debug, kTag, "requesting a new Google token");
    tokenRenewal_.emplace(
        TokenRenewal{.onFailure = std::move(onFailure), .loginBlock = g_mainApp->BlockLogins(), .requestTimeMs = now});
    const auto stopWaiting = [this] { finishTokenRenewal(std::nullopt); };
    tokenRenewal_->timers.runAfter("time limit", kMaxTokenWaitSeconds, stopWaiting);
    // Google's answer may be lost with the network. The sooner the wait ends, the sooner the game can send a new
    // request.
    tokenRenewal_->timers.runEvery("network check", kNetworkCheckSeconds, [this, stopWaiting] {
        if (!me_.hasNetwork()) stopWaiting();
    });
    google.login(tokenRenewal_->dispatcher.bindToOwner(
        [this](bool connected) { finishTokenRenewal(readGoogleAccount(connected)); }));
    return true;
}

void SignIn::finishTokenRenewal(const std::optional<GoogleAccount>& account) {
    const std::function<void()> onFailure = std::move(tokenRenewal_->onFailure);
    const std::uint64_t requestTimeMs = tokenRenewal_->requestTimeMs;
    tokenRenewal_.reset();
    if (account && account->userId == g_mainApp->account().google_user_id()) {
        g_mainApp->account().SaveGoogleToken(account->token, requestTimeMs);
        logInWithoutDelay();
    } else if (me_.hasNetwork()) {
        onFailure();
    } else {
        // Without a network, Google could not answer, so the account stays selected. When the network has returned, and
        // the server refuses the old token again, the game also requests a new one again.
        g_mainApp->DoLoginMainApp();
    }
}

void SignIn::logInWithoutDelay() {
    g_mainApp->DoLoginMainApp();
    g_mainApp->DoLoginMainApp();  // does nothing if the first call has started the login
}

void SignIn::logoutFromGoogle() {
    panels_.hideAnyOpenLayers();
    if (!me_.isLoggedInViaGoogle()) return;
    GooglePlayGamesHandler::getInstance()->logout();
    logout();
}

void SignIn::logout() {
    g_mainApp->account().RemoveFacebookAccount();
    g_mainApp->account().SelectGuestAccount();
    logOutThen([] { g_mainApp->DoLoginMainApp(); });
}

void SignIn::doGuestLogin() {
    tokenRenewal_.reset();
    g_mainApp->account().SelectGuestAccount();
    g_mainApp->DoLoginMainApp();
}

}  // namespace roles
