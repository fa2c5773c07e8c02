/*
 * Reduces a push to a smaller message by moving its texts and alerts across.
 */
#include "protocol/account/admin_messages.h"

#include <utility>

YarvelAdminMessageStruct MakeAdminMessage(YarvelAdminMessageInfo push) {
    YarvelAdminMessageStruct message{
        .message = std::move(push.message),
        .kind = std::move(push.type),
        .url = std::move(push.url),
        .notificationTimeoutSeconds = push.notificationTimeoutSeconds,
        .loyaltyBonus = {.today = push.today},
        .alerts = std::move(push.alerts),
    };
    // The map is sorted by day, so days received as 3, 1, 2 are listed as 1, 2, 3.
    for (const auto& [day, amount] : push.loyaltyBonus) message.loyaltyBonus.dailyBonuses.push_back({day, amount});
    return message;
}
