/*
 * Reads the replies about account deletion and tournament registration into records, each with its
 * own way of reporting a failure.
 */
#include "protocol/account/account_requests.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

AccountDeletionRequest DeleteAccountRequestNotifierTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    AccountDeletionRequest reply;
    if (ok) {
        reply = buzz::ReadAccountDeletion(query);
        reply.message1 = query.TextNamed("message1");
        reply.message2 = query.TextNamed("message2");
        reply.heading1 = query.TextNamed("heading1");
        reply.heading2 = query.TextNamed("heading2");
        reply.button1 = buzz::ReadButtons(query, "button1");
    } else {
        reply.error = ErrorText(iq);
    }
    // Read for failed replies too, so the receiver gets the flag along with the error.
    reply.reject = buzz::FlagNamed(query, "reject");
    return reply;
}

// Reads the same fields whether or not the request succeeded. The registration flag defaults to
// true, and a text other than "true", such as "1", makes it false.
TournamentRegistrationInfoStruct TournamentRegistrationNotifierTask::ExtractFromPacket(bool, const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .tour_id = query.TextNamed("tour_id"),
        .error = query.TextNamed("error"),
        .reply = query.TextNamed("reply"),
        .media_link = query.TextNamed("media_link"),
        .registration = buzz::TextNamed(query, "registration", "true") == "true",
    };
}

}  // namespace game_tasks
