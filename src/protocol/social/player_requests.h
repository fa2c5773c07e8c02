#pragma once

#include <string>
#include <vector>

#include "protocol/game/relearning.h"
#include "protocol/social/players.h"
#include "protocol/xmpp_notifier_task.h"

// Requests for the profiles, vCards and pictures of players, and for the statistics of the player's knowledge meter.
// Each task runs on the XMPP thread until the reply arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

class GetPlayerInfoTask : public buzz::XmppNotifierTask<YarvelPlayerStruct> {
public:
    GetPlayerInfoTask() : XmppNotifierTask("yarvel:iq:playerinfo") {}
    // `to` is the current table, or the game server if there is no current table.
    void GetPlayerInfo(const buzz::Jid& to, const std::string& player_id) {
        MakeQuery(buzz::STR_SET, to, {{"player", player_id}});
    }

private:
    YarvelPlayerStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Requests the vCards of players, for a web page in the game.
class GetVcardForIdNotifierTask : public buzz::XmppNotifierTask<VcardInfoForWebStruct> {
public:
    GetVcardForIdNotifierTask() : XmppNotifierTask("game:iq:getimageurl_for_web") {}
    void sendIds(const buzz::Jid& game_server, const std::vector<std::string>& ids);

private:
    VcardInfoForWebStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Requests the URL of a player's picture.
class GetImageURLTask : public buzz::XmppNotifierTask<ImageURLStruct> {
public:
    GetImageURLTask() : XmppNotifierTask("game:iq:getimageurl") {}
    // `player` is a JID, or a user ID without a domain.
    void GetImageURL(const buzz::Jid& game_server, const std::string& player);

private:
    ImageURLStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Requests statistics about all answers that the player has given.
class RelearningNotifierTask : public buzz::XmppNotifierTask<RelearningStruct> {
public:
    RelearningNotifierTask() : XmppNotifierTask("yarvel:iq:relearning") {}
    void RelearningNotifier(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    RelearningStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
