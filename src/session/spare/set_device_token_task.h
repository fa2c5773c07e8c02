#pragma once

#include <string>

#include "session/push_token_requests.h"

namespace buzz {

// Tells the server a token that stands for the device, whatever its platform.
class SetDeviceTokenTask : public TokenRequestTask {
public:
    SetDeviceTokenTask() : TokenRequestTask("jabber:iq:deviceid", "SetDeviceTokenTask") {}
    XmppResult SendSetDeviceToken(const std::string& token);
};

}  // namespace buzz
