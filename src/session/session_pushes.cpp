/*
 * Turns the packets of the session's own pushes into plain records for the handlers that
 * SessionMessages registers. Each ExtractFromPacket() looks up the children of the query element
 * by name and copies their text, so the record can outlive the packet.
 */
#include "session/session_pushes.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace talk_common {

DeeplinkData ProcessDeeplinkTask::ExtractFromPacket(const XmlElement& iq) {
    return {QueryElement(iq).TextNamed("deeplink")};
}

AdminMessageInfo GameAdminMessageListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .type = query.TextNamed("type"),
        .heading = query.TextNamed("heading"),
        .subheading = query.TextNamed("subheading"),
        .positivebtn = query.TextNamed("positivebtn"),
        .negativebtn = query.TextNamed("negativebtn"),
        .message = query.TextNamed("message"),
        .offer = query.TextNamed("offer"),
        .action_url = query.TextNamed("action_url"),
        .today = buzz::NumberNamed(query, "today"),
        .time_left = buzz::NumberNamed<std::int64_t>(query, "time_left"),
        .loyalty_bonus = buzz::ReadLoyaltyBonus(query),
    };
}

}  // namespace talk_common

namespace buzz {

// Flags depend on whether an element is present, not on its text. An empty vcard element gives
// has_no_vcard = false, and a missing one gives true.
FriendInfoStrct FriendsInfoTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    const auto read = [](const XmlElement& player) -> FriendInfo {
        return {
            .name = player.TextNamed("name"),
            .fb_id = player.TextNamed("fb_id"),
            .jabber_id = player.TextNamed("jabber_id"),
            .vcard = player.TextNamed("vcard"),
            .status = player.TextNamed("status"),
            .money = player.TextNamed("money"),
            .has_no_vcard = !player.FirstNamed("vcard"),
        };
    };
    return {.friends = ReadAllNamed(query, "friend", read), .end = query.FirstNamed("end") != nullptr};
}

// A packet of any type but "set" gives an empty string, and its query is not read.
std::string GameFBPostListenerTask::ExtractFromPacket(const XmlElement& iq) {
    return iq.Attr(QN_TYPE) == STR_SET ? QueryElement(iq).TextNamed("post") : "";
}

}  // namespace buzz
