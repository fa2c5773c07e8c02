#pragma once

#include "protocol/game/bids.h"
#include "protocol/xmpp_listener_task.h"

// Pushes about the bidding at a table: the offered categories, the players who have bid, and the result. The listeners
// run on the XMPP thread as long as the player is logged in, and pass the content of each push to the main thread.

namespace game_tasks {

class BiddingCategoriesListenerTask : public buzz::XmppListenerTask<YarvelBiddingCategory> {
public:
    BiddingCategoriesListenerTask() : XmppListenerTask("yarvel:iq:broadcast:bidcategory", buzz::MessageSubject::Game) {}

private:
    YarvelBiddingCategory ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class YarvelBidReceivedListenerTask : public buzz::XmppListenerTask<YarvelBidReceived> {
public:
    YarvelBidReceivedListenerTask() : XmppListenerTask("yarvel:iq:broadcast:received", buzz::MessageSubject::Game) {}

private:
    YarvelBidReceived ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class YarvelFinalCategoriesListenerTask : public buzz::XmppListenerTask<YarvelFinalCategories> {
public:
    YarvelFinalCategoriesListenerTask()
        : XmppListenerTask("yarvel:iq:broadcast:finalcategory", buzz::MessageSubject::Game) {}

private:
    YarvelFinalCategories ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
