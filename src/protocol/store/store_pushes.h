#pragma once

#include "protocol/store/store.h"
#include "protocol/xmpp_listener_task.h"

// Pushes with special offers for players who have run out of something, and with the pictures of products. The
// listeners run on the XMPP thread during the whole login and pass each record to the main thread.

namespace game_tasks {

class PaywallReceivedListenerTask : public buzz::XmppListenerTask<PaywallInfoStruct> {
public:
    PaywallReceivedListenerTask() : XmppListenerTask("quobi:game:paywallinfo") {}

private:
    PaywallInfoStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class ProductIdUrlListenenerTask : public buzz::XmppListenerTask<ProductIdUrlInfo> {
public:
    ProductIdUrlListenenerTask() : XmppListenerTask("game:iq:producturls") {}

private:
    ProductIdUrlInfo ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
