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
    void addTitleAndVersion(float listHeight);
    void showSettingsRows(bool isSoundGroupOpen);
    void allButtonCallback(int index);

    void onShow(bool isReopened) override;
    void onHidden() override;

    int rowCount(engine::ListView&) override { return static_cast<int>(settingsRows_.size()); }
    engine::Size rowSize(engine::ListView& list, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void onRowTapped(engine::ListView&, engine::ListRow& row) override { allButtonCallback(row.index()); }

    engine::Ref<engine::Node> settingsBox_;
    engine::Ref<engine::ListView> listView_;
    engine::Ref<engine::Node> closeButton_;
    std::vector<SettingsRow> settingsRows_;
    bool isSoundGroupOpen_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    // Adds a close button, unless there already is one.
    void showCloseButton();
};
