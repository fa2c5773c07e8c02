#include "xmpp/spare/xmpp_auth.h"

#include <algorithm>

#include "xmpp/constants.h"

namespace {

constexpr std::string_view kToken = "X-GOOGLE-TOKEN";
constexpr std::string_view kCookie = "X-GOOGLE-COOKIE";

}  // namespace

std::unique_ptr<buzz::XmlElement> buzz::SaslCookieMechanism::StartSaslAuth() {
    auto auth = std::make_unique<XmlElement>(QN_SASL_AUTH);
    auth->SetAttr(QN_MECHANISM, mechanism_);
    auth->AddText(EncodeCredential(user_name_, cookie_));
    return auth;
}

void XmppAuth::StartPreXmppAuth(const buzz::Jid& jid, const talk_base::SocketAddress&,
                                const talk_base::CryptString& password, const std::string& auth_cookie) {
    jid_ = jid;
    password_ = password;
    auth_cookie_ = auth_cookie;
    is_done_ = true;
    SignalAuthDone();
}

std::string XmppAuth::ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool) {
    const auto usable = [&](std::string_view name) {
        return std::find(offered.begin(), offered.end(), name) != offered.end() &&
               (name == "PLAIN" || !auth_cookie_.empty());
    };
    for (const std::string_view name : {kToken, kCookie, std::string_view("PLAIN")}) {
        if (usable(name)) return std::string(name);
    }
    return {};
}

std::unique_ptr<buzz::SaslMechanism> XmppAuth::CreateSaslMechanism(std::string_view name) {
    if (name == "PLAIN") {
        return std::make_unique<buzz::SaslPlainMechanism>(buzz::PlainLoginData{
            jid_, password_, settings_.app_version, settings_.platform, settings_.resource, settings_.language});
    }
    if (name == kToken) {
        return std::make_unique<buzz::SaslCookieMechanism>(std::string(name), jid_.Str(),
                                                           talk_base::CryptString(auth_cookie_));
    }
    return nullptr;
}
