/*
 * Reads and edits the XMPP contact list and reports its items through signals. RosterOutTask sends
 * either a list request or one change, and DeliverRecord tells them apart by the reply and by the
 * contact that SendRequest stored. SubscriptionPushTask works in two steps: HandleStanza claims
 * and queues a push, and ProcessStart acknowledges it and emits its items. Both tasks share
 * EmitItem.
 */
#include "session/spare/roster_tasks.h"

#include <utility>

#include "xmpp/spare/constants.h"

namespace buzz {

namespace {

// A removed contact is reported with an empty group, even if the item names one.
void EmitItem(const RosterItemSignal& signal, const XmlElement& item, RosterOutType type) {
    signal(Jid(item.Attr(QN_JID)), item.Attr(QN_SUBSCRIPTION), item.Attr(QN_NAME),
           type == RosterOutType::Removed ? "" : item.TextNamed(QN_ROSTER_GROUP), type);
}

}  // namespace

XmppResult RosterOutTask::Send() {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_GET, JID_EMPTY);
    return RESULT_OK;
}

XmppResult RosterOutTask::SendRequest(const Jid& contact, bool add, const std::string& name) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    XmlElement& item = MakeQuery(STR_SET, JID_EMPTY).AddElement(QN_ROSTER_ITEM);
    // The resource is dropped, because a roster entry stands for the account and not for one of
    // its connections.
    item.SetAttr(QN_JID, contact.BareJid().Str());
    // XMPP has no separate removal request: a set with the subscription "remove" deletes the
    // entry.
    if (!add) item.SetAttr(QN_SUBSCRIPTION, STR_REMOVE);
    if (!name.empty()) item.SetAttr(QN_NAME, name);
    // Stored for DeliverRecord, since the reply to a change need not repeat the contact. Send()
    // leaves both fields at their defaults.
    contact_ = contact;
    add_ = add;
    return RESULT_OK;
}

void RosterOutTask::DeliverRecord(bool ok, const XmlElement& iq) {
    if (!ok) {
        // Because add_ is false by default, a failed list request and a failed removal both end in
        // SignalFailed.
        if (add_) {
            SignalAddFailed(RosterOutType::Changed);
        } else {
            SignalFailed();
        }
    } else if (iq.FirstNamed(query_name_)) {
        for (const XmlElement& item : QueryElement(iq).ChildrenNamed(QN_ROSTER_ITEM)) {
            EmitItem(SignalItem, item, RosterOutType::Changed);
        }
        // Comes after the last item, and also when the list is empty.
        SignalListComplete();
    } else if (contact_.IsValid()) {
        // Reached when a successful reply has no query, as after a change. Without a valid contact
        // no signal is emitted.
        SignalAcknowledged(contact_, add_, add_ ? RosterOutType::Changed : RosterOutType::Removed);
    }
}

XmppResult SubscriptionOutTask::Send(const Jid& to, const std::string& contact) {
    auto iq = MakeIq(STR_SET, to, "ADD");
    iq->AddElement(QN_ROSTER_QUERY).AddElement(QN_ROSTER_ITEM).SetAttr(QN_JID, contact);
    return SetStanza(std::move(iq));
}

bool SubscriptionPushTask::HandleStanza(const XmlElement& stanza) {
    if (!MatchRequestIq(stanza, STR_SET, QN_ROSTER_QUERY) || !MatchStanzaFrom(stanza, JID_EMPTY)) return false;
    // Only queues the push. The signals follow from ProcessStart.
    QueueStanza(stanza);
    return true;
}

int SubscriptionPushTask::ProcessStart() {
    const XmlElement* const push = NextStanza();
    if (!push) return STATE_BLOCKED;
    // The acknowledgement goes out before the items are reported. If it cannot be sent, the task
    // ends in an error and these items are not emitted.
    if (SendStanza(*MakeIq(STR_RESULT, JID_EMPTY, push->Attr(QN_ID))) != RESULT_OK) return STATE_ERROR;
    for (const XmlElement& item : ChildNamed(*push, QN_ROSTER_QUERY).ChildrenNamed(QN_ROSTER_ITEM)) {
        const bool removed = item.Attr(QN_SUBSCRIPTION) == STR_REMOVE;
        EmitItem(SignalItem, item, removed ? RosterOutType::Removed : RosterOutType::Changed);
    }
    // Runs this step again until the queue is empty: with two queued pushes, two passes handle
    // them and the third blocks.
    return STATE_START;
}

}  // namespace buzz
