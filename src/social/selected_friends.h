#pragma once

#include <algorithm>
#include <string>
#include <vector>

// The ids of the friends whom the player has selected in a list. Each id occurs once. They are in the order of
// selection.
class SelectedFriends {
public:
    bool contains(const std::string& id) const { return std::ranges::find(ids_, id) != ids_.end(); }
    bool empty() const { return ids_.empty(); }
    const std::vector<std::string>& ids() const { return ids_; }

    // Selects or deselects the friend. Returns whether the friend is selected afterwards.
    bool toggle(const std::string& id) {
        if (std::erase(ids_, id) > 0) return false;
        ids_.push_back(id);
        return true;
    }
    void remove(const std::string& id) { std::erase(ids_, id); }
    void clear() { ids_.clear(); }

private:
    std::vector<std::string> ids_;
};
