#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "session/friend.h"

// All players that the game knows, one record for each. Lists begin with players who are online, then come those with a
// chat account, then all others; each group by name.
//
// The store shares its records: whoever keeps one keeps it alive, also when the store is cleared at the end of a login.
// Main thread only.
class CFriendStore {
public:
    using Friend = std::shared_ptr<CFriend>;
    using Friends = std::vector<Friend>;

    // When the player is known already, the news goes into the stored record. Returns the record that is in the store.
    Friend AddFriend(Friend added);
    void ClearStore() { *this = {}; }

    // Null when there is nobody like that.
    Friend GetFriend(const std::string& id) const;
    Friend GetFriendByJabberId(const buzz::Jid& jid) const;  // whatever the resource
    Friend GetFriendByJabberId(const std::string& jid) const { return GetFriendByJabberId(buzz::Jid(jid)); }

    Friends GetFriendList() const;                                         // without the player who is logged in
    Friends GetFriendListContainingString(const std::string& text) const;  // in the name, in capitals or not

private:
    Friend FindSamePerson(const CFriend& added) const;
    static void Merge(CFriend& known, const CFriend& news);
    template <class Condition>
    Friends Select(Condition condition) const;

    Friends friends_;
    // A login tells of thousands one by one, so nobody may be looked for through the whole list. Neither an id nor an
    // address changes once it is known.
    using Index = std::unordered_map<std::string, Friend>;
    Index by_id_;
    Index by_address_;

public:  // Spare: nothing calls these.
    // Before the first that it goes before.
    static void AddFriendToSortedList(Friends& list, Friend added);
    void RemoveFriend(const std::string& jid);
    Friend GetFriendByNode(const std::string& node) const;
    Friends GetFriendsLeaderBoard() const;
    Friends GetGlobalLeaderBoard() const { return {}; }
};
