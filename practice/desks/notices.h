#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Messages of the game's operator to a person: the daily bonus, alerts with a gift, and the deletion of the account.
namespace practice {

void routeNotices(House& house, Routes& routes);

void sendAdminMessage(House& house, const Account& person, std::string_view type, Xml::Children fields);
void sendBanner(House& house, const Account& person, std::string_view text);
void sendAlerts(House& house, Account& person);  // one alert of each category; one of them has a gift
// For each gift that the person has neither accepted nor declined, sends the gift's alert again, and all alerts that
// came with it. This includes alerts that the person has read, because the client does not tell the server which ones
// have been read.
void sendInbox(House& house, const Account& person);
void considerDailyBonus(House& house, Account& person);  // Pays the daily bonus if it is due.
void payDailyBonusIfDue(House& house, Account& person);
void payDailyBonus(House& house, Account& person);  // even if it is not due
void scheduleDeletion(House& house, Account& person);
void remindOfDeletion(House& house, const Account& person);

}  // namespace practice
