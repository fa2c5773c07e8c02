#pragma once

#include <string>
#include <vector>

#include "protocol/store/rewards.h"

// A copy of what a row needs of a friend: the records themselves end with the login.
struct ShownFriend {
    std::string id;  // the chat address, or without one the id in the social network
    std::string name;
    std::string pictureLink;
    bool isLocal = false;  // has no chat account
};

// Which friends are to be asked for energy. One who is listed twice is selected once.
class FriendSelection {
public:
    // Those who stay keep their tick.
    void setFriends(std::vector<ShownFriend> friends);
    const std::vector<ShownFriend>& shownFriends() const { return shownFriends_; }

    void toggle(std::size_t row);
    void selectAll(bool selected);
    bool isSelected(std::size_t row) const;
    bool areAllSelected() const;

    // In the order in which they were ticked.
    const std::vector<EnergyRewardStruct>& selectedFriends() const { return selectedFriends_; }

private:
    void removeIDFromSelectedList(const std::string& id);

    std::vector<ShownFriend> shownFriends_;
    std::vector<EnergyRewardStruct> selectedFriends_;
};
