#pragma once

#include <string>

#include "session/signal_request_task.h"

// Tokens by which the server reaches the device. The tasks live on the XMPP thread and tell the answer there, by
// signals.

namespace buzz {

class TokenRequestTask : public SignalRequestTask {
public:
    sigslot::signal<> SignalTokenStored;
    sigslot::signal<> SignalTokenRefused;

protected:
    TokenRequestTask(std::string_view name_space, std::string_view id_word)
        : SignalRequestTask(name_space, id_word, Silence()) {}  // ends the login, as with the game's requests

private:
    void Deliver(bool ok, const XmlElement&) final { ok ? SignalTokenStored() : SignalTokenRefused(); }
};

// Tells the server where to send notifications while the game is not running.
class SetPushTokenTask : public TokenRequestTask {
public:
    SetPushTokenTask() : TokenRequestTask("jabber:iq:devicetoken", "SetPushTokenTask") {}
    XmppResult SendSetPushToken(const std::string& token);  // "" for nowhere
};

}  // namespace buzz
