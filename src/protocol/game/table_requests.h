#pragma once

#include <string>
#include <vector>

#include "protocol/game/tables.h"
#include "protocol/xmpp_notifier_task.h"

// Sitting down at a table, bidding, staying and leaving. Each task lives on the XMPP thread until its reply, whose
// record goes to the main thread.

namespace game_tasks {

// Asks for a seat. The reply is the table's id, or why there is none; the table then sends its own description.
class JoinPublicGameTask : public buzz::XmppNotifierTask<std::string> {
public:
    JoinPublicGameTask() : XmppNotifierTask("yarvel:iq:jointable") {}
    // `type` is the kind of game, `id` a party's code; without a type `id` is a table.
    void JoinPublicGame(const buzz::Jid& game_server, const std::string& id, const std::string& type);

private:
    buzz::Subject About() const override { return buzz::Subject::Game; }
    std::string ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class LeaveGameTask : public buzz::XmppNotifierTask<LeaveTableStruct> {
public:
    LeaveGameTask() : XmppNotifierTask("yarvel:iq:leavetable") {}
    void LeaveGame(const buzz::Jid& table) { MakeQuery(buzz::STR_SET, table); }

private:
    LeaveTableStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Bids on the categories on offer.
class YarvelBidCategoriesTask : public buzz::XmppOutcomeTask<YarvelSendBidsInfoStruct> {
public:
    YarvelBidCategoriesTask() : XmppOutcomeTask("yarvel:iq:bid", "Bid Error! Please try again") {}
    void sendBids(const buzz::Jid& table, const std::vector<YarvelCategoryBids>& bids, bool user_triggered);
};

// Tells whether the player stays for the next game.
class NextRoundNotifierTask : public buzz::XmppNotifierTask<StandUpTableStruct> {
public:
    NextRoundNotifierTask() : XmppNotifierTask("yarvel:iq:nextround") {}
    // `player_state` is "online" when staying, else "offline"; `version` is the application's.
    void standUpGame(const buzz::Jid& table, const std::string& player_state, const std::string& version) {
        MakeQuery(buzz::STR_SET, table, {{"player_state", player_state}, {"version", version}});
    }

private:
    StandUpTableStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
