#pragma once

#include <string>
#include <vector>

#include "protocol/game/relearning.h"
#include "protocol/social/players.h"
#include "protocol/xmpp_notifier_task.h"

// Profiles, cards and pictures of players, and the player's own knowledge meter. Each task lives on the XMPP thread
// until its reply, whose record goes to the main thread.

namespace game_tasks {

class GetPlayerInfoTask : public buzz::XmppNotifierTask<YarvelPlayerStruct> {
public:
    GetPlayerInfoTask() : XmppNotifierTask("yarvel:iq:playerinfo") {}
    // A table is asked for those who sit at it, the game server for others.
    void GetPlayerInfo(const buzz::Jid& to, const std::string& player) {
        MakeQuery(buzz::STR_SET, to, {{"player", player}});
    }

private:
    YarvelPlayerStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Asks for the cards of players, for a web page in the game.
class GetVcardForIdNotifierTask : public buzz::XmppNotifierTask<VcardInfoForWebStruct> {
public:
    GetVcardForIdNotifierTask() : XmppNotifierTask("game:iq:getimageurl_for_web") {}
    void sendIds(const buzz::Jid& game_server, const std::vector<std::string>& ids);

private:
    VcardInfoForWebStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Asks for the link of a player's picture.
class GetImageURLTask : public buzz::XmppNotifierTask<ImageURLStruct> {
public:
    GetImageURLTask() : XmppNotifierTask("game:iq:getimageurl") {}
    // `player` is a JID, or an id without a domain.
    void GetImageURL(const buzz::Jid& game_server, const std::string& player);

private:
    ImageURLStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Asks how the player has answered so far.
class RelearningNotifierTask : public buzz::XmppNotifierTask<RelearningStruct> {
public:
    RelearningNotifierTask() : XmppNotifierTask("yarvel:iq:relearning") {}
    void RelearningNotifier(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    RelearningStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
