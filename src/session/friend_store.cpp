#include "session/friend_store.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "platform/text/lower_case.h"

using quobi::lowerCase;

namespace {

bool GoesBefore(const CFriendStore::Friend& a, const CFriendStore::Friend& b) {
    const auto place = [](const CFriend& who) {
        const int group = who.isOnline() ? 0 : who.isGameFriend() ? 1 : 2;
        return std::tuple<int, const std::string&>(group, who.GetFriendName());
    };
    return place(*a) < place(*b);
}

CFriendStore::Friend LookUp(const auto& index, const std::string& key) {
    const auto found = index.find(key);
    return found == index.end() ? nullptr : found->second;
}

}  // namespace

CFriendStore::Friend CFriendStore::AddFriend(Friend added) {
    Friend known = FindSamePerson(*added);
    if (!known) {
        known = friends_.emplace_back(std::move(added));
    } else if (known != added) {
        Merge(*known, *added);
    }
    if (!known->GetFriendId().empty()) by_id_.try_emplace(known->GetFriendId(), known);
    if (known->GetJid().IsValid()) by_address_.try_emplace(known->GetJid().BareKey(), known);
    return known;
}

// Returns the stored record of the player in `added`, or null if there is none. Compares the ids. If one of the two
// records has no id, compares the JIDs instead. Two different ids always mean two different players.
CFriendStore::Friend CFriendStore::FindSamePerson(const CFriend& added) const {
    if (Friend known = GetFriend(added.GetFriendId())) return known;
    Friend known = GetFriendByJabberId(added.GetJid());
    return known && (known->GetFriendId().empty() || added.GetFriendId().empty()) ? known : nullptr;
}

void CFriendStore::Merge(CFriend& known, const CFriend& news) {
    if (!known.GetJid().IsValid()) known.SetJid(news.GetJid());
    if (news.GetJid().IsValid()) known.setStatus(news.status());
    if (known.GetFriendId().empty()) {
        known.SetFriendId(news.GetFriendId());
        known.SetFriendName(news.GetFriendName());
    }
    if (!news.isMe()) {
        known.setXp(news.xp());
        known.setMoney(news.money());
        known.setLevel(news.level());
    }
}

CFriendStore::Friend CFriendStore::GetFriend(const std::string& id) const { return LookUp(by_id_, id); }

CFriendStore::Friend CFriendStore::GetFriendByJabberId(const buzz::Jid& jid) const {
    return LookUp(by_address_, jid.BareKey());
}

// Sorts the list at each call, because statuses and names may change at any time.
template <class Condition>
CFriendStore::Friends CFriendStore::Select(Condition condition) const {
    Friends selected;
    std::ranges::copy_if(friends_, std::back_inserter(selected),
                         [&](const Friend& known) { return condition(*known); });
    std::ranges::stable_sort(selected, GoesBefore);
    return selected;
}

CFriendStore::Friends CFriendStore::GetFriendList() const {
    return Select([](const CFriend& known) { return !known.isMe(); });
}

CFriendStore::Friends CFriendStore::GetFriendListContainingString(const std::string& text) const {
    return Select([wanted = lowerCase(text)](const CFriend& known) {
        return lowerCase(known.GetFriendName()).find(wanted) != std::string::npos;
    });
}

void CFriendStore::AddFriendToSortedList(Friends& list, Friend added) {
    const auto next = std::ranges::find_if(list, [&](const Friend& other) { return GoesBefore(added, other); });
    list.insert(next, std::move(added));
}

void CFriendStore::RemoveFriend(const std::string& text) {
    const buzz::Jid jid(text);
    if (!jid.IsValid()) return;
    const auto is_meant = [&](const Friend& known) { return known->GetJid().BareEquals(jid); };
    std::erase_if(friends_, is_meant);
    for (auto* index : {&by_id_, &by_address_}) {
        std::erase_if(*index, [&](const auto& entry) { return is_meant(entry.second); });
    }
}

CFriendStore::Friend CFriendStore::GetFriendByNode(const std::string& node) const {
    const auto found = std::ranges::find(friends_, node, [](const Friend& known) { return known->GetJid().node(); });
    return found == friends_.end() ? nullptr : *found;
}

CFriendStore::Friends CFriendStore::GetFriendsLeaderBoard() const {
    return Select([](const CFriend&) { return true; });
}
