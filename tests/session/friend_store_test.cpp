#include "session/friend_store.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

auto person(const std::string& name, const std::string& id, const std::string& jid, const std::string& status) {
    return std::make_shared<CFriend>(name, id, jid, status);
}

std::vector<std::string> names(const CFriendStore::Friends& friends) {
    std::vector<std::string> names;
    for (const auto& known : friends) names.push_back(known->GetFriendName());
    return names;
}

TEST(FriendStore, ListsWhoCanPlayFirst) {
    CFriendStore store;
    for (const auto& added : {person("bob", "1", "b@quiz.test", "online"), person("Al", "2", "a@quiz.test", "offline"),
                              person("zed", "3", "z@quiz.test", "online"), person("carl", "4", "", "offline"),
                              person("amy", "5", "y@quiz.test", "offline"), person("Anna", "6", "", "offline"),
                              person("Ann", "7", "", "offline")}) {
        store.AddFriend(added);
    }
    store.AddFriend(std::make_shared<CurrentUser>("johANna", "8", "me@quiz.test", "online"));

    EXPECT_THAT(names(store.GetFriendList()), ElementsAre("bob", "zed", "Al", "amy", "Ann", "Anna", "carl"));
    EXPECT_THAT(names(store.GetFriendListContainingString("aN")), ElementsAre("johANna", "Ann", "Anna"));
    EXPECT_EQ(store.GetFriendListContainingString("").size(), 8u);
    EXPECT_EQ(store.GetFriendsLeaderBoard().size(), 8u);
}

TEST(FriendStore, KeepsOneRecordForAPersonAndItsPlaceFollowsTheNews) {
    CFriendStore store;
    const auto first = store.AddFriend(person("bob", "7", "", "offline"));
    store.AddFriend(person("amy", "8", "amy@quiz.test", "offline"));

    const auto news = person("other", "7", "bob@quiz.test/phone", "online");
    news->setMoney(500);
    EXPECT_EQ(store.AddFriend(news), first);
    EXPECT_EQ(first->GetFriendName(), "bob");
    EXPECT_EQ(first->money(), 500);
    EXPECT_THAT(names(store.GetFriendList()), ElementsAre("bob", "amy"));
    EXPECT_EQ(store.GetFriendByJabberId("BOB@quiz.test/tablet"), first);

    // The player's own record contains no balance, so it must not change the stored balance.
    store.AddFriend(std::make_shared<CurrentUser>("bob", "7", "bob@quiz.test", "online"));
    EXPECT_EQ(first->money(), 500);
}

TEST(FriendStore, DoesNotTakeStrangersForOnePersonBecauseTheyHaveNoId) {
    CFriendStore store;
    const auto anna = store.AddFriend(person("anna", "", "anna@quiz.test", "offline"));
    store.AddFriend(person("ben", "", "ben@quiz.test", "offline"));
    store.AddFriend(person("carl", "", "", "offline"));
    store.AddFriend(person("dora", "", "", "offline"));
    EXPECT_THAT(names(store.GetFriendList()), ElementsAre("anna", "ben", "carl", "dora"));
    EXPECT_EQ(store.GetFriend(""), nullptr);

    // A friend without an ID is recognized by the address. The record then gets the ID, too.
    EXPECT_EQ(store.AddFriend(person("Anna B.", "9", "anna@quiz.test/phone", "online")), anna);
    EXPECT_EQ(store.GetFriend("9"), anna);
    EXPECT_EQ(anna->GetFriendName(), "Anna B.");
    EXPECT_EQ(store.AddFriend(person("Anna", "", "ANNA@quiz.test", "offline")), anna);
    EXPECT_EQ(store.GetFriendList().size(), 4u);

    // vCards are requested by the ID. So each ID has its own record, even if two of them have the same address.
    store.AddFriend(person("Eve", "10", "anna@quiz.test", "online"));
    ASSERT_TRUE(store.GetFriend("10"));
    EXPECT_EQ(store.GetFriend("10")->GetFriendName(), "Eve");
}

TEST(FriendStore, LetsARecordLiveOnWithWhoeverKeepsIt) {
    CFriendStore store;
    const auto kept = store.AddFriend(person("anna", "1", "anna@quiz.test", "online"));
    store.AddFriend(person("ben", "2", "ben@quiz.test", "online"));
    store.RemoveFriend("no@address@here");
    store.RemoveFriend("ben@quiz.test/phone");
    EXPECT_THAT(names(store.GetFriendList()), ElementsAre("anna"));

    store.ClearStore();
    EXPECT_EQ(store.GetFriend("1"), nullptr);
    EXPECT_EQ(store.GetFriendByJabberId("not an address"), nullptr);
    EXPECT_EQ(kept->GetFriendName(), "anna");
}

}  // namespace
