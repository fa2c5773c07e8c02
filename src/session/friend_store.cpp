#include "session/friend_store.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "platform/text/lower_case.h"

using quobi::lowerCase;

namespace {

bool GoesBefore(const CFriend& a, const CFriend& b) {
    const auto place = [](const CFriend& who) {
        const int group = who.isOnline() ? 0 : who.isGameFriend() ? 1 : 2;
        return std::tuple<int, const std::string&>(group, who.GetFriendName());
    };
    return place(a) < place(b);
}

bool HaveSameJid(const CFriend& a, const CFriend& b) {
    return a.GetJid().IsValid() && b.GetJid().IsValid() && a.GetJid().BareEquals(b.GetJid());
}

// Many players have no id; that does not make them one person.
bool AreSamePerson(const CFriend& known, const CFriend& added) {
    return known.GetFriendId().empty() ? HaveSameJid(known, added) : known.GetFriendId() == added.GetFriendId();
}

void Merge(CFriend& known, const CFriend& news) {
    if (!known.GetJid().IsValid()) known.SetJid(news.GetJid());
    if (news.GetJid().IsValid()) known.setStatus(news.status());
    if (known.GetFriendId().empty() && HaveSameJid(known, news)) {
        known.SetFriendId(news.GetFriendId());
        known.SetFriendName(news.GetFriendName());
    }
    if (!news.isMe()) {
        known.setXp(news.xp());
        known.setMoney(news.money());
        known.setLevel(news.level());
    }
}

}  // namespace

template <class Condition>
CFriendStore::Friend CFriendStore::Find(Condition condition) const {
    const auto found = std::ranges::find_if(friends_, [&](const Friend& known) { return condition(*known); });
    return found == friends_.end() ? nullptr : *found;
}

// Sorted anew, since a status or name may have changed.
template <class Condition>
CFriendStore::Friends CFriendStore::Select(Condition condition) const {
    Friends selected;
    std::ranges::copy_if(friends_, std::back_inserter(selected),
                         [&](const Friend& known) { return condition(*known); });
    std::ranges::stable_sort(selected, [](const Friend& a, const Friend& b) { return GoesBefore(*a, *b); });
    return selected;
}

CFriendStore::Friend CFriendStore::AddFriend(Friend added) {
    if (Friend known = Find([&](const CFriend& known) { return AreSamePerson(known, *added); })) {
        if (known != added) Merge(*known, *added);
        std::erase(friends_, known);
        added = std::move(known);
    }
    AddFriendToSortedList(friends_, added);
    return added;
}

void CFriendStore::AddFriendToSortedList(Friends& list, Friend added) {
    const auto next = std::ranges::find_if(list, [&](const Friend& other) { return GoesBefore(*added, *other); });
    list.insert(next, std::move(added));
}

CFriendStore::Friend CFriendStore::GetFriend(const std::string& id) const {
    return id.empty() ? nullptr : Find([&](const CFriend& known) { return known.GetFriendId() == id; });
}

CFriendStore::Friend CFriendStore::GetFriendByJabberId(const buzz::Jid& jid) const {
    return jid.IsValid() ? Find([&](const CFriend& known) { return known.GetJid().BareEquals(jid); }) : nullptr;
}

CFriendStore::Friends CFriendStore::GetFriendList() const {
    return Select([](const CFriend& known) { return !known.isMe(); });
}

CFriendStore::Friends CFriendStore::GetFriendListContainingString(const std::string& text) const {
    return Select([wanted = lowerCase(text)](const CFriend& known) {
        return lowerCase(known.GetFriendName()).find(wanted) != std::string::npos;
    });
}

void CFriendStore::RemoveFriend(const std::string& text) {
    const buzz::Jid jid(text);
    if (!jid.IsValid()) return;
    std::erase_if(friends_, [&](const Friend& known) { return known->GetJid().BareEquals(jid); });
}

CFriendStore::Friend CFriendStore::GetFriendByNode(const std::string& node) const {
    return Find([&](const CFriend& known) { return known.GetJid().node() == node; });
}

CFriendStore::Friends CFriendStore::GetFriendsLeaderBoard() const {
    return Select([](const CFriend&) { return true; });
}
