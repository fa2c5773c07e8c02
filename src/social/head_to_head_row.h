#pragma once

#include <functional>

#include "controller/screens/rows.h"
#include "widgets/kit/lists.h"

// A friend who is online: picture, name and level, and either how far their game is and the ways into it, or the badge
// that invites them.
class HeadToHeadRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 110;

    struct Buttons {
        int energyToJoin;
        std::function<void()> join;
        std::function<void()> watch;
    };

    HeadToHeadRow(const HeadToHeadLayerInfoStruct& info, const Buttons& buttons);

private:
    void addFriend(const HeadToHeadLayerInfoStruct& info);
    void addInviteBadge();
    void addPenaltyWord(const std::string& worstString);
    void addButtons(const Buttons& buttons, bool canWatch);
};
