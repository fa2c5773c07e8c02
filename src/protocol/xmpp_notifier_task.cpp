#include "protocol/xmpp_notifier_task.h"

#include <typeinfo>

namespace buzz {

constexpr int kReplySeconds = 30;

RequestTask::RequestTask(std::string_view name_space) : MessageTask(name_space) { set_timeout_seconds(kReplySeconds); }

XmlElement& RequestTask::MakePacket(std::string_view type, const Jid& to) {
    request_id_ = NextId();
    request_ = MakeIq(type, to, request_id_);
    return *request_;
}

XmlElement& RequestTask::MakeQuery(std::string_view type, const Jid& to, Fields children) {
    XmlElement& query = MakePacket(type, to).AddElement(query_name_);
    for (const auto& [name, text] : children) query.AddElement(name, text);
    return query;
}

std::string RequestTask::ErrorText(const XmlElement& iq, std::string_view default_text) const {
    const XmlElement* const error = iq.FirstNamed(QName(query_name_.Namespace(), "error"));
    return error ? error->BodyText() : std::string(default_text);
}

bool RequestTask::IsFinalRejection(const XmlElement& iq) {
    const XmlElement& error = ChildNamed(iq, QN_ERROR);
    return (error.Attr(QN_CODE) == "400" || error.Attr(QN_CODE) == "406") && error.Attr(QN_TYPE) != "wait";
}

int RequestTask::ProcessStart() {
    return request_ && SendStanza(*request_) == RESULT_OK ? STATE_RESPONSE : STATE_ERROR;
}

int RequestTask::ProcessResponse() { return is_answered_ ? STATE_DONE : STATE_BLOCKED; }

int RequestTask::OnTimeout() {
    if (reply_handler && reply_handler->expired()) return STATE_DONE;
    if (!keeps_login_without_reply) {
        if (login_context().on_request_timeout) login_context().on_request_timeout(this);
        return STATE_DONE;
    }
    if (!is_reply_late_) OnNoReply();
    is_reply_late_ = true;
    return reply_handler ? STATE_BLOCKED : STATE_DONE;  // A repeated request keeps waiting for a late reply.
}

void RequestTask::OnNoReply() { DeliverRecord(false, *MakeIq(STR_ERROR, JID_EMPTY, request_id_)); }

MessageSubject RequestTask::RequestSubject() const {
    return Jid(request_->Attr(QN_TO)).node().empty() ? MessageSubject::Account : MessageSubject::Game;
}

// A reply may come from another sender than the receiver of the request. For example, a request to join is sent to the
// server, but a table replies. A reply that IsFromGame() rejects is accepted only from the receiver of the request.
bool RequestTask::HandleStanza(const XmlElement& stanza) {
    if (is_answered_ || request_id_.empty() || !MatchResponseIqFromArbitrary(stanza, JID_EMPTY, request_id_))
        return false;
    if (!login_context().IsFromGame(stanza, RequestSubject()) &&
        Jid(stanza.Attr(QN_FROM)) != Jid(request_->Attr(QN_TO))) {
        LogIgnoredSender(stanza);
        return false;
    }
    is_answered_ = true;
    Wake();
    DeliverRecord(stanza.Attr(QN_TYPE) == STR_RESULT, stanza);
    return true;
}

// Returns the mangled name of the class, for example "N10game_tasks14StartPartyTaskE" for game_tasks::StartPartyTask.
// The server sees this name in the request's ID, so the format must not change.
std::string RequestTask::ClassName() const { return typeid(*this).name(); }

}  // namespace buzz
