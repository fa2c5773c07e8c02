#pragma once

#include "practice/house/house.h"
#include "practice/house/request.h"

// Who is who: friends, cards and pictures, profiles, leaderboards, and what a person has learnt.
namespace practice {

void routePeople(House& house, Routes& routes);

void tellContacts(House& house, Account& person);
void tellFriendsWithoutAccount(House& house, const Account& person);
void letFriendComeOrGo(House& house, Account& person);

}  // namespace practice
