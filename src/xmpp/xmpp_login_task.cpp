#include "xmpp/xmpp_login_task.h"

#include <utility>

#include "xmpp/constants.h"
#include "xmpp/sasl_handler.h"
#include "xmpp/xmpp_engine_impl.h"

namespace buzz {
namespace {

// Returns whether the login has failed only temporarily, so that the account may still be valid.
bool IsTemporaryFailure(const XmlElement& reply) {
    return reply.FirstNamed(QN_SASL_TEMPORARY_AUTH_FAILURE) || reply.FirstNamed(QN_SASL_ABORTED);
}

}  // namespace

XmppLoginTask::XmppLoginTask(XmppEngineImpl& engine) : engine_(engine) {}

XmppLoginTask::~XmppLoginTask() = default;

void XmppLoginTask::IncomingStanza(const XmlElement* element, bool is_stream_start) {
    if (state_ == LOGIN_INIT) {
        StartLogin();
    } else if (element && state_ == LOGIN_AWAIT_STREAM) {
        HandleStartStream(*element, is_stream_start);
    } else if (element && state_ == LOGIN_AWAIT_RESULT) {
        HandleLoginResult(*element);
    }
}

void XmppLoginTask::OutgoingStanza(const XmlElement& element) {
    queued_stanzas_.push_back(std::make_unique<XmlElement>(element));
}

void XmppLoginTask::StartLogin() {
    const std::string& domain = engine_.GetUser().domain();
    engine_.RequestParserReset();
    if (engine_.GetUseTls()) engine_.StartTls(domain);
    engine_.InternalSendStart(domain);

    const std::unique_ptr<SaslMechanism> mechanism = engine_.GetSaslMechanism("PLAIN");
    const std::unique_ptr<XmlElement> login = mechanism ? mechanism->StartSaslAuth() : nullptr;
    if (!login) return Failure(XmppEngine::ERROR_AUTH_FAILED);
    engine_.InternalSendStanza(*login);
    state_ = LOGIN_AWAIT_STREAM;
}

void XmppLoginTask::HandleStartStream(const XmlElement& element, bool is_stream_start) {
    if (is_stream_start && element.Name() == QN_STREAM_STREAM && element.Attr(QN_XMLNS) == Constants::ns_client() &&
        element.Attr(QN_VERSION) == "1.0" && element.HasAttr(QN_ID)) {
        state_ = LOGIN_AWAIT_RESULT;
        return;
    }
    Failure(element.FirstNamed(QN_SASL_NOT_AUTHORIZED) ? XmppEngine::ERROR_NOT_AUTHORIZED : XmppEngine::ERROR_VERSION);
}

void XmppLoginTask::HandleLoginResult(const XmlElement& element) {
    if (element.Name() == QN_SASL_SUCCESS) {
        engine_.SignalBound(Jid(element.TextNamed(QN_SASL_JID)));
        FlushQueuedStanzas();
        state_ = LOGIN_DONE;
        return;
    }
    if (element.FirstNamed(QN_MISSING_USERNAME)) return Failure(XmppEngine::ERROR_MISSING_USERNAME);
    if (element.FirstNamed(QN_SASL_TLS_NOT_SUPPORTED)) return Failure(XmppEngine::ERROR_TLS_NOT_SUPPORTED);
    if (element.FirstNamed(QN_SASL_USE_TLS)) return Failure(XmppEngine::ERROR_USE_TLS);
    Failure(IsTemporaryFailure(element) ? XmppEngine::ERROR_AUTH_FAILED : XmppEngine::ERROR_NOT_AUTHORIZED);
}

void XmppLoginTask::FlushQueuedStanzas() {
    for (const auto& stanza : std::exchange(queued_stanzas_, {})) engine_.InternalSendStanza(*stanza);
}

void XmppLoginTask::Failure(XmppEngine::Error error) {
    state_ = LOGIN_DONE;
    engine_.SignalError(error, 0);
}

bool XmppLoginTask::HandleFeatures(const XmlElement& element) {
    if (element.Name() != QN_STREAM_FEATURES) return false;
    server_features_ = std::make_unique<XmlElement>(element);
    return true;
}

const XmlElement* XmppLoginTask::GetFeature(const QName& name) const {
    return server_features_ ? server_features_->FirstNamed(name) : nullptr;
}

}  // namespace buzz
