#pragma once

#include <memory>
#include <string>
#include <vector>

#include "session/friend.h"

// All players that the game knows, one record for each, in the order in which lists show them: who is online, who has
// a chat account, all others; each group by name. A record keeps its place until it is added again, whatever becomes of
// its status or name.
//
// The store shares its records: whoever keeps one keeps it alive, also when the store is cleared at the end of a login.
// Main thread only.
class CFriendStore {
public:
    using Friend = std::shared_ptr<CFriend>;
    using Friends = std::vector<Friend>;

    // When the player is known already, the news goes into the stored record. Returns the record that is in the store.
    Friend AddFriend(Friend added);
    static void AddFriendToSortedList(Friends& list, Friend added);
    void ClearStore() { friends_.clear(); }

    // The first that fits, or null.
    Friend GetFriend(const std::string& id) const;
    Friend GetFriendByJabberId(const buzz::Jid& jid) const;  // whatever the resource
    Friend GetFriendByJabberId(const std::string& jid) const { return GetFriendByJabberId(buzz::Jid(jid)); }

    Friends GetFriendList() const;                                         // without the player who is logged in
    Friends GetFriendListContainingString(const std::string& text) const;  // in the name, in capitals or not

private:
    template <class Condition>
    Friend Find(Condition condition) const;
    template <class Condition>
    Friends Select(Condition condition) const;

    Friends friends_;

public:  // Spare: nothing calls these.
    void RemoveFriend(const std::string& jid);
    Friend GetFriendByNode(const std::string& node) const;
    Friends GetFriendsLeaderBoard() const;
    Friends GetGlobalLeaderBoard() const { return {}; }
};
