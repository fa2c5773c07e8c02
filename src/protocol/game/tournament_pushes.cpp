/*
 * Copies the texts of a registration push into a record without converting them; even the lifetime
 * stays text and must be parsed before use.
 */
#include "protocol/game/tournament_pushes.h"

using buzz::XmlElement;

namespace game_tasks {

PaidTournamentStruct RegisteredTournamentListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .reply = query.TextNamed("reply"),
        .tour_id = query.TextNamed("tour_id"),
        .redirection_url = query.TextNamed("redirection_url"),
        .media_link = query.TextNamed("media_link"),
        .ttl = query.TextNamed("ttl"),
    };
}

}  // namespace game_tasks
