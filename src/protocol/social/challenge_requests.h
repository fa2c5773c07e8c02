#pragma once

#include <string>
#include <vector>

#include "protocol/social/challenges.h"
#include "protocol/xmpp_notifier_task.h"

// Requests about invitations, and about the tables at which friends are playing. Each task runs on the XMPP thread
// until the reply arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

class GetGameInvitationsTask : public buzz::XmppNotifierTask<OfflineInvitations> {
public:
    GetGameInvitationsTask() : XmppNotifierTask("yarvel:iq:invitations") {}
    void GetGameInvitations(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    OfflineInvitations ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Invites friends to a table.
class GameChallengeTask : public buzz::XmppOutcomeTask<FriendChallengeStruct> {
public:
    GameChallengeTask() : XmppOutcomeTask("yarvel:iq:invitefriend", "An error occurred while sending game request.") {}
    void SendGameChallenge(const buzz::Jid& table, const std::vector<std::string>& friends);
};

// Accepts or rejects an invitation.
class GameChallengeReplyTask : public buzz::XmppNotifierTask<FriendChallengeReplyStruct> {
public:
    GameChallengeReplyTask() : XmppNotifierTask("yarvel:iq:invitereply") {}
    void ReplyGameChallenge(const buzz::Jid& table, bool accept, const std::string& password,
                            const std::string& inviter, const std::string& source);

private:
    FriendChallengeReplyStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Requests the tables at which the given players are sitting.
class HeadToHeadChallengeListNotifierTask : public buzz::XmppNotifierTask<HeadToHeadChallengeInfo> {
public:
    HeadToHeadChallengeListNotifierTask() : XmppNotifierTask("yarvel:iq:get:playertableinfo") {}
    void sendOnlinePlayersList(const buzz::Jid& game_server, const std::vector<std::string>& players);

private:
    HeadToHeadChallengeInfo ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
