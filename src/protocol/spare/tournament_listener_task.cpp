/*
 * Turns a tournament push into a record. A push has no success flag, so the error text travels
 * beside the event's fields and the receiver must check it.
 */
#include "protocol/spare/tournament_listener_task.h"

using buzz::XmlElement;

namespace game_tasks {

EventInfoStruct TournamentListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .eventId = query.TextNamed("eventid"),
        .eventUrl = query.TextNamed("eventurl"),
        .eventThumbnailUrl = query.TextNamed("eventthumb"),
        .eventBackgroundUrl = query.TextNamed("eventbg"),
        .error = query.TextNamed("error"),
    };
}

}  // namespace game_tasks
