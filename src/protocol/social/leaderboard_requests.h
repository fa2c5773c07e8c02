#pragma once

#include "protocol/social/leaderboards.h"
#include "protocol/xmpp_notifier_task.h"

// Requests for the leaderboards. Each task runs on the XMPP thread until the reply arrives, and passes the content of
// the reply to the main thread.

namespace game_tasks {

// Requests the leaderboard of the player's friends and the leaderboard of all players.
class YarvelGetLeaderBoardTask : public buzz::XmppNotifierTask<YarvelLeaderBoardInfo> {
public:
    YarvelGetLeaderBoardTask() : XmppNotifierTask("yarvel:iq:leaderboard") {}
    void GetLeaderBoard(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    YarvelLeaderBoardInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Requests only the leaderboard of all players.
class YarvelGetGlobalLeaderboardTask : public buzz::XmppNotifierTask<YarvelLeaderBoardInfo> {
public:
    YarvelGetGlobalLeaderboardTask() : XmppNotifierTask("yarvel:iq:globalleaderboard") {}
    void GetGlobalLeaderBoard(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    YarvelLeaderBoardInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
