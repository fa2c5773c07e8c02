#pragma once

#include <memory>
#include <vector>

#include "controller/screens/panel.h"
#include "dialogs/lists/list_panel.h"

struct AchievementsInfoStruct;

// The panel with all achievements: first those whose reward can be claimed, then the claimed ones, then the locked
// ones. The panel and the controller share the achievement records. Main thread only.
class AchievementsLayer : public ListPanel<AchievementsPanel> {
public:
    static engine::Ref<AchievementsLayer> createAchievements() { return engine::create<AchievementsLayer>(); }

    AchievementsLayer();

    void setList(std::shared_ptr<AchievementsStruct> list) override;
    void refresh() override;

private:
    int rowCount(engine::ListView&) override { return static_cast<int>(sortedAchievements_.size()); }
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;

    void sortAchievements();
    void buttonPressed(const std::string& id);

    std::shared_ptr<AchievementsStruct> achievementList_;
    std::vector<AchievementsInfoStruct*>
        sortedAchievements_;  // pointers into the shared list, in the order of the rows
};
