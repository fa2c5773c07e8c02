#pragma once

#include <algorithm>
#include <string>
#include <vector>

// The friends who are ticked in a list, each once, in the order of ticking.
class SelectedFriends {
public:
    bool contains(const std::string& id) const { return std::ranges::find(ids_, id) != ids_.end(); }
    bool empty() const { return ids_.empty(); }
    const std::vector<std::string>& ids() const { return ids_; }

    // Whether the friend is ticked now.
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
