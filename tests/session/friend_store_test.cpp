/*
 * Fills a friend store and checks what comes back: the order of its lists, which record a newly
 * added friend ends up in, and how long a record lives. AddFriend returns the record that the
 * store keeps. The tests hold on to this pointer and compare it with the results of later
 * additions and lookups, which shows whether two friends were merged into one record or kept
 * apart.
 */
#include "session/friend_store.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

auto makeFriend(const std::string& name, const std::string& id, const std::string& jid, const std::string& status) {
    return std::make_shared<CFriend>(name, id, jid, status);
}

std::vector<std::string> namesOf(const CFriendStore::Friends& friends) {
    std::vector<std::string> names;
    for (const auto& known : friends) names.push_back(known->GetFriendName());
    return names;
}

TEST(FriendStore, ListsOnlineFriendsFirst) {
    CFriendStore store;
    for (const auto& added :
         {makeFriend("bob", "1", "b@quiz.test", "online"), makeFriend("Al", "2", "a@quiz.test", "offline"),
          makeFriend("zed", "3", "z@quiz.test", "online"), makeFriend("carl", "4", "", "offline"),
          makeFriend("amy", "5", "y@quiz.test", "offline"), makeFriend("Anna", "6", "", "offline"),
          makeFriend("Ann", "7", "", "offline")}) {
        store.AddFriend(added);
    }
    // The player's own record is not part of GetFriendList, but the search finds it and the leader
    // board counts it: 7 friends and the player are 8.
    store.AddFriend(std::make_shared<CurrentUser>("johANna", "8", "me@quiz.test", "online"));

    // Within the online and the offline group, names are sorted without regard to case. A plain
    // comparison of characters would put "Ann" before "amy".
    EXPECT_THAT(namesOf(store.GetFriendList()), ElementsAre("bob", "zed", "Al", "amy", "Ann", "Anna", "carl"));
    EXPECT_THAT(namesOf(store.GetFriendListContainingString("aN")), ElementsAre("johANna", "Ann", "Anna"));
    EXPECT_EQ(store.GetFriendListContainingString("").size(), 8u);
    EXPECT_EQ(store.GetFriendsLeaderBoard().size(), 8u);
}

TEST(FriendStore, UpdatesTheExistingRecordOfAFriend) {
    CFriendStore store;
    const auto first = store.AddFriend(makeFriend("bob", "7", "", "offline"));
    store.AddFriend(makeFriend("amy", "8", "amy@quiz.test", "offline"));

    const auto update = makeFriend("other", "7", "bob@quiz.test/phone", "online");
    update->setMoney(500);
    // The same ID "7" leads to the existing record. It takes over the balance, the address and the
    // status, but keeps its name "bob".
    EXPECT_EQ(store.AddFriend(update), first);
    EXPECT_EQ(first->GetFriendName(), "bob");
    EXPECT_EQ(first->money(), 500);
    // "bob" comes before "amy" because the update has made him online. By name alone he would be
    // second.
    EXPECT_THAT(namesOf(store.GetFriendList()), ElementsAre("bob", "amy"));
    EXPECT_EQ(store.GetFriendByJabberId("BOB@quiz.test/tablet"), first);

    // The player's own record contains no balance, so it must not change the stored balance.
    store.AddFriend(std::make_shared<CurrentUser>("bob", "7", "bob@quiz.test", "online"));
    EXPECT_EQ(first->money(), 500);
}

TEST(FriendStore, DoesNotMixUpFriendsWithoutAnId) {
    CFriendStore store;
    const auto anna = store.AddFriend(makeFriend("anna", "", "anna@quiz.test", "offline"));
    store.AddFriend(makeFriend("ben", "", "ben@quiz.test", "offline"));
    store.AddFriend(makeFriend("carl", "", "", "offline"));
    store.AddFriend(makeFriend("dora", "", "", "offline"));
    EXPECT_THAT(namesOf(store.GetFriendList()), ElementsAre("anna", "ben", "carl", "dora"));
    // Four records have an empty ID, but an empty ID finds none of them.
    EXPECT_EQ(store.GetFriend(""), nullptr);

    // A friend without an ID is recognized by the address. The record then gets the ID, too.
    EXPECT_EQ(store.AddFriend(makeFriend("Anna B.", "9", "anna@quiz.test/phone", "online")), anna);
    EXPECT_EQ(store.GetFriend("9"), anna);
    // A record that is found by its address takes the new name, while the one found by its ID in
    // the test above keeps the old name.
    EXPECT_EQ(anna->GetFriendName(), "Anna B.");
    EXPECT_EQ(store.AddFriend(makeFriend("Anna", "", "ANNA@quiz.test", "offline")), anna);
    EXPECT_EQ(store.GetFriendList().size(), 4u);

    // vCards are requested by the ID. So each ID has its own record, even if two of them have the same address.
    store.AddFriend(makeFriend("Eve", "10", "anna@quiz.test", "online"));
    ASSERT_TRUE(store.GetFriend("10"));
    EXPECT_EQ(store.GetFriend("10")->GetFriendName(), "Eve");
}

TEST(FriendStore, RemovedFriendRecordRemainsValidWhileItIsUsed) {
    CFriendStore store;
    const auto kept = store.AddFriend(makeFriend("anna", "1", "anna@quiz.test", "online"));
    store.AddFriend(makeFriend("ben", "2", "ben@quiz.test", "online"));
    // An address that fits no record removes nothing. The next call finds ben although his record
    // was added without the "/phone" part.
    store.RemoveFriend("no@address@here");
    store.RemoveFriend("ben@quiz.test/phone");
    EXPECT_THAT(namesOf(store.GetFriendList()), ElementsAre("anna"));

    store.ClearStore();
    EXPECT_EQ(store.GetFriend("1"), nullptr);
    EXPECT_EQ(store.GetFriendByJabberId("not an address"), nullptr);
    EXPECT_EQ(kept->GetFriendName(), "anna");
}

}  // namespace
