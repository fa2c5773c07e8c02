#pragma once

#include "protocol/store/store.h"
#include "protocol/xmpp_listener_task.h"

// Two kinds of pushes: special offers for players who have run out of something, such as power-ups, and the pictures of
// products. The listeners run on the XMPP thread as long as the player is logged in, and pass the content of each push
// to the main thread.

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
