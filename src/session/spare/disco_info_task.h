#pragma once

#include <string>

#include "session/spare/signal_request_task.h"
#include "xmpp/spare/constants.h"

namespace buzz {

enum class DiscoQueryType {
    Info = 0,
    Items = 1,
    ChangePassword = 2,
    RegistrationForm = 3,
    None = 4,
    Unregister = 5,
};

// Sends discovery queries to an XMPP server. Can also register an account on the server, change its password, or remove
// the account. The first argument of each signal is the sender of the reply.
class DiscoInfoTask : public SignalRequestTask {
public:
    DiscoInfoTask() : SignalRequestTask(NS_IQ_REGISTER, "disco") {}

    sigslot::signal<const Jid&, const std::string& /*username*/, const std::string& /*password*/>
        SignalRegistrationForm;
    sigslot::signal<const Jid&, const std::string& /*condition*/> SignalError;
    sigslot::signal<const Jid&, const std::string& /*condition*/> SignalUnregisterError;
    sigslot::signal<const Jid&> SignalUnregistered;
    sigslot::signal<const Jid&> SignalDone;

    XmppResult Send(DiscoQueryType type, const Jid& to);  // `type` is Info, Items or RegistrationForm.
    XmppResult SendGet(DiscoQueryType type, const Jid& to) { return Send(type, to); }
    XmppResult SendRequest(DiscoQueryType type, const Jid& to, const std::string& username,
                           const std::string& password);
    XmppResult ChangePassword(const Jid& to, const std::string& password);
    XmppResult SendRequestUnregister(const Jid& to);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;
    void OnNoReply() override {}

    DiscoQueryType type_ = DiscoQueryType::None;
};

}  // namespace buzz
