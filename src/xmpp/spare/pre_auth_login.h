#pragma once

#include <memory>
#include <string>

#include "xmpp/spare/pre_xmpp_auth.h"
#include "xmpp/xmpp_pump.h"

namespace buzz {

// A login that first gets its credentials from a pre-authenticator. Use it instead of XmppPump::DoLogin(). The pump
// runs this task. The task ends when the client begins to log in. If the pre-authentication fails, the pump changes to
// STATE_CLOSED, and GetError() returns the reason.
class PreAuthLogin final : public talk_base::Task, public sigslot::has_slots<> {
public:
    // The settings must outlive this task.
    PreAuthLogin(XmppPump& pump, const XmppClientSettings& settings, std::unique_ptr<AsyncSocket> socket,
                 std::unique_ptr<PreXmppAuth> pre_auth);

    XmppEngine::Error GetError(int* subcode) const;
    CaptchaChallenge GetCaptchaChallenge() const { return captcha_challenge_; }
    std::string GetAuthCookie() const { return auth_cookie_; }

    std::string GetStateName(int state) const override;

protected:
    int Process(int state) override;
    int ProcessStart() override;

private:
    enum { STATE_PRE_XMPP_LOGIN = STATE_RESPONSE + 1, STATE_START_XMPP_LOGIN };

    int ProcessCookieLogin();
    int ProcessStartXmppLogin();
    int Fail(XmppEngine::Error error, int subcode);
    void OnAuthDone() { Wake(); }

    XmppPump& pump_;
    const XmppClientSettings& settings_;
    std::unique_ptr<PreXmppAuth> pre_auth_;
    std::string auth_cookie_;
    CaptchaChallenge captcha_challenge_;
    XmppEngine::Error error_ = XmppEngine::ERROR_NONE;
    int subcode_ = 0;
};

}  // namespace buzz
