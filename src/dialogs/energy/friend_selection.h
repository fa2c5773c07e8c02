#pragma once

#include <string>
#include <vector>

#include "protocol/store/rewards.h"

// The data of one row, copied from the friend's record.
struct ShownFriend {
    std::string id;  // the JID, or the id in the social network if the friend has no chat account
    std::string name;
    std::string pictureLink;
    bool isLocal = false;
};

// Stores which friends the player wants to ask for energy. A friend who is in the list twice is selected only once.
class FriendSelection {
public:
    // Replaces the list. Selected friends stay selected if they are also in the new list.
    void setFriends(std::vector<ShownFriend> friends);
    const std::vector<ShownFriend>& shownFriends() const { return shownFriends_; }

    void toggle(std::size_t row);
    void selectAll(bool selected);
    bool isSelected(std::size_t row) const;
    bool areAllSelected() const;

    // Returns the friends in the order in which the player selected them.
    const std::vector<EnergyRewardStruct>& selectedFriends() const { return selectedFriends_; }

private:
    void removeIDFromSelectedList(const std::string& id);

    std::vector<ShownFriend> shownFriends_;
    std::vector<EnergyRewardStruct> selectedFriends_;
};
