#include "protocol/spare/tournament_listener_task.h"

using buzz::XmlElement;

namespace game_tasks {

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
