/*
 * Fills in the requests about invitations and tables, and reads their replies. The sending methods
 * add children to the query that MakeQuery returns, and ExtractFromPacket later turns the reply
 * into a record. If a request fails, the record contains an error text, and GameChallengeReplyTask
 * also works out whether the player was rejected.
 */
#include "protocol/social/challenge_requests.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

OfflineInvitations GetGameInvitationsTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "Error retrieving game requests")};
    return {.invitations = buzz::ReadAllNamed(QueryElement(iq), "invitation", [](const XmlElement& element) {
                GameChallengeStruct invitation = buzz::ReadInvitation(element);
                invitation.tableId = element.TextNamed("tableid");
                return invitation;
            })};
}

void GameChallengeTask::SendGameChallenge(const buzz::Jid& table, const std::vector<std::string>& friends) {
    // Each friend gets a separate `user` element. An empty list still creates the query, but
    // without users.
    XmlElement& query = MakeQuery(buzz::STR_SET, table);
    for (const std::string& id : friends) {
        XmlElement& user = query.AddElement("user");
        user.AddElement("id", id);
        user.AddElement("source", "Facebook");
    }
}

void GameChallengeReplyTask::ReplyGameChallenge(const buzz::Jid& table, bool accept, const std::string& password,
                                                const std::string& inviter, const std::string& source) {
    XmlElement& query = MakeQuery(buzz::STR_SET, table);
    // A rejection is a query without children: the absence of `accept` distinguishes it, and the
    // password, source and inviter are not sent.
    if (!accept) return;
    query.AddElement("accept", "yes");
    if (!password.empty()) query.AddElement("table_invite_password", password);
    query.AddElement("source", source);
    query.AddElement("invitedfrom", inviter);
}

FriendChallengeReplyStruct GameChallengeReplyTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // The defaults mean success: not rejected, and no error.
    if (ok) return {};
    const std::string error = ErrorText(iq, "An error occurred while sending game request reply.");
    // Looks for `accept` directly in the iq and not inside the query element, although it uses the
    // namespace of the query.
    const XmlElement* const accept = iq.FirstNamed(buzz::QName(query_name_.Namespace(), "accept"));
    // A failed reply whose `accept` is "yes" does not count as a rejection, but its error text is
    // still passed on. Without `accept`, the error text is compared instead, so the default text
    // above counts as a rejection.
    return {.isRejected = (accept ? accept->BodyText() : error) != "yes", .error = error};
}

void HeadToHeadChallengeListNotifierTask::sendOnlinePlayersList(const buzz::Jid& game_server,
                                                                const std::vector<std::string>& players) {
    XmlElement& query = MakeQuery(buzz::STR_SET, game_server);
    for (const std::string& player : players) query.AddElement("playerid", player);
}

HeadToHeadChallengeInfo HeadToHeadChallengeListNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "Error retrieving headtoheadlist")};
    return {.players = buzz::ReadAllNamed(QueryElement(iq), "player", [](const XmlElement& player) {
                return HeadToHeadChallengeStruct{
                    .playerId = player.TextNamed("playerid"),
                    .tableId = player.TextNamed("tableid"),
                    .worstString = player.TextNamed("worststring"),
                    .tableType = player.TextNamed("tabletype"),
                    .gameId = player.TextNamed("gameid"),
                };
            })};
}

}  // namespace game_tasks
