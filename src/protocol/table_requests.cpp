/*
 * Builds the request for a seat, and takes the table's address from the sender of the reply
 * instead of its content.
 */
#include "protocol/table_requests.h"

using buzz::XmlElement;

namespace game_tasks {

void JoinPublicGameTask::JoinPublicGame(const buzz::Jid& game_server, const std::string& id, const std::string& type) {
    XmlElement& query = MakeQuery(buzz::STR_SET, game_server);
    // The ID goes into "tableid" or "game_id", never both, depending on whether there is a type.
    if (type.empty() && !id.empty()) query.AddElement("tableid", id);
    query.AddElement("type", type);
    if (!type.empty() && !id.empty()) query.AddElement("game_id", id);
}

std::string JoinPublicGameTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return ErrorText(iq);
    // A reply without the `query` element gives "", just like a rejection without an error text.
    return iq.FirstNamed(query_name_) ? buzz::BareSender(iq) : "";
}

}  // namespace game_tasks
