#pragma once

#include <memory>
#include <string>
#include <vector>

#include "social/selected_friends.h"

class CFriend;

// The tabs of the invite panel: contacts without a game account, and friends with a game account.
enum class LIST_TYPE { Contacts, GameFriends };

// Decides which friends the current tab of the invite panel lists, and stores which of them are selected. A search
// changes the list but not the selection. Switching the tab clears the selection.
class InviteSelection {
public:
    using Friends = std::vector<std::shared_ptr<CFriend>>;

    LIST_TYPE shownTab() const { return shownTab_; }
    void switchTab(LIST_TYPE tab);

    // Lists the candidates that belong to the current tab, except duplicates without a picture. `player` is the local
    // player, who is never listed. It may be null.
    void filterFriendListFor(const Friends& candidates, const CFriend* player);
    const Friends& listedFriends() const { return listedFriends_; }

    // Returns the text that identifies a friend in the selection: the JID, or the friend id of a contact without a game
    // account.
    static std::string selectionKeyOf(const CFriend& friendRecord);
    bool checkIfSelected(const std::string& key) const { return selectedFriends_.contains(key); }
    SelectedFriends& selectedFriends() { return selectedFriends_; }

private:
    LIST_TYPE shownTab_ = LIST_TYPE::GameFriends;
    Friends listedFriends_;
    SelectedFriends selectedFriends_;
};
