#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/social/leaderboards.h"
#include "protocol/xmpp_notifier_task.h"

// Requests about promoted games, invitations, blocked players, leaderboards, and prepared chat messages.

struct PromotionalGame {
    std::string name;
    std::string imageurl;
    std::string applink;
};

struct GameChatActionStruct {
    std::string sender;
    std::string playerid;
    std::string action;  // "block" or "unblock"
};

using LeaderInfoStruct = YarvelLeaderInfoStruct;

struct LeaderBoardInfo {
    std::vector<LeaderInfoStruct> leaders;
    std::string error;
};

struct GamePdmsStruct {
    std::vector<std::string> messages;
};

namespace buzz {

class GamePromotionsTask : public XmppNotifierTask<std::vector<PromotionalGame>> {
public:
    GamePromotionsTask() : XmppNotifierTask("game:iq:promotions") {}
    XmppResult GetPromotionalGames(const Jid& to, const std::string& platform);

private:
    std::vector<PromotionalGame> ExtractFromPacket(bool ok, const XmlElement& iq) override;
};

// Tells the server which players were invited through Facebook. The callback receives the id of the invitation, even if
// the server rejects the request.
class FacebookInvitationTask : public XmppNotifierTask<std::string> {
public:
    FacebookInvitationTask() : XmppNotifierTask("game:iq:facebook:invitation") {}
    void SendFacebookInvitation(const std::vector<std::string>& players, const std::string& requestid, const Jid& to);

private:
    std::string ExtractFromPacket(bool, const XmlElement&) override { return requestid_; }

    std::string requestid_;
};

}  // namespace buzz

namespace talk_common {

// Blocks or unblocks the chat with a player.
class GameChatActionsTask : public buzz::XmppNotifierTask<std::optional<GameChatActionStruct>> {
public:
    GameChatActionsTask() : XmppNotifierTask("game:iq:chatactions") {}
    void performChatActionFor(const buzz::Jid& to, const std::string& playerid, const std::string& action);

private:
    std::optional<GameChatActionStruct> ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class GetLeaderBoardTask : public buzz::XmppNotifierTask<LeaderBoardInfo> {
public:
    GetLeaderBoardTask() : XmppNotifierTask("yarvel:iq:leaderboard") {}
    void GetLeaderBoard(const buzz::Jid& to);

private:
    LeaderBoardInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

class GetPdmsTask : public buzz::XmppNotifierTask<GamePdmsStruct> {
public:
    GetPdmsTask() : XmppNotifierTask("game:iq:pdm") {}
    void GetPdms(const buzz::Jid& to);

private:
    GamePdmsStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
