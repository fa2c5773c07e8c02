/*
 * Copies the texts of a push into a record without converting them, so even a flag such as
 * is_paid_user stays text, which the receiver has to interpret.
 */
#include "protocol/account/analytics_pushes.h"

namespace talk_common {

AnalyticsParameter AnalyticsParameterTask::ExtractFromPacket(const buzz::XmlElement& iq) {
    const buzz::XmlElement& query = QueryElement(iq);
    return {
        .level = query.TextNamed("level"),
        .chips = query.TextNamed("chips"),
        .is_paid_user = query.TextNamed("is_paid_user"),
        .is_first_time_login = query.TextNamed("is_first_time_login"),
        .keys_ini_url = query.TextNamed("keys_ini_url"),
        .events_ini_url = query.TextNamed("events_ini_url"),
    };
}

}  // namespace talk_common
