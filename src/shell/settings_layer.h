#pragma once

#include <vector>

#include "controller/screens/panel.h"
#include "engine/widgets/list_view.h"
#include "shell/settings_rows.h"
#include "widgets/panels/slide_panel.h"

// The settings panel: a title, a list of switches and links, and the version of the game. The list depends on how the
// player is logged in, so it is created each time the panel opens.
class SettingsLayer : public SlidePanelOf<Panel>, public engine::ListSource, public engine::ListDelegate {
public:
    static engine::Ref<SettingsLayer> createSettings() { return engine::create<SettingsLayer>(); }

    SettingsLayer();

private:
    void addBars(float listHeight);
    void listRows(bool soundGroupOpen);
    void allButtonCallback(int index);

    void showing(bool again) override;
    void hidden() override;

    int rowCount(engine::ListView&) override { return static_cast<int>(rows_.size()); }
    engine::Size rowSize(engine::ListView& list, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void rowTouched(engine::ListView&, engine::ListRow& row) override { allButtonCallback(row.index()); }

    engine::Ref<engine::Node> panel_;
    engine::Ref<engine::ListView> tableView_;
    engine::Ref<engine::Node> closeButton_;
    std::vector<SettingsRow> rows_;
    bool isVolumeExpanded_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    // Adds a close button, unless there already is one.
    void showCloseButton();
};
