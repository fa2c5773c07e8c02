/*
 * Declares a request that hands a device token to the server and reports the outcome through
 * signals. An answer leads to SignalTokenStored or SignalTokenRefused. A missing answer leads to
 * SignalTaskTimeout of the base class, because OnNoReply is not overridden here.
 */
#pragma once

#include <string>

#include "session/spare/signal_request_task.h"

namespace buzz {

// Sends the server a token that identifies this device.
class SetDeviceTokenTask : public SignalRequestTask {
public:
    SetDeviceTokenTask() : SignalRequestTask("jabber:iq:deviceid", "SetDeviceTokenTask") {}
    sigslot::signal<> SignalTokenRefused;
    sigslot::signal<> SignalTokenStored;

    XmppResult SendSetDeviceToken(const std::string& token);

private:
    void DeliverRecord(bool ok, const XmlElement&) override {
        if (ok) {
            SignalTokenStored();
        } else {
            SignalTokenRefused();
        }
    }
};

}  // namespace buzz
