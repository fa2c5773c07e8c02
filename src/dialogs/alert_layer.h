#pragma once

#include <string>
#include <vector>

#include "controller/screens/panel.h"
#include "dialogs/lists/alert_row.h"
#include "dialogs/lists/list_panel.h"

// The inbox: notices, offers, gifts and links from the server. It works on copies of the controller's alerts and tells
// the controller of each change. Main thread only.
class AlertLayer : public ListPanel<AlertsPanel>, public engine::ListDelegate {
public:
    static engine::Ref<AlertLayer> createAlert() { return engine::create<AlertLayer>(); }

    AlertLayer();

    // The first of them are listed, and the others as those go. What has been listed counts as seen.
    void setList(std::vector<AlertStruct> alerts) override;
    void updatePicURL(const std::string& pictureUrl, const std::string& playerId) override;

private:
    void addEmptyState();
    void reload();
    void hiding() override;

    int rowCount(engine::ListView&) override;
    engine::Size rowSize(engine::ListView&, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void rowTouched(engine::ListView&, engine::ListRow& row) override;

    AlertStruct* findAlert(const std::string& id);
    void buttonPressed(const std::string& id, AlertRow::Button button);
    void keepSecondsLeft(const std::string& id, std::int64_t seconds);
    void removeAlert(const std::string& id);
    void removeCellAtIndex(std::ptrdiff_t index);

    std::vector<AlertStruct> alerts_;
    engine::Ref<engine::Node> emptyState_;

public:  // Spare: nothing calls these.
    // Only of a list that is longer than its view.
    void setContentOffset(engine::Vec2 offset);
};
