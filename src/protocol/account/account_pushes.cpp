/*
 * Turns the XML of two kinds of push into records, taking the texts from the query element inside
 * the packet.
 */
#include "protocol/account/account_pushes.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

AccountDeletionRequest AccountDeleteRequestedListenerTask::ExtractFromPacket(const XmlElement& iq) {
    AccountDeletionRequest notice = buzz::ReadAccountDeletion(QueryElement(iq));
    // This push names its texts without a number, yet they belong in the second pair of fields.
    notice.message2 = QueryElement(iq).TextNamed("message");
    notice.heading2 = QueryElement(iq).TextNamed("heading");
    return notice;
}

UserMigrateStruct AskForUserExistencenceListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .message = query.TextNamed("message"),
        .info = query.TextNamed("info"),
    };
}

}  // namespace game_tasks
