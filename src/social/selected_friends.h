#pragma once

#include <algorithm>
#include <string>
#include <vector>

// The ids of the friends whom the player has selected in a list. Each id occurs once. They are in the order of
// selection.
class SelectedFriends {
public:
    bool contains(const std::string& id) const { return std::ranges::find(friendIds_, id) != friendIds_.end(); }
    bool empty() const { return friendIds_.empty(); }
    const std::vector<std::string>& ids() const { return friendIds_; }

    // Selects or deselects the friend. Returns whether the friend is selected afterwards.
    bool toggleSelection(const std::string& friendId) {
        if (std::erase(friendIds_, friendId) > 0) return false;
        friendIds_.push_back(friendId);
        return true;
    }
    void remove(const std::string& id) { std::erase(friendIds_, id); }
    void clear() { friendIds_.clear(); }

private:
    std::vector<std::string> friendIds_;
};
