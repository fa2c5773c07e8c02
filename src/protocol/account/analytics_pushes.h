#pragma once

#include "protocol/account/analytics.h"
#include "protocol/xmpp_listener_task.h"

namespace talk_common {

class AnalyticsParameterTask : public buzz::XmppListenerTask<AnalyticsParameter> {
public:
    AnalyticsParameterTask() : XmppListenerTask("game:iq:analyticsparameters") {}

private:
    AnalyticsParameter ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
