/*
 * Keeps the selection as finished reward records, matched by id and not by row number. It
 * therefore survives a new list in another order, and rows with the same id are selected and
 * cleared together. Row indexes are not checked, so they must lie within `shownFriends_`.
 */
#include "dialogs/energy/friend_selection.h"

#include <algorithm>

namespace {

template <typename Record>
bool containsId(const std::vector<Record>& records, const std::string& id) {
    return std::ranges::find(records, id, &Record::id) != records.end();
}

// Without a chat account the record carries just the id; name and picture are left out.
EnergyRewardStruct makeRewardRecord(const FriendRowData& data) {
    if (data.hasNoChatAccount) return {.id = data.id};
    return {data.id, data.name, data.pictureUrl};
}

}  // namespace

void FriendSelection::setFriends(std::vector<FriendRowData> friends) {
    shownFriends_ = std::move(friends);
    // If a and b were selected and the new list holds b and c, only b stays selected.
    std::erase_if(selectedFriends_, [this](const auto& selected) { return !containsId(shownFriends_, selected.id); });
}

void FriendSelection::toggleFriend(std::size_t rowIndex) {
    if (isSelected(rowIndex)) return removeIDFromSelectedList(shownFriends_[rowIndex].id);
    selectedFriends_.push_back(makeRewardRecord(shownFriends_[rowIndex]));
}

void FriendSelection::removeIDFromSelectedList(const std::string& id) {
    std::erase_if(selectedFriends_, [&id](const auto& selected) { return selected.id == id; });
}

void FriendSelection::setAllSelected(bool selected) {
    selectedFriends_.clear();
    if (!selected) return;
    for (const FriendRowData& shown : shownFriends_) {
        // Rows a, b, a give two records, not three.
        if (!containsId(selectedFriends_, shown.id)) selectedFriends_.push_back(makeRewardRecord(shown));
    }
}

bool FriendSelection::isSelected(std::size_t rowIndex) const {
    return containsId(selectedFriends_, shownFriends_[rowIndex].id);
}

bool FriendSelection::areAllSelected() const {
    // An empty list counts as fully selected.
    return std::ranges::all_of(shownFriends_,
                               [this](const auto& shown) { return containsId(selectedFriends_, shown.id); });
}
