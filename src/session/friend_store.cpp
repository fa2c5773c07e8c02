/*
 * Keeps the player records in a list and in two indexes that share the same objects. AddFriend
 * searches for the player first, then stores or merges the record, and finally adds the index
 * entries that are still missing. The sorted lists are copies made by SelectFriends. A removal has
 * to clear the list and both indexes.
 */
#include "session/friend_store.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "platform/text/lower_case.h"

using quobi::toLowerCase;

namespace {

bool IsSortedBefore(const CFriendStore::Friend& a, const CFriendStore::Friend& b) {
    // The group decides first, then the name. An online "Zoe" has the key (0, "Zoe") and comes
    // before an offline "Amy" with a chat account, whose key is (1, "Amy"). The names are compared
    // with regard to case.
    const auto sort_key = [](const CFriend& player) {
        const int group = player.isOnline() ? 0 : player.isGameFriend() ? 1 : 2;
        return std::tuple<int, const std::string&>(group, player.GetFriendName());
    };
    return sort_key(*a) < sort_key(*b);
}

CFriendStore::Friend LookUp(const auto& index, const std::string& key) {
    const auto found = index.find(key);
    return found == index.end() ? nullptr : found->second;
}

}  // namespace

CFriendStore::Friend CFriendStore::AddFriend(Friend added) {
    Friend known = FindSamePlayer(*added);
    if (!known) {
        known = friends_.emplace_back(std::move(added));
    } else if (known != added) {
        // Skipped if the caller adds the stored record itself again.
        UpdateStoredFriend(*known, *added);
    }
    // Runs after the merge, because the merge may have supplied the id or the JID. If a player was
    // stored with only a JID and is added again with the id "7", the entry for "7" is created
    // here. Existing entries are left as they are.
    if (!known->GetFriendId().empty()) friends_by_id_.try_emplace(known->GetFriendId(), known);
    if (known->GetJid().IsValid()) friends_by_jid_.try_emplace(known->GetJid().BareLookupKey(), known);
    return known;
}

// Returns the stored record of the player in `added`, or null if there is none. Compares the ids. If one of the two
// records has no id, compares the JIDs instead. Two different ids always mean two different players.
CFriendStore::Friend CFriendStore::FindSamePlayer(const CFriend& added) const {
    // An empty id finds nothing, because empty ids are never put into the index.
    if (Friend known = GetFriend(added.GetFriendId())) return known;
    Friend known = GetFriendByJabberId(added.GetJid());
    // With the same JID, a stored id "1" and an added id "2" give null, but a stored empty id and
    // "2" give the stored record.
    return known && (known->GetFriendId().empty() || added.GetFriendId().empty()) ? known : nullptr;
}

void CFriendStore::UpdateStoredFriend(CFriend& stored, const CFriend& update) {
    // A valid JID is never replaced, since it is a key of the index.
    if (!stored.GetJid().IsValid()) stored.SetJid(update.GetJid());
    if (update.GetJid().IsValid()) stored.setStatus(update.status());
    // The name is taken over only while the stored record has no id. After that, updates leave the
    // name alone.
    if (stored.GetFriendId().empty()) {
        stored.SetFriendId(update.GetFriendId());
        stored.SetFriendName(update.GetFriendName());
    }
    if (!update.isMe()) {
        stored.setXp(update.xp());
        stored.setMoney(update.money());
        stored.setLevel(update.level());
    }
}

CFriendStore::Friend CFriendStore::GetFriend(const std::string& id) const { return LookUp(friends_by_id_, id); }

CFriendStore::Friend CFriendStore::GetFriendByJabberId(const buzz::Jid& jid) const {
    return LookUp(friends_by_jid_, jid.BareLookupKey());
}

// Sorts the list at each call, because statuses and names may change at any time.
template <class Condition>
CFriendStore::Friends CFriendStore::SelectFriends(Condition condition) const {
    Friends selected;
    std::ranges::copy_if(friends_, std::back_inserter(selected),
                         [&](const Friend& known) { return condition(*known); });
    // The sort is stable, so players with the same group and name stay in the order in which they
    // were added.
    std::ranges::stable_sort(selected, IsSortedBefore);
    return selected;
}

CFriendStore::Friends CFriendStore::GetFriendList() const {
    return SelectFriends([](const CFriend& known) { return !known.isMe(); });
}

CFriendStore::Friends CFriendStore::GetFriendListContainingString(const std::string& text) const {
    // An empty text matches every name. The record of the local player is not left out here,
    // unlike in GetFriendList.
    return SelectFriends([wanted = toLowerCase(text)](const CFriend& known) {
        return toLowerCase(known.GetFriendName()).find(wanted) != std::string::npos;
    });
}

void CFriendStore::AddFriendToSortedList(Friends& list, Friend added) {
    // The list must already be sorted in this order. The player goes behind those with an equal
    // key, or to the end if nobody sorts after it.
    const auto next = std::ranges::find_if(list, [&](const Friend& other) { return IsSortedBefore(added, other); });
    list.insert(next, std::move(added));
}

void CFriendStore::RemoveFriend(const std::string& text) {
    const buzz::Jid jid(text);
    // An empty JID could otherwise match all players without a chat account.
    if (!jid.IsValid()) return;
    const auto is_meant = [&](const Friend& known) { return known->GetJid().BareEquals(jid); };
    std::erase_if(friends_, is_meant);
    // The indexes hold their own pointers, so a player erased only from the list would still be
    // found by id or JID.
    for (auto* index : {&friends_by_id_, &friends_by_jid_}) {
        std::erase_if(*index, [&](const auto& entry) { return is_meant(entry.second); });
    }
}

CFriendStore::Friend CFriendStore::GetFriendByNode(const std::string& node) const {
    const auto found = std::ranges::find(friends_, node, [](const Friend& known) { return known->GetJid().node(); });
    return found == friends_.end() ? nullptr : *found;
}

CFriendStore::Friends CFriendStore::GetFriendsLeaderBoard() const {
    return SelectFriends([](const CFriend&) { return true; });
}
