#pragma once

#include <memory>
#include <vector>

#include "controller/screens/panel.h"
#include "dialogs/lists/list_panel.h"

struct AchievementsInfoStruct;

// All achievements: first those whose reward can be claimed, then the claimed, then the locked. The records are shared
// with the controller, which makes the panel and shows and hides it. Main thread only.
class AchievementsLayer : public ListPanel<AchievementsPanel> {
public:
    static engine::Ref<AchievementsLayer> createAchievements() { return engine::create<AchievementsLayer>(); }

    AchievementsLayer();

    void setList(std::shared_ptr<AchievementsStruct> list) override;
    void refresh() override;

private:
    int rowCount(engine::ListView&) override { return static_cast<int>(achievements_.size()); }
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void showing(bool again) override;

    void sortAchievements();
    void buttonPressed(const std::string& id);

    std::shared_ptr<AchievementsStruct> list_;
    std::vector<AchievementsInfoStruct*> achievements_;  // into that list, as they are shown
};
