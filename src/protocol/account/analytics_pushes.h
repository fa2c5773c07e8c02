#pragma once

#include "protocol/account/analytics.h"
#include "protocol/xmpp_listener_task.h"

// The push with data for analytics events. The listener runs on the XMPP thread as long as the player is logged in, and
// passes the content of each push to the main thread.

namespace talk_common {

class AnalyticsParameterTask : public buzz::XmppListenerTask<AnalyticsParameter> {
public:
    AnalyticsParameterTask() : XmppListenerTask("game:iq:analyticsparameters") {}

private:
    AnalyticsParameter ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
