#include "xmpp/sasl_handler.h"

#include "xmpp/constants.h"

namespace buzz {

std::unique_ptr<XmlElement> SaslMechanism::StartSaslAuth() { return std::make_unique<XmlElement>(QN_SASL_AUTH); }

std::unique_ptr<XmlElement> SaslMechanism::HandleSaslChallenge(const XmlElement&) {
    return std::make_unique<XmlElement>(QN_SASL_ABORT);
}

}  // namespace buzz
