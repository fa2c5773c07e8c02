#pragma once

#include <array>

#include "controller/screens/panel.h"
#include "protocol/game/relearning.h"
#include "widgets/panels/slide_panel.h"

// The knowledge meter: how the player has answered so far, and the way into a relearning game. The controller makes a
// new one for each reply. Closing it over the play scene leads home. Main thread only.
class RelearningLayer : public SlidePanelOf<RelearningPanel> {
public:
    static engine::Ref<RelearningLayer> createRelearningLayer() { return engine::create<RelearningLayer>(); }

    RelearningLayer();

    // Before it enters the stage, which is when it is built.
    void setData(const RelearningStruct& statistics, bool showChanges, bool celebrate) override;

    void enter() override;

private:
    void createUI();
    void addBanner(float bannerHeight);
    // These three give the node against which the next part is placed.
    engine::Node& addMeter(const engine::Node& above);
    engine::Node& addTotals(const engine::Node& above);
    engine::Node& addStartButton(engine::Node& area);
    void addDescription(const engine::Node& above, const engine::Node& below);
    void addNotice();
    void showChanges();

    void purchaseButton();
    void hiding() override;

    RelearningStruct statistics_;
    bool showsChanges_ = false;
    bool celebrates_ = false;
    engine::Ref<engine::Node> panel_;
    std::array<engine::Ref<engine::Node>, 3> totalBoxes_;  // seen, wrong, right
};
