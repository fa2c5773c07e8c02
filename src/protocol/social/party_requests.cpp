#include "protocol/social/party_requests.h"

using buzz::XmlElement;

namespace game_tasks {

PartyConfigStruct SetPartyConfigTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "An error occurred while setting party name.")};
    const XmlElement& query = Query(iq);
    return {
        .sender = buzz::BareSender(iq),
        .partyName = query.TextNamed("party_name"),
        .nearBy = query.TextNamed("near_by"),
    };
}

ExtendPartyStartTimeStruct ExtendPartyStartTimeTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "An error occurred while leaving table.")};
    const XmlElement& query = Query(iq);
    return {
        .extendTime = buzz::TextNamed(query, "extendtime", "0"),
        .timeToStart = std::to_string(buzz::NumberNamed(query, "timetostart") / 1000),
        .sender = buzz::BareSender(iq),
    };
}

}  // namespace game_tasks
