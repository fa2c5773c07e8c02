/*
 * Applies the tab, the local player and the duplicate rule to a list of candidates, and ties
 * selections to keys that stay the same when a search rebuilds the list.
 */
#include "social/invite_selection.h"

#include <set>

#include "session/friend.h"

namespace {

bool isSamePerson(const CFriend& first, const CFriend& second) {
    // The id must not be empty, since contacts that both lack one are not thereby the same person.
    const bool sameId = !first.GetFriendId().empty() && first.GetFriendId() == second.GetFriendId();
    return sameId || (first.isGameFriend() && first.GetJid().BareEquals(second.GetJid()));
}

}  // namespace

// Call filterFriendListFor afterwards, because the list still holds friends of the previous tab.
void InviteSelection::switchTab(LIST_TYPE tab) {
    shownTab_ = tab;
    selectedFriends_.clear();
}

void InviteSelection::filterFriendListFor(const Friends& candidates, const CFriend* player) {
    listedFriends_.clear();
    std::set<std::string> keys;
    for (const auto& candidate : candidates) {
        if (candidate->isGameFriend() != (shownTab_ == LIST_TYPE::GameFriends)) continue;
        if (player && isSamePerson(*candidate, *player)) continue;
        const bool isFirst = keys.insert(selectionKeyOf(*candidate)).second;
        // The first entry for a key is kept even without a picture; later ones need a picture to
        // be added.
        if (isFirst || !candidate->getImageLink().empty()) listedFriends_.push_back(candidate);
    }
}

std::string InviteSelection::selectionKeyOf(const CFriend& friendRecord) {
    return friendRecord.isGameFriend() ? friendRecord.GetJid().Str() : friendRecord.GetFriendId();
}
