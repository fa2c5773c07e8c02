/*
 * Builds requests about promotions, invitations, chat blocking, leaderboards and prepared
 * messages, and converts their replies into structs. The request methods fill the query first, and
 * ExtractFromPacket runs once an answer is there. The tasks treat failure differently: some return
 * an empty record, the leaderboard returns an error text, and the chat action still names the
 * sender. Callers therefore have to look at the success flag as well as the data.
 */
#include "session/spare/social_requests.h"

#include "protocol/record_readers.h"

namespace buzz {

XmppResult GamePromotionsTask::GetPromotionalGames(const Jid& to, const std::string& platform) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_GET, to, {{"platform", platform}});
    return RESULT_OK;
}

// Ignores the success flag and collects the app elements of the query, so a query without them
// gives an empty list.
std::vector<PromotionalGame> GamePromotionsTask::ExtractFromPacket(bool, const XmlElement& iq) {
    return ReadAllNamed(QueryElement(iq), "app", [](const XmlElement& app) -> PromotionalGame {
        return {
            .name = app.TextNamed("name"),
            .imageurl = app.TextNamed("imageurl"),
            .applink = app.TextNamed("applink"),
        };
    });
}

void FacebookInvitationTask::SendFacebookInvitation(const std::vector<std::string>& players,
                                                    const std::string& requestid, const Jid& to) {
    XmlElement& query = MakeQuery(STR_GET, to);
    for (const std::string& player : players) query.AddElement("player", player);
    query.AddElement("requestid", requestid);
    // Kept because the task's result is this id and not something read from the reply.
    requestid_ = requestid;
}

}  // namespace buzz

using buzz::XmlElement;

namespace talk_common {

void GameChatActionsTask::performChatActionFor(const buzz::Jid& to, const std::string& playerid,
                                               const std::string& action) {
    XmlElement& query = MakeQuery(buzz::STR_SET, to, {{"playerid", playerid}});
    // The action itself becomes the element name. With any other action the query carries only the
    // player id.
    if (action == "block" || action == "unblock") query.AddElement(action);
}

std::optional<GameChatActionStruct> GameChatActionsTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // The sender is filled in before the check, so a failure still tells who answered, with player
    // id and action left empty.
    GameChatActionStruct done{.sender = buzz::BareSenderJid(iq)};
    if (!ok) return done;
    // A successful answer without the query gives nullopt, unlike a failure, which gives a record.
    if (!iq.FirstNamed(query_name_)) return {};
    const XmlElement& query = QueryElement(iq);
    done.playerid = query.TextNamed("playerid");
    for (const char* const action : {"block", "unblock"}) {
        // If both elements are present, "unblock" wins because it is tested last. If neither is,
        // the action stays empty.
        if (query.FirstNamed(action)) done.action = action;
    }
    return done;
}

void GetLeaderBoardTask::GetLeaderBoard(const buzz::Jid& to) { MakeQuery(buzz::STR_GET, to); }

LeaderBoardInfo GetLeaderBoardTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // On failure only the error is set and the list stays empty. On success only the list is set.
    if (!ok) return {.error = ErrorText(iq, "Error retrieving leaderboard")};
    return {.leaders = buzz::ReadAllNamed(QueryElement(iq), "leader", buzz::ReadLeader)};
}

void GetPdmsTask::GetPdms(const buzz::Jid& to) { MakeQuery(buzz::STR_GET, to); }

GamePdmsStruct GetPdmsTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {};
    // Gives one message for each pdm element, in a struct with a single member.
    return {buzz::TextsNamed(QueryElement(iq), "pdm")};
}

}  // namespace talk_common
