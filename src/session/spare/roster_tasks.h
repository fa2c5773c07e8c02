#pragma once

#include <string>

#include "session/spare/signal_request_task.h"
#include "xmpp/out_task.h"

// Tasks for the standard contact list (roster) of XMPP. The game does not use it: the server sends the player's friends
// in its own push, see session_pushes.h.
namespace buzz {

enum class RosterOutType { Changed = 0, Removed = 3 };

using RosterItemSignal = sigslot::signal<const Jid& /*contact*/, const std::string& /*subscription*/,
                                         const std::string& /*name*/, const std::string& /*group*/, RosterOutType>;

// Requests the contact list, or adds or removes one contact.
class RosterOutTask : public SignalRequestTask {
public:
    RosterOutTask() : SignalRequestTask(Constants::ns_roster(), "roster") {}

    RosterItemSignal SignalItem;
    sigslot::signal<> SignalListComplete;
    sigslot::signal<const Jid&, bool /*add*/, RosterOutType> SignalAcknowledged;
    sigslot::signal<> SignalFailed;
    sigslot::signal<RosterOutType> SignalAddFailed;

    XmppResult Send();
    XmppResult SendRequest(const Jid& contact, bool add, const std::string& name);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;
    void OnNoReply() override { SignalFailed(); }

    Jid contact_;
    bool add_ = false;
};

// Asks a user to add a contact to the user's own contact list.
class SubscriptionOutTask : public OutTask {
public:
    explicit SubscriptionOutTask(talk_base::TaskParent* client) : OutTask(client) {}
    XmppResult Send(const Jid& to, const std::string& contact);
};

// Receives changes of the contact list. Accepts only changes that come from the server, so that no other player can
// edit the list.
class SubscriptionPushTask : public XmppTask {
public:
    explicit SubscriptionPushTask(talk_base::TaskParent* client) : XmppTask(client, XmppEngine::HL_TYPE) {}

    RosterItemSignal SignalItem;

private:
    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
};

}  // namespace buzz
