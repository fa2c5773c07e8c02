#pragma once

#include <string>
#include <vector>

#include "protocol/store/rewards.h"

// The data of one row, copied from the friend's record.
struct FriendRowData {
    std::string id;  // the JID, or the id in the social network if the friend has no chat account
    std::string name;
    std::string pictureUrl;
    bool hasNoChatAccount = false;
};

// Stores which friends the player wants to ask for energy. A friend who is in the list twice is selected only once.
class FriendSelection {
public:
    // Replaces the list. Selected friends stay selected if they are also in the new list.
    void setFriends(std::vector<FriendRowData> friends);
    const std::vector<FriendRowData>& shownFriends() const { return shownFriends_; }

    void toggleFriend(std::size_t rowIndex);
    void setAllSelected(bool selected);
    bool isSelected(std::size_t rowIndex) const;
    bool areAllSelected() const;

    // Returns the selected friends.
    const std::vector<EnergyRewardStruct>& selectedFriends() const { return selectedFriends_; }

private:
    void removeIDFromSelectedList(const std::string& id);

    std::vector<FriendRowData> shownFriends_;
    std::vector<EnergyRewardStruct> selectedFriends_;
};
