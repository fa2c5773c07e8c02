#pragma once

#include <vector>

#include "controller/screens/panel.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"

// The friends who are online, to be joined, watched or invited. While it is open it has the controller ask the server
// again every ten seconds; hidden, it keeps no rows.
class HeadToHeadChallengeLayer : public SlidePanelOf<HeadToHeadPanel> {
public:
    static engine::Ref<HeadToHeadChallengeLayer> createHeadToHeadLayer() {
        return engine::create<HeadToHeadChallengeLayer>();
    }

    HeadToHeadChallengeLayer();

    void setList(std::vector<HeadToHeadLayerInfoStruct> rows) override;
    void leave() override;

private:
    void showing(bool again) override;
    void hiding() override;
    void updateTableViewDataScheduler();

    std::vector<HeadToHeadLayerInfoStruct> rows_;
    engine::Ref<RowList> tableView_;
};
