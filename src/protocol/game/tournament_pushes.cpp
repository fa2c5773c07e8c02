#include "protocol/game/tournament_pushes.h"

using buzz::XmlElement;

namespace game_tasks {

PaidTournamentStruct RegisteredTournamentListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = Query(iq);
    return {
        .reply = query.TextNamed("reply"),
        .tour_id = query.TextNamed("tour_id"),
        .redirection_url = query.TextNamed("redirection_url"),
        .media_link = query.TextNamed("media_link"),
        .ttl = query.TextNamed("ttl"),
    };
}

EventInfoStruct TournamentListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = Query(iq);
    return {
        .eventId = query.TextNamed("eventid"),
        .eventUrl = query.TextNamed("eventurl"),
        .eventThumb = query.TextNamed("eventthumb"),
        .eventBackground = query.TextNamed("eventbg"),
        .error = query.TextNamed("error"),
    };
}

}  // namespace game_tasks
