#pragma once

#include <string>
#include <vector>

#include "protocol/game/tables.h"
#include "protocol/xmpp_notifier_task.h"

// Requests to join a table, to bid, to stay for the next game, and to leave. Each task runs on the XMPP thread until
// the reply arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

// Requests a seat at a table. The callback receives the ID of the table, or the reason for a rejection. If the player
// gets the seat, the table also sends its complete state as a push.
class JoinPublicGameTask : public buzz::XmppNotifierTask<std::string> {
public:
    JoinPublicGameTask() : XmppNotifierTask("yarvel:iq:jointable") {}
    // `type` is the type of the game. `id` is the code of a party or tournament, the ID of a table, or "". If `type` is
    // empty, `id` can only be the ID of a table or "".
    void JoinPublicGame(const buzz::Jid& game_server, const std::string& id, const std::string& type);

private:
    buzz::MessageSubject RequestSubject() const override { return buzz::MessageSubject::Game; }
    std::string ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class LeaveGameTask : public buzz::XmppNotifierTask<LeaveTableStruct> {
public:
    LeaveGameTask() : XmppNotifierTask("yarvel:iq:leavetable") {}
    void LeaveGame(const buzz::Jid& table) { MakeQuery(buzz::STR_SET, table); }

private:
    LeaveTableStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Sends the player's bids on the offered categories.
class YarvelBidCategoriesTask : public buzz::XmppOutcomeTask<YarvelSendBidsInfoStruct> {
public:
    YarvelBidCategoriesTask() : XmppOutcomeTask("yarvel:iq:bid", "Bid Error! Please try again") {}
    void sendBids(const buzz::Jid& table, const std::vector<YarvelCategoryBids>& bids, bool user_triggered);
};

// Tells the table whether the player stays for the next game.
class NextRoundNotifierTask : public buzz::XmppNotifierTask<StandUpTableStruct> {
public:
    NextRoundNotifierTask() : XmppNotifierTask("yarvel:iq:nextround") {}
    // `player_state` is "online" if the player stays, otherwise "offline". `version` is the version of the application.
    void standUpGame(const buzz::Jid& table, const std::string& player_state, const std::string& version) {
        MakeQuery(buzz::STR_SET, table, {{"player_state", player_state}, {"version", version}});
    }

private:
    StandUpTableStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
