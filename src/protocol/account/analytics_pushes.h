#pragma once

#include "protocol/account/analytics.h"
#include "protocol/xmpp_listener_task.h"

// What the server wants the events reported with. The analytics start the listener at each login, on the XMPP thread,
// and get its record on the main thread.

namespace talk_common {

class AnalyticsParameterTask : public buzz::XmppListenerTask<AnalyticsParameter> {
public:
    AnalyticsParameterTask() : XmppListenerTask("game:iq:analyticsparameters") {}

private:
    AnalyticsParameter ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
