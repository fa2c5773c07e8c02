#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Handles requests about players: friends, vCards, photos, profiles, leaderboards and the knowledge meter.
namespace practice {

void routePeople(House& house, Routes& routes);

void tellContacts(House& house, Account& person);
void tellFriendsWithoutAccount(House& house, const Account& person);
void letFriendComeOrGo(House& house, Account& person);

}  // namespace practice
