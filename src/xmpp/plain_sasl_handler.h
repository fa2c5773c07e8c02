#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "talk/crypt_string.h"
#include "talk/jid.h"
#include "xmpp/sasl_handler.h"

namespace buzz {

// The data that a client sends when it logs in.
struct PlainLoginData {
    Jid user;
    talk_base::CryptString password;
    std::string app_version;
    std::string platform;
    std::string resource;
    std::string language;
};

// Sends the user name and the password in the game's own login element, together with data about the client.
class SaslPlainMechanism : public SaslMechanism {
public:
    explicit SaslPlainMechanism(PlainLoginData login_data) : login_data_(std::move(login_data)) {}
    std::string GetMechanismName() const override { return "PLAIN"; }
    std::unique_ptr<XmlElement> StartSaslAuth() override;

private:
    const PlainLoginData login_data_;
};

class PlainSaslHandler : public SaslHandler {
public:
    // `allow_unencrypted_login` lets ChooseBestSaslMechanism() choose "PLAIN" for a connection without TLS.
    PlainSaslHandler(PlainLoginData login_data, bool allow_unencrypted_login)
        : login_data_(std::move(login_data)), allow_unencrypted_login_(allow_unencrypted_login) {}
    std::string ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted) override;
    std::unique_ptr<SaslMechanism> CreateSaslMechanism(std::string_view name) override;

private:
    const PlainLoginData login_data_;
    const bool allow_unencrypted_login_;
};

// Returns a zero byte, the name, another zero byte and the secret, all encoded as Base64.
std::string EncodeCredential(const std::string& name, const talk_base::CryptString& secret);

}  // namespace buzz
