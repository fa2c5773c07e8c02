/*
 * Gives a login its credentials without a separate authentication step. XmppThread hands an
 * XmppAuth to the login, which passes the credentials in through StartPreXmppAuth() and later asks
 * for a mechanism by name. Because authorization and error status are constant, IsAuthDone() is
 * the only status that can change.
 */
#pragma once

#include "xmpp/plain_sasl_handler.h"
#include "xmpp/spare/pre_xmpp_auth.h"
#include "xmpp/xmpp_client_settings.h"

namespace buzz {

// Sends a cookie instead of the password.
class SaslCookieMechanism : public SaslMechanism {
public:
    SaslCookieMechanism(std::string mechanism, std::string user_name, talk_base::CryptString cookie)
        : mechanism_(std::move(mechanism)), user_name_(std::move(user_name)), cookie_(std::move(cookie)) {}
    // Returns the name given to the constructor, so the same class can serve under whichever
    // mechanism name was chosen.
    std::string GetMechanismName() const override { return mechanism_; }
    std::unique_ptr<XmlElement> StartSaslAuth() override;

private:
    const std::string mechanism_;
    const std::string user_name_;
    const talk_base::CryptString cookie_;
};

}  // namespace buzz

// A pre-authenticator that does not contact any service. It can create a mechanism for the password or the cookie.
class XmppAuth : public buzz::PreXmppAuth {
public:
    explicit XmppAuth(const buzz::XmppClientSettings& settings) : settings_(settings) {}

    void StartPreXmppAuth(const buzz::Jid& jid, const talk_base::SocketAddress& server,
                          const talk_base::CryptString& password, const std::string& auth_cookie) override;
    bool IsAuthDone() const override { return is_done_; }
    // True even before IsAuthDone() is, so this cannot tell a caller whether the step has
    // finished.
    bool IsAuthorized() const override { return true; }
    bool HadError() const override { return false; }
    int GetError() const override { return 0; }
    buzz::CaptchaChallenge GetCaptchaChallenge() const override { return {}; }
    std::string GetAuthCookie() const override { return auth_cookie_; }

    std::string ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted) override;
    std::unique_ptr<buzz::SaslMechanism> CreateSaslMechanism(std::string_view name) override;

private:
    // A reference, not a copy: the settings passed to the constructor must outlive this object.
    const buzz::XmppClientSettings& settings_;
    buzz::Jid jid_;
    talk_base::CryptString password_;
    std::string auth_cookie_;
    bool is_done_ = false;
};
