#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/widgets/menu.h"
#include "social/invite_choice.h"
#include "widgets/kit/lists.h"

// A row in the grid of the invite panel. It shows up to four friends, each as a round button with the name below.
class InviteRow : public CustomTableViewCell {
public:
    static constexpr int kSlots = 4;
    static constexpr float kHeight = 140;

    using WhenTapped = std::function<void(const std::string& key)>;

    static engine::Vec2 getposForIndex(int slot);

    // Creates the row with the index `rowIndex` from the friends that `selection` lists.
    InviteRow(const InviteChoice& choice, int number, const WhenTapped& whenTapped);

    void showTicks(const InviteChoice& choice);

private:
    struct Slot {
        std::string key;
        engine::Ref<engine::Node> tick;
    };

    void addSlot(const CFriend& who, const WhenTapped& whenTapped);

    engine::Ref<engine::Menu> menu_;
    std::vector<Slot> slots_;
};
