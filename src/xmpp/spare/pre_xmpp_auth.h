#pragma once

#include <string>

#include "talk/crypt_string.h"
#include "talk/jid.h"
#include "talk/sigslot.h"
#include "talk/socket_address.h"
#include "xmpp/sasl_handler.h"

namespace buzz {

// A captcha that a server may require before a login.
struct CaptchaChallenge {
    bool captcha_needed = false;
    std::string captcha_token;
    std::string captcha_image_url;
};

// Gets credentials from another service before the login. This object is also the SASL handler of the login, which
// sends the credentials.
class PreXmppAuth : public SaslHandler {
public:
    sigslot::signal<> SignalAuthDone;

    virtual void StartPreXmppAuth(const Jid& jid, const talk_base::SocketAddress& server,
                                  const talk_base::CryptString& password, const std::string& auth_cookie) = 0;
    virtual bool IsAuthDone() const = 0;
    virtual bool IsAuthorized() const = 0;
    virtual bool HadError() const = 0;
    virtual int GetError() const = 0;
    virtual CaptchaChallenge GetCaptchaChallenge() const = 0;
    virtual std::string GetAuthCookie() const = 0;
};

}  // namespace buzz
