/*
 * Builds the two queries about the player's seat and turns each reply into a plain struct.
 */
#include "session/active_table_requests.h"

using buzz::XmlElement;

namespace talk_common {

void CheckActiveGameTask::GetActiveTable(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

ActiveGameCheckStruct CheckActiveGameTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // Sets only the error, so `table` stays an empty JID after a failure.
    if (!ok) return {.error = query.TextNamed("error")};
    return {.table = buzz::Jid(query.TextNamed("table"))};
}

void JoinActiveGameTask::JoinActiveTable(const buzz::Jid& table, const std::string& choice) {
    MakeQuery(buzz::STR_GET, table, {{"choice", choice}});
}

JoinActiveGameStruct JoinActiveGameTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    // The table itself sends the reply, so the sender without its resource is the table. This
    // holds for a failed request too.
    return {
        .table = buzz::Jid(iq.Attr(buzz::QN_FROM)).BareJid(),
        .choice = QueryElement(iq).TextNamed("choice"),
        .error = ok ? "" : ErrorText(iq),
    };
}

}  // namespace talk_common
