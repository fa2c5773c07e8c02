/*
 * Builds requests to a table or game server and turns the replies into an ID or an error text.
 */
#include "protocol/game/table_requests.h"

using buzz::XmlElement;

namespace game_tasks {

void JoinPublicGameTask::JoinPublicGame(const buzz::Jid& game_server, const std::string& id, const std::string& type) {
    XmlElement& query = MakeQuery(buzz::STR_SET, game_server);
    // The name of the element for the ID depends on the type. With an empty type, the ID "42" is
    // sent as tableid; with a type, it is sent as game_id after the type. The type element is
    // added even if it is empty.
    if (type.empty() && !id.empty()) query.AddElement("tableid", id);
    query.AddElement("type", type);
    if (!type.empty() && !id.empty()) query.AddElement("game_id", id);
}

std::string JoinPublicGameTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return ErrorText(iq);
    // The table itself sends the reply, so its address is the ID. A successful reply without the
    // query gives "".
    return iq.FirstNamed(query_name_) ? buzz::BareSenderJid(iq) : "";
}

LeaveTableStruct LeaveGameTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    return {
        .sender = iq.Attr(buzz::QN_FROM),
        .error = ok ? "" : ErrorText(iq, "An error occurred while leaving table."),
    };
}

void YarvelBidCategoriesTask::sendBids(const buzz::Jid& table, const std::vector<YarvelCategoryBids>& bids,
                                       bool user_triggered) {
    XmlElement& query = MakeQuery(buzz::STR_SET, table);
    for (const YarvelCategoryBids& bid : bids) {
        XmlElement& element = query.AddElement("bid");
        // The flag is repeated in each bid, though it is the same for all.
        element.AddElement("category", bid.category);
        element.AddElement("amount", bid.amount);
        element.AddElement("user_triggered", buzz::FlagText(user_triggered));
    }
}

StandUpTableStruct NextRoundNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    return {
        .sender = iq.Attr(buzz::QN_FROM),
        .error = ok ? "" : ErrorText(iq, "An error occurred while leaving table."),
    };
}

}  // namespace game_tasks
