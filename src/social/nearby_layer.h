#pragma once

#include <string>
#include <vector>

#include "controller/screens/panel.h"
#include "controller/social/nearby_parties.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"

// Lists the parties of devices nearby. Tapping a party joins it. The controller runs the search and passes each new
// list to the panel. The search stops when the panel is hidden or removed.
class NearbyLayer : public SlidePanelOf<NearbyPanel> {
public:
    static engine::Ref<NearbyLayer> createNearbyLayer() { return engine::create<NearbyLayer>(); }

    NearbyLayer();

    void setList(std::vector<std::string> partyMessages) override;
    void updatePlayerAvatars(const std::string& playerId, const std::string& pictureUrl) override;

    void onLeaveStage() override;

private:
    void addPartyList(engine::Node& box);
    void showOrHideLoadingIcon(bool show);

    void onShow(bool isReopened) override;
    void onHide() override;
    void onHidden() override;

    std::vector<NearbyPartyInfoStruct> parties_;

    engine::Ref<TitleBar> titleBar_;
    engine::Ref<RowList> partyList_;
    engine::Ref<engine::Node> searchingLabel_;
    engine::Ref<engine::Node> spinner_;  // null while the search label is hidden

public:  // The rest of this class is unused so far, but kept for later features.
    void showCloseButton();
    static void scalePLayerImage(engine::Node& picture);
};
