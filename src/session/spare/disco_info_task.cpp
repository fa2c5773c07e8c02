/*
 * Sends one discovery or account query per task and turns its reply into a single signal. The
 * sending methods store the kind of query in type_, and DeliverRecord() later chooses the signal
 * from it and from the `ok` flag. They must be called before the task starts, and otherwise return
 * RESULT_BAD_STATE without changing type_.
 */
#include "session/spare/disco_info_task.h"

namespace buzz {

namespace {

// Returns the name of the error condition, such as "conflict".
std::string ErrorCondition(const XmlElement& iq) {
    // The condition is the first child of the error element. The result is empty if there is no
    // child, or if the first one is not an element.
    const XmlChild* const first = ChildNamed(iq, QN_ERROR).FirstChild();
    const XmlElement* const condition = first ? first->AsElement() : nullptr;
    return condition ? std::string(condition->Name().LocalPart()) : "";
}

}  // namespace

XmppResult DiscoInfoTask::Send(DiscoQueryType type, const Jid& to) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    type_ = type;
    XmlElement& iq = MakePacket(STR_GET, to);
    // Any other type matches none of these lines and would leave the packet without a query.
    if (type == DiscoQueryType::Info) iq.AddElement(QN_DISCO_INFO_QUERY);
    if (type == DiscoQueryType::Items) iq.AddElement(QN_DISCO_ITEMS_QUERY);
    if (type == DiscoQueryType::RegistrationForm) iq.AddElement(QN_IQ_REGISTER_QUERY);
    return RESULT_OK;
}

XmppResult DiscoInfoTask::SendRequest(DiscoQueryType type, const Jid& to, const std::string& username,
                                      const std::string& password) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    type_ = type;
    MakeQuery(STR_SET, to, {{"username", username}, {"password", password}});
    return RESULT_OK;
}

XmppResult DiscoInfoTask::ChangePassword(const Jid& to, const std::string& password) {
    // The username comes from the address: for "ann@host" it is "ann".
    return SendRequest(DiscoQueryType::ChangePassword, to, to.node(), password);
}

XmppResult DiscoInfoTask::SendRequestUnregister(const Jid& to) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    type_ = DiscoQueryType::Unregister;
    MakeQuery(STR_SET, to, {{"remove", ""}});
    return RESULT_OK;
}

void DiscoInfoTask::DeliverRecord(bool ok, const XmlElement& iq) {
    const Jid sender(iq.Attr(QN_FROM));
    const bool unregisters = type_ == DiscoQueryType::Unregister;
    if (!ok) {
        (unregisters ? SignalUnregisterError : SignalError)(sender, ErrorCondition(iq));
    } else if (unregisters) {
        SignalUnregistered(sender);
    } else if (type_ == DiscoQueryType::RegistrationForm && iq.FirstNamed(query_name_)) {
        SignalRegistrationForm(sender, QueryElement(iq).TextNamed("username"), QueryElement(iq).TextNamed("password"));
    } else {
        // Also reached by a registration form reply that has no query element.
        SignalDone(sender);
    }
}

}  // namespace buzz
