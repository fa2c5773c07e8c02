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
class InviteChoice {
public:
    using Friends = std::vector<std::shared_ptr<CFriend>>;

    LIST_TYPE shownTab() const { return shownTab_; }
    void beginTab(LIST_TYPE tab);

    // Lists the candidates that belong to the current tab. `player` is the local player, who is never listed. It may be
    // null.
    void filterFriendListFor(const Friends& candidates, const CFriend* player);
    const Friends& listed() const { return listed_; }

    // Returns the text that identifies a friend in the selection: the JID, or the friend id of a contact without a game
    // account.
    static std::string keyOf(const CFriend& who);
    bool checkIfSelected(const std::string& key) const { return selected_.contains(key); }
    SelectedFriends& selected() { return selected_; }

private:
    LIST_TYPE shownTab_ = LIST_TYPE::GameFriends;
    Friends listed_;
    SelectedFriends selected_;
};
