#pragma once

#include "protocol/store/store.h"
#include "protocol/xmpp_listener_task.h"

// The store's offer to a player who has run out, and the pictures of its products. Their listeners live on the XMPP
// thread for a whole login and hand each record to the main thread.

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
