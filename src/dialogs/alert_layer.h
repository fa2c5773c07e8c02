#pragma once

#include <string>
#include <vector>

#include "controller/screens/panel.h"
#include "dialogs/lists/alert_row.h"
#include "dialogs/lists/list_panel.h"

// The panel with the player's alerts: messages, offers, gifts and links from the server. It works on copies of the
// controller's alerts, and reports every change to the controller. Main thread only.
class AlertLayer : public ListPanel<AlertsPanel>, public engine::ListDelegate {
public:
    static engine::Ref<AlertLayer> createAlert() { return engine::create<AlertLayer>(); }

    AlertLayer();

    void setList(std::vector<AlertStruct> alerts) override;
    void updatePicURL(const std::string& pictureUrl, const std::string& playerId) override;

private:
    void addNoAlertsMessage();
    void reloadAlertList();
    void onHide() override;

    int rowCount(engine::ListView&) override;
    engine::Size rowSize(engine::ListView&, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void onRowTapped(engine::ListView&, engine::ListRow& row) override;

    AlertStruct* findAlert(const std::string& id);
    void buttonPressed(const std::string& id, AlertRow::Button button);
    void removeAlert(const std::string& id);
    void removeCellAtIndex(std::ptrdiff_t index);

    std::vector<AlertStruct> alerts_;
    engine::Ref<engine::Node> noAlertsMessage_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Scrolls the list to `offset`. Has no effect if the whole list fits into the view.
    void setContentOffset(engine::Vec2 offset);
};
