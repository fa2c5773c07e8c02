#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "session/friend.h"

// Stores one record for each player that was added. The returned lists contain the online players first, then the
// players with a chat account, then all others. Each of these groups is sorted by name.
//
// The records are shared: a caller may keep a record, even after the store has been cleared at the end of a login. Main
// thread only.
class CFriendStore {
public:
    using Friend = std::shared_ptr<CFriend>;
    using Friends = std::vector<Friend>;

    // Adds a player. If the store already contains the player, updates the stored record instead. Returns the stored
    // record.
    Friend AddFriend(Friend added);
    void ClearStore() { *this = {}; }

    // These functions return null if the player is not found.
    Friend GetFriend(const std::string& id) const;
    Friend GetFriendByJabberId(const buzz::Jid& jid) const;  // The resource of the JID is ignored.
    Friend GetFriendByJabberId(const std::string& jid) const { return GetFriendByJabberId(buzz::Jid(jid)); }

    Friends GetFriendList() const;                                         // without records of the type CurrentUser
    Friends GetFriendListContainingString(const std::string& text) const;  // Searches the names. A to Z match a to z.

private:
    Friend FindSamePlayer(const CFriend& added) const;
    static void UpdateStoredFriend(CFriend& stored, const CFriend& update);
    template <class Condition>
    Friends SelectFriends(Condition condition) const;

    Friends friends_;
    // Indexes for fast lookups. The keys never become outdated, because the id and the JID of a stored player do not
    // change once they are known.
    using Index = std::unordered_map<std::string, Friend>;
    Index friends_by_id_;
    Index friends_by_jid_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Inserts the player at the correct position of the sorted list.
    static void AddFriendToSortedList(Friends& list, Friend added);
    void RemoveFriend(const std::string& jid);
    Friend GetFriendByNode(const std::string& node) const;
    Friends GetFriendsLeaderBoard() const;
    Friends GetGlobalLeaderBoard() const { return {}; }
};
