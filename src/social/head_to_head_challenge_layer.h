#pragma once

#include <vector>

#include "controller/screens/panel.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"

// Lists the friends who are online. The player can join, watch or invite them. While the panel is open, it requests a
// new list every ten seconds. When it is hidden, it clears the list.
class HeadToHeadChallengeLayer : public SlidePanelOf<HeadToHeadPanel> {
public:
    static engine::Ref<HeadToHeadChallengeLayer> createHeadToHeadLayer() {
        return engine::create<HeadToHeadChallengeLayer>();
    }

    HeadToHeadChallengeLayer();

    void setList(std::vector<HeadToHeadLayerInfoStruct> friends) override;
    void onLeaveStage() override;

private:
    void onShow(bool isReopened) override;
    void onHide() override;
    void updateTableViewDataScheduler();

    std::vector<HeadToHeadLayerInfoStruct> friends_;
    engine::Ref<RowList> friendList_;
};
