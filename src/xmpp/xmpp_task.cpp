#include "xmpp/xmpp_task.h"

#include <utility>

#include "talk/spare/rate_limit.h"
#include "xmpp/constants.h"
#include "xmpp/xmpp_client.h"

namespace buzz {

XmppTask::XmppTask(talk_base::TaskParent* parent, XmppEngine::HandlerLevel level)
    : Task(parent),
      client_(static_cast<XmppClient*>(parent->GetParent(XmppClient::kTaskCode))),
      task_id_(client_->NextId()) {
    client_->AddXmppTask(this, level);
    client_->SignalDisconnected.connect(this, &XmppTask::OnDisconnect);
}

XmppTask::~XmppTask() { StopImpl(); }

void XmppTask::Stop() {
    StopImpl();
    Task::Stop();
}

void XmppTask::StopImpl() {
    received_stanzas_.clear();
    next_stanza_.reset();
    XmppClient* const client = std::exchange(client_, nullptr);
    if (!client) return;
    client->RemoveXmppTask(this);
    client->SignalDisconnected.disconnect(this);
}

std::unique_ptr<XmlElement> XmppTask::MakeIq(std::string_view type, const Jid& to, std::string_view id) {
    auto iq = std::make_unique<XmlElement>(QN_IQ);
    if (!type.empty()) iq->SetAttr(QN_TYPE, type);
    if (to.IsValid()) iq->SetAttr(QN_TO, to.Str());
    if (!id.empty()) iq->SetAttr(QN_ID, id);
    return iq;
}

std::unique_ptr<XmlElement> XmppTask::MakeIqResult(const XmlElement& request) {
    auto result = MakeIq(STR_RESULT, JID_EMPTY, {});
    if (request.HasAttr(QN_FROM)) result->SetAttr(QN_TO, request.Attr(QN_FROM));
    result->SetAttr(QN_ID, request.Attr(QN_ID));
    return result;
}

void XmppTask::QueueStanza(const XmlElement& stanza) {
    received_stanzas_.push_back(std::make_unique<XmlElement>(stanza));
    Wake();
}

const XmlElement* XmppTask::NextStanza() {
    next_stanza_.reset();
    if (!received_stanzas_.empty()) {
        next_stanza_ = std::move(received_stanzas_.front());
        received_stanzas_.pop_front();
    }
    return next_stanza_.get();
}

XmppResult XmppTask::SendStanza(const XmlElement& stanza) {
    return client_ ? client_->SendStanza(stanza) : RESULT_BAD_STATE;
}

bool XmppTask::MatchResponseIq(const XmlElement& stanza, const Jid& to, std::string_view id) const {
    return stanza.Name() == QN_IQ && stanza.Attr(QN_ID) == id && MatchStanzaFrom(stanza, to);
}

bool XmppTask::MatchResponseIqFromArbitrary(const XmlElement& stanza, const Jid& to, std::string_view id) {
    return stanza.Name() == QN_IQ && stanza.Attr(QN_ID) == id && (to == JID_EMPTY || Jid(stanza.Attr(QN_FROM)) == to);
}

bool XmppTask::MatchStanzaFrom(const XmlElement& stanza, const Jid& to) const {
    const Jid from(stanza.Attr(QN_FROM));
    if (from == to) return true;
    if (to != JID_EMPTY || !client_ || !client_->engine()) return false;
    const Jid& user = client_->engine()->GetUser();
    return from == user || from == Jid(user.domain());
}

bool XmppTask::MatchRequestIq(const XmlElement& stanza, std::string_view type, const QName& name) {
    return stanza.Name() == QN_IQ && stanza.Attr(QN_TYPE) == type && stanza.FirstNamed(name);
}

bool XmppTask::VerifyTaskRateLimit(const std::string& name, int max_count, int per_seconds) {
    return talk_base::VerifyRateLimit(name, max_count, per_seconds);
}

XmppResult XmppTask::SendStanzaError(const XmlElement& request, XmppStanzaError condition, std::string_view text) {
    return client_ ? client_->SendStanzaError(request, condition, text) : RESULT_BAD_STATE;
}

}  // namespace buzz
