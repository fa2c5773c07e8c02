#pragma once

#include "protocol/social/leaderboards.h"
#include "protocol/xmpp_notifier_task.h"

// The leaderboards. Each task lives on the XMPP thread until its reply, whose record goes to the main thread.

namespace game_tasks {

// How the player's friends do, and all players.
class YarvelGetLeaderBoardTask : public buzz::XmppNotifierTask<YarvelLeaderBoardInfo> {
public:
    YarvelGetLeaderBoardTask() : XmppNotifierTask("yarvel:iq:leaderboard") {}
    void GetLeaderBoard(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    YarvelLeaderBoardInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// All players only.
class YarvelGetGlobalLeaderboardTask : public buzz::XmppNotifierTask<YarvelLeaderBoardInfo> {
public:
    YarvelGetGlobalLeaderboardTask() : XmppNotifierTask("yarvel:iq:globalleaderboard") {}
    void GetGlobalLeaderBoard(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    YarvelLeaderBoardInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
