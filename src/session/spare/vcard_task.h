#pragma once

#include "session/spare/signal_request_task.h"
#include "session/vcard_request.h"

namespace buzz {

// Requests or uploads a standard XMPP vCard. The game uses its own kind of card instead, see vcard_request.h.
class VCardTask : public SignalRequestTask {
public:
    VCardTask() : SignalRequestTask(Constants::ns_vcard(), "vcard") {}

    sigslot::signal<> SignalVCardSet;
    sigslot::signal<const Jid&, bool /*store*/> SignalVCardError;  // emitted if there is no reply in time

    XmppResult SendGet(const Jid& player);
    XmppResult SendSet(const VCardInfoStrt& card);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;
    void OnNoReply() override { SignalVCardError(JID_EMPTY, is_upload_); }

    bool is_upload_ = false;
};

}  // namespace buzz
