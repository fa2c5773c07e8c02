/*
 * Turns two kinds of pushes into records: invitations, and replies to the player's own
 * invitations. Fields that are missing in the query become empty texts.
 */
#include "protocol/social/challenge_pushes.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

GameChallengeStruct GameChallengeListenerTask::ExtractFromPacket(const XmlElement& iq) {
    GameChallengeStruct invitation = buzz::ReadInvitation(QueryElement(iq));
    // This push names the ID `table_id`, but the list read by GetGameInvitationsTask names it
    // `tableid`.
    invitation.tableId = QueryElement(iq).TextNamed("table_id");
    invitation.popupMessage = QueryElement(iq).TextNamed("popup_msg");
    invitation.entryKey = QueryElement(iq).TextNamed("entry_key");
    return invitation;
}

InvitationResponseStruct InvitationReplyListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .playerId = query.TextNamed("playerid"),
        .reply = query.TextNamed("invitation_reply"),
    };
}

}  // namespace game_tasks
