/*
 * Reads the replies to changing a party's settings and to postponing its start. After a success,
 * the sender's bare JID identifies the table. After a failure, the error is set and the sender
 * stays empty.
 */
#include "protocol/social/party_requests.h"

using buzz::XmlElement;

namespace game_tasks {

PartyConfigStruct SetPartyConfigTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "An error occurred while setting party name.")};
    const XmlElement& query = QueryElement(iq);
    return {
        .sender = buzz::BareSenderJid(iq),
        .partyName = query.TextNamed("party_name"),
        .nearBy = query.TextNamed("near_by"),
    };
}

ExtendPartyStartTimeStruct ExtendPartyStartTimeTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, "An error occurred while leaving table.")};
    const XmlElement& query = QueryElement(iq);
    // `timetostart` is divided as an integer, so 90500 becomes "90".
    return {
        .extendTime = buzz::TextNamed(query, "extendtime", "0"),
        .timeToStart = std::to_string(buzz::NumberNamed(query, "timetostart") / 1000),
        .sender = buzz::BareSenderJid(iq),
    };
}

}  // namespace game_tasks
