#include "xmpp/plain_sasl_handler.h"

#include <openssl/crypto.h>

#include <algorithm>

#include "talk/base64.h"
#include "xmpp/constants.h"

namespace buzz {

std::string EncodeCredential(const std::string& name, const talk_base::CryptString& secret) {
    std::string bytes = '\0' + name + '\0';
    const std::size_t secret_at = bytes.size();
    bytes.resize(secret_at + secret.GetLength());
    secret.CopyTo(bytes.data() + secret_at);
    std::string text = talk_base::Base64Encode(bytes);
    OPENSSL_cleanse(bytes.data(), bytes.size());
    return text;
}

std::unique_ptr<XmlElement> SaslPlainMechanism::StartSaslAuth() {
    // The server requires a namespace declaration on every element, although all elements have the same namespace.
    auto login = std::make_unique<XmlElement>(QN_SASL_QUOBIAUTH);
    login->DeclareNamespace();
    const auto add = [&](const QName& name, std::string_view text) -> XmlElement& {
        return login->AddElement(name, text).DeclareNamespace();
    };
    add(QN_SASL_AUTH, EncodeCredential(login_data_.user.node(), login_data_.password)).SetAttr(QN_MECHANISM, "PLAIN");
    add(QN_SASL_VERSION, login_data_.app_version);
    add(QN_SASL_PLATFORM, login_data_.platform);
    add(QN_SASL_RESOURCE, login_data_.resource);
    add(QN_SASL_LANGUAGE, login_data_.language);
    return login;
}

std::string PlainSaslHandler::ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted) {
    const bool is_offered = std::find(offered.begin(), offered.end(), "PLAIN") != offered.end();
    return is_offered && (encrypted || allow_unencrypted_login_) ? "PLAIN" : "";
}

std::unique_ptr<SaslMechanism> PlainSaslHandler::CreateSaslMechanism(std::string_view name) {
    return name == "PLAIN" ? std::make_unique<SaslPlainMechanism>(login_data_) : nullptr;
}

}  // namespace buzz
