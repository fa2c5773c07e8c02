#pragma once

#include "practice/state/request.h"
#include "practice/state/server_state.h"

// Messages of the game's operator to a person, such as banners, alerts with a gift, the daily bonus, and reminders that
// the account will be deleted.
namespace practice {

void registerNotificationHandlers(ServerState& state, RequestHandlers& handlers);

void sendAdminMessage(ServerState& state, const Account& person, std::string_view type, Xml::Children fields);
void sendBanner(ServerState& state, const Account& person, std::string_view text);
void sendAlerts(ServerState& state, Account& person);  // one alert of each category; one of them has a gift
// For each gift that the person has neither accepted nor declined, sends the gift's alert and all alerts that belong to
// it. This includes alerts that the person has read, because the client does not tell the server which ones have been
// read.
void resendOpenGiftAlerts(ServerState& state, const Account& person);
void payDailyBonusIfDue(ServerState& state, Account& person);
void payDailyBonus(ServerState& state, Account& person);  // even if it is not due
void scheduleAccountDeletion(ServerState& state, Account& person);
void sendDeletionReminder(ServerState& state, const Account& person);

}  // namespace practice
