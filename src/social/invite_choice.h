#pragma once

#include <memory>
#include <string>
#include <vector>

#include "social/selected_friends.h"

class CFriend;

// Which friends a list holds: contacts without a game account, or those who have one.
enum class LIST_TYPE { Contacts, GameFriends };

// The rules of the invite panel: who is listed under a tab, and who is ticked there. A search changes the list and
// leaves the ticks; another tab begins without any.
class InviteChoice {
public:
    using Friends = std::vector<std::shared_ptr<CFriend>>;

    LIST_TYPE shownTab() const { return shownTab_; }
    void beginTab(LIST_TYPE tab);

    // Lists those of the tab's kind, in their order, and never the player (who may be null).
    void filterFriendListFor(const Friends& candidates, const CFriend* player);
    const Friends& listed() const { return listed_; }

    // A game friend is ticked by JID, a contact by friend id.
    static std::string keyOf(const CFriend& who);
    bool checkIfSelected(const std::string& key) const { return selected_.contains(key); }
    SelectedFriends& selected() { return selected_; }

private:
    LIST_TYPE shownTab_ = LIST_TYPE::GameFriends;
    Friends listed_;
    SelectedFriends selected_;
};
