/*
 * Keeps the shown tab, the filtered list and the selection in step by rules on identity: a tab
 * accepts one kind of friend, and keys tell duplicates apart.
 */
#include "social/invite_choice.h"

#include <set>

#include "session/friend.h"

namespace {

// Empty friend ids never match, or two people without an id would count as the same person.
bool isSamePerson(const CFriend& one, const CFriend& other) {
    const bool sameId = !one.GetFriendId().empty() && one.GetFriendId() == other.GetFriendId();
    return sameId || (one.isGameFriend() && one.GetJid().BareEquals(other.GetJid()));
}

}  // namespace

// The old list stays until filterFriendListFor runs again.
void InviteChoice::beginTab(LIST_TYPE tab) {
    shownTab_ = tab;
    selected_.clear();
}

void InviteChoice::filterFriendListFor(const Friends& candidates, const CFriend* player) {
    listed_.clear();
    std::set<std::string> keys;
    for (const auto& candidate : candidates) {
        if (candidate->isGameFriend() != (shownTab_ == LIST_TYPE::GameFriends)) continue;
        if (player && isSamePerson(*candidate, *player)) continue;
        const bool isFirst = keys.insert(keyOf(*candidate)).second;
        // A repeated key is listed again if that copy has a picture.
        if (isFirst || !candidate->getImageLink().empty()) listed_.push_back(candidate);
    }
}

std::string InviteChoice::keyOf(const CFriend& who) {
    return who.isGameFriend() ? who.GetJid().Str() : who.GetFriendId();
}
