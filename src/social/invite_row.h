#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/widgets/menu.h"
#include "social/invite_selection.h"
#include "widgets/kit/lists.h"

// A row in the grid of the invite panel. It shows up to four friends, each as a round button with the name below.
class InviteRow : public CustomTableViewCell {
public:
    static constexpr int kFriendsPerRow = 4;
    static constexpr float kHeight = 140;

    using TapHandler = std::function<void(const std::string& key)>;

    static engine::Vec2 getposForIndex(int slot);

    // Creates the row with the index `rowIndex` from the friends that `selection` lists.
    InviteRow(const InviteSelection& selection, int rowIndex, const TapHandler& onTapped);

    void updateCheckMarks(const InviteSelection& selection);

private:
    struct FriendSlot {
        std::string selectionKey;
        engine::Ref<engine::Node> checkMark;
    };

    void addFriendSlot(const CFriend& friendRecord, const TapHandler& onTapped);

    engine::Ref<engine::Menu> friendButtonMenu_;
    std::vector<FriendSlot> friendSlots_;
};
