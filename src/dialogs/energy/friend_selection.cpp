#include "dialogs/energy/friend_selection.h"

#include <algorithm>

namespace {

template <typename Record>
bool holds(const std::vector<Record>& records, const std::string& id) {
    return std::ranges::find(records, id, &Record::id) != records.end();
}

EnergyRewardStruct recordOf(const ShownFriend& shown) {
    if (shown.isLocal) return {.id = shown.id};
    return {shown.id, shown.name, shown.pictureLink};
}

}  // namespace

void FriendSelection::setFriends(std::vector<ShownFriend> friends) {
    shownFriends_ = std::move(friends);
    std::erase_if(selectedFriends_, [this](const auto& selected) { return !holds(shownFriends_, selected.id); });
}

void FriendSelection::toggle(std::size_t row) {
    if (isSelected(row)) return removeIDFromSelectedList(shownFriends_[row].id);
    selectedFriends_.push_back(recordOf(shownFriends_[row]));
}

void FriendSelection::removeIDFromSelectedList(const std::string& id) {
    std::erase_if(selectedFriends_, [&id](const auto& selected) { return selected.id == id; });
}

void FriendSelection::selectAll(bool selected) {
    selectedFriends_.clear();
    if (!selected) return;
    for (const ShownFriend& shown : shownFriends_) {
        if (!holds(selectedFriends_, shown.id)) selectedFriends_.push_back(recordOf(shown));
    }
}

bool FriendSelection::isSelected(std::size_t row) const { return holds(selectedFriends_, shownFriends_[row].id); }

bool FriendSelection::areAllSelected() const {
    return std::ranges::all_of(shownFriends_, [this](const auto& shown) { return holds(selectedFriends_, shown.id); });
}
