#pragma once

#include <string>

#include "session/spare/signal_request_task.h"
#include "xmpp/out_task.h"

// The contact list that XMPP itself has. The game's friends come by a push of its own (session_pushes.h).
namespace buzz {

enum class RosterOutType { Changed = 0, Removed = 3 };

using RosterItemSignal = sigslot::signal<const Jid& /*contact*/, const std::string& /*subscription*/,
                                         const std::string& /*name*/, const std::string& /*group*/, RosterOutType>;

// Fetches the list, or adds or removes one contact.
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
    void Deliver(bool ok, const XmlElement& iq) override;
    void GiveUp() override { SignalFailed(); }

    Jid contact_;
    bool add_ = false;
};

// Tells somebody of a contact.
class SubscriptionOutTask : public OutTask {
public:
    explicit SubscriptionOutTask(talk_base::TaskParent* client) : OutTask(client) {}
    XmppResult Send(const Jid& to, const std::string& contact);
};

// Hears of changes from the server alone: no player may write into another's list.
class SubscriptionPushTask : public XmppTask {
public:
    explicit SubscriptionPushTask(talk_base::TaskParent* client) : XmppTask(client, XmppEngine::HL_TYPE) {}

    RosterItemSignal SignalItem;

private:
    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
};

}  // namespace buzz
