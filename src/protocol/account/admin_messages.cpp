#include "protocol/account/admin_messages.h"

#include <utility>

YarvelAdminMessageStruct AdminMessageOf(YarvelAdminMessageInfo push) {
    YarvelAdminMessageStruct message{
        .message = std::move(push.message),
        .kind = std::move(push.type),
        .url = std::move(push.url),
        .notificationTimeout = push.notificationTimeout,
        .loyaltyBonus = {.today = push.today},
        .alerts = std::move(push.alerts),
    };
    for (const auto& [day, amount] : push.loyaltyBonus) message.loyaltyBonus.days.push_back({day, amount});
    return message;
}
