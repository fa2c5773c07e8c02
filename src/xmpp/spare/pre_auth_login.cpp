#include "xmpp/spare/pre_auth_login.h"

#include <utility>

namespace buzz {

PreAuthLogin::PreAuthLogin(XmppPump& pump, const XmppClientSettings& settings, std::unique_ptr<AsyncSocket> socket,
                           std::unique_ptr<PreXmppAuth> pre_auth)
    : Task(&pump),
      pump_(pump),
      settings_(settings),
      pre_auth_(std::move(pre_auth)),
      auth_cookie_(settings.auth_cookie) {
    pump_.OnStateChange(XmppEngine::STATE_START);
    pump_.client()->SignalClientState.connect(&pump_, &XmppPump::OnStateChange);
    // Prepares the client now, so that a logout can end it during the pre-authentication.
    pump_.client()->Connect(settings_, "", std::move(socket));
}

XmppEngine::Error PreAuthLogin::GetError(int* subcode) const {
    if (subcode) *subcode = subcode_;
    return error_;
}

std::string PreAuthLogin::GetStateName(int state) const {
    if (state == STATE_PRE_XMPP_LOGIN) return "PRE_XMPP_LOGIN";
    if (state == STATE_START_XMPP_LOGIN) return "START_XMPP_LOGIN";
    return Task::GetStateName(state);
}

int PreAuthLogin::Process(int state) {
    if (state == STATE_PRE_XMPP_LOGIN) return ProcessCookieLogin();
    if (state == STATE_START_XMPP_LOGIN) return ProcessStartXmppLogin();
    return Task::Process(state);
}

int PreAuthLogin::ProcessStart() {
    pre_auth_->SignalAuthDone.connect(this, &PreAuthLogin::OnAuthDone);
    pre_auth_->StartPreXmppAuth(Jid(settings_.user, settings_.host, {}), settings_.server, settings_.password,
                                auth_cookie_);
    return STATE_PRE_XMPP_LOGIN;
}

int PreAuthLogin::ProcessCookieLogin() {
    if (!pre_auth_->IsAuthDone()) return STATE_BLOCKED;
    if (pre_auth_->IsAuthorized()) {
        auth_cookie_ = pre_auth_->GetAuthCookie();
        return STATE_START_XMPP_LOGIN;
    }
    if (pre_auth_->HadError()) return Fail(XmppEngine::ERROR_AUTH_FAILED, pre_auth_->GetError());
    captcha_challenge_ = pre_auth_->GetCaptchaChallenge();
    return Fail(XmppEngine::ERROR_NOT_AUTHORIZED, 0);
}

int PreAuthLogin::ProcessStartXmppLogin() {
    pump_.client()->engine()->SetSaslHandler(std::move(pre_auth_));  // Replaces the handler that sends the password.
    pump_.client()->Start();
    return STATE_DONE;
}

int PreAuthLogin::Fail(XmppEngine::Error error, int subcode) {
    error_ = error;
    subcode_ = subcode;
    pump_.DoDisconnect();
    return STATE_ERROR;
}

}  // namespace buzz
