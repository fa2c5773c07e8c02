#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// What the makers of the game say to a person: the daily bonus, alerts and their gift, the deletion of an account.
namespace practice {

void routeNotices(House& house, Routes& routes);

void sendAdminMessage(House& house, const Account& person, std::string_view type, Xml::Children fields);
void sendBanner(House& house, const Account& person, std::string_view text);
void sendAlerts(House& house, Account& person);  // one of each category, with a gift
// The alerts whose gift is neither taken nor declined: the client does not tell which ones have been read.
void sendInbox(House& house, const Account& person);
void considerDailyBonus(House& house, Account& person);  // the lobby has opened
void payDailyBonusIfDue(House& house, Account& person);
void payDailyBonus(House& house, Account& person);  // due or not
void scheduleDeletion(House& house, Account& person);
void remindOfDeletion(House& house, const Account& person);

}  // namespace practice
