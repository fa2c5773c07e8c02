/*
 * Builds a seat update from a push; the sender comes from the stanza itself, the other fields from
 * its query.
 */
#include "protocol/table_pushes.h"

using buzz::XmlElement;

namespace game_tasks {

SeatUpdate SeatUpdateListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = Query(iq);
    return {
        .leave = query.TextNamed("leave"),
        .sender = iq.Attr(buzz::QN_FROM),
        .tableOwner = query.TextNamed("table_owner"),
    };
}

}  // namespace game_tasks
