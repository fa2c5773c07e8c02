#pragma once

#include "protocol/account/game_config.h"
#include "protocol/xmpp_notifier_task.h"
#include "talk/clock.h"

// Requests for the game's configuration and the server's time. Each task runs on the XMPP thread until the reply
// arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

class GameConfigTask : public buzz::XmppNotifierTask<GameConfigStruct> {
public:
    GameConfigTask() : XmppNotifierTask("game:iq:getgameconfig") {}
    void AskForGameConfig(const buzz::Jid& game_server) { MakeQuery(buzz::STR_SET, game_server); }

private:
    GameConfigStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class SyncUTCTimeTask : public buzz::XmppNotifierTask<GameTimeSyncStruct> {
public:
    SyncUTCTimeTask() : XmppNotifierTask("game:iq:getgameservertime") {}
    void SyncUTCTime(const buzz::Jid& game_server);

private:
    GameTimeSyncStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;

    const std::uint64_t request_time_ms_ = talk_base::Time();
};

}  // namespace game_tasks
