#pragma once

#include <functional>

#include "controller/screens/panel_rows.h"
#include "widgets/kit/lists.h"

// A row that shows a friend who is online, with picture, name and level. If the friend is at a table, the row has a
// "JOIN" button. If the server has sent penalty letters for the table, the row also shows the penalty word and a
// "WATCH" button. If the friend is not at a table, the row shows the badge "INVITE".
class HeadToHeadRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 110;

    struct ButtonSettings {
        int energyCost;
        std::function<void()> onJoin;
        std::function<void()> onWatch;
    };

    HeadToHeadRow(const HeadToHeadLayerInfoStruct& info, const ButtonSettings& buttonSettings);

private:
    void addPictureAndName(const HeadToHeadLayerInfoStruct& info);
    void addInviteBadge();
    void addPenaltyWord(const std::string& penaltyLetters);
    void addButtons(const ButtonSettings& buttonSettings, bool canWatch);
};
