/*
 * Translates a push of news, bonuses and alerts into one record. ExtractFromPacket reads the
 * fields of the message itself and has each "alert" element converted by ReadAlert, which in turn
 * uses ReadColor for the two button colors.
 */
#include "protocol/account/admin_message_pushes.h"

#include "platform/text/split_text.h"
#include "protocol/record_readers.h"

using buzz::NumberNamed;
using buzz::XmlElement;

namespace game_tasks {

namespace {

// Reads a color in the form "red:green:blue".
std::vector<std::string> ReadColor(const XmlElement& alert, std::string_view name) {
    // A missing color gives an empty list without any splitting. A text such as "255:128:0"
    // becomes the three strings "255", "128" and "0"; the parts are not converted to numbers here.
    if (!alert.FirstNamed(name)) return {};
    return quobi::splitText(alert.TextNamed(name), ":");
}

// Leaves countdownStartMs to its default, which takes the time at which this record is built, so a
// countdown in the alert begins when the push is read.
AlertStruct ReadAlert(const XmlElement& alert) {
    return {
        .head = alert.TextNamed("head"),
        .message = alert.TextNamed("message"),
        .category = alert.TextNamed("category"),
        .imageurl = alert.TextNamed("imageurl"),
        .buttontext = alert.TextNamed("buttontext"),
        .buttonimage = alert.TextNamed("buttonimage"),
        .buttoncolor = ReadColor(alert, "buttoncolor"),
        .button2text = alert.TextNamed("button2text"),
        .button2image = alert.TextNamed("button2image"),
        .energyup = alert.TextNamed("energyup"),
        .button2color = ReadColor(alert, "button2color"),
        .callto = alert.TextNamed("callto"),
        .alertid = alert.TextNamed("alertid"),
        .senderID = alert.TextNamed("senderID"),
    };
}

}  // namespace

YarvelAdminMessageInfo YarvelAdminMessageListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .type = query.TextNamed("type"),
        .heading = query.TextNamed("heading"),
        .subheading = query.TextNamed("subheading"),
        .url = query.TextNamed("url"),
        .positiveButtonText = query.TextNamed("positivebtn"),
        .negativeButtonText = query.TextNamed("negativebtn"),
        .message = query.TextNamed("message"),
        .offer = query.TextNamed("offer"),
        .actionUrl = query.TextNamed("action_url"),
        .today = NumberNamed(query, "today"),
        .notificationTimeoutSeconds = NumberNamed(query, "notification_timeout"),
        .timeLeft = NumberNamed<std::int64_t>(query, "time_left"),
        .loyaltyBonus = buzz::ReadLoyaltyBonus(query),
        .alerts = buzz::ReadAllNamed(query, "alert", ReadAlert),
    };
}

}  // namespace game_tasks
